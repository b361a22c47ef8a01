#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/events/GameEventArgs.h"
#include "core/scripting/ScriptData.h"
#include "core/values/LocalizedReference.h"
#include "items/model/IItemsFilter.h"
#include "meta/state/QuestReward.h"

namespace meta {

class IQuestAvailabilityCondition;
class IQuestModifier;
class QuestObjective;

using QuestModifierPtr = std::shared_ptr<IQuestModifier>;
using QuestModifiers = std::vector<QuestModifierPtr>;

// Events that a stage publishes when it begins and when it is completed, at once or some seconds later.
struct StageScriptingEvents {
  ENGINE_RECORD(StageScriptingEvents)
  using Event = std::shared_ptr<const core::ScriptingGameEventArgs>;
  struct EventWithDelay {
    ENGINE_RECORD(EventWithDelay)
    Event ScriptingGameEventArgs;
    float Delay = 0;
  };

  std::vector<Event> EventsOnActivation;
  std::vector<Event> EventsOnCompletion;
  std::vector<EventWithDelay> EventsOnActivationWithDelay;
  std::vector<EventWithDelay> EventsOnCompletionWithDelay;
};

// A stage, or a group of stages: a stage that others name as their parent. Groups have no objectives.
struct QuestStageData {
  ENGINE_RECORD(QuestStageData)
  enum class ExecutionOrderType : int32_t { Sequential = 0, Parallel_BrokenDontUseIt = 1 };

  int32_t ParentStageIndex = 0;              // -1: none
  bool HideBeforePreviousCompleted = false;  // within the stage's group
  bool HideInBattleSession = false;
  bool CanBeSkipped = false;  // if a later stage makes progress
  bool UseTutorialOptions = false;
  float OverrideNotificationTimeForTutorial = -1;  // seconds; only with tutorial options
  ExecutionOrderType ExecutionOrder = ExecutionOrderType::Sequential;
  core::LocalizedReference StageLocalizedDescription;
  std::vector<std::shared_ptr<const QuestObjective>> Objectives;
  QuestModifiers Modifiers;
  std::shared_ptr<const StageScriptingEvents> ScriptingEvents;
};
void Describe(engine::TypeBuilder<QuestStageData::ExecutionOrderType>& t);

// A script that the battle server runs for the quest.
struct QuestBehaviorScriptSettings : core::BehaviorScriptSettings {
  ENGINE_RECORD(QuestBehaviorScriptSettings)
  std::optional<QuestModifiers> Modifiers;  // select the maps for the script, instead of the quest's modifiers
};

struct QuestDisplayInfo {
  ENGINE_RECORD(QuestDisplayInfo)
  static constexpr int32_t kDailyMissionTypeId = 1;

  int32_t DisplayPriority = 0;        // higher ones come first
  bool HideInOrdersList = false;      // completes without a reward
  bool AboveCompletedQuests = false;  // shown before quests whose reward can be taken
  int32_t MissionType = 0;

  bool IsDynamicQuest() const { return MissionType == kDailyMissionTypeId; }
  // Dynamic quests can be repeated, so they aren't saved as completed.
  bool SaveAsCompletedRequired() const { return !IsDynamicQuest(); }
};

struct QuestAvailabilityInfo {
  ENGINE_RECORD(QuestAvailabilityInfo)
  bool IsShadowQuest = false;  // invisible for the player
  bool IsTutorialQuest = false;
  bool AcceptAutomatically = false;
  bool CanBeShownInSpoilers = false;
  int32_t SpoilersPriority = 0;
  std::shared_ptr<const IQuestAvailabilityCondition> AvailabilityCondition;
  items::ItemsFilterPtr UnlockRequirement;  // for the account item

  bool CanBeAcceptedAutomatically(bool disableTutorialQuests) const {
    return !(IsTutorialQuest && disableTutorialQuests) && (IsShadowQuest || AcceptAutomatically);
  }
};

// The design data of a quest. Objectives and modifiers are templates: each active quest has copies of them.
struct QuestData {
  ENGINE_RECORD(QuestData)
  using Reward = QuestReward;

  core::UniqueId Id;
  std::string Alias;  // for designers
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedDescription;
  QuestDisplayInfo DisplayInfo;
  QuestAvailabilityInfo AvailabilityInfo;
  std::vector<QuestStageData> Stages;  // a stage's index in this list is used everywhere
  QuestModifiers Modifiers;
  std::vector<QuestBehaviorScriptSettings> Scripts;
  // The reward for full completion. Not used if CompletionTypeToReward is set.
  std::vector<std::shared_ptr<const items::IRewardData>> Rewards;
  items::RewardTextPtr LetterSender;
  items::RewardTextPtr LetterMessage;
  std::optional<int32_t> LetterExpiresOverride;  // seconds after sending
  std::optional<int32_t> LetterRewardsExpires;
  bool LetterIgnoresPartialWipe = false;
  std::optional<QuestRewardByCompletionType> CompletionTypeToReward;

  const core::UniqueId& GetId() const { return Id; }
  std::optional<Reward> GetReward(QuestCompletionType completionType) const;
  // Null for unknown indices.
  const QuestObjective* GetObjective(int32_t stageIndex, int32_t objectiveIndex) const;
  // Replaces data that no longer exists.
  static std::shared_ptr<const QuestData> CreateEmpty(const core::UniqueId& id);
};
using QuestDataPtr = std::shared_ptr<const QuestData>;

class IQuestDataRepository : public core::IMultiObjectDataRepository<QuestData, core::UniqueId> {
 public:
  // Sorted by DisplayInfo.DisplayPriority, the highest first.
  virtual const Rows& GetAllDataInPriorityOrder() const = 0;
  // Null for an unknown id.
  virtual QuestDataPtr FindData(const core::UniqueId& dataId) const = 0;
};

class QuestDataRepository final
    : public core::MultiObjectDataRepository<QuestData, core::UniqueId, IQuestDataRepository> {
 public:
  std::string_view FilePath() const override { return "quests.json"; }
  const Rows& GetAllDataInPriorityOrder() const override;
  QuestDataPtr FindData(const core::UniqueId& dataId) const override;

 private:
  mutable const Rows* _sorted = nullptr;  // the rows from which _dataInPriorityOrder was made
  mutable Rows _dataInPriorityOrder;
};

}  // namespace meta
