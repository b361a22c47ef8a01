/*
 * Turns the started, changed and finished events of item operations into the
 * ContinuousOperationState of a character. Each handler goes from the event's connection to a
 * player id in the battle session and from there to the player's entity. A start writes a whole
 * new state; the other two events edit that state in place, provided that the operation id
 * matches. Finishing just marks the state, and nothing here removes it. AbortContinuousOperation
 * reaches the same mark without an event and also moves the character's action on.
 */
#include "battle/rules/character/CharacterContinuousOperationSystem.h"

#include "battle/rules/character/AimingState.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/world/InteractionData.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/time/GameTime.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using Action = CharacterBase::Action;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterContinuousOperationSystem");
const engine::Logger kUtilsLog = engine::Logger::Get("ContinuousOperationUtils");

// Returns the operation that the character shows. Null, and an error in the log, when it has another id.
ContinuousOperationState* FindOperation(engine::World& world, Entity character, int32_t operationId) {
  auto* operation = world.Get<ContinuousOperationState>(character);
  // A character without any operation gives null with no error logged. The id check keeps a late
  // event from touching a newer operation: if the state holds operation 5, an event for 4 is
  // logged and ignored.
  if (!operation || operation->OperationId == operationId) return operation;
  kLog.Error(
      "Incorrect continuous operation id (localOperationId={LocalOperationId};incomingOperationId="
      "{IncomingOperationId})",
      operation->OperationId, operationId);
  return nullptr;
}

}  // namespace

void CharacterContinuousOperationSystem::Describe(engine::TypeBuilder<CharacterContinuousOperationSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterContinuousOperationSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").NeedsServices();
}

void CharacterContinuousOperationSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_interactions, _eventManager);
  // Clears earlier subscriptions first, as a second injection would otherwise make each event
  // arrive twice.
  _eventManager->UnsubscribeByKey(this);
  // The handlers capture this, so they must not outlive the system; the key passed along lets
  // OnDestroy remove all three at once.
  _eventManager->Subscribe<items::ContinuousOperationStartedEventArgs>(
      [this](const auto& eventArgs) { HandleStarted(eventArgs); }, this);
  _eventManager->Subscribe<items::ContinuousOperationChangedEventArgs>(
      [this](const auto& eventArgs) { HandleChanged(eventArgs); }, this);
  _eventManager->Subscribe<items::ContinuousOperationFinishedEventArgs>(
      [this](const auto& eventArgs) { HandleFinished(eventArgs); }, this);
}

