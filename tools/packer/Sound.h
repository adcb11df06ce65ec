#pragma once
// Plays the sounds that a file describes, each into a WAV file. A voice is how a note sounds, a part is what it plays:
//   <Voice name="bell" partials="1 1, 2.7 0.4" decay="0.6"/>
//   <Sound name="sfx_coin"><Part voice="bell" notes="B5:0.08 E6:0.4"/></Sound>
//   <Music name="bgm_home" tempo="90"><Part voice="guitar" chords="G3 Em3" pattern="1 2 3 2"/></Music>

#include <string>
#include <utility>
#include <vector>

#include "engine/Xml.h"

std::vector<std::pair<std::string, std::string>> PlaySounds(const XmlFile& file);
