/*
 * Lets a caller set up the daily features without including their classes.
 */
#pragma once

void RegisterDaily();
