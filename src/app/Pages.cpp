#include "app/Pages.h"

#include "app/localisation/LocalizationManager.h"
#include "engine/core/Json.h"
#include "engine/io/Assets.h"
#include "engine/io/Device.h"
#include "engine/ui/Groups.h"
#include "ui/UIManager.h"

namespace {

Pages::Page ReadPage(const std::string& name) {
  Pages::Page page;
  Guarded(name, [&] {
    const auto file = LoadBuiltIn<TextAsset>(name);
    if (!file) throw std::runtime_error("the page is missing");
    const auto languages = Json::Parse(file->text);
    const auto* own = languages.Find(LocalizationManager::Instance().GetCurrentLocale());
    ReadJson(own ? *own : languages["en"], page);
  });
  return page;
}

}  // namespace

void Pages::Show(const std::string& page) {
  if (page.starts_with("Pages/"))
    UIManager::Instance().OpenWindow(UINameConst::UIPage, {page});
  else
    Device::OpenUrl(page);
}

void PageSection::Show(const Pages::Section& section) {
  heading->GetNode()->SetActive(!section.heading.empty());
  heading->SetPlainText(section.heading);
  text->SetPlainText(section.text);
}

void UIPageController::OnOpenWindow(const Args& args) {
  const auto page = ReadPage(args.Get<std::string>(0));
  title->SetPlainText(page.title);
  sections.Show(page.sections);
  FitToText();
}

// A short page makes a low window; a long one scrolls.
void UIPageController::FitToText() {
  auto panel = list->GetNode()->Parent();
  const float room = list->GetNode()->Size().y, needed = list->content->Get<LineGroup>()->Preferred(Axis::Y);
  if (needed < room) panel->SetSize(panel->Size() - Vec2(0, room - needed));
}
