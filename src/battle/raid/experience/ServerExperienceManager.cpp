/*
 * Collects what each player does in a raid and turns it into experience at the end. PlayerJoined
 * opens a player's entry in _statistics; item events and the Handle calls then add to it, and
 * calls for a player without an entry change nothing. Items pass through two maps: picked up
 * first, then took out, which accepts an item only when the first map has it.
 * GetFinalEarnedExperience calculates the result from the entry and erases it, so
 * GetSkillsExperience has to be called before it.
 */
#include "battle/raid/experience/ServerExperienceManager.h"

#include "battle/raid/experience/PlayerSessionExperienceCalculator.h"
#include "battle/raid/experience/SkillExperienceCalculator.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "items/account/AccountComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"

namespace battle {

using core::UniqueId;
using items::Item;
using meta::BattleResultType;
using meta::FinishedBattleResult;

namespace {

const engine::Logger kLog = engine::Logger::Get("ServerExperienceManager");

// Handed to the config manager by RegisterConfigVars. HandleItemUsage reads it without a null
// check, so registration has to come before the first reported usage.
core::ConfigVar* _debugLogs;

// Counts an item that the player has picked up, unless it is already counted or gives no experience.
void AddPickedUp(PlayerSessionStatistics& statistics, const Item& item) {
  // The first entry wins. An item dropped and taken again keeps its first values, and an item with
  // an entry of zeros stays at zero. The quantity is the one at the moment of counting; later
  // changes of the stack don't update it.
  const auto* experience = item.GetComponent<items::ExperienceComponent>();
  if (!experience || statistics.ItemsPickedUpExperience.Has(item.Id())) return;
  statistics.ItemsPickedUpExperience.Set(item.Id(), {experience->PickUpExperience(), experience->TakeOutExperience(),
                                                     items::ItemUtils::GetQuantity(item)});
}

// Counts a container's items, without those in containers that the player hasn't searched.
void AddInspectedContent(PlayerSessionStatistics& statistics, const Item& container,
                         const items::IItemStatusProvider* itemStatusProvider) {
  // Items without a container end the recursion.
  if (!container.IsContainer()) return;
  for (const Item& item : container.Container()->GetItems(false)) {
    // The nested container itself is counted even when it hasn't been searched; only its content
    // waits for the search. When the player later inspects it, HandleItemInspected comes back here
    // for the rest.
    AddPickedUp(statistics, item);
    if (items::ItemUtils::IsInspected(item, itemStatusProvider))
      AddInspectedContent(statistics, item, itemStatusProvider);
  }
}

// Copies the entries of an item and of everything inside it from the picked up map to the took out
// map. An item the player brought along has zeros there, so taking it out again earns nothing, and
// an item that was never counted is left out.
void AddTookOut(PlayerSessionStatistics& statistics, const Item& item) {
  const auto add = [&statistics](const UniqueId& itemId) {
    if (const ItemExperienceData* pickedUp = statistics.ItemsPickedUpExperience.Find(itemId))
      statistics.ItemsTookOutExperience.Set(itemId, *pickedUp);
  };
  add(item.Id());
  if (!item.IsContainer()) return;
  // The nested items come from GetItems(true), so there is no recursion here, unlike in
  // AddInspectedContent, which has to stop at containers that aren't searched.
  for (const Item& inside : item.Container()->GetItems(true)) add(inside.Id());
}

// The early return flag matters only for an escape; a death or a lost signal gives the same result
// with either value.
BattleResultType ResultOf(FinishedBattleResult result, bool isEarlyReturn) {
  switch (result) {
    case FinishedBattleResult::Escaped:
      return isEarlyReturn ? BattleResultType::EscapedTooEarly : BattleResultType::EscapedSuccessfully;
    case FinishedBattleResult::Died:
      return BattleResultType::Died;
    case FinishedBattleResult::LostSignal:
      return BattleResultType::LostSignal;
  }
  // Reached only for a value outside the three cases. There is no default label, so a compiler can
  // warn when the enum gets a new value.
  throw engine::OutOfRange("battleResult");
}

}  // namespace

void ServerExperienceManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_debugLogs, {"item_usage_experience_system.debug_logs", "false",
                                      "Enables logging of item usage experience system"});
}

