#include "battle/rules/character/CharacterUpdate.h"

#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/character/CharacterAttributes.h"
#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/character/CharacterReload.h"
#include "battle/rules/character/CharacterThrowing.h"
#include "battle/rules/character/ContinuousOperationState.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/weapons/ActiveEquipment.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/Equipment.h"
#include "items/weapons/WeaponAnimationSettingsData.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using Action = CharacterBase::Action;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterUpdateSystem");

const items::Equipment* FindEquipment(engine::World& world, Entity character) {
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  return session ? session->GetPlayerEquipment(world.Get<net::PlayerId>(character)->Value) : nullptr;
}

int32_t GetInactiveAttachPoint(const items::Item& item) {
  if (const auto* weapon = item.GetComponent<items::IWeaponComponent>()) return weapon->Handling().InactiveAttachPoint;
  const auto* usable = item.GetComponent<items::UsableItemComponent>();
  return usable ? usable->Handling().InactiveAttachPoint : -1;
}

// How long it takes to take it out and to put it away. Zeros when the character doesn't have it.
std::optional<items::WeaponChangeDuration> GetChangeDuration(engine::World& world, Entity character,
                                                             const UniqueId& itemId) {
  const items::Equipment* equipment = FindEquipment(world, character);
  const items::Item* item = equipment ? equipment->FindItem(itemId) : nullptr;
  if (!item) {
    kLog.Error("Can't find item in equipment (itemId={ItemId})", itemId);
    return {};
  }
  items::WeaponChangeDuration duration = BattleSessionAccessPoint::Find(world)
                                             ->GetLoadableRepositoryManager()
                                             .GetRepository<items::IWeaponAnimationSettingsDataRepository>()
                                             ->GetData()
                                             .GetChangeAnimationDuration(GetInactiveAttachPoint(*item));
  const float multiplier = world.Get<CharacterAttributesState>(character)->WeaponChangeDurationMultiplier;
  duration.TakeDuration *= multiplier;
  duration.RemoveDuration *= multiplier;
  return duration;
}

// With empty hands, or the next item on its way.
void Take(engine::World& world, Entity character, const UniqueId& itemId, uint32_t tick) {
  CharacterState& state = *world.Get<CharacterState>(character);
  const auto duration = itemId.IsEmpty() ? std::nullopt : GetChangeDuration(world, character, itemId);
  state.ActiveEquipmentId = duration ? itemId : UniqueId();
  if (duration)
    state.SetAction(Action::TakeEquipment, tick, duration->TakeDuration);
  else
    state.SetAction(Action::None, tick, 0);
}

void Remove(engine::World& world, Entity character, const UniqueId& nextItemId, uint32_t tick) {
  CharacterState& state = *world.Get<CharacterState>(character);
  const auto duration = GetChangeDuration(world, character, state.ActiveEquipmentId);
  state.NextActiveEquipmentId = nextItemId;
  state.SetAction(Action::RemoveEquipment, tick, duration ? duration->RemoveDuration : 0);
}

auto GetInteractionAnimation(const BattleSession& session, const ContinuousOperationState& operation) {
  return session.GetLoadableRepositoryManager()
      .GetRepository<ICharacterAnimationSettingsDataRepository>()
      ->GetData()
      .GetInteractionAnimation(operation.InteractionAnimation);
}

// The player stops the operation that the character shows. The client's processor tells the server's about it.
void StopOperation(engine::World& world, Entity character, const BattleSession& session, uint32_t tick) {
  auto* operation = world.Get<ContinuousOperationState>(character);
  // A client that plays a tick again may have ended the operation since.
  if (!operation || (!operation->IsActive && tick >= operation->DeactivationTick)) return;
  world.Get<CharacterState>(character)->SetAction(Action::AfterContinuousOperation, tick,
                                                  GetInteractionAnimation(session, *operation).EndDuration);
  if (!world.IsClient() || operation->CancelRequested || tick < operation->StartTick) return;
  items::IItemsOperationProcessor& processor = session.ItemsOperationProcessor();
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  if (!processor.HasContinuousOperationInProgress(playerId, operation->OperationId)) return;
  processor.Cancel(operation->OperationId, nullptr);
  operation->CancelRequested = true;
}

