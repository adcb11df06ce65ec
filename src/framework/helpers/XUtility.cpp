/*
 * Delays callbacks, writes times as text and keeps nodes within the screen. The latter measures a
 * node's rectangle in world units, shrinks it if needed and then shifts it by the smallest move
 * that brings it inside.
 */
#include "framework/helpers/XUtility.h"

#include "engine/core/Format.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Layout.h"
#include "framework/time/CoroutineManager.h"

namespace XUtility {

// --- Waits ---

void WaitSeconds(float seconds, Callback<void()> callback) {
  // Without a wait the callback runs before this returns. Otherwise it runs later, from the
  // coroutine manager.
  if (seconds <= 0)
    callback();
  else
    CoroutineManager::Instance().StartCoroutine(CommonUtils::DelayWork(seconds, std::move(callback)));
}

// --- Texts ---

std::string GetTimeString(std::int64_t stamp) {
  const auto t = Clock::Utc(stamp);
  // Turns 24 hours into 12: hour 0 becomes 12 AM, 12 stays 12 PM and 13 becomes 1 PM.
  return Format("{0:D4}-{1:D2}-{2:D2} {3:D2}:{4:D2}:{5:D2} {6}",
                {t.year, t.month, t.day, (t.hour + 11) % 12 + 1, t.minute, t.second, t.hour < 12 ? "AM" : "PM"});
}

std::string GetTimeStampStr(std::int64_t seconds) {
  const auto t = Clock::Utc(seconds * 1000);
  return Format("{0:D4}-{1:D2}-{2:D2} {3:D2}:{4:D2}:{5:D2}", {t.year, t.month, t.day, t.hour, t.minute, t.second});
}

std::string FormatLongToTimeStr(std::int64_t duration, ShowTimeStrLevel level) {
  const auto seconds = std::max<std::int64_t>(duration, 0) / 1000;
  // The largest unit shown isn't wrapped: 3,700,000 ms give "3700", "61:40", "01:01:40" or "0d
  // 01:01:40", depending on the level.
  switch (level) {
    case ShowTimeStrLevel::Second: return Format("{0:D2}", {seconds});
    case ShowTimeStrLevel::Minute: return Format("{0:D2}:{1:D2}", {seconds / 60, seconds % 60});
    case ShowTimeStrLevel::Hour:
      return Format("{0:D2}:{1:D2}:{2:D2}", {seconds / 3600, seconds / 60 % 60, seconds % 60});
    case ShowTimeStrLevel::Day: break;
  }
  return Format("{0}d {1:D2}:{2:D2}:{3:D2}", {seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60});
}

// --- Places ---

Rect GetWorldRect(Ref<Node> node) {
  // The lengths of the transformed unit axes are the node's scale in the world.
  const auto place = node->Position(), corner = node->World().Vector({1, 0, 0}), up = node->World().Vector({0, 1, 0});
  const float width = corner.Length(), height = up.Length();
  const auto local = node->LocalRect();
  return {place.x + width * local.x, place.y + height * local.y, width * local.width, height * local.height};
}

Vec3 SetRectTransformInScreen(Ref<Node> node, float top, float bottom, float left, float right) {
  if (!node) return {};
  const auto view = Rect::Between(Screen::ToWorld({}), Screen::ToWorld(Screen::Size()));
  const Rect allowed{view.x + left, view.y + bottom, view.width - left - right, view.height - top - bottom};
  // The size is read right below, so pending layout changes have to be applied first.
  Layout::RebuildNow(node.get());
  auto rect = GetWorldRect(node);
  // One factor for both axes keeps the proportions, and the 1 keeps small nodes from growing.
  const float scale = std::min({1.f, allowed.height / rect.height, allowed.width / rect.width});
  if (scale < 1) {
    node->SetLocalScale(node->LocalScale() * scale);
    Layout::RebuildNow(node.get());
    rect = GetWorldRect(node);
  }
  // For an allowed span of 0 to 100, -20 to 30 gives 20, 90 to 120 gives -20, and a span inside
  // gives 0.
  auto inwards = [](float low, float high, float from, float to) {
    return low < from ? from - low : std::min(to - high, 0.0f);
  };
  const Vec3 move{inwards(rect.x, rect.Max().x, allowed.x, allowed.Max().x),
                  inwards(rect.y, rect.Max().y, allowed.y, allowed.Max().y)};
  node->SetPosition(node->Position() + move);
  return move;
}

}  // namespace XUtility
