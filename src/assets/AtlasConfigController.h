#pragma once
// AtlasConfigController knows the path of every atlas by its name. The packer writes it, for the game itself and into
// the content, since changed content may have more atlases.

#include "engine/core/Schema.h"

struct AtlasPathNode {
  std::string AtlasName;
  std::string HdPath;
  std::string SdPath;    // of a variant in low resolution
  bool IsLoose = false;  // each of its sprites is a picture of its own in the atlas's bundle, and is loaded alone
  FIELDS(AtlasPathNode, AtlasName, HdPath, SdPath, IsLoose)
};

struct AtlasConfigController {
  std::vector<AtlasPathNode> AtlasPathNodeList;
  FIELDS(AtlasConfigController, AtlasPathNodeList)

  static constexpr auto* kFolder = "Configs/Atlases";  // in the content

  static AtlasConfigController& Instance();
  static void TakeThoseOfTheContent();
  const AtlasPathNode* GetAtlasPath(std::string_view atlasName) const;
};
