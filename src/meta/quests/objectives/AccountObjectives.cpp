/*
 * Decides how far a game event advances the quest objectives that are met outside of raids, and
 * registers their fields with the type system. An event reaches an objective through Count, or
 * through GetProgressChange for the kinds that handle the raw event, and the answer is an amount
 * of progress. Most conditions are yes or no and give 1 or 0, while items and currencies give
 * quantities. The objectives here keep no state between events, except for the time objective,
 * whose start has to be set before it can complete and travels with the saved quest state.
 */
#include "meta/quests/objectives/AccountObjectives.h"

#include "core/time/DateTimeUtils.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/filters/ItemValueFilters.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "meta/account/AccountEvents.h"
#include "meta/quests/Quest.h"
#include "meta/quests/messages/QuestNotification.h"

namespace meta {

// --- Items and money

int64_t CountItems(std::span<const core::UniqueId> itemIds, const items::ItemsFilterPtr& itemsFilter,
                   const ChangeQuestProgressContext& context) {
  // The account's items provider is asked first, and the items manager only for ids it doesn't
  // find. Ids unknown to both add nothing. An id listed twice is counted twice, since nothing
  // removes duplicates.
  int64_t count = 0;
  for (const core::UniqueId& itemId : itemIds) {
    const items::Item* item = context.ItemsProvider.FindItem(itemId, false, true);
    if (!item) item = context.ItemsManager.Find(itemId);
    if (item && IsNullOrCompatible(itemsFilter, *item)) count += items::ItemUtils::GetQuantity(*item);
  }
  return count;
}

// Progress is the quantity bought, not the number of purchases: a matching stack of 30 adds 30.
// Purchases of other accounts add 0.
int64_t BuyItemsObjective::Count(const ItemsBoughtEventArgs& bought, const ChangeQuestProgressContext& context) const {
  return bought.AccountId == context.AccountId ? CountItems(bought.BoughtItemIds, ItemsFilter, context) : 0;
}

// Works like BuyItemsObjective::Count, with the ids of the crafted items.
int64_t CraftItemsObjective::Count(const ItemsCraftedEventArgs& crafted,
                                   const ChangeQuestProgressContext& context) const {
  return crafted.AccountId == context.AccountId ? CountItems(crafted.CraftedItemIds, ItemsFilter, context) : 0;
}

// Prices are lists of item templates with counts, so the currency type has to be looked up in each
// template. Several entries of the same currency add up: 100 and 50 of the required type give 150.
// Entries without a known template or without a currency component are passed over.
int64_t CurrencyObjectivesUtils::CheckCurrencyOperation(const items::PriceDto& currencies,
                                                        items::CurrencyType requiredCurrencyType,
                                                        const items::IItemsManager& itemsManager) {
  int64_t amount = 0;
  for (const items::ItemAsResource& resource : currencies.Items) {
    const items::Item* itemTemplate = itemsManager.TryGetTemplate(resource.ItemTemplateId);
    const auto* currency = itemTemplate ? itemTemplate->GetComponent<items::CurrencyComponent>() : nullptr;
    if (currency && currency->Type() == requiredCurrencyType) amount += resource.Count;
  }
  return amount;
}

int64_t EarnCurrencyObjective::Count(const items::CurrencyEarnedEventArgs& earned,
                                     const ChangeQuestProgressContext& context) const {
  // The account is compared before the sum, which spares the template lookups for other players'
  // earnings.
  if (earned.AccountId != context.AccountId) return 0;
  return CurrencyObjectivesUtils::CheckCurrencyOperation(earned.EarnedCurrencies, CurrencyType, context.ItemsManager);
}

// Progress grows by the amount spent, as a positive sum of the matching entries in the event.
int64_t SpendCurrencyObjective::Count(const items::CurrencySpentEventArgs& spent,
                                      const ChangeQuestProgressContext& context) const {
  if (spent.AccountId != context.AccountId) return 0;
  return CurrencyObjectivesUtils::CheckCurrencyOperation(spent.SpentCurrencies, CurrencyType, context.ItemsManager);
}

void GiveItemObjective::InitializeFrom(int32_t objectiveIndex, QuestModifiers modifiers,
                                       const QuestObjectiveStateCompressed& state) {
  // The base class gets the state first, and the override is read only afterwards. `modifiers` is
  // moved from here and must not be used below.
  QuestObjective::InitializeFrom(objectiveIndex, std::move(modifiers), state);
  // Without an override the filter stays as it was. With one, the new filter replaces it entirely
  // instead of narrowing it.
  if (!OverriddenTargetId) return;
  ItemsFilter = std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAll,
                                                              std::vector<core::UniqueId>{*OverriddenTargetId});
}

