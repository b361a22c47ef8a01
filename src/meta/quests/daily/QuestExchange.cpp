/*
 * Hands out quest rewards and quest items to an account and takes items from it to advance its
 * quests. Each public function first looks up the quest by its ID in the account's lists and gives
 * nullopt if it can't go on. Work on objectives uses a Quest rebuilt from the compressed state;
 * progress made on that object counts for the account only after it has been turned back into a
 * state and passed to UpdateQuestsProgress. The functions that give something to the account
 * publish an event once that is done and then have the events processed.
 */
#include <algorithm>
#include <unordered_map>

#include "core/data/LoadableRepositoryManager.h"
#include "engine/log/Log.h"
#include "items/account/IAccountStorage.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/equipment/Equipment.h"
#include "items/events/CurrencyEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/RemovedItem.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/objectives/AccountObjectives.h"

// Rewards and items that pass between quests and players.
namespace meta::QuestManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("QuestManagerUtils");

// Moves a quest from the ready list to the completed ones, with the reward given in between. On
// each failure it returns before the lists are changed, so the quest stays ready and its reward
// can be asked for again.
std::optional<TakeQuestRewardResult> TakeQuestReward(const core::UniqueId& questId, AccountContext& accountContext) {
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  std::vector<ReadyToGiveRewardQuestInfo>& ready = accountQuests.ReadyToGiveRewardQuests;
  const auto entry = std::ranges::find(ready, questId, &ReadyToGiveRewardQuestInfo::QuestId);
  if (entry == ready.end()) {
    kLog.Error(
        "Account trying to take quest reward, but this quest is not in ready to give reward state (QuestId={QuestId})",
        questId);
    return std::nullopt;
  }
  // A copy, because the entry is erased below before the quest is added to the completed ones.
  const ReadyToGiveRewardQuestInfo quest = *entry;
  const QuestData* data = accountContext.GetRepositories().Quests.TryGetData(quest.QuestDataId);
  if (!data) {
    kLog.Error("There is no quest data - can't give reward to account (QuestDataId={QuestDataId})", quest.QuestDataId);
    return std::nullopt;
  }
  // `entry` is used again after this call, so giving rewards must not add to or remove from the
  // ready list.
  std::optional<TakeQuestRewardResult> result = RewardManager(accountContext).TryGiveRewards(quest, *data);
  if (!result) {
    kLog.Error(
        "Something went wrong during quest reward giving to account, quest state stay unchanged "
        "(QuestDataId={QuestDataId};QuestId={QuestId};CompletionType={CompletionType})",
        data->Id, questId, quest.CompletionType);
    return std::nullopt;
  }

  ready.erase(entry);
  if (data->DisplayInfo.IsDynamicQuest()) {
    std::vector<QuestHistoryData>& history = accountQuests.DynamicQuestsConfigurationData.QuestHistory;
    // A quest taken for the first time is inserted with 0 and then raised to 1; a known one goes
    // from, say, 3 to 4.
    auto known = std::ranges::find(history, data->Id, &QuestHistoryData::QuestDataId);
    if (known == history.end()) known = history.insert(known, {data->Id, 0});
    ++known->CompletionsCount;
  }
  std::vector<ReadyToGiveRewardQuestInfo>& completed = accountQuests.CompletedQuests;
  // The completed list gets one entry for each quest data ID. When a quest is repeated, the
  // earlier entry stays, with its own quest ID.
  if (std::ranges::find(completed, data->Id, &ReadyToGiveRewardQuestInfo::QuestDataId) == completed.end())
    completed.push_back(quest);
  kLog.Info(
      "Successfully given reward for quest (QuestDataId={QuestDataId};QuestId={QuestId};accountLevel={accountLevel};"
      "credits={credits})",
      data->Id, questId, accountContext.Account().GetLevel(),
      items::CurrencyTypeUtils::GetCurrencyAmount(accountContext.Account(), items::CurrencyType::Zazoru));
  // The lists are up to date by now, so a handler of this event finds the quest completed and no
  // longer ready.
  accountContext.PublishEvent(
      QuestProgressChangedEventArgs(accountContext.GetAccountId(), data->Id, 0, QuestState::Completed));
  accountContext.ProcessEvents();
  return result;
}

// Whether the stage `stageIndex` is `top` or inside it, and can be worked on now. In a sequential group only the first
// stage that isn't completed is open, in other groups all are.
static bool IsStageOpen(const AbstractQuestStage& top, int32_t stageIndex) {
  const auto* group = dynamic_cast<const QuestStageGroup*>(&top);
  // Only a stage that isn't a group is compared with the index, so the index of a group itself
  // gives false.
  if (!group) return top.Index() == stageIndex && !top.IsCompleted();
  const auto isOpen = [&](const AbstractQuestStage* stage) { return IsStageOpen(*stage, stageIndex); };
  if (group->Data.ExecutionOrder != QuestStageData::ExecutionOrderType::Sequential)
    return std::ranges::any_of(group->Stages, isOpen);
  // If stage 1 is completed and 2 and 3 aren't, the search stops at 2, so 3 is still closed. If
  // all are completed, or the group is empty, nothing is open.
  const auto active = std::ranges::find_if_not(group->Stages, &AbstractQuestStage::IsCompleted);
  return active != group->Stages.end() && isOpen(*active);
}

