#pragma once
// HomeHooks are what the home screen asks of the mail box and of the chapters. Without them their buttons are hidden.

#include "framework/Hook.h"

struct HomeHooks : Singleton<HomeHooks> {
  struct {
    Hook<bool()> HasNoReadMails;
    Hook<void()> Open;
  } mail;

  struct Chapter {
    int id = 0, done = 0, total = 0;
    bool canBuyOrGet = false;  // something waits there that the player can do now
  };
  Hook<std::optional<Chapter>()> playableChapter;  // none when all are finished
};