int64_t TakeItemsObjective::Count(const TakeQuestItemsEventArgs& taken,
                                  const ChangeQuestProgressContext& context) const {
  // The result is 1 for a matching event, however many items were taken.
  return taken.AccountId == context.AccountId && IsNamedBy(taken);
}

// --- Quests

int64_t QuestAccomplishmentObjective::Count(const QuestProgressChangedEventArgs& changed,
                                            const ChangeQuestProgressContext& context) const {
  // These three have to match for every state. The stage is looked at only afterwards, because it
  // matters to quests in progress alone.
  if (changed.AccountId != context.AccountId || changed.QuestId != QuestId || changed.State != State) return 0;
  // With State InProgress and StageIndex 2, only a change to stage 2 counts. With StageIndex 0, or
  // with another State, the stage of the event is ignored.
  return State != QuestState::InProgress || StageIndex < 1 || changed.StageIndex == StageIndex;
}

// --- The shelter

int64_t SentItemsToShelterModuleObjective::Count(const ShelterModuleItemsSentEventArgs& sent,
                                                 const ChangeQuestProgressContext& context) const {
  // The level is a minimum, but the flag has to be equal: with AllRequiredItemsSent set, only an
  // event that reports all items as sent counts.
  return sent.AccountId == context.AccountId && sent.ShelterModuleFoundationId == ShelterModuleFoundationId &&
         sent.Level >= Level && sent.AllItemsSent == AllRequiredItemsSent;
}

int64_t UpgradeShelterModuleObjective::Count(const ShelterModuleUpgradeEventArgs& upgrade,
                                             const ChangeQuestProgressContext& context) const {
  // The status is compared only at the exact level, since a higher level implies that this one was
  // passed. For Level 2 and status Ready, an event for level 3 counts with any status, but one for
  // level 2 only when it is Ready.
  return upgrade.AccountId == context.AccountId && upgrade.ShelterModuleFoundationId == ShelterModuleFoundationId &&
         (upgrade.Level > Level || (upgrade.Level == Level && upgrade.Status == Status));
}

// --- Logins, game events and notifications

std::optional<int64_t> ConnectExternalLoginProviderObjective::GetProgressChange(
    const ChangeQuestProgressContext& context) {
  // At most one of the two casts is expected to succeed, and the other gives null. Logging in
  // through the provider counts as well as linking it, so an account that was linked earlier can
  // still complete the objective.
  const auto* linked = engine::As<FirstLinkToExternalLoginProviderEventArgs>(&context.GameEvent);
  const auto* loggedIn = engine::As<LoggedInEventArgs>(&context.GameEvent);
  const bool isConnected = (linked && linked->ExternalLoginProvider == ExternalLoginProvider) ||
                           (loggedIn && loggedIn->ExternalLoginProvider == ExternalLoginProvider);
  // An empty result means that the event doesn't concern the objective, as opposed to a change of
  // 0.
  return isConnected ? std::optional<int64_t>(1) : std::nullopt;
}

std::optional<int64_t> GameEventTriggerredObjective::GetProgressChange(const ChangeQuestProgressContext& context) {
  // The pattern does the whole comparison, so any restriction on the event has to be part of it.
  // Without a pattern nothing matches.
  return ObjectiveEvent && ObjectiveEvent->IsMatched(context.GameEvent) ? std::optional<int64_t>(1) : std::nullopt;
}

bool ReactOnNotificationObjective::QuestNotificationCondition::Equals(
    const core::INotificationData& notificationData) const {
  // Notifications of other types give null here and never match, whatever quest they belong to.
  const auto* notification = engine::As<QuestNotification>(&notificationData);
  return notification && notification->QuestDataId == QuestDataId;
}

// --- Time

void RelativeTimeObjective::Initialize() {
  // Sets the start only if there is none, so that initializing a restored objective again doesn't
  // restart its clock.
  if (_startedAtUtc == engine::UtcTime()) _startedAtUtc = core::DateTimeUtils::UtcNow();
}

// Clearing the start stops the objective: Count gives 0 until Initialize or UpdateStartTime sets a
// new one.
void RelativeTimeObjective::DropProgress() {
  QuestObjective::DropProgress();
  _startedAtUtc = {};
}

