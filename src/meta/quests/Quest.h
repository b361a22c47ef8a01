#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "meta/quests/QuestData.h"
#include "meta/quests/objectives/QuestObjective.h"

namespace meta {

// A stage of an active quest, or a group of stages. Stages are a tree below the quest's root, which passes events down.
class AbstractQuestStage {
 public:
  using CompletionType = QuestCompletionType;

  AbstractQuestStage(const core::UniqueId& questId, const core::UniqueId& questDataId, int32_t stageIndex,
                     const QuestStageData& data, QuestModifiers modifiers)
      : Data(data),
        Modifiers(std::move(modifiers)),
        _questId(questId),
        _questDataId(questDataId),
        _stageIndex(stageIndex) {}
  AbstractQuestStage(const AbstractQuestStage&) = delete;
  AbstractQuestStage& operator=(const AbstractQuestStage&) = delete;
  virtual ~AbstractQuestStage() = default;

  const QuestStageData& Data;
  const QuestModifiers Modifiers;

  const core::UniqueId& QuestId() const { return _questId; }
  const core::UniqueId& QuestDataId() const { return _questDataId; }
  int32_t Index() const { return _stageIndex; }  // -1 for the root
  int32_t ParentStageIndex() const { return Data.ParentStageIndex; }
  bool CanBeSkipped() const { return Data.CanBeSkipped; }
  // The stage was skipped, since a later stage has made progress. Not saved.
  bool IsSkipped() const { return _isSkipped; }
  float OverrideNotificationTimeForTutorial() const {
    return Data.UseTutorialOptions ? Data.OverrideNotificationTimeForTutorial : -1;
  }
  // Whether the notification for the next stage automatically follows the one for this stage.
  virtual bool NeedShowNextStageNotificationAutomaticallyForTutorial() const;

  // The index of the current stage with objectives; -1 when all are complete.
  virtual int32_t GetActiveStageIndex() const = 0;
  virtual bool IsCompleted() const = 0;
  virtual CompletionType GetCompletionType() const = 0;
  virtual bool IsJustStarted() const = 0;  // without any progress
  virtual bool IsStageTrusted() const = 0;
  virtual bool HasOverrides() const = 0;

  virtual int32_t GetObjectivesCount() const { return 0; }
  // Null for groups. For an unknown index null, too, with an error in the log.
  virtual QuestObjective* GetObjective(int32_t /*objectiveIndex*/) const { return nullptr; }
  // Null when all objectives are complete.
  virtual QuestObjective* GetFirstActiveObjective() const = 0;

  // True when the event has changed the progress.
  virtual bool TryChangeProgress(const ChangeQuestProgressContext& context) = 0;
  // Called for events that don't count for this stage.
  virtual void UpdateWithoutProgress(const ChangeQuestProgressContext& context) = 0;
  // Passes the event to the modifiers, some of which remember where the player is. Changes no progress.
  virtual void HandleModifiers(const ChangeQuestProgressContext& context) = 0;
  virtual void ForceComplete() = 0;
  virtual void DropProgress() { _isSkipped = false; }
  void SkipProgress() {
    ForceComplete();
    _isSkipped = true;
  }

 protected:
  // Applies the stage's own modifiers, and returns whether they changed the progress. Returns nothing when the stage
  // should handle the event itself.
  std::optional<bool> ApplyModifiers(const ChangeQuestProgressContext& context);

 private:
  const core::UniqueId _questId;
  const core::UniqueId _questDataId;
  const int32_t _stageIndex;
  bool _isSkipped = false;
};

// A stage with objectives, which are all active at the same time.
class QuestStage final : public AbstractQuestStage {
 public:
  QuestStage(const core::UniqueId& questId, const core::UniqueId& questDataId, int32_t stageIndex,
             const QuestStageData& data, QuestModifiers modifiers,
             std::vector<std::shared_ptr<QuestObjective>> objectives);

  const std::vector<std::shared_ptr<QuestObjective>> Objectives;

  int32_t GetActiveStageIndex() const override { return Index(); }
  bool IsCompleted() const override;
  CompletionType GetCompletionType() const override;
  bool IsJustStarted() const override;
  bool IsStageTrusted() const override;
  bool HasOverrides() const override;
  int32_t GetObjectivesCount() const override { return static_cast<int32_t>(Objectives.size()); }
  QuestObjective* GetObjective(int32_t objectiveIndex) const override;
  QuestObjective* GetFirstActiveObjective() const override;
  bool TryChangeProgress(const ChangeQuestProgressContext& context) override;
  void UpdateWithoutProgress(const ChangeQuestProgressContext& context) override;
  void HandleModifiers(const ChangeQuestProgressContext& context) override;
  void ForceComplete() override;
  void DropProgress() override;
};

class QuestStageGroup : public AbstractQuestStage {
 public:
  using AbstractQuestStage::AbstractQuestStage;

  std::vector<AbstractQuestStage*> Stages;  // direct children, by their index

  bool NeedShowNextStageNotificationAutomaticallyForTutorial() const override;
  int32_t GetActiveStageIndex() const override;
  bool IsCompleted() const override;
  CompletionType GetCompletionType() const override;
  bool IsJustStarted() const override;
  bool IsStageTrusted() const override;
  bool HasOverrides() const override;
  QuestObjective* GetFirstActiveObjective() const override;
  bool TryChangeProgress(const ChangeQuestProgressContext& context) override;
  void UpdateWithoutProgress(const ChangeQuestProgressContext& context) override;
  void HandleModifiers(const ChangeQuestProgressContext& context) override;
  void ForceComplete() override;
  void DropProgress() override;

