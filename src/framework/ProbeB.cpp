// Returns 2, the length of the two-letter string it builds.
int probeb(){ return (int)std::string("ab").size(); }
