/*
 * Lets libsndfile decode a sound from a string in memory. Its callbacks get the reader as their
 * user pointer and share `at_`, the place in the bytes; Read and Seek count in frames, which hold
 * one sample for each channel.
 */
#include "engine/media/SoundReader.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace engine {

SoundReader::SoundReader(const std::string& bytes) : bytes_(bytes), file_(nullptr, &sf_close) {
  static SF_VIRTUAL_IO io{
      [](void* self) { return static_cast<sf_count_t>(static_cast<SoundReader*>(self)->bytes_.size()); },
      [](sf_count_t offset, int from, void* self) {
        auto& reader = *static_cast<SoundReader*>(self);
        const auto size = static_cast<sf_count_t>(reader.bytes_.size());
        return reader.at_ = offset + (from == SEEK_SET ? 0 : from == SEEK_CUR ? reader.at_ : size);
      },
      [](void* to, sf_count_t count, void* self) {
        auto& reader = *static_cast<SoundReader*>(self);
        // With 100 bytes and the place at 90, a request for 50 gets 10; at or beyond the end it
        // gets 0.
        count = std::clamp<sf_count_t>(static_cast<sf_count_t>(reader.bytes_.size()) - reader.at_, 0, count);
        std::memcpy(to, reader.bytes_.data() + reader.at_, static_cast<std::size_t>(count));
        reader.at_ += count;
        return count;
      },
      nullptr, [](void* self) { return static_cast<SoundReader*>(self)->at_; }};
  file_.reset(sf_open_virtual(&io, SFM_READ, &info_, this));
  if (!file_) throw std::runtime_error(sf_strerror(nullptr));
}

bool SoundReader::Read(std::vector<std::int16_t>& piece) {
  const auto frames = static_cast<sf_count_t>(piece.size()) / info_.channels;
  // The vector's size is the request and then the result, so a caller must restore it after a
  // short read.
  piece.resize(static_cast<std::size_t>(sf_readf_short(file_.get(), piece.data(), frames) * info_.channels));
  return !piece.empty();
}

void SoundReader::Seek(double seconds) { sf_seek(file_.get(), static_cast<sf_count_t>(seconds * Rate()), SEEK_SET); }

}  // namespace engine
