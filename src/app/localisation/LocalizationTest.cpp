/*
 * Runs the localisation through launches, lookups, language switches and text layout, and then
 * checks the game's own tables. The Localisation fixture writes small tables before the game
 * starts, and the tests call Start or Launch themselves. Tables are read lazily and then kept, so
 * whatever a test needs in them has to be written before the first lookup in that language.
 */
#include "app/localisation/LocaleConfigManager.h"
#include "app/localisation/LocalizationManager.h"
#include "app/localisation/LocalizeText.h"
#include "engine/core/Json.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "testing/GameTest.h"

namespace {

class Localisation : public NotStartedTest {
 protected:
  // The entries cover the edge cases: an empty value, a key named twice in one text, an unknown
  // and an empty place, a circle, and an entry without a key. UI_english stands in the English
  // table alone, and the French document isn't JSON at all.
  Localisation() {
    Write(
        "Configs/LocaleConfig/locale_en",
        R"json([{"Key": "UI_ok", "Value": "OK"}, {"Key": "UI_level", "Value": "Level {0}"}, {"Key": "UI_english", "Value": "x"},
             {"Key": "UI_empty", "Value": ""}, {"Key": "A", "Value": "a %{UI_ok} %{UI_ok} %{Nowhere} %{}"},
             {"Key": "Ring", "Value": "(%{Ring2})"}, {"Key": "Ring2", "Value": "[%{Ring}]"}, {"Value": "lost"}])json");
    Write("Configs/LocaleConfig/locale_pt",
          R"json([{"Key": "UI_ok", "Value": "Certo"}, {"Key": "UI_level", "Value": "Nível {0}"}])json");
    Write("Configs/LocaleConfig/locale_fr", "no table");
  }
  auto& Manager() { return LocalizationManager::Instance(); }
  auto& Record() { return StorageManager::Instance().GetStorage<StorageCommon>(); }
};

TEST_F(Localisation, TheFirstStartSpeaksTheLanguageOfTheDevice) {
  for (auto& [language, locale] : std::map<std::string, std::string>{
           {"pt_BR", "pt"}, {"ja_JP", "jp"}, {"ko", "kr"}, {"zh_CN", "zh"}, {"zh_TW", "en"}, {"el_GR", "en"}}) {
    End();
    // Without the saved record MatchLanguage has to ask the device again, so each round is a first
    // start.
    Preferences::DeleteAll();
    Device::Get().language = language;
    Launch();
    EXPECT_EQ(Manager().GetCurrentLocale(), locale) << language;
    EXPECT_EQ(Record().locale(), locale);
    EXPECT_EQ(Record().origLocale(), locale);
  }
  // From then on the player's choice holds.
  EXPECT_TRUE(Manager().SetCurrentLocale("pt"));
  EXPECT_FALSE(Manager().SetCurrentLocale("pt"));
  EXPECT_FALSE(Manager().SetCurrentLocale("it"));
  // The device still says "zh_TW", which would give English, so "pt" can only come from the saved
  // record.
  Restart();
  EXPECT_EQ(Manager().GetCurrentLocale(), "pt");
}

