/*
 * Answers the HUD's questions about one character by reading the components of its entity, of its
 * weapon and of the object it could interact with. Get, GetOfWeapon and GetOfTarget do these three
 * lookups, and nearly all other methods build on them. Components can be missing at any time, so
 * most getters return a neutral value instead of failing. Nothing is cached between calls except
 * the list of possible interactions, so each answer shows the world at the moment of the call. The
 * session supplies what isn't in the world, such as equipment and item data.
 */
#include "battle/raid/hud/CharacterHudDataProvider.h"

#include <utility>

#include "battle/raid/hud/ShelterHudDataProvider.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/character/CharacterReload.h"
#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/damage/HealthLocalState.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/ConeOfFire.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/Doors.h"
#include "battle/rules/world/InteractionUtils.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/InteractiveObjectVisualController.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scene/SceneObject.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/equipment/EquipmentUtils.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using engine::Vec3;
using items::WeaponFireMode;

namespace {

// Reads a field, or gives the fallback when the component is missing. Both must have exactly the
// same type, as Value is deduced from each of them; this is why callers write 0u or 0.0f.
template <class T, class Value>
Value ValueOr(const T* component, Value T::*field, Value otherwise) {
  return component ? component->*field : otherwise;
}

}  // namespace

// The queries are created once and reused by each call. The input system is looked up only here
// and may be null, which its getters check.
CharacterHudDataProvider::CharacterHudDataProvider(engine::World& world, int32_t playerId, Entity character,
                                                   const BattleSession& battleSession,
                                                   const ClientSessionQuestManager& questManager)
    : _world(world),
      _playerId(playerId),
      _character(character),
      _battleSession(battleSession),
      _characterHealthDataProvider(battleSession, playerId),
      _placeItemsHudManager(battleSession, questManager, playerId),
      _sampleUserInputSystem(world.Find<SampleUserInputSystem>()),
      _remoteDamageEvents(world.NewQuery().All<RemoteDamageEvent>()),
      _isDeadEvents(world.NewQuery().All<IsDeadEvent>()) {}

template <class T>
const T* CharacterHudDataProvider::Get() const {
  return _world.Get<T>(_character);
}

// Follows GetActiveEquipmentId, so during a weapon change it already reads the weapon that is
// being taken out. Null without a weapons list or when the weapon lacks the component.
template <class T>
const T* CharacterHudDataProvider::GetOfWeapon() const {
  const auto* weapons = Get<WeaponsList>();
  return weapons ? _world.Get<T>(FindWeapon(*weapons, GetActiveEquipmentId()).Entity) : nullptr;
}

// Looks for the target anew on each call, so two calls can only be expected to agree while the
// world doesn't change in between.
template <class T>
const T* CharacterHudDataProvider::GetOfTarget() const {
  return _world.Get<T>(GetInteractiveEntity());
}

// Both tick getters need the single GlobalGameTime component to exist; unlike the character's
// components, it has no fallback.
uint32_t CharacterHudDataProvider::GetPredictedTick() const {
  return _world.Single<net::GlobalGameTime>()->Time.PredictedTick;
}
uint32_t CharacterHudDataProvider::GetInterpolationTick() const {
  return _world.Single<net::GlobalGameTime>()->Time.InterpolationTick;
}

// --- Character

