#pragma once
// Global helpers that no feature has needed so far.

#include "framework/helpers/Global.h"

namespace Global {

// Takes the texts below a node as keys and shows what they stand for.
void SetLocal(Ref<Node> node);
std::string_view GetSignResName(std::string_view type);  // the picture behind a "prize" or "new" sign

bool isPadSize();  // the screen is no longer than 16:10
// Of a view's two children, shows the one for this device and gives it.
Ref<Node> GetParObjByPlatform(Ref<Node> view, std::string_view padName, std::string_view phoneName);
void LogError(std::string_view text, const Args& values);  // the values follow the text

inline const Vec3 GetFullScreenIOSBias{50, 0, 0}, BottomMargin{0, 50, 0};

}  // namespace Global
