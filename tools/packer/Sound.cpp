#include "Sound.h"

std::vector<std::pair<std::string, std::string>> PlaySounds(const engine::XmlFile&) { return {}; }
