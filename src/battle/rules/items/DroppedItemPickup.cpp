/*
 * Carries out what characters do with dropped items, on both sides. The server executes pickups
 * with authority and destroys the entity once item events show that the item is no longer loose.
 * The client hides the item at once: for an ordinary pickup it merely checks that the operation
 * could be executed, while swaps and items with IsPickedUpByClient it executes itself. If the
 * entity is still there after the time for confirmation, the client shows it again.
 */
#include "battle/rules/items/DroppedItemPickup.h"

#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/StackableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/operations/moving/MoveStackableItemOperation.h"
#include "items/operations/moving/PickUpItemOperation.h"
#include "items/operations/moving/PickupPredictedItemOperation.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

// A picked up stack first fills up the player's own stacks.
static items::ItemOperationPtr CreatePickUpOperation(const engine::World& world, Entity entity,
                                                     const items::Equipment& equipment, bool isAuthoritative) {
  const core::UniqueId& itemId = world.Get<DroppedItem>(entity)->Id;
  const items::ItemPtr& item = world.Get<ItemLink>(entity)->Item;
  // An entity whose item isn't known has a null link, and then the plain operation is made from
  // the id alone.
  if (item && item->HasComponent<items::StackableComponent>())
    return std::make_shared<items::MoveStackableItemOperation>(itemId, equipment, isAuthoritative);
  return std::make_shared<items::PickUpItemOperation>(itemId, equipment.Id());
}

// Also used when a pickup fails, so the character doesn't remain in the action. A character that
// is gone is passed over.
static void EndAction(engine::World& world, const Interaction& interaction) {
  if (auto* character = world.Get<CharacterState>(interaction.CharacterEntity))
    character->SetAction(CharacterBase::Action::None, interaction.Tick, 0);
}

// Reach and sight change together, so nobody can interact with a hidden item. Without a companion
// only the flag is set.
static void SetShown(engine::World& world, Entity entity, bool isShown) {
  world.Get<InteractiveObject>(entity)->InteractableOnClient = isShown;
  if (engine::SceneObject* visual = FindCompanion(world, entity)) visual->SetActive(isShown);
}

// --- The server

void DroppedItemPickupServerSystem::Describe(engine::TypeBuilder<DroppedItemPickupServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DroppedItemPickupServerSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}

void DroppedItemPickupServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
  // Drops the subscriptions of an earlier injection. It must come before the pointer is
  // overwritten, or the old manager would keep handlers with this as their key.
  OnDestroy();
  scope.Get(_eventManager);
  // An item is taken into a loadout or into any other container.
  _eventManager->Subscribe<items::ItemTakenServerOnlyEventArgs>(
      [this](const auto& eventArgs) { ClearAway(eventArgs.ItemId); }, this);
  _eventManager->Subscribe<items::ItemAddedEventArgs>([this](const auto& eventArgs) { ClearAway(eventArgs.ItemId); },
                                                      this);
  // The last units of a stack are put onto another, or loaded.
  _eventManager->Subscribe<items::ItemChangedEventArgs>(
      [this](const auto& eventArgs) {
        // Items change for many reasons; here it matters only that the item no longer exists. A
        // stack that went from 30 to 10 keeps its entity.
        if (!_battleSession->ItemsManager().Has(eventArgs.ItemId)) ClearAway(eventArgs.ItemId);
      },
      this);
}

void DroppedItemPickupServerSystem::ClearAway(const core::UniqueId& itemId) {
  // An item that can't be found counts as gone, just like one that now lies in a container.
  const items::Item* item = _battleSession->ItemsManager().Find(itemId);
  if (item && DroppedItemUtils::IsLoose(*_battleSession, *item)) return;  // a part of a stack was taken
  Each(_items, [&](Entity entity) {
    if (GetWorld().Get<DroppedItem>(entity)->Id == itemId) GetWorld().Destroy(entity);
  });
}

void DroppedItemPickupServerSystem::OnCreate() {
  _interactions = NewQuery().All<DroppedItem, Interaction, Pickable, ItemLink>();
  _items = NewQuery().All<DroppedItem>();  // also those that have just been dropped, and can't be picked up yet
}

void DroppedItemPickupServerSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void DroppedItemPickupServerSystem::OnUpdate() {
  Each(_interactions, [this](Entity entity) { PickUp(entity); });
}

void DroppedItemPickupServerSystem::PickUp(Entity entity) {
  // Both are copies because executing the operation can raise the events that lead to ClearAway,
  // which destroys the entity with its components. EndAction still needs the interaction after
  // that.
  const DroppedItem dropped = *GetWorld().Get<DroppedItem>(entity);
  const Interaction interaction = *GetWorld().Get<Interaction>(entity);
  if (interaction.Action != InteractionAction::kPickUp) return;
  // The client executes the operation for these itself, so the server leaves the interaction
  // alone.
  if (dropped.IsPickedUpByClient()) return;
  // Somebody else may have taken the item since the interaction began. The action ends without a
  // pickup, and an entity left behind is removed.
  if (!DroppedItemUtils::IsLoose(*_battleSession, *GetWorld().Get<ItemLink>(entity)->Item)) {
    EndAction(GetWorld(), interaction);
    return ClearAway(dropped.Id);
  }
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(interaction.PlayerId);
  if (!equipment) return;
  const items::ItemOperationPtr operation = CreatePickUpOperation(GetWorld(), entity, *equipment, true);
  _battleSession->ItemsOperationProcessor().Execute(operation, {},
                                                    _battleSession->GetPlayerConnectionId(interaction.PlayerId));
  EndAction(GetWorld(), interaction);
}

