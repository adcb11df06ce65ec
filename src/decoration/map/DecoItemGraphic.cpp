/*
 * Drives how one design rests, is built, taken away, lit and touched. Show puts it at rest;
 * PlayShowAnimation and Hide hand Appear or Remove to Play, which stops the sequence before it,
 * finds the parts, swaps the whole picture for them and waits for the end. The lists of loops,
 * models, figures and steps refer to nodes of the loaded template: OnLoad fills the first three,
 * the first move fills steps_, and OnUnload empties them all.
 */
#include "decoration/map/DecoItemGraphic.h"

#include <charconv>

#include "app/audio/AudioManager.h"
#include "decoration/DecoWorld.h"
#include "decoration/map/MapAssets.h"
#include "decoration/map/PolygonCollider.h"
#include "decoration/map/RuntimeAnimatorManager.h"
#include "decoration/world/DecoSceneRoot.h"

using namespace BuildingAnimationDefine;

namespace {

// The order matters: Appear takes every value from FiguresFirst to Together as one that plays the
// parts.
enum AnimShowType { FiguresFirst, PartsFirst, Together };

constexpr float kStepTime = 0.08f;  // unless the table has one
float StepTime(float configured) { return configured < 0.001f ? kStepTime : configured; }

// The whole name has to be the number: "12" gives 12, while "12b" and an empty name give none.
std::optional<int> NumberOf(std::string_view name) {
  int number = 0;
  const auto [end, error] = std::from_chars(name.begin(), name.end(), number);
  return error == std::errc() && end == name.end() ? std::optional(number) : std::nullopt;
}

// The first marker beside it that names it.
Node* EffectOf(const Node& part) {
  // For a part called "2" the marker "vexSmoke_2" fits: what follows its first underscore is the
  // part's name, and what stands before it is the effect that PlayEffect starts.
  for (auto* marker : part.Parent()->Children())
    if (auto& name = marker->Name(); name.starts_with("vex") && name.substr(name.find('_') + 1) == part.Name())
      return marker;
  return nullptr;
}

void PlayEffect(const Node* marker) {
  if (marker) RuntimeEffectManager::Instance().PlayEffect(*marker, marker->Name().substr(0, marker->Name().find('_')));
}

template <class T> std::vector<Ref<T>> Called(std::string_view prefix, const Node& root) {
  std::vector<Ref<T>> found;
  for (auto* each : root.AllBelow<T>())
    if (each->GetNode()->Name().starts_with(prefix)) found.emplace_back(each);
  return found;
}

}  // namespace

void DecoItemGraphic::Show(bool playNormalAnim) {
  sequence_.Stop();
  if (!node_) return;
  SetActive(!item_.OwnerNode().Config().HideAfterShow);
  ActiveObj(false);
  SetPartsActive(true);
  ShowInParts(false);
  PlayAnimation(NORMAL);
  if (playNormalAnim) RestFigures();
  SetAlive(true);
}

Task<> DecoItemGraphic::Hide(bool playAnim) {
  // Hide is no coroutine, so without the animation the design is hidden when the call returns,
  // even if nobody awaits the task.
  if (playAnim) return Play(Remove());
  sequence_.Stop();
  SetActive(false);
  return {};
}

Task<> DecoItemGraphic::PlayShowAnimation() { return Play(Appear()); }

void DecoItemGraphic::PlayAnimation(std::string_view state) {
  for (auto& [number, pieces] : steps_)
    for (auto& piece : pieces)
      if (piece.animator->Has(state)) piece.animator->Play(state);
}

void DecoItemGraphic::PuffSmoke() const {
  const auto outline = node_ ? node_->Get<PolygonCollider>() : nullptr;
  if (!outline || outline->points.empty()) return;
  const auto [left, right] = std::ranges::minmax(outline->points, {}, &Vec2::x);
  const auto [low, high] = std::ranges::minmax(outline->points, {}, &Vec2::y);
  // The middle of the outline's bounding box; its width goes along with it. x from 1 to 5 and y
  // from 0 to 2 give (3, 1) and 4.
  const Vec3 middle{(left.x + right.x) / 2, (low.y + high.y) / 2};
  RuntimeEffectManager::Instance().PlaySmoke(node_->ToWorld(middle), right.x - left.x);
}

void DecoItemGraphic::ShowSelectStatus(bool isShow) {
  constexpr float kBrightest = 1.2f;
  pulse_.Kill();
  // The pulse uses color and MarkGray uses shade, so neither wipes out the other. The old pulse is
  // killed first, or it would paint over this reset.
  Paint(&Graphic::color, {});
  if (!isShow || !node_) return;
  pulse_ = TweenColor(this, {}, {kBrightest, kBrightest, kBrightest}, 0.6,
                      [this](Color color) { Paint(&Graphic::color, color); })
               .SetDelay(2)
               .SetLoops(-1, Tween::Yoyo);
}

