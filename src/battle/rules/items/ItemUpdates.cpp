#include "battle/rules/items/ItemUpdates.h"

#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemTakenOperation.h"
#include "items/operations/processing/ItemUpdatedOperation.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

// What a machine has made is no secret: with something inside, players are offered to open it.
static bool IsMachine(const items::Item& item) {
  return item.HasComponent<items::ProcessOwnerComponent>();
}

static ItemUpdatedMessage CreateMessageWithContents(const items::Item& item,
                                                    const items::IItemStatusProvider* statuses) {
  ItemUpdatedMessage message;
  message.Item = items::ItemFactory::CreateDtoFrom(item, statuses);
  const bool isKnown = !item.IsInspectable() || items::ItemUtils::IsInspected(item, statuses) || IsMachine(item);
  if (item.IsContainer() && isKnown && !dynamic_cast<const items::EquipmentContainerAdapter*>(item.Container()))
    message.ContainerDto = items::ItemsContainerFactory::CreateDtoFrom(*item.Container(), statuses);
  return message;
}

void ItemUpdateRequestHandler::HandleOperation(const ItemUpdateRequest& request, const core::ConnectionIdPtr& sender) {
  const items::Item* item = _battleSession.ItemsManager().Find(request.ItemId);
  if (item && _battleSession.GetAccount(sender))
    _operationProcessor.Send(CreateMessageWithContents(*item, _battleSession.GetItemStatusProvider(sender)), sender);
}

ItemUpdatedMessageSender::~ItemUpdatedMessageSender() {
  _eventManager.UnsubscribeByKey(this);
}

void ItemUpdatedMessageSender::Start() {
  _eventManager.Subscribe<items::SendItemUpdateMessageEventArgs>(
      [this](const auto& eventArgs) { SendUpdate(eventArgs); }, this);
  _eventManager.Subscribe<items::ItemRemovedEventArgs>([this](const auto& eventArgs) { OnItemRemoved(eventArgs); },
                                                       this);
  _eventManager.Subscribe<items::ItemTakenServerOnlyEventArgs>(
      [this](const auto& eventArgs) { SendRestOfStack(eventArgs); }, this);
  _eventManager.Subscribe<items::ItemAddedEventArgs>([this](const auto& eventArgs) { OnItemAdded(eventArgs); }, this);
}

void ItemUpdatedMessageSender::SendUpdate(const items::SendItemUpdateMessageEventArgs& eventArgs) {
  const items::Item* item = _battleSession.ItemsManager().Find(eventArgs.ItemId);
  if (!item) return;
  if (eventArgs.SendToOwnerOnly) {
    if (eventArgs.OwnerId) SendTo(*eventArgs.OwnerId, *item);
    return;
  }
  _battleSession.TraversePlayerIds([&](int32_t playerId) {  // the owner's client has made the change itself
    if (playerId != eventArgs.OwnerId) SendTo(playerId, *item);
  });
}

void ItemUpdatedMessageSender::SendTo(int32_t playerId, const items::Item& item, bool withContents) {
  const engine::Entity connection = _battleSession.GetPlayerConnection(playerId);
  if (!connection) return;
  const items::IItemStatusProvider* statuses = _battleSession.GetItemStatusProvider(playerId);
  ItemUpdatedMessage message;
  if (withContents || IsMachine(item))
    message = CreateMessageWithContents(item, statuses);
  else
    message.Item = items::ItemFactory::CreateDtoFrom(item, statuses);
  _operationProcessor.Send(message, net::RpcConnectionId::Of(connection));
}

void ItemUpdatedMessageSender::OnItemRemoved(const items::ItemRemovedEventArgs& eventArgs) {
  _lastRemovedItemId = eventArgs.ItemId;
  _lastRemovedFrom = _battleSession.FindOwnerPlayerId(eventArgs.ContainerItemId);
  const std::optional<int32_t> takenBy = _battleSession.FindOwnerPlayerId(eventArgs.ItemId);
  SendLyingWeapon(eventArgs.ContainerItemId, takenBy);
  SendTakenItem(eventArgs, takenBy);
}

void ItemUpdatedMessageSender::TellLooters(
    const items::Item& container, std::optional<int32_t> takenBy,
    engine::FunctionRef<void(int32_t playerId, const core::ConnectionIdPtr& connection)> tell) const {
  const std::optional<int32_t> owner = _battleSession.FindOwnerPlayerId(container.Id());
  const bool isLoot = !owner || _battleSession.IsPlayerIsDead(*owner);
  if (!isLoot || items::GetSlots(container)) return;
  _battleSession.TraversePlayerIds([&](int32_t playerId) {
    const engine::Entity connection = _battleSession.GetPlayerConnection(playerId);
    const bool isKnown = IsMachine(container) ||
                         items::ItemUtils::IsInspected(container, _battleSession.GetItemStatusProvider(playerId));
    if (playerId != takenBy && connection && isKnown) tell(playerId, net::RpcConnectionId::Of(connection));
  });
}

void ItemUpdatedMessageSender::SendTakenItem(const items::ItemRemovedEventArgs& eventArgs,
                                             std::optional<int32_t> takenBy) const {
  const items::IItemsManager& itemsManager = _battleSession.ItemsManager();
  const items::Item* container = itemsManager.Find(eventArgs.ContainerItemId);
  const items::Item* item = itemsManager.Find(eventArgs.ItemId);    // null when it was added to a stack
  if (!container || (item && item->Parent() == container)) return;  // it may have been put back at once
  const items::ItemTakenOperation taken(eventArgs.ContainerItemId, eventArgs.ItemId);
  TellLooters(*container, takenBy,
              [&](int32_t, const auto& connection) { _operationProcessor.Send(taken, connection); });
}

void ItemUpdatedMessageSender::SendRestOfStack(const items::ItemTakenServerOnlyEventArgs& eventArgs) const {
  const items::Item* item = _battleSession.ItemsManager().Find(eventArgs.ItemId);
  if (!item || !item->HasParent()) return;
  TellLooters(*item->Parent(), eventArgs.PlayerId, [&](int32_t playerId, const auto& connection) {
    items::ItemUpdatedOperation updated(item->Id());
    updated.ItemDto = items::ItemFactory::CreateDtoFrom(*item, _battleSession.GetItemStatusProvider(playerId));
    _operationProcessor.Send(updated, connection);
  });
}

void ItemUpdatedMessageSender::OnItemAdded(const items::ItemAddedEventArgs& eventArgs) {
  SendLyingWeapon(eventArgs.ContainerItemId,
                  eventArgs.ItemId == _lastRemovedItemId ? _lastRemovedFrom : std::optional<int32_t>());
}

void ItemUpdatedMessageSender::SendLyingWeapon(const core::UniqueId& containerId, std::optional<int32_t> changedBy) {
  items::Item* part = _battleSession.ItemsManager().Find(containerId);
  if (!part || !items::GetSlots(*part)) return;
  const items::Item& weapon = items::ItemUtils::GetRoot(*part);
  if (!items::GetSlots(weapon) || !DroppedItemUtils::IsLoose(_battleSession, weapon)) return;
  _battleSession.TraversePlayerIds([&](int32_t playerId) {
    if (playerId != changedBy) SendTo(playerId, weapon, true);
  });
}

}  // namespace battle
