/*
 * Sends items to the players who are allowed to know them. Requests are answered directly; all
 * else starts from item events, which Start subscribes to. The events end in SendTo, which sends
 * an item with its contents, or in SendTakenItem, which only tells that something has left a
 * container. SendLoot and TellLooters choose the receivers and pass over the player who has made
 * the change. Since a move comes as a removal and then an addition, OnItemRemoved notes the item
 * and its former owner for OnItemAdded, so the order of these events matters.
 */
#include "battle/rules/items/ItemUpdates.h"

#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemTakenOperation.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

// Machines needn't be searched: players are offered to open a machine as soon as it has made something.
static bool IsMachine(const items::Item& item) {
  return item.HasComponent<items::ProcessOwnerComponent>();
}

// What the message contains depends on `statuses`, which belong to one player, so it must be built
// anew for each receiver.
static ItemUpdatedMessage CreateMessageWithContents(const items::Item& item,
                                                    const items::IItemStatusProvider* statuses) {
  ItemUpdatedMessage message;
  message.Item = items::ItemFactory::CreateDtoFrom(item, statuses);
  // Contents count as known when the item needs no search, when this player has searched it, or
  // when it is a machine. Otherwise, and for an equipment, ContainerDto stays without an owner.
  const bool isKnown = !item.IsInspectable() || items::ItemUtils::IsInspected(item, statuses) || IsMachine(item);
  if (item.IsContainer() && isKnown && !dynamic_cast<const items::EquipmentContainerAdapter*>(item.Container()))
    message.ContainerDto = items::ItemsContainerFactory::CreateDtoFrom(*item.Container(), statuses);
  return message;
}

void ItemUpdateRequestHandler::HandleOperation(const ItemUpdateRequest& request, const core::ConnectionIdPtr& sender) {
  const items::Item* item = _battleSession.ItemsManager().Find(request.ItemId);
  // An unknown item or a sender without an account gets no answer.
  if (item && _battleSession.GetAccount(sender))
    _operationProcessor.Send(CreateMessageWithContents(*item, _battleSession.GetItemStatusProvider(sender)), sender);
}

ItemUpdatedMessageSender::~ItemUpdatedMessageSender() {
  // The handlers capture `this`, so none may stay subscribed after the object is gone. Start
  // passes `this` as the key with each subscription, so one call removes them all.
  _eventManager.UnsubscribeByKey(this);
}

void ItemUpdatedMessageSender::Start() {
  _eventManager.Subscribe<items::SendItemUpdateMessageEventArgs>(
      [this](const auto& eventArgs) { SendUpdate(eventArgs); }, this);
  _eventManager.Subscribe<items::ItemRemovedEventArgs>([this](const auto& eventArgs) { OnItemRemoved(eventArgs); },
                                                       this);
  _eventManager.Subscribe<items::ItemAddedEventArgs>([this](const auto& eventArgs) { OnItemAdded(eventArgs); }, this);
  _eventManager.Subscribe<items::ItemTakenServerOnlyEventArgs>(
      [this](const auto& eventArgs) { OnItemTaken(eventArgs); }, this);
  // The moved item may no longer exist after stacking, so the destination stack is the one to
  // send.
  _eventManager.Subscribe<items::ItemStackedEventArgs>(
      [this](const auto& eventArgs) { SendToOwner(eventArgs.DestinationItemId); }, this);
  _eventManager.Subscribe<items::ItemMovedEventArgs>([this](const auto& eventArgs) { SendLoot(eventArgs.ItemId); },
                                                     this);
  _eventManager.Subscribe<items::ItemChangedEventArgs>(
      [this](const auto& eventArgs) { OnItemChanged(eventArgs.ItemId); }, this);
}

void ItemUpdatedMessageSender::SendUpdate(const items::SendItemUpdateMessageEventArgs& eventArgs) {
  const items::Item* item = _battleSession.ItemsManager().Find(eventArgs.ItemId);
  if (!item) return;
  // Without an OwnerId such an event sends nothing.
  if (eventArgs.SendToOwnerOnly) {
    if (eventArgs.OwnerId) SendTo(*eventArgs.OwnerId, *item);
    return;
  }
  _battleSession.TraversePlayerIds([&](int32_t playerId) {  // the owner's client has made the change itself
    if (playerId != eventArgs.OwnerId) SendTo(playerId, *item);
  });
}

