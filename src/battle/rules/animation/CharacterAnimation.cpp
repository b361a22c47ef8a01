/*
 * Copies the state of characters and their weapons into animator parameters, once per update on
 * client and server. Animate first writes damage, aiming and either death or interaction, then
 * exactly one of throwable, weapon or empty hands, and finally movement. This order matters,
 * because the writers for hands replace some values written earlier, such as AimingType and the
 * interaction flags. The State component on each character carries memory between updates: it
 * keeps triggers from firing twice and remembers the last weapon's animation types.
 */
#include "battle/rules/animation/CharacterAnimation.h"

#include <utility>

#include "battle/rules/animation/MovementParameters.h"
#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/character/ImpactAnimation.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/animation/AnimatorParameterWriter.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;
using Action = CharacterBase::Action;

namespace {

// The animation types of throwables: these have no WeaponTypeInfo to name them.
constexpr int32_t kThrowableWeaponHandleType = 6;
constexpr int32_t kThrowableWeaponTakeType = 11;
constexpr int32_t kThrowableShotType = 5;

constexpr int32_t kLoadCartridgesAnimationType = 2;  // an interaction type

// Turns a duration multiplier into a playback speed: an action that takes 2 times as long plays at
// 0.5. Zero gives normal speed instead of a division by zero.
float Inverse(float multiplier) {
  return multiplier == 0 ? 1 : 1 / multiplier;
}

// Whether the character puts single cartridges into the weapon's magazine. The animator has no trigger for that and
// plays an interaction instead.
bool IsFillingMagazine(const engine::World& world, Entity weapon, Weapon::Action action) {
  if (action == Weapon::Action::ReloadMagazineWithSingleCartridge) return true;
  // Waiting for another cartridge counts only for weapons with a magazine. Other weapons, and
  // those without characteristics, keep their own reload animation.
  const auto* characteristics = world.Get<WeaponCharacteristics>(weapon);
  return characteristics && characteristics->ReloadType == items::ReloadType::WithMagazine &&
         IsWaitingForAnotherCartridge(action);
}

// Returns how many times longer the weapon's action takes than its animation.
float GetReloadScale(const engine::World& world, Entity weapon, const WeaponInterpolatedState& state) {
  // The factors are multiplied. For example, a charge of 1.5 s with an animation of 1 s gives 1.5,
  // a source multiplier of 2 makes it 3, and an attribute of 0.5 brings it back to 1.5.
  // WriteWeapon then plays the animation at 1 / 1.5, about 0.67.
  float scale = 1;
  if (const auto* characteristics = world.Get<WeaponCharacteristics>(weapon)) {
    scale = characteristics->ReloadDurationMultiplier;
    // Charging has its own duration, so the ratio to the animation's length replaces the general
    // reload multiplier here.
    if (state.Action == Weapon::Action::Charge) {
      const auto* durations = world.Get<WeaponAnimationDurations>(weapon);
      const float animated = durations ? durations->ReloadDurations.ChargeDuration : 0;
      // Without a known animation length there is nothing to compare with, so the charge plays at
      // normal speed.
      scale = animated == 0 ? 1 : characteristics->ChargeDuration / animated;
    }
    // Zero stands for no multiplier; applying it would wipe out the whole scale.
    if (state.SourceReloadDurationMultiplier != 0) scale *= state.SourceReloadDurationMultiplier;
  }
  const auto* attributes = world.Get<WeaponAttributesState>(weapon);
  return attributes ? scale * attributes->FirearmReloadDurationMultiplier : scale;
}

}  // namespace

void CharacterAnimationUpdateSystemGroup::Describe(engine::TypeBuilder<CharacterAnimationUpdateSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void CharacterAnimationUpdateSystemGroup::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client, engine::WorldKind::Server);
  p.After("CharacterContinuousOperationSystem").After("CharacterActiveWeaponUpdateSystem");
  p.After("CharacterActiveThrowableUpdateServerSystem").After("CharacterVisualSystem");
}

// What the writers share while one character is animated. It refers to components in the world, so
// it must not be kept beyond the call of Animate.
struct CharacterAnimationUpdateSystem::Character {
  // Returns whether an action is current and began after the last one that set a trigger. Remembers its tick if so.
  bool Begins(bool isCurrentAction, uint32_t startTick) {
    // With LastActionTick at 100, an action that began at 100 is seen again and ignored, while one
    // that began at 107 fires and moves the mark to 107. Character and weapon share this mark, so
    // a call that succeeds also shuts out all actions that began earlier or at the same tick.
    if (!isCurrentAction || startTick <= Told.LastActionTick) return false;
    Told.LastActionTick = startTick;
    return true;
  }
  bool Begins(Action action) { return Begins(Now.Action == action, Now.ActionStartTick); }

