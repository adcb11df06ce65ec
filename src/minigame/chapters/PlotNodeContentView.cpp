/*
 * Fills the children of a chapter's scenery node from templates picked by chapter, node id and
 * form. Binding maps each node id to its child and places the form that the record calls for.
 * DoEnvDecoration later swaps one child's content for the finished form, with an animation before
 * and after.
 */
#include "minigame/chapters/PlotNodeContentView.h"

#include "engine/animation/Animator.h"
#include "framework/helpers/CommonUtils.h"
#include "minigame/chapters/ChapterIds.h"
#include "minigame/handgames/HandGames.h"

Task<> PlotNodeContentView::DoEnvDecoration(const ChapterNode* node) {
  if (!places_.contains(node->Id)) co_return;
  const auto place = places_.at(node->Id);
  if (!place->Children().empty())
    co_await CommonUtils::PlayAnimationAsync(place->Children().front()->Get<Animator>(), "Close");
  place->DestroyChildren();
  // The form is given outright and not read from the record, because a Decoration node gets here
  // before FinishNode has added its id to finishNodes.
  const auto content = Place(*node, Finished);
  if (!content || !content->Get<Animator>()) co_return;
  HandGames::PlayCommonSound(HandGames::kBlingSound);
  co_await CommonUtils::PlayAnimationAsync(content->Get<Animator>(), node->AnimationName);
}

void PlotNodeContentView::AfterBind() {
  for (auto* child : GetNode()->Children()) {
    auto* node = Context().NodeOf(*child);
    if (!node) continue;
    places_[node->Id] = child;
    Place(*node, Context().IsFinished(*node) ? Finished : Old);
  }
}

// None, after a log line, when the template is missing.
Ref<Node> PlotNodeContentView::Place(const ChapterNode& node, Form form) const {
  const auto path =
      Format("{0}/Chapter{1}Node/Chapter_Node{2}{3}",
             {ChapterIds::kPlotChapterPath, Context().chapter->ChapterId, node.Id, form == Finished ? "_New" : ""});
  const auto layout = LoadAsset<NodeTemplate>(path);
  return layout ? layout->Create(places_.at(node.Id).get()) : nullptr;
}
