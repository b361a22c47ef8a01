#pragma once

#include <vector>

#include "battle/rules/zones/ExitZones.h"
#include "engine/base/OrderedMap.h"
#include "meta/maps/MapSettingsData.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
}

// The server's side of the exits, in the order in which the systems run.
namespace battle {

class BattleSession;
class SceneManager;

// Gives every player's character the exits that he may use, once, and tells him. Who comes back is told again.
class ExitZoneAssignServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                         public engine::IInjectable {
 public:
  ENGINE_TYPE(ExitZoneAssignServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  void AssignExits(engine::Entity character);
  void Resend(engine::Entity character);
  // Those of the first preset that fits, null when none does.
  const meta::MapSettingsData::ExitZonePresetData* FindPreset(const meta::MapSettingsData& map) const;
  std::vector<engine::Entity> ChooseExits(engine::Entity character, engine::Entity connection) const;
  bool IsCompatible(engine::Entity exitZone) const;

  engine::EntityQuery _characters;
  engine::EntityQuery _returned;
  engine::EntityQuery _zones;
  SceneManager* _sceneManager = nullptr;  // null in worlds without a scene
  BattleSession* _battleSession = nullptr;
  const meta::IMapSettingsDataRepository* _mapSettingsDataRepository = nullptr;
  // Of the player who is given his exits.
  std::vector<items::Item*> _allItems;
  std::vector<items::Item*> _equippedItems;
};

// Opens and closes exits during the main time, by the clock or as scripts want it, and looks at the players' items
// again when these change.
class ExitZoneActivationServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                             public engine::IInjectable {
 public:
  ENGINE_TYPE(ExitZoneActivationServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void SetActive(engine::Entity exitZone, bool isActive);
  void UpdateConditions();

  engine::EntityQuery _timedZones;
  engine::EntityQuery _zones;
  engine::EntityQuery _characters;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  engine::OrderedMap<int32_t, bool> _exitsToActivateByEvents;
  bool _haveItemsChanged = false;
};

// Lets those out who have stayed long enough.
class ExitZoneCountdownServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(ExitZoneCountdownServerSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool CanLeave(engine::Entity character, engine::Entity exitZone) const;

  engine::EntityQuery _zones;
};

}  // namespace battle
