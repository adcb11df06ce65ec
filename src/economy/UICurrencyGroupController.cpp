/*
 * Shows diamonds, coins and energy in the bar. PrivateAwake collects a group for each, and events
 * then write the wallet's numbers into them, with a timer each second for the energy. UpdateText
 * instead counts a number up as a reward arrives; while that count runs, the plain updates leave
 * the number alone, or it would jump to its end.
 */
#include "economy/UICurrencyGroupController.h"

#include "app/UserData.h"
#include "economy/EnergyModel.h"
#include "engine/Format.h"
#include "framework/CommonUtils.h"

void UICurrencyGroupController::PrivateAwake() {
  isPlayDefaultAudio = false;
  for (auto [id, name] : {std::pair{ResourceId::Diamond, "CurrencyBarGroup2"},
                          {ResourceId::Coin, "CurrencyBarGroup0"},
                          {ResourceId::Energy, "CurrencyBarGroup1"}}) {
    // A group that the window lacks is left out, so Find gives null for it and callers have to
    // test.
    auto group = GetItem(std::string("Root/ResourcesGroup/") + name);
    if (group)
      groups_.push_back(
          {id, GetItem<Text>("Text", group.get()), GetItem<Image>("Icon", group.get()), group->Get<Animator>(), {}});
  }
  CommonUtils::NotchAdapte(root_);
  auto& events = EventDispatcher::Instance();
  events.AddEventListener(EventEnum::UserDataUpdate, {this, [this](const BaseEvent&) { UpdateUI(); }});
  events.AddEventListener(EventEnum::EnergyChanged, {this, [this](const BaseEvent&) { UpdateEnergy(); }});
  // The countdowns change with time alone, without an event.
  Every(1, &UICurrencyGroupController::UpdateEnergy);
}

UICurrencyGroupController::Group* UICurrencyGroupController::Find(int resId) {
  const auto found = std::ranges::find(groups_, resId, &Group::id);
  return found == groups_.end() ? nullptr : &*found;
}

void UICurrencyGroupController::UpdateUI() {
  for (auto& group : groups_)
    if (group.id != ResourceId::Energy && !group.count.Running())
      group.number->SetText(UserData::Instance().GetRes(group.id));
  UpdateEnergy();
}

// --- Energy ---

void UICurrencyGroupController::UpdateEnergy() {
  auto* energy = Find(ResourceId::Energy);
  if (!energy) return;
  auto& model = EnergyModel::Instance();
  // Minutes aren't split into hours: 754,000 ms gives 12:34, and 5,400,000 ms gives 90:00.
  auto minutes = [](std::int64_t ms) { return Format("{0:D2}:{1:D2}", {ms / 60000, ms / 1000 % 60}); };
  const auto unlimited = model.EnergyUnlimitedLeftShowTime();
  // There are three states: unlimited energy shows its time left in place of the number, a refill
  // shows the number and a countdown, and full energy shows the number alone.
  const bool refilling = unlimited < 1 && !model.IsEnergyFull();
  ShowEnergyIcon(unlimited < 1 ? ResourceId::Energy : ResourceId::Infinity_Energy);
  energyInfinity_->SetActive(unlimited >= 1);
  energyTimeBG_->SetActive(refilling);
  if (refilling) energyTime_->SetText(minutes(model.LeftAutoAddEnergyTime()));
  if (unlimited >= 1)
    energy->number->SetText(minutes(unlimited));
  else if (!energy->count.Running())
    energy->number->SetText(model.EnergyNumber());
}

void UICurrencyGroupController::ShowEnergyIcon(int resId) {
  // The sprite is set only when the icon changes, not each second. Find needs no test, as
  // UpdateEnergy has returned already if there is no energy group.
  if (std::exchange(energyIcon_, resId) != resId)
    Find(ResourceId::Energy)->icon->SetSprite(UserData::GetResourceIcon(resId));
}

// --- Arriving rewards ---

void UICurrencyGroupController::UpdateText(int resId, int subNum, int resNum, float time, Callback<void()> callBack) {
  auto* group = Find(resId);
  // The callback runs even without a group, so a caller that waits for it can go on.
  if (!group) return callBack();
  // Ends a count still running, so that two don't write to the same text.
  group->count.Kill();
  // resNum is the total after the reward. With 120 and a subNum of 20 the text goes from 100 over
  // 110 at half time to 120. A subNum above the total starts at 0.
  const int from = std::max(resNum - subNum, 0), to = std::max(resNum, 0);
  auto show = [text = group->number, from, to](float part) {
    text->SetText(from + static_cast<int>(static_cast<float>(to - from) * part));
  };
  // Puts the starting number there at once, before the tween's first step.
  show(0);
  group->count = Tween::Run(this, time, show).OnComplete(std::move(callBack));
}

Ref<Node> UICurrencyGroupController::GetIconTransform(int resId) const {
  auto* group = Find(resId);
  return group && group->icon ? group->icon->GetNode() : nullptr;
}

// Gives a zero vector when the group or its icon is missing.
Vec3 UICurrencyGroupController::GetResourcePosition(int resId) const {
  auto icon = GetIconTransform(resId);
  return icon ? icon->Position() : Vec3();
}

void UICurrencyGroupController::PlayShakeAnim(int resId) {
  if (auto* group = Find(resId); group && group->animator) group->animator->Play("shake");
}
