/*
 * Takes the calendars of an account through their life: creates them as items in the shelter
 * module, starts them, moves them from event to event and pays their rewards. Refresh does the
 * part that depends on time; events begin and end there. TakeReward and PurchaseEventCalendar
 * answer the player and work on the state that the last Refresh left. Event i of a calendar
 * belongs to event template i, so the lists are compared in length, or the events newly made,
 * before an index is used for both. Whether a quest is finished is read from the account's quest
 * lists.
 */
#include "meta/calendars/EventCalendarManager.h"

#include <algorithm>
#include <iterator>

#include "engine/log/Log.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/model/IItemsManager.h"
#include "items/model/Requirement.h"
#include "meta/account/AccountContext.h"
#include "meta/calendars/EventCalendarFilters.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/daily/DynamicQuestDraw.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"

namespace meta {

using core::UniqueId;
using engine::UtcTime;
using items::FilterPolicy;
using Event = EventCalendarComponent::Event;
using RewardUnlockRequirement = EventCalendarTemplate::RewardUnlockRequirement;

static const engine::Logger kLog = engine::Logger::Get("EventCalendarManager");

template <class T>
static bool Contains(const std::vector<T>& list, const T& value) {
  return std::ranges::find(list, value) != list.end();
}

// --- Refresh

void EventCalendarManager::Refresh(AccountContext& accountContext, UtcTime utcNow) const {
  items::Item* module = accountContext.FindShelterModuleWithComponent<EventCalendarsModuleComponent>();
  // The steps below use the container without checking it again.
  if (!module || !module->Container()) {
    kLog.Error("Incorrect event calendar module configuration while refresh");
    return;
  }
  // Finds calendars by the id of their template. The values point into components that the items
  // own, so the map is of use just during this call.
  Calendars calendars;
  for (items::Item& item : items::ItemsEnumerable(module->Container(), false)) {
    if (auto* calendar = item.GetComponent<EventCalendarComponent>()) {
      calendars.Set(calendar->TemplateId, calendar);
    } else {
      kLog.Error("Event calendar item without eventCalendarComponent (itemTemplateId={itemTemplateId};itemId={itemId})",
                 item.TemplateId(), item.Id());
    }
  }
  // Comes first and adds to the map, so that a new calendar can be activated within the same call.
  InitializeNewCalendars(accountContext, calendars, *module, utcNow);
  // Gathered after new calendars were put into the module, and kept in a local for both steps that
  // follow.
  const AccountContext::UnlockItems accountItems = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  ActivateInitializedCalendars(accountContext, calendars, accountItems.Items, utcNow);
  // Also handles the calendars that the step before has just activated. They need it: Activate
  // leaves the rewards and quest descriptions of the events empty, and the synchronization in this
  // step fills them in.
  UpdateActiveCalendars(accountContext, calendars, accountItems.Items, utcNow);
}

void EventCalendarManager::InitializeNewCalendars(AccountContext& accountContext, Calendars& calendars,
                                                  items::Item& module, UtcTime utcNow) const {
  // Refresh found the module by this component, so the pointer isn't null.
  const auto& moduleComponent = *module.GetComponent<EventCalendarsModuleComponent>();
  for (const auto& eventCalendarTemplate : _templates.GetAllData()) {
    // A calendar in any state counts here, also a completed one. As long as its item lies in the
    // module, the template doesn't get a second calendar.
    if (!eventCalendarTemplate->IsReadyForInitialization(utcNow) || calendars.Has(eventCalendarTemplate->Id)) continue;
    if (auto* calendar = Initialize(accountContext.ItemsManager(), moduleComponent, eventCalendarTemplate->Id, utcNow,
                                    accountContext.LastLoginLocalDateTimeDelta, module))
      calendars.Set(eventCalendarTemplate->Id, calendar);
  }
}

// Makes the item, sets its state and puts it into the module. On failure it returns null and
// removes the item again, so that none is left outside a container. The template then still has no
// calendar, and the next Refresh tries again if the template is still ready. The returned pointer
// belongs to the item.
EventCalendarComponent* EventCalendarManager::Initialize(
    items::IItemsManager& itemsManager, const EventCalendarsModuleComponent& eventCalendarsModuleComponent,
    const UniqueId& templateId, UtcTime utcNow, engine::Duration localDateTimeDelta, items::Item& eventCalendarModule) {
  const UniqueId& itemTemplateId = eventCalendarsModuleComponent.EventCalendarItemTemplateId();
  const items::ItemPtr item = itemsManager.Create(itemTemplateId);
  auto* calendar = item ? item->GetComponent<EventCalendarComponent>() : nullptr;
  if (!calendar) {
    kLog.Error("Cannot create calendar item (EventCalendarItemTemplateId={EventCalendarItemTemplateId})",
               itemTemplateId);
    if (item) itemsManager.Remove(item->Id());
    return nullptr;
  }
  // Set before the item goes into the module, so that no calendar lies there without the id of its
  // template.
  calendar->InitializeCalendar(templateId, utcNow, localDateTimeDelta);
  if (!items::ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*eventCalendarModule.Container(), *item)) {
    kLog.Error(
        "Can not add created calendar to calendar module (EventCalendarItemTemplateId={EventCalendarItemTemplateId};"
        "eventCalendarModuleTemplateId={eventCalendarModuleTemplateId})",
        itemTemplateId, eventCalendarModule.TemplateId());
    itemsManager.Remove(item->Id());
    return nullptr;
  }
  kLog.Info(
      "Initialized new event calendar (templateId={templateId};ItemId={ItemId};InitializedAtUtc={InitializedAtUtc};"
      "InitializedLocalDateTimeDelta={InitializedLocalDateTimeDelta};EventsCount={EventsCount})",
      templateId, item->Id(), calendar->InitializedAtUtc.ToString(), calendar->InitializedLocalDateTimeDelta.ToString(),
      calendar->Events.size());
  return calendar;
}

