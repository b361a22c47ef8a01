/*
 * Makes the player's own character show damage when a leaking, jammed or disabled body part hurts.
 * Each update first gives new characters a state that remembers how they use their limbs, then
 * looks for a part that hurts. A hit is shown by writing the current tick into HealthLocalState,
 * and that tick also holds back the next one until the display period is over.
 */
#include "battle/rules/death/StatusDamageFx.h"

#include "battle/rules/damage/Health.h"
#include "battle/rules/damage/HealthLocalState.h"
#include "battle/rules/state/CharacterState.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using items::BodyPartStatus;
using items::BodyPartType;

void UpdateStatusDamageFxClientSystem::Describe(engine::TypeBuilder<UpdateStatusDamageFxClientSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void UpdateStatusDamageFxClientSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
}

void UpdateStatusDamageFxClientSystem::InjectFrom(engine::Scope& scope) {
  _settings = scope.Get<items::IGameplayConstantsDataRepository>().GetData().DamageSetting;
}

void UpdateStatusDamageFxClientSystem::OnCreate() {
  // Only the player's own character has a HealthLocalState.
  _newCharacters = NewQuery().All<CharacterState, HealthLocalState>().None<StatusDamageFxState>();
  _characters =
      NewQuery().All<CharacterState, HealthLocalState, BodyPartsList, StatusDamageFxState>().None<IsDeadTag>();
}

void UpdateStatusDamageFxClientSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  Each(_newCharacters, [&](Entity character) { world.Add(character, StatusDamageFxState()); });
  Each(_characters, [&](Entity character) {
    auto& shown = *world.Get<HealthLocalState>(character);
    LimbUse& use = world.Get<StatusDamageFxState>(character)->Use;
    // A tick of 0 means that no damage has been shown yet, so the period isn't checked.
    if (shown.DamageTick != 0 && time.DurationSinceTick(shown.DamageTick) < _settings.StatusDamageFxDisplayPeriod) {
      use.LastFireTick = time.Tick;  // shots during this period aren't shown later
      return;
    }
    // The first part that hurts ends the search, so a character shows one hit at a time, however
    // many parts are damaged.
    for (const BodyPart& part : *world.Get<BodyPartsList>(character)) {
      if (!Hurts(character, part, use)) continue;
      shown.DamageTick = time.Tick;
      shown.DamageDirection = {};
      return;
    }
  });
}

bool UpdateStatusDamageFxClientSystem::Hurts(Entity character, const BodyPart& part, LimbUse& use) const {
  const engine::World& world = GetWorld();
  // A leak hurts in any kind of part and without any movement. The other two conditions need the
  // limb to be used.
  if (part.Has(BodyPartStatus::Leaking) && _settings.LeakageSettings.Enabled) return true;
  const bool isDisabled = part.IsDisabled();
  if (!(isDisabled && _settings.DisabledSettings.Enabled) &&
      !(part.Has(BodyPartStatus::Jammed) && _settings.JammedSettings.Enabled))
    return false;
  // A leg that is only jammed hurts on a jump or a sprint, while a disabled one hurts at a walk
  // too.
  if (part.Type == BodyPartType::Leg)
    return use.HasJumped(world, character) || LimbUse::IsSprinting(world, character) ||
           (isDisabled && LimbUse::GetWalkIntensity(world, character) > 0);
  if (part.Type != BodyPartType::Arm) return false;
  const bool isRightArm = part.Id == _settings.RightArmBodyPartId;
  // Aiming hurts either arm, so a left arm that is only jammed hurts in no other case. The checks
  // stop at the first that holds: while the player aims, neither HasThrown nor TakeShot is called.
  return LimbUse::IsAimingDownSight(world, character) ||
         (isRightArm && (use.HasThrown(world, character) || use.TakeShot(world, character, true) >= 0)) ||
         (isDisabled && use.TakeShot(world, character, false) >= 0);
}

}  // namespace battle
