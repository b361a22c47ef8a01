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
#include "meta/quests/AccountQuests.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/messages/QuestBoxConfigurations.h"

namespace items {
class IAccountItemsProvider;
class IItemsManager;
class Item;
}  // namespace items

namespace meta {

class AbstractQuestGuideline;
class IStageProgressChecker;
class QuestStage;

// An event on its way through a quest, with all that is needed to judge it.
struct ChangeQuestProgressContext {
  std::optional<int32_t> PlayerId;  // in raids only, as the items that the player brought and the tick
  core::UniqueId AccountId;
  const core::GameEventArgs& GameEvent;
  const items::IItemTemplatesRepository& ItemTemplatesRepository;
  items::IItemsManager& ItemsManager;
  items::IAccountItemsProvider& ItemsProvider;
  std::span<items::Item* const> PlayerAccountItems;
  std::optional<uint32_t> Tick;
  core::IEventPublisher* EventPublisher = nullptr;        // null: nothing is published
  IStageProgressChecker* StageProgressChecker = nullptr;  // for stages that become current
  bool PassEventThroughAllStages = false;                 // not only through the current one
  bool HandleModifiersThroughAllStages = false;           // they see it, wherever they stand
};

// What a modifier says to an event; of several, the highest answer counts.
enum class ModifierHandleResult : uint8_t { Matches = 0, NotMatches = 1, ShouldDropProgress = 2, ShouldComplete = 3 };

// A condition on an objective, a stage or a quest: which events count, and which undo what was reached. Some are mere
// marks, which other rules look for. The kinds are in QuestModifiers.h.
class IQuestModifier {
 public:
  ENGINE_INTERFACE(IQuestModifier)
  virtual ModifierHandleResult Handle(const ChangeQuestProgressContext& context) = 0;
  // For one running quest: nothing has happened to it yet.
  virtual std::shared_ptr<IQuestModifier> CloneStaticData() const = 0;
};

namespace ModifiersHandler {

// Every one of them sees the event.
ModifierHandleResult Handle(const QuestModifiers& modifiers, const ChangeQuestProgressContext& context);
// For another quest.
QuestModifiers Clone(const QuestModifiers& modifiers);
// The first of exactly that class, null without one.
IQuestModifier* Find(const QuestModifiers& modifiers, const engine::TypeInfo& type);

}  // namespace ModifiersHandler

// What is to be done, counted from 0 to a target. This is the base of all kinds; a kind tells which events count, and
// for how much:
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
    core::LocalizedReference LocalizedDescription;  // knows "progress" and "target-progress"
    bool OverrideDescriptionFormat = false;
    core::LocalizedReference DescriptionFormat;  // knows "description" as well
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
    bool FollowGuidelineRequired = false;  // the player may do nothing else
    core::LocalizedReference FollowGuidelineLocalizedMessage;
    std::shared_ptr<const QuestMessageBoxConfiguration> FollowGuidelineMessageConfiguration;
  };

  virtual ~QuestObjective() = default;
  QuestObjective& operator=(const QuestObjective&) = delete;

  std::shared_ptr<const ReadonlyData> Data = std::make_shared<ReadonlyData>();
  QuestModifiers Modifiers;
  // In place of what the data names; dynamic quests have them.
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
  // Whether the player's client is believed about it. Kinds that only it can know of always are.
  virtual bool IsTrusted() const { return Data->ChangeProgressTrusted; }

  // Whether it changed anything.
  bool TryChangeProgress(const ChangeQuestProgressContext& context);
  // Whether it changed; tells nobody. Progress always stays between 0 and the target.
  bool SetProgressManually(int64_t newValue);
  virtual void DropProgress() { SetProgressManually(0); }

  // The stage has become current.
  virtual void Initialize() {}
  // An event that doesn't count.
  virtual void UpdateWithoutProgress(const ChangeQuestProgressContext& /*context*/) {}

  // A kind with a state of its own keeps it among the additional data, under other keys than these.
  static constexpr int32_t kTargetProgressKey = 1;
  static constexpr int32_t kTargetIdKey = 2;
  virtual QuestObjectiveStateCompressed GetCompressed() const;
  virtual void InitializeFrom(int32_t objectiveIndex, QuestModifiers modifiers,
                              const QuestObjectiveStateCompressed& state);

  // The same for another quest: design data without progress, overrides and modifiers.
  virtual std::shared_ptr<QuestObjective> CloneStaticData() const = 0;

 protected:
  QuestObjective() = default;
  QuestObjective(const QuestObjective& other) : Data(other.Data) {}

  // How much the event is worth, nothing when it doesn't count.
  virtual std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) = 0;

 private:
  const QuestStage* _stage = nullptr;
  int32_t _index = 0;
  int64_t _progress = 0;
};

// Clones by copying: what the kind declares has to be design data, or begin afresh in a copy.
template <class Kind, class Base = QuestObjective>
class QuestObjectiveKind : public Base {
 public:
  std::shared_ptr<QuestObjective> CloneStaticData() const override {
    return std::make_shared<Kind>(static_cast<const Kind&>(*this));
  }
};

// Lets objectives about what an account has catch up when their stage begins, without waiting for an event.
class IStageProgressChecker {
 public:
  virtual ~IStageProgressChecker() = default;
  // The progress that it should have; nothing when there is none to give.
  virtual std::optional<int64_t> GetProgress(const QuestObjective& objective) = 0;
};

class QuestObjectiveProgressChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestObjectiveProgressChangedEventArgs)
  core::UniqueId AccountId;
  core::UniqueId QuestId;  // the quest's own, not that of its data
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
  int64_t ObjectiveProgress = 0;
};

}  // namespace meta
