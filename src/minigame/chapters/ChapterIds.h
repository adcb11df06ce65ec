#pragma once
// The rows and contents that the chapters' code knows by their names. The tables must fit them.

#include <string_view>

namespace ChapterIds {

// A chapter's templates lie below this folder of "Prefabs", its sounds below the same folder of "Audios".
inline constexpr std::string_view kPlotChapterPath = "MiniGame/MiniGame/PlotScene";
inline constexpr std::string_view kMiniGameAtlas = "MiniGameAtlas";
inline constexpr std::string_view kStartFilm = "MiniGame/Video/PLW_CG";  // a template as "CG/UICGVideo"; optional
inline constexpr int kTallChapters[] = {6, 9};                           // are painted for a taller screen

// --- The first chapter, which introduces the game ---

inline constexpr int kNodesBeforeTheBoard = 3;             // then the player is led home, and on to the first order
inline constexpr int kNodesOfTheIntroduction = 5;          // then home once more
inline constexpr int kLetterbox = 101001;                  // the repair that leads back to the theatre,
inline constexpr int kBenchNode = 1306;                    // to this node,
inline constexpr std::string_view kBenchStory = "101002";  // whose purchase has a dialogue
inline constexpr std::string_view kHomecomingStory = "1";
inline constexpr int kArrivalMovie = 10001, kSecondHomecomingMovie = 70001;

// --- The tutorial ---

inline constexpr int kGuideWithoutChapters = 1;
inline constexpr int kGuideMayQuit = 254;     // until it is finished, no game of the first chapter can be quit
inline constexpr int kGuideSecondCall = 214;  // Milly calls after the first repair,
inline constexpr int kGuideWayBack = 215;     // and this step leads home again
inline constexpr std::string_view kGuideBubble = "MiniBubble_";  // with a node's place in its chapter, from 1
inline constexpr std::string_view kGuideCell = "PopupTask_";     // with a chapter's place in the list, from 1
inline constexpr std::string_view kGuideBack = "Click_BackHome";

}  // namespace ChapterIds
