#pragma once
// SoundReader decodes a sound file that lies in memory, piece by piece.
//   SoundReader reader(bytes);
//   while (reader.Read(piece)) Play(piece);

#include <sndfile.h>

#include <memory>
#include <string>
#include <vector>

namespace engine {

class SoundReader {
 public:
  explicit SoundReader(const std::string& bytes);  // which must outlive this; throws when they are no sound
  SoundReader(const SoundReader&) = delete;
  SoundReader& operator=(const SoundReader&) = delete;

  int Channels() const { return info_.channels; }
  int Rate() const { return info_.samplerate; }
  std::size_t Frames() const { return static_cast<std::size_t>(info_.frames); }

  bool Read(std::vector<std::int16_t>& piece);  // fills it, or makes it shorter at the end; false when nothing is left
  void Seek(double seconds);

 private:
  const std::string& bytes_;
  sf_count_t at_ = 0;
  SF_INFO info_{};
  std::unique_ptr<SNDFILE, decltype(&sf_close)> file_;
};

}  // namespace engine
