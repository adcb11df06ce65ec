#include "ui/CommonRewardItem.h"

#include "app/UserData.h"
#include "config/tables/MergeConfigManager.h"
#include "engine/core/Format.h"
#include "framework/time/TimeUtils.h"
#include "ui/UIHooks.h"

namespace {
bool IsItem(int id) { return !UserData::IsResource(id) && MergeConfigManager::Instance().GetItemConfig(id); }
}  // namespace

void CommonRewardItem::PrivateAwake() {
  Bind(tips_, [this] {
    if (IsItem(reward_.id)) UIHooks::Instance().openItemInfo(reward_.id);
  });
}

void CommonRewardItem::Show(const ResData& reward, std::string_view numFormat) {
  Fill(reward, UserData::Big, numFormat, true);
}

void CommonRewardItem::Init(const ResData& reward, std::string_view numFormat) {
  Fill(reward, UserData::Big, numFormat, reward.count > 1);
}

void CommonRewardItem::Init2(const ResData& reward, bool isShowNum) {
  Fill(reward, UserData::Small, {}, reward.count > 1 || isShowNum);
}

std::string CommonRewardItem::CountText(const ResData& reward, std::string_view numFormat) {
  if (reward.id == ResourceId::NoAds) return {};
  if (reward.id == ResourceId::Infinity_Energy) return TimeUtils::GetTimeString(reward.count, true);
  return numFormat.empty() ? std::to_string(reward.count) : Format(numFormat, {reward.count});
}

void CommonRewardItem::Fill(const ResData& reward, int size, std::string_view numFormat, bool showCount) {
  reward_ = reward;
  const bool isResource = UserData::IsResource(reward.id);
  // An id that names nothing leaves the picture as it was.
  if (isResource || IsItem(reward.id))
    if (auto sprite = UserData::GetResourceIcon(reward.id, static_cast<UserData::ResourceSubType>(size)))
      icon_->SetSprite(sprite);
  if (materialMark_) materialMark_->SetActive(reward.isMaterCard);
  if (tips_) tips_->GetNode()->SetActive(!isResource);
  if (!count_) return;
  count_->SetText(CountText(reward, numFormat));
  count_->GetNode()->SetActive(showCount);
}
