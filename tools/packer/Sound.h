#pragma once
// Plays the music and the sounds that a file describes, with the instruments of a sound font. content/README.md tells
// how they are written.
//   <Sound name="sfx_coin" loudness="-18"><Part voice="Glockenspiel" notes="B5:0.07 E6:0.35"/></Sound>

#include <string_view>
#include <vector>

#include "Archive.h"
#include "engine/core/Xml.h"

// All of the file's, or the one that is named. Sounds become WAV files, which start at once; music becomes Ogg Vorbis.
std::vector<PackedEntry> PlaySounds(const XmlFile& file, std::string_view only = "");