void EventCalendarManager::ActivateInitializedCalendars(AccountContext& accountContext, const Calendars& calendars,
                                                        AccountItems accountItems, UtcTime utcNow) const {
  for (const auto& [templateId, calendar] : calendars) {
    if (calendar->CalendarState != EventCalendarState::Initialized) continue;
    const EventCalendarTemplate* eventCalendarTemplate = _templates.TryGetData(templateId);
    if (!eventCalendarTemplate) {
      kLog.Error("Can not get event calendar template for initialized calendar (TemplateId={TemplateId})", templateId);
      continue;
    }
    // InitializedAtUtc already includes the player's offset, so the present time needs it too.
    // Plain UTC would move the start of each day by that offset.
    const UtcTime now = calendar->ToCalendarTime(utcNow);
    // A calendar that isn't due yet stays Initialized and is checked again by the next Refresh.
    if (!eventCalendarTemplate->IsActive(calendar->InitializedAtUtc, now, accountItems)) continue;
    kLog.Info("Activating calendar (TemplateId={TemplateId})", templateId);
    Activate(accountContext, accountItems, *eventCalendarTemplate, *calendar, 0, now);
  }
}

// Looks from `startIndex` on for the first event whose filter matches, and starts its quest. The
// events it passes become Failed. With four events, a start at 1 and a match at 3, events 1 and 2
// fail and event 3 becomes Active. If none matches, or `startIndex` is already behind the last
// event, the calendar is completed. `now` has to be in the calendar's time.
void EventCalendarManager::Activate(AccountContext& accountContext, AccountItems accountItems,
                                    const EventCalendarTemplate& eventCalendarTemplate,
                                    EventCalendarComponent& calendar, size_t startIndex, UtcTime now) {
  const std::vector<EventTemplate>& eventTemplates = eventCalendarTemplate.EventTemplates;
  if (calendar.CalendarState == EventCalendarState::Initialized) {
    // Makes one empty event for each template. This happens just in the state Initialized, so the
    // progress of a running calendar isn't overwritten.
    calendar.Events = std::vector<Event>(eventTemplates.size());
  } else if (calendar.Events.size() != eventTemplates.size()) {
    kLog.Error(
        "Incorrect configuration, events count missmatch while activate next event (templateId={templateId};"
        "EventTemplatesCount={EventTemplatesCount};EventsCount={EventsCount})",
        eventCalendarTemplate.Id, eventTemplates.size(), calendar.Events.size());
    return;
  }
  for (size_t i = startIndex; i < eventTemplates.size(); ++i) {
    const items::ItemsFilterPtr filter = GetActiveFilter(eventCalendarTemplate, i, now);
    if (!filter) {
      kLog.Error("Can not get active filter while activate (templateId={templateId};eventIndex={eventIndex})",
                 eventCalendarTemplate.Id, i);
      // Without a filter it is unknown whether the event's time is over, so the event isn't marked
      // as failed and the calendar keeps its state.
      return;
    }
    Event& event = calendar.Events[i];
    // The filter tells whether the event's time is now, but not whether it is past or still to
    // come. An event that doesn't match is taken as past, so the events have to be in the order of
    // their times.
    if (filter->IsCompatible(accountItems, FilterPolicy::WithAny)) {
      kLog.Info("Activating event (EventIndex={EventIndex})", i);
      if (const std::optional<UniqueId> questId = TryCreateActiveQuest(accountContext, eventTemplates[i])) {
        event.EventState = Event::State::Active;
        event.ActivatedQuestId = *questId;
        calendar.CalendarState = EventCalendarState::Active;
      }
      // Also reached when the quest couldn't be made; the event then stays Initialized. If the
      // calendar is still Initialized too, the next Refresh starts over with new events. If it is
      // Active, UpdateActiveCalendars finds it without a current event and calls this method
      // again.
      return;
    }
    event.EventState = Event::State::Failed;
    kLog.Info("Event failed (EventIndex={EventIndex})", i);
  }
  // Reached when no event from `startIndex` on matched. Refresh changes nothing more in a
  // completed calendar.
  calendar.CalendarState = EventCalendarState::Completed;
  kLog.Info("Calendar completed");
}

