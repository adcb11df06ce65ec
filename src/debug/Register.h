/*
 * Declares the single function through which callers register the debugging code.
 */
#pragma once

void RegisterDebug();
