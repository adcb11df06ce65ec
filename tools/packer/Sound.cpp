#include "Sound.h"

#include <cmath>
#include <cstring>
#include <future>
#include <numbers>
#include <random>
#include <sstream>

#include "framework/StringUtils.h"

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// How a note sounds. Times are in seconds.
struct Voice {
  struct Partial {
    double pitch, strength;  // times that of the note
  };
  std::vector<Partial> partials;
  double attack = 0.003;
  double decay = 0;        // until a third is left; 0 holds the note
  double release = 0.05;   // after its end
  double noise = 0;        // strength of a breath around the note's pitch
  double bend = 0;         // semitones by which it rises to its pitch, or falls
  double vibrato = 0;      // semitones
};

struct Note {
  double begin = 0, length = 0;  // seconds
  double pitch = 0;              // hertz
};

// "F#4" is a pitch, and so is "Bb3".
double PitchOf(std::string_view name) {
  constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G above C
  if (name.size() < 2 || name[0] < 'A' || name[0] > 'G') throw std::runtime_error("'" + std::string(name) + "' is no note");
  int semitone = steps[name[0] - 'A'];
  if (name[1] == '#') ++semitone;
  if (name[1] == 'b') --semitone;
  semitone += (name.back() - '0') * 12;
  return 440 * std::pow(2, (semitone - 57) / 12.0);
}

// "C4 E4:2 . C4+E4+G4 |": pitches with their lengths in beats, a pause, a chord, and bars that only help to read.
std::vector<Note> ReadNotes(std::string_view text, double beat, double usual, double& time) {
  std::vector<Note> notes;
  std::istringstream words{std::string(text)};
  for (std::string word; words >> word;) {
    if (word == "|") continue;
    const auto colon = word.find(':');
    const double length = (colon == word.npos ? usual : std::stod(word.substr(colon + 1))) * beat;
    if (word[0] != '.')
      for (auto name : StringUtils::Split(std::string_view(word).substr(0, colon), '+')) notes.push_back({time, length, PitchOf(name)});
    time += length;
  }
  return notes;
}

// Each chord is broken by the pattern: 1, 2 and 3 are its tones, 4 to 6 the same an octave higher. A chord lasts four beats.
std::vector<Note> ReadChords(std::string_view text, std::string_view pattern, double beat, double& time) {
  std::vector<Note> notes;
  const auto places = StringUtils::Split(pattern, ' ');
  const double step = 4 * beat / static_cast<double>(places.size());
  std::istringstream words{std::string(text)};
  for (std::string word; words >> word;) {
    if (word == "|") continue;
    const bool minor = word.find('m') != word.npos;
    std::erase(word, 'm');
    const double root = PitchOf(word);
    for (auto place : places) {
      if (place != ".") {
        const int tone = place[0] - '1', semitones[] = {0, minor ? 3 : 4, 7};
        notes.push_back({time, step * 1.5, root * std::pow(2, semitones[tone % 3] / 12.0 + tone / 3)});
      }
      time += step;
    }
  }
  return notes;
}

Voice ReadVoice(pugi::xml_node element) {
  Voice voice;
  for (auto partial : StringUtils::Split(element.attribute("partials").value(), ',')) {
    std::istringstream numbers{std::string(partial)};
    Voice::Partial read{};
    if (numbers >> read.pitch >> read.strength) voice.partials.push_back(read);
  }
  auto set = [&](const char* name, double& value) { value = element.attribute(name).as_double(value); };
  set("attack", voice.attack), set("decay", voice.decay), set("release", voice.release);
  set("noise", voice.noise), set("bend", voice.bend), set("vibrato", voice.vibrato);
  return voice;
}

using Voices = std::map<std::string, Voice, std::less<>>;

class Player {
 public:
  explicit Player(const Voices& voices) : voices_(voices) {}

  std::string Play(pugi::xml_node element) {
    const bool music = element.name() == std::string_view("Music");
    rate_ = music ? 22050 : 44100;
    const double beat = 60 / element.attribute("tempo").as_double(60);
    const double whole = element.attribute("beats").as_double() * beat;
    for (auto part : Elements(element)) {
      const auto voice = voices_.find(part.attribute("voice").value());
      if (voice == voices_.end()) throw std::runtime_error("there is no voice '" + std::string(part.attribute("voice").value()) + "'");
      double length = 0;
      const auto notes = part.attribute("chords")
                             ? ReadChords(part.attribute("chords").value(), part.attribute("pattern").value(), beat, length)
                             : ReadNotes(part.attribute("notes").value(), beat, part.attribute("length").as_double(1), length);
      const double volume = part.attribute("volume").as_double(1), pan = part.attribute("pan").as_double();
      // A part of some music goes round until the music ends.
      double begin = part.attribute("at").as_double() * beat;
      do {
        for (auto note : notes) {
          note.begin += begin;
          if (music && note.begin > whole - 0.01) break;
          Sing(voice->second, note, volume * std::min(1.0, 1 - pan), volume * std::min(1.0, 1 + pan));
        }
        begin += length;
      } while (begin < whole - 0.01 && length > 0);
    }
    Echo(element.attribute("room").as_double());
    if (music) Close(static_cast<std::size_t>(whole * rate_));
    return Wav(element.attribute("volume").as_double(0.7), music ? 2 : 1);
  }

