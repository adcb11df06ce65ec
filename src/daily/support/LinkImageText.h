#pragma once
// LinkImageText is a text with links, which are green and open in the browser, and with small pictures. It knows these
// two marks and no others.
//   text->SetText("See <a href=https://example.com>our page</a> <quad name=UI/Star size=32 width=1 />");
//   text->SetText(LinkImageText::MarkLinks(reply));  a text from outside, in which web addresses become links

#include "engine/scene/Input.h"
#include "engine/ui/Text.h"

class LinkImageText : public Text, public PointerListener {
 public:
  float addHeight = 25;  // how far above and below its letters a link takes taps
  FIELDS_MORE(LinkImageText, Text, addHeight)

  static std::string MarkLinks(std::string_view plain);

  using Text::SetText;
  void SetText(std::string marked) override;
  bool OnPointer(PointerEvent& event) override;

  Event<const std::string&> onHrefClick;  // with the link's address

 protected:
  void Awake() override;

 private:
  struct HrefInfo {
    std::size_t first = 0, end = 0;  // letters
    std::string address;
  };
  std::vector<HrefInfo> links_;
};
