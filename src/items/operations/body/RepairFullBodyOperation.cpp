/*
 * Repairs the whole body for money, with a plan of tasks that the server makes, pays for and
 * applies one after the other. The client's part of the request just checks whether the full
 * repair strategy holds, and changes nothing. The server ends at the first task that can't be paid
 * or applied and keeps the tasks done before it. The response then carries the final state of the
 * money stacks and body parts, and the client writes it into its own items.
 */
#include "items/operations/body/RepairFullBodyOperation.h"

#include <algorithm>
#include <limits>

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "core/utils/RevertStack.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/AccountUtils.h"
#include "items/account/IAccount.h"
#include "items/attributes/AttributeId.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/damage/RepairScheduler.h"
#include "items/dto/ItemFactory.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"
#include "items/resources/ShoppingUtils.h"

namespace items {

// Used by the client's check and the server's plan, so both ask the scheduler about the same
// strategy.
static constexpr RepairStrategy kFullRepair{RepairStrategyType::FullRepair};

// --- The request

static const engine::Logger kRequestLog = engine::Logger::Get("RepairFullBodyOperationRequest");

// The request has no fields of its own: the server takes tasks, prices and money from the sender's
// data.
void RepairFullBodyOperationRequest::Describe(engine::TypeBuilder<RepairFullBodyOperationRequest>& t) {
  t.TypeId("RepairFullBodyOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
}

bool RepairFullBodyOperationRequest::ExecuteLocally(ItemsOperationContext& context,
                                                    const core::ConnectionIdPtr& owner) {
  if (!context.GetHealthDataProvider(owner)) {
    kRequestLog.Error("Invalid argument: sender not recognized");
    return false;
  }
  const RepairScheduler* scheduler = context.GetRepairScheduler(owner);
  if (!scheduler) {
    kRequestLog.Error("Invalid argument: repair scheduler not found");
    return false;
  }
  return scheduler->VerifyRepairStrategy(kFullRepair);
}

// Returns how many whole repetitions the money pays for: 3.7 becomes 3. The limit is 2 to the
// power of 31, one more than the largest int32_t, so a larger result is capped before the
// conversion could overflow.
static int32_t CountRuns(std::span<Item* const> currencies, const PriceDto& price) {
  const float runs = ShoppingUtils::ComputeCurrencyMultiplier(currencies, price);
  return runs >= 2147483648.0f ? std::numeric_limits<int32_t>::max() : engine::TruncToInt32(runs);
}

ItemOperationPtr RepairFullBodyOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                      const core::ConnectionIdPtr& sender) {
  const IAccount* account = context.GetAccount(sender);
  const auto refuse = [&](std::string_view reason) {
    kRequestLog.Error(reason, account ? std::optional(account->GetId()) : std::nullopt);
    return Failed();
  };
  // A missing account ends in the same refusal as a missing scheduler, and the log then gets no
  // account id.
  const RepairScheduler* scheduler = account ? context.GetRepairScheduler(sender) : nullptr;
  if (!scheduler) return refuse("Can't find RepairScheduler for account (AccountId={AccountId})");
  IHealthDataProvider* health = context.GetHealthDataProvider(sender);
  if (!health) return refuse("Can't find HealthDataProvider for account (AccountId={AccountId})");
  if (scheduler->CanNotRepairDestroyedBodyParts())
    return refuse("Can't repair body due of body pats condition state (AccountId={AccountId})");
  std::vector<RepairTask> tasks = scheduler->BuildRepairStrategy(kFullRepair);
  if (tasks.empty()) return refuse("Can't apply empty RepairTaskList for account (AccountId={AccountId})");

  const float priceMultiplier =
      Utils::GetAttributeValue(context, sender, AttributeId::RepairFullBodyPriceMultiplier).value_or(1);
  const auto bodyPartItemIds = health->GetBodyPartsItemsIds();
  // Both collections are keyed by id, so a body part or money stack that several tasks touch
  // appears once in the response.
  engine::OrderedSet<core::UniqueId> repairedItemIds;
  engine::OrderedMap<core::UniqueId, Item*> changedCurrencies;
  auto response = std::make_shared<RepairFullBodyOperationResponse>();
  response->OperationId = OperationId;
  for (RepairTask& task : tasks) {
    const core::UniqueId* bodyPartItemId = bodyPartItemIds.Find(task.BodyPartId);
    const PriceDto* basePrice = scheduler->Settings().RepairStatusBasePrices.Find(task.Status);
    // From here on, a task that can't be done ends the loop without failing the operation, because
    // earlier tasks may be paid and applied already.
    if (!bodyPartItemId || !basePrice) break;
    const PriceDto price = ShoppingUtils::Clone(*basePrice, context.ItemsManager(), priceMultiplier);
    // Collected anew for this task, because the previous payment may have used up and removed
    // stacks.
    const std::vector<Item*> currencies = AccountUtils::GetCurrencies(*account);
    // If the task has 5 repetitions and the money covers 2.5, CountRuns gives 2 and the task is
    // cut to 2. If it covers just 0.5, the count is 0 and the loop ends.
    task.RepeatCount = std::min(task.RepeatCount, CountRuns(currencies, price));
    if (task.RepeatCount < 1) break;
    // Belongs to this task alone, so a failed repair gives back its own payment and leaves the
    // earlier ones.
    core::RevertStack revert;
    const auto payment =
        AccountUtils::TryDecreaseCurrencies(currencies, ShoppingUtils::Multiply(price, task.RepeatCount), &revert);
    if (!payment || !health->ApplyRepairTask(task, *bodyPartItemId)) {
      revert.RevertAll();
      break;
    }
    repairedItemIds.Add(*bodyPartItemId);
    for (const core::UniqueId& deletedId : payment->DeletedItemIds) {
      // An earlier task may have recorded this stack as changed. Without the erase, the map would
      // keep a pointer to an item that is removed below, and the response would list the stack as
      // both changed and deleted.
      changedCurrencies.Erase(deletedId);
      response->DeletedItemIds.push_back(deletedId);
      // Waits until the repair has succeeded, since RevertAll might still need the item before
      // that.
      context.ItemsManager().Remove(deletedId);
    }
    for (const auto& [changedId, item] : payment->ChangedItems) changedCurrencies.Set(changedId, item);
  }
  context.EventPublisher().Publish(core::AccountBalanceChangedEventArgs());
  // The DTOs are made after the loop, so they show the state after the last task.
  for (const core::UniqueId& id : repairedItemIds)
    response->ChangedBodyPartItems.push_back(ItemFactory::CreateDtoFrom(*context.FindItem(id)));
  for (const auto& [id, item] : changedCurrencies) response->ChangedItems.push_back(ItemFactory::CreateDtoFrom(*item));
  return response;
}

// --- The response

static const engine::Logger kResponseLog = engine::Logger::Get("RepairFullBodyOperationResponse");

void RepairFullBodyOperationResponse::Describe(engine::TypeBuilder<RepairFullBodyOperationResponse>& t) {
  t.TypeId("RepairFullBodyOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("ChangedBodyPartItems", &RepairFullBodyOperationResponse::ChangedBodyPartItems);
  t.Field("DeletedItemIds", &RepairFullBodyOperationResponse::DeletedItemIds);
  t.Field("ChangedItems", &RepairFullBodyOperationResponse::ChangedItems);
}

bool RepairFullBodyOperationResponse::ExecuteLocally(ItemsOperationContext& context,
                                                     const core::ConnectionIdPtr& owner) {
  const IAccount* account = context.GetAccount(owner);
  if (!account || !account->GetInventory()) {
    kResponseLog.Error("Inventory in null");
    return false;
  }
  // Money comes first: if this fails, the body parts stay untouched and no health event is
  // published.
  if (!ItemsContainerUtils::ModifyItemsInStorage(DeletedItemIds, ChangedItems, context.ItemsManager(), *account,
                                                 &context.EventPublisher(), kResponseLog))
    return false;
  for (const ItemDto& dto : ChangedBodyPartItems) {
    context.ItemsManager().CreateOrUpdate(dto);
    Utils::PublishItemChanged(context, dto.Id);
  }
  // Published once, after the loop, so that listeners see the whole body updated.
  context.EventPublisher().Publish(core::AccountHealthChangedEventArgs());
  return true;
}

}  // namespace items
