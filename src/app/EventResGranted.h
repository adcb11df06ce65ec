#pragma once
// The wallet is about to grant something, a resource or a merge item. It is the one event that tells why.

#include "app/UserData.h"

struct EventResGranted : BaseEvent {
  explicit EventResGranted(ResData good = {}, ItemChangeReasonArgs reason = {})
      : BaseEvent("ResGranted"), good(good), reason(std::move(reason)) {}
  ResData good;
  ItemChangeReasonArgs reason;
};
