#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "meta/quests/QuestData.h"
#include "meta/quests/objectives/QuestObjective.h"

namespace meta {

// A stage of a running quest, or a group of them. Stages form a tree below the quest's root; events go down it.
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
  // Passed over for the sake of a later stage. Not stored.
  bool IsSkipped() const { return _isSkipped; }
  float OverrideNotificationTimeForTutorial() const {
    return Data.UseTutorialOptions ? Data.OverrideNotificationTimeForTutorial : -1;
  }
  // Whether the notice of the next stage follows that of this one by itself.
  virtual bool NeedShowNextStageNotificationAutomaticallyForTutorial() const;

  // The stage with objectives that is under way, -1 when all are done.
  virtual int32_t GetActiveStageIndex() const = 0;
  virtual bool IsCompleted() const = 0;
  virtual CompletionType GetCompletionType() const = 0;
  virtual bool IsJustStarted() const = 0;  // nothing is reached yet
  virtual bool IsStageTrusted() const = 0;
  virtual bool HasOverrides() const = 0;

  virtual int32_t GetObjectivesCount() const { return 0; }
  // Null for groups, and, with an Error in the log, when there is none.
  virtual QuestObjective* GetObjective(int32_t /*objectiveIndex*/) const { return nullptr; }
  // Null when all is done.
  virtual QuestObjective* GetFirstActiveObjective() const = 0;

  // Whether the event changed anything.
  virtual bool TryChangeProgress(const ChangeQuestProgressContext& context) = 0;
  // For events that don't count here.
  virtual void UpdateWithoutProgress(const ChangeQuestProgressContext& context) = 0;
  // Shows the event to the modifiers, of which some remember where the player is, and moves nothing on.
  virtual void HandleModifiers(const ChangeQuestProgressContext& context) = 0;
  virtual void ForceComplete() = 0;
  virtual void DropProgress() { _isSkipped = false; }
  void SkipProgress() {
    ForceComplete();
    _isSkipped = true;
  }

 protected:
  // Does what the stage's own modifiers ask for and tells whether that changed anything. Nothing when the event may go
  // further down.
  std::optional<bool> ApplyModifiers(const ChangeQuestProgressContext& context);

 private:
  const core::UniqueId _questId;
  const core::UniqueId _questDataId;
  const int32_t _stageIndex;
  bool _isSkipped = false;
};

// A stage with objectives, which are open all at once.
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

  std::vector<AbstractQuestStage*> Stages;  // those directly below, by their index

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
  // Offers the event to one of the stages below. When it changes nothing there and the stage can be skipped, to the
  // next one; if that helps, the first is skipped.
  bool TryChangeProgressFrom(size_t child, const ChangeQuestProgressContext& context);
  size_t FindFirstNotCompleted() const;  // the count of stages when all are done
};

class Quest;

// The group of all stages that have no parent.
class QuestStageRoot final : public QuestStageGroup {
 public:
  explicit QuestStageRoot(Quest& quest);
  bool TryChangeProgress(const ChangeQuestProgressContext& context) override;

 private:
  Quest& _quest;
};

// Where a quest stands.
struct QuestProgress {
  int32_t CurrentStageIndex = 0;  // the last one when all is done
  bool IsCompleted = false;
  AbstractQuestStage* Stage = nullptr;  // that one
  // Bit i % 32 stands for objective i. The second has those whose count is full, which some kinds judge otherwise.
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

// A running quest of one account. It is made of its stored state whenever something happens, and written back when that
// has changed it (QuestFactory.h).
class Quest {
 public:
  using RewardOverrides = std::optional<QuestRewardByCompletionType>;

  Quest(const core::UniqueId& id, QuestDataPtr data, std::vector<std::unique_ptr<AbstractQuestStage>> stages = {},
        RewardOverrides overrideRewards = {});
  Quest(const Quest&) = delete;
  Quest& operator=(const Quest&) = delete;

  const QuestDataPtr Data;
  const core::UniqueId Id;                                        // not that of its data
  const std::vector<std::unique_ptr<AbstractQuestStage>> Stages;  // one for each of the data, groups included
  QuestStageRoot Root;

  const core::UniqueId& DataId() const { return Data->Id; }
  bool IsShadowQuest() const { return Data->AvailabilityInfo.IsShadowQuest; }
  bool IsDynamicQuest() const { return Data->DisplayInfo.IsDynamicQuest(); }
  bool SaveAsCompletedRequired() const { return Data->DisplayInfo.SaveAsCompletedRequired(); }

  // These are null, with an Error in the log, when there is none.
  AbstractQuestStage* GetStage(int32_t index) const;
  QuestObjective* GetObjective(int32_t stageIndex, int32_t objectiveIndex) const;

  QuestProgress GetCurrentProgress() const;
  bool IsCompleted() const;  // a quest without stages is
  QuestCompletionType GetCompletionType() const;
  bool HasOverrides() const;
  std::optional<QuestData::Reward> GetReward(QuestCompletionType completionType) const;
  void SetOverrideRewards(RewardOverrides overrideRewards) { _overrideRewards = std::move(overrideRewards); }
  const RewardOverrides& GetRewardOverride() const { return _overrideRewards; }

  // Whether the event changed anything. It may complete several stages, when later ones are fulfilled already.
  bool TryChangeProgress(const ChangeQuestProgressContext& context);
  // Completes the current stage, and those after it, if they are fulfilled already.
  void UpdateNewStagesProgressIfNeed(IStageProgressChecker* progressChecker, core::IEventPublisher* eventPublisher);
  void ForceComplete();

 private:
  void CheckProgressOfNextStages(const QuestProgress& progress, IStageProgressChecker* stageProgressChecker,
                                 core::IEventPublisher* eventPublisher);

  RewardOverrides _overrideRewards;
};
using QuestPtr = std::shared_ptr<Quest>;

namespace QuestExtensions {

// --- Finding one's way among the stages. Null when there is none.

// The topmost group that the stage is in, or itself.
AbstractQuestStage* GetRootStage(const Quest& quest, int32_t stageIndex);
AbstractQuestStage* GetNextRootStage(const Quest& quest, int32_t stageIndex);
AbstractQuestStage* GetPreviousStageWithObjectives(const Quest& quest, int32_t stageIndex);
// The last one that wasn't skipped.
AbstractQuestStage* GetLastCompletedStageWithObjectives(const Quest& quest);
// The group that the stage is the first, or the last, of.
AbstractQuestStage* GetGroupIfFirstStage(const Quest& quest, int32_t stageIndex);
AbstractQuestStage* GetGroupIfLastStage(const Quest& quest, int32_t stageIndex);

// Completes or restarts the stages that are to be at a login, or when a raid begins.
void RefreshQuestProgress(Quest& quest, bool onLogin, bool onEnterSession);

}  // namespace QuestExtensions

// What stages do when they begin and end.
namespace ScriptingEventsUtils {

// A group's events come before those of its first stage, and after those of its last one.
void PublishEventsOnStageActivation(const Quest& quest, int32_t stageIndex, core::IEventPublisher& eventPublisher);
void PublishEventsOnStageCompletion(const Quest& quest, int32_t stageIndex, core::IEventPublisher& eventPublisher);
void InitializeObjectivesOnStageActivation(const Quest& quest, int32_t stageIndex);

}  // namespace ScriptingEventsUtils
}  // namespace meta
