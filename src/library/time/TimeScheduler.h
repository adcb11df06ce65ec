#pragma once
// TimeScheduler calls back once after some seconds of game time, on the CoroutineManager.

#include "framework/helpers/CommonUtils.h"
#include "framework/time/CoroutineManager.h"

struct TimeScheduler {
  static TaskHandle Schedule(float seconds, Callback<void()> task) {
    return CoroutineManager::Instance().StartCoroutine(CommonUtils::DelayWork(seconds, std::move(task)));
  }
  static void Stop(TaskHandle handle) { handle.Stop(); }
};
