#pragma once
// The game's texts. Whatever a template writes as <Text> is one of these, and follows the player's language:
//   <Text name="Title" text="&amp;key.UI_shop_title"/>
//   title->SetText("&key.UI_shop_title");       a term, shown in every language
//   title->SetTerm("UI_level", {level});        with values in its places
//   title->SetPlainText(player.name);           from outside: never a term, and no marks

#include "engine/core/Args.h"
#include "engine/ui/Text.h"

class LocalizeTextMeshProUGUI : public Text {
 public:
  std::string Term;       // empty while it shows a plain text
  std::string m_Matrial;  // the name of the text's style in the spacings of the languages; may be empty
  FIELDS_MORE(LocalizeTextMeshProUGUI, Text, Term, m_Matrial)

  using Text::SetText;
  void SetText(std::string value) override;
  void SetPlainText(std::string value) override;
  void SetTerm(std::string term) { SetTerm(std::move(term), Args(termFormats_)); }
  void SetTerm(std::string term, Args formats);
  void SetTermFormats(Args formats) { SetTerm(std::string(Term), std::move(formats)); }  // of later terms too
  void Localize();  // shows the term in the current language

  void LocalizeTMPSetting();  // takes the spacing that the current language has for this text's style

  // From nothing to an alpha, or from full to nothing, in thirty steps a second's worth, one each frame.
  void DoFade(float alpha, float seconds, Callback<void()> done = {});

 protected:
  void Awake() override;
  void OnEnable() override;

 private:
  Task<> Fade(float alpha, int steps, Callback<void()> done);

  std::string currLocalize_;
  Args termFormats_;
};
using LocalizeTextMeshPro = LocalizeTextMeshProUGUI;  // in the world

// A title that is a picture in English and something else in all other languages: its children "En" and "Other".
class LocalizeSpecialTitie : public Component {
  void Start() override;
  void Choose();
};
