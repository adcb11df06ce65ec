#pragma once
// AppleSignInService is the sign-in of an iPhone. Other devices have none. It answers on the main thread, inside
// Update.

#include <functional>
#include <string>

class AppleSignInService {
 public:
  struct Result {
    bool cancelled = false;
    std::string error;
    std::string userId, identityToken, authorizationCode;
  };

  virtual ~AppleSignInService() = default;
  virtual void Update() = 0;  // once a frame
  virtual void SignIn(std::function<void(const Result&)> done) = 0;
  virtual void GetCredentialState(const std::string& userId, std::function<void(bool isAuthorized)> done) = 0;
  virtual void OnCredentialsRevoked(std::function<void()> handler) = 0;
};