ServerExperienceManager::ServerExperienceManager(
    BattleSession& battleSession, core::EventManager& eventManager,
    const ServerSessionQuestManager& sessionQuestManager,
    const meta::ILevelProgressSettingsDataRepository& levelProgressSettingsDataRepository,
    const meta::ISkillDataRepository& skillDataRepository,
    const items::IItemTemplatesRepository& itemTemplatesRepository)
    : _battleSession(battleSession),
      _eventManager(eventManager),
      _sessionQuestManager(sessionQuestManager),
      _settings(levelProgressSettingsDataRepository.GetData()),
      _skillDataRepository(skillDataRepository),
      _itemTemplatesRepository(itemTemplatesRepository) {}

void ServerExperienceManager::Start() {
  // All subscriptions use this as their key, and the lambdas capture it. Dispose removes them by
  // the same key, which has to happen before the manager is destroyed, or an event would call into
  // a dead object.
  _eventManager.Subscribe<items::ItemInspectedEventArgs>(
      [this](const items::ItemInspectedEventArgs& eventArgs) { HandleItemInspected(eventArgs); }, this);
  _eventManager.Subscribe<items::ItemTakenServerOnlyEventArgs>(
      [this](const items::ItemTakenServerOnlyEventArgs& eventArgs) { HandleItemTaken(eventArgs); }, this);
  // The split-off stack gets an entry of zeros when its source is counted. For example, a player
  // picks up 60 units and splits off 20: the 60 are already counted, so the new stack must not
  // earn again when somebody moves it.
  _eventManager.Subscribe<items::ItemSplitOffEventArgs>(
      [this](const items::ItemSplitOffEventArgs& eventArgs) { CountWith(eventArgs.SourceItemId, eventArgs.ItemId); },
      this);
  // Here the units go into the destination. If the source was counted and the destination wasn't,
  // the destination gets zeros, so that picking it up later doesn't count the same units twice.
  _eventManager.Subscribe<items::ItemStackedEventArgs>(
      [this](const items::ItemStackedEventArgs& eventArgs) {
        CountWith(eventArgs.SourceItemId, eventArgs.DestinationItemId);
      },
      this);
}

void ServerExperienceManager::Dispose() {
  _eventManager.UnsubscribeByKey(this);
}

// --- During the raid

void ServerExperienceManager::PlayerJoined(int32_t playerId, const items::Equipment& equipment) {
  PlayerSessionStatistics statistics;
  // Kept as double and subtracted from the clock at the end to get the survived seconds.
  statistics.PlayerJoinTime = engine::FrameClock::Get().Time();
  std::vector<Item*> broughtItems;
  equipment.GatherItems(broughtItems, true);
  // Entries of zeros block AddPickedUp for these items, so dropping and retaking one's own gear
  // earns nothing. Items without an experience component need no entry, because AddPickedUp skips
  // them anyway.
  for (const Item* item : broughtItems)
    if (item->HasComponent<items::ExperienceComponent>()) statistics.ItemsPickedUpExperience.Set(item->Id(), {});
  _statistics.Set(playerId, std::move(statistics));
}

void ServerExperienceManager::HandleItemTaken(const items::ItemTakenServerOnlyEventArgs& eventArgs) {
  // Both lookups can fail: the player may have no entry, and the item may no longer be in the
  // items manager. Either way nothing is counted.
  PlayerSessionStatistics* statistics = _statistics.Find(eventArgs.PlayerId);
  const Item* item = statistics ? _battleSession.ItemsManager().Find(eventArgs.ItemId) : nullptr;
  if (item) AddPickedUp(*statistics, *item);
}