  engine::World& World;
  engine::Entity Entity;
  engine::Entity Weapon;  // null with empty hands
  const CharacterState& Now;
  State& Told;
  AnimatorParameterWriter Animator;
};

void CharacterAnimationUpdateSystem::Describe(engine::TypeBuilder<CharacterAnimationUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterAnimationUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("CharacterAnimationUpdateSystemGroup").NeedsServices();
  p.On(engine::WorldKind::Client, engine::WorldKind::Server);
}

void CharacterAnimationUpdateSystem::InjectFrom(engine::Scope& scope) {
  // Animate dereferences this pointer, so the injection has to come before the first update and
  // the data has to outlive the system.
  _settings = &scope.Get<ICharacterAnimationSettingsDataRepository>().GetData();
}

void CharacterAnimationUpdateSystem::OnCreate() {
  // The writers address parameters through these ids, so they have to be set before the first
  // update.
  _ids.Init();
  _characters = NewQuery().All<AnimatorLink, IsCharacterTag, CharacterSettings>().None<AnimatorExclude>();
}

void CharacterAnimationUpdateSystem::OnUpdate() {
  Each(_characters, [this](Entity character) { Animate(character); });
}

void CharacterAnimationUpdateSystem::Animate(Entity entity) {
  engine::World& world = GetWorld();
  auto* told = world.Get<State>(entity);
  // The first rotation is taken from the current pose, so that the default rotation isn't taken
  // for an earlier one.
  if (!told) told = world.Add(entity, State{.LastRotation = PoseOf(world, entity).rotation});
  const auto* link = world.Get<WeaponLink>(entity);
  // A linked entity without WeaponTypeInfo counts as empty hands. WriteWeapon relies on this, as
  // it reads that component without a check.
  const Entity weapon = link && world.Has<WeaponTypeInfo>(link->Value) ? link->Value : Entity();
  Character character{world, entity, weapon, *world.Get<CharacterState>(entity), *told, {world, entity}};
  AnimatorParameterWriter& animator = character.Animator;

  const auto* impact = world.Get<ImpactAnimationState>(entity);
  // CharacterImpactAnimationUpdateSystem runs earlier in the group and clears this flag in each
  // update, so the trigger needs no tick of its own.
  if (impact && impact->DoStartAnimation) {
    animator.Trigger(_ids.Damage);
    animator.Int(_ids.DamageSide, impact->DamageSide);
  }
  const CharacterState& now = character.Now;
  animator.Bool(_ids.IsAiming, now.IsAiming);
  // Sprinting also counts as third person and so gives AimingType 0. WriteThrowable may still
  // replace that value.
  const bool isThirdPerson =
      now.ControlModeType == ControlModeType::ThirdPerson || now.ControlModeType == ControlModeType::Sprint;
  animator.Int(_ids.AimingType, isThirdPerson ? 0 : 1);
  animator.Bool(_ids.IsSprinting, now.ControlModeType == ControlModeType::Sprint);
  if (const auto* death = world.Get<IsDeadState>(entity)) {
    WriteDeath(character, *death);
  } else {
    animator.Bool(_ids.IsDead, false);
    animator.Bool(_ids.Death, false);
    WriteInteraction(character);
  }
  // Throwing comes before the weapon check, so a weapon that is still linked doesn't decide the
  // pose during a throw.
  if (now.Action == Action::ThrowTake || now.Action == Action::ThrowAttack || now.Action == Action::ThrowEndAttack)
    WriteThrowable(character);
  else if (weapon)
    WriteWeapon(character);
  else
    WriteEmptyHands(character);

  const auto* weaponState = world.Get<WeaponInterpolatedState>(weapon);
  // Built anew in each update; what has to last between updates is kept in told.
  MovementParameters movement{world, entity, _ids, *_settings, *told, animator};
  // Without a weapon state the character counts as not reloading.
  movement.WriteArmsAiming(weaponState && IsReloading(weaponState->Action));
  movement.WriteLocomotion(world.Time().delta);
}

