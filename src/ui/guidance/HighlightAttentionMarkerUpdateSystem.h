#pragma once

#include <cstdint>
#include <memory>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/entity/System.h"
#include "engine/math/Types.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/IItemsFilter.h"
#include "ui/guidance/MarkedNearestExit.h"

namespace battle {
class BattleSession;
class ISceneObjectManager;
}  // namespace battle
namespace core {
class EventManager;
class INotificationData;
struct Vector3Data;
}  // namespace core
namespace meta {
class ActivateItemAttentionMarkEventArgs;
}

namespace ui {

class HighlightAttentionMarkerManager;

// On the one entity that stands for the point that the player has chosen on the map.
struct UserSelectedHighlightPosition {};

// Marks objects on the screen when quests and scripts ask for it, and keeps the marks over the objects.
class HighlightAttentionMarkerUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HighlightAttentionMarkerUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // The screen shows a mark for the entity.
  struct HighlightAttentionMarkerActiveTag {
    static constexpr bool kIsCleanup = true;
  };
  // The item is no longer new: its waiting marks were set.
  struct HighlightAttentionMarkerSpawnHandledTag {};

  struct Settings {
    bool IsActive = false;
    bool HideDistance = false;
    engine::Vec3 OffsetPosition;
  };
  struct FilterMark {
    items::ItemsFilterPtr ItemsFilter;
    Settings Mark;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void SubscribeToEvents();
  void HandleNotification(const core::INotificationData& data);
  void ActivateMarker(engine::Entity entity, const Settings& settings);  // ignores the null entity
  void ActivateItemMarker(const core::UniqueId& itemId, const Settings& settings);
  void ActivateItemMarkers(const meta::ActivateItemAttentionMarkEventArgs& eventArgs);
  void MarkNewItems();
  void ShowMarker(engine::Entity entity, engine::Entity player);
  int32_t LocalPlayerId() const;
  const battle::ISceneObjectManager& SceneObjects() const;

  engine::EntityQuery _newMarkers, _endedMarkers, _markers, _newItems, _markedItems;
  const battle::BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  MarkedNearestExit _nearestExit;
  HighlightAttentionMarkerManager* _highlightAttentionMarkerManager = nullptr;  // null in worlds without a screen
  engine::Entity _userRequestHighlightEntity;
  engine::OrderedMap<core::UniqueId, Settings> _droppedItemAttentionMarkers;  // for items that aren't there yet
  engine::OrderedMap<int32_t, FilterMark> _itemByFilterAttentionMarkers;      // also for items that come later
};

}  // namespace ui