void ServerExperienceManager::CountWith(const UniqueId& countedItemId, const UniqueId& itemId) {
  // The events are handled without a player id, so all players are checked. Each one is decided by
  // their own map: the new stack is closed only for players who have counted the source and may
  // still earn for the others.
  for (auto& [playerId, statistics] : _statistics) {
    auto& counted = statistics.ItemsPickedUpExperience;
    if (counted.Has(countedItemId) && !counted.Has(itemId)) counted.Set(itemId, {});
  }
}

void ServerExperienceManager::HandleItemInspected(const items::ItemInspectedEventArgs& eventArgs) {
  // The player id is optional in the event; an inspection without one isn't counted for anybody.
  PlayerSessionStatistics* statistics = eventArgs.PlayerId ? _statistics.Find(*eventArgs.PlayerId) : nullptr;
  if (!statistics) return;
  // Counts before the checks below, so inspecting a container that lies in the world also raises
  // the number, although its content isn't picked up.
  ++statistics->ItemsInspectedCount;
  const Item* container = _battleSession.ItemsManager().Find(eventArgs.ItemId);
  const items::Equipment* equipment = _battleSession.GetPlayerEquipment(*eventArgs.PlayerId);
  // Only content of a container that the player carries counts as picked up. Items in a container
  // elsewhere are counted by HandleItemTaken, once they are taken.
  if (container && equipment && equipment->ContainsItem(container->Id()))
    AddInspectedContent(*statistics, *container, _battleSession.GetItemStatusProvider(*eventArgs.PlayerId));
}

int32_t ServerExperienceManager::HandleHumanPlayerKilled(int32_t killerPlayerId, int32_t victimLevel) {
  PlayerSessionStatistics* statistics = _statistics.Find(killerPlayerId);
  if (!statistics) return 0;
  // The level is stored, not the experience. The return value is the experience of this one kill,
  // for the caller; it isn't added to the statistics.
  statistics->HumanPlayersKilledLevel.push_back(victimLevel);
  const int32_t experience = PlayerSessionExperienceCalculator::GetExperienceForPlayerLevel(_settings, victimLevel);
  return PlayerSessionExperienceCalculator::ExperienceOf(static_cast<float>(experience),
                                                         _settings.ExpHumanPlayerMultiplier);
}

int32_t ServerExperienceManager::HandleAIPlayerKilled(int32_t killerPlayerId, int32_t experienceForKill) {
  PlayerSessionStatistics* statistics = _statistics.Find(killerPlayerId);
  if (!statistics) return 0;
  // For AI players the experience before the multiplier is stored, while the returned value
  // includes ExpAIPlayerMultiplier.
  statistics->AIPlayersKilledExperience.push_back(experienceForKill);
  return PlayerSessionExperienceCalculator::ExperienceOf(static_cast<float>(experienceForKill),
                                                         _settings.ExpAIPlayerMultiplier);
}

void ServerExperienceManager::HandlePlayerSprinted(int32_t playerId, float seconds) {
  if (PlayerSessionStatistics* statistics = _statistics.Find(playerId)) statistics->SprintTime += seconds;
}

void ServerExperienceManager::HandleHealthRestore(int32_t playerId, float health) {
  if (PlayerSessionStatistics* statistics = _statistics.Find(playerId)) statistics->HealthRestoreCount += health;
}

void ServerExperienceManager::HandleStatusRestore(int32_t playerId, items::BodyPartStatus status) {
  PlayerSessionStatistics* statistics = _statistics.Find(playerId);
  if (!statistics) return;
  // HasStatus adds 0 or 1, so a status that combines Jammed and Leaking raises both counters by
  // one.
  statistics->JammedRestoreCount += HasStatus(status, items::BodyPartStatus::Jammed);
  statistics->DisabledRestoreCount += HasStatus(status, items::BodyPartStatus::Disabled);
  statistics->LeakingRestoreCount += HasStatus(status, items::BodyPartStatus::Leaking);
}

