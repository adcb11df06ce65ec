#include "ui/CommonRewardItem.h"

#include "app/UserData.h"
#include "config/tables/MergeConfigManager.h"
#include "framework/time/TimeUtils.h"
#include "ui/UIHooks.h"

namespace {

bool IsItem(int id) { return !UserData::IsResource(id) && MergeConfigManager::Instance().GetItemConfig(id); }

// On the board the first items of a chain are drawn small. This is how much a picture may grow around its middle until
// it fills its box as the others do.
float ScaleToFill(const Sprite& sprite) {
  constexpr float kFilled = 0.9f, kMost = 1.35f;
  constexpr std::uint32_t kSolid = 128;  // the soft shade under an item doesn't count
  int reach = 1;                         // twice the distance from the middle
  for (int y = 0; y < sprite.height; ++y)
    for (int x = 0; x < sprite.width; ++x) {
      const auto pixel =
          sprite.texture->pixels[static_cast<std::size_t>((sprite.y + y) * sprite.texture->width + sprite.x + x)];
      if (pixel >> 24 >= kSolid)
        reach = std::max({reach, std::abs(2 * x - sprite.width), std::abs(2 * y - sprite.height)});
    }
  const auto box = static_cast<float>(std::max(sprite.width, sprite.height));
  return std::clamp(kFilled * box / static_cast<float>(reach), 1.0f, kMost);
}

}  // namespace

void CommonRewardItem::PrivateAwake() {
  Bind(tips_, [this] {
    if (IsItem(reward_.id)) UIHooks::Instance().openItemInfo(reward_.id);
  });
}

void CommonRewardItem::Show(const ResData& reward) { Fill(reward, UserData::Big, /*showsCountOfOne=*/true); }

void CommonRewardItem::Init(const ResData& reward) { Fill(reward, UserData::Big, /*showsCountOfOne=*/false); }

void CommonRewardItem::Init2(const ResData& reward, bool isShowNum) {
  const auto before = icon_->sprite;
  Fill(reward, UserData::Small, isShowNum);
  if (icon_->sprite != before) icon_->GetNode()->SetLocalScale(IsItem(reward_.id) ? ScaleToFill(*icon_->sprite) : 1);
}

std::vector<ResData> CommonRewardItem::Listed(std::span<const ResData> rewards) {
  return UserData::Instance().AfterExchange({rewards.begin(), rewards.end()});
}

std::string CommonRewardItem::CountText(const ResData& reward) {
  if (reward.id == ResourceId::NoAds) return {};
  if (reward.id == ResourceId::Infinity_Energy) return TimeUtils::GetTimeString(reward.count, true);
  return std::to_string(reward.count);
}

void CommonRewardItem::Fill(const ResData& reward, int size, bool showsCountOfOne) {
  reward_ = UserData::Instance().InPlaceOf(reward);
  const bool isResource = UserData::IsResource(reward_.id);
  // An id that names nothing leaves the picture as it was.
  if (isResource || IsItem(reward_.id))
    if (auto sprite = UserData::GetResourceIcon(reward_.id, static_cast<UserData::ResourceSubType>(size)))
      icon_->SetSprite(sprite);
  if (materialMark_) materialMark_->SetActive(reward_.isMaterCard);
  if (tips_) tips_->GetNode()->SetActive(!isResource);
  if (!count_) return;
  count_->SetText(CountText(reward_));
  count_->GetNode()->SetActive(showsCountOfOne || reward_.count > 1);
}
