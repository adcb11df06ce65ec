#pragma once
// NetHooks are what the login and the analytics ask of the features above them and of the phone's services. Each fills
// in its own when it is registered; until then there is no group, no tracker and nobody to sign in with.
//   NetHooks::Instance().groups.onLogin += {this, &AccountDeletion::Pursue};

#include "engine/core/Json.h"
#include "framework/Hook.h"

// What a sign-in dialog has brought.
struct SignInResult {
  bool cancelled = false;
  std::string error = "no sign-in service";  // counts when there is no token
  std::string token;                         // of Apple the identity token
  std::string authorizationCode;             // Apple's
  int facebookMode = 0;                      // 1 for the limited login
};

struct NetHooks : Singleton<NetHooks> {
  // The groups that the player is in, for tests and configurations.
  struct {
    Hook<std::string()> GetGroups;
    Hook<bool()> IsTargetPlayer;
    Hook<std::map<std::string, std::string>()> GetStatusInfo;  // the group in each configuration module
    Hooks<void(const std::string&)> onGroupId;                 // as the login's reply tells it
    Hooks<void()> onLogin;          // after each login, and when one is asked for that stands already
    Hooks<void()> onLoginAnswered;  // whoever asked for a login has heard how it went; not after a renewal
  } groups;

  // Each answers once: at once for somebody who is signed in, or else after its dialog.
  using SignIn = Hook<void(Callback<void(const SignInResult&)> done)>;
  using SignOut = Hook<void(Callback<void(bool)> done)>;
  struct {
    SignIn Facebook, ReauthFacebook;
    SignIn Apple;  // only where the device has it
    SignOut SignOutFacebook, SignOutApple;
    Hooks<void()> onFacebookAuthExpire;
    // Binds the player's account to one of theirs there. Tells how it went, or that the player has cancelled.
    Hook<void(Callback<void(bool)> done, Callback<void()> cancelled)> BindFacebook, BindApple;
    Hook<bool()> isAccountBeingDeleted;  // and so it is bound to nobody, and not left for another one
  } signIn;

  // The outside services that hear of milestones. Parameters are an object, or null.
  using Tracker = Hook<void(const std::string& event, const Json& parameters)>;
  struct {
    Tracker adjust, firebase, facebook;
    Hook<void(double price, const std::string& currency, const Json& parameters)> logPurchase;  // real ones only
    Hook<void(const std::string& type, const std::string& message)> RecordException;
  } trackers;

  // How the game stands, for the record that goes with each of its events.
  struct BoardRoom {
    int freeInBag = 0, bagCapacity = 0, emptyCells = 0, inRewardBox = 0;
  };
  struct {
    Hook<BoardRoom()> MainBoard;
    Hook<std::optional<int>(int id)> ItemLevel;  // none for what isn't a merge item
    Hook<int()> TotalNodeNum;                    // building points that are done
    Hook<int()> AdCommonId;
  } game;
};
