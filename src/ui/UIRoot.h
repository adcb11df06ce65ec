#pragma once
// UIRoot is the screen that all windows stand on: the root canvas, the node under which windows are created, and the
// root of signs that stand in the world. Whoever needs all touches off holds an InputBlock.

#include "engine/ui/Canvas.h"
#include "framework/Singleton.h"

class UIWindow;

class UIRoot : public Manager<UIRoot> {
 public:
  // Makes a window of its template and controller. None, after one log line, when either is missing.
  UIWindow* CreateWindow(std::string_view path, std::string_view controller = {});
  bool CanCreate(std::string_view path, std::string_view controller = {}) const;

  static Task<> Preload(std::string_view path);  // its template and pictures, in a frame of their own

  Node* WindowParent() const { return windows_.get(); }
  Node* WorldUI() const { return world_.get(); }
  Node* Root() const { return GetNode(); }
  // Above all windows, one over the other. Each fills the screen and takes no touch by itself.
  Node* EffectRoot() const { return effects_.get(); }   // flights and floating numbers
  Node* GuideRoot() const { return guide_.get(); }      // the tutorial
  Node* BlackMask() const { return blackMask_.get(); }  // a black Image under a CanvasGroup; hidden until it is needed
  static constexpr int kEffectOrder = 1000, kGuideOrder = 2000, kBlackMaskOrder = 3000;

  enum ECanvasScaler { S1365_768, S1334_750 };
  void SwitchCanvasScaler(ECanvasScaler scaler);  // the size in layout units that has to fit on the screen

  Vec2 GetScreenCanvasScale() const;  // pixels a layout unit
  Vec2 ScreenToLocal(Vec2 screen) const;
  bool IsPointInArea(Vec2 screen, const Node* area) const;  // the left and lower edges count, the others don't
  // Moves a node back inside the screen, less the margins. True when it stood at an edge or beyond.
  struct Margins {
    float top = 0, bottom = 0, left = 0, right = 0;
  };
  bool FitUIPos(Node* ui, Margins margins) const;
  bool FitUIPos(Node* ui, const Node* safeArea = nullptr) const;

 protected:
  void InitImmediately() override;

 private:
  Ref<Node> windows_, world_, effects_, guide_, blackMask_;
};

// UIWindows knows the controller of each window by its class name. Features fill it in their registration.
class UIWindows {
 public:
  template <class T> static void Register() { Register(TypeName<T>(), TypeOf<T>()); }
  static void Register(std::string_view controller, const ComponentType& type);
  static const ComponentType* Find(std::string_view controller);
};

// Where to put a label that points at something: towards the nearest corner of an area.
struct BubbleLabelInfo {
  enum BubbleArea { LeftTop = 1, RightTop, LeftBottom, RightBottom };

  BubbleLabelInfo(const Node* ui, const Node* rootArea);

  BubbleArea area;
  Vec3 CornerPos, LabelPos, DragOrgPos;
  float Angle = 0, Angle45 = 0;  // degrees
  float L = 200;
};
