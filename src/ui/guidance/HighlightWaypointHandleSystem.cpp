/*
 * Turns waypoint events into components on target entities, and takes them off again. The event
 * callbacks look up an entity, such as an exit, an item, a location or the player's chosen point,
 * and end in ActivateWaypointHighlightForEntity, which handles both the route and the mark on the
 * ground. A waypoint to an item that can't be found yet waits in _droppedItemWaypoints until
 * OnUpdate meets the new item. HighlightZoneMarkerState remembers the entity's earlier ground
 * mark, so that switching off can bring it back. InjectFrom has to run before any waypoint is set,
 * since it supplies the battle session.
 */
#include "ui/guidance/HighlightWaypointHandleSystem.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/zones/ExitZones.h"
#include "battle/rules/zones/Highlights.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/guidance/GuidanceNotifications.h"
#include "meta/notifications/NotificationEvents.h"
#include "net/world/SystemGroups.h"
#include "ui/guidance/HighlightAttentionMarkerUpdateSystem.h"

namespace ui {

using battle::HighlightWaypoint;
using battle::HighlightZoneMarker;
using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("HighlightWaypointHandleSystem");

// Common form of the notification and of the plain waypoint event, and also what waits for an
// item. SceneObjectId may be null, so it is checked before use.
struct HighlightWaypointHandleSystem::Waypoint {
  std::shared_ptr<const meta::SceneObjectId> SceneObjectId;
  bool Active = false;
  meta::WaypointHighlightConfiguration HighlightConfiguration;
};

void HighlightWaypointHandleSystem::Describe(engine::TypeBuilder<HighlightWaypointHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void HighlightWaypointHandleSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").After("HighlightWaypointUpdateSystem").On(engine::WorldKind::Client).NeedsServices();
}

void HighlightWaypointHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
  // Drops earlier subscriptions under this key, so that a second injection doesn't make each event
  // arrive twice.
  _eventManager->UnsubscribeByKey(this);
  SubscribeToEvents();
}

void HighlightWaypointHandleSystem::OnCreate() {
  _userSelectedPositions = NewQuery().All<UserSelectedHighlightPosition>();
  // The tag that OnUpdate adds takes an item out of this query, so each item is looked at once and
  // not in every frame.
  _newItems = NewQuery().All<battle::ItemId, engine::Position>().None<HighlightWaypointSpawnHandledTag>();
}

