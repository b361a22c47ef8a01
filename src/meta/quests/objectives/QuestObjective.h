#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "core/events/EventBus.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "meta/guidance/FingerHints.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/messages/QuestBoxConfigurations.h"
#include "meta/state/AccountQuests.h"

namespace items {
class IAccountItemsProvider;
class IItemsManager;
class Item;
}  // namespace items

namespace meta {

class AbstractQuestGuideline;
class IStageProgressChecker;
class QuestStage;

// An event that is passed through a quest, with the data that objectives and modifiers need to check it.
struct ChangeQuestProgressContext {
  std::optional<int32_t> PlayerId;  // only in raids, like PlayerAccountItems and Tick
  core::UniqueId AccountId;
  const core::GameEventArgs& GameEvent;
  const items::IItemTemplatesRepository& ItemTemplatesRepository;
  items::IItemsManager& ItemsManager;
  items::IAccountItemsProvider& ItemsProvider;
  std::span<items::Item* const> PlayerAccountItems;
  std::optional<uint32_t> Tick;
  core::IEventPublisher* EventPublisher = nullptr;        // null: no events are published
  IStageProgressChecker* StageProgressChecker = nullptr;  // for stages that become current
  bool PassEventThroughAllStages = false;                 // not only the current stage
  bool HandleModifiersThroughAllStages = false;           // also those of other stages
};

// The answer of a modifier to an event. Of several answers, the highest counts.
enum class ModifierHandleResult : uint8_t { Matches = 0, NotMatches = 1, ShouldDropProgress = 2, ShouldComplete = 3 };

// A condition on an objective, a stage or a quest: selects the events that count, and those that reset the progress.
// Some modifiers only mark their owner for other rules. The kinds are in QuestModifiers.h.
class IQuestModifier {
 public:
  ENGINE_INTERFACE(IQuestModifier)
  virtual ModifierHandleResult Handle(const ChangeQuestProgressContext& context) = 0;
  // A copy for an active quest, without any state.
  virtual std::shared_ptr<IQuestModifier> CloneStaticData() const = 0;
};

namespace ModifiersHandler {

// Passes the event to all modifiers, and returns the highest answer.
ModifierHandleResult Handle(const QuestModifiers& modifiers, const ChangeQuestProgressContext& context);
// Copies the modifiers for another quest.
QuestModifiers Clone(const QuestModifiers& modifiers);
// The first modifier of exactly that class; null without one.
IQuestModifier* Find(const QuestModifiers& modifiers, const engine::TypeInfo& type);

}  // namespace ModifiersHandler

// An objective of a quest. It counts progress from 0 to a target. This is the base of all kinds; a kind decides which
// events count, and for how much:
//
//   class JumpObjective final : public QuestObjectiveKind<JumpObjective> {
//    public:
//     ENGINE_TYPE(JumpObjective)                       // Describe: .TypeId("JumpObjective").Base<QuestObjective>()
//     float MinHeight = 0;                             // design data; clones have it, too
//     std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override {
//       const auto* jump = engine::As<JumpedEventArgs>(&context.GameEvent);
//       if (!jump || jump->Height < MinHeight) return std::nullopt;
//       return 1;
//     }
//   };
class QuestObjective {
 public:
  ENGINE_TYPE(QuestObjective)

  struct ReadonlyData {
    ENGINE_RECORD(ReadonlyData)
    int64_t TargetProgress = 1;
    bool ChangeProgressTrusted = false;
    core::LocalizedReference LocalizedDescription;  // can contain {progress} and {target-progress}
    bool OverrideDescriptionFormat = false;
    core::LocalizedReference DescriptionFormat;  // can also contain {description}
    bool OverrideNotificationDescriptionFormat = false;
    core::LocalizedReference NotificationDescriptionFormat;
    bool HideInObjectives = false;
    bool HideInNotifications = false;
    std::string SpriteAtlasName;
    std::string SpriteName;
    core::LocalizedReference SpriteLocalizedDescription;
    bool HideObjectiveIcons = false;
    bool HideIfNotStartedOrComplete = false;
    std::vector<items::ItemWithOptionalContainer> AdditionalItemIcons;
    std::vector<std::shared_ptr<const FingerHintConfiguration>> FingerHints;
    std::vector<std::shared_ptr<const AbstractQuestGuideline>> Guidelines;
    bool FollowGuidelineRequired = false;  // the player has to follow the guideline
    core::LocalizedReference FollowGuidelineLocalizedMessage;
    std::shared_ptr<const QuestMessageBoxConfiguration> FollowGuidelineMessageConfiguration;
  };

