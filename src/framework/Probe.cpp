// Returns 1, the length of the one-letter string it builds.
int probe(){ return (int)std::string("a").size(); }