// --- The client

void DroppedItemPickupClientSystem::Describe(engine::TypeBuilder<DroppedItemPickupClientSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void DroppedItemPickupClientSystem::Place(engine::SystemPlace& p) {
  // OnUpdate reads the interpolation tick from GlobalGameTime, so the system requires it.
  p.In("InteractionSystemGroup").On(engine::WorldKind::Client).Requires<net::GlobalGameTime>().NeedsServices();
}
void DroppedItemPickupClientSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}
void DroppedItemPickupClientSystem::OnCreate() {
  _interactions = NewQuery().All<DroppedItem, Interaction, Pickable, ItemLink, InteractiveObject>();
  _predictions = NewQuery().All<PickupPredictionState, InteractiveObject>();
}

void DroppedItemPickupClientSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_interactions, [&](Entity entity) {
    const Interaction interaction = *world.Get<Interaction>(entity);
    const bool isPickUp = interaction.Action == InteractionAction::kPickUp;
    const bool isSecond = interaction.Action == InteractionAction::kSwapSecond;
    if (!isPickUp && !isSecond && interaction.Action != InteractionAction::kSwapFirst) return;
    const items::Equipment* equipment = _battleSession->GetPlayerEquipment(interaction.PlayerId);
    if (!equipment) return;
    // Both calls tell whether the item should vanish now. For a swap, isSecond chooses which of
    // two worn items is given in exchange.
    if (isPickUp ? TryPickUp(entity, *equipment) : TrySwap(world.Get<DroppedItem>(entity)->Id, *equipment, isSecond)) {
      SetShown(world, entity, false);
      // Remembers when the item was hidden; the second loop counts from this tick.
      world.Add(entity, PickupPredictionState{interaction.Tick});
    }
    // Reached whether or not the item could be taken, so a refused pickup ends the action too.
    EndAction(world, interaction);
  });
  Each(_predictions, [&](Entity entity) {
    // When the server agrees, the entity disappears and this query no longer finds it. Otherwise,
    // with a tick of 100 and a tolerance of, say, 20, the item stays hidden up to tick 120 and
    // returns at 121.
    const uint32_t lastTick = world.Get<PickupPredictionState>(entity)->Tick + kConfirmationTickTolerance;
    if (world.Single<net::GlobalGameTime>()->Time.InterpolationTick <= lastTick) return;
    SetShown(world, entity, true);
    world.Remove<PickupPredictionState>(entity);
  });
}

bool DroppedItemPickupClientSystem::TryPickUp(Entity entity, const items::Equipment& equipment) {
  items::IItemsOperationProcessor& processor = _battleSession->ItemsOperationProcessor();
  const DroppedItem& dropped = *GetWorld().Get<DroppedItem>(entity);
  // An ordinary pickup is only tested here, without authority; nothing moves in the client's own
  // inventory, since the server executes the operation.
  if (!dropped.IsPickedUpByClient())
    return processor.CanExecute(*CreatePickUpOperation(GetWorld(), entity, equipment, false), nullptr);
  const auto operation = std::make_shared<items::PickupPredictedItemOperation>(dropped.Id, equipment.Id());
  if (!processor.CanExecute(*operation, nullptr)) return false;
  processor.Execute(operation, {}, nullptr);
  return true;
}

// Collects the worn items that may be exchanged for this one, in the order of their slots, and
// swaps with the first or second that KeepSwapChoices leaves.
bool DroppedItemPickupClientSystem::TrySwap(const core::UniqueId& itemId, const items::Equipment& equipment,
                                            bool second) {
  std::vector<const items::Item*> worn;
  for (int32_t i = 0; i < equipment.SlotsCount(); ++i) {
    const items::Item* item = equipment.GetItemFromSlot(i);
    if (item && items::SwapItemsOperation::CanExecute(itemId, item->Id(), _battleSession->ItemsOperationContext()))
      worn.push_back(item);
  }
  DroppedItemUtils::KeepSwapChoices(worn);
  // The flag serves as an index: false needs at least one choice, true at least two. An empty list
  // fails in both cases.
  if (worn.size() <= static_cast<size_t>(second)) return false;
  _battleSession->ItemsOperationProcessor().Execute(
      std::make_shared<items::SwapItemsOperation>(itemId, worn[second ? 1 : 0]->Id(), true), {}, nullptr);
  // True means that the swap was asked for. If it comes to nothing, the item is shown again once
  // the tolerance has passed.
  return true;
}

}  // namespace battle
