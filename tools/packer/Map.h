#pragma once
// An area of the village is described once, in Map/: what stands where, always and around each building point. From
// that, the decoration tables and the area's atlas the packer writes the templates of the area and of every design, an
// atlas for each design, the chunks by which the map is loaded, and the ways of what walks about. content/README.md
// tells the form.

#include "Content.h"

void WriteMap(Content& content);
