/*
 * Splits the display of debug markers into a server system, which writes them to entities, and a
 * client system, which shows those entities as scene objects; the group gives the server system
 * its place in the simulation.
 */
#pragma once

#include <vector>

#include "engine/entity/SystemGroup.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

class NetworkDebugManager;

class NetworkDebugObjectSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(NetworkDebugObjectSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// For servers: makes entities for the markers of the NetworkDebugManager, and reuses them in later ticks.
class NetworkDebugObjectServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(NetworkDebugObjectServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnUpdate() override;

  NetworkDebugManager* _manager = nullptr;
  // Grows to the largest number of markers seen in one tick, and keeps the entities for later
  // ticks.
  std::vector<engine::Entity> _pool;
};

class NetworkDebugObjectClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(NetworkDebugObjectClientSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newMarkers;
  // Markers that have a companion link.
  engine::EntityQuery _markers;
};

}  // namespace battle
