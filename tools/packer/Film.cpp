/*
 * Renders films to MP4 in memory. CastFilms first copies the sprites that a film's actors need out
 * of the atlases into the film's own text, as Cast elements. ShootFilm later draws those into
 * textures, paints each shot frame by frame, blends neighbouring shots and hands the pictures to
 * the Encoder in the order of time. Because the film carries its cast, ShootFilm needs no other
 * atlas, and CastFilms has to run before it.
 */
#include "Film.h"

#include <numbers>
#include <set>
#include <sstream>

#include "Atlas.h"
#include "Convert.h"
#include "engine/core/Xml.h"
#include "engine/draw/Renderer.h"
#include "engine/media/FFmpeg.h"

using ffmpeg::Check;
using ffmpeg::Owned;

namespace {

constexpr Vec2 kStage{720, 1280};  // in which places are written, from the upper left
constexpr int kWidth = 576, kHeight = 1024, kRate = 24;
constexpr float kFadeOver = 0.5f;  // seconds from one shot into the next, and from and into black
constexpr float kStepsASecond = 3, kRocksASecond = 0.6f;

// --- The cast ---

void AddWithPieces(pugi::xml_node atlas, const std::string& sprite, std::set<std::string>& needed) {
  // A sprite met before is left at once, which also ends the recursion where sprites copy each
  // other in a circle.
  if (!needed.insert(sprite).second) return;
  for (auto layer : atlas.find_child_by_attribute("name", sprite.c_str()).children("Copy"))
    AddWithPieces(atlas, layer.attribute("sprite").value(), needed);
}

// An atlas with the wanted sprites alone, each in one piece and in its full size.
std::string Extract(const Source& source, const std::set<std::string>& wanted) {
  const XmlFile xml(source.bytes, source.file);
  auto atlas = xml.Root();
  std::set<std::string> needed;
  for (auto& sprite : wanted) AddWithPieces(atlas, sprite, needed);

  pugi::xml_document document;
  auto cast = document.append_child("Cast");
  cast.append_attribute("of") = source.Stem().c_str();
  for (auto attribute : atlas.attributes()) cast.append_copy(attribute);
  cast.remove_attribute("icon");
  cast.remove_attribute("cut");
  for (auto element : Elements(atlas)) {
    const auto name = element.attribute("name");
    // Elements without a name, such as shared definitions, are kept whatever the film wants.
    if (name && !needed.contains(name.value())) continue;
    auto copy = cast.append_copy(element);
    // The marks are set anew: what the film asks for becomes a sprite even if it was a piece in
    // its atlas, and what is only copied by others becomes a piece.
    copy.remove_attribute("piece");
    if (name && !wanted.contains(name.value())) copy.append_attribute("piece") = true;
  }
  std::ostringstream text;
  cast.print(text, "", pugi::format_raw);
  return text.str();
}

using Cast = std::map<std::string, Sprite>;

// Draws each Cast element as an atlas of its own and files its sprites under "atlas/sprite", the
// form in which actors name them. Sprites of one page share its texture.
Cast DrawCast(const XmlFile& film, const Source& source, const std::shared_ptr<Look>& look) {
  Cast cast;
  for (auto part : film.Root().children("Cast")) {
    std::ostringstream text;
    part.print(text, "", pugi::format_raw);
    auto atlas = DrawAtlas({source.name, text.str(), source.file}, look);
    std::vector<std::shared_ptr<Texture>> pages;
    for (auto& page : atlas.pages) pages.push_back(std::make_shared<Texture>(std::move(page)));
    for (auto& entry : atlas.file.sprites) {
      auto& sprite = cast[part.attribute("of").value() + ("/" + entry.name)];
      sprite.texture = pages[static_cast<std::size_t>(entry.page)];
      sprite.x = entry.x;
      sprite.y = entry.y;
      sprite.width = entry.width;
      sprite.height = entry.height;
    }
  }
  return cast;
}

// --- Shots ---

template <class T> T Read(pugi::xml_node element, const char* name, T fallback) {
  // A missing attribute gives the fallback, but one that can't be parsed ends the film, so that a
  // slip in writing doesn't pass as a default.
  if (const auto attribute = element.attribute(name); attribute && !fallback.Parse(attribute.value()))
    throw std::runtime_error(std::string("'") + name + "' can't be " + attribute.value());
  return fallback;
}

void DrawActor(Painter& painter, pugi::xml_node actor, const Sprite& sprite, float time, float seconds) {
  const auto during = Read(actor, "during", Vec2{0, seconds});
  // How far the actor's move has come, held at its ends outside of "during": with "1 3" it is 0 up
  // to second 1, 0.5 at second 2 and 1 from second 3 on.
  const float part = std::clamp((time - during.x) / (during.y - during.x), 0.0f, 1.0f);
  const float eased = Apply(Ease::InOutSine, part), wave = time * std::numbers::pi_v<float>;
  // An attribute with two numbers, for the start and the end of the move; without it the value
  // stays at the fallback.
  auto between = [&](const char* name, float fallback) {
    const auto ends = Read(actor, name, Vec2{fallback, fallback});
    return Lerp(ends.x, ends.y, eased);
  };

  const auto from = Read(actor, "at", kStage / 2);
  auto place = Lerp(from, Read(actor, "to", from), eased);
  // The absolute sine touches zero three times a second, so that many hops fit in. It is
  // subtracted because places count downwards, and it applies only on the way, so a standing actor
  // keeps its feet still.
  if (part > 0 && part < 1) place.y -= actor.attribute("hop").as_float() * std::abs(std::sin(wave * kStepsASecond));
  // Unlike the hop this goes on for the whole shot, one sway to both sides in about 1.7 seconds.
  const float turn = between("turn", 0) + actor.attribute("rock").as_float() * std::sin(2 * wave * kRocksASecond);
  const float scale = between("scale", 1), mirror = actor.attribute("flip").as_bool() ? -1 : 1;
  // The height and the turn change their signs here, from the stage, which counts downwards, to a
  // world that counts upwards. DrawShot's matrix turns the height back.
  const auto world = Matrix::Of({place.x, -place.y}, Quat::FromEuler({0, 0, -turn}), {scale * mirror, scale, 1});
  const Vec2 half{static_cast<float>(sprite.width) / 2, static_cast<float>(sprite.height) / 2};
  painter.Quad(sprite.texture, PlaceOnTexture(sprite), world, Rect::Between(-half, half),
               Read(actor, "color", Color()).WithAlpha(between("alpha", 1)));
}

Texture DrawShot(pugi::xml_node shot, const Cast& cast, float time) {
  const float seconds = shot.attribute("seconds").as_float();
  const auto zooms = Read(shot, "zoom", Vec2{1, 1}), on = Read(shot, "on", kStage / 2);
  const float zoom = Lerp(zooms.x, zooms.y, time / seconds), pixels = kWidth / kStage.x;
  // Keeps the point "on" in its place while the rest grows around it. With pixels at 0.8, zoom 1.1
  // and on.x 360, the shift is -28.8 and the point itself comes to 316.8, together 288, the middle
  // of 576.
  const auto toPixels = Matrix::Of(on * (1 - zoom) * pixels, {}, {zoom * pixels, -zoom * pixels, 1});

  DrawList list;
  Painter painter(list, toPixels, {kWidth, kHeight});
  for (auto actor : shot.children("Actor"))
    DrawActor(painter, actor, cast.at(actor.attribute("sprite").value()), time, seconds);
  Texture picture;
  picture.width = kWidth;
  picture.height = kHeight;
  picture.pixels.assign(kWidth * kHeight, 0xff000000);
  Renderer::Rasterise(list, picture);
  return picture;
}

// Lets so much of another picture, or of black, shine through.
void Mix(Texture& picture, const Texture* other, float part) {
  // In 256ths, so that a part of 1 gives 256 and the other picture entirely. At 0 the loop is
  // skipped and the picture stays as it is.
  const auto weight = static_cast<std::uint32_t>(std::clamp(part, 0.0f, 1.0f) * 256);
  for (std::size_t i = 0; weight > 0 && i < picture.pixels.size(); ++i) {
    const std::uint32_t a = picture.pixels[i], b = other ? other->pixels[i] : 0;
    // Red and blue are reckoned in one go, since the empty byte above each takes the product. The
    // two weights add up to 256, so the sum stays within 32 bits.
    auto mix = [&](std::uint32_t mask) { return ((a & mask) * (256 - weight) + (b & mask) * weight) >> 8 & mask; };
    picture.pixels[i] = mix(0xff00ff) | mix(0xff00) | 0xff000000;
  }
}

// --- The file ---

class Encoder {
 public:
  // The order matters: the codec's settings come before it is opened, the frame's size and format
  // before its buffer, and the track takes its parameters from the opened codec, which by then has
  // the header data that MP4 stores apart from the frames.
  Encoder() {
    auto* h264 = FFMPEG(avcodec_find_encoder_by_name)("libx264");
    if (!h264) throw std::runtime_error("this FFmpeg can't write H.264");
    codec_.reset(FFMPEG(avcodec_alloc_context3)(h264));
    frame_->width = codec_->width = kWidth;
    frame_->height = codec_->height = kHeight;
    frame_->format = codec_->pix_fmt = AV_PIX_FMT_YUV420P;
    frame_->pts = 0;
    codec_->time_base = {1, kRate};
    codec_->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    codec_->thread_count = 1;  // the same bytes on every machine
    AVDictionary* options = nullptr;
    FFMPEG(av_dict_parse_string)(&options, "preset=superfast,crf=23", "=", ",", 0);
    Check(FFMPEG(avcodec_open2)(codec_.get(), h264, &options));
    Check(FFMPEG(av_frame_get_buffer)(frame_.get(), 0));

    Check(FFMPEG(avformat_alloc_output_context2)(&file_, nullptr, "mp4", nullptr));
    track_ = FFMPEG(avformat_new_stream)(file_, nullptr);
    Check(FFMPEG(avcodec_parameters_from_context)(track_->codecpar, codec_.get()));
    // The file grows in memory; Finish takes it out.
    Check(FFMPEG(avio_open_dyn_buf)(&file_->pb));
    Check(FFMPEG(avformat_write_header)(file_, nullptr));
  }
  Encoder(const Encoder&) = delete;
  ~Encoder() { FFMPEG(avformat_free_context)(file_); }

