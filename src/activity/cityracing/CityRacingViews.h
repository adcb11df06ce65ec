#pragma once
// What the city race adds to the entries and posters of the kit.

#include "activity/ActivityEntry.h"
#include "app/localisation/LocalizeText.h"
#include "ui/Cells.h"

// Places 1 to 3 have a medal. For any other the picture is hidden.
void ShowCityRacingMedal(Image& medal, int rank);

// At home and in the order strip: with the medal of the player's place.
class CityRacingEntry : public ActivityEntry {
  Part<Image> medal{this, "Medal"};

  void OnShown(const EntryState&) override;
};

// On the panel of the start poster: the round's number, and the first steps of the tutorial.
class CityRacingStartPanel : public View {
  Part<LocalizeTextMeshProUGUI> title{this, "Title"};
  Part<Node> stage{this, "Stage"}, button{this, "Start/Button"};

  void Start() override;
};

// On the panel of the end poster: a medal for each round that the player has finished.
class CityRacingEndPanel : public View {
  Part<LocalizeTextMeshProUGUI> text{this, "Text"};
  Cells<Node> medals{this, "RewardGroup/RewardNode"};

  void Start() override;
};
