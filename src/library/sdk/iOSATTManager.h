#pragma once
// iOSATTManager asks an iPhone's owner whether the game may track them. Other devices have no such question.

#include "framework/Singleton.h"

class iOSATTManager : public Manager<iOSATTManager> {
 public:
  enum NeedTrackingType { NotOnThisDevice, NEED, ALREADY };

  static NeedTrackingType GetNeedTrackingAuthorizationType() { return NotOnThisDevice; }
  void AutoTracking();
  void SetForbidAutoModeState(int state);  // 1 forbids AutoTracking
  Task<> RequestATTState();                // fetches the server's state file, and keeps its text

  // The phone's answers.
  void OnATTAccepted() { OnAnswered("OnATTAccepted"); }
  void OnATTRefused() { OnAnswered("OnATTRefused"); }

 private:
  static void OnAnswered(std::string_view answer);
};
