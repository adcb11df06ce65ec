#include "ui/CommonRewardItem.h"

#include "app/UserData.h"
#include "config/tables/MergeConfigManager.h"
#include "engine/Format.h"
#include "ui/UIHooks.h"

void CommonRewardItem::PrivateAwake() {
  if (tips_)
    tips_->onClick += {this, [this] {
                         if (item_) UIHooks::Instance().openItemInfo(item_);
                       }};
}

void CommonRewardItem::Init(const ResData& reward, std::string_view numFormat) {
  Show(reward, UserData::Big, numFormat.empty() ? std::to_string(reward.count) : Format(numFormat, {reward.count}),
       reward.count > 1);
}

void CommonRewardItem::Init2(const ResData& reward, bool isShowNum) {
  Show(reward, UserData::Small, std::to_string(reward.count), reward.count > 1 || isShowNum);
}

void CommonRewardItem::Show(const ResData& reward, int size, std::string count, bool showCount) {
  const bool isResource = UserData::IsResource(reward.id);
  item_ = !isResource && MergeConfigManager::Instance().GetItemConfig(reward.id) ? reward.id : 0;
  // An id that names nothing leaves the picture as it was.
  if (isResource || item_)
    if (auto sprite = UserData::GetResourceIcon(reward.id, static_cast<UserData::ResourceSubType>(size)))
      icon_->SetSprite(sprite);
  if (tips_) tips_->GetNode()->SetActive(!isResource);
  if (!count_) return;
  count_->SetText(std::move(count));
  count_->GetNode()->SetActive(showCount);
}
