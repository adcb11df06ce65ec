/*
 * Shows a story as a growing column of speech items and pictures, with backdrops that fade in
 * behind it. OnOpenWindow runs the coroutine Tell, which shows one step, waits AutoPlayDuration
 * and calls Next; a tap calls Next as well, and Next looks up the following step by Next_id until
 * there is none. step_ is the common switch: Next, Continue, Skip and LateUpdate do nothing while
 * it is null. Continue and Skip hand over to StorySubSystem, while the window's own ExitStory
 * clears step_ and runs Disappear, which plays the closing animations, closes the window and then
 * calls back.
 */
#include "story/UIStoryController.h"

#include "app/audio/AudioManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/animation/Skeleton.h"
#include "engine/scene/Template.h"
#include "framework/helpers/CommonUtils.h"
#include "net/GameBIManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "story/StorySubSystem.h"

namespace {

// The order matters, as Tell and AddItem compare by range: up to SpeaksRight it is speech, and
// from 1 to OwnPicture everything but Backdrop becomes an item in the column.
enum Layout { SpeaksLeft = 1, SpeaksRight, RolePicture, WideRolePicture, Backdrop, OwnPicture };  // "Position"

constexpr int kLineSound = 40;
constexpr std::string_view kTapSound = "sxf_ui_common_dialogue";
constexpr float kMargin = 16;  // of a line's own box, so that it may stand out at the top by as much
constexpr float kFadeSeconds = 0.2;
constexpr float kOverlap = 16;  // of one item with the next

std::shared_ptr<Sprite> Picture(const std::string& name) {
  return name.empty() ? nullptr : LoadAsset<Sprite>("UIStoryAtlas/" + name);
}

// The first two stories tell how newcomers take them.
enum class Taken { Started, Continued, Skipped };
// A pair that has no row sends nothing, so skipping story 101001 goes unreported, unlike skipping
// 102001.
void SendFtueBi(Taken taken, int storyId) {
  using enum GameEventType;
  constexpr struct {
    int story;
    Taken taken;
    GameEventType event;
  } kEvents[] = {{101001, Taken::Started, GameEventFtue4},
                 {101001, Taken::Continued, GameEventFtue5},
                 {102001, Taken::Started, GameEventFtue39},
                 {102001, Taken::Continued, GameEventFtue40},
                 {102001, Taken::Skipped, GameEventFtue41}};
  for (auto& row : kEvents)
    if (row.story == storyId && row.taken == taken) GameBIManager::Instance().SendGameEvent(row.event);
}

}  // namespace

// --- A line ---

void UIStoryDialogItem::Init(const Global::Story& step, const Global::Roles& role) {
  name->SetTerm(role.RoleName);
  line->SetTerm(step.En);
  ShowPortrait(role);
  // A role whose colour has no row keeps the look of the prefab; its name, line and face are set
  // by now.
  auto* colors = GlobalConfigManager::Instance().RoleColorList.Find(role.RoleColor);
  if (!colors) return;
  headBg->SetSprite(Picture(colors->HeadBg));
  nameBg->SetSprite(Picture(colors->NameBg));
  lineBg->SetSprite(Picture(colors->ContentBg));
  if (!colors->NameMaterial.empty()) name->outline = Look::Color(colors->NameMaterial);
}

// Takes the loop off the running animation instead of stopping it, so that the face ends its
// present round and doesn't freeze in the middle.
void UIStoryDialogItem::Listen() {
  auto face = GetNode()->GetBelow<Skeleton>();
  if (face && face->Current()) face->Current()->loop = false;
}

// A role without a prefab name gets the still picture. Otherwise a skeleton is created next to the
// still, under the same parent, and moved sideways by the role's Offset.
void UIStoryDialogItem::ShowPortrait(const Global::Roles& role) {
  still->GetNode()->SetActive(role.RolePrefabName.empty());
  if (role.RolePrefabName.empty()) return still->SetSprite(Picture(role.RolePicName));
  const auto prefab = LoadAsset<NodeTemplate>("Prefabs/PortraitSpine/" + role.RolePrefabName);
  if (!prefab) return;
  auto* portrait = prefab->Create(still->GetNode()->Parent().get());
  portrait->Stretch();
  portrait->SetAnchoredPosition({static_cast<float>(role.Offset), 0});
  if (auto face = portrait->GetBelow<Skeleton>()) face->Set(role.RoleAniName, true);
}