// An event's own filter takes precedence and is returned as it is, without regard to `now`.
// Otherwise a Daily calendar gets a filter made from the index: index 0 is the first day, index 2
// the third. For other types the result is null, which callers have to check.
items::ItemsFilterPtr EventCalendarManager::GetActiveFilter(const EventCalendarTemplate& eventCalendarTemplate,
                                                            size_t eventIndex, UtcTime now) {
  if (const auto& own = eventCalendarTemplate.EventTemplates[eventIndex].ActiveFiler) return own;
  if (eventCalendarTemplate.ProgressionType != EventCalendarTemplate::Type::Daily) {
    kLog.Warn("Can not create filter, error at caller (ProgressionType={ProgressionType})",
              eventCalendarTemplate.ProgressionType);
    return nullptr;
  }
  // The filter refers to the template and keeps `now` as it is at this moment, so it is made anew
  // for each check.
  return std::make_shared<DynamicDailyEventFilter>(eventCalendarTemplate, static_cast<int32_t>(eventIndex), now);
}

// Creates the event's quest, prepares it and adds its state to the account's active quests. If the
// description or the quest's data is missing, it returns nothing and leaves the account as it was.
std::optional<UniqueId> EventCalendarManager::TryCreateActiveQuest(AccountContext& accountContext,
                                                                   const EventTemplate& eventTemplate) {
  const QuestDescription* description = eventTemplate.QuestDescription.get();
  const IQuestDataRepository& quests = accountContext.GetRepositories().Quests;
  const QuestData* questData = description ? quests.TryGetData(description->DataId) : nullptr;
  if (!questData) {
    kLog.Error("Can not get quest data (QuestDataId={QuestDataId};QuestDescriptionId={QuestDescriptionId})",
               description ? description->DataId : UniqueId::Empty, description ? description->Id : UniqueId::Empty);
    return std::nullopt;
  }
  const QuestPtr quest =
      QuestFactory::CreateQuestFrom(QuestFactory::CreateQuestCompressedInInitialState(*questData), quests);
  QuestManagerUtils::InitializeCurrentStageOnStartIfNeed(*quest, accountContext.GetEventPublisher());
  // The event gives the reward, not its quest.
  QuestDescription targets = *description;
  // Changes a copy, because the description itself is shared with the template.
  targets.OverrideRewards.Clear();
  PrepareAcceptedDynamicQuest(QuestSlot(), &targets, *quest);
  quest->UpdateNewStagesProgressIfNeed(QuestManagerUtils::CreateStageProgressChecker(accountContext).get(), nullptr);
  // This state is what the account keeps, so all changes to the quest have to come before it.
  accountContext.GetAccountQuests().ActiveQuests.push_back(QuestFactory::CreateStateFrom(*quest));
  kLog.Info("Quest activated for event (QuestDataId={QuestDataId};QuestId={QuestId})", questData->Id, quest->Id);
  return quest->Id;
}