  void Add(const Texture& picture) {
    // The encoder may still hold the buffer of the frame before, and then this gives the frame a
    // new one.
    Check(FFMPEG(av_frame_make_writable)(frame_.get()));
    const std::uint8_t* const planes[4] = {reinterpret_cast<const std::uint8_t*>(picture.pixels.data())};
    const int strides[4] = {kWidth * 4};
    FFMPEG(sws_scale)(scaler_.get(), planes, strides, 0, kHeight, frame_->data, frame_->linesize);
    Send(frame_.get());
    // Time is counted in frames, which the codec's time base makes 24ths of a second.
    ++frame_->pts;
  }

  // Ends the file and may be called once, after the last picture. The empty frame makes the
  // encoder give out what it has held back, which has to be written before the trailer.
  std::string Finish() {
    Send(nullptr);
    Check(FFMPEG(av_write_trailer)(file_));
    std::uint8_t* bytes = nullptr;
    const int size = FFMPEG(avio_close_dyn_buf)(file_->pb, &bytes);
    std::string file(bytes, bytes + size);
    FFMPEG(av_free)(bytes);
    return file;
  }

 private:
  void Send(const AVFrame* frame) {
    Check(FFMPEG(avcodec_send_frame)(codec_.get(), frame));
    // One frame may yield no packet yet, or several. Anything but 0 ends the loop, be it that more
    // input is needed or that the end is reached.
    while (FFMPEG(avcodec_receive_packet)(codec_.get(), packet_.get()) == 0) {
      packet_->duration = 1;
      // From 24ths of a second to the units of the track, which the muxer may have chosen itself
      // when it wrote the header.
      FFMPEG(av_packet_rescale_ts)(packet_.get(), codec_->time_base, track_->time_base);
      Check(FFMPEG(av_interleaved_write_frame)(file_, packet_.get()));
    }
  }

