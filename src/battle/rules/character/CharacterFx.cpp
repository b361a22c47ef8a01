/*
 * Shows effects on characters' figures on clients and tells players why an ability is restricted.
 * The first system gives a new character its CharacterFxState and has the pool prepare the
 * effects; the second compares the current ticks and movement phase of living characters with that
 * state, and acts only on a change. Overload is checked before restrictions, because it also
 * restarts the pause between alerts. Both systems switch themselves off when there is no objects
 * pool.
 */
#include "battle/rules/character/CharacterFx.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/notifications/ShowPopupNotificationEventArgs.h"

namespace battle {

using engine::Entity;

void CharacterVfx::Describe(engine::TypeBuilder<CharacterVfx>& t) {
  t.Base<engine::Component>();
  t.Field("DissectEffect", &CharacterVfx::DissectEffect);
  t.Field("OverloadEffect", &CharacterVfx::OverloadEffect);
  t.Field("LandingEffect", &CharacterVfx::LandingEffect);
  t.Field("OverloadAttachPoint", &CharacterVfx::OverloadAttachPoint);
}

// --- CharacterFxInitSystem

void CharacterFxInitSystem::Describe(engine::TypeBuilder<CharacterFxInitSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterFxInitSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
}

void CharacterFxInitSystem::InjectFrom(engine::Scope& scope) {
  _objectsPool = scope.TryGet<ObjectsPool>();
  SetEnabled(_objectsPool != nullptr);  // thin clients have no pool
}

void CharacterFxInitSystem::OnCreate() {
  // Characters with a CharacterFxState are left out, so the setup happens once for each of them.
  _characters = NewQuery().All<CharacterBase, HybridCompanionLink>().None<CharacterFxState>();
}

void CharacterFxInitSystem::OnUpdate() {
  Each(_characters, [this](Entity character) {
    // Starting from the present tick hides exhaustion from before the character was set up: at
    // tick 500, a DepletedTick of 480 shows nothing. The state is added even if the figure has no
    // effects, or the character would be looked at again in every update.
    Commands().Add(character,
                   CharacterFxState{.LastOverloadTick = GetWorld().Single<net::GlobalGameTime>()->Time.Tick});
    const engine::SceneObject* figure = FindCompanion(GetWorld(), character);
    if (auto* parts = figure ? figure->Find<DamagedPartsController>() : nullptr) {
      parts->Initialize(*_objectsPool);
      Commands().Add(character, DamagedPartsControllerLink{parts, {}});
    }
    const auto* effects = figure ? figure->Find<CharacterVfx>() : nullptr;
    if (!effects) return;
    // Prepared ahead of the first spawn. Effects that aren't set are skipped.
    for (const auto& effect : {effects->OverloadEffect, effects->DissectEffect, effects->LandingEffect})
      if (effect) _objectsPool->Prepare(effect->Root());
  });
}

// --- CharacterFxSystem

void CharacterFxSystem::Describe(engine::TypeBuilder<CharacterFxSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterFxSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
}

void CharacterFxSystem::InjectFrom(engine::Scope& scope) {
  _objectsPool = scope.TryGet<ObjectsPool>();
  // Unlike the pool, the event manager is fetched with Get, as it isn't treated as optional here.
  _eventPublisher = &scope.Get<core::EventManager>();
  SetEnabled(_objectsPool != nullptr);
}

void CharacterFxSystem::OnCreate() {
  _characters = NewQuery()
                    .All<CharacterAttributesState, CharacterAbilitiesState, LocomotionState, LegsStaminaState,
                         CharacterBase, HybridCompanionLink, CharacterFxState, BodyPartsList>()
                    .None<IsDeadState>();
}

void CharacterFxSystem::OnUpdate() {
  Each(_characters, [this](Entity character) {
    CharacterFxState& shown = *GetWorld().Get<CharacterFxState>(character);
    UpdateOverload(character, shown);
    UpdateLanding(character, shown);
    UpdateRestrictions(character, shown);
  });
}

void CharacterFxSystem::UpdateOverload(Entity character, CharacterFxState& shown) const {
  const uint32_t depletedTick = GetWorld().Get<LegsStaminaState>(character)->DepletedTick;
  // Only a newer exhaustion counts, so one that lasts for many updates spawns a single effect.
  if (shown.LastOverloadTick >= depletedTick) return;
  // Moving the restriction tick as well makes the pause between alerts run from the exhaustion.
  // Both are stored before the effect is looked up, so a missing effect isn't tried again.
  shown.LastOverloadTick = shown.LastRestrictionTick = depletedTick;
  const engine::SceneObject* figure = FindCompanion(GetWorld(), character);
  const auto* effects = figure ? figure->Find<CharacterVfx>() : nullptr;
  engine::SceneObject* place = effects ? effects->OverloadAttachPoint.Get() : nullptr;
  // Without an attach point nothing is spawned, even if the effect itself is there.
  if (place && effects->OverloadEffect) _objectsPool->Spawn(effects->OverloadEffect->Root(), *place);
}

void CharacterFxSystem::UpdateLanding(Entity character, CharacterFxState& shown) const {
  const LocomotionPhase phase = GetWorld().Get<LocomotionState>(character)->Phase;
  // The phase is remembered before any return, so the next comparison is with this update and not
  // with the last landing.
  const LocomotionPhase last = std::exchange(shown.LastLocomotionPhase, phase);
  // Only the direct step from InAir to Landing counts; going from InAir straight to another phase
  // shows nothing.
  if (last != LocomotionPhase::InAir || phase != LocomotionPhase::Landing) return;
  engine::SceneObject* figure = FindCompanion(GetWorld(), character);
  const auto* effects = figure ? figure->Find<CharacterVfx>() : nullptr;
  if (effects && effects->LandingEffect) _objectsPool->Spawn(effects->LandingEffect->Root(), *figure);
}

void CharacterFxSystem::UpdateRestrictions(Entity character, CharacterFxState& shown) const {
  engine::World& world = GetWorld();
  const auto& abilities = *world.Get<CharacterAbilitiesState>(character);
  // Equal ticks mean that this restriction has already had its alert.
  if (shown.LastRestrictionTick == abilities.RestrictedTick) return;
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  // Nothing is stored here, so a restriction that falls into the pause isn't lost. With a timeout
  // of 3 seconds, one that comes after 2 is looked at again in each update and can still raise its
  // alert at 3, if its reason holds.
  if (time.DurationSinceTick(shown.LastRestrictionTick) < shown.RestrictionTimeout) return;
  const auto reason =
      GetRestrictionReason(abilities, *world.Get<CharacterAttributesState>(character),
                           *world.Get<LegsStaminaState>(character), *world.Get<BodyPartsList>(character));
  const LocalizationConstantsAsset* constants = LocalizationConstantsAsset::Instance();
  const auto* alert = reason && constants ? constants->GetRestrictionAlertConfigurationByReason(*reason) : nullptr;
  // With no reason or no configured alert the ticks stay as they are, so the same restriction is
  // examined again in the next update.
  if (!alert) return;
  _eventPublisher->Publish(meta::ShowPopupNotificationEventArgs(alert->PopupNotification));
  // The tick of the restriction is stored, not the present one, so the new timeout counts from
  // when the ability was restricted.
  shown.LastRestrictionTick = abilities.RestrictedTick;
  shown.RestrictionTimeout = alert->NotificationTimeout;
  const engine::SceneObject* figure = FindCompanion(world, character);
  auto* sounds = figure ? figure->Find<SoundFxController>() : nullptr;
  // A SoundFxId of -1 means an alert without sound. The popup has been published by now and
  // doesn't depend on the figure.
  if (sounds && alert->SoundFxId != -1) sounds->Play(alert->SoundFxId);
}

std::optional<RestrictionReason> CharacterFxSystem::GetRestrictionReason(const CharacterAbilitiesState& abilities,
                                                                         const CharacterAttributesState& attributes,
                                                                         const LegsStaminaState& legs,
                                                                         const BodyPartsList& bodyParts) {
  using enum items::CharacterAbilities;
  using Type = RestrictionReasonType;
  // The order is the priority: Jammed is looked for before Disabled in both searches below.
  constexpr std::pair<items::BodyPartStatus, RestrictionReasonType> kReasons[] = {
      {items::BodyPartStatus::Jammed, Type::AffectedByJammed},
      {items::BodyPartStatus::Disabled, Type::AffectedByDisabled}};
  constexpr items::BodyPartType kLeg = items::BodyPartType::Leg;

  if (legs.IsDepleted()) return std::nullopt;
  if (abilities.IsRestrictedFor(Sprint)) {
    // A status shared by all legs comes first and is reported with -1 in place of a part. Failing
    // that, the first leg with a status is named: with one leg jammed and the other disabled,
    // neither status covers both, so the jammed leg's Id is returned.
    for (const auto& [status, reason] : kReasons)
      if (IsAllPartsHasStatus(bodyParts, status, kLeg)) return RestrictionReason{reason, Sprint, -1};
    for (const auto& [status, reason] : kReasons)
      for (const BodyPart& part : bodyParts)
        if (part.Type == kLeg && part.Has(status)) return RestrictionReason{reason, Sprint, part.Id};
    // Overweight is reported only when no leg explains the restriction. If the attributes do allow
    // sprinting, the search goes on with the other abilities.
    if (!attributes.SprintAbility) return RestrictionReason{Type::AffectedByOverweight, Sprint, -1};
  }
  // Sprint, Jump and AimDownSight are tried in this order and the first reason found wins, so a
  // player gets one alert even when several abilities are restricted.
  if (abilities.IsRestrictedFor(Jump) && !attributes.JumpAbility)
    return RestrictionReason{Type::AffectedByOverweight, Jump, -1};
  if (abilities.IsRestrictedFor(AimDownSight) && !attributes.AimDownSightAbility)
    return RestrictionReason{Type::AffectedByDisabled, AimDownSight, -1};
  // A restriction that none of these cases explains gives no reason, and so no alert.
  return std::nullopt;
}

}  // namespace battle
