/*
 * Declares the single call that connects the ads to the game.
 */
#pragma once

void RegisterAds();
