/*
 * Keeps the marks over raid objects in step with the events of quests and scripts. The event
 * handlers find an entity and add or remove its HighlightAttentionMarker, without touching the
 * screen. OnUpdate then compares this component with a tag to see which marks began or ended, and
 * passes each current mark to the manager with its position. Requests for items that are not in
 * the world yet are kept by item id or by filter, and MarkNewItems applies them when such items
 * appear. InjectFrom has to run before updates, since it provides the session.
 */
#include "ui/guidance/HighlightAttentionMarkerUpdateSystem.h"

#include <algorithm>

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/zones/Highlights.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/guidance/GuidanceNotifications.h"
#include "meta/notifications/NotificationEvents.h"
#include "net/world/SystemGroups.h"
#include "ui/guidance/HighlightAttentionMarkerManager.h"

namespace ui {

using battle::DisabledHighlightAttentionMarker;
using battle::HighlightAttentionMarker;
using engine::Entity;

void HighlightAttentionMarkerUpdateSystem::Describe(engine::TypeBuilder<HighlightAttentionMarkerUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void HighlightAttentionMarkerUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices();
}

void HighlightAttentionMarkerUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
  // The manager is optional. Without it the events still change the components, but OnUpdate
  // returns at once.
  _highlightAttentionMarkerManager = scope.TryGet<HighlightAttentionMarkerManager>();
  // Removes the handlers of an earlier injection first, since otherwise each event would be
  // handled twice after a second one.
  _eventManager->UnsubscribeByKey(this);
  SubscribeToEvents();
}

void HighlightAttentionMarkerUpdateSystem::OnCreate() {
  // The tag records that OnUpdate has seen a marker. A marker without the tag is new, a tag
  // without a marker has ended, and an entity with both is shown.
  _newMarkers = NewQuery().All<HighlightAttentionMarker, engine::Position>().None<HighlightAttentionMarkerActiveTag>();
  _endedMarkers = NewQuery().All<HighlightAttentionMarkerActiveTag>().None<HighlightAttentionMarker>();
  _markers = NewQuery().All<HighlightAttentionMarker, engine::Position, HighlightAttentionMarkerActiveTag>();
  _newItems = NewQuery().All<battle::ItemLink>().None<HighlightAttentionMarkerSpawnHandledTag>();
  _markedItems = NewQuery().All<battle::ItemLink>().Any<HighlightAttentionMarker, DisabledHighlightAttentionMarker>();
  // One entity serves all requests of the user for a mark at a free position, so there is at most
  // one such mark at a time.
  _userRequestHighlightEntity =
      GetWorld().Create(UserSelectedHighlightPosition(), engine::Position(), engine::Rotation());
}

void HighlightAttentionMarkerUpdateSystem::OnDestroy() {
  // The event manager is still null if the system is destroyed before it was injected.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
  GetWorld().Destroy(_userRequestHighlightEntity);
}

int32_t HighlightAttentionMarkerUpdateSystem::LocalPlayerId() const {
  return _battleSession->GetLocalPlayerId();
}

const battle::ISceneObjectManager& HighlightAttentionMarkerUpdateSystem::SceneObjects() const {
  return _battleSession->SceneObjectManager();
}

// --- Events of quests and scripts

void HighlightAttentionMarkerUpdateSystem::SubscribeToEvents() {
  const auto settingsOf = [](const meta::ActivateAttentionMarkEventArgsBase& e) {
    return Settings{e.IsActive, e.HideDistance, ToVector3(e.OffsetPosition)};
  };
  // Every subscription below passes this as its key, which lets a single UnsubscribeByKey call end
  // them together.
  _eventManager->Subscribe<meta::NewNotificationsEventArgs>(
      [this](const meta::NewNotificationsEventArgs& e) {
        for (const meta::Notification& notification : e.Notifications)
          if (notification.Data) HandleNotification(*notification.Data);
      },
      this);
  _eventManager->Subscribe<meta::ActivateLocationAttentionMarkEventArgs>(
      [this, settingsOf](const meta::ActivateLocationAttentionMarkEventArgs& e) {
        ActivateMarker(SceneObjects().FindLocationEntity(e.LocationId), settingsOf(e));
      },
      this);
  _eventManager->Subscribe<meta::ActivateExitZoneAttentionMarkEventArgs>(
      [this, settingsOf](const meta::ActivateExitZoneAttentionMarkEventArgs& e) {
        ActivateMarker(
            _nearestExit.FindExit(SceneObjects(), e.NearestExitZone, e.ObjectId, LocalPlayerId(), e.IsActive),
            settingsOf(e));
      },
      this);
  _eventManager->Subscribe<meta::ActivateObjectAttentionMarkEventArgs>(
      [this, settingsOf](const meta::ActivateObjectAttentionMarkEventArgs& e) {
        ActivateMarker(SceneObjects().FindActiveObjectOnSceneEntity(e.ObjectId), settingsOf(e));
      },
      this);
  _eventManager->Subscribe<meta::ActivateItemAttentionMarkEventArgs>(
      [this](const meta::ActivateItemAttentionMarkEventArgs& e) { ActivateItemMarkers(e); }, this);
  _eventManager->Subscribe<meta::UserActivateAtPositionAttentionMarkEventArgs>(
      [this, settingsOf](const meta::UserActivateAtPositionAttentionMarkEventArgs& e) {
        // The position is written even if the mark is already shown. ActivateMarker then changes
        // nothing, but ShowMarker reads the position every frame, so the mark moves to the new
        // place.
        GetWorld().Get<engine::Position>(_userRequestHighlightEntity)->value = ToVector3(e.Position);
        ActivateMarker(_userRequestHighlightEntity, settingsOf(e));
      },
      this);
}

