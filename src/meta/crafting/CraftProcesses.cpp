/*
 * Runs a craft in two steps: starting it takes the inputs and hands the machine a prepared
 * operation, and that operation makes the outputs later.
 * StartCraftProcessRequest::ExecuteAuthoritative checks machine and recipe, consumes through
 * ResourcesConsumer, starts the process and answers with a StartCraftProcessResponse, whose
 * ExecuteLocally applies the removed and changed items to the storage.
 * PutCraftResultToContainerOperation frees the machine, creates the outputs through
 * CraftResultTaker and, on the authoritative path only, drops those that found no room. The
 * process held by the machine's ProcessOwnerComponent links the two steps: while one is set,
 * another start is refused.
 */
#include "meta/crafting/CraftProcesses.h"

#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"
#include "items/resources/ItemAsResourceUtils.h"
#include "meta/crafting/CraftResultTaker.h"
#include "meta/crafting/ResourcesConsumer.h"

namespace meta {

using items::Item;
using items::ProcessOwnerComponent;

void CraftProcessDescription::Describe(engine::TypeBuilder<CraftProcessDescription>& t) {
  t.TypeId("CraftProcessDescription").Implements<items::IProcessDescription>();
  t.Field("CraftDuration", &CraftProcessDescription::CraftDuration);
  t.Field("RecipeNameLocalized", &CraftProcessDescription::RecipeNameLocalized);
  t.Field("InProgressOverrideLocalized", &CraftProcessDescription::InProgressOverrideLocalized);
  t.Field("CantStartMessageOverrideLocalized", &CraftProcessDescription::CantStartMessageOverrideLocalized);
  t.Field("AtlasName", &CraftProcessDescription::AtlasName);
  t.Field("IconName", &CraftProcessDescription::IconName);
  t.Field("Inputs", &CraftProcessDescription::Inputs);
  t.Field("Outputs", &CraftProcessDescription::Outputs);
}

std::optional<std::pair<std::string, std::string>> CraftProcessDescription::IconSettings() const {
  if (AtlasName.empty() || IconName.empty()) return {};
  return std::pair(AtlasName, IconName);
}

// --- Start of a process

void StartCraftProcessRequest::Describe(engine::TypeBuilder<StartCraftProcessRequest>& t) {
  t.TypeId("StartCraftProcessRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("OwnerItemId", &StartCraftProcessRequest::OwnerItemId).Key(2);
  t.Field("RecipeIndex", &StartCraftProcessRequest::RecipeIndex).Key(3);
  t.Field("SelectedItemIds", &StartCraftProcessRequest::SelectedItemIds).Key(4);
  t.Field("StackableMultiplier", &StartCraftProcessRequest::StackableMultiplier).Key(5);
}

void StartCraftProcessResponse::StartCraftProcessResultDto::Describe(
    engine::TypeBuilder<StartCraftProcessResultDto>& t) {
  t.Field("RemovedItemIds", &StartCraftProcessResultDto::RemovedItemIds).Key(0);
  t.Field("ChangedItems", &StartCraftProcessResultDto::ChangedItems).Key(1);
}

void StartCraftProcessResponse::Describe(engine::TypeBuilder<StartCraftProcessResponse>& t) {
  t.TypeId("StartCraftProcessResponse").Base<AbstractItemOperationResponse>();
  t.Field("StartCraftResultDto", &StartCraftProcessResponse::StartCraftResultDto).Key(2);
}

// Does its checks before TryToConsume, because after a successful consumption there is no failing
// return and nothing is put back. If TryToConsume itself fails, it has already undone its own
// takes, so Failed() can be returned as is.
items::ItemOperationPtr StartCraftProcessRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                       const core::ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("StartCraftProcessRequest");
  Item* machine = context.FindItem(OwnerItemId);
  auto* processOwner = machine ? machine->GetComponent<ProcessOwnerComponent>() : nullptr;
  if (!processOwner) {
    kLog.Error("Can't start process on item with id {0}", OwnerItemId);
    return Failed();
  }
  const auto* description = processOwner->TryGetProcessDescription<CraftProcessDescription>(RecipeIndex);
  const items::IAccount* account = context.GetAccount(sender);
  // A recipe that isn't found, a sender without an account or a process that is already set ends
  // the request here, with the inputs still untouched.
  if (!description || !account || processOwner->Process) return Failed();
  const std::optional<InventoryDelta> cost = ResourcesConsumer::TryToConsume(
      {description->Inputs, description->Outputs, StackableMultiplier, SelectedItemIds}, *account, context, kLog);
  if (!cost) {
    kLog.Error("Can't consume resources for craft and start craft");
    return Failed();
  }

  auto putResult = std::make_shared<PutCraftResultToContainerOperation>();
  putResult->Multiplier = StackableMultiplier;
  // Outputs are stored at their count for one batch and the multiplier travels beside them;
  // CraftResultTaker multiplies later. An output of 2 with a multiplier of 3 gives 6 units, and
  // multiplying here as well would give 18.
  putResult->Items = items::ItemAsResourceUtils::ConvertToCountedUniqueIds(description->Outputs);
  putResult->TargetContainerId = OwnerItemId;
  // The product is formed in 64 bits, so a long recipe with a large multiplier can't overflow
  // before it becomes a float. With 30 seconds and a multiplier of 4 the process gets 120.
  const auto duration = static_cast<float>(int64_t{description->CraftDuration} * StackableMultiplier);
  processOwner->TryStartProcess({static_cast<uint16_t>(RecipeIndex), duration, duration, std::move(putResult)});

  auto response = std::make_shared<StartCraftProcessResponse>();
  response->OperationId = OperationId;
  // The delta holds shared pointers, so the ids can still be read although the items are no longer
  // registered in the items manager.
  for (const items::ItemPtr& item : cost->RemovedItems)
    response->StartCraftResultDto.RemovedItemIds.push_back(item->Id());
  const auto addChanged = [&](const Item& item) {
    response->StartCraftResultDto.ChangedItems.push_back(items::ItemFactory::CreateDtoFrom(item));
    items::Utils::PublishItemChanged(context, item.Id());
  };
  for (const Item* item : cost->ChangedItems) addChanged(*item);
  // Has to come after TryStartProcess: the DTO is made from the item as it is now, and the process
  // is the reason to send the machine.
  addChanged(*machine);
  if (const Item* parent = machine->Parent()) items::Utils::PublishContainerChanged(context, parent->Id());
  context.EventPublisher().Publish(
      items::SendItemUpdateMessageEventArgs(OwnerItemId, context.FindPlayerIdByConnectionId(sender), false));
  return response;
}

bool StartCraftProcessResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("StartCraftProcessResponse");
  const items::IAccount* account = context.GetAccount(owner);
  const auto& [removedItemIds, changedItems] = StartCraftResultDto;
  // Without an account nothing is touched. The item events go out only after the storage has taken
  // the changes, so that listeners who look an item up find its new state.
  if (!account || !items::ItemsContainerUtils::ModifyItemsInStorage(
                      removedItemIds, changedItems, context.ItemsManager(), *account, &context.EventPublisher(), kLog))
    return false;
  for (const items::ItemDto& changed : changedItems) items::Utils::PublishItemChanged(context, changed.Id);
  return true;
}

