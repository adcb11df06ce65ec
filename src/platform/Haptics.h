#pragma once
// HapticsManager gives short pulses on the phone's motor. Where there is none, the desktop's stand-in writes them to
// the log, and tests put one of their own in its place.

#include "framework/text/Enum.h"

NAMED_ENUM(enum class, HapticTypes, Selection, Success, Warning, Failure, Light, Medium, Heavy, None)

class HapticsBase {
 public:
  virtual ~HapticsBase() = default;
  virtual bool IsHapticsSupported() const { return true; }
  virtual void Haptics(HapticTypes type);
};

class HapticsManager {
 public:
  inline static bool Active = false;
  static void Init() { Active = true; }
  static void Haptics(HapticTypes type) {
    if (Active) Handler()->Haptics(type);
  }
  static bool IsHapticsSupported() { return Handler()->IsHapticsSupported(); }
  static std::unique_ptr<HapticsBase>& Handler();
};
