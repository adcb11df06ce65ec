/*
 * Makes the two components of the asset check known to the engine's registry.
 */
#include "assets/Register.h"

#include "assets/versions/AssetCheck.h"
#include "assets/versions/EnterAssetCheck.h"
#include "engine/scene/Template.h"

void RegisterAssets() {
  Components::Register<AssetCheck>();
  Components::Register<EnterAssetCheck>();
}