core::UniqueId CharacterHudDataProvider::CharacterVisualTemplateId() const {
  return ValueOr(Get<CharacterBase>(), &CharacterBase::TemplateId, core::UniqueId());
}
int32_t CharacterHudDataProvider::GetOwnerId() const {
  return ValueOr(Get<net::PlayerId>(), &net::PlayerId::Value, -1);
}
Vec3 CharacterHudDataProvider::GetOwnerPosition() const {
  return ValueOr(Get<engine::Position>(), &engine::Position::value, Vec3());
}
engine::Quat CharacterHudDataProvider::GetOwnerRotation() const {
  const auto* aiming = Get<AimingState>();
  // Only the yaw of the view is used, so looking up or down doesn't tilt the result. The fallback
  // of four zeros isn't a rotation, not even the identity, and callers can tell it apart from a
  // real one.
  return aiming ? engine::Quat::Euler(0, aiming->ViewYaw, 0) : engine::Quat{0, 0, 0, 0};
}
const engine::Transform* CharacterHudDataProvider::GetOwnerTransform() const {
  // The transform of the visible figure, which can be missing although the entity exists.
  // GetOwnerPosition reads the entity's own position instead.
  const engine::SceneObject* figure = FindCompanion(_world, _character);
  return figure ? &figure->GetTransform() : nullptr;
}
bool CharacterHudDataProvider::IsCrouching() const {
  const auto* locomotion = Get<LocomotionState>();
  return locomotion && locomotion->Pose == LocomotionPose::Crouch;
}
bool CharacterHudDataProvider::IsAiming() const {
  const auto* state = Get<CharacterState>();
  return state && ControlModes::IsAiming(state->ControlModeType);
}
bool CharacterHudDataProvider::IsSprinting() const {
  const auto* state = Get<CharacterState>();
  return state && state->ControlModeType == ControlModeType::Sprint;
}
bool CharacterHudDataProvider::IsInAimDownSightMode() const {
  const auto* state = Get<CharacterState>();
  return state && state->ControlModeType == ControlModeType::AimDownSight;
}
bool CharacterHudDataProvider::IsDead() const {
  return _world.Has<IsDeadTag>(_character);
}
bool CharacterHudDataProvider::IsEscaped() const {
  return _world.Has<IsEscapedTag>(_character);
}
const ArmsStaminaState& CharacterHudDataProvider::GetArmsStaminaState() const {
  // Static, because the method returns a reference, which would dangle with a local object. A
  // missing state looks like exhausted stamina.
  static const ArmsStaminaState kNone{.Stamina = 0};
  const auto* state = Get<ArmsStaminaState>();
  return state ? *state : kNone;
}
const LegsStaminaState& CharacterHudDataProvider::GetLegsStaminaState() const {
  static const LegsStaminaState kNone{.Stamina = 0};
  const auto* state = Get<LegsStaminaState>();
  return state ? *state : kNone;
}
std::optional<CharacterBase::Action> CharacterHudDataProvider::TryGetCharacterAction() const {
  const auto* state = Get<CharacterState>();
  return state ? std::optional(state->Action) : std::nullopt;
}
const items::IAttributesDataProvider& CharacterHudDataProvider::GetPlayerAttributesDataProvider() const {
  // The player has to be in the session; there is no fallback for an unknown id.
  return *_battleSession.FindPlayer(_playerId)->Attributes;
}

// --- Aim and weapon

Vec3 CharacterHudDataProvider::GetAimPoint() const {
  return ValueOr(Get<AimingState>(), &AimingState::AimPoint, Vec3());
}
bool CharacterHudDataProvider::HasObstacleWarning() const {
  return ValueOr(Get<AimingState>(), &AimingState::ObstacleWarning, false);
}
Vec3 CharacterHudDataProvider::GetObstacleWarningPosition() const {
  return ValueOr(Get<AimingState>(), &AimingState::ObstacleCollisionPosition, Vec3());
}
bool CharacterHudDataProvider::IsAutoShootActive() const {
  return ValueOr(Get<AutoShootActiveSetting>(), &AutoShootActiveSetting::AutoShootActive, false);
}
bool CharacterHudDataProvider::IsAutoShootBlockedByHipLimitedDistance() const {
  // Without the input system nothing is reported as blocked.
  return _sampleUserInputSystem && _sampleUserInputSystem->AutoShootBlockedByHipLimitedDistance();
}
bool CharacterHudDataProvider::IsAimAssistActive() const {
  return _sampleUserInputSystem && _sampleUserInputSystem->IsAimAssistEnabled();
}
core::UniqueId CharacterHudDataProvider::GetActiveEquipmentId() const {
  const auto* state = Get<CharacterState>();
  if (!state) return core::UniqueId::Empty;
  // The next equipment wins while a change is under way: with A active and B next, the HUD already
  // shows B. Once the next id is empty, the active one counts again.
  return state->NextActiveEquipmentId.IsEmpty() ? state->ActiveEquipmentId : state->NextActiveEquipmentId;
}
core::UniqueId CharacterHudDataProvider::GetActiveThrowableId() const {
  return ValueOr(Get<CharacterState>(), &CharacterState::ActiveThrowableId, core::UniqueId());
}
bool CharacterHudDataProvider::IsFirstPersonAimDownSightSupported() const {
  // Uses the weapon that the character is linked to, not the one from GetActiveEquipmentId, so
  // during a change the two can differ.
  const auto* link = Get<WeaponLink>();
  const auto* settings = link ? _world.Get<WeaponAimingSettings>(link->Value) : nullptr;
  // The mode alone isn't enough: the weapon entity also needs the SupportAdsMode component.
  return settings && _world.Has<SupportAdsMode>(link->Value) &&
         settings->AimDownSightMode == items::AimDownSightMode::FirstPerson;
}
bool CharacterHudDataProvider::IsFireBlocked() const {
  return ValueOr(Get<CharacterState>(), &CharacterState::FireBlocked, false);
}

