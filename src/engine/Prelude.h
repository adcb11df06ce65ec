#pragma once
// Precompiled for every source of the game: the standard library's everyday headers and the engine's core.
// Game code uses the engine's words without a prefix.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <deque>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Args.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/scene/Component.h"

using namespace engine;
