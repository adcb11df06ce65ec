/*
 * Plays clips through OpenAL while keeping their time itself. AudioSource::Play makes a Voice,
 * which either shares a Buffer with the whole clip or feeds a Stream of decoded pieces, and then
 * hands the source to the Animators. From there Animate moves the position, refills the stream and
 * ends the clip. Device and context are shared by all sources; without a context no Voice is made
 * and the time runs on alike. OpenAL objects are deleted only while there is a context, so closing
 * the device has to release them before it.
 */
#include "engine/media/Audio.h"

#include <AL/al.h>
#include <AL/alc.h>
#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <stdexcept>
#include <unordered_map>
#include <utility>

#include "engine/core/Log.h"
#include "engine/draw/Camera.h"
#include "engine/media/SoundReader.h"

namespace engine {

namespace {

ALCdevice* device = nullptr;
// Null means silence. The destructors below ask for it first, as a Voice may be let go after the
// device was closed.
ALCcontext* context = nullptr;

// One channel goes to both speakers at half its power. Left to the device it would be placed in the room, and come out
// quieter than it was made.
void Upload(ALuint buffer, std::vector<std::int16_t> samples, const AudioClip& format) {
  // The exchange hands the loop the old samples while the emptied vector takes the new ones. A
  // sample of 1000 becomes 707 on the left and 707 on the right.
  if (format.channels == 1)
    for (const auto sample : std::exchange(samples, {}))
      samples.insert(samples.end(), 2, static_cast<std::int16_t>(sample / std::numbers::sqrt2));
  alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), static_cast<ALsizei>(samples.size() * sizeof samples[0]),
               format.rate);
}

// A clip as the device has it.
struct Buffer {
  explicit Buffer(const AudioClip& clip) {
    alGenBuffers(1, &id);
    Upload(id, clip.samples, clip);
  }
  Buffer(const Buffer&) = delete;
  Buffer& operator=(const Buffer&) = delete;
  ~Buffer() {
    if (context) alDeleteBuffers(1, &id);
  }
  ALuint id = 0;
};

// The weak pointer tells whether the clip still lives without keeping it alive; the buffer stays
// for the next time it plays.
struct Known {
  std::weak_ptr<AudioClip> clip;
  std::shared_ptr<Buffer> buffer;
};
std::unordered_map<const AudioClip*, Known> buffers;

std::shared_ptr<Buffer> BufferOf(const std::shared_ptr<AudioClip>& clip) {
  // Dead clips go first: a new clip may get the address of an old one and would otherwise be given
  // its sound.
  std::erase_if(buffers, [](auto& entry) { return entry.second.clip.expired(); });
  auto& known = buffers[clip.get()];
  if (!known.buffer) known = {clip, std::make_shared<Buffer>(*clip)};
  return known.buffer;
}

// Music is decoded a second ahead of what sounds, piece by piece, and goes round without a gap.
class Stream {
 public:
  Stream(std::shared_ptr<AudioClip> clip, bool loop) : clip_(std::move(clip)), reader_(clip_->encoded), loop_(loop) {
    alGenBuffers(kPieces, pieces_);
  }
  Stream(const Stream&) = delete;
  Stream& operator=(const Stream&) = delete;
  ~Stream() {
    if (context) alDeleteBuffers(kPieces, pieces_);
  }

