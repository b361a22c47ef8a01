/*
 * Describes the guidance events to the engine's type system. A concrete event gives a type id, its
 * base and its fields, while records and enums used as fields have descriptions of their own.
 * Fields of events with a MessagePack layout also get a number through Key. Within one class,
 * inherited fields included, such a number must not occur twice, and changing one changes the
 * layout for whoever reads or writes the event. Other fields are described by name alone.
 */
#include "meta/guidance/GuidanceEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// Pure virtual in the header, to keep the class abstract, but the destructors of the derived
// events call it, so it must have a body.
ActivateAttentionMarkEventArgsBase::~ActivateAttentionMarkEventArgsBase() = default;

// There is no type id, as no object can have this abstract class as its own type. Keys 0 to 2 are
// used up here, which is why the derived marks number their own fields from 3. A further field
// with key 3 would collide with the target of the object, exit zone, location and position marks.
void ActivateAttentionMarkEventArgsBase::Describe(engine::TypeBuilder<ActivateAttentionMarkEventArgsBase>& t) {
  t.Base<core::ScriptingGameEventArgs>();
  t.Field("IsActive", &ActivateAttentionMarkEventArgsBase::IsActive).Key(0);
  t.Field("OffsetPosition", &ActivateAttentionMarkEventArgsBase::OffsetPosition).Key(1);
  t.Field("HideDistance", &ActivateAttentionMarkEventArgsBase::HideDistance).Key(2);
}

void ActivateObjectAttentionMarkEventArgs::Describe(engine::TypeBuilder<ActivateObjectAttentionMarkEventArgs>& t) {
  t.TypeId("ActivateObjectAttentionMarkEventArgs").Base<ActivateAttentionMarkEventArgsBase>();
  t.Field("ObjectId", &ActivateObjectAttentionMarkEventArgs::ObjectId).Key(3);
}

void ActivateExitZoneAttentionMarkEventArgs::Describe(engine::TypeBuilder<ActivateExitZoneAttentionMarkEventArgs>& t) {
  // This id differs from the class name: it has no "Exit" in it. Don't derive one from the other,
  // and look for this string when tracing the type id.
  t.TypeId("ActivateZoneAttentionMarkEventArgs").Base<ActivateAttentionMarkEventArgsBase>();
  t.Field("NearestExitZone", &ActivateExitZoneAttentionMarkEventArgs::NearestExitZone).Key(3);
  t.Field("ObjectId", &ActivateExitZoneAttentionMarkEventArgs::ObjectId).Key(4);
}

void ActivateItemAttentionMarkEventArgs::Describe(engine::TypeBuilder<ActivateItemAttentionMarkEventArgs>& t) {
  t.TypeId("ActivateItemAttentionMarkEventArgs").Base<ActivateAttentionMarkEventArgsBase>();
  // Neither field of this class has a key, although the inherited ones have keys 0 to 2. The event
  // names no item, just a filter, so a marker can't be identified by the item's id and needs this
  // separate one.
  t.Field("AttentionId", &ActivateItemAttentionMarkEventArgs::AttentionId);
  t.Field("ItemsFilter", &ActivateItemAttentionMarkEventArgs::ItemsFilter);
}

void ActivateSingleItemAttentionMarkEventArgs::Describe(
    engine::TypeBuilder<ActivateSingleItemAttentionMarkEventArgs>& t) {
  t.TypeId("ActivateSingleItemAttentionMarkEventArgs").Base<ActivateAttentionMarkEventArgsBase>();
  t.Field("ItemId", &ActivateSingleItemAttentionMarkEventArgs::ItemId);
}

void ActivateLocationAttentionMarkEventArgs::Describe(engine::TypeBuilder<ActivateLocationAttentionMarkEventArgs>& t) {
  t.TypeId("ActivateLocationAttentionMarkEventArgs").Base<ActivateAttentionMarkEventArgsBase>();
  t.Field("LocationId", &ActivateLocationAttentionMarkEventArgs::LocationId).Key(3);
}

