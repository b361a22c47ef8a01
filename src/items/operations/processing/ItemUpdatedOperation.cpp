/*
 * Carries the full state of one item from the server to a client. ExecuteAuthoritative has to run
 * first: it writes the state into the fields of this operation, and ExecuteLocally later applies
 * these fields on the client. Before that, only ItemId is set.
 */
#include "items/operations/processing/ItemUpdatedOperation.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemUpdatedOperation");

void ItemUpdatedOperation::Describe(engine::TypeBuilder<ItemUpdatedOperation>& t) {
  t.TypeId("ItemUpdatedOperation").Base<AbstractServerStartedItemOperation>();
  t.Field("ItemId", &ItemUpdatedOperation::ItemId).Key(2);
  t.Field("ItemDto", &ItemUpdatedOperation::ItemDto).Key(3);
  t.Field("ContainerDto", &ItemUpdatedOperation::ContainerDto).Key(4);
}

std::string ItemUpdatedOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString();
}

bool ItemUpdatedOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  // Has to come before the content, which is applied to the container of the item returned here.
  const ItemPtr item = context.ItemsManager().CreateOrUpdate(ItemDto);
  if (!item) {
    kLog.Error("Can't create item from {TemplateId} or apply dto", ItemDto.TemplateId);
    return false;
  }
  // An empty owner id means that no content was sent. The client's container then keeps what it
  // has, instead of being overwritten from an unset dto.
  if (item->IsContainer() && !ContainerDto.OwnerItemId.IsEmpty()) {
    ItemsContainerFactory::ApplyChanges(context.ItemsManager(), *item->Container(), ContainerDto);
    Utils::PublishContainerChanged(context, item->Id());
  }
  Utils::PublishItemChanged(context, item->Id());
  return true;
}

ItemOperationPtr ItemUpdatedOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                            const core::ConnectionIdPtr& sender) {
  const Item* item = context.FindItem(ItemId);
  if (!item) {
    kLog.Error("Can't find item with id {ItemId}", ItemId);
    return Failed();
  }
  const IAccount* account = context.GetAccount(sender);
  // The dtos are created with the item statuses of this player. Without an account there are none,
  // and null is passed on.
  const IItemStatusProvider* statuses = account ? &account->GetItemsProvider().ItemStatusProvider() : nullptr;
  ItemDto = ItemFactory::CreateDtoFrom(*item, statuses);
  // For other items the dto stays unset, which ExecuteLocally recognizes by the owner id.
  if (item->IsContainer()) ContainerDto = ItemsContainerFactory::CreateDtoFrom(*item->Container(), statuses);
  return Succeeded();
}

}  // namespace items
