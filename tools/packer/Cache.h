#pragma once
// What takes long to draw or play is made once, for all work trees of a user, and kept in the user's cache folder under
// a sum over all that it is made of.
//   auto wav = Cached(Sum(description), [&] { return Play(description); });

#include <functional>
#include <string>
#include <string_view>

// The sources by which the packer draws and plays count too: a changed packer makes everything anew.
std::string Sum(std::string_view ingredients);

// Of two packers that want the same, the second waits for the first. What was made with a mistake isn't kept, so that
// the mistake is told again.
std::string Cached(const std::string& sum, const std::function<std::string()>& make);

void TidyCache();  // removes what nobody has asked for in weeks
