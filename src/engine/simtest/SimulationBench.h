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
  double roundTripMs = 0;  // 0: packets are there at the other side's next update
  double spreadMs = 0;     // each way
  float loss = 0;
  float duplicates = 0;
  uint32_t seed = 1;
  bool overUdp = false;  // real packets: two runs may differ then
};

// What is played on a bench: its systems, and what each world is given before it connects: layouts, templates, maps.
struct BenchGame {
  std::function<void(SystemRegistry&)> addSystems;
  std::function<void(World&)> prepare;
};

// The replicated words of all replicas, tick by tick.
struct BenchRecord {
  struct Row {
    uint32_t tick = 0;
    int32_t replica = 0;
    std::vector<uint32_t> words;
  };
  std::vector<Row> rows;
  std::map<int32_t, std::vector<std::string>> names;  // of the words, by replica

  uint64_t Hash() const;
};
// The first tick, replica and field that differ; empty when the runs are equal.
std::string CompareRuns(const BenchRecord& a, const BenchRecord& b);

// A server and its clients in one process, without scenes and without real time: nothing moves but by Frame, and equal
// benches give equal runs. The clock of the whole program stands still meanwhile.
class SimulationBench {
 public:
  class Side {
   public:
    World& GetWorld() const { return *_world; }
    Net& GetNet() const { return _world->Net(); }
    // The replicated words of a replica or copy.
    std::vector<uint32_t> Words(Entity entity) const { return GetNet().WordsOf(entity); }
    // What ran in the last frame: systems and points by class name in their order, then the ticks that a client played
    // ahead: "tick 120 whole", "tick 121 0.40".
    std::vector<std::string> Trace() const;

   protected:
    friend class SimulationBench;
    World* _world = nullptr;
  };

  class Client : public Side {
   public:
    Entity Connection() const { return _connection; }  // in the client's world
    int32_t NetworkId() const;
    // This client's copy of a replica of the server; null when there is none.
    Entity CopyOf(Entity replica) const;
    // The player's input from the next frame on, given in each for the tick that is played. It goes to the copy that
    // the client commands, once that is there.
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
  // Where the server listens, for transports of your own.
  uint16_t Port() const { return _port; }
  int Scope() const { return _scope; }  // of LocalTransport.h
  // Adds a client and lets time pass until it is in game.
  Client& AddClient(WorldKind kind = WorldKind::Client);
  // The client's connection in the server's world.
  Entity ConnectionOf(const Client& client) const;

  // A replica of the template of that name.
  Entity Spawn(const std::string& name);
  // It belongs to that client and takes its commands. The client commands its copy as soon as that has come.
  Entity SpawnFor(const Client& client, const std::string& name);

  // One frame of the server and then of each client; the parts are there to be measured.
  void Frame(double seconds = 1 / 60.0);
  void ServerFrame(double seconds);
  void ClientFrames(double seconds);
  void Frames(int count, double seconds = 1 / 60.0);
  // Lets time pass until every client has confirmed everything. False when that doesn't happen within ten seconds.
  bool Settle();

  // Keeps the server's words of every tick from now on.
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
