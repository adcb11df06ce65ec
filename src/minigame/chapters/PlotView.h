#pragma once
// PlotView is the base of the views of a loaded chapter, and PlotSceneContext what they share.
//   context->topView = PlotView::Attach<PlotSceneTopView>(*topGroup, context);

#include "minigame/Named.h"
#include "minigame/chapters/PlotSys.h"

class PlotAvatar;
class PlotNodeContentView;
class PlotNodeUIView;
class PlotSceneTopView;
class PlotSelectionView;

enum class ChapterNodeType { Decoration, MiniGame, AvatarChange, Selection };
enum class ChapterType {
  Makeover = 1,  // each node gives the character a new skin
  Rescue,        // opens with the character's call for help
};

inline ChapterNodeType KindOf(const ChapterNode& node) { return static_cast<ChapterNodeType>(node.NodeType); }

struct PlotSceneContext {
  const MiniGame::Chapter* chapter = nullptr;
  int ChapterIndex = 0;  // in the order of the chapters
  std::shared_ptr<StoragePlotChapter> record;
  std::vector<const ChapterNode*> sceneNodes;  // an id without a row keeps its place, and is none

  Ref<PlotScene> plotScene;
  Ref<PlotSceneTopView> topView;
  Ref<PlotNodeUIView> nodeUIView;
  Ref<PlotAvatar> avatar;
  Ref<PlotNodeContentView> plotNodeContentView;  // these two only where the template has them
  Ref<PlotSelectionView> selectionView;

  bool IsFirstChapter() const { return ChapterIndex == 0; }
  bool Is(ChapterType type) const { return chapter->ChapterType == static_cast<int>(type); }
  const ChapterNode* FindNode(int nodeId) const;
  const ChapterNode* NodeOf(const Node& named) const;  // "Node1301" stands for node 1301
  int PlaceOf(const ChapterNode& node) const;          // from 1
  const ChapterNode* NodeInPlay() const;               // the first that is offered; none at the end
  bool IsFinished(const ChapterNode& node) const { return record->finishNodes.Contains(node.Id); }
  bool IsPaid(const ChapterNode& node) const { return record->paidNodes.Contains(node.Id); }
  bool IsAllFinished() const;
  void PlayChapterSound(std::string_view name) const;
};

class PlotView : public View {
 public:
  template <class T> static Ref<T> Attach(Node& root, std::shared_ptr<PlotSceneContext> context) {
    T* view = root.Add<T>();
    PlotView& base = *view;
    base.context_ = std::move(context);
    base.AfterBind();
    return view;
  }
  PlotSceneContext& Context() const { return *context_; }

 protected:
  virtual void AfterBind() {}  // once, when the parts and the context are there
  template <class T> Ref<T> AttachTo(const Ref<Node>& root) const {
    return root ? Attach<T>(*root, context_) : nullptr;
  }

 private:
  std::shared_ptr<PlotSceneContext> context_;
};