void HighlightAttentionMarkerUpdateSystem::HandleNotification(const core::INotificationData& data) {
  if (const auto* any = engine::As<meta::AttentionMarkerNotification>(&data)) {
    const Settings settings{any->Active, any->HideDistance, ToVector3(any->OffsetPosition)};
    const meta::SceneObjectId* id = any->SceneObjectId.get();
    // Items take their own path because they may appear later, and ActivateItemMarker can keep the
    // request until then. For other objects a request is dropped if the entity does not exist.
    if (id && id->ObjectType == meta::SceneObjectType::Item) return ActivateItemMarker(id->ItemId, settings);
    return ActivateMarker(_nearestExit.Find(SceneObjects(), id, LocalPlayerId(), any->Active), settings);
  }
  const auto* marker = engine::As<meta::AbstractAttentionMarkerNotification>(&data);
  if (!marker) return;
  const Settings settings{marker->Active, marker->HideDistance, ToVector3(marker->OffsetPosition)};
  if (const auto* location = engine::As<meta::LocationAttentionMarkerNotification>(marker)) {
    ActivateMarker(SceneObjects().FindLocationEntity(location->LocationId), settings);
  } else if (const auto* exit = engine::As<meta::ExitZoneAttentionMarkerNotification>(marker)) {
    ActivateMarker(
        _nearestExit.FindExit(SceneObjects(), exit->NearestExitZone, exit->ExitZoneId, LocalPlayerId(), exit->Active),
        settings);
  } else if (const auto* object = engine::As<meta::SceneObjectAttentionMarkerNotification>(marker)) {
    ActivateMarker(SceneObjects().FindActiveObjectOnSceneEntity(object->ActiveObjectOnSceneId), settings);
  } else if (const auto* item = engine::As<meta::ItemAttentionMarkerNotification>(marker)) {
    ActivateItemMarker(item->ItemId, settings);
  }
}

// Switches an entity's marker on or off. A marker that is already shown keeps its settings.
void HighlightAttentionMarkerUpdateSystem::ActivateMarker(Entity entity, const Settings& settings) {
  engine::World& world = GetWorld();
  if (!world.Exists(entity)) return;
  // The flag changes its meaning here: events say whether to hide the distance, the component
  // whether to show it.
  const HighlightAttentionMarker marker{!settings.HideDistance, settings.OffsetPosition};
  const bool isShown = world.Has<HighlightAttentionMarker>(entity);
  // A disabled marker takes the new settings but stays disabled when it is switched on. Switching
  // it off removes the disabled component, so nothing is left to be enabled again.
  if (auto* disabled = world.Get<DisabledHighlightAttentionMarker>(entity)) {
    disabled->Data = marker;
    if (!settings.IsActive) world.Remove<DisabledHighlightAttentionMarker>(entity);
  } else if (settings.IsActive && !isShown) {
    world.Add(entity, marker);
  }
  if (isShown && !settings.IsActive) world.Remove<HighlightAttentionMarker>(entity);
}

void HighlightAttentionMarkerUpdateSystem::ActivateItemMarker(const core::UniqueId& itemId, const Settings& settings) {
  if (const Entity item = SceneObjects().FindItemEntity(itemId)) return ActivateMarker(item, settings);
  // The item is not in the world yet, so the settings wait under its id for MarkNewItems. A
  // request to switch off waits too, and then marks nothing when the item appears.
  _droppedItemAttentionMarkers.Set(itemId, settings);
}

