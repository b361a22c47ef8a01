/*
 * Runs a server world and its clients in one process, frame by frame, so that tests can steer them
 * and compare runs. The constructor starts the server, AddClient connects a client and waits for
 * its network id, and SpawnFor gives it a replica to command. Each Frame advances the shared
 * clock, updates the server, records its replicas if asked to, and then updates the clients. Two
 * records can be compared by Hash, or by CompareRuns, which names the first difference.
 */
#include "engine/simtest/SimulationBench.h"

#include <atomic>

#include "engine/base/Error.h"
#include "engine/base/TextFormat.h"
#include "engine/entity/TickRate.h"
#include "engine/entity/Worlds.h"
#include "engine/replication/Prediction.h"
#include "engine/replication/Replicas.h"
#include "engine/replication/ReplicationSystems.h"
#include "engine/replication/TableHash.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

constexpr double kFrame = 1 / 60.0;
// At kFrame, 600 frames are ten seconds of simulated time.
constexpr int kPatience = 600;  // frames

// Gives each bench of the process a number of its own, from 1'000'001 on, for the local network in
// MakeWorld. The counter is atomic, so benches may be made on several threads.
int NextScope() {
  static std::atomic<int> last = 1'000'000;
  return ++last;
}

}  // namespace

// Runs a client's input function where a game would read its input.
class BenchInputSystem final : public System {
 public:
  ENGINE_TYPE(BenchInputSystem)
  static void Place(SystemPlace& p) { p.In("InputGroup").ByHand(); }
  explicit BenchInputSystem(SimulationBench::Client& client) : _client(client) {}

 private:
  void OnUpdate() override {
    // Looked up at every update, so a test can set or replace the function at any time.
    if (_client._input) _client._input();
  }

  SimulationBench::Client& _client;
};
void BenchInputSystem::Describe(TypeBuilder<BenchInputSystem>& t) {
  t.Base<System>();
}

uint64_t BenchRecord::Hash() const {
  TableHash hash;
  for (const Row& row : rows) {
    hash.Add(row.tick);
    hash.Add(row.replica);
    for (uint32_t word : row.words) hash.Add(word);
  }
  return hash.Result();
}

// Returns an empty text for equal runs, otherwise the first difference. If word 1 of replica 2 is
// 7 in one run and 9 in the other at tick 3, the result is "tick 3, replica 2, ", the word's name
// and ": 7 and 9".
std::string CompareRuns(const BenchRecord& a, const BenchRecord& b) {
  for (size_t i = 0; i < std::max(a.rows.size(), b.rows.size()); ++i) {
    if (i >= a.rows.size() || i >= b.rows.size()) return "one run is longer";
    const BenchRecord::Row &x = a.rows[i], &y = b.rows[i];
    const std::string place = "tick " + std::to_string(x.tick) + ", replica " + std::to_string(x.replica);
    if (x.tick != y.tick || x.replica != y.replica || x.words.size() != y.words.size())
      return place + ": not in both runs";
    // The sizes are equal here, so `other` is valid whenever `at` is.
    const auto [at, other] = std::ranges::mismatch(x.words, y.words);
    if (at != x.words.end())
      return place + ", " + a.names.at(x.replica)[static_cast<size_t>(at - x.words.begin())] + ": " +
             std::to_string(*at) + " and " + std::to_string(*other);
  }
  return {};
}

// Lists the systems that started in the current frame, then the ticks played. A system that was
// skipped has an older start time and is left out.
std::vector<std::string> SimulationBench::Side::Trace() const {
  std::vector<std::string> lines;
  const int64_t now = CurrentClock().Nanoseconds();  // the clock stands still during a frame
  _world->EachSystem([&](System& system) {
    if (system.LastStart() == now) lines.emplace_back(system.GetType().Name());
  });
  for (const PlayedTick& played : GetNet().PlayedTicks())
    lines.push_back(played.part == 1 ? Format("tick {0} whole", played.tick)
                                     : Format("tick {0} {1:0.00}", played.tick, played.part));
  return lines;
}

// 0 means that the connection has no id yet; AddClient waits for this to change.
int32_t SimulationBench::Client::NetworkId() const {
  const auto* id = _world->Get<engine::NetworkId>(_connection);
  return id ? id->value : 0;
}

// Entities differ between worlds, so the search goes by the replica's name, which both sides
// share. The result is empty if the server's entity isn't a replica.
Entity SimulationBench::Client::CopyOf(Entity replica) const {
  const Replica* there = _bench->_server._world->Get<Replica>(replica);
  return there ? GetNet().FindReplica(there->name) : Entity();
}

SimulationBench::SimulationBench(BenchGame game, const BenchSettings& settings)
    : _game(std::move(game)), _settings(settings), _systems(std::make_unique<SystemRegistry>()), _scope(NextScope()) {
  RegisterReplicationSystems(*_systems);
  if (_game.addSystems) _game.addSystems(*_systems);
  // MakeWorld needs the settings, the registry and the scope, which are set above. The loop below
  // moves on to the next port until one is free, and clients connect to the port it ends with.
  _server._world = &MakeWorld("Server", WorldKind::Server);
  while (!_server.GetNet().Listen(_port)) ++_port;
}

SimulationBench::~SimulationBench() {
  // The worlds must go while the members still exist, as each BenchInputSystem refers to its
  // Client.
  for (const auto& client : _clients) client->_world->Dispose();
  _server._world->Dispose();
}

