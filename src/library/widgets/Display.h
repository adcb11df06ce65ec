#pragma once
// Small components for templates, each for one matter of display.

#include "engine/io/Assets.h"
#include "engine/ui/Text.h"

// Undoes its parent's scale.
class KeepScale : public Component {
  void Start() override { scale_ = GetNode()->LocalScale(); }
  void LateUpdate() override;
  Vec3 scale_{1, 1, 1};
};

// Shows a child only while this node's rectangle is on the screen.
class UIRenderVisible : public Component {
 public:
  Ref<Node> firstChild;  // "RenderNode" unless told
  FIELDS(UIRenderVisible, firstChild)
  void ForceActive();  // for five seconds

 private:
  void Start() override;
  void Update() override;
  int framesToWait_ = 2;  // for the layout
  double forcedUntil_ = 0;
};

// Has a cell as its child only while it stands within an area of the world. All share one pool, whatever their
// templates.
class UIReuseable : public Component {
 public:
  void Init(Ref<Node> childTemplate, Rect availableRect, Callback<void(Ref<Node>)> initChildCallback);
  static Ref<Node> GetReusedCell(Ref<Node> childTemplate, Ref<Node> parent);
  static void ClearPool();  // the cells stay where they are

 private:
  void FixedUpdate() override;
  Ref<Node> template_, cell_;
  Rect area_;
  Callback<void(Ref<Node>)> onCell_;
  float delay_ = 0.1f;
};

// Shows the Text of its node on an arc, clockwise, a letter at a time. Spaces take no room.
class CircleText : public Component {
 public:
  float radius = 50;
  float srcAngle = 90, totalDegree = 180;  // of the first letter, counter-clockwise from the top; of all
  FIELDS(CircleText, radius, srcAngle, totalDegree)
  void PutAroundCircle(float baseDegree);

 private:
  void LateUpdate() override { PutAroundCircle(srcAngle); }
};

// Adds the order of the canvas around it to that of the particles and sprites below it.
class ParticalOrderInLayer : public Component {
  void Awake() override;
  void OnEnable() override { LateUpdate(); }
  void LateUpdate() override;
  std::vector<std::pair<Ref<Graphic>, int>> orders_;
};

// Moves its node from where it started to a target whenever isPlay is set, and clears that on arriving.
class AnimCurvePlayer : public Component {
 public:
  std::vector<Vec2> TimeAnimationCurve{{0, 0}, {1, 1}};  // seconds, and the part of the way by then
  Ref<Node> targetTransform;
  FIELDS(AnimCurvePlayer, TimeAnimationCurve, targetTransform)
  bool isPlay = false;

 private:
  void Start() override;
  void Update() override;
  AnimationCurve curve_;
  Vec3 start_;
  float seconds_ = 0;
};

// Components by names that the template gives them: <UIDataCtrl keys="title, icon" values="Root/Title, Root/Icon"/>.
class UIDataCtrl : public Component {
 public:
  std::vector<std::string> keys;
  std::vector<Ref<Component>> values;
  FIELDS(UIDataCtrl, keys, values)
  std::map<std::string, Ref<Component>, std::less<>> uiComponentDict;

  void AddEntry(const std::string& key, Ref<Component> value);  // unless the key is there
  void RemoveEntry(const std::string& key);
  void SyncDictionary();  // the first entry of a key counts

 private:
  void Awake() override { SyncDictionary(); }
};

// The base of views whose code a tool writes.
class CodeGenView {
 public:
  virtual ~CodeGenView() = default;
  virtual void FindChildren(Ref<Node> node, bool resetPosition) = 0;
  Ref<Node> transform;
};
