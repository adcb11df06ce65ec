/*
 * Turns the Sound and Music elements of an XML file into packed audio, each in a thread of its
 * own. PlaySounds starts the threads and collects results in file order; Play reads the score and
 * hands Record to the cache. Record lets a Band render stereo samples, then either folds the tail
 * of music into its beginning and encodes Ogg Vorbis, or mixes a sound down to mono with a fade
 * and encodes WAV. Loudness is set last before encoding, because folding and fading change it. The
 * threads share the samples of the sound font, which a mutex guards.
 */
#include "Sound.h"

#include <ebur128.h>
#include <fluidsynth.h>
#include <ogg/ogg.h>
#include <sndfile.h>

#include <cmath>
#include <cstring>
#include <future>
#include <mutex>
#include <numbers>
#include <numeric>
#include <sstream>

#include "Cache.h"
#include "Score.h"
#include "engine/io/Assets.h"

namespace {

constexpr char kInstruments[] = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";
constexpr int kRate = 44100;

using Samples = std::vector<float>;  // left and right in turn

std::mutex instruments;  // the synthesisers share them, and only one thread at a time may fetch some or give them back

// The players of one score, each on a channel of its own.
class Band {
 public:
  // Keeps a reference, so the score must outlive the Band. The index of a part is its channel,
  // here and in Play.
  explicit Band(const Score& score) : score_(score) {
    fluid_settings_setnum(settings_.get(), "synth.sample-rate", kRate);
    fluid_settings_setint(settings_.get(), "synth.midi-channels", 32);
    fluid_settings_setint(settings_.get(), "synth.chorus.active", 0);
    fluid_settings_setint(settings_.get(), "synth.dynamic-sample-loading", 1);  // only the instruments that play
    fluid_settings_setnum(settings_.get(), "synth.reverb.room-size", 0.5);
    fluid_settings_setnum(settings_.get(), "synth.reverb.damp", 0.35);
    // Held while the seats are taken too, because choosing an instrument is what loads its
    // samples. Rendering happens outside it, in parallel. If something throws here, the lock is
    // released before synth_ goes, whose deleter takes it again.
    const std::lock_guard lock(instruments);
    synth_.reset(new_fluid_synth(settings_.get()));
    const int font = fluid_synth_sfload(synth_.get(), kInstruments, 0);
    if (font == FLUID_FAILED) throw std::runtime_error(std::string(kInstruments) + " is missing");
    for (std::size_t i = 0; i < score.parts.size(); ++i) Seat(static_cast<int>(i), score.parts[i].voice, font);
  }

  // Collects what happens on all channels, then alternates between rendering up to a moment and
  // letting it act. The moments are not cleared, so a Band plays only once.
  Samples Play() {
    for (std::size_t i = 0; i < score_.parts.size(); ++i) Write(static_cast<int>(i), score_.parts[i]);
    // Stable, because moments of equal time must keep the order in which Write made them: the
    // wheel goes back to the middle before the note starts.
    std::ranges::stable_sort(moments_, {}, &Moment::time);
    Samples samples;
    for (auto& moment : moments_) {
      Render(samples, moment.time);
      moment.act(synth_.get());
    }
    constexpr double kTail = 4;  // until the room is quiet again
    Render(samples, (moments_.empty() ? 0 : moments_.back().time) + kTail);
    return samples;
  }

 private:
  struct GiveBack {
    void operator()(fluid_synth_t* synth) const {
      const std::lock_guard lock(instruments);
      delete_fluid_synth(synth);
    }
  };
  // One event for the synthesiser, in seconds from the start. It runs after Write has returned, so
  // it has to hold its values as copies.
  struct Moment {
    double time;
    std::function<void(fluid_synth_t*)> act;
  };

