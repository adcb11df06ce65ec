#pragma once
// AtlasConfigController knows the path of every atlas by its name. The packer writes it.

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

  static AtlasConfigController& Instance();
  const AtlasPathNode* GetAtlasPath(std::string_view atlasName) const;
};
