#pragma once
// PathMoveLogic leads a figure of the map round and round a recorded path, a point a frame. The packer records the
// paths from the ways that the areas describe.
//   <Animator name="Loop_hen" clips="Map/Hen"><PathMoveLogic _pathId="101 hen"/> ...

#include "framework/Singleton.h"

struct RT_Point {
  float _x = 0, _y = 0, _z = 0;  // in the world
  float _angle = 0;              // degrees
  FIELDS(RT_Point, _x, _y, _z, _angle)
};

struct RT_PathSegment {
  float _waitTime = 0;                          // seconds, before it begins
  std::string _playAnimName, _defaultAnimName;  // while it moves, and while it waits
  bool _autoRotation = false;                   // turns along the path
  RT_Point _rotateAngle;                        // of the figure's children
  std::vector<RT_Point> _points;
  FIELDS(RT_PathSegment, _waitTime, _playAnimName, _defaultAnimName, _autoRotation, _rotateAngle, _points)
};

struct RT_PathInfo {
  std::string _pathId;
  std::vector<RT_PathSegment> _segmentLists;
  FIELDS(RT_PathInfo, _pathId, _segmentLists)
};

struct RT_PathMap {
  std::vector<RT_PathInfo> _pathInfos;
  FIELDS(RT_PathMap, _pathInfos)
};

class PathMapConfigManager : public Singleton<PathMapConfigManager> {
 public:
  // The file is read when the first path is asked for. Walkers keep what they have got.
  void InitConfig() { pathMap_ = nullptr; }
  void SetPaths(RT_PathMap paths) { pathMap_ = std::make_shared<RT_PathMap>(std::move(paths)); }
  std::shared_ptr<const RT_PathInfo> GetPathInfo(std::string_view pathId);

 private:
  std::shared_ptr<RT_PathMap> pathMap_;
};

class PathMoveLogic : public Component {
 public:
  std::string _pathId;
  FIELDS(PathMoveLogic, _pathId)

 protected:
  void Awake() override;
  void Update() override;

 private:
  const RT_PathSegment& Segment() const { return path_->_segmentLists[segment_]; }
  Vec3 ParentPosition() const { return GetNode()->Parent() ? GetNode()->Parent()->Position() : Vec3(); }
  bool IsWaitTime();
  void PlayAnimation(const std::string& name);
  void SetRotate(const RT_Point& degrees);

  std::shared_ptr<const RT_PathInfo> path_;  // none: it stands still
  std::size_t segment_ = 0, point_ = 0;      // that it moves to next
  float waited_ = 0;
  Vec3 anchor_;  // where its parent stood at first: the path moves with the map, which a chapter parks far away
};