void CharacterContinuousOperationSystem::OnDestroy() {
  // The pointer is still null if the system is destroyed before its injection.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

// Gives no id when there is no session. A returned id therefore proves that the session exists,
// and the handlers rely on this when they dereference it without another check.
std::optional<int32_t> CharacterContinuousOperationSystem::FindPlayerId(const core::ConnectionIdPtr& connection) const {
  const BattleSession* session = BattleSessionAccessPoint::Find(GetWorld());
  return session ? session->FindPlayerIdByConnectionId(connection) : std::nullopt;
}

uint32_t CharacterContinuousOperationSystem::CurrentTick() const {
  return net::GlobalGameTimeProvider(GetWorld()).GetGameTime().Tick;
}

void CharacterContinuousOperationSystem::HandleStarted(const items::ContinuousOperationStartedEventArgs& eventArgs) {
  // An event without a connection belongs to this side's own player. It has to be dropped before
  // the lookup, which could otherwise log an error for it.
  if (_isShelterMode && !eventArgs.ConnectionId) return;
  const std::optional<int32_t> playerId = FindPlayerId(eventArgs.ConnectionId);
  if (!playerId) {
    return kLog.Error("Can't start continuous operation (operationId={OperationId})", eventArgs.OperationId);
  }
  const Entity character = BattleSessionAccessPoint::Find(GetWorld())->GetPlayerEntity(*playerId);
  const auto* aiming = GetWorld().Get<AimingState>(character);
  // The state needs the view yaw at the start, so an entity without AimingState gets no operation.
  if (!aiming) return;

  const InteractionData& data = _interactions->GetDataOrDefault(eventArgs.InteractionId);
  UniqueId visual;
  // The visual stays empty unless the interaction shows one. A fixed template of the interaction
  // takes precedence over that of the item being operated on.
  if (data.ShowVisualDuringInteraction)
    visual =
        data.UseFixedItemTemplate ? data.FixedItemTemplateId : FindTemplateOfOwnItem(character, eventArgs.MainItemId);
  // Fields not named here, such as IsFinished and LastInteractionError, start from their defaults,
  // so the new state carries nothing over from an earlier operation. LockedYaw keeps the direction
  // in which the character looked at the start.
  GetWorld().Add(character, ContinuousOperationState{.OperationId = eventArgs.OperationId,
                                                     .CanBeStopped = eventArgs.CanBeStopped,
                                                     .StartTick = CurrentTick(),
                                                     .OverallDuration = eventArgs.OperationDuration,
                                                     .InteractionId = eventArgs.InteractionId,
                                                     .InteractionAnimation = data.AnimationType,
                                                     .InteractionAnimationParam1 = eventArgs.InteractionAnimationParam1,
                                                     .InteractionVisualItemTemplateId = visual,
                                                     .MainItemId = eventArgs.MainItemId,
                                                     .BlockedAbilities = data.BlockedAbilities,
                                                     .AllowRotation = data.AllowRotation,
                                                     .LockedYaw = aiming->ViewYaw,
                                                     .IsActive = true});
}

// Goes from the item to the equipment that holds it, on to the owning player and to that player's
// entity. The result is empty if a step fails or the item is in another player's equipment. The
// session must exist, which HandleStarted has established by then.
UniqueId CharacterContinuousOperationSystem::FindTemplateOfOwnItem(Entity character, const UniqueId& itemId) const {
  const BattleSession& session = *BattleSessionAccessPoint::Find(GetWorld());
  const items::Equipment* equipment = session.FindEquipmentContainingItem(itemId);
  const std::optional<int32_t> owner = equipment ? session.FindPlayerIdByEquipment(*equipment) : std::nullopt;
  // An owner is found only through an equipment, so past this line the equipment isn't null.
  if (!owner || session.GetPlayerEntity(*owner) != character) return {};
  const items::Item* item = equipment->FindItem(itemId);
  return item ? item->TemplateId() : UniqueId::Empty;
}

void CharacterContinuousOperationSystem::HandleChanged(const items::ContinuousOperationChangedEventArgs& eventArgs) {
  const std::optional<int32_t> playerId = FindPlayerId(eventArgs.ConnectionId);
  if (!playerId) {
    return kLog.Error("Can't update continuous operation (operationId={OperationId};connectionId={ConnectionId})",
                      eventArgs.OperationId, net::RpcConnectionId::EntityOf(eventArgs.ConnectionId).index);
  }
  auto* operation = FindOperation(GetWorld(), BattleSessionAccessPoint::Find(GetWorld())->GetPlayerEntity(*playerId),
                                  eventArgs.OperationId);
  if (!operation) return;
  // Just these three values follow the event. StartTick, LockedYaw and the blocked abilities stay
  // as they were at the start, and the visual isn't looked up again even if MainItemId changes.
  operation->OverallDuration = eventArgs.OverallDuration;
  operation->InteractionAnimationParam1 = eventArgs.InteractionAnimationParam1;
  operation->MainItemId = eventArgs.MainItemId;
}

void CharacterContinuousOperationSystem::HandleFinished(const items::ContinuousOperationFinishedEventArgs& eventArgs) {
  const std::optional<int32_t> playerId = FindPlayerId(eventArgs.ConnectionId);
  if (!playerId) {
    // A warning and not an error as in the other handlers, since a player may well have left
    // before the operation ends.
    return kLog.Warn(
        "Can't finish continuous operation due lost connection with player (operationId={OperationId};connectionId="
        "{ConnectionId})",
        eventArgs.OperationId, net::RpcConnectionId::EntityOf(eventArgs.ConnectionId).index);
  }
  auto* operation = FindOperation(GetWorld(), BattleSessionAccessPoint::Find(GetWorld())->GetPlayerEntity(*playerId),
                                  eventArgs.OperationId);
  if (!operation) return;
  operation->IsFinished = true;
  // A success doesn't clear the field, so an error that is already stored there stays.
  if (eventArgs.ErrorCode != items::ErrorCodes::None) operation->LastInteractionError = eventArgs.ErrorCode;
}

// Does nothing unless the character has both an operation and a CharacterState.
void ContinuousOperationUtils::AbortContinuousOperation(engine::World& world, Entity character) {
  auto* operation = world.Get<ContinuousOperationState>(character);
  auto* state = world.Get<CharacterState>(character);
  if (!operation || !state) return;
  // Just the phases before and during the operation are cut short. A character already in
  // AfterContinuousOperation, or doing something else, keeps its action and isn't started on that
  // phase again.
  if (state->Action == Action::BeforeContinuousOperation || state->Action == Action::PerformingContinuousOperation) {
    state->SetAction(Action::AfterContinuousOperation, net::GlobalGameTimeProvider(world).GetGameTime().Tick, 0);
    kUtilsLog.Warn("Continuous operation was aborted!");
  }
  // Stands outside the condition, so the operation also ends for a character that hadn't begun to
  // show it.
  operation->IsFinished = true;
}

}  // namespace battle
