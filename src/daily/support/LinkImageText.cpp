#include "daily/support/LinkImageText.h"

#include "engine/core/Utf8.h"
#include "engine/io/Device.h"
#include "framework/text/StringUtils.h"

namespace {

using CodePoints = std::u32string_view;

// --- Web addresses ---

bool IsOfHost(char32_t letter) { return StringUtils::IsWordLetter(letter) || letter == '-'; }
bool IsOfPath(char32_t letter) { return IsOfHost(letter) || CodePoints(U"./?%&=").find(letter) != CodePoints::npos; }

std::size_t EndOfRun(CodePoints text, std::size_t from, bool (*belongs)(char32_t)) {
  while (from < text.size() && belongs(text[from])) ++from;
  return from;
}

// Of the address that the text begins with: a scheme, two or more names with dots between, perhaps a path. Else 0.
std::size_t AddressLength(CodePoints text) {
  if (!text.starts_with(U"http://") && !text.starts_with(U"https://")) return 0;
  std::size_t end = 0;
  int names = 0;
  for (auto next = text.find(U"//") + 2; next < text.size() && IsOfHost(text[next]); next = end + 1) {
    end = EndOfRun(text, next, &IsOfHost);
    ++names;
    if (!text.substr(end).starts_with('.')) break;
  }
  if (names < 2) return 0;
  return text.substr(end).starts_with('/') ? EndOfRun(text, end, &IsOfPath) : end;
}

// --- Marks ---

// What stands between the words of a mark at the start of the text, which is then taken from it. None for another text.
std::optional<std::vector<std::string_view>> TakeMark(std::string_view& text,
                                                      std::initializer_list<std::string_view> words) {
  if (!text.starts_with(*words.begin())) return std::nullopt;
  std::vector<std::string_view> values;
  auto rest = text.substr(words.begin()->size());
  for (const auto word : std::span(words).subspan(1)) {
    const auto at = rest.find(word);
    if (at == rest.npos) return std::nullopt;
    values.push_back(rest.substr(0, at));
    rest.remove_prefix(at + word.size());
  }
  text = rest;
  return values;
}

}  // namespace

std::string LinkImageText::MarkLinks(std::string_view plain) {
  const auto letters = FromUtf8(plain);
  std::string marked;
  for (CodePoints rest = letters; !rest.empty();) {
    const auto length = AddressLength(rest);
    if (length > 0)
      marked += Format("<a href={0}>{0}</a>", {ToUtf8(rest.substr(0, length))});
    else if (rest.front() == '<')
      marked += "<\u200b";  // with a break without width after it, it begins no mark
    else
      AppendUtf8(marked, rest.front());
    rest.remove_prefix(std::max<std::size_t>(length, 1));
  }
  return marked;
}

void LinkImageText::SetText(std::string marked) {
  std::erase(marked, '\r');  // a Text drops it, so it must not count as a letter
  links_.clear();
  std::string shown;
  std::size_t letters = 0;
  for (std::string_view rest = marked; !rest.empty();) {
    if (const auto link = TakeMark(rest, {"<a href=", ">", "</a>"})) {
      const auto address = link->at(0), label = link->at(1);
      const auto first = letters;
      letters += FromUtf8(label).size();
      links_.push_back({.first = first, .end = letters, .address = std::string(address)});
      shown += Format("<color=#3ca74b>{0}</color>", {label});
    } else if (const auto picture = TakeMark(rest, {"<quad name=", " size=", " width=", " />"})) {
      shown += Format("<size={1}><sprite={0}></size>", {picture->at(0), picture->at(1)});
      ++letters;
    } else {
      AppendUtf8(shown, TakeLetter(rest));
      ++letters;
    }
  }
  Text::SetText(std::move(shown));
}

bool LinkImageText::OnPointer(PointerEvent& event) {
  if (event.kind != PointerEvent::Click) return event.kind == PointerEvent::Down;
  const auto place = event.In(GetNode());
  const Vec2 reach{0, addHeight};
  for (auto& link : links_)
    for (auto& line : PlacesOf(link.first, link.end))
      if (Rect::Between(line.Min() - reach, line.Max() + reach).Contains(place)) {
        onHrefClick(std::string(link.address));
        return true;
      }
  return true;
}

void LinkImageText::Awake() {
  onHrefClick += [](const std::string& address) {
    Log::Note("点击了 {0}", address);  // "has tapped"
    Device::OpenUrl(address);
  };
}