void ServerExperienceManager::HandleStatusCause(int32_t playerId, items::BodyPartStatus status) {
  PlayerSessionStatistics* statistics = _statistics.Find(playerId);
  if (!statistics) return;
  statistics->JammedCauseCount += HasStatus(status, items::BodyPartStatus::Jammed);
  statistics->DisabledCauseCount += HasStatus(status, items::BodyPartStatus::Disabled);
  statistics->LeakingCauseCount += HasStatus(status, items::BodyPartStatus::Leaking);
}

void ServerExperienceManager::HandleItemUsage(int32_t playerId, const UniqueId& itemId, const UniqueId& itemTemplateId,
                                              const UniqueId& subItemTemplateId, int32_t count) {
  PlayerSessionStatistics* statistics = _statistics.Find(playerId);
  if (!statistics) return;
  UniqueId templateId = itemTemplateId;
  // Callers may leave the template id empty and give only the item's id. The item must then still
  // exist in the items manager; if it doesn't, the usage is dropped. A given template id needs no
  // lookup, so it also works for items that are already gone.
  if (templateId.IsEmpty()) {
    const Item* item = _battleSession.ItemsManager().Find(itemId);
    if (!item) return;
    templateId = item->TemplateId();
  }
  const int32_t newValue = statistics->ItemUsageStatistics.AddItemUsageStatistics(templateId, subItemTemplateId, count);
  if (_debugLogs->BoolValue())
    kLog.Debug(
        "Add item usage statistics "
        "(itemTemplateId={itemTemplateId};subItemTemplateId={subItemTemplateId};newValue={newValue};addValue={count})",
        templateId, subItemTemplateId, newValue, count);
}

// --- End of the raid

std::optional<std::vector<meta::SkillExperienceEarned>> ServerExperienceManager::GetSkillsExperience(
    int32_t playerId) const {
  const PlayerSessionStatistics* statistics = _statistics.Find(playerId);
  // Without an entry there is no result. This is also the case after GetFinalEarnedExperience has
  // erased it.
  if (!statistics) return std::nullopt;
  return SkillExperienceCalculator(_skillDataRepository, _itemTemplatesRepository)
      .Calculate(statistics->ItemUsageStatistics);
}

// Marks the items that were taken out, lets the calculator add up the parts, and only then chooses
// the battle result, because an early return depends on the total. The multiplier of that result
// determines the bonus. With no entry or no account item, only the battle result is filled in, and
// an escape then counts as successful.
meta::PlayerExperienceEarned ServerExperienceManager::GetFinalEarnedExperience(
    FinishedBattleResult finishedBattleResult, const items::Equipment* equipment, int32_t playerId) {
  PlayerSessionStatistics* statistics = _statistics.Find(playerId);
  if (!statistics) {
    kLog.Error("Can't find experience accumulator object (PlayerId={PlayerId})", playerId);
    return {.BattleResult = ResultOf(finishedBattleResult, false)};
  }
  std::vector<Item*> equippedItems;
  // Owns the account item, while equippedItems holds a plain pointer to it. It has to live until
  // IsEarlyReturn has run.
  items::ItemPtr accountItem;
  if (!TryGatherPlayerEquippedItems(playerId, equippedItems, accountItem))
    return {.BattleResult = ResultOf(finishedBattleResult, false)};

  // Subtracted as double and narrowed afterwards, so a large clock value doesn't cost precision.
  const auto survivedSeconds = static_cast<float>(engine::FrameClock::Get().Time() - statistics->PlayerJoinTime);
  // After an escape, the items of all slots are taken out. This has to come before
  // CalculateExperience, which reads the took out map.
  if (equipment && finishedBattleResult == FinishedBattleResult::Escaped) {
    for (int32_t slot = 0; slot < equipment->SlotsCount(); ++slot)
      if (const Item* item = equipment->GetItemFromSlot(slot)) AddTookOut(*statistics, *item);
  } else if (equipment) {
    // Without an escape only the safe stash and its content are kept, so only they count as taken
    // out.
    if (const Item* safeStash = equipment->GetItemFromSlot(items::EquipmentSlotType::SafeStash))
      AddTookOut(*statistics, *safeStash);
  }

  PlayerSessionExperienceCalculator calculator;
  calculator.CalculateExperience(*statistics, _settings, survivedSeconds);
  const int32_t total = calculator.CalculateTotalEarnedExperience();
  const BattleResultType result = ResultOf(finishedBattleResult, IsEarlyReturn(equippedItems, total, survivedSeconds));
  // A result without a multiplier in the settings gets 0 below.
  const float* multiplier = _settings.ExpBattleFinishedTypeMultiplier.Find(result);

  meta::PlayerExperienceEarned earned;
  earned.BattleResult = result;
  earned.BattleResultMultiplier = multiplier ? *multiplier : 0;
  earned.SurviveExperience = calculator.SurviveExperience();
  earned.HealingExperience = calculator.HealingExperience();
  earned.LootingExperience = calculator.LootingExperience();
  earned.BattleExperience = calculator.BattleExperience();
  earned.MobilityExperience = calculator.MobilityExperience();
  earned.TotalEarnedExperience = total;
  earned.ExperienceBonus = calculator.CalculateExperienceBonus(earned.BattleResultMultiplier);
  // Ends the counting for this player: later Handle calls and a second call of this method find no
  // entry.
  _statistics.Erase(playerId);
  kLog.Info("Player {PlayerId} earned {TotalExp} experience points in game session with result {BattleResultType}",
            playerId, earned.GetOverallExperience(), result);
  return earned;
}

