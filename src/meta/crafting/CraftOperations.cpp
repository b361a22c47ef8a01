/*
 * Carries out the clients' craft bench requests on the server and applies the answers on the
 * client. A request finds the account's bench by its recipe id, checks its status, changes the
 * bench in place and answers with a copy of it plus the items that changed. Starting stores the
 * duration, the multiplier and the tracking on the bench, and taking the results reads the
 * multiplier and tracking back. Items are consumed, paid or handed out before the bench moves on,
 * so a refusal at that step leaves the craft as it was.
 */
#include "meta/crafting/CraftOperations.h"

#include <algorithm>

#include "core/data/LoadableRepositoryManager.h"
#include "core/events/GameEvents.h"
#include "engine/base/OrderedMap.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/IAttributeHost.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/events/ItemEvents.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/crafting/CraftResultTaker.h"
#include "meta/crafting/ResourcesConsumer.h"
#include "meta/payments/PaymentServiceConfigurationData.h"
#include "meta/payments/PaymentServices.h"

namespace meta {

using items::CounterType;
using items::ItemOperationPtr;

// Returns a pointer into the account's own list, so writing through it changes the account's
// state. It stays valid only while the list's elements stay where they are. Null means that the
// account has no bench for the recipe.
static CraftBenchDto* FindBench(AccountContext& accountContext, const core::UniqueId& craftRecipeDataId) {
  std::vector<CraftBenchDto>& benches = accountContext.CraftBenches();
  const auto bench = std::ranges::find(benches, craftRecipeDataId, &CraftBenchDto::CraftRecipeDataId);
  return bench == benches.end() ? nullptr : &*bench;
}

// Applies a result on the client: the items that the craft or its price has used up, and the new state of the bench.
static bool Apply(const std::vector<core::UniqueId>& removedItemIds, const std::vector<items::ItemDto>& changedItems,
                  const std::optional<CraftBenchDto>& bench, items::ItemsOperationContext& context,
                  AccountContext& accountContext, const engine::Logger& logger) {
  // Published before anything is applied, so it goes out even when a step below fails.
  accountContext.PublishEvent(core::ForceUpdateNotificationsEventArgs());
  // Items come before the bench: if they can't be applied, the bench keeps its old state on the
  // client.
  if (!items::ItemsContainerUtils::ModifyItemsInStorage(removedItemIds, changedItems, context.ItemsManager(),
                                                        accountContext.Account(), &accountContext.GetEventPublisher(),
                                                        logger))
    return false;
  // The bench is optional in the responses. When it is missing, the item changes above stay
  // applied, but the operation still counts as failed.
  if (!bench) {
    logger.Error("CraftBenchDto is null");
    return false;
  }
  accountContext.UpdateCraftBench(*bench);
  return true;
}

// --- Starting a craft

void StartCraftOperationRequest::Describe(engine::TypeBuilder<StartCraftOperationRequest>& t) {
  // Each request in this file carries this mark, and none of the responses does.
  t.TypeId("StartCraftOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("CraftRecipeDataId", &StartCraftOperationRequest::CraftRecipeDataId);
  t.Field("SelectedItemIds", &StartCraftOperationRequest::SelectedItemIds);
  t.Field("StackableMultiplier", &StartCraftOperationRequest::StackableMultiplier);
}

void StartCraftOperationResponse::ResultDto::Describe(engine::TypeBuilder<ResultDto>& t) {
  t.Field("RemovedItemIds", &ResultDto::RemovedItemIds);
  t.Field("ChangedItems", &ResultDto::ChangedItems);
  t.Field("CraftBenchDto", &ResultDto::CraftBenchDto);
}

void StartCraftOperationResponse::Describe(engine::TypeBuilder<StartCraftOperationResponse>& t) {
  t.TypeId("StartCraftOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("StartCraftResultDto", &StartCraftOperationResponse::StartCraftResultDto);
}

static const engine::Logger kStartLog = engine::Logger::Get("StartCraftOperationRequest");

CraftBenchDto* StartCraftOperationRequest::CanStartCraft(const CraftRecipeData& recipe,
                                                         AccountContext& accountContext) {
  CraftBenchDto* bench = FindBench(accountContext, recipe.Id);
  // Clients unlock recipes by themselves, so this may be the first time that the account's services hear of it.
  if (bench) bench->Status = accountContext.UpdateLockedStatus(*bench, {});
  // After the lock update only ReadyForCraft will do. A bench with the status Done is refused as
  // well, so finished results must be taken before the same recipe can start again.
  if (!bench || bench->Status != CraftBenchStatus::ReadyForCraft) {
    kStartLog.Error("Recipe is locked or already crafting");
    return nullptr;
  }
  return bench;
}

// Copies the tracking of a bought ingredient to the bench, which passes it on to the crafted item.
static void KeepTracking(const std::vector<items::ItemPtr>& removedItems, CraftBenchDto& bench) {
  // Benches are reused, so the values of the previous craft have to go first. Otherwise a craft
  // from untracked ingredients would pass on the old tracking.
  bench.TrackingId = bench.OriginItemTemplateId = core::UniqueId::Empty;
  bench.TrackingType = items::TrackingType::None;
  // With several tracked ingredients the last one in the list wins, because each overwrites the
  // one before.
  for (const items::ItemPtr& item : removedItems) {
    const auto* tracking = item->GetComponent<items::TrackingComponent>();
    if (!tracking || tracking->TrackingId().IsEmpty()) continue;
    const core::UniqueId& originId = tracking->OriginItemTemplateId();
    bench.TrackingId = tracking->TrackingId();
    bench.TrackingType = tracking->TrackingType();
    // An empty origin means that the item itself is the start of the chain, so its own template is
    // used. If an item of template A has no origin, the bench gets A. The crafted item then
    // carries A as its origin, and using that item in another craft keeps A.
    bench.OriginItemTemplateId = originId.IsEmpty() ? item->TemplateId() : originId;
  }
}

// All checks come before the consumption of the items, and nothing after it can refuse the
// request, so no path has to give items back.
ItemOperationPtr StartCraftOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                  const core::ConnectionIdPtr& sender) {
  AccountContext& accountContext = *context.GetAccountContext(sender);
  const CraftRecipeData* recipe = accountContext.GetRepositories().CraftRecipes.TryGetData(CraftRecipeDataId);
  // An unknown recipe skips the bench check and ends in the same failure as a bench that isn't
  // ready.
  CraftBenchDto* bench = recipe ? CanStartCraft(*recipe, accountContext) : nullptr;
  if (!bench) {
    kStartLog.Error("can-start-craft check failed");
    return Failed();
  }
  const std::optional<InventoryDelta> cost =
      ResourcesConsumer::TryToConsume({recipe->Inputs, recipe->Outputs, StackableMultiplier, SelectedItemIds},
                                      accountContext.Account(), context, kStartLog);
  if (!cost) {
    kStartLog.Error("Can't consume resources for craft and start craft");
    // Unlike the other refusals, this one tells the client a specific error code.
    return items::FailedItemOperationResponse::Create(OperationId, items::ErrorCodes::NotCompatibleItems);
  }

  // An account without this attribute crafts at normal speed, with a factor of 1.
  const float durationMultiplier =
      accountContext.GetAttributeHost().TryGetFloatValue(items::AttributeId::CraftRecipeDurationMultiplier).value_or(1);
  // The time covers the whole batch: 600 seconds for 3 recipes at a factor of 0.5 make 900. The
  // product is formed in 64 bits, since 86400 seconds times 30000 would already exceed 32 bits.
  bench->DurationLeft = durationMultiplier * static_cast<float>(int64_t{recipe->CraftDuration} * StackableMultiplier);
  // A craft that takes no time is done at once and needs no tick. The limit is the same as in
  // IsReadyToTake.
  bench->Status = bench->DurationLeft < engine::kSmallestFloat ? CraftBenchStatus::Done : CraftBenchStatus::Crafting;
  // Kept because taking the results multiplies the recipe's outputs by it.
  bench->StackableMultiplier = StackableMultiplier;
  KeepTracking(cost->RemovedItems, *bench);

  auto response = std::make_shared<StartCraftOperationResponse>();
  response->OperationId = OperationId;
  StartCraftOperationResponse::ResultDto& result = response->StartCraftResultDto;
  // Removed items travel as bare ids, while changed ones are sent with their full new state.
  for (const items::ItemPtr& item : cost->RemovedItems) result.RemovedItemIds.push_back(item->Id());
  for (const items::Item* item : cost->ChangedItems)
    result.ChangedItems.push_back(items::ItemFactory::CreateDtoFrom(*item));
  // Copied only after all fields of the bench are set, as the client takes over exactly this
  // state.
  result.CraftBenchDto = *bench;
  return response;
}

bool StartCraftOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                 const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("StartCraftOperationResponse");
  // The names bind to the members of ResultDto in the order of their declaration, so reordering
  // that struct changes what they refer to.
  const auto& [removedItemIds, changedItems, bench] = StartCraftResultDto;
  return Apply(removedItemIds, changedItems, bench, context, *context.GetAccountContext(owner), kLog);
}

// --- Paying to finish a craft at once

void BoostCraftRecipeOperationRequest::Describe(engine::TypeBuilder<BoostCraftRecipeOperationRequest>& t) {
  // Paying has to be awaited, so the work is in the asynchronous method, and the synchronous one
  // only answers that it isn't implemented.
  t.TypeId("BoostCraftRecipeOperationRequest")
      .Base<AbstractItemOperation>()
      .Implements<items::IExecuteAuthoritativeAsync>()
      .Mark(core::kSentByClients);
  t.Field("CraftRecipeDataId", &BoostCraftRecipeOperationRequest::CraftRecipeDataId);
}

void BoostCraftRecipeOperationResponse::Describe(engine::TypeBuilder<BoostCraftRecipeOperationResponse>& t) {
  t.TypeId("BoostCraftRecipeOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("RemovedItemIds", &BoostCraftRecipeOperationResponse::RemovedItemIds);
  t.Field("ChangedItems", &BoostCraftRecipeOperationResponse::ChangedItems);
  t.Field("CraftBenchDto", &BoostCraftRecipeOperationResponse::CraftBenchDto);
}

// The sender is taken by value because a coroutine outlives the call that started it, and a
// reference could dangle after the wait. The context is a reference and must live until the task
// ends.
engine::Task<ItemOperationPtr> BoostCraftRecipeOperationRequest::ExecuteAuthoritativeAsync(
    items::ItemsOperationContext& context, core::ConnectionIdPtr sender) {
  static const engine::Logger kLog = engine::Logger::Get("BoostCraftRecipeOperationRequest");
  AccountContext& accountContext = *context.GetAccountContext(sender);
  CraftBenchDto* bench = FindBench(accountContext, CraftRecipeDataId);
  if (!bench) {
    kLog.Error("Can't find bench by recipe (CraftRecipeDataId={CraftRecipeDataId})", CraftRecipeDataId);
    co_return Failed();
  }
  // Together the two conditions let through only a bench that is Crafting with time left, so
  // nobody pays for a finished craft. With 5 seconds left it passes; with 0 or -2 it is refused,
  // even if no tick has set Done yet.
  if (!bench->IsInProgress() || bench->IsReadyToTake()) {  // the client may not know yet that the craft is done
    kLog.Error("Bench has incorrect status (Status={Status}", bench->Status);
    co_return Failed();
  }
  const auto* configurations =
      context.GetLoadableRepositoryManager().GetRepository<IPaymentServiceConfigurationDataRepository>();
  if (!configurations || !context.PaymentService()) {
    kLog.Error("Invalid configuration, can't get repositories");
    co_return Failed();
  }
  items::AccountCounters& counters = accountContext.Account().Counters();
  // The payment configurations are keyed by the number of the counter that they belong to.
  const auto* configuration = configurations->TryGetData(static_cast<int32_t>(CounterType::CraftDailyBoostStreak));
  // The price is settled before the counter goes up, so the current boost isn't counted in it yet.
  const std::shared_ptr<const IPrice> price = configuration ? configuration->TryGetPrice(accountContext) : nullptr;
  if (!price) {
    kLog.Error("Can't get any price for boost (craftDailyBoostCount={craftDailyBoostCount})",
               counters.GetValue(CounterType::CraftDailyBoostStreak));
    co_return Failed();
  }
  const engine::Task<PaymentResult> payment = PayAsync(*context.PaymentService(), bench->Id, price);
  // Other work on the account can run during this wait, which is why the status is looked at again
  // below.
  const PaymentResult paid = co_await payment;
  if (paid.Error != items::ErrorCodes::None) {
    kLog.Error("Payment failed (Error={Error})", paid.Error);
    co_return Failed();
  }

  // Counted only once the payment has succeeded. The response doesn't carry the counter, so the
  // client adds the same 1 in its ExecuteLocally.
  counters.AddToValue(CounterType::CraftDailyBoostStreak, 1);
  // The craft may have finished by itself during the wait, and its results may even have been
  // taken. Such a bench keeps its status, since setting Done again would offer the results a
  // second time.
  if (bench->Status == CraftBenchStatus::Crafting) {
    bench->Status = CraftBenchStatus::Done;
    bench->DurationLeft = 0;
  }
  const auto response = std::make_shared<BoostCraftRecipeOperationResponse>();
  response->OperationId = OperationId;
  response->RemovedItemIds = paid.DeletedItems;
  for (const auto& [id, item] : paid.ChangedItems)
    response->ChangedItems.push_back(items::ItemFactory::CreateDtoFrom(*item));
  response->CraftBenchDto = *bench;
  co_return response;
}

bool BoostCraftRecipeOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                       const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("BoostCraftRecipeOperationResponse");
  AccountContext& accountContext = *context.GetAccountContext(owner);
  // Added before the result is applied, so the boost counts on the client even if the items or the
  // bench can't be updated.
  accountContext.Account().Counters().AddToValue(CounterType::CraftDailyBoostStreak, 1);
  return Apply(RemovedItemIds, ChangedItems, CraftBenchDto, context, accountContext, kLog);
}

// --- Taking the crafted items

void TakeCraftResultOperationRequest::Describe(engine::TypeBuilder<TakeCraftResultOperationRequest>& t) {
  t.TypeId("TakeCraftResultOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("CraftRecipeDataId", &TakeCraftResultOperationRequest::CraftRecipeDataId);
}

void TakeCraftResultOperationResponse::ResultDto::Describe(engine::TypeBuilder<ResultDto>& t) {
  t.Field("CraftedItems", &ResultDto::CraftedItems);
  t.Field("CraftBenchDto", &ResultDto::CraftBenchDto);
}

void TakeCraftResultOperationResponse::Describe(engine::TypeBuilder<TakeCraftResultOperationResponse>& t) {
  t.TypeId("TakeCraftResultOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("TakeCraftResultDto", &TakeCraftResultOperationResponse::TakeCraftResultDto);
}

// Hands out all results or refuses. The bench becomes idle only after the items are in the
// inventory, so that a failed attempt can be repeated later.
ItemOperationPtr TakeCraftResultOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                       const core::ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("TakeCraftResultOperationRequest");
  AccountContext& accountContext = *context.GetAccountContext(sender);
  const CraftRecipeData* recipe = accountContext.GetRepositories().CraftRecipes.TryGetData(CraftRecipeDataId);
  CraftBenchDto* bench = FindBench(accountContext, CraftRecipeDataId);
  // The bench knows only the recipe's id, so the recipe itself is needed for the outputs.
  if (!recipe || !bench) {
    kLog.Error("Can't find bench by recipe");
    return Failed();
  }
  // Also accepts a bench that is still Crafting but has run out of time, so the player needn't
  // wait for the next tick.
  if (!bench->IsReadyToTake()) {
    kLog.Error("Bench has wrong status (Status={Status})", bench->Status);
    return Failed();
  }
  // A multiplier of 0, the default of a bench, still yields the results of one recipe; 3 stays 3.
  CraftResultTaker::Results results{recipe->Outputs, std::max(bench->StackableMultiplier, 1),
                                    items::TrackingComponent(bench->TrackingType, bench->TrackingId)};
  results.Tracking.SetOriginItemTemplateId(bench->OriginItemTemplateId);
  items::IItemsContainer* inventory = accountContext.GetInventoryContainer();
  // A missing inventory ends in the same failure as results that can't all be taken.
  const auto craftedItems =
      inventory ? CraftResultTaker::TryTakeAll(results, *inventory, context.ItemsManager(), kLog) : std::nullopt;
  if (!craftedItems) {
    kLog.Error("Can't take all craft results");
    return Failed();
  }
  // The bench is made idle first, so that the lock update works on an idle bench and not on a
  // finished craft. Multiplier, time and tracking aren't cleared here, because the next start
  // overwrites them.
  bench->Status = CraftBenchStatus::ReadyForCraft;
  bench->Status = accountContext.UpdateLockedStatus(*bench, {});

  auto response = std::make_shared<TakeCraftResultOperationResponse>();
  response->OperationId = OperationId;
  response->TakeCraftResultDto.CraftBenchDto = *bench;
  // The list is created even if there are no items, since the client takes a missing list to mean
  // that there is nothing to apply.
  std::vector<items::ItemDto>& dtos = response->TakeCraftResultDto.CraftedItems.emplace();
  std::vector<core::UniqueId> craftedItemIds;
  for (const items::ItemPtr& item : *craftedItems) {
    dtos.push_back(items::ItemFactory::CreateDtoFrom(*item));
    craftedItemIds.push_back(item->Id());
  }
  accountContext.PublishEvent(ItemsCraftedEventArgs(accountContext.GetAccountId(), std::move(craftedItemIds)));
  return response;
}

bool TakeCraftResultOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                      const core::ConnectionIdPtr& owner) {
  const auto& [craftedItems, bench] = TakeCraftResultDto;
  // Without a list this counts as success, and the bench isn't touched either.
  if (!craftedItems) return true;
  AccountContext& accountContext = *context.GetAccountContext(owner);
  // A set, so that a container is reported once, however many items land in it: three items in one
  // container give one event.
  engine::OrderedSet<core::UniqueId> changedContainerIds;
  // Stops at the first item that can't be created, and those after it are not tried. Containers
  // that got an item before that are still reported below.
  const bool isComplete = std::ranges::all_of(*craftedItems, [&](const items::ItemDto& dto) {
    const items::ItemPtr item = context.ItemsManager().Create(dto);
    if (item && item->HasParent()) changedContainerIds.Add(item->Parent()->Id());
    return item != nullptr;
  });
  for (const core::UniqueId& id : changedContainerIds)
    accountContext.PublishEvent(items::ContainerChangedEventArgs(id));
  // The ids come from the response and not from the created items, so the event lists what the
  // server handed out.
  std::vector<core::UniqueId> craftedItemIds;
  for (const items::ItemDto& dto : *craftedItems) craftedItemIds.push_back(dto.Id);
  accountContext.PublishEvent(ItemsCraftedEventArgs(accountContext.GetAccountId(), std::move(craftedItemIds)));
  // The bench changes only when every item exists on the client; otherwise it keeps its old state
  // there.
  if (isComplete && bench) accountContext.UpdateCraftBench(*bench);
  return isComplete;
}

// --- The list of benches

void GetCraftBenchesOperationRequest::Describe(engine::TypeBuilder<GetCraftBenchesOperationRequest>& t) {
  t.TypeId("GetCraftBenchesOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
}

void GetCraftBenchesOperationResponse::Describe(engine::TypeBuilder<GetCraftBenchesOperationResponse>& t) {
  t.TypeId("GetCraftBenchesOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("BenchesInProgress", &GetCraftBenchesOperationResponse::BenchesInProgress);
}

std::vector<CraftBenchDto> GetCraftBenchesOperationRequest::ExecuteAuthoritativeInternal(
    AccountContext& accountContext) {
  // Runs over all benches first, so locks are up to date on the server even though idle benches
  // aren't part of the result.
  accountContext.UpdateLockedStatusForAllBenches();
  std::vector<CraftBenchDto> benchesInProgress;
  // Keeps the benches that are Crafting or Done. The result holds copies, so later changes to the
  // account don't reach it.
  std::ranges::copy_if(accountContext.CraftBenches(), std::back_inserter(benchesInProgress),
                       &CraftBenchDto::IsInProgress);
  return benchesInProgress;
}

ItemOperationPtr GetCraftBenchesOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                       const core::ConnectionIdPtr& sender) {
  auto response = std::make_shared<GetCraftBenchesOperationResponse>();
  response->OperationId = OperationId;
  response->BenchesInProgress = ExecuteAuthoritativeInternal(*context.GetAccountContext(sender));
  return response;
}

bool GetCraftBenchesOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                      const core::ConnectionIdPtr& owner) {
  // The server sends only benches in progress, so a recipe that is missing from this list has no
  // craft running or waiting there.
  context.GetAccountContext(owner)->UpdateCraftBenches(BenchesInProgress);
  return true;
}

}  // namespace meta
