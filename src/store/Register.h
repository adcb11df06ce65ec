/*
 * Declares the one call that sets up the store's hooks.
 */
#pragma once

void RegisterStore();