// Sets the final state of an event whose time is over, and ends its quest if that is still active.
static void FinishEvent(AccountContext& accountContext, Event& event, const UniqueId& templateId, size_t eventIndex) {
  // The reward could be taken only after the quest was finished, so there is no quest left to end.
  if (event.EventState == Event::State::ActiveAndRewardTook) {
    kLog.Info(
        "Updating active calendar: reward took, activating next event "
        "(templateId={templateId};eventIndex={eventIndex})",
        templateId, eventIndex);
    event.EventState = Event::State::RewardTook;
    return;
  }
  AccountQuests& quests = accountContext.GetAccountQuests();
  // A quest that is no longer active was finished in time, but its reward wasn't taken. The
  // difference matters later: a purchase still pays the unlocked rewards of an event with
  // RewardMissed, but not those of a Failed one.
  const auto state = std::ranges::find(quests.ActiveQuests, event.ActivatedQuestId, &QuestStateCompressed::Id);
  if (state == quests.ActiveQuests.end()) {
    kLog.Info(
        "Updating active calendar: reward missed, activating next event "
        "(templateId={templateId};eventIndex={eventIndex})",
        templateId, eventIndex);
    event.EventState = Event::State::RewardMissed;
    return;
  }
  kLog.Info(
      "Updating active calendar: event failed, activating next event (templateId={templateId};eventIndex={eventIndex})",
      templateId, eventIndex);
  event.EventState = Event::State::Failed;
  // The quest is built from the stored state first, because erasing that state makes the iterator
  // invalid.
  const QuestPtr quest = QuestFactory::CreateQuestFrom(*state, accountContext.GetRepositories().Quests);
  quests.ActiveQuests.erase(state);
  // Has to come before the record below, which reads how the quest was completed.
  quest->ForceComplete();
  quests.CompletedQuests.push_back(
      {quest->Id, quest->DataId(), quest->GetCompletionType(), QuestFactory::CreateStateIfHasOverrides(*quest)});
}

// Brings each active calendar to the event whose time is now. The current event stays while its
// filter matches; after that it gets its final state, and Activate looks for the next one. A
// calendar whose template is gone, or has another number of events, is left as it is.
void EventCalendarManager::UpdateActiveCalendars(AccountContext& accountContext, const Calendars& calendars,
                                                 AccountItems accountItems, UtcTime utcNow) const {
  for (const auto& [templateId, calendar] : calendars) {
    if (calendar->CalendarState != EventCalendarState::Active) continue;
    const EventCalendarTemplate* eventCalendarTemplate = _templates.TryGetData(templateId);
    if (!eventCalendarTemplate) {
      kLog.Error("Can not get calendar template for active calrndar (templateId={templateId})", templateId);
      continue;
    }
    std::vector<Event>& events = calendar->Events;
    if (events.size() != eventCalendarTemplate->EventTemplates.size()) {
      kLog.Error(
          "Incorrect configuration, events count missmatch while update calendar (templateId={templateId};"
          "EventTemplatesCount={EventTemplatesCount};EventsCount={EventsCount})",
          templateId, eventCalendarTemplate->EventTemplates.size(), events.size());
      continue;
    }
    const UtcTime now = calendar->ToCalendarTime(utcNow);
    // An event whose reward was taken is still current until its time is over. There is at most
    // one such event, since Activate is called when none is current.
    const auto current = std::ranges::find_if(events, &Event::IsCurrent);
    if (current == events.end()) {
      // The last update couldn't create the quest of the event.
      kLog.Error("Active calendar without active event (templateId={templateId})", templateId);
      // The first event that wasn't tried yet. If there is none, the index equals the number of
      // events and Activate completes the calendar.
      const auto next = std::ranges::find(events, Event::State::Initialized, &Event::EventState);
      Activate(accountContext, accountItems, *eventCalendarTemplate, *calendar,
               static_cast<size_t>(next - events.begin()), now);
      continue;
    }
    const auto index = static_cast<size_t>(current - events.begin());
    const items::ItemsFilterPtr filter = GetActiveFilter(*eventCalendarTemplate, index, now);
    if (!filter) {
      kLog.Error(
          "Can not get active filter while udate active calrndar (templateId={templateId};eventIndex={eventIndex})",
          templateId, index);
      continue;
    }
    // Comes before the event can end, because that may complete the calendar, and completed
    // calendars are no longer synchronized.
    SynchronizeCalendarWithTemplate(*calendar, *eventCalendarTemplate);
    if (filter->IsCompatible(accountItems, FilterPolicy::WithAny)) continue;
    FinishEvent(accountContext, *current, templateId, index);
    // FinishEvent has ended the current event, so a new one may start. After the last event,
    // `index + 1` equals the number of events, and the calendar is completed.
    Activate(accountContext, accountItems, *eventCalendarTemplate, *calendar, index + 1, now);
  }
}