int64_t RelativeTimeObjective::GetTimePassed(engine::UtcTime utcTime) const {
  // For a date, the time passed is the current time itself, so that GetTimeLeft can subtract it
  // from the target in both modes. The start plays no part in that subtraction.
  return TargetProgressTimeType == TimeType::AbsoluteTime ? utcTime.Ticks() : (utcTime - _startedAtUtc).Ticks();
}

// Gives the whole target at once when the time is up, and 0 before, so there is no partial
// progress. For a duration of 600,000,000 ticks (60 s), an event 45 s after the start leaves
// 150,000,000 ticks and gives 0; at 60 s nothing is left and the result is 600,000,000. A start is
// required even for a date.
int64_t RelativeTimeObjective::Count(const QuestTimeChangedEventArgs& time, const ChangeQuestProgressContext&) const {
  return _startedAtUtc != engine::UtcTime() && GetTimeLeft(time.UtcNow) <= 0 ? TargetProgress() : 0;
}

QuestObjectiveStateCompressed RelativeTimeObjective::GetCompressed() const {
  QuestObjectiveStateCompressed state = QuestObjective::GetCompressed();
  // An unset start is left out of the state, and InitializeFrom reads a missing entry back as
  // unset.
  if (_startedAtUtc != engine::UtcTime()) state.SetAdditional(kStartedAtUtcKey, _startedAtUtc.Ticks());
  return state;
}

void RelativeTimeObjective::InitializeFrom(int32_t objectiveIndex, QuestModifiers modifiers,
                                           const QuestObjectiveStateCompressed& state) {
  QuestObjective::InitializeFrom(objectiveIndex, std::move(modifiers), state);
  const engine::AnyValue* startedAtUtc = state.GetAdditional(kStartedAtUtcKey);
  // A missing entry, or one that isn't an integer, falls back to 0 ticks, which stands for "not
  // started". The key and the unit have to stay the same as in GetCompressed, or saved clocks are
  // lost.
  _startedAtUtc = engine::UtcTime::FromTicks(startedAtUtc ? startedAtUtc->AsInt64().value_or(0) : 0);
}

// --- Descriptions

void BuyItemsObjective::Describe(engine::TypeBuilder<BuyItemsObjective>& t) {
  // The registered names are strings of their own: renaming a C++ member doesn't change them. The
  // base is given as QuestObjective, although the class derives from it through a template in
  // between.
  t.TypeId("BuyItemsObjective").Base<QuestObjective>();
  t.Field("ItemsFilter", &BuyItemsObjective::ItemsFilter);
}

void CraftItemsObjective::Describe(engine::TypeBuilder<CraftItemsObjective>& t) {
  t.TypeId("CraftItemsObjective").Base<QuestObjective>();
  t.Field("ItemsFilter", &CraftItemsObjective::ItemsFilter);
}

void EarnCurrencyObjective::Describe(engine::TypeBuilder<EarnCurrencyObjective>& t) {
  t.TypeId("EarnCurrencyObjective").Base<QuestObjective>();
  t.Field("CurrencyType", &EarnCurrencyObjective::CurrencyType);
}

void SpendCurrencyObjective::Describe(engine::TypeBuilder<SpendCurrencyObjective>& t) {
  t.TypeId("SpendCurrencyObjective").Base<QuestObjective>();
  t.Field("CurrencyType", &SpendCurrencyObjective::CurrencyType);
}

void GiveItemObjective::Describe(engine::TypeBuilder<GiveItemObjective>& t) {
  t.TypeId("GiveItemObjective").Base<QuestObjective>();
  t.Field("ItemsFilter", &GiveItemObjective::ItemsFilter);
}

// Only the fields that configure the objective are registered; Count reads none of them.
void TakeItemsObjective::Describe(engine::TypeBuilder<TakeItemsObjective>& t) {
  t.TypeId("TakeItemsObjective").Base<QuestObjective>();
  t.Field("Items", &TakeItemsObjective::Items);
  t.Field("LetterMessage", &TakeItemsObjective::LetterMessage);
  t.Field("LetterExpiresOverride", &TakeItemsObjective::LetterExpiresOverride);
  t.Field("LetterRewardsExpires", &TakeItemsObjective::LetterRewardsExpires);
  t.Field("LetterIgnoresPartialWipe", &TakeItemsObjective::LetterIgnoresPartialWipe);
}

void QuestAccomplishmentObjective::Describe(engine::TypeBuilder<QuestAccomplishmentObjective>& t) {
  t.TypeId("QuestAccomplishmentObjective").Base<QuestObjective>();
  t.Field("QuestId", &QuestAccomplishmentObjective::QuestId);
  t.Field("StageIndex", &QuestAccomplishmentObjective::StageIndex);
  t.Field("State", &QuestAccomplishmentObjective::State);
}

