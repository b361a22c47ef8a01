/*
 * Moves items into the building of a shelter module, in two steps. ExecuteAuthoritative checks the
 * request, takes the items through SendItemsToModule and answers with what was really taken.
 * ExecuteLocally of the response then repeats that on the client, storing the resources in the
 * module and taking the units from the items. Both sides publish the same kind of event through
 * PublishItemsSent.
 */
#include "meta/shelter/SendItemsToModuleBuildOperation.h"

#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/components/ShelterComponents.h"
#include "items/events/ItemEvents.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/AccountContext.h"
#include "meta/shelter/ShelterModuleBuildManagerUtils.h"

namespace meta {

using items::ShelterModuleComponent;

static const engine::Logger kRequestLog = engine::Logger::Get("SendItemsToModuleBuildRequest");
static const engine::Logger kResponseLog = engine::Logger::Get("SendItemsToModuleBuildResponse");

void SendItemsToModuleBuildRequest::Describe(engine::TypeBuilder<SendItemsToModuleBuildRequest>& t) {
  // Only the request carries the mark for types sent by clients; the response below has none.
  t.TypeId("SendItemsToModuleBuildRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ShelterModuleItemId", &SendItemsToModuleBuildRequest::ShelterModuleItemId);
  t.Field("ItemIds", &SendItemsToModuleBuildRequest::ItemIds);
}

void SendItemsToModuleBuildResponse::Describe(engine::TypeBuilder<SendItemsToModuleBuildResponse>& t) {
  t.TypeId("SendItemsToModuleBuildResponse").Base<AbstractItemOperationResponse>();
  t.Field("TakenItemIds", &SendItemsToModuleBuildResponse::TakenItemIds);
  t.Field("ModuleId", &SendItemsToModuleBuildResponse::ModuleId);
}

items::ItemOperationPtr SendItemsToModuleBuildRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                            const core::ConnectionIdPtr& sender) {
  if (!CanExecute(context, sender)) {
    kRequestLog.Error(
        "Can execute check failed (ShelterModuleItemId={ShelterModuleItemId};ItemIdsCount={ItemIdsCount})",
        ShelterModuleItemId, ItemIds.size());
    return Failed();
  }
  AccountContext* accountContext = context.GetAccountContext(sender);
  if (!accountContext) {
    kRequestLog.Error("Can't get account context");
    return Failed();
  }
  std::optional<std::vector<core::CountedUniqueId>> taken =
      ShelterModuleBuildManagerUtils::SendItemsToModule(ShelterModuleItemId, ItemIds, *accountContext, context);
  // Taking nothing counts as a failure too, so a successful response has at least one entry.
  if (!taken || taken->empty()) {
    kRequestLog.Error(
        "Can't sent items to shelter module (ShelterModuleItemId={ShelterModuleItemId};ItemIdsCount={ItemIdsCount})",
        ShelterModuleItemId, ItemIds.size());
    return Failed();
  }
  ShelterModuleBuildManagerUtils::PublishItemsSent(
      *context.FindItem(ShelterModuleItemId)->GetComponent<ShelterModuleComponent>(), accountContext->GetAccountId(),
      context);
  // Carries the id of the request's operation and the counts that were taken, which the client
  // applies instead of those it asked for.
  auto response = std::make_shared<SendItemsToModuleBuildResponse>();
  response->OperationId = OperationId;
  response->TakenItemIds = std::move(*taken);
  response->ModuleId = ShelterModuleItemId;
  return response;
}

// Returns false when the module or one of the items is missing. Without the module nothing is
// changed or published; a missing item is only skipped, and the others are still applied.
bool SendItemsToModuleBuildResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                    const core::ConnectionIdPtr& owner) {
  items::Item* module = context.FindItem(ModuleId);
  auto* component = module ? module->GetComponent<ShelterModuleComponent>() : nullptr;
  if (!component) {
    kResponseLog.Error("Can't find module (itemId={ItemId})", ModuleId);
    return false;
  }
  bool isComplete = true;
  for (const auto& [itemId, count] : TakenItemIds) {
    items::Item* item = context.FindItem(itemId);
    if (!item) {
      kResponseLog.Error("Item has been taken, but no item was found in items manager (itemId={ItemId})", itemId);
      // The loss is remembered rather than returned at once. With entries for A and B where A is
      // missing, B is still stored and taken, the events go out, and the result is false.
      isComplete = false;
    } else if (count > 0) {
      // Stored before the units are taken, while the item still surely exists to give its
      // template. Resources are counted by template, not by item. Entries with a count of 0 change
      // nothing.
      component->StoreResource(item->TemplateId(), count);
      items::Utils::TakeUnits(*item, count, context);
    }
  }
  // Without an account the event is still published, with the empty id.
  const items::IAccount* account = context.GetAccount(owner);
  ShelterModuleBuildManagerUtils::PublishItemsSent(*component, account ? account->GetId() : core::UniqueId::Empty,
                                                   context);
  // Comes after the loop, so that listeners who look at the module find the new resources in it.
  items::ItemChangedEventArgs changed;
  changed.ItemId = ModuleId;
  context.EventPublisher().Publish(changed);
  return isComplete;
}

}  // namespace meta
