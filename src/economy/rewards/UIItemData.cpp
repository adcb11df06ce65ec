/*
 * Fills whichever of icon, name and number the node has; a part whose path is empty or finds
 * nothing stays null and is skipped.
 */
#include "economy/rewards/UIItemData.h"

#include "app/UserData.h"

namespace {
template <class T> Ref<T> Part(const Ref<Node>& node, std::string_view path) {
  auto found = path.empty() ? nullptr : node->Find(path);
  return found ? found->Get<T>() : nullptr;
}
}  // namespace

UIItemData::UIItemData(Ref<Node> node, std::string_view image, std::string_view name, std::string_view value)
    : image_(Part<Image>(node, image)), name_(Part<Text>(node, name)), value_(Part<Text>(node, value)) {
  // The label's own colour is kept, because SetData may turn the number red and a later call has
  // to put the colour back.
  if (value_) valueColor_ = value_->color;
}

void UIItemData::SetData(const ResData& data, ValueTextFormat format, bool setPic, bool redIfLack) {
  data_ = data;
  if (image_ && setPic) image_->SetSprite(UserData::GetResourceIcon(data.id));
  if (value_) {
    constexpr const char* kSigns[] = {"", "+ ", "x "};  // by ValueTextFormat
    value_->SetText(kSigns[format] + ResData::GetValueTextFormat(data));
    value_->color = redIfLack && !UserData::Instance().CanAfford(data) ? Color{1, 0, 0} : valueColor_;
  }
  if (name_) name_->SetText(UserData::GetResourceName(data.id));
}

// Changes the text alone: ItemData() and the colour stay as the last SetData left them.
void UIItemData::DirectlySetText(const std::string& text) {
  if (value_) value_->SetText(text);
}
