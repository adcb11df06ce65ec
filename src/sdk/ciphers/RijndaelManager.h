#pragma once
// RijndaelManager enciphers what the device keeps for itself: the save and the caches. Its key is a setting. An empty
// or damaged input throws.

#include "framework/Singleton.h"

class RijndaelManager : public Singleton<RijndaelManager> {
 public:
  RijndaelManager();

  std::string EncryptStringToBytes(std::string_view plainText) const;
  std::string DecryptStringFromBytes(std::string_view cipherText) const;

 private:
  std::string key_, start_;
};
