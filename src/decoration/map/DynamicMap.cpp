/*
 * Reads a world's grid of chunks from its config and finds chunks by place or by row and column.
 * The pointers it returns lead into _chunks and hold only as long as that list does; where there
 * is no chunk they are null.
 */
#include "decoration/map/DynamicMap.h"

#include "assets/ResourcesManager.h"
#include "engine/core/Json.h"

DynamicMap DynamicMap::Load(int worldId) {
  const auto path = Format("Configs/Decoration/DynamicMap_{0}", {worldId});
  DynamicMap map;
  if (const auto file = ResourcesManager::Instance().LoadResource<TextAsset>(path, false))
    Guarded(path, [&] { ReadJson(file->text, map); });
  return map;
}

const DynamicMap::Chunk* DynamicMap::GetChunk(int row, int col) const {
  // With 5 columns, row 1 and column 2 give 7. Column 5 is refused below, since it would land on
  // the next row's first chunk.
  const auto index = static_cast<std::size_t>(col + row * _gridCol);
  return row >= 0 && col >= 0 && col < _gridCol && index < _chunks.size() ? &_chunks[index] : nullptr;
}

const DynamicMap::Chunk* DynamicMap::ChunkAt(Vec2 place) const {
  const auto found = std::ranges::find_if(_chunks, [&](auto& chunk) { return chunk.GetRect().Contains(place); });
  return found != _chunks.end() ? &*found : nullptr;
}

std::vector<const DynamicMap::Chunk*> DynamicMap::Neighbourhood(const Chunk* middle) const {
  constexpr std::pair<int, int> kSteps[] = {{0, 0},   {0, -1}, {0, 1}, {-1, 0}, {1, 0},
                                            {-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
  std::vector<const Chunk*> chunks;
  for (auto [rows, cols] : kSteps)
    if (auto* chunk = middle ? GetChunk(middle->row + rows, middle->col + cols) : nullptr) chunks.push_back(chunk);
  return chunks;
}
