#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "core/events/NotificationData.h"
#include "core/prefs/AccountPreferences.h"
#include "items/components/ShelterComponents.h"
#include "items/data/LetterDescription.h"
#include "items/events/CurrencyEvents.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsFilter.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/events/TrustedEvents.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/objectives/EventObjective.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shops/ShopEvents.h"

// The kinds of objectives that are completed between raids: with items and currencies, in the shelter, and on screens.
// Missing filters accept everything.
namespace meta {

// --- Items and currencies

// The number of matching items, counting the quantity of stacks.
int64_t CountItems(std::span<const core::UniqueId> itemIds, const items::ItemsFilterPtr& itemsFilter,
                   const ChangeQuestProgressContext& context);

class BuyItemsObjective final : public EventObjective<BuyItemsObjective, ItemsBoughtEventArgs> {
 public:
  ENGINE_TYPE(BuyItemsObjective)
  items::ItemsFilterPtr ItemsFilter;

 private:
  int64_t Count(const ItemsBoughtEventArgs& bought, const ChangeQuestProgressContext& context) const override;
};

class CraftItemsObjective final : public EventObjective<CraftItemsObjective, ItemsCraftedEventArgs> {
 public:
  ENGINE_TYPE(CraftItemsObjective)
  items::ItemsFilterPtr ItemsFilter;

 private:
  int64_t Count(const ItemsCraftedEventArgs& crafted, const ChangeQuestProgressContext& context) const override;
};

class EarnCurrencyObjective final : public EventObjective<EarnCurrencyObjective, items::CurrencyEarnedEventArgs> {
 public:
  ENGINE_TYPE(EarnCurrencyObjective)
  items::CurrencyType CurrencyType = items::CurrencyType::Zazoru;

 private:
  int64_t Count(const items::CurrencyEarnedEventArgs& earned, const ChangeQuestProgressContext& context) const override;
};

class SpendCurrencyObjective final : public EventObjective<SpendCurrencyObjective, items::CurrencySpentEventArgs> {
 public:
  ENGINE_TYPE(SpendCurrencyObjective)
  items::CurrencyType CurrencyType = items::CurrencyType::Zazoru;

 private:
  int64_t Count(const items::CurrencySpentEventArgs& spent, const ChangeQuestProgressContext& context) const override;
};

namespace CurrencyObjectivesUtils {

// The amount of the currency in `currencies`.
int64_t CheckCurrencyOperation(const items::PriceDto& currencies, items::CurrencyType requiredCurrencyType,
                               const items::IItemsManager& itemsManager);

}  // namespace CurrencyObjectivesUtils

// Counts no events: the player sends the items by an operation.
class GiveItemObjective final : public QuestObjectiveKind<GiveItemObjective> {
 public:
  ENGINE_TYPE(GiveItemObjective)
  items::ItemsFilterPtr ItemsFilter;

  // An overridden target is the template of the required items.
  void InitializeFrom(int32_t objectiveIndex, QuestModifiers modifiers,
                      const QuestObjectiveStateCompressed& state) override;

 private:
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext&) override { return {}; }
};

// The player has to take items from the quest. Items that don't fit into the inventory are sent by letter.
class TakeItemsObjective final : public EventObjective<TakeItemsObjective, TakeQuestItemsEventArgs> {
 public:
  ENGINE_TYPE(TakeItemsObjective)
  std::vector<items::ItemWithOptionalContainer> Items;
  items::RewardTextPtr LetterMessage;
  std::optional<int32_t> LetterExpiresOverride;  // this and the next are in seconds
  std::optional<int32_t> LetterRewardsExpires;
  bool LetterIgnoresPartialWipe = false;

 private:
  int64_t Count(const TakeQuestItemsEventArgs& taken, const ChangeQuestProgressContext& context) const override;
};

// --- Quests and missions

class QuestAccomplishmentObjective final
    : public EventObjective<QuestAccomplishmentObjective, QuestProgressChangedEventArgs> {
 public:
  ENGINE_TYPE(QuestAccomplishmentObjective)
  core::UniqueId QuestId;  // the id of its data
  int32_t StageIndex = 0;  // only for quests in progress; below 1: any stage
  QuestState State = QuestState::InProgress;

 private:
  int64_t Count(const QuestProgressChangedEventArgs& changed, const ChangeQuestProgressContext& context) const override;
};

class TakeAllQuestCompleteRewardObjective final
    : public EventObjective<TakeAllQuestCompleteRewardObjective, items::TakeAllQuestCompleteRewardEventArgs> {
 public:
  ENGINE_TYPE(TakeAllQuestCompleteRewardObjective)
  core::UniqueId QuestId;  // the id of its data

 private:
  int64_t Count(const items::TakeAllQuestCompleteRewardEventArgs& taken,
                const ChangeQuestProgressContext&) const override {
    return taken.QuestDataId == QuestId;
  }
};