// Takes over changes of the template, except for what the player has bought or already received.
// In a purchased calendar, the reward types that require the purchase are frozen: their
// requirements and their rewards stay as they are. In a single event, the types already taken stay
// too. The caller has to make sure that calendar and template have the same number of events.
void EventCalendarManager::SynchronizeCalendarWithTemplate(EventCalendarComponent& calendar,
                                                           const EventCalendarTemplate& eventCalendarTemplate) {
  kLog.Info("Synchronizing calendar with template (TemplateId={TemplateId})", eventCalendarTemplate.Id);
  calendar.BattlePassId = eventCalendarTemplate.BattlePassId;
  // Stays empty until the calendar is purchased, and then everything but the rewards already taken
  // follows the template.
  std::vector<EventCalendarRewardType> frozen;
  if (calendar.Purchased) {
    for (const RewardUnlockRequirement& requirement : eventCalendarTemplate.RewardUnlockRequirements)
      if (requirement.RequirePurchase) frozen.push_back(requirement.RewardType);
  } else {
    calendar.CalendarReward.PurchaseItemTemplateId = eventCalendarTemplate.PurchaseItemTemplateId;
  }

  std::vector<RewardUnlockRequirement>& requirements = calendar.CalendarReward.RewardUnlockRequirements;
  // Removes what isn't frozen and then appends the same part from the template, so that no type is
  // kept twice. If A and B are stored and B is frozen, the old A goes and the template's A is
  // added behind B.
  std::erase_if(requirements, [&](const auto& requirement) { return !Contains(frozen, requirement.RewardType); });
  std::ranges::copy_if(eventCalendarTemplate.RewardUnlockRequirements, std::back_inserter(requirements),
                       [&](const auto& requirement) { return !Contains(frozen, requirement.RewardType); });

  for (size_t i = 0; i < calendar.Events.size(); ++i) {
    const EventTemplate& eventTemplate = eventCalendarTemplate.EventTemplates[i];
    Event& event = calendar.Events[i];
    // Replaces what the event describes, but not a quest that already runs.
    event.QuestDescription = eventTemplate.QuestDescription;
    const auto isKept = [&](EventCalendarRewardType type) {
      return Contains(frozen, type) || Contains(event.TookRewardTypes, type);
    };
    // Built from two sources that exclude each other. A kept type comes from the event alone, so
    // the template can neither change nor add it. Any other type comes from the template alone,
    // and disappears if the template no longer has it.
    EventRewards rewards;
    for (const auto& [type, reward] : event.Rewards)
      if (isKept(type)) rewards.Set(type, reward);
    for (const auto& [type, reward] : eventTemplate.Rewards)
      if (!isKept(type)) rewards.Set(type, reward);
    event.Rewards = std::move(rewards);
  }
}

// --- The reward of the day

namespace {

// Today's event of a calendar, after its quest was finished.
struct FinishedEvent {
  EventCalendarComponent& Calendar;
  const EventCalendarTemplate& Template;
  // Valid for the calendar's events and for the template's, as FindFinishedEvent has compared
  // their numbers.
  size_t Index;
  ReadyToGiveRewardQuestInfo Quest;  // a copy: reading the account may change its quests
  const QuestData& Data;             // of the quest