TEST_F(Localisation, KeysBecomeTexts) {
  Start();
  std::vector<std::string> errors;
  auto before = Log::Listen([&](Log::Level level, const std::string& line) {
    if (level == Log::Errors && line.starts_with("GetLocalString")) errors.push_back(line);
  });
  // UI_quit_game_tips_text isn't in the table written above and has to come from the built-in
  // layer. In "A" the second UI_ok expands as well, because a key leaves the list of open keys
  // once its text is done.
  for (auto& [key, text] :
       std::vector<std::pair<std::string, std::string>>{{"UI_ok", "OK"},
                                                        {"  &key.UI_ok ", "OK"},
                                                        {"", ""},
                                                        {"&key", ""},
                                                        {"UI_empty", ""},
                                                        {"UI_quit_game_tips_text", "Do you want to leave the game?"},
                                                        {"A", "a OK OK Nowhere %{}"},
                                                        {"Ring", "([Ring])"},
                                                        {"&key.Missing", "Missing"},
                                                        {"Missing", "Missing"}})
    EXPECT_EQ(Manager().GetLocalizedString(key), text) << key;
  EXPECT_EQ(errors.size(), 1u) << "a missing key is told once";
  EXPECT_EQ(Manager().GetLocalizedString("UI_english", "pt"), "UI_english") << "no other language helps out";
  // The French document fails to parse, which leaves an empty table, and the key shows itself.
  EXPECT_EQ(Manager().GetLocalizedString("UI_ok", "fr"), "UI_ok");
  // The listener holds a reference to errors, so the earlier one is put back before that vector
  // goes away.
  Log::Listen(before);

  EXPECT_EQ(Manager().GetLocalizedStringWithFormats("&key.UI_level", {5}), "Level 5");
  // With no values the place {0} can't be filled, and FormatCSharp returns the text unchanged.
  EXPECT_EQ(Manager().GetLocalizedStringWithFormats("UI_level", {}), "Level {0}");
  // 1 fills the first place, "%%" is copied as a pair so the "s" behind it is plain, and "two"
  // fills "%S". No value is left for the last place.
  EXPECT_EQ(LocalizationManager::Format("%s of %%s, %S and %s", {1, "two"}), "1 of %%s, two and %s");

  // Only the English field is set. The empty fields of the other languages are skipped, and the
  // English text wins over "OK" because added texts are asked first.
  LocaleConfigManager::Instance().AddedI18nConfigs({{.Key = "UI_ok", .En = "Fine"}});
  EXPECT_EQ(Manager().GetLocalizedString("UI_ok"), "Fine");
}

TEST_F(Localisation, WhatIsOnTheScreenFollowsTheLanguage) {
  Start();
  auto make = [](std::string text) {
    auto* made = Node::Create()->Add<LocalizeTextMeshProUGUI>();
    made->SetText(std::move(text));
    return made;
  };
  auto *term = make("&key.UI_ok"), *level = make(""), *plain = make("&key.UI_ok"), *hidden = make("&key.UI_ok");
  // The term is still empty here, so nothing is shown yet, but the value is kept and SetTerm uses
  // it in the next line.
  level->SetTermFormats({5});
  level->SetTerm("UI_level");
  plain->SetText("Molly");
  // An inactive text is passed over when the language changes. It still remembers "en" and so
  // translates itself when it is shown again.
  hidden->GetNode()->SetActive(false);
  EXPECT_EQ(term->text, "OK");

  Manager().SetCurrentLocale("pt");
  EXPECT_EQ(term->text, "Certo");
  EXPECT_EQ(level->text, "Nível 5");
  EXPECT_EQ(plain->text, "Molly");
  hidden->GetNode()->SetActive(true);
  EXPECT_EQ(hidden->text, "Certo");
  plain->GetNode()->SetActive(false);
  plain->GetNode()->SetActive(true);
  EXPECT_EQ(plain->text, "Molly");
}

TEST_F(Localisation, ATextFromOutsideIsShownLetterForLetter) {
  Start();
  auto* name = Node::Create()->Add<LocalizeTextMeshProUGUI>();
  // Gives SetPlainText a term to clear; if the term stayed, Localize would bring back "OK".
  name->SetTerm("UI_ok");
  for (const std::string given : {"&keyboard", "&key.UI_ok", "<size=400>Al", "<sprite=Icons/coin>"}) {
    name->SetPlainText(given);
    name->Localize();
    EXPECT_EQ(name->text, given);
    // The given texts are plain ASCII, so bytes and letters agree in number, and a mark that was
    // obeyed would make the count smaller.
    EXPECT_EQ(name->Letters().size(), given.size()) << given;
  }
  name->SetText("<b>Al</b>");
  EXPECT_EQ(name->Letters().size(), 2u);
}

TEST_F(Localisation, ATextTakesTheSpacingOfItsStyleInItsLanguage) {
  Start();
  auto* text = Node::Create()->Add<LocalizeTextMeshProUGUI>();
  // At size 100 a hundredth of the size is one unit, so the settings can be added to the measured
  // size as they are.
  text->fontSize = 100;
  text->wrap = false;
  text->SetText("a b\nc");
  const auto plain = text->PreferredSize();
  text->m_Matrial = "Body";
  for (auto* locale : {"jp", "kr"}) {
    Manager().SetCurrentLocale(locale);
    text->LocalizeTMPSetting();
    const auto style = Manager().GetLocaleParam("Body");
    // Makes sure that real settings were found; with all zeros the comparisons below would prove
    // nothing.
    ASSERT_GT(style.LineSpacing, 0);
    // The widest line, "a b", has three characters and one space. The single line break accounts
    // for one ParagraphSpacing in the height.
    EXPECT_NEAR(text->PreferredSize().x, plain.x + 3 * style.CharacterSpacing + style.WordSpacing, 0.01);
    EXPECT_NEAR(text->PreferredSize().y, plain.y * (1 + style.LineSpacing / 100) + style.ParagraphSpacing, 0.01);
  }
  text->m_Matrial = "Unknown";
  text->LocalizeTMPSetting();
  EXPECT_EQ(text->PreferredSize(), plain);
}

