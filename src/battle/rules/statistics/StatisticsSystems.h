#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core

// A battle server counts what players do, for their experience and results, and wears out what they use.
namespace battle {

class BattleSession;
class IItemsConditionManager;
class IServerExperienceManager;

// On an entity of its own: a player has used an item, on or with another one.
struct ItemUsageEvent {
  int32_t PlayerId = -1;
  core::UniqueId ItemId;
  core::UniqueId ItemTemplateId;     // empty: that of the item
  core::UniqueId SubItemTemplateId;  // may be empty
  int32_t Count = 0;
};

// Sees where everybody has gone, and who has died, in this tick.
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

// Credits people with those whom they kill.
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

// Also wears out what people wear on their way.
class TrackPassedDistanceSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                        public engine::IInjectable {
 public:
  ENGINE_TYPE(TrackPassedDistanceSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  static constexpr float kHandlePeriod = 1;  // seconds between reports

  // On living characters.
  struct DistanceMeter {
    float Distance = 0;  // metres on the level since the last report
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

// A weapon wears out once for each tick in which it fires.
class TrackWeaponUsageSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                     public engine::IInjectable {
 public:
  ENGINE_TYPE(TrackWeaponUsageSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // On weapons.
  struct WeaponUsageState {
    uint32_t LastFireTick = 0;  // counted already
  };

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newWeapons;
  engine::EntityQuery _people;
  IItemsConditionManager* _itemsConditionManager = nullptr;
};

// Tells the log from time to time where everybody is.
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
