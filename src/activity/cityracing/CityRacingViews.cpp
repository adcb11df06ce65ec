/*
 * Fills the city race's entry and poster panels from the model when they are shown, and holds the
 * one rule by which a place becomes a medal picture. The entry shows the current standing, the
 * start panel also sets off the tutorial, and the end panel looks back on a week whose reward can
 * be had.
 */
#include "activity/cityracing/CityRacingViews.h"

#include "activity/UIActivityPosterController.h"
#include "activity/cityracing/CityRacingModel.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kMedals = 3;

CityRacingModel& Model() { return CityRacingModel::Instance(); }

}  // namespace

void ShowCityRacingMedal(Image& medal, int rank) {
  // Place 2 gives event_place_2; place 4 only hides the node and keeps its old sprite.
  medal.GetNode()->SetActive(rank <= kMedals);
  if (rank <= kMedals) medal.SetSprite("EventShared/event_place_" + std::to_string(rank));
}

void CityRacingEntry::OnShown(const EntryState&) {
  const auto round = Model().CurRound();
  // Without a running round the medal of place 1 stands in.
  ShowCityRacingMedal(*medal, round && Model().IsRunning() ? CityRacingUtils::MyRank(*round) : 1);
}

void CityRacingStartPanel::Start() {
  if (const auto round = Model().CurRound())
    title->SetTerm("ui_cityracing_round", {CityRacingUtils::GetRoundString(*round)});
  auto& tutorial = Tutorial();
  // Both targets are registered before the trigger, so that the first step finds what it points
  // at.
  tutorial.RegisterTarget(GuideTargetType::CityRacingStartUIDes, stage, {.topLayers = {stage}});
  tutorial.RegisterTarget(GuideTargetType::CityRacingStartUIBtn, button, {.topLayers = {button}});
  if (!tutorial.IsShowingGuide()) tutorial.Trigger(GuideTriggerPosition::CityRacingStartUIDes);
}

void CityRacingEndPanel::Start() {
  std::vector<int> ranks;
  if (auto* week = Model().GetFirstWeekCanGetReward())
    for (auto& [number, round] : week->cityRacingRoundList)
      if (round->isFinish) ranks.push_back(CityRacingUtils::MyRank(*round));
  medals.Show(ranks, [](Node& cell, int rank) { ShowCityRacingMedal(*cell.Find("Medal")->Get<Image>(), rank); });
  text->SetTerm(ranks.empty() ? "ui_cityracing_end_none" : "ui_cityracing_end");
  if (ranks.empty()) FoldPosterCloth(*GetNode());
}
