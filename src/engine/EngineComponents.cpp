/*
 * Registers the engine's component types with Components, in one function that must be called
 * before anything relies on them being registered.
 */
#include "engine/Animator.h"
#include "engine/Audio.h"
#include "engine/Camera.h"
#include "engine/Particles.h"
#include "engine/Skeleton.h"
#include "engine/SpriteRenderer.h"
#include "engine/Template.h"
#include "engine/Video.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Carousel.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Scroll.h"

namespace engine {

// Register is a template over the component's type, so a type added here needs its header included
// above. The calls stand in alphabetical order, which makes a missing or doubled one easy to spot.
// They run when this function is called and not from static objects, so the order in which source
// files are initialised has no part in it.
void RegisterEngineComponents() {
  Components::Register<Animator>();
  Components::Register<AudioSource>();
  Components::Register<Button>();
  Components::Register<Camera>();
  Components::Register<Canvas>();
  Components::Register<CanvasGroup>();
  Components::Register<Carousel>();
  Components::Register<EventTrigger>();
  Components::Register<FitContent>();
  Components::Register<GrayEffect>();
  Components::Register<GridGroup>();
  Components::Register<Image>();
  Components::Register<InputField>();
  Components::Register<LayoutElement>();
  Components::Register<LineGroup>();
  Components::Register<Mask>();
  Components::Register<Particles>();
  Components::Register<RawImage>();
  Components::Register<ScrollArea>();
  Components::Register<ScrollBar>();
  Components::Register<ScrollList>();
  Components::Register<Skeleton>();
  Components::Register<SkinPart>();
  Components::Register<Slider>();
  Components::Register<SortingGroup>();
  Components::Register<SpriteRenderer>();
  Components::Register<Text>();
  Components::Register<Toggle>();
  Components::Register<TouchArea>();
  Components::Register<VideoPlayer>();
}

}  // namespace engine
