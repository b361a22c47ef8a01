#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/entity/World.h"
#include "engine/replication/Net.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/testing/ManualClock.h"

namespace engine {

class SystemRegistry;

struct BenchSettings {
  int tickRate = 60;
  double roundTripMs = 0;  // 0: packets arrive before the other side's next update
  double spreadMs = 0;     // for each direction
  float loss = 0;
  float duplicates = 0;
  uint32_t seed = 1;
  bool overUdp = false;  // uses real packets: then two runs may differ
};

// The game for a simulation: its systems, and a function that prepares each world before it connects.
struct BenchGame {
  std::function<void(SystemRegistry&)> addSystems;
  std::function<void(World&)> prepare;
};

// The replicated words of all replicas in each tick.
struct BenchRecord {
  struct Row {
    uint32_t tick = 0;
    int32_t replica = 0;
    std::vector<uint32_t> words;
  };
  std::vector<Row> rows;
  std::map<int32_t, std::vector<std::string>> names;  // the names of the words, by replica

  uint64_t Hash() const;
};
// Describes the first tick, replica and field that differ; empty when the runs are equal.
std::string CompareRuns(const BenchRecord& a, const BenchRecord& b);

// A server and its clients in one process, for tests, without scenes and without real time: only Frame advances the
// time, so equal benches give equal runs. The clock of the whole program stops meanwhile.
class SimulationBench {
 public:
  class Side {
   public:
    World& GetWorld() const { return *_world; }
    Net& GetNet() const { return _world->Net(); }
    // The replicated words of a replica or copy.
    std::vector<uint32_t> Words(Entity entity) const { return GetNet().WordsOf(entity); }
    // Describes the last frame: the systems and command points that have run, by class name in their order, then the
    // ticks that a client has predicted: "tick 120 whole", "tick 121 0.40".
    std::vector<std::string> Trace() const;

   protected:
    friend class SimulationBench;
    World* _world = nullptr;
  };

  class Client : public Side {
   public:
    Entity Connection() const { return _connection; }  // in the client's world
    int32_t NetworkId() const;
    // The client's copy of a replica of the server; null when there is none.
    Entity CopyOf(Entity replica) const;
    // Sets the player's input from the next frame on. In each frame the command is added for the predicted tick, to the
    // copy that the client controls, as soon as it exists.
    template <class C>
    void Command(const C& command) {
      _input = [this, command] {
        const CommandTarget* target = _world->Get<CommandTarget>(_connection);
        CommandRing<C>* ring = target ? _world->Get<CommandRing<C>>(target->entity) : nullptr;
        if (ring) ring->Put(GetNet().ServerTick(), command);
      };
    }

   private:
    friend class SimulationBench;
    friend class BenchInputSystem;
    SimulationBench* _bench = nullptr;
    Entity _connection;
    std::function<void()> _input;
  };

  explicit SimulationBench(BenchGame game, const BenchSettings& settings = {});
  SimulationBench(const SimulationBench&) = delete;
  SimulationBench& operator=(const SimulationBench&) = delete;
  ~SimulationBench();

  Side& Server() { return _server; }
  // The address of the server, for tests with their own transports.
  uint16_t Port() const { return _port; }
  int Scope() const { return _scope; }  // the scope for LocalTransport.h
  // Adds a client and runs frames until its connection has InGame.
  Client& AddClient(WorldKind kind = WorldKind::Client);
  // The client's connection in the server's world.
  Entity ConnectionOf(const Client& client) const;

  // Makes a replica of the template with that name.
  Entity Spawn(const std::string& name);
  // Makes a replica that belongs to that client and gets its commands, as soon as the client has its copy.
  Entity SpawnFor(const Client& client, const std::string& name);

  // Runs one frame of the server and then of each client. Use the functions for the two parts to measure them.
  void Frame(double seconds = 1 / 60.0);
  void ServerFrame(double seconds);
  void ClientFrames(double seconds);
  void Frames(int count, double seconds = 1 / 60.0);
  // Runs frames until every client has confirmed the current state. False when that takes more than ten seconds.
  bool Settle();

  // Records the server's words of every tick from now on.
  void Record() { _isRecording = true; }
  const BenchRecord& Recorded() const { return _record; }

 private:
  World& MakeWorld(const std::string& name, WorldKind kind);
  void TakeCommand(Client& client);
  void RecordTick();

  BenchGame _game;
  BenchSettings _settings;
  ManualClock _clock;
  std::unique_ptr<SystemRegistry> _systems;
  int _scope;
  uint16_t _port = 7979;
  Side _server;
  std::vector<std::unique_ptr<Client>> _clients;
  bool _isRecording = false;
  uint32_t _recordedTick = 0;
  BenchRecord _record;
};

}  // namespace engine
