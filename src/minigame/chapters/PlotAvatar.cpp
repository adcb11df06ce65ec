/*
 * Dresses and animates a chapter's figure by the names in its rows. Loop holds a resting pose,
 * while PlayOnce plays a name through and lets the caller await its end; both skip a name that the
 * figure lacks. TakePose derives the pose from the chapter's record, so it can be called again
 * after anything that disturbed it. PlayOpening may hide the figure behind standIn_, and
 * EndOpening has to follow to bring it back.
 */
#include "minigame/chapters/PlotAvatar.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "framework/helpers/CommonUtils.h"
#include "minigame/chapters/ChapterIds.h"

namespace {

constexpr double kEffectSeconds = 2;
const std::string kAppear = "appear";

// Takes its arguments by value, since the task outlives the call and a reference could dangle
// during the wait.
Task<> PlayOnce(Ref<Skeleton> figure, std::string name) {
  if (!figure || !figure->Has(name)) co_return;
  figure->Set(name, false);
  co_await Seconds(figure->Length(name));
}

}  // namespace

void PlotAvatar::TakePose() {
  auto& context = Context();
  if (auto* next = context.NodeInPlay()) {
    Wear(next->StartAvatarSkin);
    return Loop(next->StartAvatarAnimation);
  }
  auto& finished = context.record->finishNodes();
  if (auto* last = finished.empty() ? nullptr : context.FindNode(finished.back())) {
    Wear(last->FinishAvatarSkin);
    Loop(last->FinishAvatarAnimation);
  }
  // In a Rescue chapter this loop replaces that of the last node, whose skin stays on. It also
  // applies when no node is finished yet.
  if (context.Is(ChapterType::Rescue)) Loop(context.chapter->ChaperFinishIdleAnimation);
}

Task<> PlotAvatar::PlayAvatarAnimation(std::string name) { return PlayOnce(figure_, std::move(name)); }

Task<> PlotAvatar::PlayOpening() {
  auto& chapter = *Context().chapter;
  if (chapter.IsStartPlot && !standIn_) {
    const auto path = Format("{0}/Chapter{1}Node/Chapter{1}_Plot", {ChapterIds::kPlotChapterPath, chapter.ChapterId});
    if (const auto layout = LoadAsset<NodeTemplate>(path))
      standIn_ = layout->Create(GetNode()->Parent().get())->GetBelow<Skeleton>();
    if (standIn_ && figure_) figure_->GetNode()->SetActive(false);
  }
  // If the layout of a start plot can't be loaded, there is no actor: the opening ends at once,
  // without sound, and the figure stays visible.
  const auto actor = chapter.IsStartPlot ? standIn_ : figure_;
  if (!actor) co_return;
  Context().PlayChapterSound(Format("Plot_Chapter{0}", {chapter.ChapterId}));
  co_await PlayOnce(actor, chapter.OpenAnimation);
  if (actor->Has(chapter.OpenFinishAnimation)) actor->Set(chapter.OpenFinishAnimation, true);
}

void PlotAvatar::EndOpening() {
  if (standIn_) standIn_->GetNode()->Destroy();
  if (figure_) figure_->GetNode()->SetActive(true);
  // The opening may have played on the figure itself, so its pose is set anew.
  TakePose();
}

Task<> PlotAvatar::PlayOption(std::string name, bool isRight) {
  if (!figure_ || !figure_->Has(name)) co_return Log::Error("The character has no animation {0}", name);
  // Runs alongside the skeleton; the wait below lasts as long as the skeleton's animation, not
  // this one.
  if (const auto animator = Get<Animator>(); animator && animator->Has(name)) animator->Play(name);
  co_await PlayOnce(figure_, name);
  // After a right option "hug" the figure loops "hug_0", if it has that.
  if (isRight) Loop(name + "_0");
}

Task<> PlotAvatar::PlayAppearAnimation(const ChapterNode* node) {
  if (!figure_ || node->FinishAvatarSkin.empty()) co_return;
  const bool canAppear = figure_->Has(kAppear) && KindOf(*node) != ChapterNodeType::AvatarChange;
  if (canAppear && node->AppearAnimaiton) {
    // For a skin "red" this is "redappear", worn only during the animation; without such a skin
    // "red" is put on straight away.
    const auto forTheMoment = node->FinishAvatarSkin + kAppear;
    Wear(figure_->HasSkin(forTheMoment) ? forTheMoment : node->FinishAvatarSkin);
    co_await PlayOnce(figure_, kAppear);
  }
  Wear(node->FinishAvatarSkin);
  // When nothing could appear and both animations have the same name, the running loop isn't
  // restarted.
  if (canAppear || node->FinishAvatarAnimation != node->StartAvatarAnimation) Loop(node->FinishAvatarAnimation);
}

Task<> PlotAvatar::PlayHappyAnimation(const ChapterNode* node) {
  if (const auto sparks = Find(Format("{0}/FX", {node->Id}))) {
    sparks->SetActive(true);
    // Not awaited: the sparks go out by themselves after two seconds, even if the task has ended
    // because hearts or "Happy" are absent.
    Tween::Run(sparks.get(), kEffectSeconds, {}).OnComplete([sparks] { sparks->SetActive(false); });
  }
  const auto hearts = Find("FXXin");
  const auto happy = Find("Happy");
  if (!hearts || !happy) co_return;
  hearts->SetActive(true);
  happy->SetActive(true);
  co_await CommonUtils::PlayAnimationAsync(happy->Get<Animator>(), "Appear");
  hearts->SetActive(false);
  happy->SetActive(false);
}

void PlotAvatar::AfterBind() {
  // Has to come before TakePose, because Loop and Wear do nothing without a figure.
  figure_ = GetNode()->GetBelow<Skeleton>();
  TakePose();
}

void PlotAvatar::Loop(const std::string& name) {
  if (figure_ && figure_->Has(name)) figure_->Set(name, true);
}

// An empty name in a row keeps the present skin.
void PlotAvatar::Wear(const std::string& skin) {
  if (figure_ && !skin.empty()) figure_->SetSkin(skin);
}
