#pragma once
// FFmpeg brings more than a hundred libraries with it, and loading them takes as long as the whole start of the game.
// So nothing links to it: it is loaded when its first function is called. Only .cpp files include this.
//   auto* frame = FFMPEG(av_frame_alloc)();

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

#include <memory>

#define FFMPEG(function) reinterpret_cast<decltype(&::function)>(engine::ffmpeg::Find(#function))

namespace engine::ffmpeg {

void* Find(const char* function);  // throws std::runtime_error when FFmpeg isn't installed
int Check(int result);             // throws for one of its errors

struct Free {
  void operator()(AVCodecContext* codec) const { FFMPEG(avcodec_free_context)(&codec); }
  void operator()(AVFrame* frame) const { FFMPEG(av_frame_free)(&frame); }
  void operator()(AVPacket* packet) const { FFMPEG(av_packet_free)(&packet); }
  void operator()(SwsContext* scaler) const { FFMPEG(sws_freeContext)(scaler); }
  void operator()(AVFormatContext* file) const { FFMPEG(avformat_close_input)(&file); }
  void operator()(AVIOContext* stream) const {
    FFMPEG(av_free)(stream->buffer);
    FFMPEG(avio_context_free)(&stream);
  }
};
template <class T> using Owned = std::unique_ptr<T, Free>;

}  // namespace engine::ffmpeg
