/*
 * Hands the engine's own component types to Components, one Register call after another. The types
 * come from the animation, drawing, media, scene and interface headers, which is why this one
 * place includes them all.
 */
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/media/Audio.h"
#include "engine/media/Video.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Carousel.h"
#include "engine/ui/Controls.h"
#include "engine/ui/GrayWhileDeaf.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Scroll.h"

namespace engine {

// The calls stand in alphabetical order, which makes a missing one easy to spot. A new engine
// component needs its header above and a line here; Register is a template, so the type is named
// at compile time and can't be picked up from a list at run time.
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
  Components::Register<GrayWhileDeaf>();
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
