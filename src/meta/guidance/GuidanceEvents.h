#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/events/NotificationData.h"
#include "core/values/DataRecords.h"
#include "core/values/LocalizedReference.h"
#include "meta/guidance/SceneObjectId.h"
#include "meta/quests/messages/QuestBoxConfigurations.h"

// Events by which quests and scripts guide the player. Events that a battle server sends to clients have a MessagePack
// layout.
namespace meta {

// --- Markers over objects. `IsActive` false removes the marker.

class ActivateAttentionMarkEventArgsBase : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ActivateAttentionMarkEventArgsBase)
  ~ActivateAttentionMarkEventArgsBase() override = 0;

  bool IsActive = false;
  core::Vector3Data OffsetPosition;
  bool HideDistance = false;
};

class ActivateObjectAttentionMarkEventArgs final : public ActivateAttentionMarkEventArgsBase {
 public:
  ENGINE_TYPE(ActivateObjectAttentionMarkEventArgs)
  int32_t ObjectId = 0;
};

class ActivateExitZoneAttentionMarkEventArgs final : public ActivateAttentionMarkEventArgsBase {
 public:
  ENGINE_TYPE(ActivateExitZoneAttentionMarkEventArgs)
  bool NearestExitZone = false;
  int32_t ObjectId = 0;  // the id of the exit, unless NearestExitZone is set
};

// Marks the first item on the map that the filter accepts.
class ActivateItemAttentionMarkEventArgs final : public ActivateAttentionMarkEventArgsBase {
 public:
  ENGINE_TYPE(ActivateItemAttentionMarkEventArgs)
  int32_t AttentionId = 0;  // the id for removing the marker
  items::ItemsFilterPtr ItemsFilter;
};

class ActivateSingleItemAttentionMarkEventArgs final : public ActivateAttentionMarkEventArgsBase {
 public:
  ENGINE_TYPE(ActivateSingleItemAttentionMarkEventArgs)
  core::UniqueId ItemId;
};

class ActivateLocationAttentionMarkEventArgs final : public ActivateAttentionMarkEventArgsBase {
 public:
  ENGINE_TYPE(ActivateLocationAttentionMarkEventArgs)
  int32_t LocationId = 0;
};

// Marks a position that the player has chosen.
class UserActivateAtPositionAttentionMarkEventArgs final : public ActivateAttentionMarkEventArgsBase {
 public:
  ENGINE_TYPE(UserActivateAtPositionAttentionMarkEventArgs)
  core::Vector3Data Position;
};

// Marks an object of any kind.
class ActivateAttentionMarkerEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ActivateAttentionMarkerEventArgs)
  std::shared_ptr<const meta::SceneObjectId> SceneObjectId;
  bool Active = false;
  bool HideDistance = false;
  core::Vector3Data OffsetPosition;
};

// --- Ways to objects, drawn on the ground

struct WaypointHighlightConfiguration {
  ENGINE_RECORD(WaypointHighlightConfiguration)
  bool DisplayRoute = false;
  core::Vector3Data RouteTargetLocalOffset;
  bool DisplayZoneMarker = false;
  bool CalculateGroundOffset = false;
  core::UniqueId HighlightZoneTemplateId;
  float HighlightRadius = 0;
};

class ActivateWaypointEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ActivateWaypointEventArgs)
  std::shared_ptr<const meta::SceneObjectId> SceneObjectId;
  bool Active = false;
  WaypointHighlightConfiguration HighlightConfiguration;
};

// Shows the way to an exit or to an active object.
class ActivateWaypointHighlightEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ActivateWaypointHighlightEventArgs)
  int32_t SceneObjectId = 0;
  bool NearestExitZone = false;
  int32_t ExitZoneId = 0;
  bool IsExitZone = false;
  bool IsActive = false;
  WaypointHighlightConfiguration HighlightConfiguration;
  // For markers that the player has set.
  bool IsSetByUser = false;
  core::Vector3Data Position;

  int32_t ObjectId() const { return IsExitZone ? ExitZoneId : SceneObjectId; }
};

class ActivateWaypointHighlightForLocationEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ActivateWaypointHighlightForLocationEventArgs)
  int32_t LocationId = 0;
  bool IsActive = false;
  WaypointHighlightConfiguration HighlightConfiguration;
};

// --- Objects of the map

class ActivateExitZoneEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ActivateExitZoneEventArgs)
  int32_t UniqueId = 0;  // the id of the exit
  bool IsActive = false;
};

// Shows or hides an object of the tutorial.
class ObjectActionEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ObjectActionEventArgs)
  enum class Action : int32_t { Activate = 0, Deactivate = 1 };

  int32_t ObjectId = 0;
  Action ObjectAction = Action::Activate;
  float DelayBeforeTrigger = 0;  // seconds
};
void Describe(engine::TypeBuilder<ObjectActionEventArgs::Action>& t);

// --- Messages

class MessageFromNpcEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(MessageFromNpcEventArgs)
  core::UniqueId SenderId;
  core::LocalizedReference Message;
  float ShowTime = 0;  // seconds
  int32_t Priority = 0;
  float BackgroundOpacity = 0;
  bool ShowOkButton = false;
  bool GuideOkButton = false;
  bool IsPopup = false;
  std::shared_ptr<const meta::ButtonScriptingEventsConfiguration> ButtonScriptingEventsConfiguration;

  // Ignores how the message is shown.
  friend bool operator==(const MessageFromNpcEventArgs& a, const MessageFromNpcEventArgs& b) {
    return a.SenderId == b.SenderId && a.Message == b.Message;
  }
};

class ShowQuestHintBoxEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ShowQuestHintBoxEventArgs)
  core::LocalizedReference Message;
  QuestHintBoxConfiguration Configuration;
  bool DisableInBattleSession = false;  // true: only shown in the shelter
  float DelayBeforeDisplay = 0;         // seconds
};

class ShowQuestMessageBoxEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ShowQuestMessageBoxEventArgs)
  core::LocalizedReference Message;
  QuestMessageBoxConfiguration Configuration;
  bool DisableInBattleSession = false;
  float DelayBeforeDisplay = 0;
};

// --- The user interface

class ChangeUiElementStateEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ChangeUiElementStateEventArgs)
  enum class State : int32_t { Default = 0, Normal = 1, Locked = 2, Action = 3 };

  bool OverrideElementVisible = false;
  bool ElementVisible = false;
  bool OverrideElementState = false;
  State ElementState = State::Default;
  std::vector<int32_t> UiElements;
  bool HoldStateRequired = false;
  bool ActiveDuringPopups = false;
  float DelayAfterLastPopupClosed = 0;  // seconds
};
void Describe(engine::TypeBuilder<ChangeUiElementStateEventArgs::State>& t);

// Opens a window in the shelter.
class OpenUiWindowEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(OpenUiWindowEventArgs)
  int32_t WindowId = 0;
};

// Enables or disables all input of the player.
class SetInputEnabledEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(SetInputEnabledEventArgs)
  bool Enabled = false;
};

// The player has pressed a button that opens a web page.
class OpenUrlButtonScriptingEventArgsArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(OpenUrlButtonScriptingEventArgsArgs)
  OpenUrlButtonScriptingEventArgsArgs() = default;
  explicit OpenUrlButtonScriptingEventArgsArgs(std::string url) : Url(std::move(url)) {}
  std::string Url;
};

// Shows an alert.
class SendNotificationEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(SendNotificationEventArgs)
  std::shared_ptr<const core::INotificationData> NotificationData;
};

// Ends the alerts that are equal to the notification.
class ClearNotificationEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(ClearNotificationEventArgs)
  std::shared_ptr<const core::INotificationData> NotificationData;
};

// Reports a completed stage to analytics.
class AnalyticStageCompletedEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(AnalyticStageCompletedEventArgs)
  std::string QuestNameUnderscore;
  std::string QuestStageNameUnderscore;
};

}  // namespace meta