TEST_F(Localisation, AJapaneseLineEndsWithAPhraseAndNeverInsideKatakana) {
  Start();
  auto* text = Node::Create()->Add<LocalizeTextMeshProUGUI>();
  text->fontSize = 10;
  // One place means that the letters from first up to, but not including, last stand on one line.
  auto staysWhole = [&](std::size_t first, std::size_t last) { return text->PlacesOf(first, last).size() == 1; };
  text->SetText("エネルギーを補充して、もっとマージしよう！");
  // The ranges are "エネルギーを", "補充して、" and "マージしよう！". The longest has seven letters, about 70 units
  // at size 10, so each phrase fits on a line from 75 on.
  for (float width = 75; width < 200; width += 10) {
    text->GetNode()->SetSize({width, 100});
    EXPECT_TRUE(staysWhole(0, 6) && staysWhole(6, 11) && staysWhole(14, 21)) << width;
    text->GetNode()->SetSize({width, 10});
    // With the height of a single line, only the katakana words "エネルギー" and "マージ" still have to
    // stay whole.
    EXPECT_TRUE(staysWhole(0, 5) && staysWhole(14, 17)) << "where room is short, at " << width;
  }
  text->SetText("レベルアップの贈り物だよ。");
  for (float width = 75; width < 130; width += 10) {
    text->GetNode()->SetSize({width, 100});
    EXPECT_TRUE(staysWhole(7, 10)) << width;
  }
}

TEST_F(Localisation, TheTableIsExportedInSlices) {
  Start();
  Manager().SetCurrentLocale("pt");
  auto& tables = LocaleConfigManager::Instance();
  // Index 0 is raised to 1. The bounds are then 2 * 0 / 2 = 0 and 2 * 1 / 2 = 1, which takes the
  // first entry in key order, UI_level.
  EXPECT_EQ(tables.AllConfigs(0, 2), "<start>\nUI_level = Nível {0}\n</end>");
  EXPECT_EQ(tables.AllConfigs(1, 1), "<start>\nUI_level = Nível {0}\nUI_ok = Certo\n</end>");
}

// --- The game's own tables ---

using Translations = NotStartedTest;

TEST_F(Translations, EveryLanguageHasEveryTextWithTheSamePlacesForValues) {
  Start();
  auto read = [](std::string_view locale) {
    std::map<std::string, std::set<std::string>> places;  // by key
    auto asset = LoadAsset<TextAsset>("Configs/LocaleConfig/locale_" + std::string(locale));
    const auto table = Json::Parse(asset->text);
    for (auto& entry : table.Elements()) {
      auto& found = places[entry["Key"].Get<std::string>()];
      const auto text = entry["Value"].Get<std::string>();
      // Collects each "{...}" with its braces, including the inner part of a "%{key}". A set
      // ignores order and repetition, so a translation may move its places about.
      for (std::size_t open = 0; (open = text.find('{', open)) != text.npos; ++open)
        found.insert(text.substr(open, text.find('}', open) + 1 - open));
    }
    return places;
  };
  const auto english = read("en");
  // Keeps the test from passing on a table that is nearly empty.
  EXPECT_GT(english.size(), 80u);
  for (auto locale : LocalizationManager::supportedLocale) {
    const auto other = read(locale);
    for (auto& [key, places] : english)
      if (!other.contains(key))
        ADD_FAILURE() << locale << " lacks " << key;
      else
        EXPECT_EQ(other.at(key), places) << locale << " " << key;
    for (auto& [key, places] : other) EXPECT_TRUE(english.contains(key)) << locale << " alone has " << key;
  }
}

}  // namespace
