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
  Interpolated,    // clients see it a moment ago
  Predicted,       // every client plays it ahead
  OwnerPredicted,  // its owner's client plays it ahead, the others see it a moment ago
};

// On the root of a template whose copies are replicas. Instances lose it when they are taken up.
struct ReplicaSettings {
  std::string name;  // for messages; client and server must agree
  ReplicaMode mode = ReplicaMode::Interpolated;
  float importance = 1;
  std::vector<std::string> variants;  // layout variants used in place of their component's own layout
  int32_t type = -1;                  // place among the templates, filled in by AddTemplate
};

// On every replica, on the server and on clients. The id is above 0 and comes again some time after the replica is
// gone.
struct Replica {
  static constexpr bool kIsCopied = false;
  ReplicaId name;
  int32_t type = 0;
};
// On every replica: the network id of the connection that owns it, below 1 for nobody. The server may change it.
struct ReplicaOwner {
  int32_t networkId = 0;
};
// On what this world plays ahead, kept up by the layer. On a server: on every replica that some client may play ahead.
struct Predicted {
  static constexpr bool kIsCopied = false;
  uint32_t start = 0;  // the tick whose end is the state from which this update plays on
};
// On an instance that a client made before the server's replica came: the tick that made it.
struct PredictedSpawn {
  uint32_t tick = 0;
};

// A template and the form of its rows.
struct ReplicaTemplate {
  Entity entity;
  ReplicaSettings settings;
  RowLayout layout;
  uint64_t hash = 0;
};

// A replica that has come to a client and gets its copy in this update.
struct NewReplica {
  int32_t type = 0;
  uint32_t spawnTick = 0;
  bool predicted = false;
  Entity takeOver;  // set by a classification member: the predicted spawn that becomes the replica
};
struct OwnSpawn {
  Entity entity;
  int32_t type = 0;
  uint32_t spawnTick = 0;
};

// The replicas of one world. On a server every instance of a listed template becomes a replica, however it was made:
// at once by Instantiate, else when the next tick's ReplicaGroup begins.
class Replicas {
 public:
  Replicas(World& world, LayoutRegistry& layouts);
  ~Replicas();

  // The entity must have IsTemplate and ReplicaSettings. Its components decide what travels: list it when it is whole,
  // and before connections go in game.
  void AddTemplate(Entity entity);
  const std::vector<ReplicaTemplate>& Templates() const { return _templates; }

  Entity Instantiate(Entity instanceOf);
  // A copy that no other world hears of.
  Entity InstantiateLocal(Entity instanceOf);
  // While predicting on a client: a copy that becomes the server's replica when a classification member matches the
  // two; unmatched it is destroyed a few ticks later. On a server: an ordinary replica.
  Entity InstantiatePredicted(Entity instanceOf);
  Entity InstantiatePredicted(CommandBuffer& commands, Entity instanceOf);

  // Client, for members of ClassificationGroup: what came, and what waits for its replica. Naming an own spawn takes it
  // out of the second list.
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
