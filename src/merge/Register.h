/*
 * Declares the one call that connects the merge boards to the game.
 */
#pragma once

void RegisterMerge();
