#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Entity.h"
#include "engine/replication/RowLayout.h"

namespace engine {

class LayoutRegistry;
class World;

enum class ReplicaMode : uint8_t {
  Interpolated,    // clients show an earlier state
  Predicted,       // all clients predict it
  OwnerPredicted,  // only the owner's client predicts it, others show an earlier state
};

// On the root of a template whose copies are replicas. Instances lose it when they become replicas.
struct ReplicaSettings {
  std::string name;  // for messages; has to be the same on client and server
  ReplicaMode mode = ReplicaMode::Interpolated;
  float importance = 1;
  std::vector<std::string> variants;  // names of variants that replace the layouts of their components
  int32_t type = -1;                  // the index of the template, set by AddTemplate
};

// On every replica, on servers and clients. The id is above
// 0, and is reused some time after the replica's end.
struct Replica {
  static constexpr bool kIsCopied = false;
  ReplicaId name;
  int32_t type = 0;
};
// On every replica: the network id of the owner's connection, below 1 for none. The server may change it.
struct ReplicaOwner {
  int32_t networkId = 0;
};
// On entities that this world predicts, updated by this library. On a server: replicas that any client may predict.
struct Predicted {
  static constexpr bool kIsCopied = false;
  uint32_t start = 0;  // the prediction of this update continues from the end of this tick
};
// On an instance that a client has made before the server's replica arrives: the tick in which it was made.
struct PredictedSpawn {
  uint32_t tick = 0;
};

// A template with the layout of its rows.
struct ReplicaTemplate {
  Entity entity;
  ReplicaSettings settings;
  RowLayout layout;
  uint64_t hash = 0;
};

// A replica that has arrived at a client and gets its copy in this update.
struct NewReplica {
  int32_t type = 0;
  uint32_t spawnTick = 0;
  bool predicted = false;
  Entity takeOver;  // set by a system in ClassificationGroup: the predicted spawn that becomes the replica
};
struct OwnSpawn {
  Entity entity;
  int32_t type = 0;
  uint32_t spawnTick = 0;
};

// The replicas of one world. On a server every instance of a listed template becomes a replica: at once by Instantiate,
// otherwise at the start of the next tick's ReplicaGroup.
class Replicas {
 public:
  Replicas(World& world, LayoutRegistry& layouts);
  ~Replicas();

  // The entity needs IsTemplate and ReplicaSettings. Its components decide what is sent: add it when it is complete,
  // and before connections get InGame.
  void AddTemplate(Entity entity);
  const std::vector<ReplicaTemplate>& Templates() const { return _templates; }

  Entity Instantiate(Entity instanceOf);
  // Makes a copy that isn't replicated.
  Entity InstantiateLocal(Entity instanceOf);
  // On a client, during the prediction: makes a copy that becomes the server's replica when a system in
  // ClassificationGroup matches them; otherwise it is destroyed a few ticks later. On a server: makes a normal replica.
  Entity InstantiatePredicted(Entity instanceOf);
  Entity InstantiatePredicted(CommandBuffer& commands, Entity instanceOf);

  // For systems in ClassificationGroup on clients: the arrived replicas, and the predicted spawns without a replica.
  // Setting `takeOver` removes the spawn from the second list.
  std::vector<NewReplica>& Arrivals() { return _arrivals; }
  std::vector<OwnSpawn>& OwnSpawns() { return _ownSpawns; }

 private:
  Entity Copy(Entity instanceOf);

  World& _world;
  LayoutRegistry& _layouts;
  std::vector<ReplicaTemplate> _templates;
  std::vector<NewReplica> _arrivals;
  std::vector<OwnSpawn> _ownSpawns;
};

}  // namespace engine