// --- The window ---

void UIStoryController::ExitStory(Callback<void()> onGone) {
  // A second call ends here, and its onGone is not called.
  if (!step_) return;
  step_ = nullptr;
  // This has to come before Run, or it would stop Disappear too. It ends the wait in Tell, so that
  // no further step arrives while the window closes.
  StopTasks();
  Run(Disappear(std::move(onGone)));
}

bool UIStoryController::OnBack() {
  Skip();
  return true;
}

void UIStoryController::PrivateAwake() {
  isPlayDefaultAudio = false;
  CommonUtils::NotchAdapte(Find("Dialog"));
  Engine::onBackKey += {this, &UIStoryController::Skip};
  Bind(anywhere, &UIStoryController::Next);
  Bind(skip, &UIStoryController::Skip);
  Bind(goOn, &UIStoryController::Continue);
}

void UIStoryController::OnOpenWindow(const Args& args) {
  first_ = args.Get<const Global::Story*>(0);
  if (!first_) return;
  SendFtueBi(Taken::Started, first_->Id);
  Run(Tell(first_));
}

// Lines that would be cut through at the top fade, and come back when they are scrolled down. The last is left to its
// own clip.
void UIStoryController::LateUpdate() {
  const auto& items = scroll->content->Children();
  if (!step_ || items.empty()) return;
  const auto viewport = scroll->Viewport();
  // The share of a full fade that fits into this frame: with 0.05 seconds a frame it is 0.25, so
  // four frames take an item from 1 to 0.
  const float change = Clock::Delta() / kFadeSeconds;
  for (auto* item : std::span(items).first(items.size() - 1)) {
    // The item's upper edge, brought into the viewport's space, since the content moves under the
    // viewport. An edge 20 above the viewport's top is beyond the margin of 16 and fades; one 10
    // above it comes back.
    const float top = viewport->ToLocal(item->ToWorld(item->LocalRect().Max())).y;
    const float beyond = top - viewport->LocalRect().Max().y;
    auto& alpha = item->GetOrAdd<CanvasGroup>()->alpha;
    alpha = std::clamp(beyond > kMargin ? alpha - change : alpha + change, 0.0f, 1.0f);
  }
}

Task<> UIStoryController::Tell(const Global::Story* step) {
  step_ = step;
  // A tap may stop FadeInBackdrop halfway. It has given the backdrop its picture by then, so
  // switching that on and the coming one off shows the finished state at once.
  backdrop->GetNode()->SetActive(backdrop->sprite != nullptr);
  comingBackdrop->GetNode()->SetActive(false);
  auto* role = GlobalConfigManager::Instance().RolesList.Find(step->Role_id);
  if (!role) {
    Log::Error("未查询到roleConfig:{0} StoryID:{1}", step->Role_id, step->Id);  // "No such role"
    co_return StorySubSystem::Instance().ExitStory();
  }
  // speaker_ is still the item of an earlier line here, and AddItem replaces it for speech alone.
  // After a picture the same speaker is told again, which changes nothing.
  if (speaker_) speaker_->Listen();
  if (step->Position == Backdrop)
    Run(FadeInBackdrop(Picture(role->RolePicName)));
  else if (step->Position >= SpeaksLeft && step->Position <= OwnPicture)
    AddItem(*step, *role);
  AudioManager::Instance().PlaySound(kLineSound);
  // A tap during the wait goes through Next, whose StopTasks ends this task. Without that, the old
  // wait would run on and cut the following step short.
  co_await Seconds(AutoPlayDuration);
  Next();
}

