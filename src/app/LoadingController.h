#pragma once
// LoadingController makes the game ready to be entered. At its end it tells LOADING_FINISH.

class LoadingController {
 public:
  static void StartLoading();
  static void HideLoading() {}
};