Weapon::GripMode GetPreferredGripMode(const CharacterState& state) {
  switch (state.ControlModeType) {
    case ControlModeType::AimDownSight:
      return Weapon::GripMode::AimDownSight;
    case ControlModeType::ThirdPersonAimDownSight:
      return Weapon::GripMode::Aiming;
    default:
      return Weapon::GripMode::Normal;
  }
}

}  // namespace

void CharacterHands::Change(engine::World& world, Entity character, items::EquipmentSlotType slot, uint32_t tick) {
  const items::Equipment* equipment = FindEquipment(world, character);
  const items::Item* item = equipment ? equipment->GetItemFromSlot(slot) : nullptr;
  if (!item) return;
  const UniqueId activeId = world.Get<CharacterState>(character)->ActiveEquipmentId;
  if (activeId.IsEmpty())
    Take(world, character, item->Id(), tick);
  else
    Remove(world, character, item->Id() == activeId ? UniqueId() : item->Id(), tick);
}

void CharacterHands::TakeOff(engine::World& world, Entity character, uint32_t tick) {
  CharacterState& state = *world.Get<CharacterState>(character);
  if (state.ActiveEquipmentId.IsEmpty()) return;
  Remove(world, character, state.ActiveEquipmentId, tick);
  state.ActiveEquipmentId = {};
}

void CharacterHands::TakeBack(engine::World& world, Entity character, uint32_t tick) {
  CharacterState& state = *world.Get<CharacterState>(character);
  const UniqueId putAway = std::exchange(state.NextActiveEquipmentId, {});
  if (putAway.IsEmpty()) return state.SetAction(Action::None, tick, 0);
  Take(world, character, putAway, tick);
}

void CharacterUpdateSystem::Describe(engine::TypeBuilder<CharacterUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("PredictionSystemGroup")
      .After("CharacterInteractionSystem")
      .Before("MovementSystemGroup")
      .NeedsServices()
      .Requires<net::GlobalGameTime>();
}

void CharacterUpdateSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<BattleSession>();
}

void CharacterUpdateSystem::OnCreate() {
  _characters = NewQuery()
                    .All<CharacterStateControl, CharacterState, CharacterAttributesState, LocomotionState>()
                    .All<CharacterPredictedState, WeaponLink, net::PlayerId, engine::Predicted>()
                    .None<IsDeadState>();
}

void CharacterUpdateSystem::OnUpdate() {
  const uint32_t tick = GetWorld().Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](Entity character) {
    if (!GetWorld().Net().ShouldPredict(character, tick)) return;
    UpdateCurrentAction(character);
    UpdateWeaponControls(character);
  });
}

// --- What it holds

void CharacterUpdateSystem::UpdateCurrentAction(Entity character) const {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  CharacterState& state = *world.Get<CharacterState>(character);
  const CharacterStateControl& control = *world.Get<CharacterStateControl>(character);
  const bool isTimeUp = time.DurationSinceTick(state.ActionStartTick) > state.ActionDuration;
  if (state.Action == Action::None) {
    if (control.DesiredAction == CharacterStateControl::Action::ChangeActiveEquipment)
      CharacterHands::Change(world, character, control.NewActiveSlot, time.Tick);
    else if (control.DesiredAction == CharacterStateControl::Action::ChangeActiveThrowable && world.IsServer())
      world.Add(character, ChangeThrowableRequest());
    else if (control.DesiredAction == CharacterStateControl::Action::FastThrow)
      CharacterThrowing::Begin(world, character);
  } else if (state.Action == Action::RemoveEquipment) {
    state.ActiveEquipmentId = {};
    if (isTimeUp) EndRemoveEquipment(character, time.Tick);
  } else if (state.Action == Action::TakeEquipment && isTimeUp) {
    if (!state.ActiveEquipmentId.IsEmpty()) state.NextActiveEquipmentId = {};
    state.SetAction(Action::None, time.Tick, 0);
  } else if (CharacterThrowing::IsThrowing(state.Action)) {
    if (isTimeUp) CharacterThrowing::GoOn(world, character);
  } else if (state.Action == Action::PerformingContinuousOperation) {
    if (control.DesiredAction == CharacterStateControl::Action::FinishInteraction)
      StopOperation(world, character, *_battleSession, time.Tick);
  } else if (state.Action == Action::StunPerforming) {
    UpdateStun(character, time);
  }
}

