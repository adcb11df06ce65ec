#pragma once
// GeneralUpdate calls whoever asks once a frame. Who is added stays for good.

#include "framework/Singleton.h"

class GeneralUpdate : public Manager<GeneralUpdate> {
 public:
  void Register(Callback<void()> callback) { callbacks_ += std::move(callback); }

 protected:
  void Update() override { callbacks_(); }

 private:
  Event<> callbacks_;
};
