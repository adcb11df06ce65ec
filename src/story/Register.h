/*
 * Declares the call that hooks stories and tutorial into the game.
 */
#pragma once

void RegisterStory();
