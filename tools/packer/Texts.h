#pragma once
// A feature's texts stand in one file of Texts/, each key with all its languages. The game reads one table a language.
//   {"UI_well": {"en": "Wishing well", "de": "Wunschbrunnen", ...}}

#include "Content.h"

// Those of Texts/Loading.json also come with the game outside the bundles, for the time before any is there.
void WriteTextTables(Content& content);
