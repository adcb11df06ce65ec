#pragma once
// InGameMemInspector is the inspector's page of the debug panel: its own options, the save, the developers' switches
// and the scene. It lives on a node of its own while it is on, and forgets its open folds when it is switched off.

#include "debug/Inspector.h"

class InGameMemInspector : public Component {
 public:
  static bool On() { return static_cast<bool>(instance_); }
  static void SetOn(bool isOn);
  static InGameMemInspector& Instance() { return *instance_; }  // only while it is on

  void Compose();

 private:
  void ComposeSave();

  inline static Ref<InGameMemInspector> instance_;
  DataInspector::Inspector inspector_;
  std::string inputType_ = "Storage";  // shows the records whose names hold this
};
