#pragma once

// Unpacks an atlas beside the frames, for a template that is about to be loaded. It then waits in the cache.
Task<> PrepareAtlas(std::string name);
