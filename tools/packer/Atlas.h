#pragma once
// Draws the sprites that an atlas file describes and places them on as few textures as it takes.

#include <string>
#include <vector>

#include "engine/BundleFile.h"
#include "engine/Template.h"

struct DrawnAtlas {
  AtlasFile file;
  std::vector<Texture> pages;
};

DrawnAtlas DrawAtlas(const std::string& xml, const std::string& file, const std::shared_ptr<Look>& look);
