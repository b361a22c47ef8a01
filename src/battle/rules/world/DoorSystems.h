#pragma once

#include "battle/rules/world/Doors.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class BattleSession;
struct Interaction;

// For servers: makes a network door for each door of the map.
class DoorLinkingServerSystem final : public engine::System {
 public:
  ENGINE_TYPE(DoorLinkingServerSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _doors;
};

// For clients: links each door of the map with its network door, when that arrives.
class DoorLinkingClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(DoorLinkingClientSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _doors, _linkedDoors, _networkDoors;
};

// Opens and closes doors that players use. A player with the right key unlocks the door first.
class DoorInteractionSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                    public engine::IInjectable {
 public:
  ENGINE_TYPE(DoorInteractionSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Use(engine::Entity doorEntity);
  bool TryUnlockDoor(const Door& door, const Interaction& interaction) const;

  engine::EntityQuery _usedDoors;
  BattleSession* _battleSession = nullptr;
};

class DoorRotatingSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(DoorRotatingSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _turningDoors;
  float _rotationVelocity = 0;  // degrees a second
};

}  // namespace battle
