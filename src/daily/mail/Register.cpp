/*
 * Connects mail and announcements to the rest of the game. The windows and their samples are
 * registered first, then the mail model is tied to the home screen, the save and the scene
 * changes. The announcement is asked for during loading and offered as a popup later, which leaves
 * time for its list and picture to arrive.
 */
#include "daily/mail/Register.h"

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "daily/mail/MailWindows.h"
#include "daily/mail/NewEventModel.h"
#include "daily/mail/UIPopupNewEventController.h"
#include "home/HomeHooks.h"
#include "sdk/save/StorageManager.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

namespace {

void RegisterWindows() {
  UIWindows::Register<UIPopupMailListController>();
  UIWindows::Register<UIPopupMailController>();
  UIWindows::Register<UIPopupNewEventController>();

  // Static, because the lambdas below use it without a capture and run long after this function
  // has returned.
  static const SystemMail sample{.words = {"Willkommen in Quillbarrow Dene", "Dear neighbour,\nThe bus ends here."},
                                 .rewards = std::vector(6, ResData{ResourceId::Diamond, 12'345})};
  auto& samples = WindowSamples::Instance();
  samples.Add(UINameConst::UIPopupMail, [] { UIPopupMailController::Open(sample); });
  samples.Add(UINameConst::UIPopupMailList, &UIPopupMailListController::Open);
  // Fills the list with five copies of the sample, so a full list can be seen without any mail
  // from the server.
  samples.Add(UINameConst::UIPopupMailList, [] {
    UIManager::Instance()
        .OpenWindow<UIPopupMailListController>(UINameConst::UIPopupMailList)
        ->Show(std::vector(5, sample));
  });
}

}  // namespace

void RegisterMail() {
  RegisterWindows();
  auto* mail = &MailDataModel::Instance();
  HomeHooks::Instance().mail.HasNoReadMails = {mail, &MailDataModel::HasNoReadMails};
  HomeHooks::Instance().mail.Open = &UIPopupMailListController::Open;
  StorageManager::Instance().onRebuild += {mail, &MailDataModel::Forget};

  auto& scenes = SceneHooks::Instance();
  scenes.onArriveHome += {mail, &MailDataModel::RequestMailList};
  scenes.onBackLogin += {mail, &MailDataModel::Forget};
  scenes.loading.onServices += [] { NewEventModel::Instance().GetUpdateInfo(); };
  scenes.popups.Announcement = [] { return NewEventModel::Instance().ShowWhenDue(); };
}
