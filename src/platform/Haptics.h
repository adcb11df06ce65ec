#pragma once
// HapticsManager gives short pulses on the phone's motor.
//   HapticsManager::Haptics(HapticTypes::Light);

#include <span>

#include "framework/text/Enum.h"

NAMED_ENUM(enum class, HapticTypes, Selection, Success, Warning, Failure, Light, Medium, Heavy, None)

// The motor. A desktop has none and writes its pulses to the log; tests put one of their own in its place.
class Vibrator {
 public:
  virtual ~Vibrator() = default;
  virtual int Open();  // gives the system's API level, and throws when the motor can't be used
  virtual void Vibrate(std::int64_t milliseconds);
  // Segments that follow each other once. Without amplitudes they are off and on in turn.
  virtual void Play(std::span<const int> milliseconds, std::span<const int> amplitudes);
  virtual bool CanBeFelt() const { return false; }
};

class HapticsManager {
 public:
  inline static bool Active = false;

  static void Init(std::shared_ptr<Vibrator> motor = std::make_shared<Vibrator>());  // keeps one that is open
  static void Release() { motor_.reset(); }
  static void Vibrate(std::int64_t milliseconds);
  static void Haptics(HapticTypes type);
  static bool Avaiable() { return motor_ != nullptr; }
  static bool CanBeFelt() { return motor_ && motor_->CanBeFelt(); }
  static bool IsHapticsSupported() { return isSupported_; }  // true until a motor has failed to open

 private:
  inline static std::shared_ptr<Vibrator> motor_;
  inline static int apiLevel_ = -1;
  inline static bool isSupported_ = true;
};