  // Finds the instrument by its exact name and sets up the channel. The caller must hold the lock.
  void Seat(int channel, const Voice& voice, int font) {
    auto* synth = synth_.get();
    auto* all = fluid_synth_get_sfont_by_id(synth, font);
    fluid_sfont_iteration_start(all);
    fluid_preset_t* preset = nullptr;
    do {
      preset = fluid_sfont_iteration_next(all);
      if (!preset) throw std::runtime_error("there is no voice or instrument '" + voice.instrument + "'");
    } while (voice.instrument != fluid_preset_get_name(preset));
    fluid_synth_program_select(synth, channel, font, fluid_preset_get_banknum(preset), fluid_preset_get_num(preset));
    // The synthesiser lets loudness go with the square of this controller, and the root makes up
    // for it: a volume of 0.25 becomes 63, about half of 127, and sounds with a quarter of the
    // amplitude.
    fluid_synth_cc(synth, channel, kVolume, static_cast<int>(127 * std::sqrt(std::min(1.0, voice.volume))));
    fluid_synth_cc(synth, channel, kPan, static_cast<int>(64 + 63 * voice.pan));
    fluid_synth_cc(synth, channel, kRoom, static_cast<int>(127 * std::min(1.0, voice.room)));
    // These change the instrument's own, by 1200 for each doubling; mostly it starts at once and keeps all overtones.
    auto change = [&](int what, double times) {
      // An attack of 0.1 seconds is 100 times the usual millisecond, which gives about 7973. A cut
      // at 5000 hertz is a quarter of 20000, which gives -2400, two octaves down.
      fluid_synth_set_gen(synth, channel, what, static_cast<float>(1200 * std::log2(times)));
    };
    if (voice.attack > 0) change(GEN_VOLENVATTACK, voice.attack / 0.001);
    if (voice.cut > 0) change(GEN_FILTERFC, voice.cut / 20000);
    fluid_synth_pitch_wheel_sens(synth, channel, kReach);
  }

  void Write(int channel, const Part& part) {
    auto at = [&](double time, auto act) { moments_.push_back({time, act}); };
    auto bend = [&](double time, double semitones) {
      // The wheel has 14 bits and rests at 8192. With a reach of 24, 12 semitones up give 12288,
      // and 24 would give 16384, one too many, hence the limit.
      const int wheel = std::min(16383, static_cast<int>(8192 + 8192 * semitones / kReach));
      at(time, [=](fluid_synth_t* synth) { fluid_synth_pitch_bend(synth, channel, wheel); });
    };
    // The wheel bends the whole channel and stays where a slide left it, so in a part with slides
    // every note first puts it back.
    const bool slides = std::ranges::any_of(part.notes, &Note::slide);
    for (auto& note : part.notes) {
      // At least 1, because in MIDI a note that starts with strength 0 means its end.
      const int key = note.key, strength = static_cast<int>(std::clamp(127 * note.strength, 1.0, 127.0));
      if (slides) bend(note.begin, 0);
      at(note.begin, [=](fluid_synth_t* synth) { fluid_synth_noteon(synth, channel, key, strength); });
      double end = note.begin + note.length;  // or until the same key is played again
      // Ending a note goes by its key and could stop the newer one as well. If a key sounds from 0
      // to 2 seconds and comes again at 1.5, the first ends at 1.499.
      for (auto& next : part.notes)
        if (next.key == key && next.begin > note.begin) end = std::min(end, next.begin - 0.001);
      at(end, [=](fluid_synth_t* synth) { fluid_synth_noteoff(synth, channel, key); });
      // A slide takes a quarter of a second, or the whole note if that is shorter. It follows half
      // a cosine in 30 steps, so it starts and arrives gently: of 7 semitones, 3.5 are done at
      // half time.
      const double slide = std::min(note.length, 0.25);
      for (double time = 0; note.slide && time <= slide; time += slide / 30)
        bend(note.begin + time, note.slide * (0.5 - 0.5 * std::cos(std::numbers::pi * time / slide)));
      // A breath grows for a third of the note, then it fades. Short notes don't feel it.
      for (double time = 0; part.voice.breath > 0 && time < note.length; time += 0.02) {
        // The pressure peaks at 35 percent of the note. Up to 0.3 seconds the factor is 0, from
        // 1.3 seconds on it is 1. With a breath of 1, a long note starts at 111, swells to 127 and
        // ends near 73.
        const double less = std::clamp(note.length - 0.3, 0.0, 1.0) * std::pow(time / note.length - 0.35, 2);
        const int pressure = static_cast<int>(127 * (1 - part.voice.breath * less));
        at(note.begin + time, [=](fluid_synth_t* synth) { fluid_synth_cc(synth, channel, kPressure, pressure); });
      }
    }
  }

  // Counts from the beginning, not from the last moment, so rounding doesn't add up. Moments
  // within the same frame act with nothing rendered between them.
  void Render(Samples& samples, double until) {
    const auto from = samples.size() / 2, to = static_cast<std::size_t>(until * kRate);
    if (to <= from) return;
    samples.resize(to * 2);
    auto* start = samples.data() + from * 2;
    fluid_synth_write_float(synth_.get(), static_cast<int>(to - from), start, 0, 2, start, 1, 2);
  }

  static constexpr int kVolume = 7, kPan = 10, kPressure = 11, kRoom = 91;  // controllers, as in MIDI
  static constexpr int kReach = 24;                                         // semitones that a slide can go

