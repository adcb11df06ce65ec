/*
 * Compares the ciphers and hashes with fixed results, then checks round trips and the exceptions
 * for damaged input. The Rijndael values also depend on the key and start in the settings and
 * change with them.
 */
#include <gtest/gtest.h>

#include "engine/core/Bytes.h"
#include "framework/text/Sha1.h"
#include "library/sdk/AESUtils.h"
#include "sdk/ciphers/RC4.h"
#include "sdk/ciphers/RijndaelManager.h"

namespace {

// The expected values were made with other tools.
TEST(Ciphers, TheirResultsAreThoseOfEveryOtherProgram) {
  auto& rijndael = RijndaelManager::Instance();
  EXPECT_EQ(ToBase64(rijndael.EncryptStringToBytes("Quillbarrow Dene grüßt")),
            "x+0LnjPRkh9fuE7XIbrYXHfycIJvFalf58iFkpXx/cY=");
  EXPECT_EQ(rijndael.DecryptStringFromBytes(FromBase64("x+0LnjPRkh9fuE7XIbrYXHfycIJvFalf58iFkpXx/cY=")),
            "Quillbarrow Dene grüßt");
  EXPECT_EQ(ToHex(RC4::Encrypt("Key", "Plaintext")), "bbf316e8d940af0ad3");
  EXPECT_EQ(ToHex(RC4::Encrypt("Secret", "Attack at dawn")), "4543cb48deea40ac797757fb1333");
  // The text is four UTF-16 units, as the plant takes two, so 8 bytes go into the 12 letters of
  // Base64.
  EXPECT_EQ(RC4::EncryptText("k", "Äb🌱"), "CXXqW81UPrs=");
  EXPECT_EQ(RC4::DecryptText("k", RC4::EncryptText("k", "Äb🌱")), "Äb🌱");
  EXPECT_EQ(Sha1::HashEx("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
  EXPECT_EQ(Sha1::Hash(""), "2jmj7l5rSw0yVb/vlWAYkK/YBwk=");
}

TEST(Ciphers, ATextKnowsItsOwnStart) {
  auto encrypted = AESUtils::AESEncrypt("quill");
  // Five letters and 11 bytes of fill make one block; the other 16 bytes carry the start, which
  // differs from call to call.
  EXPECT_EQ(encrypted.size(), 32u);
  EXPECT_NE(encrypted, AESUtils::AESEncrypt("quill"));
  EXPECT_EQ(AESUtils::AESDecryptBytes(encrypted), "quill" + std::string(11, '\x0b'));
  EXPECT_EQ(AESUtils::AESDecrypt(encrypted), "quill");
}

TEST(Ciphers, DamageIsReported) {
  auto& rijndael = RijndaelManager::Instance();
  EXPECT_THROW(rijndael.EncryptStringToBytes(""), std::invalid_argument);
  EXPECT_THROW(rijndael.DecryptStringFromBytes(""), std::invalid_argument);
  // These 17 bytes pass the check for emptiness and fail only in Aes, hence the other type of
  // exception.
  EXPECT_THROW(rijndael.DecryptStringFromBytes("not a whole block"), std::runtime_error);
  for (auto* text : {"abc", "ab=c", "a\nbc", "===="}) EXPECT_ANY_THROW(FromBase64(text)) << text;
}

}  // namespace
