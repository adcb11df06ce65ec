/*
 * Shows the pictures of a film that lies in memory, decoded through FFmpeg. Update moves the time
 * by the clock, and Draw asks the Decoder for the picture of that time. The decoder only goes
 * forward and fills one texture again and again, so Play starts with a new one. An error met while
 * drawing waits in `damage_` until the next Update, which stops the film and calls onError.
 */
#include "engine/media/Video.h"

#include <cstring>
#include <stdexcept>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/media/FFmpeg.h"

namespace engine {

using ffmpeg::Check;
using ffmpeg::Owned;

class VideoPlayer::Decoder {
 public:
  explicit Decoder(std::shared_ptr<TextAsset> clip) : clip_(std::move(clip)) {
    if (!clip_) throw std::runtime_error("it has no clip");
    OpenFile();
    OpenCodec();
  }

  double Length() const { return static_cast<double>(file_->duration) / AV_TIME_BASE; }
  double Rate() const { return av_q2d(track_->avg_frame_rate); }

  // The picture of a moment that lies no earlier than the one before.
  const std::shared_ptr<Texture>& PictureAt(double seconds) {
    // At 25 pictures a second, a first request for 0.1 s decodes three, the last of them shown
    // until 0.12, and converts only that one. After the end the last picture stays.
    bool isNew = false;
    while (shownUntil_ <= seconds && DecodeNext()) isNew = true;
    if (isNew) Convert();
    return picture_;
  }

 private:
  static constexpr int kBufferSize = 32 * 1024;
  static constexpr int kMostPixels = 4096 * 2304;

  static int Read(void* self, std::uint8_t* to, int size) {
    auto& decoder = *static_cast<Decoder*>(self);
    // The place never passes the size, as Seek refuses that, so substr doesn't throw. At the end
    // the piece is empty, which FFmpeg wants told as an error code and not as 0.
    const auto piece = std::string_view(decoder.clip_->text).substr(decoder.position_, static_cast<std::size_t>(size));
    std::memcpy(to, piece.data(), piece.size());
    decoder.position_ += piece.size();
    return piece.empty() ? AVERROR_EOF : static_cast<int>(piece.size());
  }

  static std::int64_t Seek(void* self, std::int64_t offset, int whence) {
    auto& decoder = *static_cast<Decoder*>(self);
    const auto size = std::ssize(decoder.clip_->text);
    // FFmpeg asks for the size this way, and the place must not move for it.
    if (whence == AVSEEK_SIZE) return size;
    if (whence != SEEK_SET || offset < 0 || offset > size) return AVERROR(EINVAL);
    decoder.position_ = static_cast<std::size_t>(offset);
    return offset;
  }

  void OpenFile() {
    // FFmpeg may replace this buffer by another, so it has to come from av_malloc, and the deleter
    // frees the one that the stream has at the end.
    auto* buffer = static_cast<unsigned char*>(FFMPEG(av_malloc)(kBufferSize));
    stream_.reset(FFMPEG(avio_alloc_context)(buffer, kBufferSize, 0, this, &Read, nullptr, &Seek));
    auto* file = FFMPEG(avformat_alloc_context)();
    file->pb = stream_.get();
    // Other formats may name files and addresses, and a clip may have been downloaded.
    file->format_whitelist = FFMPEG(av_strdup)("mov,matroska");
    // On failure this frees the context itself, so `file_` takes it only afterwards.
    Check(FFMPEG(avformat_open_input)(&file, nullptr, nullptr, nullptr));
    file_.reset(file);
    Check(FFMPEG(avformat_find_stream_info)(file, nullptr));
  }

  void OpenCodec() {
    const AVCodec* codec = nullptr;
    // Check passes the track's index through, or throws when the clip has no pictures.
    track_ = file_->streams[Check(FFMPEG(av_find_best_stream)(file_.get(), AVMEDIA_TYPE_VIDEO, -1, -1, &codec, 0))];
    // The rate is a divisor in DecodeNext, and the length ends the film. Written as a negation,
    // the test also catches a rate of 0/0, which compares false with everything.
    if (!(Length() > 0 && Rate() > 0)) throw std::runtime_error("it doesn't tell its length");
    codec_.reset(FFMPEG(avcodec_alloc_context3)(codec));
    Check(FFMPEG(avcodec_parameters_to_context)(codec_.get(), track_->codecpar));
    // Makes the codec refuse a picture of more pixels, whatever size the file claims.
    codec_->max_pixels = kMostPixels;
    Check(FFMPEG(avcodec_open2)(codec_.get(), codec, nullptr));
  }

