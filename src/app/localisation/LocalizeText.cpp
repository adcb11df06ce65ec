/*
 * Ties a text on the screen to a key, so that it can be shown again in another language. A text
 * beginning with "&key" becomes the Term, and Localize turns the Term into what the base class
 * displays. currLocalize_ remembers the language of the last call, which lets OnEnable catch up on
 * a change missed while the text was inactive. Spacing is separate: LocalizeTMPSetting has to be
 * called for it.
 */
#include "app/localisation/LocalizeText.h"

#include "app/localisation/LocalizationManager.h"
#include "framework/events/EventDispatcher.h"

void LocalizeTextMeshProUGUI::Awake() {
  // The key moves out of the visible text. currLocalize_ is still empty at this point, so the
  // first OnEnable translates it.
  if (text.starts_with("&key")) Term = std::exchange(text, {});
}

void LocalizeTextMeshProUGUI::OnEnable() {
  if (currLocalize_ != LocalizationManager::Instance().GetCurrentLocale()) Localize();
}

void LocalizeTextMeshProUGUI::SetText(std::string value) {
  if (value.starts_with("&key")) return SetTerm(std::move(value));
  Term.clear();
  Text::SetText(std::move(value));
}

void LocalizeTextMeshProUGUI::SetPlainText(std::string value) {
  Term.clear();
  Text::SetPlainText(std::move(value));
}

void LocalizeTextMeshProUGUI::SetTerm(std::string term, Args formats) {
  Term = std::move(term);
  termFormats_ = std::move(formats);
  Localize();
}

void LocalizeTextMeshProUGUI::Localize() {
  auto& language = LocalizationManager::Instance();
  // Noted even without a term, so that a plain text counts as up to date.
  currLocalize_ = language.GetCurrentLocale();
  if (Term.empty()) return;
  // The base method is called on purpose; the override would clear Term.
  Text::SetText(termFormats_.empty() ? language.GetLocalizedString(Term)
                                     : language.GetLocalizedStringWithFormats(Term, termFormats_));
}

void LocalizeTextMeshProUGUI::LocalizeTMPSetting() {
  if (m_Matrial.empty()) return;
  const auto spacing = LocalizationManager::Instance().GetLocaleParam(m_Matrial);
  // The settings are hundredths of the size: 5 at size 40 gives 2 units. lineSpacing is a factor
  // instead, so 20 gives 1.2. A later change of fontSize needs another call.
  letterSpacing = fontSize * spacing.CharacterSpacing / 100;
  lineSpacing = 1 + spacing.LineSpacing / 100;
  wordSpacing = fontSize * spacing.WordSpacing / 100;
  paragraphSpacing = fontSize * spacing.ParagraphSpacing / 100;
  Engine::LayoutChanged();
}

void LocalizeTextMeshProUGUI::DoFade(float alpha, float seconds, Callback<void()> done) {
  Run(Fade(alpha, static_cast<int>(seconds * 30), std::move(done)));
}

// The arguments are taken by value, because the coroutine goes on after DoFade has returned.
Task<> LocalizeTextMeshProUGUI::Fade(float alpha, int steps, Callback<void()> done) {
  const float delta = steps > 0 ? (alpha - color.a) / static_cast<float>(steps) : 0;
  const float start = alpha > 0 ? 0.0f : 1.0f;
  for (int i = 0; i <= steps; ++i) {
    // The last step sets the exact alpha, free of rounding. With 0 steps it is also the first, so
    // the target is reached at once.
    SetAlpha(i == steps ? alpha : start + delta * static_cast<float>(i));
    co_await EndOfFrame();
  }
  done();
}

void LocalizeSpecialTitie::Start() {
  Choose();
  EventDispatcher::Instance().AddEventListener(EventEnum::LANGUAGE_CHNAGE, {this, &LocalizeSpecialTitie::Choose});
}

void LocalizeSpecialTitie::Choose() {
  const bool english = LocalizationManager::Instance().GetCurrentLocale() == "en";
  // Both children must exist, since the results of Find are used without a check.
  Find("En")->SetActive(english);
  Find("Other")->SetActive(!english);
}