  Event& GetEvent() const { return Calendar.Events[Index]; }
};

// Goes from the calendar to its template, its active event, the completed quest and the quest's
// data, and returns nothing as soon as one of them is missing. `eventCalendarId` is the id of the
// calendar's item, whereas PurchaseEventCalendar gets the id of the template.
std::optional<FinishedEvent> FindFinishedEvent(AccountContext& accountContext, const UniqueId& eventCalendarId,
                                               const IEventCalendarTemplateRepository& templates) {
  const items::Item* module = accountContext.FindShelterModuleWithComponent<EventCalendarsModuleComponent>();
  EventCalendarComponent* calendar = nullptr;
  // Without a module there is nothing to search, so this case ends in the same error as an unknown
  // calendar.
  for (items::Item& item : items::ItemsEnumerable(module ? module->Container() : nullptr, false))
    if (item.Id() == eventCalendarId) calendar = item.GetComponent<EventCalendarComponent>();
  if (!calendar || calendar->CalendarState != EventCalendarState::Active) {
    kLog.Error("Incorrect event calendar state (CalendarState={CalendarState};eventCalendarId={eventCalendarId})",
               calendar ? std::optional(calendar->CalendarState) : std::nullopt, eventCalendarId);
    return std::nullopt;
  }
  const EventCalendarTemplate* eventCalendarTemplate = templates.TryGetData(calendar->TemplateId);
  if (!eventCalendarTemplate) {
    kLog.Error("Can not get event calendar template (TemplateId={TemplateId})", calendar->TemplateId);
    return std::nullopt;
  }
  std::vector<Event>& events = calendar->Events;
  if (events.size() != eventCalendarTemplate->EventTemplates.size()) {
    kLog.Error(
        "Incorrect configuration, events count missmatch while take reward (templateId={templateId};"
        "EventTemplatesCount={EventTemplatesCount};EventsCount={EventsCount})",
        calendar->TemplateId, eventCalendarTemplate->EventTemplates.size(), events.size());
    return std::nullopt;
  }
  // Looks for Active alone. Once the reward was taken, the event is ActiveAndRewardTook, so a
  // second request on the same day ends here.
  const auto event = std::ranges::find(events, Event::State::Active, &Event::EventState);
  if (event == events.end()) {
    kLog.Error("No active event (eventCalendarId={eventCalendarId})", eventCalendarId);
    return std::nullopt;
  }
  const std::vector<ReadyToGiveRewardQuestInfo>& completedQuests = accountContext.GetAccountQuests().CompletedQuests;
  // The event's state doesn't show whether its quest is finished. A quest that still runs isn't in
  // this list, and its reward is refused.
  const auto found = std::ranges::find(completedQuests, event->ActivatedQuestId, &ReadyToGiveRewardQuestInfo::QuestId);
  if (found == completedQuests.end()) {
    kLog.Error("Can not get completed quest (QuestDataId={QuestDataId};ActivatedQuestId={ActivatedQuestId})",
               event->QuestDescription ? std::optional(event->QuestDescription->DataId) : std::nullopt,
               event->ActivatedQuestId);
    return std::nullopt;
  }
  const QuestData* questData = accountContext.GetRepositories().Quests.TryGetData(found->QuestDataId);
  if (!questData) {
    kLog.Error("Can not get quest data for completed quest (QuestDataId={QuestDataId};QuestId={QuestId})",
               found->QuestDataId, found->QuestId);
    return std::nullopt;
  }
  return FinishedEvent{*calendar, *eventCalendarTemplate, static_cast<size_t>(event - events.begin()), *found,
                       *questData};
}

// Returns the unlocked rewards that the player hasn't got yet, and adds their types to `tookTypes`.
QuestReward CollectRewards(AccountContext& accountContext, const FinishedEvent& finished,
                           std::vector<EventCalendarRewardType>& tookTypes) {
  QuestReward reward{.LetterDescription = finished.Template.RewardLetterDescription};
  const AccountContext::UnlockItems accountItems = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  for (const RewardUnlockRequirement& requirement : finished.Calendar.CalendarReward.RewardUnlockRequirements) {
    const EventCalendarRewardType type = requirement.RewardType;
    // Not an error: a player without the premium part doesn't meet the requirement of its rewards,
    // and gets the others.
    if (Contains(tookTypes, type) || !items::IsMet(requirement.Filter, accountItems.Items)) continue;
    const EventRewardTemplate* rewards = finished.GetEvent().Rewards.Find(type);
    if (!rewards) {
      kLog.Error("Can not get reward unlock requirement by type (Type={Type})", type);
      continue;
    }
    kLog.Info("Taking event reward (RewardType={RewardType};RewardsCount={RewardsCount})", type,
              rewards->Rewards.size());
    // Also keeps a second requirement with the same type from adding the rewards twice.
    tookTypes.push_back(type);
    std::ranges::copy(rewards->Rewards, std::back_inserter(reward.Rewards));
  }
  return reward;
}

}  // namespace

