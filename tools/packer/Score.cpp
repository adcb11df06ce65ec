#include "Score.h"

#include <cmath>
#include <numbers>
#include <random>
#include <sstream>

#include "framework/text/StringUtils.h"

namespace {

[[noreturn]] void Fail(std::string_view word, std::string_view what) {
  throw std::runtime_error("'" + std::string(word) + "' " + std::string(what));
}

std::vector<std::string> Words(std::string_view text) {
  std::istringstream stream{std::string(text)};
  return {std::istream_iterator<std::string>(stream), {}};
}

// Semitones above C. What was read is taken off the front: "F#4" leaves "4".
int TakeStep(std::string_view& name) {
  constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G
  if (name.empty() || name[0] < 'A' || name[0] > 'G') Fail(name, "is no note");
  int step = steps[name[0] - 'A'];
  name.remove_prefix(1);
  if (name.starts_with('#')) {
    ++step;
    name.remove_prefix(1);
  } else if (name.starts_with('b')) {
    --step;
    name.remove_prefix(1);
  }
  return step;
}

int KeyOf(std::string_view name) {
  auto octave = name;
  const int step = TakeStep(octave);
  if (octave.size() != 1 || octave[0] < '0' || octave[0] > '9') Fail(name, "is no note");
  return 12 * (octave[0] - '0' + 1) + step;
}

// What is written, before a hand plays it. Times are in beats.
struct Written {
  double begin = 0, length = 0;
  std::vector<int> keys;
  int slide = 0;
  double accent = 1;
};

// "C4+E4", "C4.", "C4>G4!": content/README.md tells what each sign means.
Written ReadNote(std::string_view word, double begin, double length, int tone) {
  Written note{begin, length};
  if (word.ends_with('!')) {
    note.accent = 1.25;
    word.remove_suffix(1);
  }
  if (word.ends_with('?')) {
    note.accent = 0.7;
    word.remove_suffix(1);
  }
  if (word.ends_with('.')) {
    note.length *= 0.4;
    word.remove_suffix(1);
  }
  if (const auto slide = word.find('>'); slide != word.npos) {
    note.slide = KeyOf(word.substr(slide + 1)) - KeyOf(word.substr(0, slide));
    word = word.substr(0, slide);
  }
  for (auto name : StringUtils::Split(word, '+')) note.keys.push_back(name == "x" ? tone : KeyOf(name));
  return note;
}

// Notes one after the other; `length` becomes that of all of them. Lines between the bars must stand where bars end.
std::vector<Written> ReadNotes(std::string_view text, double usual, int tone, double bar, double& length) {
  std::vector<Written> notes;
  for (auto& word : Words(text)) {
    if (word == "|") {
      const double bars = length / bar;
      if (std::abs(bars - std::round(bars)) > 0.01)
        Fail(text.substr(0, 30), "has a wrong bar " + std::to_string(static_cast<int>(bars) + 1));
      continue;
    }
    const auto colon = std::min(word.find(':'), word.size());
    std::string_view names = std::string_view(word).substr(0, colon);
    const double beats = colon < word.size() ? std::strtod(word.c_str() + colon + 1, nullptr) : usual;
    if (beats <= 0) Fail(word, "has no length");
    if (names != ".") {
      constexpr double kTouch = 0.1;
      const auto slash = names.find('/');
      const double late = slash == names.npos ? 0 : kTouch;
      if (late > 0) {
        notes.push_back(ReadNote(names.substr(0, slash), length, kTouch, tone));
        names.remove_prefix(slash + 1);
      }
      notes.push_back(ReadNote(names, length + late, beats - late, tone));
    }
    length += beats;
  }
  return notes;
}

struct Chord {
  double begin = 0;  // in beats
  int bass = 0;      // semitones above C, as the tones
  std::vector<int> tones;