void CharacterUpdateSystem::UpdateStun(Entity character, const net::GameTime& time) const {
  engine::World& world = GetWorld();
  CharacterState& state = *world.Get<CharacterState>(character);
  if (time.DurationSinceTick(state.ActionStartTick) < state.ActionDuration) {
    state.ActiveItemTemplateId = {};
    const auto* operation = world.Get<ContinuousOperationState>(character);
    if (!world.IsServer() || !operation || !operation->IsActive || operation->IsFinished || operation->CancelRequested)
      return;
    const Entity connection = _battleSession->GetPlayerConnection(world.Get<net::PlayerId>(character)->Value);
    _battleSession->ItemsOperationProcessor().Cancel(operation->OperationId, net::RpcConnectionId::Of(connection));
    return;
  }
  auto& predicted = *world.Get<CharacterPredictedState>(character);
  predicted.BlockedAbilities = items::CharacterAbilities::None;
  predicted.IsRotationAllowed = true;
  if (state.ActiveEquipmentId.IsEmpty()) return CharacterHands::TakeBack(world, character, time.Tick);
  state.NextActiveEquipmentId = {};
  state.SetAction(Action::None, time.Tick, 0);
}

void CharacterUpdateSystem::EndRemoveEquipment(Entity character, uint32_t tick) const {
  CharacterState& state = *GetWorld().Get<CharacterState>(character);
  const auto* operation = GetWorld().Get<ContinuousOperationState>(character);
  if (!operation || !operation->IsActive) return Take(GetWorld(), character, state.NextActiveEquipmentId, tick);
  // It was in the way.
  const auto animation = GetInteractionAnimation(*_battleSession, *operation);
  if (operation->IsFinished) return state.SetAction(Action::AfterContinuousOperation, tick, animation.EndDuration);
  state.ActiveItemTemplateId = operation->InteractionVisualItemTemplateId;
  state.SetAction(Action::BeforeContinuousOperation, tick, animation.StartDuration);
}

// --- What the weapon in its hands shall do

void CharacterUpdateSystem::UpdateWeaponControls(Entity character) const {
  using Wish = WeaponControl::Action;
  engine::World& world = GetWorld();
  const Entity weapon = world.Get<WeaponLink>(character)->Value;
  const auto* usable = world.Get<UsableItem>(weapon);
  const auto* predicted = world.Get<WeaponPredictedState>(weapon);
  const auto* interpolated = world.Get<WeaponInterpolatedState>(weapon);
  auto* control = world.Get<WeaponControl>(weapon);
  if (!usable || !predicted || !interpolated || !control) return;
  const CharacterState& state = *world.Get<CharacterState>(character);
  *control = {.PreferredGripMode = GetPreferredGripMode(state)};
  if (state.Action != Action::None) return;

  Wish wish = world.Get<CharacterStateControl>(character)->DesiredWeaponAction;
  const bool isReady = state.IsAiming && world.Get<LocomotionState>(character)->Phase == LocomotionPhase::OnGround;
  if (wish == Wish::Attack && !isReady) wish = Wish::None;
  if (state.FireBlocked && wish != Wish::ChangeFireMode) wish = Wish::None;
  const bool goesOn = wish == Wish::None && IsWaitingForAnotherCartridge(interpolated->Action);
  if (wish != Wish::Reload && !goesOn) {
    control->DesiredAction = wish;
    return;
  }
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  items::Item* item = equipment ? equipment->FindItem(usable->ItemId) : nullptr;
  if (!item || !item->HasComponent<items::FirearmComponent>()) return;
  ReloadResult result;
  if (ProcessReload(*_battleSession, playerId, *equipment, *item, *predicted, *interpolated, result))
    control->DesiredAction = Wish::Reload;
  control->NewMagazineId = result.MagazineId;
  control->MagazineCapacity = result.MagazineCapacity;
  control->AmmoInMagazine = result.AmmoInMagazine;
  control->CartridgeToLoadId = result.CartridgeToLoadId;
  control->SourceReloadDurationMultiplier = result.SourceReloadDurationMultiplier;
}

}  // namespace battle
