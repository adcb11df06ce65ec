#pragma once
// ProfileServer is what the save manager asks of the network and the account. The API manager offers it; tests script
// one of their own.

#include <functional>
#include <optional>
#include <string>

// A player's save as the server keeps it.
struct ServerProfile {
  std::string json;  // letter for letter as it was sent: by that the game knows it again after a lost reply
  std::uint64_t version = 0;
  bool force = false;  // to be taken without asking the player
};

struct ProfileReply {
  static constexpr int kNotExists = 49, kVersionConflict = 50;

  int error = 0;  // of the protocol; 0 is success
  std::string errorName, message;
  std::optional<ServerProfile> profile;
};

class ProfileServer {
 public:
  // Called once for each request, on the main thread.
  using Answer = std::function<void(const ProfileReply&)>;

  virtual ~ProfileServer() = default;
  virtual bool HasNetwork() const = 0;
  virtual bool HasLogin() const = 0;
  virtual void OnTokenExpire() = 0;  // the save belongs to nobody, so its login doesn't count any more

  // The old version is the one that the server is known to hold. Another one there is a conflict.
  virtual void GetProfile(std::uint64_t oldVersion, Answer answer) = 0;
  virtual void CreateProfile(const ServerProfile& profile, Answer answer) = 0;
  virtual void UpdateProfile(const ServerProfile& profile, std::uint64_t oldVersion, Answer answer) = 0;
};