// Builds the set of buttons from the active item. No item gives no actions, any item gives Attack,
// and the firearm and sight components add the others.
HudActionsMask CharacterHudDataProvider::GetSupportedHudActions() const {
  using enum HudActionsMask;
  const items::Item* item = _battleSession.ItemsManager().Find(GetActiveEquipmentId());
  if (!item) return None;
  HudActionsMask mask = Attack;
  if (const auto* firearm = item->GetComponent<items::FirearmComponent>()) {
    mask = mask | Reload;
    const WeaponFireMode modes = firearm->Firearm().FireModes;
    // A switch for the fire mode makes sense only with a choice: Single together with another mode
    // adds it, while Single alone or modes without Single don't.
    if (HasAny(modes, WeaponFireMode::Single) && modes != WeaponFireMode::Single) mask = mask | FireMode;
  }
  const auto* attributes = Get<CharacterAttributesState>();
  // Missing attributes allow aiming. If they exist, a duration multiplier of 0 forbids it just
  // like a missing ability.
  const bool canAim = !attributes || (attributes->EnterAdsDurationMultiplier > 0 && attributes->AimDownSightAbility);
  return canAim && item->HasComponent<items::SightComponent>() ? mask | AimDownSight : mask;
}

// Covers all phases of a reload, including the waits between two cartridges, so the result doesn't
// flicker while cartridges are loaded one at a time.
bool CharacterHudDataProvider::IsReloading() const {
  using enum Weapon::Action;
  const auto* state = GetOfWeapon<WeaponInterpolatedState>();
  if (!state) return false;
  switch (state->Action) {
    case Reload:
    case ReloadStart:
    case ReloadWithAmmoChargedStart:
    case ReloadWithAmmoCharged:
    case ReloadMagazineWithSingleCartridge:
    case WaitForAnotherCartridge:
    case WaitForAnotherCartridgeWithAmmoCharged:
      return true;
    default:
      return false;
  }
}

// Describes the running reload in seconds for a progress display. Durations come from the weapon's
// animations, are scaled by the multipliers and, for loading cartridges, depend on how many will
// go in. It doesn't check whether a reload is running, so callers should ask IsReloading.
ReloadingInfo CharacterHudDataProvider::GetReloadInfo() const {
  using Action = Weapon::Action;
  const auto* state = GetOfWeapon<WeaponInterpolatedState>();
  const auto* predicted = GetOfWeapon<WeaponPredictedState>();
  const auto* characteristics = GetOfWeapon<WeaponCharacteristics>();
  const auto* attributes = GetOfWeapon<WeaponAttributesState>();
  const auto* durations = GetOfWeapon<WeaponAnimationDurations>();
  // All five components are needed; a weapon that lacks one gives an empty result.
  if (!state || !predicted || !characteristics || !attributes || !durations) return {};
  const items::ReloadType reloadType = characteristics->ReloadType;
  const bool hasMagazine = reloadType == items::ReloadType::WithMagazine;
  const items::Equipment* equipment = _battleSession.GetPlayerEquipment(_playerId);
  const items::Item* weapon = equipment ? equipment->FindItem(GetActiveEquipmentId()) : nullptr;
  // Without equipment or weapon there are no loose cartridges, so nothing is left to load.
  const int32_t loose = weapon ? CountLooseCartridges(*weapon, *equipment) : 0;
  // The free room in the magazine, limited by what the player carries: capacity 8 with 5 loaded
  // leaves room for 3, but with 2 loose cartridges only 2 go in.
  const auto cartridges = static_cast<float>(std::min(predicted->MagazineCapacity - predicted->AmmoInClip, loose));

  WeaponReloadDuration duration = durations->GetReloadDuration(state->Action == Action::ReloadWithAmmoCharged);
  // Three factors are multiplied: the one stored in the weapon's state, the one of the weapon and
  // the one from its attributes.
  float multiplier = state->SourceReloadDurationMultiplier * characteristics->ReloadDurationMultiplier *
                     attributes->FirearmReloadDurationMultiplier;
  bool isLoadingCartridges = false;
  if (state->Action == Action::ReloadMagazineWithSingleCartridge) {
    // Filling a magazine by hand takes a fixed time for each cartridge instead of the animation's
    // time. With a factor of 1, 1.2 seconds and 3 cartridges this gives 3.6 seconds.
    duration = {.Reload = state->SourceReloadDurationMultiplier *
                          attributes->ReloadMagazineWithSingleCartridgeDuration * cartridges};
    // The source multiplier is already in the duration above; applying it again below would count
    // it twice.
    multiplier = 1;
    isLoadingCartridges = hasMagazine;
  } else if (hasMagazine) {
    // During these waits a magazine weapon is still being filled with cartridges, although the
    // durations are those of the animations.
    isLoadingCartridges = state->Action == Action::WaitForAnotherCartridge ||
                          state->Action == Action::WaitForAnotherCartridgeWithAmmoCharged;
  }
  const bool isOneByOne = reloadType == items::ReloadType::WithCartridge;
  // A weapon loaded by cartridge repeats the middle part: with start 0.5, reload 0.6 and 2
  // cartridges, ExpectedDuration is 1.7 while Duration stays 0.6, the time for one. The end is
  // only in FinishDuration. Reloads in small steps can be canceled; a plain magazine change can't.
  return {.StartedTick = state->ActionStartTick,
          .StartDuration = multiplier * duration.Start,
          .FinishDuration = multiplier * duration.End,
          .ExpectedDuration = multiplier * (duration.Start + duration.Reload * (isOneByOne ? cartridges : 1)),
          .Duration = multiplier * duration.Reload,
          .ReloadType = reloadType,
          .IsLoadMagazineWithCartridges = isLoadingCartridges,
          .CanBeCanceled = isOneByOne || isLoadingCartridges};
}

