/*
 * Decides when a hit makes a character flinch and on which side. In each update a newer DamageTick
 * from the server is used if there is one; otherwise the last hit is matched against the rules in
 * the character's settings. Both paths respect the same cooldown and end in DoStartAnimation,
 * which CharacterAnimationUpdateSystem reads later in the same update.
 */
#include "battle/rules/animation/CharacterImpactAnimation.h"

#include "battle/rules/character/ImpactAnimation.h"
#include "battle/rules/damage/Health.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Collider.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Vec3;

namespace {

// Set by RegisterConfigVars, which has to run before the first update with a local player, because
// OnUpdate then reads it without a check.
core::ConfigVar* _disabledForLocalPlayer;

// Converts from the axes right, up, forward to those of the settings: forward, left, up.
Vec3 ToSettingsAxes(Vec3 v) {
  // For example, 1 right, 2 up and 3 forward become {3, -1, 2}.
  return {v.z, -v.x, v.y};
}

bool IsInArea(const ImpactAnimationSettingsAsset::AnimationSettings& rule, Vec3 hit, Vec3 halfBox) {
  // The rule's area is given in units of half the hit box. With a half extent of 0.2, a center of
  // 0.5 and a size of 1 cover 0 to 0.2, and a size of 2 around 0 covers the whole box.
  const Vec3 center = rule.AreaCenter * halfBox, half = rule.AreaSize * halfBox * 0.5f;
  return engine::Aabb{center - half, center + half}.Contains(hit);
}

// Returns the reaction to such a hit, or null when the character doesn't react.
const ImpactAnimationSettingsAsset::AnimationSettings* FindRule(const engine::World& world, const DamageLastHit& hit,
                                                                const ImpactAnimationSettingsAsset& settings) {
  Vec3 point, halfBox;  // in the space of the hit box
  if (world.Exists(hit.HitBoxEntity)) {
    point = ToSettingsAxes(InverseTransformPoint(PoseOf(world, hit.HitBoxEntity), hit.HitPosition));
    if (const auto* collider = world.Get<engine::Collider>(hit.HitBoxEntity)) {
      const Vec3 half = collider->LocalBounds().Size() * 0.5f;
      // The same change of axes as in ToSettingsAxes, but without the minus sign, because extents
      // have no direction.
      halfBox = {half.z, half.x, half.y};
    }
  }
  const ImpactAnimationSettingsAsset::AnimationSettings* forMelee = nullptr;
  // The order of the rules matters: the first one that matches body part, hit box type and area
  // wins. The first melee rule is only a fallback for melee hits that no rule matches.
  for (const auto& rule : settings.Animations) {
    if (rule.IsMelee && hit.IsMeleeDamage && !forMelee) forMelee = &rule;
    if (rule.BodyPartId == hit.BodyPart && rule.HitBoxType == hit.HitBoxType &&
        (!rule.EnableHitArea || IsInArea(rule, point, halfBox)))
      return &rule;
  }
  return forMelee;
}

}  // namespace

// Only side and tick are registered here. DoStartAnimation isn't, as each world works it out for
// itself.
void RegisterImpactAnimationLayout(engine::LayoutRegistry& layouts) {
  layouts.Component<ImpactAnimationState>("ImpactAnimationState")
      .Field("DamageSide", &ImpactAnimationState::DamageSide)
      .Field("DamageTick", &ImpactAnimationState::DamageTick);
}

void CharacterImpactAnimationUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_disabledForLocalPlayer,
                         {"character.disable_impact_animation_for_local_player", "false",
                          "Disables impact animation for character under local player control"});
}

void CharacterImpactAnimationUpdateSystem::Describe(engine::TypeBuilder<CharacterImpactAnimationUpdateSystem>& t) {
  t.Base<engine::System>();
}
void CharacterImpactAnimationUpdateSystem::Place(engine::SystemPlace& p) {
  // Running first lets the animator get the trigger in the same update; the flag is cleared again
  // in the next one.
  p.In("CharacterAnimationUpdateSystemGroup").Before("CharacterAnimationUpdateSystem").Requires<net::GlobalGameTime>();
  p.On(engine::WorldKind::Client, engine::WorldKind::Server);
}

void CharacterImpactAnimationUpdateSystem::OnCreate() {
  _characters = NewQuery().All<ImpactAnimationSettings, ImpactAnimationState, DamageLastHit, net::PlayerId>();
}

void CharacterImpactAnimationUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  const auto* localPlayer = world.Single<net::LocalPlayerId>();
  // The value -1 means that nobody is left out, either because the setting is off or because there
  // is no local player.
  const int32_t still = localPlayer && _disabledForLocalPlayer->BoolValue() ? localPlayer->Value : -1;
  Each(_characters, [&](engine::Entity character) {
    ImpactAnimationState& state = *world.Get<ImpactAnimationState>(character);
    const DamageLastHit& hit = *world.Get<DamageLastHit>(character);
    const auto& settings = world.Get<ImpactAnimationSettings>(character)->Asset;
    // Cleared before any return, so that a start lasts for one update only.
    state.DoStartAnimation = false;
    if (!settings || (still != -1 && world.Get<net::PlayerId>(character)->Value == still)) return;
    const float sinceLast = time.DurationSinceTick(state.LastAnimationStartedTick);
    if (state.DamageTick > state.LastAnimationStartedTick) {  // the server has chosen an animation
      if (sinceLast > settings->AnimationCooldownDuration && state.DamageSide != -1)
        state.StartAnimation(state.DamageTick);
      // Hits up to this tick count as handled, so the branch below doesn't react to them a second
      // time.
      state.LastUpdateTick = time.Tick;
    } else if (state.LastUpdateTick < hit.HitTick) {
      // Noted before the checks below, so a hit during the cooldown or without a fitting rule is
      // dropped and not tried again later.
      state.LastUpdateTick = time.Tick;
      if (sinceLast < settings->AnimationCooldownDuration) return;
      const auto* rule = FindRule(world, hit, *settings);
      if (!rule) return;
      // A hit that flies against the view comes from ahead: forward (0, 0, 1) and direction (0, 0,
      // -1) give -1. A hit exactly from the side gives 0 and counts as from behind.
      const bool isFromAhead = Dot(hit.Direction, ForwardOf(PoseOf(world, character).rotation)) < 0;
      state.TriggerDamage(
          static_cast<int8_t>(isFromAhead ? rule->ImpactAnimation.Front : rule->ImpactAnimation.Backward), hit.HitTick);
      state.StartAnimation(hit.HitTick);
    }
  });
}

}  // namespace battle
