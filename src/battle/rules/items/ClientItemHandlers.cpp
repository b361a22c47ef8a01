/*
 * Applies the server's item messages to the client's battle session and publishes events about the
 * changes. Updates of items, containers and equipment run in an Apply overload inside
 * BattleSession::ApplyState; a spawn message creates its item directly and publishes a delayed
 * event. Each event follows the change it tells of, so listeners that look up the id find the new
 * state. The equipment created here belongs to this object, while the session works with plain
 * pointers to it, which ties the destructor to both.
 */
#include "battle/rules/items/ClientItemHandlers.h"

#include "battle/rules/session/BattleSession.h"
#include "core/events/EventBus.h"
#include "core/wire/OperationProcessor.h"
#include "engine/log/Log.h"
#include "items/components/DescriptiveComponents.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/events/ItemEvents.h"

namespace battle {

using core::UniqueId;

namespace {

const engine::Logger kItemLog = engine::Logger::Get("ItemUpdatedMessageHandler");
const engine::Logger kRefreshLog = engine::Logger::Get("RefreshItemsContainerResponseHandler");
const engine::Logger kEquipmentLog = engine::Logger::Get("EquipmentUpdatedMessageHandler");
const engine::Logger kSpawnLog = engine::Logger::Get("RequestSpawnItemMessageHandler");

}  // namespace

ClientItemHandlers::ClientItemHandlers(BattleSession& battleSession,
                                       const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                                       core::IEventPublisher& eventPublisher,
                                       core::OperationProcessor& operationProcessor)
    : _battleSession(battleSession),
      _equipmentSettingsRepository(equipmentSettingsRepository),
      _eventPublisher(eventPublisher),
      _operationProcessor(operationProcessor) {
  // Each registration here has its counterpart in the destructor; a new message type needs both.
  _operationProcessor.RegisterOperationHandler<ItemUpdatedMessage>(*this);
  _operationProcessor.RegisterOperationHandler<RefreshItemsContainerResponse>(*this);
  _operationProcessor.RegisterOperationHandler<EquipmentUpdatedMessage>(*this);
  _operationProcessor.RegisterOperationHandler<RequestSpawnItemMessage>(*this);
}

ClientItemHandlers::~ClientItemHandlers() {
  _operationProcessor.UnregisterOperationHandler<ItemUpdatedMessage>(*this);
  _operationProcessor.UnregisterOperationHandler<RefreshItemsContainerResponse>(*this);
  _operationProcessor.UnregisterOperationHandler<EquipmentUpdatedMessage>(*this);
  _operationProcessor.UnregisterOperationHandler<RequestSpawnItemMessage>(*this);
  // The session still points to equipment that _equipments owns. It has to let go here, before the
  // map is destroyed after this body.
  for (const auto& [playerId, equipment] : _equipments) _battleSession.RemovePlayerEquipment(playerId);
}

void ClientItemHandlers::HandleOperation(const ItemUpdatedMessage& message, const core::ConnectionIdPtr&) {
  _battleSession.ApplyState([&] { Apply(message); });
}

// Creates or updates the item, then its content, and publishes from the outside in: containers
// first, then the item, then its looks if it has a visual state.
void ClientItemHandlers::Apply(const ItemUpdatedMessage& message) {
  items::IItemsManager& itemsManager = _battleSession.ItemsManager();
  // Looks the item up anew at each call, because it may not exist before the update. An unknown
  // item and one without a parent both give the empty id.
  const auto findParent = [&] {
    const items::Item* item = itemsManager.Find(message.Item.Id);
    return item && item->HasParent() ? item->Parent()->Id() : UniqueId::Empty;
  };
  // Has to be read before CreateOrUpdate, which can put the item into another parent.
  const UniqueId parentBefore = findParent();
  const items::ItemPtr item = itemsManager.CreateOrUpdate(message.Item);
  if (!item) return kItemLog.Error("Can't create item from {TemplateId} or apply dto", message.Item.TemplateId);
  // An empty owner id means that the message brings no container content, so the existing content
  // is left alone.
  if (item->IsContainer() && !message.ContainerDto.OwnerItemId.IsEmpty()) {
    items::ItemsContainerFactory::ApplyChanges(itemsManager, *item->Container(), message.ContainerDto);
    _eventPublisher.Publish(items::ContainerChangedEventArgs(item->Id()));
  }
  const UniqueId parent = findParent();
  // Tells of the container that the item has come into. An item that is new in container B goes
  // from the empty id to B and publishes B; one that stays in B publishes nothing here.
  if (parent != parentBefore && !parent.IsEmpty()) _eventPublisher.Publish(items::ContainerChangedEventArgs(parent));
  items::ItemChangedEventArgs changed;
  changed.ItemId = item->Id();
  _eventPublisher.Publish(changed);
  if (item->HasComponent<items::VisualStateComponent>())
    _eventPublisher.Publish(items::ItemVisualChangedEventArgs(item->Id()));
  kItemLog.Debug("Updated item with id: {ItemId}", item->Id());
}

void ClientItemHandlers::HandleOperation(const RefreshItemsContainerResponse& response, const core::ConnectionIdPtr&) {
  _battleSession.ApplyState([&] { Apply(response); });
}

// Both parts of the response are optional and independent: unknown equipment is logged, and the
// containers are still handled.
void ClientItemHandlers::Apply(const RefreshItemsContainerResponse& response) {
  items::IItemsManager& itemsManager = _battleSession.ItemsManager();
  if (response.EquipmentData) {
    const UniqueId equipmentId = response.EquipmentData->Id;
    if (items::Equipment* equipment = _battleSession.FindEquipment(equipmentId)) {
      kRefreshLog.Debug("Applying changes to equipment while handle refresh items container(equipmentId={equipmentId})",
                        equipmentId);
      items::EquipmentFactory::ApplyChanges(itemsManager, *equipment, *response.EquipmentData);
      _eventPublisher.Publish(items::ContainerChangedEventArgs(equipmentId));
    } else {
      kRefreshLog.Error("Can't find equipment with id {EquipmentId} ", equipmentId);
    }
  }
  if (!response.ItemsContainerData) return;
  for (const items::ItemsContainerDto& container : *response.ItemsContainerData) {
    // An owner that is unknown or isn't a container costs only its own entry; the loop goes on
    // with the next.
    const items::Item* owner = itemsManager.Find(container.OwnerItemId);
    if (owner && owner->IsContainer()) {
      items::ItemsContainerFactory::ApplyChanges(itemsManager, *owner->Container(), container);
      _eventPublisher.Publish(items::ContainerChangedEventArgs(owner->Id()));
    } else {
      kRefreshLog.Error("Can't find items container owner with id {ItemId}", container.OwnerItemId);
    }
  }
}

void ClientItemHandlers::HandleOperation(const EquipmentUpdatedMessage& message, const core::ConnectionIdPtr&) {
  // This client changes the player's own equipment itself, as the player acts.
  if (message.OwnerId != _battleSession.GetLocalPlayerId()) _battleSession.ApplyState([&] { Apply(message); });
}

// Updates the equipment of a known player or creates it for a new one. For a dead owner it then
// links the character's item with that equipment, so the body's container can be set up from it.
void ClientItemHandlers::Apply(const EquipmentUpdatedMessage& message) {
  if (items::Equipment* equipment = _battleSession.GetPlayerEquipment(message.OwnerId)) {
    kEquipmentLog.Info("Received equipment changes for player (PlayerId={PlayerId})", message.OwnerId);
    ApplyEquipmentChanges(*equipment, message.EquipmentDto);
  } else {
    kEquipmentLog.Info("Received new equipment for player (PlayerId={PlayerId})", message.OwnerId);
    AddEquipment(message.OwnerId, message.EquipmentDto);
  }

  items::Item* character = _battleSession.ItemsManager().Find(message.OwnerItemId);
  // The rest needs the character's item as well as the death flag. If the item isn't known yet,
  // the equipment is still updated, but the player isn't marked as dead here.
  if (!message.OwnerIsDead || !character) return;
  _battleSession.EnsurePlayerExist(message.OwnerId).CharacterItemId = message.OwnerItemId;
  _battleSession.SetPlayerIsDead(message.OwnerId, true);
  // The dereference relies on the branch above: the equipment was either found or has just been
  // given to the session.
  items::EquipmentUtils::InitializeEquipmentItemsContainer(*character,
                                                           *_battleSession.GetPlayerEquipment(message.OwnerId));
}

void ClientItemHandlers::ApplyEquipmentChanges(items::Equipment& equipment, const items::EquipmentDto& changes) {
  items::EquipmentFactory::ApplyChanges(_battleSession.ItemsManager(), equipment, changes);
  // The changes aren't compared with the old state, so every equipped container is announced, even
  // one that stayed the same.
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems())
    if (item.IsContainer()) _eventPublisher.Publish(items::ContainerChangedEventArgs(item.Id()));
}

