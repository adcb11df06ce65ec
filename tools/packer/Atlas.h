#pragma once
// Draws the sprites that an atlas file describes and places them on as few textures as it takes.

#include <string>
#include <vector>

#include "Content.h"
#include "engine/io/BundleFile.h"
#include "engine/scene/Template.h"

struct DrawnAtlas {
  AtlasFile file;
  std::vector<Texture> pages;
};

DrawnAtlas DrawAtlas(const Source& source, const std::shared_ptr<Look>& look);