  virtual ~QuestObjective() = default;
  QuestObjective& operator=(const QuestObjective&) = delete;

  std::shared_ptr<const ReadonlyData> Data = std::make_shared<ReadonlyData>();
  QuestModifiers Modifiers;
  // Replace the target of the design data; for dynamic quests.
  std::optional<core::UniqueId> OverriddenTargetId;
  std::optional<int64_t> OverriddenTargetProgress;

  // Null for templates.
  const QuestStage* Stage() const { return _stage; }
  void SetStage(const QuestStage* stage) { _stage = stage; }
  int32_t Index() const { return _index; }
  int64_t Progress() const { return _progress; }
  int64_t TargetProgress() const { return OverriddenTargetProgress.value_or(Data->TargetProgress); }
  bool HasOverrides() const { return OverriddenTargetId || OverriddenTargetProgress; }
  template <class T>
  bool HasModifier() const {
    return ModifiersHandler::Find(Modifiers, T::StaticType());
  }

  virtual bool IsCompleted() const { return _progress == TargetProgress(); }
  // Whether the server accepts progress that the client reports. Always true for kinds that only the client can judge.
  virtual bool IsTrusted() const { return Data->ChangeProgressTrusted; }

  // True when the event has changed the progress.
  bool TryChangeProgress(const ChangeQuestProgressContext& context);
  // True when the progress has changed. Publishes no event. The value is limited to 0 and the target.
  bool SetProgressManually(int64_t newValue);
  virtual void DropProgress() { SetProgressManually(0); }
  // For stages that are skipped or completed as a whole.
  virtual void Complete() { SetProgressManually(TargetProgress()); }

  // Called when the objective's stage becomes the current one.
  virtual void Initialize() {}
  // Called for events that don't count.
  virtual void UpdateWithoutProgress(const ChangeQuestProgressContext& /*context*/) {}

  // A kind can save further state as additional data, under other keys than these two.
  static constexpr int32_t kTargetProgressKey = 1;
  static constexpr int32_t kTargetIdKey = 2;
  virtual QuestObjectiveStateCompressed GetCompressed() const;
  virtual void InitializeFrom(int32_t objectiveIndex, QuestModifiers modifiers,
                              const QuestObjectiveStateCompressed& state);

  // A copy for another quest: has the design data, but no progress, overrides or modifiers.
  virtual std::shared_ptr<QuestObjective> CloneStaticData() const = 0;

 protected:
  QuestObjective() = default;
  QuestObjective(const QuestObjective& other) : Data(other.Data) {}

  // The progress by the event; nothing when the event doesn't count.
  virtual std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) = 0;

 private:
  const QuestStage* _stage = nullptr;
  int32_t _index = 0;
  int64_t _progress = 0;
};

// Implements CloneStaticData by copying: fields of the kind have to be design data, or reset themselves in a copy.
template <class Kind, class Base = QuestObjective>
class QuestObjectiveKind : public Base {
 public:
  std::shared_ptr<QuestObjective> CloneStaticData() const override {
    return std::make_shared<Kind>(static_cast<const Kind&>(*this));
  }
};

// Sets the progress of objectives at the beginning of their stage by the account's state, without waiting for an event.
class IStageProgressChecker {
 public:
  virtual ~IStageProgressChecker() = default;
  // The progress for the objective; nothing when it depends on events only.
  virtual std::optional<int64_t> GetProgress(const QuestObjective& objective) = 0;
};

class QuestObjectiveProgressChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestObjectiveProgressChangedEventArgs)
  core::UniqueId AccountId;
  core::UniqueId QuestId;  // the active quest, not its data
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
  int64_t ObjectiveProgress = 0;
};

}  // namespace meta
