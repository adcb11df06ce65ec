#pragma once
// Engine runs the frames. A window, a test or a script calls Step; none of them is needed by the game itself.
// A frame goes in this order: fixed steps; pointer and keys; first starts and updates; repeating calls; waiting tasks;
// tweens, animators and skeletons; late updates; layout; end-of-frame tasks; removal of what was destroyed.

#include <string_view>

#include "engine/core/Callback.h"
#include "engine/scene/Component.h"

namespace engine {

class Engine {
 public:
  static void Step(double seconds);

  // The top nodes of the scene, in drawing order.
  static const std::vector<Node*>& Roots();
  static Ref<Node> Find(std::string_view path);  // from the top; inactive nodes included
  // Any active T of the scene.
  template <class T> static Ref<T> FindActive() {
    return static_cast<T*>(FindActive([](Component* component) { return dynamic_cast<T*>(component) != nullptr; }));
  }
  static Component* FindActive(bool (*fits)(Component*));

  // Destroys every node that isn't kept across scenes, then tells the listeners.
  static void ChangeScene();
  inline static Event<> onSceneChanged;

  // What the device tells the app.
  static void Pause(bool paused);
  static void Focus(bool focused);
  static bool Paused();
  static bool Focused();
  static void Quit();  // asks the loop to end after this frame
  static bool Quitting();
  inline static Event<> onLowMemory;
  inline static Event<> onBackKey;

  // Ends everything: components hear OnQuit, then all nodes, tasks, tweens and repeating calls are gone.
  static void Shutdown();

  // Layout and drawing are worth doing again only when this has changed.
  static std::uint64_t LayoutVersion();
  static void LayoutChanged();
};

// Runs a callback of the game. An error ends that callback alone and is logged with the place.
template <class F> void Guarded(std::string_view place, F&& callback);
void LogError(std::string_view place, std::exception_ptr error);

template <class F> void Guarded(std::string_view place, F&& callback) {
  try {
    callback();
  } catch (...) {
    LogError(place, std::current_exception());
  }
}

}  // namespace engine
