/*
 * Splits a stack in two steps, a request and a response. On the client the request only tries
 * whether the part would fit; the server creates the part, puts it into the source's parent,
 * lowers the source and returns a response with the new item and the remaining quantity. The
 * client then executes the response, which is where its own items change. The server repeats the
 * client's checks, so a request that has become invalid fails without changing the source.
 */
#include "items/operations/moving/SplitItemOperation.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

namespace {

const engine::Logger kRequestLog = engine::Logger::Get("SplitItemOperationRequest");
const engine::Logger kResponseLog = engine::Logger::Get("SplitItemOperationResponse");

}  // namespace

void SplitItemOperationRequest::Describe(engine::TypeBuilder<SplitItemOperationRequest>& t) {
  t.TypeId("SplitItemOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &SplitItemOperationRequest::ItemId).Key(2);
  t.Field("Count", &SplitItemOperationRequest::Count).Key(3);
}

void SplitItemOperationResponse::Describe(engine::TypeBuilder<SplitItemOperationResponse>& t) {
  t.TypeId("SplitItemOperationResponse").Base<AbstractItemOperation>();
  t.Field("NewItem", &SplitItemOperationResponse::NewItem).Key(2);
  t.Field("SourceItemId", &SplitItemOperationResponse::SourceItemId).Key(3);
  t.Field("SourceItemQuantity", &SplitItemOperationResponse::SourceItemQuantity).Key(4);
}

// --- The request

SplitItemOperationRequest::SplitItemOperationRequest(const Item& item, int32_t count)
    : ItemId(item.Id()), Count(std::max(count, 1)) {}

std::string SplitItemOperationRequest::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() + " Count: " + std::to_string(Count);
}

// The part must leave at least one unit behind: a stack of 10 allows counts from 1 to 9. The lower
// bound is tested although the constructor raises Count to 1, because Count is also a described
// field that clients send. HasParent is required here since both execute methods use the parent
// without another check.
bool SplitItemOperationRequest::CanBeSplitted(Item& item, int32_t count) {
  if (Utils::IsInteractingWithShop(item, nullptr, nullptr) || !item.HasParent() || item.IsLocked()) return false;
  const auto* stack = item.GetComponent<StackableComponent>();
  return stack && stack->CanBeSplitted() && count >= 1 && count < stack->Quantity;
}

bool SplitItemOperationRequest::IsInRange(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                          const Item& item) const {
  return Utils::IsPlayerInRangeOfItem(context, context.FindPlayerIdByConnectionId(player), &item, 0);
}

// A dry run: true means that the part would fit, not that anything was split.
bool SplitItemOperationRequest::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  Item* item = context.FindItem(ItemId);
  if (!item || !CanBeSplitted(*item, Count) || !IsInRange(context, owner, *item)) return false;
  // Not registered, so the trial item leaves no entry in the manager that would have to be erased.
  const ItemPtr part = context.ItemsManager().CreateWithoutRegistration(item->TemplateId());
  if (!part) return false;
  part->GetComponent<StackableComponent>()->SetQuantity(Count);
  if (item->Parent()->Container()->AddItemCheck(*part)) return true;
  ErrorCode = ErrorCodes::NotEnoughSpace;
  return false;
}

ItemOperationPtr SplitItemOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                 const core::ConnectionIdPtr& sender) {
  Item* item = context.FindItem(ItemId);
  if (!item) {
    kRequestLog.Error("Item with id {ItemId} doesn't exist", ItemId);
    return Failed();
  }
  if (!CanBeSplitted(*item, Count)) {
    kRequestLog.Error("Invalid item to split {Item}", *item);
    return Failed();
  }
  if (!IsInRange(context, sender, *item)) {
    kRequestLog.Error("{ItemId} is out of looting range", ItemId);
    return Failed();
  }
  // Registered at once, unlike the trial item, so a failed AddItem has to erase it again.
  const ItemPtr part = context.ItemsManager().Create(item->TemplateId());
  if (!part) {
    kRequestLog.Error("Failed to create new item from {TemplateId}", item->TemplateId());
    return Failed();
  }
  part->GetComponent<StackableComponent>()->SetQuantity(Count);
  Item& parent = *item->Parent();
  // Done before the source is lowered: if there is no space, the source keeps all its units.
  if (!parent.Container()->AddItem(*part)) {
    context.ItemsManager().Erase(part->Id());
    kRequestLog.Error("Can't add item {ItemId} to parent {ParentId}", ItemId, parent.Id());
    ErrorCode = ErrorCodes::NotEnoughSpace;
    return Failed();
  }
  // The part takes over the source's own statuses in place of those it was created with; the
  // parent's composite statuses are updated afterwards, when its new content has them.
  ItemUtils::SetStatusRecursively(*part, ItemUtils::GetSelfStatuses(*item), StatusMode::Replace);
  ItemUtils::UpdateCompositeStatuses(&parent);
  auto& source = *item->GetComponent<StackableComponent>();
  // Splitting 3 off 10 leaves 7 here, and 7 is what the response carries.
  source.SetQuantity(source.Quantity - Count);
  Utils::PublishItemChanged(context, ItemId);
  Utils::PublishItemSplitOff(context, parent.Id(), part->Id(), ItemId);

  auto response = std::make_shared<SplitItemOperationResponse>();
  response->OperationId = OperationId;
  // Made only now, when the part has its place, quantity and statuses.
  response->NewItem = ItemFactory::CreateDtoFrom(*part);
  response->SourceItemId = ItemId;
  response->SourceItemQuantity = source.Quantity;
  return response;
}

// --- The response

std::string SplitItemOperationResponse::ToString() const {
  return AbstractItemOperation::ToString() + " NewItemId: " + NewItem.Id.ToString();
}

bool SplitItemOperationResponse::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  // The source is looked up first, so that no new item is created when it or its stack is missing.
  Item* source = context.FindItem(SourceItemId);
  auto* stack = source ? source->GetComponent<StackableComponent>() : nullptr;
  if (!stack) {
    kResponseLog.Error("Can't find source item with id {ItemId}", SourceItemId);
    return false;
  }
  const ItemPtr item = context.ItemsManager().Create(NewItem);
  if (!item) {
    kResponseLog.Error("Can't create new item from {TemplateId}", NewItem.TemplateId);
    return false;
  }
  // Sets the server's total instead of subtracting, so the result doesn't depend on the quantity
  // the client had before.
  stack->SetQuantity(SourceItemQuantity);
  Utils::PublishItemChanged(context, SourceItemId);
  // No AddItem is called here: the part's place, if it has one, comes with its creation from
  // NewItem.
  if (item->HasParent()) Utils::PublishContainerChanged(context, item->Parent()->Id());
  return true;
}

bool SplitItemOperationResponse::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::InvalidOperation("Response shouldn't be reverted.");
}

ItemOperationPtr SplitItemOperationResponse::ExecuteAuthoritative(ItemsOperationContext&,
                                                                  const core::ConnectionIdPtr&) {
  throw engine::InvalidOperation("Response shouldn't be executed on the server.");
}

}  // namespace items