World& SimulationBench::MakeWorld(const std::string& name, WorldKind kind) {
  World& world = Worlds::Create(name, kind, *_systems);
  world.SetSingle(TickRate{.simulation = _settings.tickRate, .network = _settings.tickRate});
  if (!_settings.overUdp) world.Net().UseLocal(_scope);
  if (_game.prepare) _game.prepare(world);
  // Comes after `prepare` to include systems added there. BenchInputSystem is appended later and
  // isn't covered.
  world.EachSystem([](System& system) { system.SetMeasured(true); });
  return world;
}

SimulationBench::Client& SimulationBench::AddClient(WorldKind kind) {
  const std::string name = "Client" + std::to_string(_clients.size() + 1);
  // Held by pointer, so that the references given to callers and to BenchInputSystem survive
  // growth of the list.
  Client& client = *_clients.emplace_back(std::make_unique<Client>());
  client._bench = this;
  client._world = &MakeWorld(name, kind);
  client._world->Find<InputGroup>()->Append(client._world->Add(std::make_unique<BenchInputSystem>(client)));
  // The delay is half the round trip in seconds: 100 ms become 0.05. The seed differs by client,
  // so that they don't all lose the same packets; the first gets seed + 1.
  if (_settings.roundTripMs > 0 || _settings.spreadMs > 0 || _settings.loss > 0 || _settings.duplicates > 0)
    client.GetNet().UseConditions({.delay = _settings.roundTripMs / 2000,
                                   .spread = _settings.spreadMs / 1000,
                                   .loss = _settings.loss,
                                   .duplicates = _settings.duplicates,
                                   .seed = _settings.seed + static_cast<uint32_t>(_clients.size())});
  client._connection = client.GetNet().Connect("127.0.0.1", _port);
  // These are frames of the whole bench: the server and earlier clients move on, too, and
  // recording continues.
  for (int i = 0; i < kPatience && client.NetworkId() == 0; ++i) Frame(kFrame);
  client._world->Add(client._connection, InGame());
  // ConnectionOf finds the server's end by the network id, so this has to follow the wait.
  _server._world->Add(ConnectionOf(client), InGame());
  return client;
}

Entity SimulationBench::ConnectionOf(const Client& client) const {
  World& world = *_server._world;
  for (Entity entity : EntityQuery(world.NewQuery().All<NetworkId>()).ToList())
    if (world.Get<NetworkId>(entity)->value == client.NetworkId()) return entity;
  return {};
}

Entity SimulationBench::Spawn(const std::string& name) {
  Replicas& replicas = _server.GetNet().GetReplicas();
  for (const ReplicaTemplate& type : replicas.Templates())
    if (type.settings.name == name) return replicas.Instantiate(type.entity);
  throw KeyNotFound(name);
}

// Sets only the server's side. The client's own CommandTarget follows in TakeCommand, once its
// copy of the replica has arrived.
Entity SimulationBench::SpawnFor(const Client& client, const std::string& name) {
  const Entity entity = Spawn(name);
  _server._world->Add(entity, ReplicaOwner{client.NetworkId()});
  _server._world->Add(ConnectionOf(client), CommandTarget{entity});
  return entity;
}

void SimulationBench::Frame(double seconds) {
  ServerFrame(seconds);
  ClientFrames(seconds);
}

void SimulationBench::ServerFrame(double seconds) {
  // Only this step moves the clock. It comes before the update, and clients updated afterwards see
  // the same time as the server.
  _clock.Advance(Duration::FromSeconds(seconds));
  _server._world->Update(seconds);
  if (_isRecording) RecordTick();
}

void SimulationBench::ClientFrames(double seconds) {
  for (const auto& client : _clients) {
    client->_world->Update(seconds);
    TakeCommand(*client);
  }
}

void SimulationBench::Frames(int count, double seconds) {
  for (int i = 0; i < count; ++i) Frame(seconds);
}

// Repeated after every client update, because the copy appears some frames after the spawn and the
// target may change. Until there is a copy, the client's target stays as it was.
void SimulationBench::TakeCommand(Client& client) {
  const CommandTarget* target = _server._world->Get<CommandTarget>(ConnectionOf(client));
  const Entity copy = target ? client.CopyOf(target->entity) : Entity();
  if (copy) client._world->Add(client._connection, CommandTarget{copy});
}

// Runs at least one frame before the first check, so that changes made just before the call are
// noticed. False if some client hasn't settled after kPatience frames.
bool SimulationBench::Settle() {
  const auto isSettled = [&] {
    return std::ranges::all_of(_clients,
                               [&](const auto& client) { return _server.GetNet().IsSettled(ConnectionOf(*client)); });
  };
  for (int i = 0; i < kPatience; ++i) {
    Frame(kFrame);
    if (isSettled()) return true;
  }
  return false;
}

void SimulationBench::RecordTick() {
  World& world = *_server._world;
  // Several frames can fall into one tick; without this check, its rows would be recorded
  // repeatedly.
  if (world.Tick() == _recordedTick) return;
  _recordedTick = world.Tick();
  Each(world.NewQuery().All<Replica>(), [&](Entity entity) {
    const BenchRecord::Row row{world.Tick(), world.Get<Replica>(entity)->name.id, _server.Words(entity)};
    // Asks only for names still lacking, usually all at a replica's first row. CompareRuns relies
    // on a name for every recorded word.
    std::vector<std::string>& names = _record.names[row.replica];
    while (names.size() < row.words.size()) names.push_back(_server.GetNet().NameOfWord(entity, names.size()));
    _record.rows.push_back(row);
  });
}

}  // namespace engine
