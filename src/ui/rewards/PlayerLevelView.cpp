/*
 * Writes the level into a localized text through a shared variable, and resets or plays the
 * badge's animations. OnCreate binds the variable to the text once, so SetLevel only has to change
 * the number.
 */
#include "ui/rewards/PlayerLevelView.h"

#include "engine/scene/SceneObject.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"

namespace ui {

void PlayerLevelView::Describe(engine::TypeBuilder<PlayerLevelView>& t) {
  t.Base<BaseView>();
  t.Field("_localizeStringEvent", &PlayerLevelView::_localizeStringEvent);
  t.Field("_localizeString", &PlayerLevelView::_localizeString);
  t.Field("_setLevelAnimations", &PlayerLevelView::_setLevelAnimations);
}

void PlayerLevelView::OnCreate() {
  _localizeString.Variables().Set("version", _levelVariable);
  _localizeStringEvent->SetString(_localizeString);
}

void PlayerLevelView::SetLevel(int32_t level, bool animate) {
  _levelVariable->Set(level);
  for (const engine::Ref<engine::SequencePlayer>& each : _setLevelAnimations) {
    engine::SequencePlayer* animation = each.Get();
    if (!animation) continue;
    // Rewinding brings a sequence that still runs from an earlier call back to its start. Without
    // an animation it's then paused there.
    animation->Rewind();
    if (animate)
      animation->Restart();
    else
      animation->Pause();
  }
}

void PlayerLevelView::SetLevelVisible(bool visible) const {
  _localizeStringEvent->Object().SetActive(visible);
}

}  // namespace ui
