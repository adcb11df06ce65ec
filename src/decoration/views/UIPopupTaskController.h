#pragma once
// The list of repairs: the day's progress, what can be built next in each open area, and the area that opens after
// them. Its help popup shows one area.

#include "decoration/views/DayStrip.h"
#include "decoration/views/NodePriceButton.h"
#include "ui/UIWindow.h"

class DecoArea;

class TaskDecorItemCell : public View {
 public:
  void InitData(DecoNode& node, Callback<void()> onTap);

 private:
  Part<Image> icon{this, "Icon"};
  Part<LocalizeTextMeshProUGUI> title{this, "Title"};
  Part<Button> button{this, "Button"};
  Part<NodePriceButton> price{this, "Button"};
};

// An area with its open points, or, without any, one that is still locked.
class TaskDecorItem : public View {
 public:
  void InitData(DecoArea& area, const std::vector<DecoNode*>& nodes, Callback<void(DecoNode&)> onNode,
                Callback<void()> onHelp);

 private:
  Part<Image> picture{this, "Head/Icon"};
  Part<Node> padlock{this, "Head/Lock"};
  Part<LocalizeTextMeshProUGUI> title{this, "Head/TitleText"};
  Part<LocalizeTextMeshProUGUI> text{this, "Head/ContentText"};
  Part<Button> help{this, "Head/HelpButton"};
  Cells<TaskDecorItemCell> rows{this, "Row"};
};

// Opens with true for the chapters and with false for the repairs. Without that, as from the board, it shows the
// chapters while they alone can be paid.
class UIPopupTaskController : public UIWindowController {
 public:
  static void CloseView(Callback<void()> onEnd);  // at once when it isn't open
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/ButtonClose"};
  Part<Node> panel{this, "Root"}, list{this, "Root/List"};
  Part<DayStrip> days{this, "Root/Slider"};
  Part<Node> comingSoon{this, "Root/comingSoon"};
  Cells<TaskDecorItem> areas{this, "Root/List/Viewport/Content/Area"};

  void PrivateAwake() override { Bind(close, &UIPopupTaskController::OnClose); }
  void OnOpenWindow(const Args& args) override;
  void OnNode(DecoNode& node);
  void OnClose();
};

// Opens with a Ref<DecoArea> and the Ref<DecoNode> to which its button leads.
class UIPopupTaskHelpController : public UIWindowController {
 public:
  void ClickUIMask() override;

 private:
  Part<Button> close{this, "Root/CloseButton"};
  Part<Button> show{this, "Root/Button"};
  Part<Image> picture{this, "Root/Image"};
  Part<LocalizeTextMeshProUGUI> title{this, "Root/Title"};
  Part<LocalizeTextMeshProUGUI> text{this, "Root/Text"};

  void OnOpenWindow(const Args& args) override;
  void OnClose();
};