  // 1 is the lowest tone from `low` on, 2 the next one, and so on upwards. 0 is the bass, in the octave below.
  int Key(int number, int low) const {
    if (number == 0) return low - 12 + (bass - low % 12 + 12) % 12;
    int key = low;
    for (;; ++key)
      if (std::ranges::find(tones, key % 12) != tones.end() && --number == 0) return key;
  }
};

Chord ReadChord(const std::string& name, double begin) {
  static const std::map<std::string, std::vector<int>, std::less<>> kinds = {
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},    {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}},
      {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}}, {"m6", {0, 3, 7, 9}}, {"dim", {0, 3, 6}},
      {"sus2", {0, 2, 7}},     {"sus4", {0, 5, 7}}, {"9", {0, 2, 4, 10}}, {"add9", {0, 2, 4, 7}},
      {"7sus4", {0, 5, 7, 10}}};
  const auto slash = std::min(name.find('/'), name.size());
  auto kind = std::string_view(name).substr(0, slash), bass = std::string_view(name).substr(slash);
  Chord chord{begin, TakeStep(kind)};
  const auto steps = kinds.find(kind);
  if (steps == kinds.end()) Fail(name, "is no chord");
  for (int step : steps->second) chord.tones.push_back((chord.bass + step + 12) % 12);
  if (!bass.empty()) {
    bass.remove_prefix(1);
    chord.bass = TakeStep(bass);
  }
  return chord;
}

// "G | Em | C D7": the chords of a bar share it.
std::vector<Chord> ReadChords(std::string_view text, double bar) {
  std::vector<Chord> chords;
  double begin = 0;
  for (auto names : StringUtils::Split(text, '|')) {
    const auto words = Words(names);
    for (auto& word : words) {
      chords.push_back(ReadChord(word, begin));
      begin += bar / static_cast<double>(words.size());
    }
  }
  return chords;
}

// "0 12 3 .": each word is a step of the bar and names tones of the chord that sounds then.
std::vector<Written> ReadPattern(std::string_view text, const std::vector<Chord>& chords, int low, double bar,
                                 double hold, double length) {
  std::vector<Written> notes;
  const auto words = Words(text);
  if (words.empty()) return notes;
  const double step = bar / static_cast<double>(words.size());
  std::size_t place = 0;
  for (double begin = 0; begin < length - 0.01; begin += step) {
    auto& word = words[place++ % words.size()];
    const auto next = std::ranges::find_if(chords, [&](auto& chord) { return chord.begin > begin + 0.01; });
    if (word == "." || next == chords.begin()) continue;
    const double end = next == chords.end() ? length : next->begin;
    Written note{begin, std::min(hold * step, end - begin)};
    for (char number : word) {
      if (number < '0' || number > '9') Fail(word, "names no tones of a chord");
      note.keys.push_back(std::prev(next)->Key(number - '0', low));
    }
    notes.push_back(note);
  }
  return notes;
}

Voice ReadVoice(pugi::xml_node element, const char* name) {
  Voice voice{element ? element.attribute("instrument").value() : name};
  auto set = [&](const char* key, double& value) { value = element.attribute(key).as_double(value); };
  set("volume", voice.volume);
  set("pan", voice.pan);
  set("room", voice.room);
  set("attack", voice.attack);
  set("cut", voice.cut);
  set("early", voice.early);
  set("strum", voice.strum);
  set("breath", voice.breath);
  return voice;
}

class Reader {
 public:
  explicit Reader(pugi::xml_node piece) : piece_(piece), music_(piece.name() == std::string_view("Music")) {}

  Score Read() {
    if (!music_) {
      ReadSection(piece_);
      return std::move(score_);
    }
    constexpr double kLead = 0.06;  // music begins a moment before its first notes, so that none is cut there
    start_ = kLead;
    for (auto& name : Words(piece_.attribute("form").value())) {
      const auto section = piece_.find_child_by_attribute("Section", "name", name.c_str());
      if (!section) Fail(name, "is no section of this music");
      ReadSection(section);
    }
    score_.length = start_ - kLead;
    return std::move(score_);
  }

 private:
  void ReadSection(pugi::xml_node section) {
    auto own = [&](const char* name, double usual) {
      return section.attribute(name).as_double(piece_.attribute(name).as_double(usual));
    };
    beat_ = 60 / own("tempo", 60);
    bar_ = own("bar", 4);
    swing_ = own("swing", 0);
    slower_ = own("slower", 0);
    const std::string_view chords = section.attribute("chords").value();
    beats_ = bar_ * static_cast<double>(StringUtils::Split(chords, '|').size());
    for (auto part : section.children("Part")) ReadPart(part, ReadChords(chords, bar_));
    start_ += Seconds(beats_);
  }

