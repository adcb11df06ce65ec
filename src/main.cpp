#include "engine/Engine.h"
#include "engine/Template.h"
#include "engine/sdl/Window.h"

int main() {
  engine::RegisterEngineComponents();
  const int result = engine::RunWindow("Quillbarrow Dene");
  engine::Engine::Shutdown();
  return result;
}
