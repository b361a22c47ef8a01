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
#include "meta/quests/AccountQuests.h"
#include "meta/quests/Quest.h"
#include "meta/quests/rewards/RewardManager.h"

namespace core {
class IEventPublisher;
}

namespace meta {

class AccountContext;
struct AccountNotifications;
class IStageProgressChecker;
class RequestPartialWipeOnQuestCompleted;
struct QuestDescription;

// The quest was accepted. Some are finished at once, and wait for their reward.
struct AcceptQuestResult {
  QuestStateCompressed AcceptedQuest;
  bool ReadyToGiveReward = false;
};

// The rules by which the quests of an account move on: from available to active, ready to give their reward, and
// completed. Whoever has the say over the account runs them.
namespace QuestManagerUtils {

// --- The list

// The account's quests as they are now. Offers new ones first.
AccountQuests& GetAccountQuestsAndRefresh(AccountContext& accountContext);
// Offers what has become available, and accepts what accepts itself.
void ActualizeAvailableQuests(AccountContext& accountContext);
// Picks what the player gets a glimpse of: among those to come, the one with the lowest priority number.
void ActualizeQuestSpoiler(AccountQuests& accountQuests, const IQuestDataRepository& questDataRepository);
// What a login does to running quests. Those that don't fit their data any more begin anew.
void RefreshActiveQuestsProgress(AccountQuests& accountQuests, const IQuestDataRepository& questDataRepository);
// By the id of its data, in whatever state.
bool AccountQuestsContain(const AccountQuests& accountQuests, const core::UniqueId& questDataId);

// --- Dynamic quests. Only the side that has the say draws them.

// Gives each slot whose period is over another quest, which accepts itself. What no slot holds any more is forgotten;
// if it was finished, it pays first.
void ActualizeDynamicQuests(AccountContext& accountContext);
// Whether there is another quest for the slot that the running quest has.
bool CanRefreshDynamicQuest(const core::UniqueId& currentQuestId, const AccountContext& accountContext);
// Replaces the running quest of a slot within its period. Nothing, and an Error in the log, when that can't be done.
std::optional<QuestStateCompressed> RefreshDynamicQuest(const core::UniqueId& currentQuestId,
                                                        AccountContext& accountContext);

// --- Acceptance. Ids without "data" in their name are those of running quests.

std::optional<AcceptQuestResult> AcceptQuest(const core::UniqueId& questDataId, AccountContext& accountContext);
// Dynamic quests have targets and rewards of their own, as the description says.
AcceptQuestResult HandleAcceptedQuest(AccountContext& accountContext, const QuestData& questData,
                                      IStageProgressChecker& progressChecker,
                                      const QuestDescription* description = nullptr);
void InitializeCurrentStageOnStartIfNeed(const Quest& quest, core::IEventPublisher& eventPublisher);

// --- Progress

// Takes over new states of active quests, and files those that are finished.
void UpdateQuestsProgress(AccountContext& accountContext, std::span<const QuestStateCompressed> questStates,
                          bool needCreateNotifications);

enum class UpdateQuestProgressResult : uint8_t { Active = 0, ReadyToGiveReward = 1, Completed = 2 };
struct QuestProgressUpdate {
  UpdateQuestProgressResult Result = UpdateQuestProgressResult::Active;
  const RequestPartialWipeOnQuestCompleted* PartialWipe = nullptr;  // for a finished quest that asks for it
};
// Lets the quest catch up with the account and tells where it belongs then.
QuestProgressUpdate UpdateQuestProgress(Quest& quest, IStageProgressChecker* stageProgressChecker,
                                        core::IEventPublisher* eventPublisher);

// Knows the quests as they were when it was made. All ids are those of quest data.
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

// --- What quests give and take. Nothing, and an Error in the log, when it is refused.

std::optional<TakeQuestRewardResult> TakeQuestReward(const core::UniqueId& questId, AccountContext& accountContext);
// The items of an objective that has some for the player.
std::optional<TakeItemsObjectiveResult> TakeObjectiveItems(const core::UniqueId& questId, int32_t stageIndex,
                                                           int32_t objectiveIndex, AccountContext& accountContext);
// Gives the quest what it asks for, as far as the offer goes, and tells what is gone.
std::optional<std::vector<core::CountedUniqueId>> SentItemsToQuest(const core::UniqueId& questId,
                                                                   std::span<const core::CountedUniqueId> questItemIds,
                                                                   AccountContext& accountContext);

// --- Others

// Time passes for quests: call it now and then.
void PublishQuestTimeChanged(core::IEventPublisher& eventPublisher, engine::UtcTime utcNow);
void CollectActiveNotifications(const AccountNotifications& notifications, const core::UniqueId& questId,
                                std::vector<core::UniqueId>& readNotifications);
void FirstLinkToExternalLoginProvider(core::ExternalLoginProvider externalLoginProvider,
                                      AccountContext& accountContext);

}  // namespace QuestManagerUtils
}  // namespace meta