std::optional<TakeQuestRewardResult> EventCalendarManager::TakeReward(AccountContext& accountContext,
                                                                      const UniqueId& eventCalendarId) const {
  const std::optional<FinishedEvent> finished = FindFinishedEvent(accountContext, eventCalendarId, _templates);
  if (!finished) return std::nullopt;
  kLog.Info(
      "Taking event reward (eventCalendarTemplateId={eventCalendarTemplateId};eventCalendarId={eventCalendarId};"
      "activeEventIndex={activeEventIndex})",
      finished->Calendar.TemplateId, eventCalendarId, finished->Index);
  Event& event = finished->GetEvent();
  // CollectRewards adds to a copy, which is stored after the payment has worked. If the payment
  // fails, the event still counts these types as not taken.
  std::vector<EventCalendarRewardType> tookTypes = event.TookRewardTypes;
  QuestReward reward = CollectRewards(accountContext, *finished, tookTypes);
  // Nothing is unlocked, or the event has no rewards of the unlocked types. The event stays
  // Active.
  if (reward.Rewards.empty()) {
    kLog.Error(
        "Empty reward (EventIndex={EventIndex};EventRewardsCount={EventRewardsCount};"
        "TookRewardTypesCount={TookRewardTypesCount})",
        finished->Index, event.Rewards.Count(), tookTypes.size());
    return std::nullopt;
  }

  // Takes the id and the sender from the quest's data, but not its rewards. The event's reward is
  // the single entry, stored under the completion type with which the player's quest ended.
  QuestData paying;
  paying.Id = finished->Data.Id;
  paying.LetterSender = finished->Data.LetterSender;
  paying.CompletionTypeToReward.emplace().Set(finished->Quest.CompletionType, std::move(reward));
  std::optional<TakeQuestRewardResult> result = RewardManager(accountContext).TryGiveRewards(finished->Quest, paying);
  if (!result) {
    kLog.Error("Can not give reward for event (eventCalendarId={eventCalendarId})", eventCalendarId);
    return std::nullopt;  // the player can try again
  }
  // Reached after the rewards were given. The new state still counts as current, so the calendar
  // stays on this event until its time is over and FinishEvent sets RewardTook.
  event.TookRewardTypes = std::move(tookTypes);
  event.EventState = Event::State::ActiveAndRewardTook;
  return result;
}

// --- Premium rewards

bool EventCalendarManager::IsCalendarActive(const UniqueId& eventCalendarTemplateId, UtcTime utcNow,
                                            const EventCalendarComponent& calendar,
                                            const EventCalendarTemplate& eventCalendarTemplate,
                                            std::span<items::Item* const> accountItems) {
  // Checks the time as well as the state, because the state is as old as the last Refresh. The
  // calendar may still be marked as Active although its last day has passed since then. One event
  // whose filter matches now is enough, whatever state that event is in.
  if (calendar.CalendarState != EventCalendarState::Active) {
    kLog.Error(
        "Event calendar is not actvie "
        "(eventCalendarTemplateId={eventCalendarTemplateId};CalendarState={CalendarState})",
        eventCalendarTemplateId, calendar.CalendarState);
    return false;
  }
  const UtcTime now = calendar.ToCalendarTime(utcNow);
  for (size_t i = 0; i < eventCalendarTemplate.EventTemplates.size(); ++i) {
    const items::ItemsFilterPtr filter = GetActiveFilter(eventCalendarTemplate, i, now);
    if (!filter) {
      kLog.Error("Can not get active filter while purchase calendar (templateId={templateId};eventIndex={eventIndex})",
                 eventCalendarTemplateId, i);
      // Ends the search, so the calendar counts as outdated even if a later event would match.
      break;
    }
    if (filter->IsCompatible(accountItems, FilterPolicy::WithAny)) return true;
  }
  kLog.Error("No active event, calendar outdated (TemplateId={TemplateId})", eventCalendarTemplateId);
  return false;
}

// Returns the missed rewards of past days that are unlocked by now, and marks them as taken.
static std::vector<items::RewardDataPtr> TakeMissedRewards(EventCalendarComponent& calendar,
                                                           std::span<items::Item* const> accountItems) {
  // Found once for all events, since the requirements belong to the calendar. Purchased has to be
  // set before, or the premium types would still be locked.
  std::vector<EventCalendarRewardType> unlocked;
  for (const RewardUnlockRequirement& requirement : calendar.CalendarReward.RewardUnlockRequirements)
    if (items::IsMet(requirement.Filter, accountItems)) unlocked.push_back(requirement.RewardType);

  std::vector<items::RewardDataPtr> missed;
  for (Event& event : calendar.Events) {
    // In these three states the quest was finished, but TakeReward can no longer pay: it accepts
    // just an Active event. An event that is still Active is left out, because TakeReward will
    // include the newly unlocked types.
    if (event.EventState != Event::State::ActiveAndRewardTook && event.EventState != Event::State::RewardTook &&
        event.EventState != Event::State::RewardMissed)
      continue;
    for (const auto& [type, rewards] : event.Rewards) {
      // If the player took type A on a day and B is unlocked now, that day adds B. A day with
      // RewardMissed has no taken types, so it adds A as well, if A is unlocked.
      if (Contains(event.TookRewardTypes, type) || !Contains(unlocked, type)) continue;
      event.TookRewardTypes.push_back(type);
      std::ranges::copy(rewards.Rewards, std::back_inserter(missed));
    }
  }
  return missed;
}

