#pragma once
// MovieAction is one row of a movie: it waits for its moment, does its deed with the figure, the camera or the piece of
// the map that it controls, and lasts its time.

#include "config/tables/StoryTables.h"
#include "engine/animation/Tween.h"

class MovieAction {
 public:
  // Windows, link and pause change at once. Throws std::invalid_argument, before any of that, for a row that can't be
  // read.
  MovieAction(const Global::StoryMovie& row, Callback<void()> onRewardLanded);

  void Update(float seconds);
  bool IsStop() const { return isStarted_ && time_ >= row_->TimeLine + row_->MovieTime; }
  bool HasPaid() const { return isStarted_ && row_->ActionType == StoryActionType::AddReward; }
  void Exit();  // at the end of the whole movie

 private:
  enum Control { Chief = 1, SceneCamera = 3, StreetCar = 5, MapObject = 10 };
  enum Windows { Hide = 1, Show };

  void ReadNumbers();
  Ref<Node> FindObject() const;
  void Link();
  bool ChangesWindows() const;
  void Start();
  void Pose() const;
  void Move();
  void Zoom() const;
  void Preview(bool isBeginning) const;
  void AddReward() const;

  const Global::StoryMovie* row_;
  Callback<void()> onRewardLanded_;
  std::vector<float> numbers_;  // of its parameter
  Ref<Node> object_, parentBefore_;
  Tween move_;
  float time_ = 0;  // since the movie began
  bool isStarted_ = false;
};
