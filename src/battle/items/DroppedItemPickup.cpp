/*
 * Carries out pick-ups on the server and removes the entities of items that are gone from the
 * ground. The update turns each pick-up interaction into an item operation and hands it to the
 * session's processor. The entity isn't destroyed there: that is left to the handler of the
 * item-taken event, which therefore also covers items taken by other routes. InjectFrom has to run
 * before the first update, as it supplies the session.
 */
#include "battle/items/DroppedItemPickup.h"

#include "battle/character/CharacterState.h"
#include "battle/items/DroppedItem.h"
#include "battle/items/ItemEntityComponents.h"
#include "battle/session/BattleSession.h"
#include "battle/world/Interactions.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/StackableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/operations/MoveStackableItemOperation.h"
#include "items/operations/PickUpItemOperation.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

using engine::Entity;
using items::ItemSpawnOptions;

void DroppedItemPickupServerSystem::Describe(engine::TypeBuilder<DroppedItemPickupServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DroppedItemPickupServerSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}

void DroppedItemPickupServerSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<BattleSession>();
  // Drops the subscription to an earlier event manager, so that injecting twice doesn't handle
  // each event twice; the first time there is none and this does nothing.
  OnDestroy();
  _eventManager = &scope.Get<core::EventManager>();
  _eventManager->Subscribe<items::ItemTakenServerOnlyEventArgs>(
      [this](const items::ItemTakenServerOnlyEventArgs& eventArgs) {
        const items::Item* item = _battleSession->ItemsManager().Find(eventArgs.ItemId);
        // A stack may have been taken in part.
        const bool isLeft = item && !item->HasParent() && !_battleSession->FindEquipmentContainingItem(item->Id());
        // Taking 10 of a stack of 30 leaves an item without parent or equipment, so its entity
        // stays. An item that came out of a container didn't lie around by itself, so it is passed
        // over, too.
        if (isLeft || !eventArgs.FromParentId.IsEmpty()) return;
        Each(_pickableItems, [&](Entity entity) {
          if (GetWorld().Get<DroppedItem>(entity)->Id == eventArgs.ItemId) GetWorld().Destroy(entity);
        });
      },
      this);
}

void DroppedItemPickupServerSystem::OnCreate() {
  _interactions = NewQuery().All<DroppedItem, Interaction, Pickable, ItemLink>();
  _pickableItems = NewQuery().All<DroppedItem, Pickable>();
}

void DroppedItemPickupServerSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void DroppedItemPickupServerSystem::OnUpdate() {
  Each(_interactions, [this](Entity entity) { PickUp(entity); });
}

void DroppedItemPickupServerSystem::PickUp(Entity entity) {
  // Copies, because the operation below may lead to the handler that destroys this entity, and
  // both are still needed after it.
  const DroppedItem dropped = *GetWorld().Get<DroppedItem>(entity);
  const Interaction interaction = *GetWorld().Get<Interaction>(entity);
  if (interaction.Action != InteractionAction::kPickUp) return;
  // The player's client asks for these itself.
  if (HasOption(dropped.SpawnOptions, ItemSpawnOptions::UseEquipmentVisual) ||
      HasOption(dropped.SpawnOptions, ItemSpawnOptions::PredictedPickupOnly))
    return;
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(interaction.PlayerId);
  if (!equipment) return;
  items::ItemOperationPtr operation;
  // Stackable items may merge into stacks that the player has, so they take another operation than
  // single ones.
  if (GetWorld().Get<ItemLink>(entity)->Item->HasComponent<items::StackableComponent>())
    operation = std::make_shared<items::MoveStackableItemOperation>(dropped.Id, *equipment, true);
  else
    operation = std::make_shared<items::PickUpItemOperation>(dropped.Id, equipment->Id());
  _battleSession->ItemsOperationProcessor().Execute(
      operation, {}, net::RpcConnectionId::Of(_battleSession->GetPlayerConnection(interaction.PlayerId)));
  if (auto* character = GetWorld().Get<CharacterState>(interaction.CharacterEntity))
    character->SetAction(CharacterBase::Action::None, interaction.Tick, 0);
}

}  // namespace battle
