#include "battle/rules/items/ItemUpdates.h"

#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/ItemUtils.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

void ItemUpdateRequestHandler::HandleOperation(const ItemUpdateRequest& request, const core::ConnectionIdPtr& sender) {
  const items::Item* item = _battleSession.ItemsManager().Find(request.ItemId);
  if (!item || !_battleSession.GetAccount(sender)) return;
  const items::IItemStatusProvider* statuses = _battleSession.GetItemStatusProvider(sender);
  ItemUpdatedMessage message;
  message.Item = items::ItemFactory::CreateDtoFrom(*item, statuses);
  if (item->IsContainer() && (!item->IsInspectable() || items::ItemUtils::IsInspected(*item, statuses)) &&
      !dynamic_cast<const items::EquipmentContainerAdapter*>(item->Container()))
    message.ContainerDto = items::ItemsContainerFactory::CreateDtoFrom(*item->Container(), statuses);
  _operationProcessor.Send(message, sender);
}

ItemUpdatedMessageSender::~ItemUpdatedMessageSender() {
  _eventManager.UnsubscribeByKey(this);
}

void ItemUpdatedMessageSender::Start() {
  _eventManager.Subscribe<items::SendItemUpdateMessageEventArgs>(
      [this](const auto& eventArgs) { SendUpdate(eventArgs); }, this);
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

void ItemUpdatedMessageSender::SendTo(int32_t playerId, const items::Item& item) {
  const engine::Entity connection = _battleSession.GetPlayerConnection(playerId);
  if (!connection) return;
  ItemUpdatedMessage message;
  const items::IItemStatusProvider* statuses = _battleSession.GetItemStatusProvider(playerId);
  message.Item = items::ItemFactory::CreateDtoFrom(item, statuses);
  // What a machine has made is no secret: with something inside, players are offered to open it.
  if (item.IsContainer() && item.HasComponent<items::ProcessOwnerComponent>())
    message.ContainerDto = items::ItemsContainerFactory::CreateDtoFrom(*item.Container(), statuses);
  _operationProcessor.Send(message, net::RpcConnectionId::Of(connection));
}

}  // namespace battle