void TakeAllQuestCompleteRewardObjective::Describe(engine::TypeBuilder<TakeAllQuestCompleteRewardObjective>& t) {
  t.TypeId("TakeAllQuestCompleteRewardObjective").Base<QuestObjective>();
  t.Field("QuestId", &TakeAllQuestCompleteRewardObjective::QuestId);
}

void TakeAllGlobalMapMissionRewardObjective::Describe(engine::TypeBuilder<TakeAllGlobalMapMissionRewardObjective>& t) {
  t.TypeId("TakeAllGlobalMapMissionRewardObjective").Base<QuestObjective>();
  t.Field("MissionId", &TakeAllGlobalMapMissionRewardObjective::MissionId);
}

void SentItemsToShelterModuleObjective::Describe(engine::TypeBuilder<SentItemsToShelterModuleObjective>& t) {
  t.TypeId("SentItemsToShelterModuleObjective").Base<QuestObjective>();
  t.Field("ShelterModuleFoundationId", &SentItemsToShelterModuleObjective::ShelterModuleFoundationId);
  t.Field("Level", &SentItemsToShelterModuleObjective::Level);
  t.Field("AllRequiredItemsSent", &SentItemsToShelterModuleObjective::AllRequiredItemsSent);
}

void UpgradeShelterModuleObjective::Describe(engine::TypeBuilder<UpgradeShelterModuleObjective>& t) {
  t.TypeId("UpgradeShelterModuleObjective").Base<QuestObjective>();
  t.Field("ShelterModuleFoundationId", &UpgradeShelterModuleObjective::ShelterModuleFoundationId);
  t.Field("Level", &UpgradeShelterModuleObjective::Level);
  t.Field("Status", &UpgradeShelterModuleObjective::Status);
}

void ConnectExternalLoginProviderObjective::Describe(engine::TypeBuilder<ConnectExternalLoginProviderObjective>& t) {
  t.TypeId("ConnectExternalLoginProviderObjective").Base<QuestObjective>();
  t.Field("ExternalLoginProvider", &ConnectExternalLoginProviderObjective::ExternalLoginProvider);
}

void GameEventTriggerredObjective::Describe(engine::TypeBuilder<GameEventTriggerredObjective>& t) {
  t.TypeId("GameEventTriggerredObjective").Base<QuestObjective>();
  t.Field("ObjectiveEvent", &GameEventTriggerredObjective::ObjectiveEvent);
}

void UiWindowInteractObjective::Describe(engine::TypeBuilder<UiWindowInteractObjective>& t) {
  t.TypeId("UiWindowInteractObjective").Base<QuestObjective>();
  t.Field("WindowId", &UiWindowInteractObjective::WindowId);
  t.Field("InteractionType", &UiWindowInteractObjective::InteractionType);
}

void ReactOnNotificationObjective::Describe(engine::TypeBuilder<ReactOnNotificationObjective>& t) {
  t.TypeId("ReactOnNotificationObjective").Base<QuestObjective>();
  t.Field("NotificationCondition", &ReactOnNotificationObjective::NotificationCondition);
}

// Registered as an implementation of the interface, not with a base class, so that it can stand
// behind the NotificationCondition pointer.
void ReactOnNotificationObjective::QuestNotificationCondition::Describe(
    engine::TypeBuilder<QuestNotificationCondition>& t) {
  t.TypeId("QuestNotificationCondition").Implements<INotificationCondition>();
  t.Field("QuestDataId", &QuestNotificationCondition::QuestDataId);
}

// The start time isn't registered here, because GetCompressed and InitializeFrom carry it as part
// of the quest's progress.
void RelativeTimeObjective::Describe(engine::TypeBuilder<RelativeTimeObjective>& t) {
  t.TypeId("RelativeTimeObjective").Base<QuestObjective>();
  t.Field("TargetProgressTimeType", &RelativeTimeObjective::TargetProgressTimeType);
}

void Describe(engine::TypeBuilder<RelativeTimeObjective::TimeType>& t) {
  using enum RelativeTimeObjective::TimeType;
  // A new kind of time needs an entry here and a case in GetTimePassed, which treats everything
  // but AbsoluteTime as relative.
  t.Value("RelativeTime", RelativeTime).Value("AbsoluteTime", AbsoluteTime);
}

}  // namespace meta