 protected:
  // Passes the event to a child stage. If nothing changes there and the stage can be skipped, tries the next stage; if
  // that one makes progress, the first stage is skipped.
  bool TryChangeProgressFrom(size_t child, const ChangeQuestProgressContext& context);
  size_t FindFirstNotCompleted() const;  // the number of stages when all are complete
};

class Quest;

// The group of all stages without a parent.
class QuestStageRoot final : public QuestStageGroup {
 public:
  explicit QuestStageRoot(Quest& quest);
  bool TryChangeProgress(const ChangeQuestProgressContext& context) override;

 private:
  Quest& _quest;
};

// The progress of a quest.
struct QuestProgress {
  int32_t CurrentStageIndex = 0;  // the last stage when the quest is complete
  bool IsCompleted = false;
  AbstractQuestStage* Stage = nullptr;  // the current stage
  // Bit i % 32 is for objective i. For notifications, a full count is enough; some kinds of objectives need more.
  uint32_t StageCompletedObjectives = 0;
  uint32_t StageCompletedObjectivesForNotifications = 0;

  AbstractQuestStage* GetCurrentStageIfNotCompleted() const { return IsCompleted ? nullptr : Stage; }
  bool IsStageChanged(const QuestProgress& oldProgress) const {
    return CurrentStageIndex != oldProgress.CurrentStageIndex;
  }
  bool IsStageOrObjectiveProgressReached(const QuestProgress& oldProgress) const {
    return IsStageChanged(oldProgress) || (StageCompletedObjectives & ~oldProgress.StageCompletedObjectives) != 0;
  }
  bool IsStageJustStarted() const { return Stage && Stage->IsJustStarted(); }
};

// An active quest of an account. Quests are made from their saved state for each event, and written back if the event
// has changed them (QuestFactory.h).
class Quest {
 public:
  using RewardOverrides = std::optional<QuestRewardByCompletionType>;

  Quest(const core::UniqueId& id, QuestDataPtr data, std::vector<std::unique_ptr<AbstractQuestStage>> stages = {},
        RewardOverrides overrideRewards = {});
  Quest(const Quest&) = delete;
  Quest& operator=(const Quest&) = delete;

  const QuestDataPtr Data;
  const core::UniqueId Id;                                        // not the id of its data
  const std::vector<std::unique_ptr<AbstractQuestStage>> Stages;  // one for each stage of the data, including groups
  QuestStageRoot Root;

  const core::UniqueId& DataId() const { return Data->Id; }
  bool IsShadowQuest() const { return Data->AvailabilityInfo.IsShadowQuest; }
  bool IsDynamicQuest() const { return Data->DisplayInfo.IsDynamicQuest(); }
  bool SaveAsCompletedRequired() const { return Data->DisplayInfo.SaveAsCompletedRequired(); }

  // Both return null, with an error in the log, for unknown indices.
  AbstractQuestStage* GetStage(int32_t index) const;
  QuestObjective* GetObjective(int32_t stageIndex, int32_t objectiveIndex) const;

  QuestProgress GetCurrentProgress() const;
  bool IsCompleted() const;  // true for quests without stages
  QuestCompletionType GetCompletionType() const;
  bool HasOverrides() const;
  std::optional<QuestData::Reward> GetReward(QuestCompletionType completionType) const;
  void SetOverrideRewards(RewardOverrides overrideRewards) { _overrideRewards = std::move(overrideRewards); }
  const RewardOverrides& GetRewardOverride() const { return _overrideRewards; }

  // True when the event has changed the progress. May complete several stages, if later ones are fulfilled already.
  bool TryChangeProgress(const ChangeQuestProgressContext& context);
  // Completes the current stage, and the following stages, as far as they are fulfilled already.
  void UpdateNewStagesProgressIfNeed(IStageProgressChecker* progressChecker, core::IEventPublisher* eventPublisher);
  void ForceComplete();

 private:
  void CheckProgressOfNextStages(const QuestProgress& progress, IStageProgressChecker* stageProgressChecker,
                                 core::IEventPublisher* eventPublisher);

  RewardOverrides _overrideRewards;
};
using QuestPtr = std::shared_ptr<Quest>;

namespace QuestExtensions {

// --- Navigation between stages. These functions return null when there is no such stage

// The topmost group that contains the stage, or the stage itself.
AbstractQuestStage* GetRootStage(const Quest& quest, int32_t stageIndex);
AbstractQuestStage* GetNextRootStage(const Quest& quest, int32_t stageIndex);
AbstractQuestStage* GetPreviousStageWithObjectives(const Quest& quest, int32_t stageIndex);
// The last completed stage that wasn't skipped.
AbstractQuestStage* GetLastCompletedStageWithObjectives(const Quest& quest);
// The group whose first, or last, stage this is.
AbstractQuestStage* GetGroupIfFirstStage(const Quest& quest, int32_t stageIndex);
AbstractQuestStage* GetGroupIfLastStage(const Quest& quest, int32_t stageIndex);

// Applies the modifiers that complete or restart stages at a login, or at the start of a raid.
void RefreshQuestProgress(Quest& quest, bool onLogin, bool onEnterSession);

}  // namespace QuestExtensions

// Actions at the beginning and the end of stages.
namespace ScriptingEventsUtils {

// Events of a group are published before those of its first stage, and after those of its last stage.
void PublishEventsOnStageActivation(const Quest& quest, int32_t stageIndex, core::IEventPublisher& eventPublisher);
void PublishEventsOnStageCompletion(const Quest& quest, int32_t stageIndex, core::IEventPublisher& eventPublisher);
void InitializeObjectivesOnStageActivation(const Quest& quest, int32_t stageIndex);

}  // namespace ScriptingEventsUtils
}  // namespace meta
