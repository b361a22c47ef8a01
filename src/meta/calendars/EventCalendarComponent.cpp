/*
 * Keeps the state of one calendar and moves it into and out of the data of its item. The state
 * lives in the base record, so CreateDto can store it in one piece and ApplyDto can replace it in
 * one piece. FindEventCalendar is how other code gets from the shelter module to a calendar. The
 * Describe functions give the engine the names of the types, values and fields.
 */
#include "meta/calendars/EventCalendarComponent.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/IItemsContainer.h"
#include "items/model/Item.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"

namespace meta {

// Together these form the key under which CreateDto stores the record and ApplyDto looks for it.
// If the two methods disagreed, ApplyDto would find nothing and reset the calendar.
static constexpr std::string_view kOwnerId = "EventCalendarComponent";
static constexpr std::string_view kCompressed = "Compressed";

void EventCalendarComponent::InitializeCalendar(const core::UniqueId& templateId, engine::UtcTime utcNow,
                                                engine::Duration localDateTimeDelta) {
  TemplateId = templateId;
  // Shifted in the same way as in ToCalendarTime, so that later comparisons use one clock. At
  // 22:00 UTC with a delta of three hours, the calendar starts at 01:00 on the next day.
  InitializedAtUtc = utcNow + localDateTimeDelta;
  InitializedLocalDateTimeDelta = localDateTimeDelta;
  CalendarState = EventCalendarState::Initialized;
}

// Leaves out an event in the state ActiveAndRewardTook: its day still runs, but its quest is
// already finished.
std::vector<core::UniqueId> EventCalendarComponent::GetActiveQuestIds() const {
  std::vector<core::UniqueId> ids;
  for (const Event& event : Events)
    if (event.EventState == Event::State::Active) ids.push_back(event.ActivatedQuestId);
  return ids;
}

std::unique_ptr<items::AbstractItemComponent> EventCalendarComponent::Clone() const {
  // Copies the whole state. The quest descriptions are constant and shared between the copies.
  return std::make_unique<EventCalendarComponent>(*this);
}

void EventCalendarComponent::CreateDto(items::ItemDtoAdditionalDataContainer& data) const {
  // Passes on just the base record, which holds all fields of the calendar.
  data.TryAddRecord<EventCalendarComponentCompressed>(kOwnerId, kCompressed, *this);
}

void EventCalendarComponent::ApplyDto(const items::ItemDtoAdditionalDataContainer& data) {
  // Refers to the base part, so the assignments below replace the record and leave the rest of the
  // component alone.
  EventCalendarComponentCompressed& state = *this;
  if (const auto* stored = data.TryGetRecord<EventCalendarComponentCompressed>(kOwnerId, kCompressed)) {
    state = *stored;
  } else {
    // Without a record, everything but the reward and the battle pass goes back to its default:
    // not purchased, Initialized and without events. The new record is complete before it is
    // assigned, so CalendarReward can be moved out of the object and back into it.
    state = {.CalendarReward = std::move(CalendarReward), .BattlePassId = BattlePassId};
  }
}

EventCalendarComponent* FindEventCalendar(const items::Item& module, const core::UniqueId& templateId) {
  // The calendar filters call this with whatever item they are given, so an item that isn't the
  // module is turned away before its contents are searched.
  if (!module.HasComponent<EventCalendarsModuleComponent>()) return nullptr;
  for (items::Item& item : items::ItemsEnumerable(module.Container(), false)) {
    auto* calendar = item.GetComponent<EventCalendarComponent>();
    if (calendar && calendar->TemplateId == templateId) return calendar;
  }
  return nullptr;
}

void Describe(engine::TypeBuilder<EventCalendarState>& t) {
  t.Value("Initialized", EventCalendarState::Initialized)
      .Value("Active", EventCalendarState::Active)
      .Value("Completed", EventCalendarState::Completed);
}
void Describe(engine::TypeBuilder<EventCalendarComponentCompressed::Event::State>& t) {
  using State = EventCalendarComponentCompressed::Event::State;
  t.Value("Initialized", State::Initialized)
      .Value("Active", State::Active)
      .Value("ActiveAndRewardTook", State::ActiveAndRewardTook)
      .Value("RewardTook", State::RewardTook)
      .Value("Failed", State::Failed)
      .Value("RewardMissed", State::RewardMissed);
}

void EventCalendarComponentCompressed::Reward::Describe(engine::TypeBuilder<Reward>& t) {
  t.Field("PurchaseItemTemplateId", &Reward::PurchaseItemTemplateId);
  t.Field("RewardUnlockRequirements", &Reward::RewardUnlockRequirements);
}
void EventCalendarComponentCompressed::Event::Describe(engine::TypeBuilder<Event>& t) {
  t.Field("ActivatedQuestId", &Event::ActivatedQuestId);
  t.Field("QuestDescription", &Event::QuestDescription);
  t.Field("EventState", &Event::EventState);
  t.Field("Rewards", &Event::Rewards);
  t.Field("TookRewardTypes", &Event::TookRewardTypes);
}
void EventCalendarComponentCompressed::Describe(engine::TypeBuilder<EventCalendarComponentCompressed>& t) {
  t.TypeId("EventCalendarComponentCompressed");
  t.Field("Purchased", &EventCalendarComponentCompressed::Purchased);
  t.Field("CalendarReward", &EventCalendarComponentCompressed::CalendarReward);
  t.Field("CalendarState", &EventCalendarComponentCompressed::CalendarState);
  t.Field("InitializedAtUtc", &EventCalendarComponentCompressed::InitializedAtUtc);
  t.Field("InitializedLocalDateTimeDelta", &EventCalendarComponentCompressed::InitializedLocalDateTimeDelta);
  t.Field("TemplateId", &EventCalendarComponentCompressed::TemplateId);
  t.Field("Events", &EventCalendarComponentCompressed::Events);
  t.Field("BattlePassId", &EventCalendarComponentCompressed::BattlePassId);
}
void EventCalendarComponent::Describe(engine::TypeBuilder<EventCalendarComponent>& t) {
  // Lists no fields, because the state travels as a record through CreateDto and ApplyDto.
  t.TypeId("EventCalendarComponent").Base<AbstractItemComponent>();
}

void EventCalendarsModuleComponentData::Describe(engine::TypeBuilder<EventCalendarsModuleComponentData>& t) {
  t.Field("EventCalendarItemTemplateId", &EventCalendarsModuleComponentData::EventCalendarItemTemplateId);
}
void EventCalendarsModuleComponent::Describe(engine::TypeBuilder<EventCalendarsModuleComponent>& t) {
  t.TypeId("EventCalendarsModuleComponent").Base<AbstractItemComponent>();
  t.Field("_data", &EventCalendarsModuleComponent::_data);
}

}  // namespace meta
