/*
 * Declares the one call that connects accounts to the game.
 */
#pragma once

void RegisterAccount();