// Hands the session a plain pointer and keeps the ownership in _equipments. Moving the unique_ptr
// into the map doesn't move the equipment itself, so the pointer stays valid. The session gets the
// new pointer before the map entry is replaced, as that would destroy an older equipment of the
// same player.
void ClientItemHandlers::AddEquipment(int32_t playerId, const items::EquipmentDto& dto) {
  auto equipment =
      items::EquipmentFactory::CreateEquipment(_battleSession.ItemsManager(), _equipmentSettingsRepository, dto);
  auto statuses = std::make_unique<items::SessionItemStatusForAccount>(false);
  statuses->InitializeFrom(*equipment);
  _battleSession.SetPlayerItemProvider(playerId, std::move(statuses), equipment.get());
  _equipments[playerId] = std::move(equipment);
}

// The item is created at once, but the spawn event waits for the message's delay. The event
// carries only the item's id, so without an item nothing is published.
void ClientItemHandlers::HandleOperation(const RequestSpawnItemMessage& message, const core::ConnectionIdPtr&) {
  if (!_battleSession.ItemsManager().CreateOrUpdate(message.Item))
    return kSpawnLog.Error("Can't create or update incoming item (ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
                           message.Item.Id, message.Item.TemplateId);
  items::SpawnItemEventArgs spawn;
  spawn.ItemId = message.Item.Id;
  spawn.SpawnSourceId = message.SpawnSourceId;
  // Adds the flag to the options from the server and keeps those that are already set.
  spawn.SpawnOptions = message.SpawnOptions | items::ItemSpawnOptions::SkipItemUpdateRequestClient;
  spawn.PersonalForPlayerId = message.PersonalForPlayerId;
  spawn.IsDynamic = message.IsDynamicBody;
  spawn.Mass = message.Mass;
  _eventPublisher.PublishWithDelay(spawn, message.Delay);
}

}  // namespace battle
