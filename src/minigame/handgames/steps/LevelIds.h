#pragma once
// Rows of the tables that the code treats apart.

namespace LevelIds {

// The animations of these steps begin a little way in.
inline constexpr std::array kStepsWithAHeadStart{300505001, 300503001};
inline constexpr float kHeadStart = 0.2f;  // seconds

// In these levels the untouched copy plays "finish", by their ResName.
inline constexpr std::array<std::string_view, 2> kLevelsWhoseCopyMoves{"L30_1", "L27_1"};

}  // namespace LevelIds
