/*
 * Opens a page in the browser or in the game's own window, depending on its prefix, and fills that
 * window from the page's JSON in the player's language.
 */
#include "app/Pages.h"

#include "app/localisation/LocalizationManager.h"
#include "engine/core/Json.h"
#include "engine/io/Assets.h"
#include "engine/io/Device.h"
#include "ui/FitToList.h"
#include "ui/UIManager.h"

namespace {

// A missing or unreadable file throws inside Guarded, so the window still opens, with whatever was
// read until then, at worst an empty page.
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

  constexpr float kMostHeight = 760;
  // Comes after the sections are filled, since their content decides how much of the 760 is
  // needed.
  FitToList(*list, kMostHeight);
}
