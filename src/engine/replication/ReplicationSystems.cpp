/*
 * Places the network's work in the update and passes each step on to the world's Net.
 * ReceiveSystem creates the Net and takes in data first. In the simulation, commands are sent
 * after input; then ReplicaGroup stores the physics history, lists or adopts replicas, lets
 * ClassificationGroup match them, makes the copies and runs the prediction. On a server, relevancy
 * and snapshots come at the end of the simulation, and calls go out last. The systems hold no
 * state of their own: what they share lies in the Net and the world.
 */
#include "engine/replication/ReplicationSystems.h"

#include "engine/entity/SystemRegistry.h"
#include "engine/entity/World.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/ClientNet.h"
#include "engine/replication/Net.h"
#include "engine/replication/ServerNet.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

class ReceiveSystem final : public System {
 public:
  ENGINE_TYPE(ReceiveSystem)
  static void Place(SystemPlace& p) {
    p.In("ReceiveGroup").First().On(WorldKind::Client, WorldKind::ThinClient, WorldKind::Server);
  }

 private:
  // The Net exists from here until OnDestroy, so the other systems here can use it in their
  // updates without checking for null.
  void OnCreate() override { GetWorld().SetNet(std::make_shared<Net>(GetWorld())); }
  void OnUpdate() override { GetWorld().Net().Receive(); }
  void OnDestroy() override { GetWorld().SetNet(nullptr); }
};

// Marks lost connections as seen, after all systems that may want to know of them.
class LostConnectionSystem final : public System {
 public:
  ENGINE_TYPE(LostConnectionSystem)
  static void Place(SystemPlace& p) {
    p.In("InitializationGroup").Last().After("EndInitializationPoint").On(WorldKind::Server);
  }

 private:
  // Only servers run this system, so Server() is there. Running it any earlier would hide a loss
  // from systems of this group that haven't run yet.
  void OnUpdate() override { GetWorld().Net().Server()->SeeLost(); }
};

// Sends after InputGroup, so that the commands contain this update's input, and before
// ReplicaGroup, where the prediction runs.
class CommandSendSystem final : public System {
 public:
  ENGINE_TYPE(CommandSendSystem)
  static void Place(SystemPlace& p) {
    p.In("SimulationGroup").After("InputGroup").Before("ReplicaGroup").On(WorldKind::Client, WorldKind::ThinClient);
  }

 private:
  void OnUpdate() override { GetWorld().Net().Client()->SendCommands(); }
};

// Stores the past of physics, before anything moves. Only players' shots need the past, so it begins with the first
// player.
class HistorySystem final : public System {
 public:
  ENGINE_TYPE(HistorySystem)
  static void Place(SystemPlace& p) {
    p.In("ReplicaGroup").First().On(WorldKind::Client, WorldKind::ThinClient, WorldKind::Server);
    // Keeps the system idle until the world has what the history is for, which saves storing the
    // physics state in each tick.
    p.Requires<LagCompensation, NetworkId>();
  }

 private:
  void OnUpdate() override { GetWorld().Physics().Store(GetWorld().Net().ServerTick()); }
};

// On a client, lists the arrived replicas for ClassificationGroup, which has to run after this. On
// a server, adopts the instances that haven't become replicas yet, before PredictionGroup updates
// them.
class ReplicaArrivalSystem final : public System {
 public:
  ENGINE_TYPE(ReplicaArrivalSystem)
  static void Place(SystemPlace& p) {
    p.In("ReplicaGroup").First().After("HistorySystem").Before("ClassificationGroup");
    p.On(WorldKind::Client, WorldKind::ThinClient, WorldKind::Server);
  }

 private:
  void OnUpdate() override {
    const Net& net = GetWorld().Net();
    net.Client() ? net.Client()->ListArrivals() : net.Server()->AdoptReplicas();
  }
};

// Runs after ClassificationGroup, because the matches decide which spawns become replicas, and
// before the prediction, which needs the entities of new copies.
class ReplicaCopySystem final : public System {
 public:
  ENGINE_TYPE(ReplicaCopySystem)
  static void Place(SystemPlace& p) {
    p.In("ReplicaGroup").First().After("ClassificationGroup").On(WorldKind::Client, WorldKind::ThinClient);
  }

 private:
  void OnUpdate() override { GetWorld().Net().Client()->ShowCopies(); }
};

