#pragma once

#include "engine/entity/SystemGroup.h"

namespace engine {

class SystemRegistry;

// The network side's turns in a frame. Worlds for clients and servers get their Net with the first of these systems, so
// systems registered later find it in OnCreate.
void RegisterReplicationSystems(SystemRegistry& registry);

// Inside the simulation group, once each time: the present goes into the physics history; copies that ended vanish,
// those that came are matched by ClassificationGroup, made and shown; then PredictionGroup runs.
class ReplicaGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(ReplicaGroup)
  static void Place(SystemPlace& p);
};

// On clients, between the arrival of replicas and their copies: see Replicas::Arrivals.
class ClassificationGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(ClassificationGroup)
  static void Place(SystemPlace& p);
};

// The rules that clients play ahead. Once a tick on a server, on a client once for each tick or part of one that is
// played in this update. Net tells the tick; the world's time is the tick's.
class PredictionGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(PredictionGroup)
  static void Place(SystemPlace& p);

 private:
  void OnUpdate() override;
};

// On servers, late in each tick: members say what single clients must not see (Relevancy.h). Then snapshots leave.
class RelevancyGroup final : public SystemGroup {
 public:
  ENGINE_TYPE(RelevancyGroup)
  static void Place(SystemPlace& p);
};

}  // namespace engine
