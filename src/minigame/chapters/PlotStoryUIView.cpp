/*
 * Tells a group of story rows one by one while the main camera is drawn a little closer.
 * StartStory waits on goOn_ after each row. A tap on the mask completes that signal, and the skip
 * button also sets isSkipped_, which ends the loop. Then the group is entered as told, and Hide
 * returns the camera to its former size.
 */
#include "minigame/chapters/PlotStoryUIView.h"

#include "app/localisation/LocalizationManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/animation/Tween.h"
#include "engine/core/Utf8.h"
#include "framework/helpers/CommonUtils.h"

namespace {

constexpr float kCloser = 0.5f;
constexpr double kZoomSeconds = 0.5;

}  // namespace

Task<> PlotStoryUIView::StartStory(std::vector<const MiniGame::Plot*> plots) {
  GetNode()->SetActive(true);
  isSkipped_ = false;
  camera_ = Camera::Main();
  sizeBefore_ = camera_ ? camera_->halfHeight : 0;
  FocusCamera(sizeBefore_ - kCloser);
  for (auto* plot : plots) {
    ShowSpeaker(plot->AvatarName);
    // Ends the typing of the row before, which would otherwise go on writing into the same text.
    StopTasks();
    Run(ShowText(LocalizationManager::Instance().GetLocalizedString(plot->LocaleKey)));
    // A fresh signal for each row, since the last one is already completed and would end the wait
    // at once.
    const Signal goOn = goOn_ = Signal();
    co_await goOn;
    if (isSkipped_) break;
  }
  // A skipped story counts as told too.
  Context().record->finishPlot.Add(plots.front()->PlotGroupId);
  Hide();
}

void PlotStoryUIView::Hide() {
  // Leaving the scene calls this even if no story is running, and sizeBefore_ holds a size to
  // return to only once one has begun.
  if (GetNode()->Active()) FocusCamera(sizeBefore_);
  GetNode()->SetActive(false);
}

void PlotStoryUIView::AfterBind() {
  GetNode()->SetActive(false);
  CommonUtils::NotchAdapte(Find("Root"));
  // Looks goOn_ up at the time of the tap, so this one binding serves each new signal.
  Bind(mask, [this] { Signal(goOn_).Complete(); });
  Bind(skip, [this] {
    isSkipped_ = true;
    Signal(goOn_).Complete();
  });
}

// With the face of the village's role of that name, if there is one.
void PlotStoryUIView::ShowSpeaker(const std::string& nameKey) {
  nameText->SetTerm(nameKey);
  if (!portrait) return;
  portrait->DestroyChildren();
  auto* role = GlobalConfigManager::Instance().RolesList.First([&](auto& row) { return row.RoleName == nameKey; });
  if (!role || role->RolePrefabName.empty()) return;
  if (const auto face = LoadAsset<NodeTemplate>("PortraitSpine/" + role->RolePrefabName))
    face->Create(portrait.get())->Stretch();
}

// The letters that are still to come hold their places unseen, so that no line breaks anew.
Task<> PlotStoryUIView::ShowText(std::string sentence) {
  for (std::string_view rest = sentence; !rest.empty();) {
    TakeLetter(rest);
    // The rest is the untyped tail of the sentence, so the sizes give the typed part: "Hello" with
    // "llo" left gives 5 - 3 = 2 bytes, "He".
    const auto typed = sentence.substr(0, sentence.size() - rest.size());
    contentText->SetText(rest.empty() ? typed : typed + "<color=#00000000>" + std::string(rest) + "</color>");
    co_await NextFrame();
  }
}

void PlotStoryUIView::FocusCamera(float size) {
  if (!camera_) return;
  Tweens::Kill(camera_.get());
  TweenFloat(camera_.get(), camera_->halfHeight, size, kZoomSeconds,
             [camera = camera_](float now) { camera->halfHeight = now; });
}