void CharacterAnimationUpdateSystem::WriteDeath(Character& character, const IsDeadState& death) const {
  AnimatorParameterWriter& animator = character.Animator;
  // WriteInteraction isn't called for the dead, so an interaction that death has cut off must be
  // cleared here.
  animator.Bool(_ids.IsInteracting, false);
  animator.Bool(_ids.Interaction, false);
  animator.Int(_ids.InteractionType, -1);
  animator.Int(_ids.InteractionParam1, -1);
  animator.Bool(_ids.Death, true);
  // Set only for characters that were dead from the start and have no ragdoll. Those who die
  // during play get DeathTrigger below instead.
  animator.Bool(_ids.IsDead, death.IsSpawnedDead && !death.RagdollEnabled);
  animator.Int(_ids.DeathType, static_cast<int32_t>(death.DeathType));
  animator.Int(_ids.DeathRandomizer, death.DeathRandomizer);
  animator.Int(_ids.ImpactSide, static_cast<int32_t>(death.ImpactSide));

  uint32_t& lastTick = character.Told.LastDeathTick;
  // While a ragdoll is enabled but not yet spawned, lastTick stays as it is, so the trigger is
  // only put off to a later update.
  if (lastTick >= death.Tick || (death.RagdollEnabled && !death.RagdollSpawned) || death.IsSpawnedDead) return;
  // The server confirms a death that the client has predicted at a slightly later tick: that is the same death.
  const auto* settings = character.World.Single<DamageSystemSettings>();
  // With 10 confirmation ticks, a death predicted at 200 and confirmed at 204 fires once, since
  // 210 isn't below 204. A death at 500 fires again.
  if (lastTick + (settings ? settings->PredictedDeathConfirmationTicks : 0) < death.Tick)
    animator.Trigger(_ids.DeathTrigger);
  // Also moved on when the trigger was held back, so the confirmed tick isn't looked at again in
  // the next update.
  lastTick = death.Tick;
}

void CharacterAnimationUpdateSystem::WriteInteraction(Character& character) const {
  AnimatorParameterWriter& animator = character.Animator;
  const Action action = character.Now.Action;
  // IsInteracting spans all three phases, whereas Interaction below holds only during the middle
  // one.
  const bool isInteracting = action == Action::BeforeContinuousOperation ||
                             action == Action::PerformingContinuousOperation ||
                             action == Action::AfterContinuousOperation;
  animator.Bool(_ids.IsInteracting, isInteracting);
  animator.Bool(_ids.Interaction, action == Action::PerformingContinuousOperation);
  animator.Int(_ids.InteractionType, character.Now.InteractionAnimationType);
  animator.Int(_ids.InteractionParam1, character.Now.InteractionAnimationParam1);
  if (character.Begins(Action::BeforeContinuousOperation)) animator.Trigger(_ids.InteractionStart);
  if (character.Begins(Action::AfterContinuousOperation)) animator.Trigger(_ids.InteractionEnd);
  // The exchange stores the new value and returns the old one, so this is true only in the update
  // in which the interaction ends. A trigger that the animator hasn't used by then is withdrawn,
  // or it could still play afterwards.
  if (std::exchange(character.Told.IsInteracting, isInteracting) && !isInteracting) {
    animator.ResetTrigger(_ids.InteractionStart);
    animator.ResetTrigger(_ids.InteractionEnd);
  }
}

// --- Items in hands

void CharacterAnimationUpdateSystem::WriteThrowable(Character& character) const {
  AnimatorParameterWriter& animator = character.Animator;
  const Action action = character.Now.Action;
  // In ThrowEndAttack the throwable has left the hand, so the character is no longer armed
  // although it is still in a throw action.
  const bool isInHand = action != Action::ThrowEndAttack;
  animator.Int(_ids.WeaponHandleType, isInHand ? kThrowableWeaponHandleType : 0);
  animator.Int(_ids.WeaponShotType, kThrowableShotType);
  animator.Bool(_ids.IsArmed, isInHand);
  // Replaces the value that Animate has derived from the control mode: 0 while the throwable is
  // taken out, 1 afterwards.
  animator.Int(_ids.AimingType, action == Action::ThrowTake ? 0 : 1);
  if (character.Begins(Action::ThrowTake)) animator.Trigger(_ids.TakeEquipment);
  if (character.Begins(Action::ThrowAttack)) animator.Trigger(_ids.Attack);
  if (action == Action::ThrowTake) animator.Int(_ids.WeaponTakeType, kThrowableWeaponTakeType);
}