// --- Result of a process

void PutCraftResultToContainerOperation::Describe(engine::TypeBuilder<PutCraftResultToContainerOperation>& t) {
  t.TypeId("PutCraftResultToContainerOperation").Base<AbstractItemOperation>();
  t.Field("Multiplier", &PutCraftResultToContainerOperation::Multiplier).Key(2);
  t.Field("Items", &PutCraftResultToContainerOperation::Items).Key(3);
  t.Field("TargetContainerId", &PutCraftResultToContainerOperation::TargetContainerId).Key(4);
}

// Shared by the local and the authoritative path. False means that the target is gone, is no
// container, or that CraftResultTaker refused. Lack of room is not among the reasons, because the
// last value of the Results asks for such items to be left loose.
bool PutCraftResultToContainerOperation::TryExecute(items::ItemsOperationContext& context) {
  static const engine::Logger kLog = engine::Logger::Get("PutCraftResultToContainerOperation");
  Item* target = context.FindItem(TargetContainerId);
  if (!target) {
    kLog.Error("Can't find destination item with id {0}", TargetContainerId);
    return false;
  }
  // Comes before the results are made, so that the process is reset even if a step below fails.
  if (auto* processOwner = target->GetComponent<ProcessOwnerComponent>()) processOwner->ResetProcess();
  // Needs to be a named local, since Results only holds a span over these items and TryTakeAll
  // reads them through it.
  const items::ItemAsResourceUtils::Resources outputs = items::ItemAsResourceUtils::ConvertToItemAsResources(Items);
  auto craftedItems = target->IsContainer()
                          ? CraftResultTaker::TryTakeAll({outputs, Multiplier, {}, true}, *target->Container(),
                                                         context.ItemsManager(), kLog)
                          : std::nullopt;
  if (!craftedItems) {
    kLog.Error("Can't take all craft results");
    return false;
  }
  // Kept for two later readers: DropLooseItems looks for items without a parent, and RevertLocally
  // removes them all.
  _craftedItems = std::move(*craftedItems);
  items::Utils::PublishContainerChanged(context, TargetContainerId);
  return true;
}

bool PutCraftResultToContainerOperation::ExecuteLocally(items::ItemsOperationContext& context,
                                                        const core::ConnectionIdPtr&) {
  return TryExecute(context);
}

bool PutCraftResultToContainerOperation::RevertLocally(items::ItemsOperationContext& context,
                                                       const core::ConnectionIdPtr&) {
  CraftResultTaker::RevertAll(_craftedItems, context.ItemsManager());
  _craftedItems.clear();
  return true;
}

items::ItemOperationPtr PutCraftResultToContainerOperation::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                                 const core::ConnectionIdPtr&) {
  const bool isDone = TryExecute(context);
  if (isDone) DropLooseItems(context);
  // Tells all players, also the one who started the process, that the machine is free again, even after a failure.
  context.EventPublisher().Publish(items::SendItemUpdateMessageEventArgs(TargetContainerId, {}, false));
  return Respond(isDone);
}

// Publishes a spawn event for each crafted item that has no parent. The delay grows only with
// items that are really dropped: with a step of 0.5, three loose items get 0, 0.5 and 1, however
// many stored ones lie between them.
void PutCraftResultToContainerOperation::DropLooseItems(items::ItemsOperationContext& context) const {
  float delay = 0;
  for (const items::ItemPtr& item : _craftedItems) {
    if (item->HasParent()) continue;
    items::SpawnItemEventArgs spawn;
    spawn.ItemId = item->Id();
    spawn.SpawnSourceId = TargetContainerId;
    spawn.IsDynamic = true;
    spawn.Mass = items::ItemUtils::CalculateWeight(*item);
    context.EventPublisher().PublishWithDelay(std::move(spawn), delay);
    delay += items::Utils::GetSpawnDelayDuration(context);
  }
}

}  // namespace meta
