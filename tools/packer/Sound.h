#pragma once
// Plays the sounds that a file describes, each into a WAV file.

#include <string>
#include <utility>
#include <vector>

#include "engine/Xml.h"

std::vector<std::pair<std::string, std::string>> PlaySounds(const XmlFile& file);