// Gives the account the items of one objective. The rebuilt quest is only read here: the progress
// isn't changed by this function itself, which reports the objective in an event instead.
std::optional<TakeItemsObjectiveResult> TakeObjectiveItems(const core::UniqueId& questId, int32_t stageIndex,
                                                           int32_t objectiveIndex, AccountContext& accountContext) {
  const std::vector<QuestStateCompressed>& active = accountContext.GetAccountQuests().ActiveQuests;
  const auto state = std::ranges::find(active, questId, &QuestStateCompressed::Id);
  if (state == active.end()) {
    kLog.Error("Account trying to take items, but can't find the quest (QuestId={0})", questId);
    return std::nullopt;
  }
  const IQuestDataRepository& questDataRepository = accountContext.GetRepositories().Quests;
  const QuestData* data = questDataRepository.TryGetData(state->DataId);
  if (!data) {
    kLog.Error("There is no quest data - can't take items to account (QuestDataId={0})", state->DataId);
    return std::nullopt;
  }
  // The design data tells what kind of objective this is and what it gives, but not how far the
  // account has come. That takes the quest rebuilt from the state below.
  const auto* objective = engine::As<TakeItemsObjective>(data->GetObjective(stageIndex, objectiveIndex));
  if (!objective) {
    kLog.Error("Objective is not TakeItemsObjective (QuestDataId={QuestDataId};stageIndex={stageIndex})", data->Id,
               stageIndex);
    return std::nullopt;
  }
  // Refuses an objective that is completed, or whose stage isn't open yet.
  const QuestPtr quest = QuestFactory::CreateQuestFrom(*state, questDataRepository);
  // GetObjective is dereferenced without a check, relying on the same indices having found an
  // objective in the design data above.
  if (!IsStageOpen(quest->Root, stageIndex) || quest->GetObjective(stageIndex, objectiveIndex)->IsCompleted()) {
    kLog.Error("Something went wrong (QuestDataId={QuestDataId};stageIndex={stageIndex})", data->Id, stageIndex);
    return std::nullopt;
  }
  RewardManager(accountContext).GiveObjectiveItems(*data, *objective);
  accountContext.PublishEvent(
      TakeQuestItemsEventArgs(accountContext.GetAccountId(), data->Id, questId, stageIndex, objectiveIndex));
  accountContext.ProcessEvents();
  return TakeItemsObjectiveResult{data->Id, questId, stageIndex, objectiveIndex};
}

// Returns the offered items that the account has. Leaves out containers that aren't empty: their contents would be
// lost.
static std::unordered_map<core::UniqueId, items::Item*> FindOffer(std::span<const core::CountedUniqueId> questItemIds,
                                                                  const AccountContext& accountContext,
                                                                  const Quest& quest) {
  std::unordered_map<core::UniqueId, items::Item*> offer;
  std::vector<items::Item*> owned;
  // An account may lack an inventory container or equipment. Then that source adds nothing.
  if (items::IItemsContainer* inventory = accountContext.GetInventoryContainer())
    inventory->GetItems(true).AppendToList(owned);
  if (const items::Equipment* equipment = accountContext.Account().GetEquipment()) equipment->GatherItems(owned, true);
  for (items::Item* item : owned) {
    // Items are matched by ID alone. The offered count plays no part until GiveUnits.
    if (std::ranges::find(questItemIds, item->Id(), &core::CountedUniqueId::Value) == questItemIds.end()) continue;
    // A refused container isn't put into the offer, so GiveItems treats it like an item that the
    // account doesn't have.
    if (items::ItemsContainerUtils::IsEmptyContainer(*item)) {
      offer.emplace(item->Id(), item);
    } else {
      kLog.Error(
          "Tried to give nonempty container to NPC for quest "
          "(QuestDataId={QuestDataId};itemId={itemId};questId={questId})",
          quest.DataId(), item->Id(), quest.Id);
    }
  }
  return offer;
}

// Takes as many units of the item as the objective still needs, and returns their number.
static int32_t GiveUnits(items::Item& item, int32_t offeredCount, GiveItemObjective& objective,
                         items::ItemsOperationContext& context) {
  // An objective without an items filter accepts any item.
  if (objective.IsCompleted() || !items::IsNullOrCompatible(objective.ItemsFilter, item)) return 0;
  // With a target of 10, a progress of 7 and 5 units offered, 3 are asked for. The minimum is
  // taken in 64 bits and can't exceed the 32-bit offered count, so a large target doesn't overflow
  // the cast.
  const int64_t missing = objective.TargetProgress() - objective.Progress();
  const int32_t removed =
      items::Utils::TakeUnits(item, static_cast<int32_t>(std::min<int64_t>(missing, offeredCount)), context);
  // The progress grows by what was really removed, not by what was asked for: if TakeUnits returns
  // 2 of those 3, it becomes 9.
  if (removed != 0) objective.SetProgressManually(objective.Progress() + removed);
  return removed;
}

