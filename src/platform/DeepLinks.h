#pragma once
// DeepLinks are the addresses with which the phone opens the game. One that comes early waits for its listener.
//   DeepLinks::Instance().Open("quillbarrow://open?route=coupon&couponId=WELCOME");

#include "framework/Singleton.h"

class DeepLinks : public Singleton<DeepLinks> {
 public:
  struct Link {
    std::string address;
    std::string rawQuery;  // between "?" and "#", still escaped
  };

  void Open(std::string_view address);
  void Listen(Callback<void(const Link&)> listener);

 private:
  Callback<void(const Link&)> listener_;
  std::vector<Link> waiting_;
};
