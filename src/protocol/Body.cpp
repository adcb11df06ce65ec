/*
 * Seal compresses a long body and then enciphers it; Open undoes both in reverse order. Both
 * directions of zlib share one loop, Pump, which takes the step and the end function as arguments
 * and turns anything but a finished stream into an exception.
 */
#include "protocol/Body.h"

#define ZLIB_CONST
#include <zlib.h>

#include <stdexcept>

#include "sdk/ciphers/RC4.h"

namespace {

constexpr std::size_t kLongestPlain = 1024;
// The 16 makes zlib write and expect a gzip header and trailer instead of its own.
constexpr int kGzipWindow = MAX_WBITS + 16;

// Runs all of the input through deflate or inflate, and ends the stream.
std::string Pump(z_stream& stream, std::string_view input, std::size_t largest, int (*step)(z_streamp, int),
                 int (*end)(z_streamp)) {
  stream.next_in = reinterpret_cast<const Bytef*>(input.data());
  stream.avail_in = static_cast<uInt>(input.size());
  std::string output;
  int result = Z_OK;
  // The size is tested between pieces of 32 KiB, so the output may pass the limit by up to one
  // piece.
  for (bool more = true; more && output.size() <= largest;) {
    char piece[1 << 15];
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = sizeof piece;
    result = step(&stream, Z_FINISH);
    output.append(piece, sizeof piece - stream.avail_out);
    // Room left without the stream's end means that the input was cut short.
    more = (result == Z_OK || result == Z_BUF_ERROR) && stream.avail_out == 0;
  }
  end(&stream);
  if (result != Z_STREAM_END) throw std::runtime_error("the compressed body is damaged or too large");
  return output;
}

std::string Gzip(std::string_view bytes) {
  z_stream stream{};
  deflateInit2(&stream, 6, Z_DEFLATED, kGzipWindow, 8, Z_DEFAULT_STRATEGY);
  return Pump(stream, bytes, Body::kLargest, &deflate, &deflateEnd);
}

std::string Gunzip(std::string_view bytes, std::size_t largest) {
  z_stream stream{};
  inflateInit2(&stream, kGzipWindow);
  return Pump(stream, bytes, largest, &inflate, &inflateEnd);
}

}  // namespace

Body Body::Seal(std::string_view secret, std::string_view encoded, bool mayCompress) {
  if (mayCompress && encoded.size() > kLongestPlain) return {RC4::Encrypt(secret, Gzip(encoded)), true};
  return {RC4::Encrypt(secret, encoded), false};
}

std::string Body::Open(std::string_view secret, std::size_t largest) const {
  // Inflating no bytes at all would throw.
  if (bytes.empty()) return {};
  auto plain = RC4::Decrypt(secret, bytes);
  return gzip ? Gunzip(plain, largest) : plain;
}