// Gives the offered items to the objectives of the stage. Returns the taken units.
static std::vector<core::CountedUniqueId> GiveItems(std::span<const core::CountedUniqueId> questItemIds,
                                                    const AbstractQuestStage& stage, const Quest& quest,
                                                    AccountContext& accountContext) {
  std::vector<core::CountedUniqueId> taken;
  std::unordered_map<core::UniqueId, items::Item*> offer = FindOffer(questItemIds, accountContext, quest);
  const auto context =
      ItemsOperationContextFactory::Create(accountContext, accountContext.GetRepositories().LoadableRepositoryManager);
  // Objectives are served in the order of the stage, so an earlier one has the first pick of the
  // items. Those of other kinds are passed over.
  for (int32_t i = 0; i < stage.GetObjectivesCount(); ++i) {
    auto* objective = engine::As<GiveItemObjective>(stage.GetObjective(i));
    if (!objective) continue;
    for (const core::CountedUniqueId& offered : questItemIds) {
      // An item serves one objective at most. If 5 units are offered and the first objective takes
      // 3, the other 2 stay with the account even if a later objective could use them. It also
      // keeps the pointer in `offer` from being used again after units were taken. An ID that is
      // offered twice is skipped in the same way.
      if (std::ranges::find(taken, offered.Value, &core::CountedUniqueId::Value) != taken.end()) continue;
      const auto found = offer.find(offered.Value);
      if (found == offer.end()) {
        kLog.Warn(
            "Quest item not found "
            "(QuestDataId={QuestDataId};currentStageIndex={currentStageIndex};QuestItemId={QuestItemId})",
            quest.DataId(), stage.Index(), offered.Value);
        continue;
      }
      // Read before the units are taken, since the item may be gone once its last unit is, and the
      // log line still needs the ID.
      const core::UniqueId templateId = found->second->TemplateId();
      const int32_t removed = GiveUnits(*found->second, offered.Count, *objective, *context);
      // Nothing was taken, so the item stays free for the next objective.
      if (removed == 0) continue;
      taken.push_back({offered.Value, removed});
      kLog.Info(
          "Account has given quest item to increase quest progress "
          "(QuestDataId={QuestDataId};ItemTemplateId={ItemTemplateId};QuestId={QuestId};ItemId={ItemId})",
          quest.DataId(), templateId, quest.Id, offered.Value);
    }
  }
  return taken;
}

// Returns nullopt if the quest isn't active or has no open stage, and an empty list if there was
// nothing to take. Otherwise the list has the units that were really taken, which can be fewer
// than offered.
std::optional<std::vector<core::CountedUniqueId>> SentItemsToQuest(const core::UniqueId& questId,
                                                                   std::span<const core::CountedUniqueId> questItemIds,
                                                                   AccountContext& accountContext) {
  if (questItemIds.empty()) return std::vector<core::CountedUniqueId>();
  const std::vector<QuestStateCompressed>& active = accountContext.GetAccountQuests().ActiveQuests;
  const auto state = std::ranges::find(active, questId, &QuestStateCompressed::Id);
  if (state == active.end()) {
    kLog.Error("Can't take quest items in quest because account has no active quest with this id (QuestId={QuestId})",
               questId);
    return std::nullopt;
  }
  // A working object of its own: GiveItems changes the progress in it, and the stored state stays
  // as it was until UpdateQuestsProgress.
  const QuestPtr quest = QuestFactory::CreateQuestFrom(*state, accountContext.GetRepositories().Quests);
  const AbstractQuestStage* stage = quest->GetCurrentProgress().GetCurrentStageIfNotCompleted();
  if (!stage) {
    kLog.Error(
        "Can't take quest items in quest because account has no active (QuestDataId={QuestDataId};QuestId={QuestId})",
        quest->DataId(), questId);
    return std::nullopt;
  }

  const std::vector<core::CountedUniqueId> taken = GiveItems(questItemIds, *stage, *quest, accountContext);
  // Without taken units the quest hasn't changed, so there is nothing to store.
  if (taken.empty()) {
    kLog.Warn(
        "No quest items were taken during attempt to give quest items (QuestDataId={QuestDataId};QuestId={QuestId})",
        quest->DataId(), questId);
    return taken;
  }
  // The next stage may begin with a waiting time.
  const AbstractQuestStage* next = quest->GetCurrentProgress().GetCurrentStageIfNotCompleted();
  if (next && next != stage) ScriptingEventsUtils::InitializeObjectivesOnStageActivation(*quest, next->Index());
  UpdateQuestsProgress(accountContext, {{QuestFactory::CreateStateFrom(*quest)}}, true);
  int32_t takenCount = 0;
  for (const core::CountedUniqueId& units : taken) takenCount += units.Count;
  kLog.Info(
      "Successfully taken quest items in quest "
      "(QuestDataId={QuestDataId};QuestItemsCount={QuestItemsCount};QuestId={QuestId})",
      quest->DataId(), takenCount, questId);
  return taken;
}

}  // namespace meta::QuestManagerUtils