void ItemUpdatedMessageSender::SendTo(int32_t playerId, const items::Item& item) const {
  const engine::Entity connection = _battleSession.GetPlayerConnection(playerId);
  // A player without a connection is skipped; nothing is kept for later.
  if (!connection) return;
  ItemUpdatedMessage message = CreateMessageWithContents(item, _battleSession.GetItemStatusProvider(playerId));
  // A client that unloads a magazine inside the item makes the new stack itself.
  if (item.IsContainer())
    for (const items::Item& inside : item.Container()->GetItems(true))
      if (IsWorkedOnBy(playerId, inside)) message.ContainerDto = {};
  _operationProcessor.Send(message, net::RpcConnectionId::Of(connection));
}

// Notes who had the item, then tells the looters of the container. When player 7 moves an item
// from his bag into a crate, 7 is noted, and OnItemAdded then leaves him out.
void ItemUpdatedMessageSender::OnItemRemoved(const items::ItemRemovedEventArgs& eventArgs) {
  const items::Item* item = _battleSession.ItemsManager().Find(eventArgs.ItemId);
  const bool isDropped = item && DroppedItemUtils::IsLoose(_battleSession, *item);  // another player may take it next
  _lastRemovedItemId = isDropped ? core::UniqueId::Empty : eventArgs.ItemId;
  _lastRemovedFrom = _battleSession.FindOwnerPlayerId(eventArgs.ContainerItemId);
  // Whoever owns the item now has taken it, and his client knows that already.
  const std::optional<int32_t> takenBy = _battleSession.FindOwnerPlayerId(eventArgs.ItemId);
  const items::Item* container = _battleSession.ItemsManager().Find(eventArgs.ContainerItemId);
  // Something with slots, such as a weapon, is sent again as a whole when it loses a part. From
  // other containers the loss of the single item is enough.
  if (container && items::GetSlots(*container))
    SendLoot(eventArgs.ContainerItemId, takenBy);
  else
    SendTakenItem(eventArgs, takenBy);
}

void ItemUpdatedMessageSender::OnItemAdded(const items::ItemAddedEventArgs& eventArgs) const {
  // Without a match there is no one to leave out: an empty optional equals no player id, so
  // everyone who knows the item is told.
  SendLoot(eventArgs.ItemId, eventArgs.ItemId == _lastRemovedItemId ? _lastRemovedFrom : std::optional<int32_t>());
}

void ItemUpdatedMessageSender::OnItemChanged(const core::UniqueId& itemId) {
  const items::Item* item = _battleSession.ItemsManager().Find(itemId);
  // An item that no longer exists counts as not in use, so its id leaves the set here too.
  const bool isInUse = item && item->IsLocked();
  if (isInUse) _itemsInUse.insert(itemId);
  // The erase succeeds once per piece of work. After the changes locked, locked, unlocked the
  // owner is told once, at the third; further changes of an unlocked item find nothing to erase.
  const bool isReleased = !isInUse && _itemsInUse.erase(itemId) > 0;
  // While one player worked on the item, another may have taken the bag around it. The worker's client may also have
  // put the result elsewhere.
  if (isReleased) SendToOwner(itemId);
  SendLoot(itemId);
}

void ItemUpdatedMessageSender::SendToOwner(const core::UniqueId& itemId) const {
  const items::Item* item = _battleSession.ItemsManager().Find(itemId);
  const std::optional<int32_t> owner = item ? _battleSession.FindOwnerPlayerId(itemId) : std::nullopt;
  const bool isInRaid = owner && _battleSession.GetPlayerEntity(*owner);  // else the client has already put all away
  if (isInRaid && !_battleSession.IsPlayerIsDead(*owner)) SendTo(*owner, *item);
}

void ItemUpdatedMessageSender::OnItemTaken(const items::ItemTakenServerOnlyEventArgs& eventArgs) const {
  const items::Item* item = _battleSession.ItemsManager().Find(eventArgs.ItemId);
  // An item that was taken together with its container is sent as part of the container.
  if (item && !(item->HasParent() && item->Parent()->Id() == eventArgs.FromParentId)) SendTo(eventArgs.PlayerId, *item);
}

