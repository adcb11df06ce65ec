/*
 * Shows the coin count and the progress of a chapter, both read afresh at each refresh. In between
 * they are animated: a consumption event rolls the count down, and UpdateProgressBar grows the bar
 * before the marks change. The top view attaches both widgets and passes its own refresh on to
 * them.
 */
#include "minigame/chapters/PlotSceneTopView.h"

#include "engine/animation/Tween.h"

namespace {

constexpr double kRollSeconds = 1, kGrowSeconds = 0.5;

}  // namespace

// --- The coins ---

void CloverWidget::OnRefreshData() {
  // A roll still under way would write over the fresh count.
  Tweens::Kill(this);
  ShowCount(PlotSys::Instance().GetCostItemCount());
}

void CloverWidget::AfterBind() {
  icon->SetSprite(UserData::GetResourceIcon(PlotSys::kCostItem));
  EventDispatcher::Instance().AddEventListener(EventEnum::ConsumeRes, {this, &CloverWidget::OnConsumed});
  OnRefreshData();
}

void CloverWidget::OnConsumed(const BaseEvent& event) {
  if (event.datas.Get<int>(0) != PlotSys::kCostItem) return;
  const int left = PlotSys::Instance().GetCostItemCount();
  const auto spent = static_cast<float>(event.datas.Get<int>(1));
  Tweens::Kill(this);
  // The part still to roll is added to what is left. With 30 left and 20 spent, the text runs from
  // 50 down to 30, and rounding up keeps 30 from showing before the roll ends.
  TweenFloat(this, spent, 0, kRollSeconds,
             [this, left](float more) { ShowCount(left + static_cast<int>(std::ceil(more))); });
}

void CloverWidget::ShowCount(int count) { countText->SetText(ToText(count, "N0")); }

// --- The nodes ---

float PlotProgressBar::PartOf(int finished, int nodes) {
  if (finished <= 0) return 0;
  if (finished >= nodes) return 1;
  // With 5 of 10 nodes this gives 0.944 / 10 * 5 + 0.03 = 0.502. The two checks above pin the ends
  // to 0 and 1, and also keep a count of 0 nodes from reaching the division.
  return 0.944f / static_cast<float>(nodes) * static_cast<float>(finished) + 0.03f;
}

void PlotProgressBar::OnRefreshData() {
  slider->SetValue(PartOf(Finished(), Nodes()));
  marks.Resize(static_cast<std::size_t>(Nodes()));
  int number = 0;
  for (auto& mark : marks) {
    ++number;
    // Uses the same formula as the slider, so the fill ends at the last finished mark. Marks fill
    // from the first one by count, whichever nodes were finished.
    const Vec2 place{PartOf(number, Nodes()), 0.5f};
    mark->SetAnchors(place, place);
    mark->Find("Dot")->SetActive(number <= Finished());
    mark->Find("bg_num")->SetActive(number > Finished());
    mark->Find("bg_num")->GetBelow<Text>()->SetText(number);
  }
}

Task<> PlotProgressBar::UpdateProgressBar() {
  const auto growing = TweenFloat(this, slider->value, PartOf(Finished(), Nodes()), kGrowSeconds,
                                  [this](float part) { slider->SetValue(part); });
  co_await growing.Wait();
  OnRefreshData();
}

// --- Both ---

void PlotSceneTopView::OnRefreshData() {
  progressBar->OnRefreshData();
  cloverWidget->OnRefreshData();
}

void PlotSceneTopView::AfterBind() {
  progressBar = AttachTo<PlotProgressBar>(GetItem("ProgressBar"));
  cloverWidget = AttachTo<CloverWidget>(GetItem("CloverWidget"));
}
