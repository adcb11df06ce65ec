#include "assets/Register.h"

#include "assets/AssetCheck.h"
#include "assets/EnterAssetCheck.h"
#include "assets/LoadVideoClip.h"
#include "engine/Template.h"

void RegisterAssets() {
  Components::Register<AssetCheck>();
  Components::Register<EnterAssetCheck>();
  Components::Register<LoadVideoClip>();
}