void DecoItemGraphic::MarkGray(bool gray, bool anim) {
  // A DarkColor of 0 or less means that the area does not darken; 0.6 would bring all three
  // channels to 0.6. The tween starts from light_, so a change half way goes on from there.
  const float dark = item_.OwnerNode().Area().Config().DarkColor, wanted = gray && dark > 0 ? dark : 1;
  const auto show = [this](float light) {
    light_ = light;
    Paint(&Graphic::shade, {light, light, light});
  };
  graying_.Kill();
  if (anim && node_ && light_ != wanted)
    graying_ = TweenFloat(this, light_, wanted, 1, show);
  else
    show(wanted);
}

DecoItemTouchResult DecoItemGraphic::TouchTest(Vec2 screen) const {
  DecoItemTouchResult front;
  const auto outline = node_ ? node_->Get<PolygonCollider>() : nullptr;
  if (!outline) return front;
  const Vec2 point = DecoSceneRoot::Instance().mSceneCamera->ToWorld(screen);
  if (!outline->Contains(point)) return front;
  for (auto& sprite : Renders()) {
    const auto* node = sprite->GetNode();
    const DecoItemTouchResult hit{node->ActiveInScene() && sprite->Covers(node->ToLocal({point, node->Position().z})),
                                  node->Position().z};
    if (hit.InFrontOf(front)) front = hit;
  }
  return front;
}

std::string DecoItemGraphic::TemplatePath() const {
  auto& node = item_.OwnerNode();
  return Format("{0}/{1}",
                {MapAssets::PathPrefabBuilding(node.World().Id(), node.Area().Id(), item_.Id()), item_.Id()});
}

void DecoItemGraphic::OnLoad() {
  // Comes before the test for a node, so that a load that failed gives up the atlas too.
  MapAssets::LetGo(MapAssets::DesignAtlas(item_.Id()));
  if (!node_) return;
  node_->SetName(std::to_string(item_.Id()));
  loops_ = Called<Animator>("Loop", *node_);
  models_ = Called<Animator>("model", *node_);
  figures_ = Called<Skeleton>("spine_", *node_);
  SetAlive(false);
  MarkGray(item_.OwnerNode().Area().GetGraphic().IsGray(), false);
}

void DecoItemGraphic::OnUnload() {
  Tweens::Kill(this);
  steps_.clear();
  loops_.clear();
  models_.clear();
  figures_.clear();
  sequence_.Stop();
}

// --- Coming and going ---

Task<> DecoItemGraphic::Play(Task<> sequence) {
  sequence_.Stop();
  if (!node_) co_return;
  // Needs the node, and has to come before the sequence starts, since Appear and Remove walk
  // steps_.
  InitAnimator();
  ShowInParts(true);
  SetActive(true);
  ActiveObj(true);
  sequence_ = Tasks::Start(this, std::move(sequence));
  // Not the handle itself: that would resume the caller inside whatever has stopped the sequence.
  auto ended = Until([running = sequence_] { return !running.Running(); });
  co_await ended;
}

Task<> DecoItemGraphic::Appear() {
  // Hidden here, so that PlayParts can switch on each step when its turn comes.
  SetPartsActive(false);
  SetAlive(false);
  auto& config = item_.Config();
  TaskHandle figures;
  double rest = 0;
  if (config.AnimShowType == FiguresFirst) co_await PlayFigures();
  if (config.AnimShowType == Together) figures = Tasks::Start(node_.get(), PlayFigures());
  if (config.AnimShowType >= FiguresFirst && config.AnimShowType <= Together) {
    for (auto& model : models_) {
      model->GetNode()->SetActive(true);
      model->Play(SHOW);
    }
    rest = co_await PlayParts(StepTime(config.AnimShowStepTime), true);
    co_await Seconds(StepTime(config.AnimShowStepTime));
  }
  if (config.AnimShowType == PartsFirst) co_await PlayFigures();
  co_await figures;
  // Three steps of 0.08 with a longest clip of 0.5 and no figures take 0.24 in PlayParts, 0.08
  // after it and 0.6 here, 0.92 seconds in all.
  co_await Seconds(rest + 0.1);
  ShowInParts(false);
  SetAlive(true);
  if (item_.OwnerNode().Config().HideAfterShow) SetActive(false);
}