void HighlightWaypointHandleSystem::OnDestroy() {
  // The pointer is still null if the system is destroyed before injection.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

// Activates the waypoints that have waited for an item to appear.
void HighlightWaypointHandleSystem::OnUpdate() {
  Each(_newItems, [this](Entity entity) {
    const core::UniqueId itemId = GetWorld().Get<battle::ItemId>(entity)->Value;
    // Set before the lookup, so that items without a waiting waypoint also count as handled.
    GetWorld().Add(entity, HighlightWaypointSpawnHandledTag());
    const std::shared_ptr<const Waypoint>* found = _droppedItemWaypoints.Find(itemId);
    if (!found) return;
    // This copy of the shared pointer keeps the waypoint alive. The pointer in found leads into
    // the map and can't be used after the Erase below.
    const std::shared_ptr<const Waypoint> waypoint = *found;
    _droppedItemWaypoints.Erase(itemId);
    ActivateWaypoint(*waypoint);
  });
}

// --- Events of quests and scripts

void HighlightWaypointHandleSystem::SubscribeToEvents() {
  _eventManager->Subscribe<meta::NewNotificationsEventArgs>(
      [this](const meta::NewNotificationsEventArgs& e) {
        for (const meta::Notification& notification : e.Notifications)
          if (const auto* data = engine::As<meta::WaypointNotification>(notification.Data.get()))
            ActivateWaypoint({data->SceneObjectId, data->Active, data->HighlightConfiguration});
      },
      this);
  _eventManager->Subscribe<meta::ActivateWaypointEventArgs>(
      [this](const meta::ActivateWaypointEventArgs& e) {
        ActivateWaypoint({e.SceneObjectId, e.Active, e.HighlightConfiguration});
      },
      this);
  _eventManager->Subscribe<meta::ActivateWaypointHighlightEventArgs>(
      [this](const meta::ActivateWaypointHighlightEventArgs& e) { ActivateWaypoint(e); }, this);
  _eventManager->Subscribe<meta::ActivateWaypointHighlightForLocationEventArgs>(
      [this](const meta::ActivateWaypointHighlightForLocationEventArgs& e) {
        const Entity target = _battleSession->SceneObjectManager().FindLocationEntity(e.LocationId);
        // A location without an entity is passed over silently. Since switching on returns true,
        // the error can only appear when there was nothing to switch off.
        if (target && !ActivateWaypointHighlightForEntity(target, e.IsActive, e.HighlightConfiguration))
          kLog.Error("Can't set waypoint highlight for Location: (locationId={LocationId};isActive={IsActive})",
                     e.LocationId, e.IsActive);
      },
      this);
}

void HighlightWaypointHandleSystem::ActivateWaypoint(const Waypoint& waypoint) {
  const meta::SceneObjectId* id = waypoint.SceneObjectId.get();
  // A target other than an active scene object, or none at all, first ends the way to the player's
  // own point, whether this waypoint is switched on or off. The result doesn't matter, as there
  // may be no such point.
  if (!id || id->ObjectType != meta::SceneObjectType::ActiveObjectOnScene)
    HighlightUserSelectedPoint(false, waypoint.HighlightConfiguration);
  const Entity target =
      _nearestExit.Find(_battleSession->SceneObjectManager(), id, _battleSession->GetLocalPlayerId(), waypoint.Active);
  if (!target) {
    // Only items are kept for later; for other targets that aren't found, the request is dropped.
    // A request to switch off is kept in the same way as one to switch on.
    if (id && id->ObjectType == meta::SceneObjectType::Item)
      _droppedItemWaypoints.Set(id->ItemId, std::make_shared<const Waypoint>(waypoint));
    return;
  }
  if (!ActivateWaypointHighlightForEntity(target, waypoint.Active, waypoint.HighlightConfiguration))
    kLog.Error("Can't set waypoint to (objectOnScene={ObjectOnScene};isActive={IsActive})", id->ToString(),
               waypoint.Active);
}

void HighlightWaypointHandleSystem::ActivateWaypoint(const meta::ActivateWaypointHighlightEventArgs& eventArgs) {
  const auto& [isActive, configuration] = std::tie(eventArgs.IsActive, eventArgs.HighlightConfiguration);
  // The player's own point is handled completely here, and the exit and object fields of the event
  // aren't looked at.
  if (eventArgs.IsSetByUser) {
    if (!HighlightUserSelectedPoint(isActive, configuration))
      kLog.Error("Can't set waypoint highlight for selected point: (Position={0})", ToVector3(eventArgs.Position));
    return;
  }
  // Only a new way replaces the one to the player's point. Switching off some other target leaves
  // the player's choice alone.
  if (isActive) HighlightUserSelectedPoint(false, configuration);
  const battle::ISceneObjectManager& objects = _battleSession->SceneObjectManager();
  const Entity target = eventArgs.IsExitZone
                            ? _nearestExit.FindExit(objects, eventArgs.NearestExitZone, eventArgs.ExitZoneId,
                                                    _battleSession->GetLocalPlayerId(), isActive)
                            : objects.FindActiveObjectOnSceneEntity(eventArgs.ObjectId());
  // A missing target ends the call without an error, so the messages below stand for a target that
  // was found but had nothing to switch off.
  if (!target || ActivateWaypointHighlightForEntity(target, isActive, configuration)) return;
  if (eventArgs.IsExitZone)
    return kLog.Error(
        "Can't set waypoint highlight for ExitZone: "
        "(exitZoneId={ObjectId};isActive={IsActive};nearestExitZone={NearestExitZone})",
        eventArgs.ObjectId(), isActive, eventArgs.NearestExitZone);
  kLog.Error("Can't set waypoint highlight for ActiveSceneObject: (objectId={ObjectId};isActive={IsActive})",
             eventArgs.ObjectId(), isActive);
}

// --- Components of the target entity

bool HighlightWaypointHandleSystem::HighlightUserSelectedPoint(
    bool isActive, const meta::WaypointHighlightConfiguration& configuration) {
  const std::vector<Entity> positions = _userSelectedPositions.ToList();
  // The check for an empty list has to come first, because front() needs an element. Without a
  // chosen point the result is false.
  return !positions.empty() && ActivateWaypointHighlightForEntity(positions.front(), isActive, configuration);
}

// Switching on sets or removes the route according to the configuration, adds the ground mark if
// asked, and returns true. Switching off removes the route and undoes only what ShowZoneMarker
// changed.
bool HighlightWaypointHandleSystem::ActivateWaypointHighlightForEntity(
    Entity entity, bool isActive, const meta::WaypointHighlightConfiguration& configuration) {
  engine::World& world = GetWorld();
  if (isActive) {
    if (configuration.DisplayRoute) {
      world.Add(entity, HighlightWaypoint{ToVector3(configuration.RouteTargetLocalOffset), true});
    } else {
      // A target may have a ground mark without a route, so a route from an earlier waypoint has
      // to go.
      world.Remove<HighlightWaypoint>(entity);
    }
    if (configuration.DisplayZoneMarker) ShowZoneMarker(entity, configuration);
    return true;
  }
  // Has to be read before the removals below, which would otherwise make the result false.
  const bool hadSomething = world.Has<HighlightWaypoint>(entity) || world.Has<HighlightZoneMarker>(entity);
  world.Remove<HighlightWaypoint>(entity);
  // Without a saved state no waypoint has touched the ground mark, so a mark that the entity has
  // of its own stays.
  if (const auto* state = world.Get<HighlightZoneMarkerState>(entity)) RestoreZoneMarker(entity, *state);
  return hadSomething;
}

// Starts from a new mark, to be removed later, or from the entity's current one, whose old values
// are saved for RestoreZoneMarker.
void HighlightWaypointHandleSystem::ShowZoneMarker(Entity entity,
                                                   const meta::WaypointHighlightConfiguration& configuration) {
  engine::World& world = GetWorld();
  HighlightZoneMarker marker{.CalculateGroundOffset = configuration.CalculateGroundOffset};
  HighlightZoneMarkerState state{.WasAddedWithWaypoints = true};
  // For a new mark, a configured radius of 0 becomes 1, while 2.5 stays 2.5.
  marker.HighlightRadius = configuration.HighlightRadius > 0 ? configuration.HighlightRadius : 1;
  if (const auto* current = world.Get<HighlightZoneMarker>(entity)) {
    // Copying the current mark keeps the fields that a waypoint doesn't set, such as
    // CalculateGroundOffset.
    marker = *current;
    marker.HighlightRadius = configuration.HighlightRadius;
    state = {current->Enabled, false, current->HighlightTemplateId, current->HighlightRadius};
  }
  marker.Enabled = true;
  marker.HighlightTemplateId = configuration.HighlightZoneTemplateId;
  world.Add(entity, marker);
  // Only the first waypoint saves the state. If the entity's own radius is 3 and waypoints set 5
  // and then 8, the state still holds 3. Saving again would store 5, and the entity would never
  // get its own mark back.
  if (!world.Has<HighlightZoneMarkerState>(entity)) world.Add(entity, state);
}

void HighlightWaypointHandleSystem::RestoreZoneMarker(Entity entity, const HighlightZoneMarkerState& state) {
  engine::World& world = GetWorld();
  // A mark that came with a waypoint goes as a whole. One that was there before gets back its
  // three saved fields, unless it has been removed in the meantime.
  if (state.WasAddedWithWaypoints) {
    world.Remove<HighlightZoneMarker>(entity);
  } else if (auto* marker = world.Get<HighlightZoneMarker>(entity)) {
    marker->Enabled = state.WasEnabled;
    marker->HighlightTemplateId = state.HighlightTemplateId;
    marker->HighlightRadius = state.HighlightRadius;
  }
  // The caller passes a reference to this very component, so it may go only after the last read of
  // state. Once it is gone, the next waypoint saves the mark afresh.
  world.Remove<HighlightZoneMarkerState>(entity);
  // The exit may have opened or closed while it was highlighted.
  if (world.Has<battle::ExitZone>(entity)) world.Add(entity, battle::ExitZoneChangedTag());
}

}  // namespace ui
