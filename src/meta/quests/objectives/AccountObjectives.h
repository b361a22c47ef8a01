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
#include "items/filters/IItemsFilter.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/events/TrustedEvents.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/objectives/EventObjective.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shops/ShopEvents.h"

// The kinds of objectives that are reached between raids: with items and money, in the shelter, on the screens. Filters
// that are absent accept everything.
namespace meta {

// --- Items and money

// How many of these items an account has got, stacks by their quantity.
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

// How much of that currency there is among them.
int64_t CheckCurrencyOperation(const items::PriceDto& currencies, items::CurrencyType requiredCurrencyType,
                               const items::IItemsManager& itemsManager);

}  // namespace CurrencyObjectivesUtils

// No event counts: the player sends the items to the quest giver.
class GiveItemObjective final : public QuestObjectiveKind<GiveItemObjective> {
 public:
  ENGINE_TYPE(GiveItemObjective)
  items::ItemsFilterPtr ItemsFilter;

  // An overridden target is the template that is asked for.
  void InitializeFrom(int32_t objectiveIndex, QuestModifiers modifiers,
                      const QuestObjectiveStateCompressed& state) override;

 private:
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext&) override { return {}; }
};

// The quest giver has something for the player. What has no room in the inventory comes with a letter.
class TakeItemsObjective final : public EventObjective<TakeItemsObjective, TakeQuestItemsEventArgs> {
 public:
  ENGINE_TYPE(TakeItemsObjective)
  std::vector<items::ItemWithOptionalContainer> Items;
  items::RewardTextPtr LetterMessage;
  std::optional<int32_t> LetterExpiresOverride;  // seconds, as the next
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
  core::UniqueId QuestId;  // of its data
  int32_t StageIndex = 0;  // only for quests in progress; any stage below 1
  QuestState State = QuestState::InProgress;

 private:
  int64_t Count(const QuestProgressChangedEventArgs& changed, const ChangeQuestProgressContext& context) const override;
};

class TakeAllQuestCompleteRewardObjective final
    : public EventObjective<TakeAllQuestCompleteRewardObjective, items::TakeAllQuestCompleteRewardEventArgs> {
 public:
  ENGINE_TYPE(TakeAllQuestCompleteRewardObjective)
  core::UniqueId QuestId;  // of its data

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
  core::UniqueId MissionId;  // of its data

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
  int32_t Level = 0;  // or a higher one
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
  items::ShelterModuleStatus Status = items::ShelterModuleStatus::Ready;  // of that level; a higher one will do as well

 private:
  int64_t Count(const ShelterModuleUpgradeEventArgs& upgrade, const ChangeQuestProgressContext& context) const override;
};

// --- What the player does on the screens

class ConnectExternalLoginProviderObjective final : public QuestObjectiveKind<ConnectExternalLoginProviderObjective> {
 public:
  ENGINE_TYPE(ConnectExternalLoginProviderObjective)
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;

 private:
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override;
};

// Waits for an event like this one.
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

  // About that quest.
  class QuestNotificationCondition final : public INotificationCondition {
   public:
    ENGINE_TYPE(QuestNotificationCondition)
    core::UniqueId QuestDataId;
    bool Equals(const core::INotificationData& notificationData) const override;
  };

  std::shared_ptr<const INotificationCondition> NotificationCondition;  // nothing counts without one

  bool IsTrusted() const override { return true; }

 private:
  int64_t Count(const ReactOnNotificationEventArgs& reaction, const ChangeQuestProgressContext&) const override {
    return NotificationCondition && reaction.NotificationData &&
           NotificationCondition->Equals(*reaction.NotificationData);
  }
};

// --- Time

// Complete when its time has come; all times are ticks of 100 ns. The start is stored with the quest.
class RelativeTimeObjective final : public EventObjective<RelativeTimeObjective, QuestTimeChangedEventArgs> {
 public:
  ENGINE_TYPE(RelativeTimeObjective)
  // The target is a time since the start, or a date.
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

  engine::UtcTime _startedAtUtc;  // the minimum before it has started
};
void Describe(engine::TypeBuilder<RelativeTimeObjective::TimeType>& t);

}  // namespace meta
