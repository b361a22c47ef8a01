#pragma once

#include <vector>

#include "battle/rules/zones/ExitZones.h"
#include "engine/base/OrderedMap.h"
#include "meta/maps/MapSettingsData.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
}

// The server's systems for exits, in the order in which they run.
namespace battle {

class BattleSession;
class SceneManager;

// Chooses the exits that each player may use, once, and tells the player. Tells players who return again.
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
  // The first preset of the map that fits the player; null when none does.
  const meta::MapSettingsData::ExitZonePresetData* FindPreset(const meta::MapSettingsData& map) const;
  std::vector<engine::Entity> ChooseExits(engine::Entity character, engine::Entity connection) const;
  bool IsCompatible(engine::Entity exitZone) const;

  engine::EntityQuery _characters;
  engine::EntityQuery _returned;
  engine::EntityQuery _zones;
  SceneManager* _sceneManager = nullptr;  // null in worlds without a scene
  BattleSession* _battleSession = nullptr;
  const meta::IMapSettingsDataRepository* _mapSettingsDataRepository = nullptr;
  // Items of the player for whom exits are chosen.
  std::vector<items::Item*> _allItems;
  std::vector<items::Item*> _equippedItems;
};

// Opens and closes exits during the main time, by their timers or by scripts, and checks the players' items again when
// these change.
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

// Lets players leave who have stayed in an exit long enough.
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
