#pragma once

// Whether something that the player hasn't just asked for may take the screen: they are at home or on the board, and
// in no step of the tutorial, story, chapter, notice, wait or choice of saves.
bool MayInterruptPlayer();
