#pragma once
// The map is loaded in chunks. DynamicMap is their grid, as the packer writes it from the areas.

#include "engine/core/Math.h"
#include "engine/core/Schema.h"

struct DynamicMap {
  struct Block {
    int _areaId = 0;
    int _nodeId = 0;  // 0 stands for the area's scenery
    FIELDS(Block, _areaId, _nodeId)
    auto operator<=>(const Block&) const = default;
  };

  struct Chunk {
    int index = 0, row = 0, col = 0;
    float minX = 0, minY = 0, sizeW = 0, sizeH = 0;
    std::vector<Block> _blocks;  // all that reaches into it
    FIELDS(Chunk, index, row, col, minX, minY, sizeW, sizeH, _blocks)

    Rect GetRect() const { return {minX, minY, sizeW, sizeH}; }
  };

  int _gridRow = 0, _gridCol = 0;
  std::vector<Chunk> _chunks;  // row by row
  FIELDS(DynamicMap, _gridRow, _gridCol, _chunks)

  static DynamicMap Load(int worldId);  // without chunks when there is no such file

  const Chunk* GetChunk(int row, int col) const;
  const Chunk* ChunkAt(Vec2 place) const;
  std::vector<const Chunk*> Neighbourhood(const Chunk* middle) const;  // itself first; empty for none
};
