#pragma once
// Plays the hand game that is on the screen, with real touches on what its steps name.
//   while (HandGames::IsPlaying()) HandGamePlayer::Act();

#include "engine/scene/Pointer.h"

namespace HandGamePlayer {

// Does one stroke, drag or tap of what the level wants now, and lets a few frames pass.
void Act();

// Two fingers come down together beside a place, move apart by so many pixels and go up. By 0 they only hold.
void Spread(Pointer::Place middle, float pixels, double seconds);

}  // namespace HandGamePlayer