void HighlightAttentionMarkerUpdateSystem::ActivateItemMarkers(
    const meta::ActivateItemAttentionMarkEventArgs& eventArgs) {
  const Settings settings{eventArgs.IsActive, eventArgs.HideDistance, ToVector3(eventArgs.OffsetPosition)};
  if (eventArgs.IsActive) {
    // The filter is remembered for items that appear later, while the line below marks one fitting
    // item that is already there.
    _itemByFilterAttentionMarkers.Set(eventArgs.AttentionId, {eventArgs.ItemsFilter, settings});
    return ActivateMarker(SceneObjects().FindItemEntity({.ItemsFilter = eventArgs.ItemsFilter.get()}), settings);
  }
  // Forgetting the filter keeps new items from being marked. Those already marked are then
  // switched off one by one if they fit the event's filter, including disabled ones and ones that
  // were marked by their id.
  _itemByFilterAttentionMarkers.Erase(eventArgs.AttentionId);
  Each(_markedItems, [&](Entity entity) {
    const items::Item* item = GetWorld().Get<battle::ItemLink>(entity)->Item.get();
    if (item && items::IsNullOrCompatible(eventArgs.ItemsFilter.get(), *item)) ActivateMarker(entity, settings);
  });
}

// --- Update

void HighlightAttentionMarkerUpdateSystem::OnUpdate() {
  if (!_highlightAttentionMarkerManager) return;
  const Entity player = _battleSession->GetPlayerEntity(LocalPlayerId());
  // New markers get their tag before the marks are shown, because the query for shown marks
  // requires it. MarkNewItems runs last, so the markers it adds get their tag and their mark in
  // the next update.
  Each(_newMarkers, [&](Entity entity) { GetWorld().Add(entity, HighlightAttentionMarkerActiveTag()); });
  Each(_endedMarkers, [&](Entity entity) {
    _highlightAttentionMarkerManager->DeactivateMarker(entity);
    // Without the tag the entity leaves the query of ended markers, so its mark is deactivated
    // only once.
    GetWorld().Remove<HighlightAttentionMarkerActiveTag>(entity);
  });
  Each(_markers, [&](Entity entity) { ShowMarker(entity, player); });
  MarkNewItems();
}

void HighlightAttentionMarkerUpdateSystem::ShowMarker(Entity entity, Entity player) {
  const engine::World& world = GetWorld();
  const auto& marker = *world.Get<HighlightAttentionMarker>(entity);
  const engine::Vec3 position = PoseOf(world, entity).position + marker.OffsetPosition;
  const bool hasDistance = marker.ShowDistance && world.Has<engine::Position>(player);
  // True for an entity that is neither a scene object, a dropped item nor a location, such as the
  // one created in OnCreate for the user's requests. The manager then uses its other template.
  const bool additionally = !world.Has<battle::ActiveObjectOnScene>(entity) &&
                            !world.Has<battle::DroppedItem>(entity) && !world.Has<battle::Location>(entity);
  // The distance is measured to the mark, not to the entity. With an offset of 2 upwards, an
  // entity at (0, 0, 0) and a player at (3, -2, 0) are 5 apart: 3 sideways and 4 in height. If the
  // distance is not wanted or the player has no position, -1 hides it.
  _highlightAttentionMarkerManager->ActivateMarker(
      entity, position, hasDistance ? Distance(position, PoseOf(world, player).position) : -1, additionally);
}

void HighlightAttentionMarkerUpdateSystem::MarkNewItems() {
  Each(_newItems, [&](Entity entity) {
    const items::ItemPtr item = GetWorld().Get<battle::ItemLink>(entity)->Item;
    // Such an entity gets no tag, so it is looked at again in the next update. This return ends
    // the work on one entity, not the whole pass.
    if (!item) return;
    // Added whether or not a request fits, so each item is matched against the waiting requests
    // just once.
    GetWorld().Add(entity, HighlightAttentionMarkerSpawnHandledTag());
    // A request for this very item comes before the filters, which are not tried at all if there
    // is one.
    if (const Settings* waiting = _droppedItemAttentionMarkers.Find(item->Id())) {
      ActivateMarker(entity, *waiting);
      // Erased only after use, because waiting points into this map. An id request thus serves one
      // appearance of the item.
      _droppedItemAttentionMarkers.Erase(item->Id());
      return;
    }
    const auto fits = [&](const auto& entry) {
      return items::IsNullOrCompatible(entry.second.ItemsFilter.get(), *item);
    };
    const auto found = std::ranges::find_if(_itemByFilterAttentionMarkers, fits);
    // The first fitting filter decides the settings. Its entry stays in the map, so further
    // fitting items are marked too until the request is switched off.
    if (found != _itemByFilterAttentionMarkers.end()) ActivateMarker(entity, (*found).second.Mark);
  });
}

}  // namespace ui
