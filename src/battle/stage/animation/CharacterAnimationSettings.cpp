/*
 * Describes the hit reaction settings, and the component that refers to them, to the engine's type
 * system. Each nested struct lists its own fields, and the asset then names only its direct
 * members.
 */
#include "battle/stage/animation/CharacterAnimationSettings.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

using Reactions = ImpactAnimationSettingsAsset;

// The builder receives the strings separately from the member pointers, so a renamed member can
// keep its string.
void Reactions::ImpactAnimation::Describe(engine::TypeBuilder<ImpactAnimation>& t) {
  t.Field("Front", &ImpactAnimation::Front);
  t.Field("Backward", &ImpactAnimation::Backward);
}
void Reactions::AnimationSettings::Describe(engine::TypeBuilder<AnimationSettings>& t) {
  t.Field("BodyPartId", &AnimationSettings::BodyPartId);
  t.Field("HitBoxType", &AnimationSettings::HitBoxType);
  t.Field("EnableHitArea", &AnimationSettings::EnableHitArea);
  t.Field("IsMelee", &AnimationSettings::IsMelee);
  t.Field("AreaCenter", &AnimationSettings::AreaCenter);
  t.Field("AreaSize", &AnimationSettings::AreaSize);
  t.Field("ImpactAnimation", &AnimationSettings::ImpactAnimation);
}
void Reactions::Describe(engine::TypeBuilder<Reactions>& t) {
  t.Base<SettingsAsset>();
  t.Field("Animations", &Reactions::Animations);
  t.Field("AnimationCooldownDuration", &Reactions::AnimationCooldownDuration);
}

void CharacterAnimationSettings::Describe(engine::TypeBuilder<CharacterAnimationSettings>& t) {
  t.Base<engine::Component>();
  // Registers the reference to the asset; the settings themselves are described above.
  t.Field("_impactAnimationSettings", &CharacterAnimationSettings::_impactAnimationSettings);
}

}  // namespace battle
