/*
 * Books the result of a finished raid on the player's account. Handle first makes sure that the
 * result belongs to the current session and that this session is still open, then closes it and
 * goes through the steps in a fixed order: counters, leaderboards, currencies, notifications,
 * equipment, experience and quests. The steps share the account context and the parameter with the
 * raid's result. Loot is found by comparing the equipment after the raid with the ids known from
 * before, so the old ids have to be gathered before the equipment is replaced.
 */
#include "meta/session/AccountFinishedSessionHandler.h"

#include <unordered_set>

#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "items/account/ILeaderboardManager.h"
#include "items/account/LeaderboardAccountCounters.h"
#include "items/components/StackableComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/dto/ItemIdCollisionResolver.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/events/CurrencyEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/Requirement.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountManagerUtils.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/mailbox/DeathGiftData.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "meta/quests/QuestManagerUtils.h"

namespace meta::AccountFinishedSessionHandler {

using core::UniqueId;
using items::CounterType;
using items::LeaderboardType;
using Parameter = AccountFinishedSessionParameter;

namespace {

const engine::Logger kLog = engine::Logger::Get("AccountFinishedSessionHandler");

// Called before the parameters are checked, so refused results are logged too. The session number
// is the one before Handle adds 1 for this session.
void LogInformation(const Account& account, const Parameter& parameter) {
  const int64_t sessionNumber = account.GetCounters().GetValue(CounterType::SessionNumber);
  kLog.Info(
      "Account finishing session (sessionId={sessionId};sessionNumber={sessionNumber};accountLevel={accountLevel};"
      "credits={credits};battleResult={battleResult})",
      parameter.SessionId, sessionNumber, account.GetLevel(),
      items::CurrencyTypeUtils::GetCurrencyAmount(account, items::CurrencyType::Zazoru), parameter.BattleResult);
  kLog.Info(
      "Detailed session experience (sessionId={sessionId};sessionNumber={sessionNumber};accountLevel={accountLevel};"
      "earnedExperience={earnedExperience};lootPriceCollected={LootPriceCollected})",
      parameter.SessionId, sessionNumber, account.GetLevel(), parameter.EarnedExperience,
      parameter.Statistics.LootPriceCollected);
  if (parameter.KillerInfo)
    kLog.Info(
        "Detailed killer info (sessionId={sessionId};sessionNumber={sessionNumber};accountLevel={accountLevel};"
        "killerInfo={killerInfo})",
        parameter.SessionId, sessionNumber, account.GetLevel(), parameter.KillerInfo->ToString());
}

// With false, Handle stops before it changes the account. The session must exist, have the same id
// and not be closed yet. A session with a requested cancelation still passes, and Handle then
// completes the cancelation.
bool CheckParameters(const std::optional<SessionInformation>& session, const Parameter& parameter) {
  if (!session) {
    kLog.Error("No current session");
    return false;
  }
  // A late result of another raid must not be booked on the current session.
  if (session->SessionId != parameter.SessionId) {
    kLog.Error(
        "Tried to finish incorrect session (expectedSessionId={expectedSessionId};actualSessionId={actualSessionId})",
        session->SessionId, parameter.SessionId);
    return false;
  }
  // A session that has only started has lost the report that the player has connected: its result counts all the same.
  if (session->State == SessionState::CancelationCompleted || session->State == SessionState::Finished) {
    // Handle sets one of these two states itself, so the same result sent twice is refused the
    // second time and isn't counted double.
    kLog.Error("Tried to finish session in incorrect state (state={state})", session->State);
    return false;
  }
  return true;
}

// Adds the same values to two sets of counters: the leaderboard counters, which can be reset, and
// the permanent ones, which are left out of that reset.
void UpdateCounters(items::AccountCounters& counters, const BattlePlayerStatistics::Data& statistics) {
  auto& weekly = counters.GetOrCreateCounters<items::LeaderboardAccountCounters>();
  // The reset comes before the additions; the other way round it could wipe out what this raid has
  // just added.
  items::LeaderboardAccountCountersUtils::ResetCountersIfNeeded(weekly);
  // Fractions are cut off for each raid and not carried over: two raids with a distance of 1.6 add
  // 1 each, so 2 and not 3.
  const std::pair<CounterType, int64_t> achievements[] = {
      {CounterType::KilledEntities, statistics.KilledEntities},
      {CounterType::DistancePassed, engine::TruncToInt64(statistics.DistancePassed)},
      {CounterType::LootCollected, statistics.LootCollected},
      {CounterType::LootPriceCollected, statistics.LootPriceCollected},
      {CounterType::LootWeightCollected, engine::TruncToInt64(statistics.LootWeightCollected)}};
  for (const auto& [counterType, value] : achievements) {
    weekly.AddToValue(counterType, value);
    counters.AddToValue<items::PermanentAccountCounters>(counterType, value);
  }
}

// The rule for leaderboards is written as a requirement on items, so the account is presented as a
// list with one item, the account item. Without that item the account is not in the leaderboards.
bool IsInLeaderboards(AccountContext& accountContext) {
  items::Item* accountItem = accountContext.GetOrCreateAccountItemCachedOneFrameMightHaveConsequencesOrNot();
  const auto& filter =
      accountContext.GetRepositories().GameplayConstants.GetData().LeaderboardSettings.LeaderboardAvailability;
  return accountItem && items::IsMet(filter, {&accountItem, 1});
}

// Sets the account's stacks of currencies to what is left of them after the session, and removes those that are used
// up.
void ApplyCurrencyChanges(AccountContext& accountContext,
                          const std::optional<std::vector<items::ItemDto>>& currencies) {
  // A missing list is an error and leaves the money alone. An empty list is valid and means that
  // nothing is left, so all stacks are removed.
  if (!currencies) {
    kLog.Error("Null session currencies");
    return;
  }
  // Holds pointers into the given list, which outlives the map. It is filled completely before the
  // first stack is touched, so a duplicate id ends the function with all stacks unchanged.
  engine::OrderedMap<UniqueId, const items::ItemDto*> left;
  for (const items::ItemDto& currency : *currencies)
    if (!left.Add(currency.Id, &currency)) {
      kLog.Error("Duplcate currency (itemId={itemId})", currency.Id);
      return;
    }
  // The loop runs over a list of its own, so removing items from their containers doesn't disturb
  // it. Only stacks that the account owns are visited: an id in the session's list that matches
  // none of them has no effect.
  const std::vector<items::Item*> owned = accountContext.Account().GetCurrencies();
  for (items::Item* item : owned) {
    const items::ItemDto* const* dto = left.Find(item->Id());
    if (!dto) {
      // The stack has to leave both its container and the items manager. Example: the account owns
      // stacks A and B and the list names only B; A is removed here, and B takes over the listed
      // data below.
      item->Parent()->Container()->RemoveItem(*item);
      accountContext.ItemsManager().Remove(item->Id());
    } else {
      item->GetComponent<items::StackableComponent>()->ApplyDto(
          (*dto)->AdditionalData.value_or(items::ItemDtoAdditionalDataContainer()));  // a stack of one coin has no data
    }
  }
}

// Adds the item if it is loot. Else it can be a bag with loot inside; weapons keep the modules that they have got.
void AddLoot(const items::Item& item, const std::unordered_set<UniqueId>& nonLoot, std::vector<UniqueId>& ids) {
  // Loot is added as a whole, without a look inside, so its contents don't get ids of their own in
  // the list. Only items that aren't loot are searched, at any depth.
  if (!nonLoot.contains(item.Id()))
    ids.push_back(item.Id());
  else if (item.IsInspectable())
    for (const items::Item& inside : item.Container()->GetItems(false)) AddLoot(inside, nonLoot, ids);
}

// In the first group of slots only the contents are tested, never the container itself; in the
// second group the item in the slot is tested too. Example for the second group: bag 2 was worn
// before the raid and now holds item 3, which was bought, and item 4, which is new. Bag 2 and item
// 3 are known, so the result is just 4.
std::vector<UniqueId> GatherLootedItemsIds(const items::Equipment& equipment,
                                           const std::unordered_set<UniqueId>& nonLoot) {
  const auto& settings = equipment.Settings().MoveItemsToInventoryAfterSessionSettings;
  std::vector<UniqueId> ids;
  const auto add = [&](const items::Item& item) { AddLoot(item, nonLoot, ids); };
  for (const items::EquipmentSlotType slotType : settings.SlotsWithContainers)
    if (const items::Item* container = equipment.GetItemFromSlot(slotType))
      for (const items::Item& item : items::ItemsEnumerable(container->Container(), false)) add(item);
  for (const items::EquipmentSlotType slotType : settings.SlotsWithItems)
    if (const items::Item* item = equipment.GetItemFromSlot(slotType)) add(*item);
  return ids;
}

// Replaces the equipment according to the battle result, then notes which items are loot and adds
// the insurance missions. Both of these need the new equipment, and loot also needs the ids from
// before the change.
void UpdateEquipment(AccountContext& accountContext, const Parameter& parameter) {
  const AccountContext::Repositories& repositories = accountContext.GetRepositories();
  core::ILoadableRepositoryManager& manager = repositories.LoadableRepositoryManager;
  items::IdProvider idProvider;
  items::ItemIdCollisionResolver resolver(accountContext.ItemsManager(), idProvider);

  std::vector<items::Item*> equipped;
  // Must run before the switch below: afterwards the account has its new equipment, and the
  // player's old items could no longer be told from loot.
  accountContext.Account().GetEquipment()->GatherItems(equipped, true);
  std::unordered_set<UniqueId> nonLoot;
  for (const items::Item* item : equipped) nonLoot.insert(item->Id());
  // Bought items were not worn before the raid, but they are no loot either.
  if (parameter.BoughtItemIds) nonLoot.insert(parameter.BoughtItemIds->begin(), parameter.BoughtItemIds->end());

  switch (parameter.BattleResult) {
    case BattleResultType::EscapedSuccessfully:
    case BattleResultType::EscapedTooEarly:
      // Counted for both kinds of escape, and not for a death or a lost signal.
      accountContext.Account().Counters().AddToValue(CounterType::SessionSurvivedCount, 1);
      EquipmentManagerUtils::UpdateEquipmentAfterMatch(parameter.EquipmentAfterSession, accountContext, resolver,
                                                       manager);
      break;
    case BattleResultType::Died:
    case BattleResultType::LostSignal: {
      const items::EquipmentDto newLoadout = EquipmentManagerUtils::LoseEquipment(
          parameter.BattleResult == BattleResultType::LostSignal, parameter.EquipmentAfterSession, accountContext,
          manager, repositories.DefaultEquipment, resolver,
          *manager.GetRepository<items::IEquipmentSettingsRepository>(), repositories.ItemTemplates);
      // After a loss the player can get items that weren't there before. They are part of the new
      // loadout and not found in the raid, so they must not be taken for loot.
      if (newLoadout.Items)
        for (const items::ItemDto& item : *newLoadout.Items) nonLoot.insert(item.Id);
      break;
    }
    default:
      kLog.Error("Not supported battle result {BattleResult}! Default equipment assigned!", parameter.BattleResult);
      EquipmentManagerUtils::GiveDefaultEquipment(accountContext, manager, repositories.DefaultEquipment, resolver);
      // Leaves the function, so with an unsupported result no loot is noted and no insurance
      // missions are added.
      return;
  }
  // Fetched only now, since the switch above has changed the equipment.
  const items::Equipment& equipment = *accountContext.Account().GetEquipment();
  accountContext.SetMoveItemsToInventoryAfterSessionIds(GatherLootedItemsIds(equipment, nonLoot));
  // Missing states are treated as an empty list. The local copy keeps them alive for the call
  // below.
  const std::vector<items::ItemDto> lastSeen = parameter.LastSeenItemsStates.value_or(std::vector<items::ItemDto>());
  GlobalMapMissionManagerUtils::AddInsuranceMissions(
      {parameter.MapName, parameter.SessionId, accountContext.CurrentSession->SessionDuration}, lastSeen,
      parameter.EquipmentBeforeSession, equipment, accountContext);
}

}  // namespace

// Reads its values from the counters, so it has to run after UpdateCounters. The context is held
// by a shared pointer and stays alive while the task waits, but the leaderboard manager is only a
// reference and has to outlive the task.
engine::Task<> ReportToLeaderboards(std::shared_ptr<AccountContext> accountContext,
                                    items::ILeaderboardManager& leaderboardManager) {
  if (!IsInLeaderboards(*accountContext)) co_return;
  constexpr std::pair<LeaderboardType, CounterType> kLeaderboards[] = {
      {LeaderboardType::DistancePassed, CounterType::DistancePassed},
      {LeaderboardType::KilledEntities, CounterType::KilledEntities},
      {LeaderboardType::LootPriceCollected, CounterType::LootPriceCollected},
      {LeaderboardType::LootWeightCollected, CounterType::LootWeightCollected}};
  const Account& account = accountContext->Account();
  for (const auto& [leaderboard, counterType] : kLeaderboards) {
    // This is the sum in the leaderboard counters, not the value of the last raid: 300 from before
    // and 50 from this raid are sent as 350.
    const int64_t value = account.GetCounters().GetValue<items::LeaderboardAccountCounters>(counterType);
    // Values of 0 are not sent, so a player without any result gets no entry from here. The boards
    // are updated one after another, each waiting for the one before.
    if (value > 0) co_await leaderboardManager.SetValue(leaderboard, account.GetId(), value);
  }
}

// Returns nothing if the result is refused, otherwise the outcome of the experience update. The
// shared pointers keep the context and the parameter alive across the wait for the leaderboards.
engine::Task<std::optional<UpdateExperienceResult>> Handle(std::shared_ptr<AccountContext> accountContext,
                                                           std::shared_ptr<const Parameter> parameter,
                                                           items::ILeaderboardManager& leaderboardManager) {
  Account& account = accountContext->Account();
  LogInformation(account, *parameter);
  if (!CheckParameters(accountContext->CurrentSession, *parameter)) co_return std::nullopt;
  SessionState& state = accountContext->CurrentSession->State;
  // The state is a reference into the current session, so this closes the session itself. It
  // happens before the first wait, so that a second result for the same session is refused even
  // while this call is suspended.
  state = state == SessionState::CancelationRequested ? SessionState::CancelationCompleted : SessionState::Finished;
  account.Counters().AddToValue(CounterType::SessionNumber, 1);

  UpdateCounters(account.Counters(), parameter->Statistics);
  const engine::Task<> reporting = ReportToLeaderboards(accountContext, leaderboardManager);
  // The steps below start only after the leaderboards are done. Until then the account has its new
  // counters, but still the old currencies, equipment and experience.
  co_await reporting;

  ApplyCurrencyChanges(*accountContext, parameter->SessionCurrencies);
  accountContext->UpdateNotifications(parameter->Notifications, parameter->RemovedNotifications);
  UpdateEquipment(*accountContext, *parameter);
  // The result is kept until the end, as quests and events still have to be handled. A missing
  // list of skill experience counts as an empty one.
  UpdateExperienceResult result = AccountManagerUtils::UpdateExperience(
      parameter->EarnedExperience.GetOverallExperience(), account, accountContext->ExperienceCalculator(),
      parameter->SkillsExperience.value_or(std::vector<SkillExperienceEarned>()));
  // Comes after the equipment and the experience, so the quests meet the account as the raid has
  // left it.
  QuestManagerUtils::UpdateQuestsProgress(*accountContext, parameter->QuestStates, false);
  // Has to stand before ProcessEvents: no other call in this function would handle the event
  // afterwards.
  accountContext->PublishEvent(PlayerFinishedMatchGiftEventArgs(parameter->BattleResult));
  accountContext->ProcessEvents();
  co_return result;
}

}  // namespace meta::AccountFinishedSessionHandler
