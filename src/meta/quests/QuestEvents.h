#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/state/QuestReward.h"

namespace meta {

struct QuestInfo;

// The state of a quest for an account.
enum class QuestState : int32_t {
  Unavailable = 0,
  Available = 1,
  InProgress = 2,
  ReadyToGiveReward = 3,
  Completed = 4,
  UnavailableSpoiler = 5  // but shown as a future quest
};
void Describe(engine::TypeBuilder<QuestState>& t);

class QuestProgressChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestProgressChangedEventArgs)
  QuestProgressChangedEventArgs(const core::UniqueId& accountId, const core::UniqueId& questDataId, int32_t stageIndex,
                                QuestState state)
      : AccountId(accountId), QuestId(questDataId), StageIndex(stageIndex), State(state) {}

  core::UniqueId AccountId;
  core::UniqueId QuestId;  // the id of its data
  int32_t StageIndex;
  QuestState State;
};

// For the client: a quest has given its reward.
class QuestCompletedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestCompletedEventArgs)
  core::UniqueId QuestDataId;
  std::vector<UpdateExperienceResult> UpdateExperienceResults;
  QuestReward Reward;
};

// The player has taken the items of a TakeItemsObjective.
class TakeQuestItemsEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(TakeQuestItemsEventArgs)
  TakeQuestItemsEventArgs(const core::UniqueId& accountId, const core::UniqueId& questDataId,
                          const core::UniqueId& questId, int32_t stageIndex, int32_t objectiveIndex)
      : AccountId(accountId),
        QuestDataId(questDataId),
        QuestId(questId),
        StageIndex(stageIndex),
        ObjectiveIndex(objectiveIndex) {}

  core::UniqueId AccountId;
  core::UniqueId QuestDataId;
  core::UniqueId QuestId;  // the active quest
  int32_t StageIndex;
  int32_t ObjectiveIndex;
};

// Time has passed. Published regularly for objectives that wait for a time.
class QuestTimeChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestTimeChangedEventArgs)
  explicit QuestTimeChangedEventArgs(engine::UtcTime utcNow = {}) : UtcNow(utcNow) {}

  engine::UtcTime UtcNow;
};

// Makes the client request the account's quests.
class RequestGetQuestInfoEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestGetQuestInfoEventArgs)
};

// On the client: the account's quests have changed.
class QuestInfoChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestInfoChangedEventArgs)
  explicit QuestInfoChangedEventArgs(std::shared_ptr<const meta::QuestInfo> questInfo)
      : QuestInfo(std::move(questInfo)) {}

  std::shared_ptr<const meta::QuestInfo> QuestInfo;
};

// On the client, in a raid: a quest has made progress.
class QuestUpdatedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestUpdatedEventArgs)
  explicit QuestUpdatedEventArgs(const core::UniqueId& id) : Id(id) {}

  core::UniqueId Id;  // the active quest, not its data
};

// On the client: the player does something else than a quest's guideline asks for. Shows a reminder: the event's
// message, or else the objective's.
class ShowGuidelineFollowMessageEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShowGuidelineFollowMessageEventArgs)
  core::UniqueId QuestDataId;
  bool OverrideMessage = false;
  core::LocalizedReference LocalizedMessage;
};

// On the battle server: a player's client reports an objective that only the client can judge.
class ClientObjectiveProgressConfirmationEventArgs final : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(ClientObjectiveProgressConfirmationEventArgs)
  explicit ClientObjectiveProgressConfirmationEventArgs(int32_t playerId) : PlayerId(playerId) {}

  int32_t PlayerId;

  int32_t GetPlayerId() const override { return PlayerId; }
};

class PickUpQuestItemEventArgs final : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(PickUpQuestItemEventArgs)
  explicit PickUpQuestItemEventArgs(int32_t playerId) : PlayerId(playerId) {}

  int32_t PlayerId;

  int32_t GetPlayerId() const override { return PlayerId; }
};

}  // namespace meta
