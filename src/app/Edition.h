#pragma once
// Edition is all in which a release differs from the developers' game. A program links one of its two sources:
// src/workshop.cpp, or src/release.cpp, which needs none of testing/, debug/ and the rooms called pretend/.

#include <iosfwd>
#include <string_view>

namespace Edition {

// Before anything reads the settings.
void Prepare();
// Before the features: the stand-ins for the phone's store, videos and sign-in.
void RegisterStandIns();
// After the features: the debug rows of the game's core.
void RegisterTools();

std::string_view Usage();  // the words that may follow the program's name
bool HasDebugPanel();
void InstallDebugPanel();
bool RunScript(std::istream& script);  // true when all of its steps worked

}  // namespace Edition