bool CharacterHudDataProvider::HasSpareAmmo(const items::Item& weapon, const items::Equipment& equipment) const {
  return CharacterUtils::HasSpareAmmo(&weapon, equipment,
                                      &_battleSession.GetPlayerItemsProvider(_playerId).ItemStatusProvider());
}
int32_t CharacterHudDataProvider::CountLooseCartridges(const items::Item& weapon,
                                                       const items::Equipment& equipment) const {
  const auto* firearm = weapon.GetComponent<items::FirearmComponent>();
  // An item that isn't a firearm has no matching cartridges, so the count is 0.
  return firearm ? CharacterUtils::CountLooseCartridges(
                       equipment, *firearm, &_battleSession.GetPlayerItemsProvider(_playerId).ItemStatusProvider())
                 : 0;
}
ReloadRefusal CharacterHudDataProvider::GetReloadRefusal(const items::Equipment& equipment) const {
  const auto* predicted = GetOfWeapon<WeaponPredictedState>();
  const items::Item* weapon = equipment.FindItem(GetActiveEquipmentId());
  // None also means that the question doesn't arise: no weapon in the hands, no firearm, or a
  // reload already running. It is no promise that a reload can start.
  if (!predicted || !weapon || !weapon->HasComponent<items::FirearmComponent>() || IsReloading())
    return ReloadRefusal::None;
  const ReloadRefusal refusal =
      CharacterUtils::GetReloadRefusal(*weapon, predicted->AmmoInClip, equipment,
                                       &_battleSession.GetPlayerItemsProvider(_playerId).ItemStatusProvider());
  // Blocked fire counts as a refusal only if nothing else stands in the way, so the reason from
  // CharacterUtils is shown first.
  return refusal == ReloadRefusal::None && IsFireBlocked() ? ReloadRefusal::NoRoom : refusal;
}
WeaponFireMode CharacterHudDataProvider::GetFireMode() const {
  return ValueOr(GetOfWeapon<WeaponPredictedState>(), &WeaponPredictedState::SelectedFireMode, WeaponFireMode::None);
}
float CharacterHudDataProvider::GetConeOfFire() const {
  return ValueOr(GetOfWeapon<ConeOfFire>(), &ConeOfFire::Value, 0.0f);
}
uint32_t CharacterHudDataProvider::GetLastShotTick() const {
  // Tick 0 stands for no weapon state, so callers should compare with an earlier value instead of
  // taking 0 for a shot.
  return ValueOr(GetOfWeapon<WeaponInterpolatedState>(), &WeaponInterpolatedState::FireTick, 0u);
}
WeaponGlowData CharacterHudDataProvider::GetWeaponGlowData() const {
  const auto* glow = GetOfWeapon<WeaponGlow>();
  return glow ? WeaponGlowData{glow->Glow, glow->HasTargetInSight} : WeaponGlowData();
}

