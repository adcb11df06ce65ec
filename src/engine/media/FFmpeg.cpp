/*
 * Finds FFmpeg's functions by name in libraries loaded at the first call, and turns its negative
 * results into exceptions.
 */
#include "engine/media/FFmpeg.h"

#include <dlfcn.h>

#include <array>
#include <stdexcept>
#include <string>

namespace engine::ffmpeg {

void* Find(const char* function) {
  static const auto libraries = [] {
    // The major version is that of the headers, whose structures must match the library's.
    const std::array opened{dlopen("libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR), RTLD_LAZY),
                            dlopen("libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR), RTLD_LAZY)};
    if (opened[0]) reinterpret_cast<decltype(&av_log_set_level)>(dlsym(opened[0], "av_log_set_level"))(AV_LOG_QUIET);
    return opened;
  }();
  // dlsym also searches a library's dependencies, so av_frame_alloc is found through libavformat.
  for (auto* library : libraries)
    if (auto* found = library ? dlsym(library, function) : nullptr) return found;
  throw std::runtime_error(std::string("no FFmpeg with ") + function + " is installed");
}

int Check(int result) {
  if (result >= 0) return result;
  char text[AV_ERROR_MAX_STRING_SIZE] = {};
  FFMPEG(av_strerror)(result, text, sizeof text);
  throw std::runtime_error(text);
}

}  // namespace engine::ffmpeg
