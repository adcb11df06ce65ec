/*
 * Changes buttons and images below a node and loads icon sprites by atlas path, where an empty
 * icon name gives none without a load.
 */
#include "engine/core/Format.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Scroll.h"
#include "framework/helpers/CommonUtils.h"

namespace CommonUtils {

void SetShieldButTime(Ref<Node> node, float seconds) {
  if (auto button = node ? node->Get<Button>() : nullptr) button->rest = seconds;
}

void SetGray(Ref<Node> node, bool gray) {
  if (!node) return;
  // Greying adds the effect where it is lacking. Ungreying only looks for one, so images that were
  // never grey don't gain a component.
  for (auto* image : node->AllBelow<Image>())
    if (auto effect = gray ? image->GetNode()->GetOrAdd<GrayEffect>() : image->GetNode()->Get<GrayEffect>())
      effect->SetEnabled(gray);
}

std::shared_ptr<Sprite> LoadDecoItemIconSprite(int areaId, std::string_view iconName) {
  return iconName.empty() ? nullptr : LoadAsset<Sprite>(Format("Area{0}Atlas/{1}", {areaId, iconName}));
}
std::shared_ptr<Sprite> LoadAreaIconSprite(std::string_view iconName) {
  return iconName.empty() ? nullptr : LoadAsset<Sprite>(Format("DecoAreaIconAtlas/{0}", {iconName}));
}

}  // namespace CommonUtils