// Comes after RelevancyGroup, so a snapshot contains the tick's final state and respects what was
// hidden in the same tick.
class SnapshotSystem final : public System {
 public:
  ENGINE_TYPE(SnapshotSystem)
  static void Place(SystemPlace& p) {
    p.In("SimulationGroup").Last().Before("EndSimulationPoint").On(WorldKind::Server);
  }

 private:
  void OnUpdate() override { GetWorld().Net().Server()->SendSnapshots(); }
};

// Runs after EndSimulationPoint, so that calls made up to that point leave in the same update.
class CallSendSystem final : public System {
 public:
  ENGINE_TYPE(CallSendSystem)
  static void Place(SystemPlace& p) {
    p.In("SimulationGroup")
        .Last()
        .After("EndSimulationPoint")
        .On(WorldKind::Client, WorldKind::ThinClient, WorldKind::Server);
  }

 private:
  void OnUpdate() override { GetWorld().Net().SendCalls(); }
};

void ReplicaGroup::Place(SystemPlace& p) {
  p.In("SimulationGroup").After("InputGroup").Before("FixedStepGroup");
  p.On(WorldKind::Client, WorldKind::ThinClient, WorldKind::Server);
}

void ClassificationGroup::Place(SystemPlace& p) {
  p.In("ReplicaGroup").First().On(WorldKind::Client, WorldKind::ThinClient);
}

void PredictionGroup::Place(SystemPlace& p) {
  p.In("ReplicaGroup").On(WorldKind::Client, WorldKind::ThinClient, WorldKind::Server);
}

// A client hands its members over as a callback, because ClientNet decides how many ticks to
// predict and sets up each of them. A server has nothing to repeat and updates them directly.
void PredictionGroup::OnUpdate() {
  if (ClientNet* client = GetWorld().Net().Client())
    client->Predict([this] { UpdateMembers(); });
  else
    UpdateMembers();
}

// The Describe functions name the base class of each type declared with ENGINE_TYPE; a new system
// needs one as well.
void ReceiveSystem::Describe(TypeBuilder<ReceiveSystem>& t) {
  t.Base<System>();
}
void LostConnectionSystem::Describe(TypeBuilder<LostConnectionSystem>& t) {
  t.Base<System>();
}
void CommandSendSystem::Describe(TypeBuilder<CommandSendSystem>& t) {
  t.Base<System>();
}
void HistorySystem::Describe(TypeBuilder<HistorySystem>& t) {
  t.Base<System>();
}
void ReplicaArrivalSystem::Describe(TypeBuilder<ReplicaArrivalSystem>& t) {
  t.Base<System>();
}
void ReplicaCopySystem::Describe(TypeBuilder<ReplicaCopySystem>& t) {
  t.Base<System>();
}
void SnapshotSystem::Describe(TypeBuilder<SnapshotSystem>& t) {
  t.Base<System>();
}
void CallSendSystem::Describe(TypeBuilder<CallSendSystem>& t) {
  t.Base<System>();
}
// Has to come before SnapshotSystem: a decision made after it would only count for the next tick's
// snapshot.
void RelevancyGroup::Place(SystemPlace& p) {
  p.In("SimulationGroup").Last().Before("SnapshotSystem").On(WorldKind::Server);
}

void ReplicaGroup::Describe(TypeBuilder<ReplicaGroup>& t) {
  t.Base<SystemGroup>();
}
void ClassificationGroup::Describe(TypeBuilder<ClassificationGroup>& t) {
  t.Base<SystemGroup>();
}
void RelevancyGroup::Describe(TypeBuilder<RelevancyGroup>& t) {
  t.Base<SystemGroup>();
}
void PredictionGroup::Describe(TypeBuilder<PredictionGroup>& t) {
  t.Base<SystemGroup>();
}

// ReceiveSystem stays at the front of the list, because its OnCreate makes the Net that systems
// created later may ask for.
void RegisterReplicationSystems(SystemRegistry& registry) {
  registry
      .Add<ReceiveSystem, LostConnectionSystem, CommandSendSystem, ReplicaGroup, HistorySystem, ReplicaArrivalSystem,
           ClassificationGroup, ReplicaCopySystem, PredictionGroup, RelevancyGroup, SnapshotSystem, CallSendSystem>();
}

}  // namespace engine