// Collects the items that the early return filters are matched against. An account without
// equipment still succeeds, with the account item as the only entry.
bool ServerExperienceManager::TryGatherPlayerEquippedItems(int32_t playerId, std::vector<Item*>& equippedItems,
                                                           items::ItemPtr& accountItem) const {
  const meta::Account* account = _battleSession.GetPlayerAccount(playerId);
  if (!account) {
    kLog.Error("No account for player (playerId={playerId})", playerId);
    return false;
  }
  const items::AccountInfo info{
      .AccountLevel = account->GetLevel(),
      .Counters = &account->GetCounters(),
      .ActiveQuestIds = _sessionQuestManager.GetPlayerActiveQuestDataIds(playerId),
      .CompletedQuestDataIds = _sessionQuestManager.GetPlayerCompletedQuestDataIds(playerId),
      .ReadyToGiveRewardQuestDataIds = _sessionQuestManager.GetPlayerReadyToGiveRewardQuestDataIds(playerId)};
  // Level, counters and quests are packed into an item, because the filters accept only items.
  // That way a requirement can depend on the account as well as on the gear.
  accountItem = items::ItemUtils::CreateFakeAccountItem(info, &_battleSession.GameplayConstantsData(),
                                                        _battleSession.ItemsManager());
  if (!accountItem) {
    kLog.Error("Can't create account item (playerId={playerId})", playerId);
    return false;
  }
  if (const items::Equipment* equipment = account->GetEquipment()) equipment->GatherItems(equippedItems, false);
  equippedItems.push_back(accountItem.get());
  return true;
}

bool ServerExperienceManager::IsEarlyReturn(std::span<Item* const> equippedItems, int32_t totalExperience,
                                            float survivedSeconds) const {
  // The first entry whose requirement matches decides, even if it says no, so the order of the
  // settings matters. Entries without a requirement are skipped. Both limits must be missed: with
  // 200 experience and 420 seconds, 150 experience after 300 seconds is too early, but 150 after
  // 500 seconds or 250 after 300 isn't.
  for (const meta::EarlyReturnSettingsData& early : _settings.EarlyReturnSettings)
    if (early.UnlockRequirement && early.UnlockRequirement->IsCompatible(equippedItems, items::FilterPolicy::WithAny))
      return static_cast<float>(totalExperience) < early.ExperienceAmount && survivedSeconds < early.SurviveSeconds;
  // With no matching entry, no escape is too early.
  return false;
}

}  // namespace battle
