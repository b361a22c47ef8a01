#pragma once

#include "engine/entity/SystemGroup.h"

namespace engine {

class SystemRegistry;

// Adds the systems for the network. Worlds for clients and servers get their Net together with the first of these
// systems, so systems that are registered later can use it in OnCreate.
void RegisterReplicationSystems(SystemRegistry& registry);

// A part of the simulation group: stores the current state in the physics history; removes ended copies; makes the
// arrived ones after ClassificationGroup has matched them; then runs PredictionGroup.
class ReplicaGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(ReplicaGroup)
  static void Place(SystemPlace& p);
};

// On clients, after the arrival of replicas and before their copies are made: see Replicas::Arrivals.
class ClassificationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(ClassificationGroup)
  static void Place(SystemPlace& p);
};

// The rules that clients predict. Runs once a tick on a server; on a client once for each tick, or part of a tick, that
// is predicted in this update. Net has the current tick; the world's time is that of the tick.
class PredictionGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(PredictionGroup)
  static void Place(SystemPlace& p);

 private:
  void OnUpdate() override;
};

// On servers, late in each tick: systems decide what single clients must not see (Relevancy.h). Snapshots follow.
class RelevancyGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(RelevancyGroup)
  static void Place(SystemPlace& p);
};

}  // namespace engine