  Owned<AVCodecContext> codec_;
  Owned<AVFrame> frame_{FFMPEG(av_frame_alloc)()};
  Owned<AVPacket> packet_{FFMPEG(av_packet_alloc)()};
  Owned<SwsContext> scaler_{FFMPEG(sws_getContext)(kWidth, kHeight, AV_PIX_FMT_RGBA, kWidth, kHeight,
                                                   AV_PIX_FMT_YUV420P, SWS_BILINEAR, nullptr, nullptr, nullptr)};
  AVFormatContext* file_ = nullptr;
  AVStream* track_ = nullptr;
};

}  // namespace

bool IsFilm(const Source& source) {
  return source.name.ends_with(".xml") && source.bytes.find("</Film>") != source.bytes.npos;
}

void CastFilms(Content& content) {
  // Pointers into the content hold here because the loops below change the bytes of films but add
  // and remove no source.
  std::map<std::string, const Source*> atlases;
  for (auto& [folder, sources] : content.folders)
    for (auto& source : sources)
      if (IsAtlas(source)) atlases[source.Stem()] = &source;

  for (auto& [folder, sources] : content.folders)
    for (auto& film : sources) {
      if (!IsFilm(film)) continue;
      std::map<std::string, std::set<std::string>> wanted;
      const XmlFile xml(film.bytes, film.file);
      for (auto& actor : xml.Root().select_nodes("//Actor")) {
        const std::string path = actor.node().attribute("sprite").value();
        // "PortraitsAtlas/wren" asks the atlas PortraitsAtlas for the sprite wren. The sets keep
        // an actor of many shots from being copied more than once.
        wanted[path.substr(0, path.find('/'))].insert(path.substr(path.find('/') + 1));
      }
      // An unknown atlas is passed over here; ShootFilm then misses its sprites and says which.
      for (auto& [atlas, sprites] : wanted)
        if (atlases.contains(atlas)) film.bytes.insert(film.bytes.rfind("</Film>"), Extract(*atlases[atlas], sprites));
    }
}

