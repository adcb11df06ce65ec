/*
 * Fills texts from keys or formats and plays animator states. SetString looks up its key and
 * passes the result to SetFormat, which shows a text without values as it stands, never sending it
 * through the formatter. Play starts a state and leaves a delayed check behind for the callback;
 * PlayAnim only starts it.
 */
#include "library/helpers/ExtendMethods.h"

#include <numeric>

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/core/Format.h"
#include "engine/ui/Text.h"
#include "framework/AppServices.h"

namespace ExtendMethods {

void SetString(Ref<Text> text, std::string_view key, const Args& values) {
  SetFormat(text, key.empty() ? "" : AppServices::Instance().getLocalizedString(key), values);
}

void SetFormat(Ref<Text> text, const std::string& format, const Args& values) {
  if (text) text->SetText(values.empty() ? format : Format(format, values));
}

bool Play(Ref<Animator> animator, std::string_view state, Callback<void(Animator&)> onComplete, float from) {
  if (!animator || !animator->Has(state)) return false;
  animator->GetNode()->SetActive(true);
  animator->SetEnabled(true);
  animator->Play(state, from);
  if (!onComplete) return true;
  // Starting at 0.25 of a state of 2 seconds leaves 1.5 seconds. Starting at 1 leaves nothing, and
  // the callback runs before Play returns.
  const float left = (1 - from) * animator->Length(state);
  if (left <= 0) {
    onComplete(*animator);
    return true;
  }
  // A little early, while the state still shows its last pose.
  Tweens::Delay(
      left > 0.01f ? left - 0.01f : left,
      [=, name = std::string(state)] {
        // By now the animator may be gone, stopped or in another state, and then the callback is
        // dropped.
        if (animator && animator->Running() && animator->Current() == name) onComplete(*animator);
      },
      animator->unscaled);
  return true;
}

void PlayAnim(Ref<Animator> animator, std::string_view state) {
  if (animator && animator->Running() && animator->Has(state)) animator->Play(state);
}

}  // namespace ExtendMethods