Task<> DecoItemGraphic::Remove() {
  constexpr double kWithoutParts = 0.3;
  SetAlive(false);
  for (auto& model : models_) model->GetNode()->SetActive(false);
  const double figuresEnd = Clock::Time() + BeginFigures();
  const double rest = co_await PlayParts(StepTime(item_.Config().AnimCleanStepTime), false);
  // Figures and parts go at the same time, so only the remainder is waited for: figures of 1
  // second, parts that took 0.4 and a rest of 0.5 leave 0.6. A design without parts waits at least
  // 0.3.
  co_await Seconds(std::max(steps_.empty() ? kWithoutParts : rest, figuresEnd - Clock::Time()));
  SetActive(false);
}

// Gives the length of the longest clip. Each step of a building sounds a little higher.
Task<double> DecoItemGraphic::PlayParts(float stepTime, bool isBuilding) {
  double longest = 0;
  float pitch = 1;
  // The map is ordered by number, so gaps cost no time, and parts of the same number in several
  // groups share a step. The pitch goes 1, 1.06, 1.1236 and so on.
  for (auto& [number, pieces] : steps_) {
    for (auto& [animator, effect] : pieces) {
      animator->GetNode()->SetActive(true);
      animator->Play(isBuilding ? SHOW : REMOVE);
      longest = std::max<double>(longest, animator->Length(SHOW));
    }
    // Parts of one name beside each other share a marker, whose effect plays once per step.
    std::set<Node*> effects;
    for (auto& piece : pieces)
      if (effects.insert(piece.effect.get()).second) PlayEffect(piece.effect.get());
    if (isBuilding) AudioManager::Instance().PlaySound("sfx_part_land", false, 1, pitch);
    pitch *= 1.06f;
    co_await Seconds(stepTime);
  }
  co_return longest;
}

Task<> DecoItemGraphic::PlayFigures() {
  if (figures_.empty()) co_return;
  co_await Seconds(BeginFigures());
  RestFigures();
}

// Gives the seconds of the longest.
double DecoItemGraphic::BeginFigures() {
  double longest = 0;
  for (auto& figure : figures_) {
    longest = std::max<double>(longest, figure->Set(FIRST_BUILD_BUILDING_SUCCESS_ANIMATION, false).end);
    PlayEffect(EffectOf(*figure->GetNode()));
  }
  return longest;
}

void DecoItemGraphic::RestFigures() {
  for (auto& figure : figures_) figure->Set("Normal", true);
}

// --- Parts ---

void DecoItemGraphic::InitAnimator() {
  if (!steps_.empty()) return;
  auto& shared = RuntimeAnimatorManager::Instance();
  // Numbered children of the node itself take the common clips, those of a group the clips shared
  // under the group's name.
  AddPieces(*node_, item_.IsDefault() ? shared.GetCommonDisappearAnimator() : shared.GetCommonAppearAnimator());
  for (auto* group : node_->Children())
    if (const auto clips = shared.GetRuntimeAnimator(group->Name())) AddPieces(*group, clips);
}

void DecoItemGraphic::AddPieces(const Node& parent, const std::shared_ptr<AnimationClips>& clips) {
  for (auto* part : parent.Children()) {
    const auto number = NumberOf(part->Name());
    if (!number || part->Get<Animator>()) continue;
    auto* animator = part->Add<Animator>();
    animator->clips = clips;
    steps_[*number].push_back({animator, EffectOf(*part)});
  }
}

void DecoItemGraphic::ShowInParts(bool isInParts) {
  // Callers must have a node. In a template without a "Whole" nothing is swapped, and the parts
  // keep the pictures they have.
  const auto whole = node_->Find("Whole");
  if (!whole) return;
  whole->SetActive(!isInParts);
  for (auto* part : node_->AllBelow<DesignPart>())
    part->sprite = isInParts ? LoadAsset<Sprite>(part->picture) : nullptr;
  if (isInParts) MapAssets::LetGo(MapAssets::PartsAtlas(item_.Id()));
}

void DecoItemGraphic::SetPartsActive(bool active) {
  for (auto& [number, pieces] : steps_)
    for (auto& piece : pieces) piece.animator->GetNode()->SetActive(active);
  for (auto& model : models_) model->GetNode()->SetActive(active);
}

void DecoItemGraphic::SetAlive(bool isAlive) {
  for (auto& loop : loops_) loop->GetNode()->SetActive(isAlive);
}

void DecoItemGraphic::ActiveObj(bool isActive) {
  auto& path = item_.Config().ActiveObjName;
  if (const auto node = path.empty() ? nullptr : node_->Find(path)) node->SetActive(isActive);
}

void DecoItemGraphic::Paint(Color Graphic::*which, Color color) {
  for (auto& sprite : Renders())
    if (sprite) (*sprite).*which = color;
}
