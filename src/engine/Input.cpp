/*
 * Counts the living InputBlock objects, so that Any reports whether one exists.
 */
#include "engine/Input.h"

namespace engine {

namespace {
int blocks = 0;
}

InputBlock::InputBlock() { ++blocks; }
InputBlock::~InputBlock() { --blocks; }
bool InputBlock::Any() { return blocks > 0; }

void Input::Update() {}

}  // namespace engine
