#pragma once
// AssetConfigPrototype holds the groups of bundles as patterns over the folders of the content; Modify turns them into
// the groups that the game reads.

#include <string>

#include "Content.h"
#include "assets/AssetConfigController.h"

struct AssetConfigPrototype {
  struct Rule {
    std::string original, replacement;  // a regular expression, and what takes its place in a bundle's address
    FIELDS(Rule, original, replacement)
  };
  std::vector<BundleGroup> Groups;
  std::vector<Rule> Replacements;
  FIELDS(AssetConfigPrototype, Groups, Replacements)

  // A pattern without "\/" names folders by the last part of its path; one with it is matched against whole paths,
  // every
  // "\/" standing for a slash. Throws when two folders would get the same address.
  void Modify(AssetConfigController& settings, const Content& content, bool includeOutside) const;
};