  void Begin(ALuint source, double from) {
    reader_.Seek(from);
    // A short clip that doesn't loop leaves some pieces unqueued, since Fill does nothing once the
    // reader is empty.
    for (auto piece : pieces_) Fill(source, piece);
  }
  void GoOn(ALuint source) {
    ALint played = 0, state = AL_PLAYING;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
    // A stopped source counts its whole queue as played. None played therefore means nothing to
    // refill, and a stream that has run out isn't started again.
    if (played == 0) return;
    for (ALuint piece; played > 0; --played) {
      // Pieces come off the queue oldest first and go to its end again, which keeps the sound in
      // order.
      alSourceUnqueueBuffers(source, 1, &piece);
      Fill(source, piece);
    }
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED) alSourcePlay(source);  // a frame took longer than all pieces
  }

 private:
  // Six pieces of 8192 frames are 49,152 frames, about 1.1 seconds at a rate of 44,100.
  static constexpr int kPieces = 6;
  static constexpr std::size_t kFrames = 8192;

  void Fill(ALuint source, ALuint piece) {
    std::vector<std::int16_t> samples(kFrames * static_cast<std::size_t>(clip_->channels));
    // At the end of the clip a piece may come back shorter and is queued so. Only a read that
    // gives nothing ends the stream or takes it back to the start.
    if (!reader_.Read(samples)) {
      if (!loop_) return;
      reader_.Seek(0);
      // The empty read has shrunk the vector to nothing, and its size is what the next read goes
      // by.
      samples.resize(kFrames * static_cast<std::size_t>(clip_->channels));
      reader_.Read(samples);
    }
    Upload(piece, std::move(samples), *clip_);
    alSourceQueueBuffers(source, 1, &piece);
  }

  // Stands before the reader, which keeps a reference to the clip's bytes: it is made first and
  // destroyed last.
  std::shared_ptr<AudioClip> clip_;
  SoundReader reader_;
  bool loop_;
  ALuint pieces_[kPieces]{};
};

}  // namespace

// One playing of a clip on the device: a source with either a shared buffer or a stream of its
// own.
struct AudioSource::Voice {
  Voice(const std::shared_ptr<AudioClip>& clip, bool loop, double from) {
    alGenSources(1, &source);
    // Keeps the source at the listener, so that distance counts through Loudness alone.
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    if (!clip->encoded.empty()) {
      stream.emplace(clip, loop);
      stream->Begin(source, from);
    } else {
      buffer = BufferOf(clip);
      // Only a whole buffer is looped by the device. With this set on a stream, the queued pieces
      // would go round and never count as played.
      alSourcei(source, AL_LOOPING, loop);
      alSourcei(source, AL_BUFFER, static_cast<ALint>(buffer->id));
      alSourcef(source, AL_SEC_OFFSET, static_cast<float>(from));
    }
  }
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;
  ~Voice() {
    // Runs before the members are destroyed: OpenAL deletes no buffer that a source still uses, so
    // the source goes first.
    if (context) alDeleteSources(1, &source);
  }
  bool Sounds() const {
    ALint state = AL_STOPPED;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    return state == AL_PLAYING;
  }

  // The device is a little behind the frames: a clip that has ended for the game may sound to its end.
  inline static std::vector<std::shared_ptr<Voice>> fading;

  std::shared_ptr<Buffer> buffer;
  std::optional<Stream> stream;
  ALuint source = 0;
};

// --- AudioSource ---

void AudioSource::Play(double from) {
  Stop();
  if (!clip || clip->Length() == 0 || !Running()) return;
  // `clip` is public and may be changed during the sound; Animate takes the length from the one
  // that was started.
  played_ = clip;
  playing_ = true;
  // A start beyond the end wraps round: 5 seconds into a clip of 2 begins at 1. The length of 0
  // refused above would give no number here.
  position_ = std::fmod(from, clip->Length());
  if (context) {
    std::erase_if(Voice::fading, [](auto& voice) { return !voice->Sounds(); });
    voice_ = std::make_shared<Voice>(clip, loop, position_);
    // Before the start, so that the first samples already have the right volume and pitch.
    Adjust();
    alSourcePlay(voice_->source);
  }
  // Also without a voice, as the clip has to end on time in a silent game.
  Animators::Play(this, this);
}

// Cuts the sound off, unlike the end of a clip in Animate. The Animators aren't told: the next
// Animate sees that nothing plays and returns false.
void AudioSource::Stop() {
  voice_ = nullptr;
  playing_ = paused_ = false;
  position_ = 0;
}

void AudioSource::Pause() {
  if (!Playing()) return;
  paused_ = true;
  if (voice_) alSourcePause(voice_->source);
}

void AudioSource::Resume() {
  if (!paused_) return;
  paused_ = false;
  if (voice_) alSourcePlay(voice_->source);
}

void AudioSource::SetVolume(float volume) {
  volume_ = std::max(volume, 0.0f);
  Adjust();
}

void AudioSource::SetPitch(float pitch) {
  // Stays above zero, so that the position moves on and a clip can end.
  pitch_ = std::clamp(pitch, 0.01f, 4.0f);
  Adjust();
}

