/*
 * Declares the call that ties mail and announcements into the game.
 */
#pragma once

void RegisterMail();