std::string ShootFilm(const Source& source, const std::shared_ptr<Look>& look) {
  const XmlFile film(source.bytes, source.file);
  const auto cast = DrawCast(film, source, look);
  // Checked for the whole film before the first frame, so that DrawShot finds every actor's
  // sprite.
  for (auto& actor : film.Root().select_nodes("//Actor"))
    if (const std::string sprite = actor.node().attribute("sprite").value(); !cast.contains(sprite))
      throw std::runtime_error("there is no sprite " + sprite);

  const bool fades = film.Root().attribute("fades").as_bool(true);  // from and into black
  Encoder encoder;
  for (auto shot : film.Root().children("Shot")) {
    const auto before = shot.previous_sibling("Shot");
    const float seconds = shot.attribute("seconds").as_float();
    // A shot of 3 seconds has 72 frames, the last of them at 71/24.
    for (int frame = 0; frame < std::lround(seconds * kRate); ++frame) {
      const float time = static_cast<float>(frame) / kRate;
      auto picture = DrawShot(shot, cast, time);
      // For half a second the shot before goes on past its own end beneath the new one: its part
      // is 1 at the first frame, 0.5 after a quarter of a second. The first shot has black in its
      // place.
      if (time < kFadeOver && (before || fades)) {
        const auto old = before ? DrawShot(before, cast, before.attribute("seconds").as_float() + time) : Texture();
        Mix(picture, before ? &old : nullptr, 1 - time / kFadeOver);
      }
      // The part is negative until half a second before the end, and Mix takes that as 0.
      if (fades && !shot.next_sibling("Shot")) Mix(picture, nullptr, 1 - (seconds - time) / kFadeOver);
      encoder.Add(picture);
    }
  }
  return encoder.Finish();
}
