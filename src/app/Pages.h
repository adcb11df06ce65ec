#pragma once
// Pages are what a player can read before he agrees. The settings name them: an address on the web, for the browser, or
// a page that ships with the game, for a window: "Pages/OfflineTerms". Such a page is a JSON document with a title and
// sections in each of its languages; English stands in for the others.
//   Pages::Show(ConfigurationController::Instance().TermsOfServiceURL);

#include "engine/ui/Scroll.h"
#include "ui/Cells.h"
#include "ui/UIWindow.h"

namespace Pages {

void Show(const std::string& page);

struct Section {
  std::string heading, text;
  FIELDS(Section, heading, text)
};
struct Page {
  std::string title;
  std::vector<Section> sections;
  FIELDS(Page, title, sections)
};

}  // namespace Pages

namespace UINameConst {
inline constexpr std::string_view UIPage = "Start/UIPage";
}

class PageSection : public View {
 public:
  void Show(const Pages::Section& section);

 private:
  Part<Text> heading{this, "Heading"}, text{this, "Text"};
};

class UIPageController : public UIWindowController {
  Part<Button> close{this, "Root/CloseButton"};
  Part<Text> title{this, "Root/Title"};
  Part<ScrollArea> list{this, "Root/List"};
  Cells<PageSection> sections{this, "Root/List/Viewport/Content/Section"};

  void PrivateAwake() override { BindClose(close); }
  void OnOpenWindow(const Args& args) override;
};
