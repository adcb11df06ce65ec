/*
 * Declares the call that connects the economy to the game.
 */
#pragma once

void RegisterEconomy();