class TakeAllGlobalMapMissionRewardObjective final
    : public EventObjective<TakeAllGlobalMapMissionRewardObjective, items::TakeAllGlobalMapMissionRewardEventArgs> {
 public:
  ENGINE_TYPE(TakeAllGlobalMapMissionRewardObjective)
  core::UniqueId MissionId;  // the id of its data

 private:
  int64_t Count(const items::TakeAllGlobalMapMissionRewardEventArgs& taken,
                const ChangeQuestProgressContext&) const override {
    return taken.MissionDataId == MissionId;
  }
};

// --- The shelter

class SentItemsToShelterModuleObjective final
    : public EventObjective<SentItemsToShelterModuleObjective, ShelterModuleItemsSentEventArgs> {
 public:
  ENGINE_TYPE(SentItemsToShelterModuleObjective)
  core::UniqueId ShelterModuleFoundationId;
  int32_t Level = 0;  // a higher level counts, too
  bool AllRequiredItemsSent = false;

 private:
  int64_t Count(const ShelterModuleItemsSentEventArgs& sent, const ChangeQuestProgressContext& context) const override;
};

class UpgradeShelterModuleObjective final
    : public EventObjective<UpgradeShelterModuleObjective, ShelterModuleUpgradeEventArgs> {
 public:
  ENGINE_TYPE(UpgradeShelterModuleObjective)
  core::UniqueId ShelterModuleFoundationId;
  int32_t Level = 0;
  items::ShelterModuleStatus Status = items::ShelterModuleStatus::Ready;  // of that level; a higher level counts, too

 private:
  int64_t Count(const ShelterModuleUpgradeEventArgs& upgrade, const ChangeQuestProgressContext& context) const override;
};

// --- Actions on screens

class ConnectExternalLoginProviderObjective final : public QuestObjectiveKind<ConnectExternalLoginProviderObjective> {
 public:
  ENGINE_TYPE(ConnectExternalLoginProviderObjective)
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;

 private:
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override;
};

// Counts events that match a pattern.
class GameEventTriggerredObjective final : public QuestObjectiveKind<GameEventTriggerredObjective> {
 public:
  ENGINE_TYPE(GameEventTriggerredObjective)
  std::shared_ptr<const core::IEquitableGameEventArgs> ObjectiveEvent;

 private:
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override;
};

class UiWindowInteractObjective final : public EventObjective<UiWindowInteractObjective, UiWindowInteractEventArgs> {
 public:
  ENGINE_TYPE(UiWindowInteractObjective)
  int32_t WindowId = 0;
  UiWindowInteractionType InteractionType = UiWindowInteractionType::Open;

  bool IsTrusted() const override { return true; }

 private:
  int64_t Count(const UiWindowInteractEventArgs& interaction, const ChangeQuestProgressContext&) const override {
    return interaction.WindowId == WindowId && interaction.InteractionType == InteractionType;
  }
};

class ReactOnNotificationObjective final
    : public EventObjective<ReactOnNotificationObjective, ReactOnNotificationEventArgs> {
 public:
  ENGINE_TYPE(ReactOnNotificationObjective)

  class INotificationCondition {
   public:
    ENGINE_INTERFACE(INotificationCondition)
    virtual bool Equals(const core::INotificationData& notificationData) const = 0;
  };

  // The notification has to be about that quest.
  class QuestNotificationCondition final : public INotificationCondition {
   public:
    ENGINE_TYPE(QuestNotificationCondition)
    core::UniqueId QuestDataId;
    bool Equals(const core::INotificationData& notificationData) const override;
  };

  std::shared_ptr<const INotificationCondition> NotificationCondition;  // null: nothing counts

  bool IsTrusted() const override { return true; }

 private:
  int64_t Count(const ReactOnNotificationEventArgs& reaction, const ChangeQuestProgressContext&) const override {
    return NotificationCondition && reaction.NotificationData &&
           NotificationCondition->Equals(*reaction.NotificationData);
  }
};

// --- Time

// Complete at a certain time. All times are ticks of 100 ns. The start is saved with the quest.
class RelativeTimeObjective final : public EventObjective<RelativeTimeObjective, QuestTimeChangedEventArgs> {
 public:
  ENGINE_TYPE(RelativeTimeObjective)
  // Whether the target is a duration since the start, or a date.
  enum class TimeType : int32_t { RelativeTime = 0, AbsoluteTime = 1 };
  TimeType TargetProgressTimeType = TimeType::RelativeTime;

  int64_t GetTimeLeft(engine::UtcTime utcTime) const { return TargetProgress() - GetTimePassed(utcTime); }
  void UpdateStartTime(engine::UtcTime startedAtUtc) { _startedAtUtc = startedAtUtc; }

  void Initialize() override;
  void DropProgress() override;
  QuestObjectiveStateCompressed GetCompressed() const override;
  void InitializeFrom(int32_t objectiveIndex, QuestModifiers modifiers,
                      const QuestObjectiveStateCompressed& state) override;

 private:
  static constexpr int32_t kStartedAtUtcKey = 0;

  int64_t GetTimePassed(engine::UtcTime utcTime) const;
  int64_t Count(const QuestTimeChangedEventArgs& time, const ChangeQuestProgressContext& context) const override;

  engine::UtcTime _startedAtUtc;  // the minimum: not started yet
};
void Describe(engine::TypeBuilder<RelativeTimeObjective::TimeType>& t);

}  // namespace meta