  const Score& score_;
  std::vector<Moment> moments_;
  // Must stand before synth_: members are destroyed in reverse, and the synthesiser has to go
  // before its settings.
  std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)> settings_{new_fluid_settings(),
                                                                                &delete_fluid_settings};
  std::unique_ptr<fluid_synth_t, GiveBack> synth_;
};

// What still sounds at the end sounds on at the beginning: the music can go round.
void Close(Samples& samples, double seconds) {
  // Doubled after rounding, so it is even and left stays left when the index wraps. A tail longer
  // than the music goes round more than once: in a piece of 3 seconds, what sounds at 6.5 is added
  // at 0.5.
  const auto length = static_cast<std::size_t>(seconds * kRate) * 2;
  // Pads with silence if the last note and its tail are over before the music is.
  samples.resize(std::max(samples.size(), length));
  for (auto i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
  samples.resize(length);
}

// A sound is heard in the middle and fades until its time is over.
void Finish(Samples& samples, double seconds) {
  const auto length = std::min(samples.size() / 2, static_cast<std::size_t>(seconds * kRate));
  // Mixing in place works because frame i is read from 2i and 2i + 1, which are never behind the
  // place written.
  for (std::size_t i = 0; i < length; ++i) {
    // Runs from 1 down towards 0. The factor 1.3 with its limit keeps full strength for the first
    // 44 percent; the fade comes after that.
    const double left = 1 - static_cast<double>(i) / static_cast<double>(length);
    samples[i] = (samples[2 * i] + samples[2 * i + 1]) / 2 *
                 static_cast<float>(std::min(1.0, std::sin(left * std::numbers::pi / 2) * 1.3));
  }
  samples.resize(length);
}

// In LUFS: of music as a whole, of a sound in the four tenths of a second where it is loudest.
double Loudness(const Samples& samples, int channels) {
  const auto width = static_cast<std::size_t>(channels), frames = samples.size() / width,
             step = std::size_t{kRate / 100};
  auto* meter = ebur128_init(static_cast<unsigned>(channels), kRate, EBUR128_MODE_M | EBUR128_MODE_I);
  double loudest = -100, whole = 0;
  // Asks the meter every hundredth of a second, so that the window of 0.4 seconds passes over the
  // loudest place closely enough. The last step may be shorter.
  for (std::size_t i = 0; i < frames; i += step) {
    double now = 0;
    ebur128_add_frames_float(meter, samples.data() + i * width, std::min(step, frames - i));
    ebur128_loudness_momentary(meter, &now);
    loudest = std::max(loudest, now);
  }
  ebur128_loudness_global(meter, &whole);
  ebur128_destroy(&meter);
  // The number of channels tells the kind: Record passes 2 for music and 1 for a sound.
  return channels == 2 ? whole : loudest;
}

// Decibels become a factor: from -26 to a wanted -20 it is 10 to the power of 6/20, about 2. A
// peak that gets too high is an error; nothing is clipped or compressed.
void SetLoudness(Samples& samples, int channels, double wanted) {
  const auto times = static_cast<float>(std::pow(10, (wanted - Loudness(samples, channels)) / 20));
  float peak = 0;
  for (auto& sample : samples) peak = std::max(peak, std::abs(sample *= times));
  if (peak > 0.98f) throw std::runtime_error("it is too short to be that loud: its peak is " + std::to_string(peak));
}

// The encoder numbers each stream at random, but equal music has to make equal files.
void NumberStream(std::string& ogg) {
  // Goes from page to page. A header has 27 bytes, the last of which counts the segments, then a
  // byte for the size of each; their sum is the size of the body. Sizes 255, 255 and 10 make a
  // header of 30 and a body of 520. The stream's number is in bytes 14 to 17 and the checksum
  // covers it, so that is made anew.
  for (std::size_t at = 0; at < ogg.size();) {
    auto* head = reinterpret_cast<unsigned char*>(ogg.data() + at);
    auto* body = head + 27 + head[26];
    ogg_page page{head, body - head, body, std::accumulate(head + 27, body, 0L)};
    std::fill_n(head + 14, 4, 0);
    ogg_page_checksum_set(&page);
    at += static_cast<std::size_t>(page.header_len + page.body_len);
  }
}

// Lets libsndfile write into a string as if it were a file, with `at` as the position in it.
std::string Encode(const Samples& samples, int channels, int format) {
  struct Memory {
    std::string bytes;
    std::size_t at = 0;
  } memory;
  SF_VIRTUAL_IO io{[](void* m) { return static_cast<sf_count_t>(static_cast<Memory*>(m)->bytes.size()); },
                   [](sf_count_t offset, int from, void* m) {
                     auto& [bytes, at] = *static_cast<Memory*>(m);
                     const auto base = from == SEEK_SET ? 0 : from == SEEK_CUR ? at : bytes.size();
                     // A negative offset wraps around when cast, and the sum wraps back: 100 and
                     // -20 give 80.
                     return static_cast<sf_count_t>(at = base + static_cast<std::size_t>(offset));
                   },
                   [](void* to, sf_count_t count, void* m) {
                     auto& [bytes, at] = *static_cast<Memory*>(m);
                     const auto read = bytes.copy(static_cast<char*>(to), static_cast<std::size_t>(count), at);
                     at += read;
                     return static_cast<sf_count_t>(read);
                   },
                   [](const void* from, sf_count_t count, void* m) {
                     auto& [bytes, at] = *static_cast<Memory*>(m);
                     const auto size = static_cast<std::size_t>(count);
                     // Grows only when needed: libsndfile goes back to complete a WAV header, and
                     // what follows it must stay.
                     bytes.resize(std::max(bytes.size(), at + size));
                     std::memcpy(bytes.data() + at, from, size);
                     at += size;
                     return count;
                   },
                   [](void* m) { return static_cast<sf_count_t>(static_cast<Memory*>(m)->at); }};
  SF_INFO info{.samplerate = kRate, .channels = channels, .format = format};
  auto* file = sf_open_virtual(&io, SFM_WRITE, &info, &memory);
  if (!file) throw std::runtime_error(sf_strerror(nullptr));
  double quality = 0.3;
  // Has to come before the first samples. It matters to Vorbis only.
  sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
  constexpr sf_count_t kBlock = 4096;  // the encoder keeps what it is given on its stack
  const auto frames = static_cast<sf_count_t>(samples.size()) / channels;
  for (sf_count_t i = 0; i < frames; i += kBlock)
    sf_writef_float(file, samples.data() + i * channels, std::min(kBlock, frames - i));
  // Closing writes what the encoder still holds, so the bytes are complete only from here on.
  sf_close(file);
  if (format & SF_FORMAT_OGG) NumberStream(memory.bytes);
  return std::move(memory.bytes);
}

std::string Record(pugi::xml_node element, const Score& score) {
  auto samples = Band(score).Play();
  // Only music has a length in its score.
  if (score.length > 0) {
    Close(samples, score.length);
    SetLoudness(samples, 2, element.attribute("loudness").as_double(-27));
    return Encode(samples, 2, SF_FORMAT_OGG | SF_FORMAT_VORBIS);
  }
  Finish(samples, element.attribute("seconds").as_double(1));
  SetLoudness(samples, 1, element.attribute("loudness").as_double(-20));
  return Encode(samples, 1, SF_FORMAT_WAV | SF_FORMAT_PCM_16);
}

PackedEntry Play(pugi::xml_node element) {
  // Everything of the XML that the score is read from goes into the sum, so a change to any Voice
  // or Tune beside the element gives a new one, even if this element doesn't use it.
  std::ostringstream ingredients;
  element.print(ingredients);
  for (auto* shared : {"Voice", "Tune"})
    for (auto each : element.parent().children(shared)) each.print(ingredients);
  // Read outside the cached work, because the ending of the file name depends on it.
  const auto score = ReadScore(element);
  return {ToLower(element.attribute("name").value()) + (score.length > 0 ? ".ogg" : ".wav"),
          Cached(Sum(ingredients.str()), [&] { return Record(element, score); }), true};
}

}  // namespace

std::vector<PackedEntry> PlaySounds(const XmlFile& file, std::string_view only) {
  // Kept in the order of the file, whichever thread is done first. The threads read nodes of the
  // file's document, which must stay until they end; these futures wait for them when destroyed.
  std::vector<std::pair<pugi::xml_node, std::future<PackedEntry>>> playing;
  for (auto element : Elements(file.Root())) {
    const std::string_view kind = element.name(), name = element.attribute("name").value();
    if (kind == "Voice" || kind == "Tune") continue;
    if (kind != "Sound" && kind != "Music")
      file.Report(element, "here should be a <Voice>, a <Tune>, a <Sound> or a <Music>");
    else if (only.empty() || only == name)
      playing.emplace_back(element, std::async(std::launch::async, Play, element));
  }
  std::vector<PackedEntry> played;
  for (auto& [element, entry] : playing) {
    try {
      // Throws here what was thrown in the thread, so it can be reported at the element it belongs
      // to.
      played.push_back(entry.get());
    } catch (const std::exception& error) {
      file.Report(element, "{0}", error.what());
    }
  }
  return played;
}
