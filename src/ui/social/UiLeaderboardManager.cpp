/*
 * Fetches rankings and other players' equipment through the operation processor and keeps the
 * answers in two caches. Both getters are coroutines that follow one path: look in the cache,
 * otherwise send a request through Ask, then turn the response into an answer and store it. A
 * failed request leaves no cache entry, so the next call asks again. The nickname event empties
 * the ranking cache but not the equipment cache, whose objects are handed out as plain pointers.
 */
#include "ui/social/UiLeaderboardManager.h"

#include "core/events/EventManager.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/model/IdProvider.h"
#include "items/model/SessionItemsManager.h"
#include "items/operations/moving/GetEquipmentForAccountOperation.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/account/AccountEvents.h"
#include "meta/operations/GetLeaderboardTopOperation.h"

namespace ui {

// The equipment of another player. Its items are kept apart from the player's own, which may have the same ids.
struct UiLeaderboardManager::Outfit {
  Outfit(const items::IItemTemplatesRepository& itemTemplates, const items::IEquipmentSettingsRepository& settings,
         const items::EquipmentDto& dto)
      : Items(itemTemplates, Ids, false), Equipment(items::EquipmentFactory::CreateEquipment(Items, settings, dto)) {}

  // The order of these members matters. Items is built with Ids, and Equipment is built with
  // Items, so they have to be created in this order and destroyed in reverse.
  items::IdProvider Ids;
  items::SessionItemsManager Items;
  std::unique_ptr<items::Equipment> Equipment;
};

UiLeaderboardManager::UiLeaderboardManager(items::IItemsOperationProcessor& itemsOperationProcessor,
                                           const items::IItemTemplatesRepository& itemTemplatesRepository,
                                           const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                                           core::EventManager& eventManager)
    : _itemsOperationProcessor(itemsOperationProcessor),
      _itemTemplatesRepository(itemTemplatesRepository),
      _equipmentSettingsRepository(equipmentSettingsRepository),
      _eventManager(eventManager) {
  // The key this lets the destructor remove the subscription.
  _eventManager.Subscribe<meta::AccountNicknameChangedEventArgs>([this](const auto&) { ClearLeaderboardCache(); },
                                                                 this);
}

UiLeaderboardManager::~UiLeaderboardManager() {
  // Running requests use the caches and references of this object, so they have to end before the
  // members are destroyed.
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

engine::Task<UiLeaderboardManager::LeaderboardAnswer> UiLeaderboardManager::GetLeaderboard(
    items::LeaderboardType leaderboardType) {
  LeaderboardAnswer answer;
  if (const auto* cached = _leaderboardsCache.Find(leaderboardType)) {
    // Shares the ranking with the cache, so an answer stays valid even if the cache is cleared
    // while the caller still uses it.
    answer.Leaderboard = *cached;
    co_return answer;
  }
  const auto request = std::make_shared<meta::GetLeaderboardTopOperationRequest>();
  request->Type = leaderboardType;
  const items::IItemsOperationProcessor::OperationResult result = co_await Ask(request);
  answer.ErrorInfo = result.ErrorInfo;
  // Without a response of the expected type, the ranking stays null and the error information
  // tells the caller why.
  if (const auto* response = engine::As<meta::GetLeaderboardTopOperationResponse>(result.Response.get())) {
    answer.Leaderboard = std::make_shared<const Leaderboard>(response->Top, response->MyRating);
    _leaderboardsCache.Set(leaderboardType, answer.Leaderboard);
  }
  co_return answer;
}

engine::Task<UiLeaderboardManager::EquipmentAnswer> UiLeaderboardManager::GetEquipment(core::UniqueId accountId) {
  EquipmentAnswer answer;
  if (const auto* cached = _equipmentsCache.Find(accountId)) {
    answer.Success = true;
    // A plain pointer into the cache. It stays valid because entries of this cache are not removed
    // while the manager lives.
    answer.Equipment = (*cached)->Equipment.get();
    co_return answer;
  }
  const auto request = std::make_shared<items::GetEquipmentForAccountOperationRequest>(accountId);
  const items::IItemsOperationProcessor::OperationResult result = co_await Ask(request);
  answer.ErrorInfo = result.ErrorInfo;
  const auto* response = engine::As<items::GetEquipmentForAccountOperationResponse>(result.Response.get());
  // Success depends on the response alone. A response without equipment gives Success with a null
  // pointer, and nothing is cached for that account.
  answer.Success = response != nullptr;
  if (!response || !response->EquipmentDto) co_return answer;
  std::unique_ptr<Outfit>& outfit = _equipmentsCache[accountId];  // of two answers for one account, the first counts
  if (!outfit)
    outfit = std::make_unique<Outfit>(_itemTemplatesRepository, _equipmentSettingsRepository, *response->EquipmentDto);
  answer.Equipment = outfit->Equipment.get();
  co_return answer;
}

// Turns a cancelled operation into a result without a response, so both getters treat it like a
// failed request and no exception reaches their callers.
engine::Task<items::IItemsOperationProcessor::OperationResult> UiLeaderboardManager::Ask(
    items::ItemOperationPtr request) {
  items::IItemsOperationProcessor::OperationResult result;
  try {
    result = co_await _itemsOperationProcessor.ExecuteAsync(request);
  } catch (const engine::TaskCancelled&) {
    // An operation that waited behind a refused one never gets an answer.
  }
  co_return result;
}

}  // namespace ui
