#pragma once
// CoroutineManager runs the tasks of code that has no component of its own, such as models and helpers. They go on
// across scenes, until they are stopped or the game is released.
//   CoroutineManager::Instance().StartCoroutine(Blink(image));

#include "framework/SubSystem.h"

class CoroutineManager : public GlobalSystem<CoroutineManager>, public IInitable {
 public:
  void Init() override;
  void Release() override;

  // None before Init, after Release and for no task.
  TaskHandle StartCoroutine(Task<> task);
  void StopCoroutine(TaskHandle task) { task.Stop(); }
  void StopAllCoroutines();

 private:
  class MBCoroutine : public Component {};
  Ref<MBCoroutine> host_;
};