void CharacterAnimationUpdateSystem::WriteWeapon(Character& character) const {
  using WeaponAction = Weapon::Action;
  const engine::World& world = character.World;
  AnimatorParameterWriter& animator = character.Animator;
  const WeaponTypeInfo& type = *world.Get<WeaponTypeInfo>(character.Weapon);
  const auto* usable = world.Get<UsableItemState>(character.Weapon);
  // Weapons without the component use the default values of the state, as is done for the
  // interpolated state below.
  const auto side = usable ? usable->InactiveSide : UsableItemState().InactiveSide;
  const auto* interpolated = world.Get<WeaponInterpolatedState>(character.Weapon);
  const WeaponInterpolatedState state = interpolated ? *interpolated : WeaponInterpolatedState();
  const auto* attributes = world.Get<WeaponAttributesState>(character.Weapon);
  const float attackSpeed = attributes ? attributes->MeleeAttackAnimationSpeedMultiplier : 1;
  // Remembered for WriteEmptyHands, which needs both types when the weapon is no longer there to
  // ask.
  character.Told.WeaponHandleType = type.HandleAnimationType;
  character.Told.WeaponRemoveType = type.GetRemoveAnimationType(side);

  animator.Float(_ids.Additive, 1);
  animator.Bool(_ids.IsArmed, true);
  animator.Bool(_ids.FireBlocked, character.Now.FireBlocked);
  // Keeps the last two digits, so 1234 becomes 34.
  animator.Int(_ids.Random, static_cast<int32_t>(state.ActionRandom % 100));
  animator.Float(_ids.FirearmReloadAnimationSpeedModifier, Inverse(GetReloadScale(world, character.Weapon, state)));
  animator.Float(_ids.WeaponChangeAnimationSpeedModifier,
                 Inverse(attributes ? attributes->WeaponChangeDurationMultiplier : 1));
  // This is already a speed and isn't inverted, unlike the two multipliers above. Zero or less
  // falls back to normal speed.
  animator.Float(_ids.WeaponAttackAnimationSpeedModifier, attackSpeed > 0 ? attackSpeed : 1);
  animator.Int(_ids.WeaponReloadType, type.ReloadAnimationType);
  animator.Int(_ids.WeaponShotType, type.ShotAnimationType);
  animator.Int(_ids.WeaponHandleType, type.HandleAnimationType);
  animator.Int(_ids.WeaponTacticalHandleType, type.TacticalHandleAnimationType);
  animator.Int(_ids.WeaponTakeType, type.GetTakeAnimationType(side));
  animator.Int(_ids.WeaponRemoveType, character.Told.WeaponRemoveType);
  animator.Int(_ids.WeaponTakeInAdsType, type.TakeInAdsAnimationType);

  // Reloading with and without a charged round shares the same triggers; the animator tells them
  // apart by IsAmmoCharged, written below.
  const std::pair<WeaponAction, int32_t> triggers[] = {
      {WeaponAction::Attack, _ids.Attack},           {WeaponAction::Charge, _ids.Charge},
      {WeaponAction::ReloadStart, _ids.ReloadStart}, {WeaponAction::ReloadWithAmmoChargedStart, _ids.ReloadStart},
      {WeaponAction::Reload, _ids.Reload},           {WeaponAction::ReloadWithAmmoCharged, _ids.Reload},
      {WeaponAction::ReloadEnd, _ids.ReloadEnd},     {WeaponAction::ReloadWithAmmoChargedEnd, _ids.ReloadEnd}};
  for (const auto& [action, trigger] : triggers)
    if (character.Begins(state.Action == action, state.ActionStartTick)) animator.Trigger(trigger);
  animator.Bool(_ids.IsAmmoCharged, IsAmmoChargedDuringReload(state.Action));
  // Has to come after WriteInteraction, whose flags it replaces. The dead are left out because
  // WriteDeath has just cleared these same flags.
  if (IsFillingMagazine(world, character.Weapon, state.Action) && !world.Has<IsDeadState>(character.Entity)) {
    animator.Bool(_ids.IsInteracting, true);
    animator.Bool(_ids.Interaction, true);
    animator.Int(_ids.InteractionType, kLoadCartridgesAnimationType);
  }
  // Checked after the weapon's actions, which matters as they share one mark. With a weapon action
  // from tick 110 and TakeEquipment from 118 both fire, but in the opposite order the weapon's
  // trigger would be lost.
  if (character.Begins(Action::RemoveEquipment)) animator.Trigger(_ids.RemoveEquipment);
  if (character.Begins(Action::TakeEquipment)) animator.Trigger(_ids.TakeEquipment);
}

void CharacterAnimationUpdateSystem::WriteEmptyHands(Character& character) const {
  AnimatorParameterWriter& animator = character.Animator;
  animator.Float(_ids.Additive, 0);
  for (const int32_t flag : {_ids.IsArmed, _ids.IsAmmoCharged, _ids.FireBlocked}) animator.Bool(flag, false);
  for (const int32_t type : {_ids.WeaponReloadType, _ids.WeaponShotType, _ids.WeaponTacticalHandleType,
                             _ids.WeaponTakeType, _ids.WeaponTakeInAdsType})
    animator.Int(type, -1);
  // During a change to other equipment the last weapon's handle type stays, so the hands don't
  // fall back to -1 in between.
  const bool isChanging = !character.Now.NextActiveEquipmentId.IsEmpty();
  animator.Int(_ids.WeaponHandleType, isChanging ? character.Told.WeaponHandleType : -1);
  animator.Int(_ids.WeaponRemoveType, character.Told.WeaponRemoveType);
  if (character.Begins(Action::RemoveEquipment)) animator.Trigger(_ids.RemoveEquipment);
}

}  // namespace battle
