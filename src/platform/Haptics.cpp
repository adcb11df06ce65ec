/*
 * Turns a haptic type into lists of times and strengths and plays them on one shared motor. Init
 * has to open that motor first; until then, or while Active is false, requests for a pulse do
 * nothing.
 */
#include "platform/Haptics.h"

namespace {

constexpr int kFirstLevelWithAmplitudes = 26;
constexpr int kPlainPulseMs = 200;

struct Waveform {
  std::vector<int> milliseconds;
  std::vector<int> amplitudes;  // 0 to 255
};

// Both lists of a row have the same length, and entry i of one belongs to entry i of the other.
// Success waits 0 ms, runs 20 ms at 40, rests 20 ms and runs 80 ms at 255.
const std::map<HapticTypes, Waveform> kWaveforms{
    {HapticTypes::Selection, {{20}, {40}}},
    {HapticTypes::Success, {{0, 20, 20, 80}, {0, 40, 0, 255}}},
    {HapticTypes::Warning, {{0, 80, 20, 40}, {0, 255, 0, 120}}},
    {HapticTypes::Failure, {{0, 40, 20, 40, 20, 80, 20, 20}, {0, 120, 0, 120, 0, 255, 0, 40}}},
    {HapticTypes::Light, {{0, 20}, {0, 40}}},
    {HapticTypes::Medium, {{0, 40}, {0, 120}}},
    {HapticTypes::Heavy, {{0, 80}, {0, 255}}},
};

std::string Listed(std::span<const int> numbers) {
  std::string text;
  for (const int number : numbers) text += " " + std::to_string(number);
  return text;
}

}  // namespace

int Vibrator::Open() { return kFirstLevelWithAmplitudes; }

void Vibrator::Vibrate(std::int64_t milliseconds) { Log::Note("haptics: {0} ms", milliseconds); }

void Vibrator::Play(std::span<const int> milliseconds, std::span<const int> amplitudes) {
  Log::Note("haptics:{0} ms at{1}", Listed(milliseconds), Listed(amplitudes));
}

void HapticsManager::Init(std::shared_ptr<Vibrator> motor) {
  Active = true;
  // A motor that is already open stays, so a further Init only sets Active again.
  if (motor_) return;
  try {
    // Open comes before the move: if it throws, motor_ stays null, and isSupported_ becomes false
    // below.
    apiLevel_ = motor->Open();
    motor_ = std::move(motor);
  } catch (const std::exception& error) {
    Log::Warning("cannot init haptics:{0}", error.what());
  }
  isSupported_ = Avaiable();
}

void HapticsManager::Vibrate(std::int64_t milliseconds) {
  if (Active && motor_) motor_->Vibrate(milliseconds);
}

void HapticsManager::Haptics(HapticTypes type) {
  if (!Active || !motor_ || type == HapticTypes::None) return;
  const auto found = kWaveforms.find(type);
  // A type without a waveform still gives one plain pulse; None has already returned above.
  if (found == kWaveforms.end()) return Vibrate(kPlainPulseMs);
  auto& [milliseconds, amplitudes] = found->second;
  // Below level 26 the motor gets an empty span and so only the times. The spans point into
  // kWaveforms, which outlives the call.
  motor_->Play(milliseconds, apiLevel_ >= kFirstLevelWithAmplitudes ? amplitudes : std::span<const int>());
}
