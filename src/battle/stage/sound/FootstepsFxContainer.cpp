/*
 * Looks up the footstep effect for a ground material, with a default for unlisted ones, and
 * registers the fields with the engine's type system.
 */
#include "battle/stage/sound/FootstepsFxContainer.h"

#include <algorithm>

#include "battle/stage/sound/SoundEvent.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void FootstepFx::Describe(engine::TypeBuilder<FootstepFx>& t) {
  t.Field("Sound", &FootstepFx::Sound);
}
void FootstepsFxContainer::Data::Describe(engine::TypeBuilder<Data>& t) {
  t.Field("MaterialType", &Data::MaterialType);
  t.Field("Fx", &Data::Fx);
}
void FootstepsFxContainer::Describe(engine::TypeBuilder<FootstepsFxContainer>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("_volumeScaleCurve", &FootstepsFxContainer::_volumeScaleCurve);
  t.Field("_pitchScaleCurve", &FootstepsFxContainer::_pitchScaleCurve);
  t.Field("_defaultFx", &FootstepsFxContainer::_defaultFx);
  t.Field("_data", &FootstepsFxContainer::_data);
}

// Searches in list order, so the first of several entries for a material wins. The result refers
// into this asset and must not outlive it or a change of _data.
const FootstepFx& FootstepsFxContainer::GetFxFor(int32_t material) const {
  const auto found = std::ranges::find(_data, material, &Data::MaterialType);
  return found == _data.end() ? _defaultFx : found->Fx;
}

}  // namespace battle
