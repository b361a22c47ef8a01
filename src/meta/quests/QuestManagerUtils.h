#pragma once

#include <memory>
#include <optional>
#include <span>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "core/prefs/AccountPreferences.h"
#include "core/values/DataRecords.h"
#include "engine/base/Time.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/quests/Quest.h"
#include "meta/quests/rewards/RewardManager.h"
#include "meta/state/AccountQuests.h"

namespace core {
class IEventPublisher;
}

namespace meta {

class AccountContext;
struct AccountNotifications;
class IStageProgressChecker;
class RequestPartialWipeOnQuestCompleted;
struct QuestDescription;

// An accepted quest. Some quests are complete at once.
struct AcceptQuestResult {
  QuestStateCompressed AcceptedQuest;
  bool ReadyToGiveReward = false;
};

// The rules for the states of an account's quests: available, active, ready to give the reward, completed. Only for the
// side that decides about the account.
namespace QuestManagerUtils {

// --- The list of quests

// Returns the account's quests, after adding new available ones.
AccountQuests& GetAccountQuestsAndRefresh(AccountContext& accountContext);
// Adds quests that have become available, and accepts those that need no confirmation by the player.
void ActualizeAvailableQuests(AccountContext& accountContext);
// Selects the future quest that the player can already see: the one with the lowest priority number.
void ActualizeQuestSpoiler(AccountQuests& accountQuests, const IQuestDataRepository& questDataRepository);
// Updates active quests at a login, which may finish them. Quests that no longer fit their data start again.
void RefreshActiveQuestsProgress(AccountContext& accountContext);
// Whether the account has a quest with that data, in any state.
bool AccountQuestsContain(const AccountQuests& accountQuests, const core::UniqueId& questDataId);

// --- Dynamic quests. Only for the side that selects them

// Gives a new quest to each slot whose period is over, and accepts it. Removes quests that belong to no slot any more;
// finished ones give their reward first. False if the account's requirements can't be checked: leave its quests alone.
bool ActualizeDynamicQuests(AccountContext& accountContext);
// Whether there is another quest for the slot of the active quest.
bool CanRefreshDynamicQuest(const core::UniqueId& currentQuestId, const AccountContext& accountContext);
// Replaces the active quest of a slot before its period is over. Nothing, with an error in the log, when that fails.
std::optional<QuestStateCompressed> RefreshDynamicQuest(const core::UniqueId& currentQuestId,
                                                        AccountContext& accountContext);

// --- Accepting quests. Ids are those of active quests, unless their name contains "data"

std::optional<AcceptQuestResult> AcceptQuest(const core::UniqueId& questDataId, AccountContext& accountContext);
// `description` has the targets and rewards of a dynamic quest.
AcceptQuestResult HandleAcceptedQuest(AccountContext& accountContext, const QuestData& questData,
                                      IStageProgressChecker& progressChecker,
                                      const QuestDescription* description = nullptr);
void InitializeCurrentStageOnStartIfNeed(const Quest& quest, core::IEventPublisher& eventPublisher);

// --- Progress

// Applies new states of active quests, and moves finished quests to the next list.
void UpdateQuestsProgress(AccountContext& accountContext, std::span<const QuestStateCompressed> questStates,
                          bool needCreateNotifications);

enum class UpdateQuestProgressResult : uint8_t { Active = 0, ReadyToGiveReward = 1, Completed = 2 };
struct QuestProgressUpdate {
  UpdateQuestProgressResult Result = UpdateQuestProgressResult::Active;
  const RequestPartialWipeOnQuestCompleted* PartialWipe = nullptr;  // of a finished quest that asks for a wipe
};
// Updates the quest's progress by the account's current state, and returns the quest's new state.
QuestProgressUpdate UpdateQuestProgress(Quest& quest, IStageProgressChecker* stageProgressChecker,
                                        core::IEventPublisher* eventPublisher);

// Has a copy of the quests from its construction. All ids are those of quest data.
class QuestChecker final : public items::IQuestChecker {
 public:
  QuestChecker(const IQuestDataRepository& questDataRepository, const AccountQuests& accountQuests);

  bool IsCompleted(const core::UniqueId& questId) const override { return _completedQuestIds.contains(questId); }
  bool IsReadyToGiveReward(const core::UniqueId& questId) const override;
  bool IsStageCompleted(const core::UniqueId& questId, int32_t stageIndex) const override;

 private:
  const IQuestDataRepository& _questDataRepository;
  std::unordered_map<core::UniqueId, QuestStateCompressed> _activeQuestStates;
  std::unordered_set<core::UniqueId> _completedQuestIds;
};
std::unique_ptr<IStageProgressChecker> CreateStageProgressChecker(const AccountContext& accountContext);

// --- Rewards and items. These functions return nothing, with an error in the log, when they refuse

std::optional<TakeQuestRewardResult> TakeQuestReward(const core::UniqueId& questId, AccountContext& accountContext);
// Gives the player the items of a TakeItemsObjective.
std::optional<TakeItemsObjectiveResult> TakeObjectiveItems(const core::UniqueId& questId, int32_t stageIndex,
                                                           int32_t objectiveIndex, AccountContext& accountContext);
// Passes items to the quest's objectives, as far as they are needed. Returns the items that were used.
std::optional<std::vector<core::CountedUniqueId>> SentItemsToQuest(const core::UniqueId& questId,
                                                                   std::span<const core::CountedUniqueId> questItemIds,
                                                                   AccountContext& accountContext);

// --- Other functions

// Call it regularly, for objectives that wait for a time.
void PublishQuestTimeChanged(core::IEventPublisher& eventPublisher, engine::UtcTime utcNow);
void CollectActiveNotifications(const AccountNotifications& notifications, const core::UniqueId& questId,
                                std::vector<core::UniqueId>& readNotifications);
void FirstLinkToExternalLoginProvider(core::ExternalLoginProvider externalLoginProvider,
                                      AccountContext& accountContext);

}  // namespace QuestManagerUtils
}  // namespace meta