void UIStoryController::AddItem(const Global::Story& step, const Global::Roles& role) {
  // OwnPicture is 6 and becomes 4 here, so it shares the prefab of WideRolePicture. Backdrop, 5,
  // has been sorted out in Tell.
  const int form = std::min<int>(step.Position, WideRolePicture);
  const auto prefab = LoadAsset<NodeTemplate>("Prefabs/UIStory/UIStoryItem" + std::to_string(form));
  if (!prefab) return;
  auto* item = prefab->Create(scroll->content.get());
  if (step.Position <= SpeaksRight) {
    speaker_ = item->GetOrAdd<UIStoryDialogItem>();
    speaker_->Init(step, role);
  } else {
    auto picture = GetItem<Image>("Root/Image", item);
    picture->SetSprite(Picture(step.Position == OwnPicture ? step.PicName : role.RolePicName));
    if (step.Position == OwnPicture) picture->SetNativeSize();
  }
  ScrollTo(*item);
}

Task<> UIStoryController::FadeInBackdrop(std::shared_ptr<Sprite> picture) {
  backdrop->GetNode()->SetActive(false);
  comingBackdrop->GetNode()->SetActive(true);
  // Both images get the picture before the wait, so that Tell can finish the change if this task
  // is stopped.
  backdrop->sprite = comingBackdrop->sprite = picture;
  comingBackdrop->SetAlpha(0);
  TweenFloat(comingBackdrop.get(), 0, 1, 1, {comingBackdrop.get(), &Image::SetAlpha});
  // The fade in is over after 1 second. At 2 seconds the backdrop comes on with the same picture,
  // and the coming image can fade out without uncovering anything; the whole lasts 3 seconds, as
  // long as AutoPlayDuration.
  co_await Seconds(2);
  backdrop->GetNode()->SetActive(true);
  TweenFloat(comingBackdrop.get(), 1, 0, 1, {comingBackdrop.get(), &Image::SetAlpha});
}

void UIStoryController::ScrollTo(const Node& item) {
  // Items overlap by 16, so an item 216 high takes the column from its initial 100 to 300. In a
  // viewport 250 high, the content then moves up by 50.
  height_ += item.Size().y - kOverlap;
  scroll->content->SetSize({scroll->content->Size().x, height_});
  const float overflow = height_ - scroll->Viewport()->Size().y;
  if (overflow <= 0) return;
  // The earlier movement aims at a smaller overflow and would pull against the new one.
  scrolling_.Kill();
  scrolling_ = MoveToAnchored(scroll->content.get(), {0, overflow}, 0.3);
}

void UIStoryController::Next() {
  if (!step_) return;
  // Comes before the next Tell is run, which would otherwise be stopped along with the old one.
  StopTasks();
  AudioManager::Instance().PlaySound(kTapSound);
  if (auto* next = GlobalConfigManager::Instance().GetTableStory(step_->Next_id)) return (void)Run(Tell(next));
  // The story has no further step, but step_ keeps the last one, so that Continue and Skip still
  // work. From here on the player may scroll back through the lines.
  if (speaker_) speaker_->Listen();
  scroll->vertical = true;
  tapHint->SetActive(false);
  goOn->GetNode()->SetActive(true);
}

void UIStoryController::Continue() {
  if (!step_) return;
  StorySubSystem::Instance().ExitStory();
  SendFtueBi(Taken::Continued, first_->Id);
  // The story is filed under its first step, as step_ has moved on and may be null after leaving.
  StorageManager::Instance().GetStorage<StorageHome>().dialogData.skipInfoDic.Set(first_->Id, 0);
}

void UIStoryController::Skip() {
  if (!step_) return;
  StorySubSystem::Instance().ExitStory();
  SendFtueBi(Taken::Skipped, first_->Id);
  skip->GetNode()->SetActive(false);
}

Task<> UIStoryController::Disappear(Callback<void()> onGone) {
  for (auto* item : scroll->content->Children()) {
    // Items that LateUpdate has faded out entirely play no exit animation.
    const auto group = item->Get<CanvasGroup>();
    const bool hasFaded = group && group->alpha == 0;
    if (auto animator = item->Get<Animator>(); animator && !hasFaded) animator->Play("disappear");
  }
  co_await Seconds(0.33);
  Get<Animator>()->Play("UIStory_disappear");
  co_await Seconds(0.2);
  // Comes about 0.53 seconds after ExitStory, once both animations have had their time; onGone
  // follows the closing, so the caller goes on without this window.
  CloseWindowWithinUIMgr(true);
  onGone();
}
