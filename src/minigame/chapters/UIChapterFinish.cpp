/*
 * Carries the chapter's id into the window as its data, and on opening plays a sound and picks the
 * icon that belongs to that id. Closing is what moves the game on: OnClose hands GoOnToNextChapter
 * to the reward's claim as its callback, and that leaves the plot scene with ShowNextChapter to
 * follow.
 */
#include "minigame/chapters/UIChapterFinish.h"

#include "app/audio/AudioManager.h"
#include "minigame/chapters/ChapterIds.h"
#include "minigame/chapters/PlotSys.h"
#include "ui/UINameConst.h"

namespace {

using ChapterData = Framework::UI::UIDataParams<int>;

void GoOnToNextChapter() {
  auto& plot = PlotSys::Instance();
  plot.LeavePlotScene({&plot, &PlotSys::ShowNextChapter});
}

}  // namespace

void UIChapterFinish::Open(int chapterId) {
  Framework::UI::UIManager::Instance().Open<UIChapterFinish>(UINameConst::UIChapterFinish,
                                                             std::make_shared<ChapterData>(chapterId));
}

void UIChapterFinish::OnClose() {
  UIView::OnClose();
  PlotSys::Instance().CheckAndClaimChapterReward(&GoOnToNextChapter);
}

void UIChapterFinish::OnCreate() {
  UIView::OnCreate();
  playOpenSound = false;
  BindButtonEvent({this, &UIChapterFinish::Close});
  for (auto* star : starGroup->Children())
    Bind(star->Get<Button>(), [this, index = star->SiblingIndex()] { OnRateStarClicked(index); });
}

void UIChapterFinish::OnOpen(const Framework::UI::Data& data, Framework::UI::UIStateOpen::Next next) {
  UIView::OnOpen(data, next);
  AudioManager::Instance().PlaySound("sfx_building_done");
  // The cast is to a reference, so data of another type throws std::bad_cast; Open wraps the id in
  // this same type.
  const int chapterId = std::get<int>(dynamic_cast<ChapterData&>(*data).params);
  chapterIcon->SetSprite(Format("{0}/ui_asmr_success_icon_{1}", {ChapterIds::kMiniGameAtlas, chapterId}));
}

void UIChapterFinish::OnRateStarClicked(int index) {
  // A tap on the star with index 2 lights 0, 1 and 2 and darkens the rest, so a later tap can also
  // lower the rating.
  for (auto* star : starGroup->Children()) star->Find("FG")->SetActive(star->SiblingIndex() <= index);
}