void AudioSource::SetSpace(float blend, float near, float far) {
  blend_ = std::clamp(blend, 0.0f, 1.0f);
  near_ = near;
  // Loudness divides by the distance between the two, which must not be zero.
  far_ = std::max(far, near + 0.001f);
  Adjust();
}

// From 100 to 500 units, a source 300 away has a nearness of 0.5; with a blend of 0.5 it plays at
// 0.75 of its volume. Without a camera the distance is taken from the origin.
float AudioSource::Loudness() const {
  if (blend_ == 0) return volume_;
  const auto camera = Camera::Main();
  const Vec2 away = Vec2(GetNode()->Position()) - (camera ? Vec2(camera->GetNode()->Position()) : Vec2());
  const float near = 1 - std::clamp((away.Length() - near_) / (far_ - near_), 0.0f, 1.0f);
  return volume_ * Lerp(1.0f, near, blend_);
}

void AudioSource::Adjust() {
  if (!voice_) return;
  alSourcef(voice_->source, AL_GAIN, Loudness());
  alSourcef(voice_->source, AL_PITCH, pitch_);
}

bool AudioSource::Animate(double, double unscaledDelta) {
  if (!playing_) return false;
  // True keeps a paused source with the Animators, so Resume needn't hand it over again.
  if (paused_) return true;
  if (voice_ && voice_->stream) voice_->stream->GoOn(voice_->source);
  // Unscaled time, since the device knows nothing of a slowed game; at pitch 2 a second of it
  // covers two of the clip.
  position_ += unscaledDelta * pitch_;
  const double length = played_->Length();
  if (position_ >= length && !loop) {
    // The voice is moved and not dropped, which would cut off what the device has yet to play.
    if (voice_) Voice::fading.push_back(std::exchange(voice_, nullptr));
    playing_ = false;
    position_ = 0;
    return false;
  }
  position_ = std::fmod(position_, length);
  // Source and camera may have moved; without a blend the loudness changes only through the
  // setters.
  if (blend_ > 0) Adjust();
  return true;
}

// --- SoundDevice ---

// The sound libraries tell a missing device in a dozen lines of their own.
class QuietErrors {
 public:
  QuietErrors() {
    const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    dup2(nowhere, STDERR_FILENO);
    close(nowhere);
  }
  QuietErrors(const QuietErrors&) = delete;
  QuietErrors& operator=(const QuietErrors&) = delete;
  ~QuietErrors() {
    dup2(kept_, STDERR_FILENO);
    close(kept_);
  }

 private:
  // As a member it is set before the constructor's body runs, while the descriptor still leads to
  // the real error output.
  int kept_ = dup(STDERR_FILENO);
};

void SoundDevice::Open() {
  if (device) return;
  {
    // Silences the whole process, so the block around it holds just the one noisy call.
    QuietErrors quiet;
    device = alcOpenDevice(nullptr);
  }
  context = device ? alcCreateContext(device, nullptr) : nullptr;
  if (context && alcMakeContextCurrent(context)) return;
  Log::Warning("There is no sound device, so the game is silent.");
  // Also gives back a device that opened but got no context, so that a later Open tries afresh.
  Close();
}

void SoundDevice::OpenForRecording(int rate) {
  Close();
  const ALCint format[] = {
      ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, rate, 0};
  device = alcLoopbackOpenDeviceSOFT(nullptr);
  context = device ? alcCreateContext(device, format) : nullptr;
  if (!context || !alcMakeContextCurrent(context)) throw std::runtime_error("sound can't be recorded here");
}

std::vector<float> SoundDevice::Record(int frames) {
  // Two values a frame, left and right: 100 frames give 200.
  std::vector<float> samples(2 * static_cast<std::size_t>(frames));
  alcRenderSamplesSOFT(device, samples.data(), frames);
  return samples;
}

void SoundDevice::Close() {
  // Voices go before buffers, and both while the context is current, since their destructors call
  // OpenAL.
  AudioSource::Voice::fading.clear();
  buffers.clear();
  // A context must not be current when it is destroyed.
  alcMakeContextCurrent(nullptr);
  if (context) alcDestroyContext(std::exchange(context, nullptr));
  if (device) alcCloseDevice(std::exchange(device, nullptr));
}

void SoundDevice::SetPaused(bool paused) {
  if (device) paused ? alcDevicePauseSOFT(device) : alcDeviceResumeSOFT(device);
}

}  // namespace engine