void ItemUpdatedMessageSender::TellLooters(const items::Item& container, std::optional<int32_t> changedBy,
                                           engine::FunctionRef<void(int32_t playerId)> tell) const {
  // A container without an owner, such as a crate, passes this check, as does one of a dead
  // player. What a living player carries is nobody else's business.
  const std::optional<int32_t> owner = _battleSession.FindOwnerPlayerId(container.Id());
  if (owner && !_battleSession.IsPlayerIsDead(*owner)) return;
  _battleSession.TraversePlayerIds([&](int32_t playerId) {
    // Asked anew for each player, as each has searched different containers.
    const bool isKnown = IsMachine(container) ||
                         items::ItemUtils::IsInspected(container, _battleSession.GetItemStatusProvider(playerId));
    if (playerId != changedBy && isKnown) tell(playerId);
  });
}

void ItemUpdatedMessageSender::SendTakenItem(const items::ItemRemovedEventArgs& eventArgs,
                                             std::optional<int32_t> takenBy) const {
  const items::IItemsManager& itemsManager = _battleSession.ItemsManager();
  const items::Item* container = itemsManager.Find(eventArgs.ContainerItemId);
  const items::Item* item = itemsManager.Find(eventArgs.ItemId);    // null when the item was added to a stack
  // Telling the looters now would take away an item that is still there.
  if (!container || (item && item->Parent() == container)) return;  // the item may have been put back at once
  const items::ItemTakenOperation taken(eventArgs.ContainerItemId, eventArgs.ItemId);
  const auto tell = [&](int32_t playerId) {
    if (const engine::Entity connection = _battleSession.GetPlayerConnection(playerId))
      _operationProcessor.Send(taken, net::RpcConnectionId::Of(connection));
  };
  // Another player may have loaded the last cartridges of a stack after the owner had picked up the bag around it.
  const std::optional<int32_t> owner = _battleSession.FindOwnerPlayerId(container->Id());
  // A stack that is used up has no owner to look up any more, so the owner of the container is
  // told here. TellLooters wouldn't reach him while he lives.
  if (!item && owner) tell(*owner);
  TellLooters(*container, takenBy, tell);
}

// First climbs from a part to the outermost item that holds it in slots. For a sight on a rifle in
// a crate it stops at the rifle, as the crate has no slots, and the looters of the crate get the
// rifle.
void ItemUpdatedMessageSender::SendLoot(const core::UniqueId& itemId, std::optional<int32_t> changedBy) const {
  const items::Item* item = _battleSession.ItemsManager().Find(itemId);
  if (!item) return;
  while (item->HasParent() && items::GetSlots(*item->Parent())) item = item->Parent();
  const auto tell = [&](int32_t playerId) {
    // A player at work on the item is passed over, as the server's state would set his client
    // back. OnItemChanged makes up for it when the item is released and he owns it.
    if (!IsWorkedOnBy(playerId, *item)) SendTo(playerId, *item);
  };
  if (item->HasParent()) return TellLooters(*item->Parent(), changedBy, tell);
  const bool isLoose = DroppedItemUtils::IsLoose(_battleSession, *item);
  // An item without a parent is of interest only in the world or in a visible slot of a dead
  // player.
  if (!isLoose && !IsSeenOnBody(*item)) return;
  _battleSession.TraversePlayerIds([&](int32_t playerId) {
    // Loot that is meant for one player doesn't exist for the others.
    const bool isThere = !isLoose || _battleSession.CalculateDistanceToItem(playerId, item->Id()) >= 0;
    if (playerId != changedBy && isThere) tell(playerId);
  });
}

// True for items directly in a dead player's equipment, if others may see the slot. These need no
// search, so SendLoot offers them to all players.
bool ItemUpdatedMessageSender::IsSeenOnBody(const items::Item& item) const {
  const items::Equipment* equipment = _battleSession.FindEquipmentContainingItem(item.Id());
  const std::optional<int32_t> owner = _battleSession.FindOwnerPlayerId(item.Id());
  return equipment && owner && _battleSession.IsPlayerIsDead(*owner) &&
         equipment->IsSlotSendable(equipment->GetSlotIndexForItem(item.Id()), items::ItemSlotAccess::ForOthers);
}

// True while the player works on the item: the player's client does the same work, some time ahead of the server.
bool ItemUpdatedMessageSender::IsWorkedOnBy(int32_t playerId, const items::Item& item) const {
  const auto& work = item.GetComponent<items::BaseComponent>()->ParticipateInOperation();
  // Being part of an operation isn't enough: the operation must still be running, and for this
  // very player.
  return work && _battleSession.ItemsOperationProcessor().HasContinuousOperationInProgress(playerId, work->OperationId);
}

}  // namespace battle
