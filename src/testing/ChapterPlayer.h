#pragma once
// Plays the chapter that is on the screen with real touches, as somebody who reads nothing.
//   ChapterPlayer::Settle(4);  trial.GoHome();
//   while (ChapterPlayer::Act()) trial.Pass(0.3);

namespace ChapterPlayer {

// Gives a settled player the chapters, with so many of their nodes behind them. Whole chapters count as rewarded.
void Settle(int finishedNodes = 0);

// Does the next thing that the chapter asks for, and goes back when the coins are out. False outside a chapter.
bool Act();

}  // namespace ChapterPlayer