// --- Damage

uint32_t CharacterHudDataProvider::GetLastDamageTick() const {
  return ValueOr(Get<HealthLocalState>(), &HealthLocalState::DamageTick, 0u);
}
Vec3 CharacterHudDataProvider::GetLastDamageDirection() const {
  return ValueOr(Get<HealthLocalState>(), &HealthLocalState::DamageDirection, Vec3());
}
Vec3 CharacterHudDataProvider::GetLastDamageSourcePosition() const {
  const auto* state = Get<HealthLocalState>();
  // The assaulter's position now, not at the time of the hit, so the result moves with them. An
  // assaulter without a position gives the zero vector.
  const auto* position = state ? _world.Get<engine::Position>(state->Assaulter) : nullptr;
  return position ? position->value : Vec3();
}

void CharacterHudDataProvider::GetRegisteredHits(std::vector<HudRegisteredHitEvent>& registeredHits) {
  // The caller's list is replaced, not extended, so the same list can be reused for each frame.
  registeredHits.clear();
  Each(_remoteDamageEvents, [&](Entity entity) {
    const auto& event = *_world.Get<RemoteDamageEvent>(entity);
    // Only hits by this character on others count; damage to oneself is left out.
    if (event.Assaulter == _character && event.Target != _character) registeredHits.push_back({event});
  });
}
void CharacterHudDataProvider::GetRegisteredKills(std::vector<IsDeadEvent>& registeredKills) {
  registeredKills.clear();
  Each(_isDeadEvents, [&](Entity entity) {
    const auto& event = *_world.Get<IsDeadEvent>(entity);
    // The same rule as for hits: dying by one's own hand is no kill. The events aren't removed
    // here, so they are returned again for as long as their entities exist.
    if (event.KilledBy == _character && event.Dead != _character) registeredKills.push_back(event);
  });
}

// --- Interactions

bool CharacterHudDataProvider::IsInteracting() const {
  using enum CharacterBase::Action;
  // Asked first, because a reload is a state of the weapon and doesn't show in the character's
  // action.
  if (IsReloading()) return true;
  const auto* state = Get<CharacterState>();
  if (!state) return false;
  switch (state->Action) {
    case PerformingInteraction:
    case ClimbLadder:
    case BeforeContinuousOperation:
    case PerformingContinuousOperation:
    case AfterContinuousOperation:
      return true;
    // Changing equipment is an interaction only as part of a continuous operation; an ordinary
    // weapon change isn't.
    case RemoveEquipment:
    case TakeEquipment:
      return ValueOr(Get<ContinuousOperationState>(), &ContinuousOperationState::IsActive, false);
    default:
      return false;
  }
}

items::ErrorCodes CharacterHudDataProvider::PopLastInteractionError() {
  // Read from the world directly, since Get returns a const pointer and the error has to be reset.
  auto* state = _world.Get<ContinuousOperationState>(_character);
  // Reading resets the error, so each one is returned once and a second call gives None. Two
  // readers would take errors from each other.
  return state ? std::exchange(state->LastInteractionError, items::ErrorCodes::None) : items::ErrorCodes::None;
}