void UserActivateAtPositionAttentionMarkEventArgs::Describe(
    engine::TypeBuilder<UserActivateAtPositionAttentionMarkEventArgs>& t) {
  t.TypeId("UserActivateAtPositionAttentionMarkEventArgs").Base<ActivateAttentionMarkEventArgsBase>();
  t.Field("Position", &UserActivateAtPositionAttentionMarkEventArgs::Position).Key(3);
}

// Derives directly from the scripting event and not from the base of the marks above, so it
// describes its own flag, offset and distance setting. The numbers differ too: the offset has key
// 3 here but key 1 there, and the flag is named Active instead of IsActive. The two layouts can't
// be exchanged.
void ActivateAttentionMarkerEventArgs::Describe(engine::TypeBuilder<ActivateAttentionMarkerEventArgs>& t) {
  t.TypeId("ActivateAttentionMarkerEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("SceneObjectId", &ActivateAttentionMarkerEventArgs::SceneObjectId).Key(0);
  t.Field("Active", &ActivateAttentionMarkerEventArgs::Active).Key(1);
  t.Field("HideDistance", &ActivateAttentionMarkerEventArgs::HideDistance).Key(2);
  t.Field("OffsetPosition", &ActivateAttentionMarkerEventArgs::OffsetPosition).Key(3);
}

// Has no type id, because it is held by value as a field whose type is known. The three waypoint
// events below and WaypointNotification contain it, so a changed key affects all four. Its keys
// count separately from those of the enclosing event: key 3 here doesn't clash with key 3 there.
void WaypointHighlightConfiguration::Describe(engine::TypeBuilder<WaypointHighlightConfiguration>& t) {
  t.Field("DisplayRoute", &WaypointHighlightConfiguration::DisplayRoute).Key(0);
  t.Field("RouteTargetLocalOffset", &WaypointHighlightConfiguration::RouteTargetLocalOffset).Key(1);
  t.Field("DisplayZoneMarker", &WaypointHighlightConfiguration::DisplayZoneMarker).Key(2);
  t.Field("CalculateGroundOffset", &WaypointHighlightConfiguration::CalculateGroundOffset).Key(3);
  t.Field("HighlightZoneTemplateId", &WaypointHighlightConfiguration::HighlightZoneTemplateId).Key(4);
  t.Field("HighlightRadius", &WaypointHighlightConfiguration::HighlightRadius).Key(5);
}

void ActivateWaypointEventArgs::Describe(engine::TypeBuilder<ActivateWaypointEventArgs>& t) {
  t.TypeId("ActivateWaypointEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("SceneObjectId", &ActivateWaypointEventArgs::SceneObjectId).Key(0);
  t.Field("Active", &ActivateWaypointEventArgs::Active).Key(1);
  // The keys go 0, 1, 3, so a field's number is not its place in this list.
  t.Field("HighlightConfiguration", &ActivateWaypointEventArgs::HighlightConfiguration).Key(3);
}

// Both ids are described along with IsExitZone, because ObjectId() needs all three to choose. With
// SceneObjectId 5 and ExitZoneId 9 it returns 9 if IsExitZone is true, otherwise 5. IsSetByUser
// and Position have no entry here, so this description doesn't carry them.
void ActivateWaypointHighlightEventArgs::Describe(engine::TypeBuilder<ActivateWaypointHighlightEventArgs>& t) {
  t.TypeId("ActivateWaypointHighlightEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("SceneObjectId", &ActivateWaypointHighlightEventArgs::SceneObjectId).Key(0);
  t.Field("NearestExitZone", &ActivateWaypointHighlightEventArgs::NearestExitZone).Key(1);
  t.Field("ExitZoneId", &ActivateWaypointHighlightEventArgs::ExitZoneId).Key(2);
  t.Field("IsExitZone", &ActivateWaypointHighlightEventArgs::IsExitZone).Key(3);
  t.Field("IsActive", &ActivateWaypointHighlightEventArgs::IsActive).Key(4);
  t.Field("HighlightConfiguration", &ActivateWaypointHighlightEventArgs::HighlightConfiguration).Key(5);
}

void ActivateWaypointHighlightForLocationEventArgs::Describe(
    engine::TypeBuilder<ActivateWaypointHighlightForLocationEventArgs>& t) {
  t.TypeId("ActivateWaypointHighlightForLocationEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("LocationId", &ActivateWaypointHighlightForLocationEventArgs::LocationId).Key(0);
  t.Field("IsActive", &ActivateWaypointHighlightForLocationEventArgs::IsActive).Key(1);
  // The same record has key 5 in the event above and key 3 in ActivateWaypointEventArgs; the
  // number belongs to the event, not to the field's name.
  t.Field("HighlightConfiguration", &ActivateWaypointHighlightForLocationEventArgs::HighlightConfiguration).Key(2);
}

void ActivateExitZoneEventArgs::Describe(engine::TypeBuilder<ActivateExitZoneEventArgs>& t) {
  t.TypeId("ActivateExitZoneEventArgs").Base<core::ScriptingGameEventArgs>();
  // A plain int32_t despite its name, unlike the core::UniqueId fields of other events.
  t.Field("UniqueId", &ActivateExitZoneEventArgs::UniqueId);
  t.Field("IsActive", &ActivateExitZoneEventArgs::IsActive);
}

// The strings are separate from the C++ identifiers: renaming an enumerator doesn't change them,
// but editing a string changes the described name.
void Describe(engine::TypeBuilder<ObjectActionEventArgs::Action>& t) {
  using Action = ObjectActionEventArgs::Action;
  t.Value("Activate", Action::Activate).Value("Deactivate", Action::Deactivate);
}

void ObjectActionEventArgs::Describe(engine::TypeBuilder<ObjectActionEventArgs>& t) {
  t.TypeId("ObjectActionEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("ObjectId", &ObjectActionEventArgs::ObjectId);
  t.Field("ObjectAction", &ObjectActionEventArgs::ObjectAction);
  t.Field("DelayBeforeTrigger", &ObjectActionEventArgs::DelayBeforeTrigger);
}

void MessageFromNpcEventArgs::Describe(engine::TypeBuilder<MessageFromNpcEventArgs>& t) {
  t.TypeId("MessageFromNpcEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("SenderId", &MessageFromNpcEventArgs::SenderId).Key(0);
  t.Field("Message", &MessageFromNpcEventArgs::Message).Key(1);
  t.Field("ShowTime", &MessageFromNpcEventArgs::ShowTime).Key(2);
  t.Field("Priority", &MessageFromNpcEventArgs::Priority).Key(3);
  t.Field("BackgroundOpacity", &MessageFromNpcEventArgs::BackgroundOpacity).Key(4);
  t.Field("ShowOkButton", &MessageFromNpcEventArgs::ShowOkButton).Key(5);
  t.Field("GuideOkButton", &MessageFromNpcEventArgs::GuideOkButton).Key(6);
  t.Field("IsPopup", &MessageFromNpcEventArgs::IsPopup).Key(7);
  // The one field of this event without a key; the others have 0 to 7. Like the rest of the
  // presentation, it has no part in operator==, which compares sender and message.
  t.Field("ButtonScriptingEventsConfiguration", &MessageFromNpcEventArgs::ButtonScriptingEventsConfiguration);
}

void ShowQuestHintBoxEventArgs::Describe(engine::TypeBuilder<ShowQuestHintBoxEventArgs>& t) {
  t.TypeId("ShowQuestHintBoxEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("Message", &ShowQuestHintBoxEventArgs::Message);
  t.Field("Configuration", &ShowQuestHintBoxEventArgs::Configuration);
  t.Field("DisableInBattleSession", &ShowQuestHintBoxEventArgs::DisableInBattleSession);
  t.Field("DelayBeforeDisplay", &ShowQuestHintBoxEventArgs::DelayBeforeDisplay);
}

// Has the same field names as the hint box event, but Configuration is of another type, so the two
// descriptions can't be shared.
void ShowQuestMessageBoxEventArgs::Describe(engine::TypeBuilder<ShowQuestMessageBoxEventArgs>& t) {
  t.TypeId("ShowQuestMessageBoxEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("Message", &ShowQuestMessageBoxEventArgs::Message);
  t.Field("Configuration", &ShowQuestMessageBoxEventArgs::Configuration);
  t.Field("DisableInBattleSession", &ShowQuestMessageBoxEventArgs::DisableInBattleSession);
  t.Field("DelayBeforeDisplay", &ShowQuestMessageBoxEventArgs::DelayBeforeDisplay);
}

void Describe(engine::TypeBuilder<ChangeUiElementStateEventArgs::State>& t) {
  using State = ChangeUiElementStateEventArgs::State;
  t.Value("Default", State::Default)
      .Value("Normal", State::Normal)
      .Value("Locked", State::Locked)
      .Value("Action", State::Action);
}

// Visibility and state each come as an override flag with a value. The flag is needed because the
// values' defaults have a meaning: ElementVisible is false both when an element is to be hidden
// and when nothing was set.
void ChangeUiElementStateEventArgs::Describe(engine::TypeBuilder<ChangeUiElementStateEventArgs>& t) {
  t.TypeId("ChangeUiElementStateEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("OverrideElementVisible", &ChangeUiElementStateEventArgs::OverrideElementVisible);
  t.Field("ElementVisible", &ChangeUiElementStateEventArgs::ElementVisible);
  t.Field("OverrideElementState", &ChangeUiElementStateEventArgs::OverrideElementState);
  t.Field("ElementState", &ChangeUiElementStateEventArgs::ElementState);
  t.Field("UiElements", &ChangeUiElementStateEventArgs::UiElements);
  t.Field("HoldStateRequired", &ChangeUiElementStateEventArgs::HoldStateRequired);
  t.Field("ActiveDuringPopups", &ChangeUiElementStateEventArgs::ActiveDuringPopups);
  t.Field("DelayAfterLastPopupClosed", &ChangeUiElementStateEventArgs::DelayAfterLastPopupClosed);
}

void OpenUiWindowEventArgs::Describe(engine::TypeBuilder<OpenUiWindowEventArgs>& t) {
  t.TypeId("OpenUiWindowEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("WindowId", &OpenUiWindowEventArgs::WindowId);
}

void SetInputEnabledEventArgs::Describe(engine::TypeBuilder<SetInputEnabledEventArgs>& t) {
  t.TypeId("SetInputEnabledEventArgs").Base<core::ScriptingGameEventArgs>();
  // The default is false, so an event whose field isn't filled in asks for input to be disabled.
  t.Field("Enabled", &SetInputEnabledEventArgs::Enabled);
}

void OpenUrlButtonScriptingEventArgsArgs::Describe(engine::TypeBuilder<OpenUrlButtonScriptingEventArgsArgs>& t) {
  t.TypeId("OpenUrlButtonScriptingEventArgsArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("Url", &OpenUrlButtonScriptingEventArgsArgs::Url);
}

void SendNotificationEventArgs::Describe(engine::TypeBuilder<SendNotificationEventArgs>& t) {
  t.TypeId("SendNotificationEventArgs").Base<core::ScriptingGameEventArgs>();
  // A pointer to an interface: the class of the notification isn't known from this field but from
  // the object it points to.
  t.Field("NotificationData", &SendNotificationEventArgs::NotificationData);
}

void ClearNotificationEventArgs::Describe(engine::TypeBuilder<ClearNotificationEventArgs>& t) {
  t.TypeId("ClearNotificationEventArgs").Base<core::ScriptingGameEventArgs>();
  // Serves as a pattern for the alerts to end. The markers and waypoints in the guidance
  // notifications compare by target and not by their Active flag, so a pattern needs the right
  // class and target, not the same settings.
  t.Field("NotificationData", &ClearNotificationEventArgs::NotificationData);
}

void AnalyticStageCompletedEventArgs::Describe(engine::TypeBuilder<AnalyticStageCompletedEventArgs>& t) {
  t.TypeId("AnalyticStageCompletedEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("QuestNameUnderscore", &AnalyticStageCompletedEventArgs::QuestNameUnderscore);
  t.Field("QuestStageNameUnderscore", &AnalyticStageCompletedEventArgs::QuestStageNameUnderscore);
}

}  // namespace meta
