#pragma once

#include <future>

#include "engine/core/Worker.h"

namespace engine {

// The frames of a window leave the worker their time. Between two frames without one, this waits as long at most.
inline void LetTheWorkerWork() {
  const auto idle = std::make_shared<std::promise<void>>();
  Worker::Post([idle] { idle->set_value(); });
  idle->get_future().wait_for(std::chrono::microseconds(16'667));
}

}  // namespace engine
