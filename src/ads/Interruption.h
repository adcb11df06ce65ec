#pragma once

// Whether something that the player hasn't just asked for may take the screen: they are at home or on the board, and
// in no step of the tutorial, story, chapter, notice, wait or choice of saves.
bool MayInterruptPlayer();

// False while another save may yet replace this one, and take along whatever is paid into it.
bool IsSaveSettled();
