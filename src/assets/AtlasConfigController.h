#pragma once
// AtlasConfigController knows the path of every atlas by its name. The packer writes it.

#include "engine/core/Schema.h"

struct AtlasPathNode {
  std::string AtlasName;
  std::string HdPath;
  std::string SdPath;  // of a variant in low resolution
  FIELDS(AtlasPathNode, AtlasName, HdPath, SdPath)
};

struct AtlasConfigController {
  std::vector<AtlasPathNode> AtlasPathNodeList;
  FIELDS(AtlasConfigController, AtlasPathNodeList)

  static AtlasConfigController& Instance();
  const AtlasPathNode* GetAtlasPath(std::string_view atlasName) const;
};