bool EventCalendarManager::PurchaseEventCalendar(AccountContext& accountContext, const UniqueId& trackingId,
                                                 const UniqueId& eventCalendarTemplateId,
                                                 const items::LetterDescription& letterWithoutReward,
                                                 const items::LetterDescription& letterWithReward,
                                                 UtcTime utcNow) const {
  kLog.Info("Purchasing event calendar (eventCalendarTemplateId={eventCalendarTemplateId};trackingId={trackingId})",
            eventCalendarTemplateId, trackingId);
  // Everything that can refuse the purchase is checked before the calendar is changed, so a result
  // of false means that it is as it was.
  const items::Item* module = accountContext.FindShelterModuleWithComponent<EventCalendarsModuleComponent>();
  if (!module || !module->Container()) {
    kLog.Error(
        "Incorrect event calendar module configuration while purchase event calendar "
        "(eventCalendarTemplateId={eventCalendarTemplateId})",
        eventCalendarTemplateId);
    return false;
  }
  EventCalendarComponent* calendar = FindEventCalendar(*module, eventCalendarTemplateId);
  if (!calendar) {
    kLog.Error("Can not get event calendar (eventCalendarTemplateId={eventCalendarTemplateId})",
               eventCalendarTemplateId);
    return false;
  }
  const EventCalendarTemplate* eventCalendarTemplate = _templates.TryGetData(eventCalendarTemplateId);
  if (!eventCalendarTemplate) {
    kLog.Error("Can not get event calendar template while purchase calendar (TemplateId={TemplateId})",
               eventCalendarTemplateId);
    return false;
  }
  // The missed rewards are read from the calendar's own events, which are empty before the first
  // day.
  if (calendar->Events.size() != eventCalendarTemplate->EventTemplates.size()) {
    kLog.Error(
        "Incorrect configuration, events count missmatch while purchase calendar (templateId={templateId};"
        "EventTemplatesCount={EventTemplatesCount};EventsCount={EventsCount})",
        eventCalendarTemplateId, eventCalendarTemplate->EventTemplates.size(), calendar->Events.size());
    return false;
  }
  // Used twice: to check the time, and after the purchase to find the unlocked rewards.
  const AccountContext::UnlockItems accountItems = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  if (!IsCalendarActive(eventCalendarTemplateId, utcNow, *calendar, *eventCalendarTemplate, accountItems.Items))
    return false;
  if (calendar->Purchased) {
    kLog.Error("Event calendar already purchased (eventCalendarTemplateId={eventCalendarTemplateId})",
               eventCalendarTemplateId);
    return false;
  }
  calendar->Purchased = true;  // from now on the requirement of premium rewards is met

  auto reward = std::make_shared<items::ItemsReward>();
  // TakeMissedRewards marks the rewards as taken while it collects them, so the items made from
  // them have to reach the player by the letter below.
  reward->Items = RewardManager(accountContext).Give(TakeMissedRewards(*calendar, accountItems.Items)).Items;
  if (reward->Items.empty()) {
    kLog.Info("Purchasing event calendar: no missed rewards");
    // The player gets a letter in either case; this one has no reward attached. The purchase still
    // counts, as the premium rewards of the coming days are unlocked.
    MailboxManagerUtils::SendLetter({{}, letterWithoutReward}, accountContext);
    return true;
  }
  auto origin = std::make_shared<items::PurchaseItemsOrigin>();
  // Links the items in the letter to this purchase.
  origin->TrackingId = trackingId;
  reward->RewardOrigin = std::move(origin);
  // The ids and the count are logged before the reward is moved into the letter.
  items::ItemTemplateAndIdForLog ids;
  ids.Append(reward->Items);
  kLog.Info("Purchasing event calendar: missed rewards (ItemsCount={ItemsCount};ids={ids})", reward->Items.size(), ids);
  MailboxManagerUtils::SendLetter({{std::move(reward)}, letterWithReward}, accountContext);
  return true;
}

}  // namespace meta
