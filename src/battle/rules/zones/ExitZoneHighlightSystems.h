#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}

namespace battle {

struct HighlightZoneMarker;

// For clients: keeps the marks of the exits, and the ways to them, as the exits are for the player: open or closed.
class ExitZoneHighlightUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ExitZoneHighlightUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateExitZone(engine::Entity exitZone, HighlightZoneMarker& marker) const;

  engine::EntityQuery _waypoints, _changedZones, _disabledMarkers, _markers;
  bool _enableExitZoneHighlight = false;  // off: exits have no marks on the ground
};

// For clients: tells the player why the exit that he stands in doesn't let him out.
class ExitZoneNotificationsClientSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ExitZoneNotificationsClientSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ShowExitZoneDisabledPopupNotification(engine::Entity exitZone) const;

  engine::EntityQuery _entered, _notifications;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