 private:
  void Sing(const Voice& voice, const Note& note, double left, double right) {
    const double tail = voice.decay > 0 ? voice.decay * 5 : note.length + voice.release * 4;
    const auto first = static_cast<std::size_t>(note.begin * rate_), count = static_cast<std::size_t>(tail * rate_);
    if (left_.size() < first + count) left_.resize(first + count), right_.resize(first + count);
    // High partials fade sooner than low ones, as on a string.
    struct Ringing {
      double pitch, strength, fade;
    };
    std::vector<Ringing> ringing;
    for (auto& [pitch, strength] : voice.partials)
      if (pitch * note.pitch < rate_ * 0.45)
        ringing.push_back({pitch, strength, voice.decay > 0 ? std::exp(-(pitch - 1) * 0.35 / voice.decay / rate_) : 1});
    const bool steady = voice.bend == 0 && voice.vibrato == 0;
    double turn = 0, breath = 0, wind = 0;
    for (std::size_t i = 0; i < count; ++i) {
      const double time = static_cast<double>(i) / rate_;
      double strength = std::min(1.0, time / voice.attack);
      if (voice.decay > 0) strength *= std::exp(-time / voice.decay);
      if (time > note.length) strength *= std::exp(-(time - note.length) / voice.release);
      const double semitones = steady ? 0 : -voice.bend * std::exp(-time * 18) +
                                                voice.vibrato * std::sin(kTurn * 5 * time) * std::min(1.0, time * 2);
      const double pitch = steady ? note.pitch : note.pitch * std::pow(2, semitones / 12);
      turn += pitch / rate_;
      double sample = 0;
      for (auto& partial : ringing) sample += std::sin(kTurn * turn * partial.pitch) * (partial.strength *= partial.fade);
      if (voice.noise > 0) {  // noise through a filter that swings at the note's pitch
        const double swing = 2 * std::sin(std::numbers::pi * std::min(0.24, pitch / rate_));
        wind += swing * breath;
        breath += swing * (std::uniform_real_distribution<>(-1, 1)(chance_) - wind - 0.5 * breath);
        sample += breath * voice.noise;
      }
      left_[first + i] += sample * strength * left;
      right_[first + i] += sample * strength * right;
    }
  }

  // A small room: a few echoes that answer each other.
  void Echo(double strength) {
    if (strength <= 0) return;
    for (auto* channel : {&left_, &right_}) {
      channel->resize(channel->size() + static_cast<std::size_t>(0.8 * rate_));
      const auto dry = *channel;
      for (double seconds : {0.0297, 0.0371, 0.0411, 0.0437}) {
        const auto delay = static_cast<std::size_t>((seconds + (channel == &right_ ? 0.0007 : 0)) * rate_);
        auto wet = dry;
        double soft = 0;
        for (std::size_t i = delay; i < wet.size(); ++i) {
          soft += (wet[i - delay] - soft) * 0.6;
          wet[i] += soft * 0.75;
          (*channel)[i] += soft * strength * 0.25;
        }
      }
    }
  }

  // What still sounds at the end sounds on at the beginning: the music can go round.
  void Close(std::size_t length) {
    for (auto* channel : {&left_, &right_}) {
      for (std::size_t i = length; i < channel->size(); ++i) (*channel)[i % length] += (*channel)[i];
      channel->resize(length);
    }
  }

  std::string Wav(double volume, int channels) const {
    double peak = 1e-9;
    for (std::size_t i = 0; i < left_.size(); ++i) peak = std::max({peak, std::abs(left_[i]), std::abs(right_[i])});
    auto length = left_.size();
    if (channels == 1)
      while (length > 0 && std::abs(left_[length - 1]) < peak * 0.001) --length;

    std::string wav = "RIFF....WAVEfmt ";
    auto number = [&](std::uint32_t value, int bytes) {
      for (int i = 0; i < bytes; ++i) wav += static_cast<char>(value >> (8 * i));
    };
    const auto size = static_cast<std::uint32_t>(length) * static_cast<std::uint32_t>(channels) * 2;
    number(16, 4), number(1, 2), number(static_cast<std::uint32_t>(channels), 2), number(static_cast<std::uint32_t>(rate_), 4);
    number(static_cast<std::uint32_t>(rate_ * channels * 2), 4), number(static_cast<std::uint32_t>(channels * 2), 2), number(16, 2);
    wav += "data";
    number(size, 4);
    for (std::size_t i = 0; i < length; ++i)
      for (auto* channel : {&left_, &right_})
        if (channel == &left_ || channels == 2)
          number(static_cast<std::uint32_t>(static_cast<int>((*channel)[i] / peak * volume * 32767)), 2);
    const auto whole = static_cast<std::uint32_t>(wav.size() - 8);
    std::memcpy(wav.data() + 4, &whole, 4);
    return wav;
  }

  const Voices& voices_;
  int rate_ = 44100;
  std::vector<double> left_, right_;
  std::mt19937 chance_{7};  // the same sounds from every build
};

}  // namespace

std::vector<std::pair<std::string, std::string>> PlaySounds(const XmlFile& file) {
  Voices voices;
  std::vector<std::pair<pugi::xml_node, std::future<std::string>>> playing;
  for (auto element : Elements(file.Root())) {
    const std::string_view kind = element.name();
    if (kind == "Voice") voices[element.attribute("name").value()] = ReadVoice(element);
    else if (kind != "Sound" && kind != "Music") file.Report(element, "here should be a <Voice>, a <Sound> or a <Music>");
  }
  for (auto element : Elements(file.Root()))
    if (element.attribute("name") && element.name() != std::string_view("Voice"))
      playing.emplace_back(element, std::async(std::launch::async, [element, &voices] { return Player(voices).Play(element); }));
  std::vector<std::pair<std::string, std::string>> played;
  for (auto& [element, wav] : playing) {
    try {
      played.emplace_back(element.attribute("name").value(), wav.get());
    } catch (const std::exception& error) {
      file.Report(element, "{0}", error.what());
    }
  }
  return played;
}
