#pragma once
// Turns one source file into what lies in a bundle.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Archive.h"
#include "Content.h"
#include "engine/core/Json.h"
#include "engine/scene/Template.h"

// Nothing, after a report, of a file that can't be converted.
std::vector<PackedEntry> Convert(std::string_view folder, const Source& source, const std::shared_ptr<Look>& look);
// All that Convert makes them of.
std::string Ingredients(const Source& source, const std::shared_ptr<Look>& look);

bool IsAtlas(const Source& source);
bool IsLooseAtlas(const Source& source);  // its sprites are packed one by one
bool IsDrawn(const Source& source);       // an atlas or a film
std::optional<Json> ParseOrReport(const Source& source);
