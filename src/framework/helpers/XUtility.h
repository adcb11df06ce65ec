#pragma once
// XUtility are a few rarer helpers: texts of times, and a node that is brought into the screen. The everyday ones are
// in CommonUtils.

#include "framework/helpers/CommonUtils.h"

namespace XUtility {

void WaitSeconds(float seconds, Callback<void()> callback);  // at once for 0 and less

// --- Texts ---

std::string GetTimeString(std::int64_t stamp);              // in UTC: "2024-05-06 07:08:09 PM"
std::string GetTimeStampStr(std::int64_t seconds);          // in UTC: "2024-05-06 19:08:09"
enum class ShowTimeStrLevel { Second, Minute, Hour, Day };  // the largest unit that a duration shows
std::string FormatLongToTimeStr(std::int64_t duration, ShowTimeStrLevel level);

// --- Places ---

Rect GetWorldRect(Ref<Node> node);  // as if it weren't turned
// Shrinks and moves a node so that it stands inside the screen, less the margins. Gives the move.
Vec3 SetRectTransformInScreen(Ref<Node> node, float top, float bottom, float left, float right);

}  // namespace XUtility
