/*
 * Lets the player pick one gift from a choice chest and claim it. Opening the window fills the
 * list of gifts and clears the choice, each tap on a card stores its position and redraws
 * everything, and claiming passes the gift to MergeDeals, which decides whether the chest is still
 * there.
 */
#include "merge/bar/UIPopupOneOutOfThreeController.h"

#include "app/UserData.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "merge/bar/MergeDeals.h"
#include "merge/info/MergeInfoView.h"

void UIPopupOneOutOfThreeController::PrivateAwake() {
  BindClose(close);
  Bind(claim, &UIPopupOneOutOfThreeController::OnClaim);
}

void UIPopupOneOutOfThreeController::OnOpenWindow(const Args& args) {
  auto& rows = MergeConfigManager::Instance();
  auto* row = rows.GetItemConfig(args.Get<int>(0));
  auto* offered = rows.GetChoiceChest(args.Get<int>(0));
  // Without a cell the index is -1.
  boxIndex_ = args.Get<int>(1, -1);
  chosen_.reset();
  gifts_.clear();
  if (row && offered) {
    title->SetText("&key." + row->Name_key);
    chest->SetSprite(rows.mergeIcon(row->Image));
    // Gifts without a row are left out here, so Refresh can use each row unchecked.
    std::ranges::copy_if(offered->Item, std::back_inserter(gifts_), [&](int id) { return rows.GetItemConfig(id); });
  }
  Refresh();
}

void UIPopupOneOutOfThreeController::Refresh() {
  choices.Resize(gifts_.size());
  for (std::size_t i = 0; i < gifts_.size(); ++i) {
    auto& card = choices[i];
    const int gift = gifts_[i];
    card.Find("Icon")->Get<Image>()->SetSprite(UserData::GetResourceIcon(gift));
    card.Find("Name")->Get<Text>()->SetText("&key." + MergeConfigManager::Instance().GetItemConfig(gift)->Name_key);
    card.Find("Select")->SetActive(chosen_ == i);
    Bind(card.Get<Button>(), [this, i] {
      chosen_ = i;
      Refresh();
    });
    Bind(card.Find("ButtonTip")->Get<Button>(),
         [gift] { MergeInfoView::Instance().OpenMergeInfo(gift, {.isShowGetResource = false}); });
  }
  hint->SetActive(!chosen_);
  claim->GetNode()->SetActive(chosen_.has_value());
}

void UIPopupOneOutOfThreeController::OnClaim() {
  if (!chosen_) return;
  const int gift = gifts_[*chosen_];
  // The gift flies only if the chest really became it. The window closes either way.
  if (MergeDeals(MergeBoardEnum::Main).Choose(boxIndex_, gift))
    FlyGameObjectManager::Instance().FlyToRewardBox(gift, choices[*chosen_].Position(), {.seconds = 1, .fromScale = 2});
  AnimCloseWindow();
}
