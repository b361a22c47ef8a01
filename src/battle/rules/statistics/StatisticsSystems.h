#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core

// Count the actions of players on a battle server, for their experience and results, and wear out the items in use.
namespace battle {

class BattleSession;
class IItemsConditionManager;
class IServerExperienceManager;

// On an entity of its own: a player has used an item, perhaps together with a second item.
struct ItemUsageEvent {
  int32_t PlayerId = -1;
  core::UniqueId ItemId;
  core::UniqueId ItemTemplateId;     // empty: the item's own template
  core::UniqueId SubItemTemplateId;  // may be empty
  int32_t Count = 0;
};

// Tracks the movement and the deaths of characters in this tick.
class StatisticsUpdateSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(StatisticsUpdateSystemGroup)
  static void Place(engine::SystemPlace& p);
};

class TrackItemUsageSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                   public engine::IInjectable {
 public:
  ENGINE_TYPE(TrackItemUsageSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  engine::EntityQuery _usages;
  IServerExperienceManager* _serverExperienceManager = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// Counts the kills of players who are people.
class TrackKilledEntitiesSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                        public engine::IInjectable {
 public:
  ENGINE_TYPE(TrackKilledEntitiesSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  struct HandledTag {};

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _killed;
  BattleSession* _battleSession = nullptr;
};

// Counts the distance that players have moved, and wears out their clothes by it.
class TrackPassedDistanceSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                        public engine::IInjectable {
 public:
  ENGINE_TYPE(TrackPassedDistanceSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  static constexpr float kHandlePeriod = 1;  // seconds between two counts

  // On living characters: the distance since the last count.
  struct DistanceMeter {
    float Distance = 0;  // metres, without changes of height
  };

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Report(engine::Entity character);

  engine::EntityQuery _newCharacters;
  engine::EntityQuery _movers;
  engine::EntityQuery _people;
  float _timeToReport = 0;
  BattleSession* _battleSession = nullptr;
  IItemsConditionManager* _itemsConditionManager = nullptr;
};

// Wears out weapons, once for each tick in which a weapon fires.
class TrackWeaponUsageSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                     public engine::IInjectable {
 public:
  ENGINE_TYPE(TrackWeaponUsageSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // On weapons: which shots were counted.
  struct WeaponUsageState {
    uint32_t LastFireTick = 0;  // the last counted shot
  };

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newWeapons;
  engine::EntityQuery _people;
  IItemsConditionManager* _itemsConditionManager = nullptr;
};

// Writes the positions of all players to the log at intervals.
class TrackPlayerPositionSystem final : public engine::System {
 public:
  ENGINE_TYPE(TrackPlayerPositionSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _players;
  uint32_t _lastReportTick = 0;
  float _reportTimeout = 0;  // seconds
};

}  // namespace battle
