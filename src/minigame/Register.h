/*
 * Declares the one call that registers both chapters and hand games.
 */
#pragma once

void RegisterMiniGames();
