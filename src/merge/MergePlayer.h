#pragma once
// What the board needs to know of the player.

#include <string>

namespace MergePlayer {

int Level();
bool IsUnlocked(const std::string& key);  // by a level of the global numbers, such as "package_unlock"
int EnergyMultiplier();                   // of the energy frenzy: 1, 2 or 4

}  // namespace MergePlayer