  void ReadPart(pugi::xml_node element, const std::vector<Chord>& chords) {
    const auto* name = element.attribute("voice").value();
    const auto voice = piece_.parent().find_child_by_attribute("Voice", "name", name);
    const auto [known, isNew] = places_.try_emplace(name, score_.parts.size());
    if (isNew) score_.parts.push_back({ReadVoice(voice, name), {}});
    auto& part = score_.parts[known->second];

    const double volume = element.attribute("volume").as_double(1);
    if (const auto pattern = element.attribute("pattern")) {
      const int low = KeyOf(element.attribute("low").as_string("E3"));
      const double hold = element.attribute("hold").as_double(1);
      for (auto& note : ReadPattern(pattern.value(), chords, low, bar_, hold, beats_)) Play(note, volume, part);
      return;
    }
    std::string_view text = element.attribute("notes").value();
    if (text.starts_with('@')) {
      const auto tune = piece_.parent().find_child_by_attribute("Tune", "name", text.data() + 1);
      if (!tune) Fail(text, "is no tune of this file");
      text = tune.attribute("notes").value();
    }
    double length = 0;
    const int tone = KeyOf(voice.attribute("tone").as_string("C4")), shift = element.attribute("shift").as_int();
    const auto notes = ReadNotes(text, element.attribute("length").as_double(1), tone, bar_, length);
    // In music a part goes round until its section ends.
    double begin = element.attribute("at").as_double();
    do {
      for (auto note : notes) {
        note.begin += begin;
        for (auto& key : note.keys) key += shift;
        if (!music_ || note.begin < beats_ - 0.01) Play(note, volume, part);
      }
      begin += length;
    } while (music_ && length > 0 && begin < beats_ - 0.01);
  }

  // A hand is never quite even. It leans on the first beat of a bar and leads each phrase of four bars up and down.
  void Play(const Written& written, double volume, Part& part) {
    const double begin = Seconds(written.begin);
    Note note{start_ + begin, Seconds(written.begin + written.length) - begin, 0, 0.7 * volume * written.accent,
              written.slide};
    if (music_) {
      const double inBar = std::fmod(written.begin + 0.001, bar_), phrase = std::fmod(written.begin / bar_ / 4, 1);
      const double lean = inBar < 0.01 ? 1 : std::fmod(inBar, 1) < 0.01 ? 0.93 : 0.87;
      note.strength *= lean * (0.95 + 0.08 * std::sin(std::numbers::pi * phrase)) * (1 + 0.04 * Chance());
      note.begin = std::max(0.0, note.begin - part.voice.early + 0.006 * Chance());
    }
    for (int key : written.keys) {
      note.key = key;
      part.notes.push_back(note);
      note.begin += part.voice.strum;
    }
  }

  // Since the section began. Notes between the beats come late when the music swings, and the last bar may slow down.
  double Seconds(double beats) const {
    const double whole = std::floor(beats + 0.001), part = std::max(0.0, beats - whole), middle = 0.5 + swing_;
    const double swung = part < 0.5 ? part * middle / 0.5 : middle + (part - 0.5) * (1 - middle) / 0.5;
    const double last = std::max(0.0, beats - beats_ + bar_);
    return (whole + swung + slower_ * last * last / (2 * bar_)) * beat_;
  }

  double Chance() { return std::clamp(normal_(chance_), -2.0, 2.0); }

  pugi::xml_node piece_;
  bool music_;
  Score score_;
  std::map<std::string, std::size_t> places_;  // of the parts, by their voices
  // Of the section that is being read.
  double start_ = 0, beat_ = 1;  // in seconds
  double bar_ = 4, beats_ = 0;   // in beats
  double swing_ = 0, slower_ = 0;
  std::mt19937 chance_{7};  // the same music from every build
  std::normal_distribution<> normal_;
};

}  // namespace

Score ReadScore(pugi::xml_node piece) { return Reader(piece).Read(); }
