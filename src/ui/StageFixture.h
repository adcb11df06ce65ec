#pragma once
// StageTest shows a template of the test's own on the empty screen of a running game.

#include "engine/draw/Screen.h"
#include "engine/scene/Template.h"
#include "engine/ui/Scroll.h"
#include "library/Register.h"
#include "testing/GameTest.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

class StageTest : public GameTest {
 protected:
  StageTest() {
    RegisterLibrary();
    UIManager::Instance().ClearAllWindows();
  }

  Node* Stage(const std::string& xml) {
    if (stage) stage->Destroy();
    stage = ParseTemplate(xml, "Stage")->Create(UIRoot::Instance().WindowParent());
    return stage.get();
  }
  // A scroll area in the middle of the screen, with more components on its node and more inside its content.
  Node* StageList(Vec2 size, bool sideways, const std::string& beside, const std::string& inside = {}) {
    Stage(Format(R"(<Node name="List" size="{0} {1}">
                      <ScrollArea content="Viewport/Content" viewport="Viewport" horizontal="{2}" vertical="{3}"/>{4}
                      <TouchArea name="Viewport" anchors="fill">
                        <Node name="Content" anchors="top left" pivot="0 1" size="{0} {1}">{5}</Node>
                      </TouchArea>
                    </Node>)",
                 {size.x, size.y, sideways ? "true" : "false", sideways ? "false" : "true", beside, inside}));
    area = stage->Get<ScrollArea>();
    return stage.get();
  }

  // Layout units from the middle of the screen.
  static Vec2 Spot(Vec2 place) { return Screen::Size() / 2 + place * Screen::PixelsPerUnit(); }
  // Moves the content by exactly that much and holds it there.
  static void Pull(Vec2 by, double seconds = 0.2) {
    const Vec2 start = by * (12 / by.Length());
    Pointer::Down(Spot({}));
    Pointer::MoveTo(Spot(start));
    Pointer::MoveTo(Spot(start + by), seconds);
  }
  // And lets go of it without any speed.
  void Scroll(Vec2 by, double seconds = 0.2) {
    Pull(by, seconds);
    area->Stop();
    Pointer::Up();
  }
  // Of a node's upper left corner from that of the stage, rightwards and downwards, in whole units.
  Vec2 Corner(const Ref<Node>& node) const {
    const Vec2 place = stage->ToLocal(node->WorldCorners()[1]);
    return {std::round(place.x - stage->LocalRect().x), std::round(stage->LocalRect().Max().y - place.y)};
  }
  std::size_t Made() const { return area->content->Children().size(); }

  Ref<Node> stage;
  Ref<ScrollArea> area;
};
