#pragma once

// The windows, entries, popups, takers and debug rows of the ice-breaking pack, the newbie gift and the daily pack.
void RegisterPacks();