// Describes the current action for the HUD. Timed actions fill in the full and the passed time, an
// inspection without a set duration gives its start tick, and a ladder only its id. Other actions
// give nothing.
std::optional<InteractionInfo> CharacterHudDataProvider::TryGetInteractionInfo() const {
  const auto* state = Get<CharacterState>();
  if (!state) return std::nullopt;
  const net::GameTime& time = _world.Single<net::GlobalGameTime>()->Time;
  const auto idOf = [](items::InteractionId id) { return static_cast<int32_t>(id); };
  switch (state->Action) {
    case CharacterBase::Action::PerformingInteraction: {
      // A duration means a timed interaction. Its passed time is measured to the interpolation
      // tick, unlike that of a continuous operation below, so the two calls aren't
      // interchangeable.
      if (state->ActionDuration > 0)
        return InteractionInfo{.FullDuration = state->ActionDuration,
                               .PassedTime = time.DurationSinceInterpolationTick(state->ActionStartTick)};
      // Without a duration, the action is shown as the inspection of a dropped item. The object's
      // id comes from the predicted state, and without it there is nothing to show.
      const auto* predicted = Get<CharacterPredictedState>();
      if (!predicted || predicted->InteractableId.IsEmpty()) return std::nullopt;
      return InteractionInfo{.InteractionDataId = idOf(items::InteractionId::InspectDroppedItem),
                             .InteractableId = predicted->InteractableId,
                             .StartedTick = state->ActionStartTick};
    }
    case CharacterBase::Action::PerformingContinuousOperation: {
      // A progress display needs a length to divide by, so an operation without a positive
      // duration gives nothing.
      if (state->ActionDuration <= 0) return std::nullopt;
      const auto* operation = Get<ContinuousOperationState>();
      // A missing operation state still shows the progress, with 1 as the interaction id and no
      // way to stop it.
      return InteractionInfo{.InteractionDataId = operation ? idOf(operation->InteractionId) : 1,
                             .FullDuration = state->ActionDuration,
                             .PassedTime = time.DurationSinceTick(state->ActionStartTick),
                             .CanBeStopped = operation && operation->CanBeStopped};
    }
    case CharacterBase::Action::ClimbLadder:
      return InteractionInfo{.InteractionDataId = idOf(items::InteractionId::ClimbLadder)};
    default:
      return std::nullopt;
  }
}

Entity CharacterHudDataProvider::GetInteractiveEntity() const {
  return FindInteractiveEntity(_world, _character);
}

bool CharacterHudDataProvider::IsSupportEasyInteraction(Entity object) const {
  // Works for any entity, not only for the current target; one that isn't interactive gives false.
  return ValueOr(_world.Get<InteractiveObject>(object), &InteractiveObject::EasyInteraction, false);
}

// Finds the place for the interaction mark by trying the most exact source first: the pivot set on
// the visual, then the chest of a figure with equipment, then a point on the object's bounds. Only
// an entity that isn't interactive gives null.
PositionProviderPtr CharacterHudDataProvider::TryGetAnchorPointForInteractionMark(Entity object) const {
  if (!_world.Has<InteractiveObject>(object)) return nullptr;
  engine::SceneObject* companion = FindCompanion(_world, object);
  const auto* visual = companion ? companion->Find<InteractiveObjectVisualController>() : nullptr;
  if (visual && visual->InteractionAnchorPivot())
    return std::make_shared<SceneObjectPositionProvider>(visual->InteractionAnchorPivot()->Object());
  const auto* clothes = companion ? companion->Find<EquipmentVisualController>() : nullptr;
  // Figures can carry the equipment controller, and the vest slot's transform lies at the chest.
  // If it has no transform for that slot, the bounds are used after all.
  if (clothes)
    if (engine::Transform* chest = clothes->GetAttachTransformForSlotType(items::EquipmentSlotType::AssaultVest))
      return std::make_shared<SceneObjectPositionProvider>(chest->Object());
  // The companion may be null here, as the world and the entity are passed too. Without a visual
  // the point is the center of the top face.
  return std::make_shared<EntityInteractionAnchorPositionProvider>(
      _world, object, visual ? visual->InteractionAnchorPointType() : BoundsPointType::TopFaceCenter, companion);
}

IHudDataProvider::Actions CharacterHudDataProvider::GetActionsForInteractiveObjectInView() {
  const Entity object = GetInteractiveEntity();
  // Cleared before the check, so that a target which has vanished doesn't leave the actions of the
  // previous one.
  _possibleInteractions.clear();
  int32_t targetPlayerId = -1;
  if (_world.Exists(object)) {
    // If the target is the body or the character of a player, its item id equals that player's
    // CharacterItemId, which gives the id for commands.
    if (const auto* itemId = _world.Get<ItemId>(object))
      _battleSession.TraversePlayers([&](const BattleSession::Player& player) {
        if (player.CharacterItemId == itemId->Value) targetPlayerId = player.Id;
      });
    const auto* dropped = _world.Get<DroppedItem>(object);
    // Used only if no player matched, so a player's id has priority over this special value.
    // Otherwise the id stays -1.
    if (targetPlayerId == -1 && dropped && dropped->IsPickedUpByClient())
      targetPlayerId = UserCommands::kPickedUpByClient;
    _possibleInteractions = InteractionUtils::GetPossibleInteractionActions(
        _world, _character, _battleSession.GetPlayerEquipment(_playerId), object);
  }
  return {_possibleInteractions, targetPlayerId};
}

