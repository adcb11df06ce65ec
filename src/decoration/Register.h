/*
 * Declares the single call that hooks decoration into the app.
 */
#pragma once

void RegisterDecoration();
