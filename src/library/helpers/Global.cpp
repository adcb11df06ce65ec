/*
 * Translates the texts below a node, picks the picture for a sign, chooses between a tablet's and
 * a phone's child by the screen's shape, and logs errors with their values appended.
 */
#include "library/helpers/Global.h"

#include "engine/core/Format.h"
#include "engine/io/Device.h"
#include "engine/ui/Text.h"
#include "framework/AppServices.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/text/StringUtils.h"

namespace Global {

void SetLocal(Ref<Node> node) {
  if (!node) return;
  // The shown text is itself the key and gets overwritten, so a second pass would look up the
  // translated words instead.
  for (auto* text : node->AllBelow<Text>())
    text->SetText(AppServices::Instance().getLocalizedString(StringUtils::Trim(text->text)));
}

std::string_view GetSignResName(std::string_view type) {
  if (type == "prize") return "ui_public_pic_prize_bg";
  return type == "new" ? "ui_public_pic_new_bg" : "";
}

bool isPadSize() { return CommonUtils::IsLE_16_10(); }

// The view must not be null, as it is searched without a check.
Ref<Node> GetParObjByPlatform(Ref<Node> view, std::string_view padName, std::string_view phoneName) {
  auto pad = view->Find(padName), phone = view->Find(phoneName);
  CommonUtils::SetVisible(pad, isPadSize());
  CommonUtils::SetVisible(phone, !isPadSize());
  return isPadSize() ? pad : phone;
}

void LogError(std::string_view text, const Args& values) {
  std::string line = "异常：" + std::string(text);  // "Exception:"
  for (auto& value : values) line += ", " + ToText(value);
  Log::Error("{0}", line);
}

}  // namespace Global
