#pragma once
// AccountDeletion has the server delete the player's account, then empties the save and ends the game. The wish is kept
// on the device until that is done: were only the server's answer lost, the game would else log in as a new player and
// upload the old save.
//   AccountDeletion::Instance().Delete({this, &DeleteWindow::TellThatItWaits});

#include "framework/Singleton.h"

struct APIError;

class AccountDeletion : public Manager<AccountDeletion> {
 public:
  static bool CanAsk();  // the server is within reach
  // `failed` hears whether the wish stands. It does when the answer is missing, and is pursued by itself from then on.
  void Delete(Callback<void(bool wishStands)> failed);
  void DeleteHere();  // where there is no server, this device's save is all there is

 protected:
  void InitImmediately() override;

 private:
  void Pursue();
  void LeaveNewAccount();
  void Send();
  void OnError(const APIError& error);
  Task<> Wipe();

  Callback<void(bool)> failed_;
  bool isAsking_ = false;
};
