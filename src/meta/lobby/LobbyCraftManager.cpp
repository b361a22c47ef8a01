/*
 * Keeps the client's craft benches current and sends the player's craft operations to the
 * operation processor. InitializeFrom has to come first: it supplies the AccountContext, which
 * holds the benches, and subscribes to the events that change them. Queries take the benches from
 * that context and their recipes from the repository. The player's operations send a request, wait
 * for its response and publish the id of the bench in it, so that listeners can read the bench
 * again.
 */
#include "meta/lobby/LobbyCraftManager.h"

#include <algorithm>
#include <limits>

#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "items/attributes/IAttributeHost.h"
#include "meta/account/AccountContext.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/crafting/CraftOperations.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/payments/PaymentServiceConfigurationManager.h"
#include "meta/shelter/PowerGeneratorManager.h"
#include "meta/shelter/ShelterEvents.h"

namespace meta {

using items::ShelterModuleComponent;

static const engine::Logger kLog = engine::Logger::Get("LobbyCraftManager");

LobbyCraftManager::LobbyCraftManager(const ICraftRecipeDataRepository& craftRecipeDataRepository,
                                     core::EventManager& eventManager, const IPowerGenerator& powerGenerator,
                                     items::IItemsOperationProcessor& itemsOperationProcessor,
                                     const PaymentServiceConfigurationManager& paymentServiceConfigurationManager)
    : _craftRecipeDataRepository(craftRecipeDataRepository),
      _eventManager(eventManager),
      _powerGenerator(powerGenerator),
      _itemsOperationProcessor(itemsOperationProcessor),
      _paymentServiceConfigurationManager(paymentServiceConfigurationManager) {
  // GetUnlockedCraftItems writes the module and level to check into this component, so it has to
  // exist before the first query.
  _fakeModuleItem->AddComponent(std::make_unique<ShelterModuleComponent>(items::ShelterModuleComponentData()));
}

LobbyCraftManager::~LobbyCraftManager() {
  // Waiting tasks go on using this object when they resume, so they are ended before its members
  // are destroyed.
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

void LobbyCraftManager::InitializeFrom(std::shared_ptr<AccountContext> accountContext,
                                       std::span<const CraftBenchDto> benchesInProgress) {
  _accountContext = std::move(accountContext);
  // A repeated call would otherwise leave the old handlers next to the new ones, and each event
  // would be handled twice.
  _eventManager.UnsubscribeByKey(this);
  _eventManager.Subscribe<ShelterModuleUpgradeEventArgs>([this](const auto&) { UpdateBenches(); }, this);
  _eventManager.Subscribe<ShelterModuleChangedEventArgs>([this](const auto&) { UpdateBenches(); }, this);
  _eventManager.Subscribe<CraftBenchesChangedEventArgs>(
      [this](const auto& changed) { SetBenches(changed.BenchesInProgress); }, this);
  _eventManager.Subscribe<NewNotificationsEventArgs>(
      [this](const auto& news) {
        // The id of a craft notification is passed on as a bench id, so listeners are told just as
        // after an operation of the player.
        for (const Notification& notification : news.Notifications)
          if (const auto* craft = engine::As<CraftNotification>(notification.Data.get()))
            _eventManager.Publish(CraftBenchUpdatedEventArgs(craft->Id));
      },
      this);
  // Comes after the context is set, because SetBenches uses it without a null check, and after the
  // subscriptions, so that later changes are not missed.
  SetBenches(benchesInProgress);
}

// --- The benches

void LobbyCraftManager::SetBenches(std::span<const CraftBenchDto> benchesInProgress) {
  std::vector<CraftBenchData> known;
  std::ranges::transform(benchesInProgress, std::back_inserter(known), &CraftBenchData::CreateFrom);
  _accountContext->InitializeCraftBenches(known);
  _eventManager.Publish(CraftBenchesInitializedEventArgs());
}

// Works in two steps: the locked status is updated at once from the account, then the benches in
// progress are requested and handed to SetBenches. The event goes out only after the wait.
engine::Task<> LobbyCraftManager::UpdateBenches() {
  // The modules are here already. The answer may never come: a refused operation drops those that wait behind it.
  _accountContext->UpdateLockedStatusForAllBenches();
  const auto request = std::make_shared<GetCraftBenchesOperationRequest>();
  const OperationResult result = co_await _itemsOperationProcessor.ExecuteAsync(request);
  if (const auto* response = engine::As<GetCraftBenchesOperationResponse>(result.Response.get())) {
    SetBenches(response->BenchesInProgress);
  } else {
    kLog.Error("Can't get craft benches (ErrorInfo={ErrorInfo})", result.ErrorInfo.ErrorCode);
    // Published after a failure, too: the locked status has already been updated above, and
    // listeners have to learn of it.
    _eventManager.Publish(CraftBenchesInitializedEventArgs());
  }
}

std::span<const CraftBenchDto> LobbyCraftManager::GetCraftBenches() const {
  // This is a view of the account's benches, not a copy. Don't keep it, or a pointer from
  // GetCraftBench, across a co_await or a change of the benches. Before InitializeFrom it is
  // empty.
  return _accountContext ? std::span<const CraftBenchDto>(_accountContext->CraftBenches())
                         : std::span<const CraftBenchDto>();
}

std::vector<CraftBenchDto> LobbyCraftManager::GetCraftBenchesByFoundationId(const core::UniqueId& foundationId) const {
  std::vector<CraftBenchDto> benches;
  for (const CraftBenchDto& bench : GetCraftBenches()) {
    const CraftRecipeData* recipe = GetCraftRecipeData(bench.CraftRecipeDataId);
    // A bench with an unknown recipe is left out, since only the recipe tells which module the
    // bench belongs to.
    if (bench.Status != CraftBenchStatus::Locked && recipe &&
        recipe->MainBuiltLeveledShelterModule.ShelterModuleFoundationId == foundationId)
      benches.push_back(bench);
  }
  return benches;
}

const CraftBenchDto* LobbyCraftManager::GetCraftBench(const core::UniqueId& craftBenchId) const {
  const std::span<const CraftBenchDto> benches = GetCraftBenches();
  const auto bench = std::ranges::find(benches, craftBenchId, &CraftBenchDto::Id);
  return bench == benches.end() ? nullptr : &*bench;
}

LobbyCraftManager::CraftDuration LobbyCraftManager::GetCraftDuration(const CraftBenchDto& bench,
                                                                     const CraftRecipeData& recipe) const {
  // The product is formed with 64 bits: 3600 seconds times a multiplier of 1,000,000 is
  // 3,600,000,000, more than an int32_t can hold.
  CraftDuration duration{bench.DurationLeft,
                         static_cast<float>(int64_t{recipe.CraftDuration} * bench.StackableMultiplier)};
  // Before InitializeFrom there are no account attributes to read, so the durations are returned
  // without a boost.
  if (!_accountContext) return duration;
  const float boost =
      _powerGenerator.GetBoostCoefficient(recipe.MainBuiltLeveledShelterModule.ShelterModuleFoundationId);
  // With a coefficient of 2, 600 remaining seconds become 300.
  duration.LeftDuration /= boost;
  if (const std::optional<float> multiplier =
          _accountContext->GetAttributeHost().TryGetFloatValue(items::AttributeId::CraftRecipeDurationMultiplier))
    duration.FullDuration *= *multiplier / boost;
  return duration;
}

std::shared_ptr<const IPrice> LobbyCraftManager::TryGetBoostPrice() const {
  return _paymentServiceConfigurationManager.TryGetPrice(items::CounterType::CraftDailyBoostStreak);
}

void LobbyCraftManager::GetUnlockedCraftItems(const core::UniqueId& moduleFoundationId, int32_t moduleLevel,
                                              std::vector<core::UniqueId>& unlockItemsCache, int32_t maxCount) {
  // One item serves all checks, so each call overwrites the module and level of the call before.
  // Both have to be set before IsUnlocked is asked below.
  auto& module = *_fakeModuleItem->GetComponent<ShelterModuleComponent>();
  module.ShelterModuleFoundationId = moduleFoundationId;
  module.CurrentLevel = moduleLevel;
  std::vector<items::Item*> unlockItems{_fakeModuleItem.get()};
  items::Item* accountItem =
      _accountContext ? _accountContext->GetOrCreateAccountItemCachedOneFrameMightHaveConsequencesOrNot() : nullptr;
  if (accountItem) unlockItems.push_back(accountItem);

  std::vector<const CraftRecipeData*> recipes;
  for (const CraftBenchDto& bench : GetCraftBenches()) {
    const CraftRecipeData* recipe = GetCraftRecipeData(bench.CraftRecipeDataId);
    // The level has to match exactly: for moduleLevel 2, a recipe with MinLevel 1 is left out,
    // because it belongs to the list of level 1.
    if (recipe && recipe->ShowInModuleScreen &&
        recipe->MainBuiltLeveledShelterModule.ShelterModuleFoundationId == moduleFoundationId &&
        recipe->MainBuiltLeveledShelterModule.MinLevel == moduleLevel && recipe->IsUnlocked(unlockItems))
      recipes.push_back(recipe);
  }
  // Recipes with an order number below 1 go last: 0, 2, 1 become 1, 2, 0. The stable sort keeps
  // the order of the benches among equal numbers.
  std::ranges::stable_sort(recipes, {}, [](const CraftRecipeData* recipe) {
    return recipe->OrderNumber < 1 ? std::numeric_limits<int32_t>::max() : recipe->OrderNumber;
  });
  for (const CraftRecipeData* recipe : recipes) {
    for (const items::ItemAsResource& output : recipe->Outputs) {
      // Templates that the caller has passed in are not repeated, but they count towards the
      // limit: with one entry already there and a maxCount of 3, at most two are added.
      if (std::ranges::find(unlockItemsCache, output.ItemTemplateId) != unlockItemsCache.end()) continue;
      unlockItemsCache.push_back(output.ItemTemplateId);
      if (maxCount >= 1 && unlockItemsCache.size() == static_cast<size_t>(maxCount)) return;
    }
  }
}

// --- Operations of the player

const CraftBenchDto* LobbyCraftManager::FindBenchToUse(const core::UniqueId& craftBenchId) const {
  const CraftBenchDto* bench = GetCraftBench(craftBenchId);
  if (!bench) kLog.Error("Can't find bench with id={craftBenchId}", craftBenchId);
  return bench;
}

bool LobbyCraftManager::PublishBench(const std::optional<CraftBenchDto>& bench,
                                     const core::UniqueId& craftRecipeDataId) {
  // A response can arrive without a bench. There is then no id to publish, and the caller learns
  // of it from the return value.
  if (!bench) {
    kLog.Error("No craft bench in response (CraftRecipeDataId={CraftRecipeDataId})", craftRecipeDataId);
    return false;
  }
  _eventManager.Publish(CraftBenchUpdatedEventArgs(bench->Id));
  return true;
}

// The arguments are taken by value, because the caller's own may be gone while the task waits.
engine::Task<LobbyCraftManager::OperationResult> LobbyCraftManager::StartCraft(
    core::UniqueId craftBenchId, std::vector<core::UniqueId> selectedItems, int32_t stackableMultiplier) {
  const CraftBenchDto* bench = FindBenchToUse(craftBenchId);
  if (!bench) co_return OperationResult();
  // The bench pointer is used only up to here. The benches may be replaced during the wait, so the
  // code after it takes the recipe id from the request.
  const auto request = std::make_shared<StartCraftOperationRequest>(bench->CraftRecipeDataId, std::move(selectedItems),
                                                                    stackableMultiplier);
  OperationResult result = co_await _itemsOperationProcessor.ExecuteAsync(request);
  if (const auto* response = engine::As<StartCraftOperationResponse>(result.Response.get())) {
    // The return value is ignored: the caller gets the operation's result even if the response has
    // no bench.
    PublishBench(response->StartCraftResultDto.CraftBenchDto, request->CraftRecipeDataId);
  } else {
    kLog.Error("Can't start craft (CraftRecipeDataId={CraftRecipeDataId};ErrorInfo={ErrorInfo})",
               request->CraftRecipeDataId, result.ErrorInfo.ErrorCode);
  }
  co_return result;
}

engine::Task<bool> LobbyCraftManager::BoostCraft(core::UniqueId craftBenchId) {
  const CraftBenchDto* bench = FindBenchToUse(craftBenchId);
  if (!bench) co_return false;
  const auto request = std::make_shared<BoostCraftRecipeOperationRequest>(bench->CraftRecipeDataId);
  const OperationResult result = co_await _itemsOperationProcessor.ExecuteAsync(request);
  // Unlike in StartCraft, a response without a bench gives the caller a failure, since
  // PublishBench then returns false.
  if (const auto* response = engine::As<BoostCraftRecipeOperationResponse>(result.Response.get()))
    co_return PublishBench(response->CraftBenchDto, request->CraftRecipeDataId);
  kLog.Error("Can't boost craft (CraftRecipeDataId={CraftRecipeDataId};ErrorInfo={ErrorInfo})",
             request->CraftRecipeDataId, result.ErrorInfo.ErrorCode);
  co_return false;
}

engine::Task<LobbyCraftManager::OperationResult> LobbyCraftManager::TakeCraftResults(core::UniqueId craftRecipeId) {
  // The parameter is the id of a recipe, not of a bench, so no bench is looked up first.
  const auto request = std::make_shared<TakeCraftResultOperationRequest>(craftRecipeId);
  OperationResult result = co_await _itemsOperationProcessor.ExecuteAsync(request);
  const auto* response = engine::As<TakeCraftResultOperationResponse>(result.Response.get());
  // A response without a bench is logged like a failed operation, but the caller still gets the
  // complete result.
  if (response && response->TakeCraftResultDto.CraftBenchDto) {
    _eventManager.Publish(CraftBenchUpdatedEventArgs(response->TakeCraftResultDto.CraftBenchDto->Id));
  } else {
    kLog.Error("Can't take craft result (CraftRecipeDataId={CraftRecipeDataId};ErrorInfo={ErrorInfo})", craftRecipeId,
               result.ErrorInfo.ErrorCode);
  }
  co_return result;
}

}  // namespace meta
