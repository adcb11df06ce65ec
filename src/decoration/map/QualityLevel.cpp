/*
 * Sorts a device into a quality level by its memory, and separately tells whether its model is on
 * a fixed list. The two functions share no state and neither calls the other, so a listed model
 * can still be rated High.
 */
#include "decoration/map/QualityLevel.h"

QualityLevel RateQuality(const Device& device) {
  // Other systems get 0 here, which the next line treats like an unreported amount: both end up as
  // High.
  const int memory = device.operatingSystem.starts_with("Android") ? device.memoryMb : 0;
  if (memory <= 0 || memory >= 3000) return QualityLevel::High;
  // The tests run downwards, so their order matters: 2999 is Medium, 2048 is Low and 1999 is
  // VeryLow.
  if (memory >= 2100) return QualityLevel::Medium;
  return memory >= 2000 ? QualityLevel::Low : QualityLevel::VeryLow;
}

// Looks only at the model name, not at memory or system.
bool DeviceCheck::GraphicMemeryLeak(const Device& device) {
  constexpr std::string_view kModels[] = {"Redmi S2",
                                          "Redmi Y2",
                                          "Redmi 8A",
                                          "Redmi 7A",
                                          "moto g(5)",
                                          "Moto G (5S)",
                                          "Moto G (5) Plus",
                                          "moto g(6)",
                                          "Moto Z Play Droid",
                                          "moto g(7)",
                                          "Moto Z (2) Play",
                                          "Moto Z Play",
                                          "REVVLRY",
                                          "XT1799-2",
                                          "moto e5 plus",
                                          "Moto G (5th Gen)",
                                          "SM-J610FN",
                                          "Galaxy J4",
                                          "Galaxy A6+",
                                          "Galaxy J8",
                                          "LG Stylo 4",
                                          "LG Q7+",
                                          "L-03K",
                                          "Q8",
                                          "QStylus",
                                          "LG Q6",
                                          "DM-01K",
                                          "LG Stylus2 Plus",
                                          "HUAWEI MAR-LX2",
                                          "HUAWEI STK-L22",
                                          "vsmart",
                                          "VIBE K6 Power",
                                          "Aquaris V",
                                          "honor 6A Pro",
                                          "Y7"};
  // An entry matches anywhere within the model name, and case counts. A two-character entry
  // therefore also catches longer names that contain it, while an empty model name matches
  // nothing.
  return std::ranges::any_of(kModels, [&](auto model) { return device.model.find(model) != std::string::npos; });
}