core::UniqueId CharacterHudDataProvider::GetInteractiveObjectItemId() const {
  return ValueOr(GetOfTarget<ItemId>(), &ItemId::Value, core::UniqueId());
}
core::UniqueId CharacterHudDataProvider::GetInteractiveObjectItemTemplateId() const {
  return ValueOr(GetOfTarget<ActiveObjectOnScene>(), &ActiveObjectOnScene::TemplateId, core::UniqueId());
}
std::optional<core::UniqueId> CharacterHudDataProvider::TryGetCharacterInfo() const {
  const auto* itemId = GetOfTarget<ItemId>();
  // Both components are needed: an item id alone isn't enough without access to equipment.
  return itemId && GetOfTarget<EquipmentAccess>() ? std::optional(itemId->Value) : std::nullopt;
}

std::optional<HudDoorInfo> CharacterHudDataProvider::TryGetDoorInfo() const {
  const auto* door = GetOfTarget<Door>();
  const auto* link = GetOfTarget<NetworkDoorLink>();
  // The lock state is on a second entity that the link leads to, while the key's template is on
  // the door itself. If either part is missing, there is no door information.
  const auto* networkDoor = door && link ? _world.Get<NetworkDoor>(link->NetworkDoor) : nullptr;
  if (!networkDoor) return std::nullopt;
  return HudDoorInfo{
      .IsLocked = networkDoor->Locked,
      .CanUnlock = networkDoor->Locked &&
                   DoorsSystemUtils::FindKey(_battleSession.GetPlayerItemsProvider(_playerId), door->KeyTemplateId),
      .KeyTemplateId = door->KeyTemplateId};
}

// Nothing means that there is no such object, or that an item is needed and the player has no
// equipment. An object that needs no item gives a default result instead.
std::optional<HudInteractItemInfo> CharacterHudDataProvider::TryGetInteractItemInfo() const {
  const auto* object = GetOfTarget<ActiveObjectOnScene>();
  if (!object) return std::nullopt;
  if (object->ActivateItemTemplateId.IsEmpty()) return HudInteractItemInfo();
  const items::Equipment* equipment = _battleSession.GetPlayerItemsProvider(_playerId).Equipment();
  if (!equipment) return std::nullopt;
  // The requirement is reported even if the player lacks the item, so the HUD can show what is
  // needed.
  return HudInteractItemInfo{
      .IsItemRequired = true,
      .ItemForInteract = items::EquipmentUtils::FindItemWithTemplateId(*equipment, object->ActivateItemTemplateId)};
}

std::optional<HudPlaceItemsInfo> CharacterHudDataProvider::TryGetPlaceItemInfo() {
  const auto* destinations = GetOfTarget<engine::DynamicList<PlaceItemDestination>>();
  if (!destinations) return std::nullopt;
  // The destinations are passed on even if the list is empty; what to show is decided by the HUD
  // manager.
  return _placeItemsHudManager.GetPlaceItemInfo({destinations->begin(), destinations->end()});
}

std::optional<HudLadderInfo> CharacterHudDataProvider::TryGetLadderInfo() const {
  const auto* ladder = GetOfTarget<Ladder>();
  if (!ladder) return std::nullopt;
  // An end can be used when the character stands in that end's trigger zone and LadderUtils allows
  // the start. The zone is checked first, so the test with collisions is skipped for an end that
  // is out of reach.
  const auto canStart = [&](LadderZone end) {
    const auto* inside = _world.Get<engine::DynamicList<InsideTriggerZone>>(ladder->GetEnd(end).AttachPermissionZone);
    return inside && InsideTriggerZone::IndexOf(*inside, _character) != -1 &&
           LadderUtils::CanStart(_world, _world.Physics().Collisions(), _character, *ladder, end);
  };
  // One usable end is enough, and the lower end is checked only if the upper one can't be used.
  return HudLadderInfo{canStart(LadderZone::Upper) || canStart(LadderZone::Bottom)};
}

std::optional<ProcessInteractionInfo> CharacterHudDataProvider::TryGetStartCraftInfo() {
  const auto* link = GetOfTarget<ItemLink>();
  // A target without an item link has no process to show.
  return link ? _placeItemsHudManager.TryGetProcessInteractionInfo(*link) : std::nullopt;
}

}  // namespace battle
