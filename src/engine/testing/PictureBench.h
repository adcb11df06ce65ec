#pragma once
// Measures drawing the scene as it stands, in software.

#include <benchmark/benchmark.h>

#include "engine/draw/Renderer.h"

namespace engine {

inline void MeasurePictures(benchmark::State& state) {
  DrawList list;
  Texture picture;
  picture.width = 768;
  picture.height = 1365;
  picture.pixels.resize(768 * 1365);
  for (auto _ : state) {
    list.Clear();
    Renderer::Draw(list, picture.width, picture.height);
    Renderer::Rasterise(list, picture);
  }
}

}  // namespace engine