  // False after the last picture.
  bool DecodeNext() {
    // Asks for a picture first and feeds the codec one packet only when it wants more, since a
    // packet may give no picture yet or several.
    for (;;) {
      const int received = FFMPEG(avcodec_receive_frame)(codec_.get(), coming_.get());
      if (received == AVERROR_EOF) return false;
      if (received != AVERROR(EAGAIN)) {
        Check(received);
        // Receiving clears its target even when no picture comes. With two frames, `frame_` still
        // has the last picture for Convert when the film ends.
        std::swap(frame_, coming_);
        // A timestamp of 1000 in thousandths is 1 s; at 25 pictures a second it is shown until
        // 1.04.
        shownUntil_ = static_cast<double>(frame_->best_effort_timestamp) * av_q2d(track_->time_base) + 1 / Rate();
        return true;
      }
      // A failed read counts as the end too. The null packet sent then makes the codec give out
      // the pictures it held back. Packets of other tracks, such as sound, are passed over.
      const bool isOver = FFMPEG(av_read_frame)(file_.get(), packet_.get()) < 0;
      if (isOver || packet_->stream_index == track_->index)
        Check(FFMPEG(avcodec_send_packet)(codec_.get(), isOver ? nullptr : packet_.get()));
      FFMPEG(av_packet_unref)(packet_.get());
    }
  }

  void Convert() {
    const int width = picture_->width = frame_->width, height = picture_->height = frame_->height;
    picture_->pixels.resize(static_cast<std::size_t>(width * (height + 1)));  // the scaler may write past a row
    // The call returns the old scaler when it still fits and otherwise frees it, so the owner has
    // to let go of it first.
    scaler_.reset(FFMPEG(sws_getCachedContext)(scaler_.release(), width, height, AVPixelFormat(frame_->format), width,
                                               height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr));
    if (!scaler_) throw std::runtime_error("its colours can't be read");
    std::uint8_t* const planes[4] = {reinterpret_cast<std::uint8_t*>(picture_->pixels.data())};
    const int strides[4] = {width * 4};
    FFMPEG(sws_scale)(scaler_.get(), frame_->data, frame_->linesize, 0, height, planes, strides);
    picture_->pixels.resize(static_cast<std::size_t>(width * height));
    picture_->half = nullptr;
    ++picture_->version;
  }

  std::shared_ptr<TextAsset> clip_;
  std::size_t position_ = 0;
  // Members are destroyed from the last to the first: the file is closed before the stream it
  // reads through, and the clip's bytes go after both.
  Owned<AVIOContext> stream_;
  Owned<AVFormatContext> file_;
  const AVStream* track_ = nullptr;
  Owned<AVCodecContext> codec_;
  Owned<AVPacket> packet_{FFMPEG(av_packet_alloc)()};
  Owned<AVFrame> frame_{FFMPEG(av_frame_alloc)()}, coming_{FFMPEG(av_frame_alloc)()};
  Owned<SwsContext> scaler_;
  std::shared_ptr<Texture> picture_ = std::make_shared<Texture>();
  // Zero makes even a request for time 0 decode the first picture.
  double shownUntil_ = 0;
};

void VideoPlayer::Play() {
  time_ = 0;
  paused_ = false;
  try {
    // The decoder shares the clip, so `clip` may be changed while the film runs.
    decoder_ = std::make_shared<Decoder>(clip);
  } catch (const std::exception& error) {
    return Fail(error.what());
  }
  onStarted();
}

// 2 seconds at 25 pictures a second are picture 50; -1 means that no film is open.
int VideoPlayer::Frame() const { return decoder_ ? static_cast<int>(time_ * decoder_->Rate()) : -1; }

double VideoPlayer::Length() const { return decoder_ ? decoder_->Length() : 0; }

void VideoPlayer::Draw(Painter& painter) {
  if (!decoder_ || !damage_.empty()) return;
  try {
    auto& picture = decoder_->PictureAt(time_);
    if (picture->pixels.empty()) return;
    const auto rect = GetNode()->LocalRect();
    const Vec2 shape{static_cast<float>(picture->width), static_cast<float>(picture->height)};
    const auto room = rect.Size() / shape;
    // A film of 400 x 200 in a rect of 800 x 600 has room 2 and 3 times: by the smaller it is
    // shown at 800 x 400, with `cover` at 1200 x 600, beyond the rect.
    const auto half = shape * ((cover ? std::max(room.x, room.y) : std::min(room.x, room.y)) / 2);
    painter.Quad(picture, {0, 0, 1, 1}, GetNode()->World(), Rect::Between(rect.Center() - half, rect.Center() + half),
                 color);
  } catch (const std::exception& error) {
    // Only noted here, as Fail would drop the decoder and call the game's handler in the middle of
    // drawing.
    damage_ = error.what();
  }
}

void VideoPlayer::Update() {
  if (!decoder_) return;
  // Emptied before Fail, since Draw shows nothing while it is set and onError may start another
  // film.
  if (!damage_.empty()) return Fail(std::exchange(damage_, {}));
  if (paused_) return;
  time_ += Clock::Delta();
  if (time_ < decoder_->Length()) return;
  // Comes before onEnd, so that a film started by the handler isn't paused at once.
  Pause();
  onEnd();
}

void VideoPlayer::Fail(std::string_view why) {
  Log::Error("The film {0} can't be played: {1}", clip ? clip->name : GetNode()->Name(), why);
  // Comes before onError for the same reason: what the handler starts must not be stopped.
  Stop();
  onError();
}

}  // namespace engine
