#pragma once
// A repair happens once, and the game may be closed before its dialogue or its film is over. The next start tells them.

#include "engine/core/Task.h"

Task<> TellMissedStories();
