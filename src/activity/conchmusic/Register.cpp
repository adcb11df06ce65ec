#include "activity/conchmusic/Register.h"

#include "activity/ActivityManager.h"
#include "activity/conchmusic/UIConchMusicMainController.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

void RegisterConchMusic() {
  ActivityManager::Instance().Register(ConchMusicModel::Instance());
  ServeWindow<UIConchMusicMainController>(UINameConst::UIConchMusicMain);
  WindowSamples::Instance().Add(UINameConst::UIConchMusicMain, [] {
    ConchMusicModel::Instance().Open(UINameConst::UIConchMusicMain, {DogMainShowType::Failed});
  });
}

void ListConchMusicTables(TableFamilies& families) { families.push_back(&ConchMusicConfigManager::Instance()); }
