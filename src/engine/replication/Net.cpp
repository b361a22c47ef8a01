/*
 * Joins the parts that replicate one world: layouts, replicas and links, plus either a server or a
 * client part, chosen once by the kind of world. Connection calls go straight to the links.
 * Queries ask the part that exists, and most that suit only the other kind of world return an
 * empty or neutral value. Ticks come from the world itself on a server, and from the clock or the
 * prediction on a client.
 */
#include "engine/replication/Net.h"

#include "engine/base/Error.h"
#include "engine/entity/World.h"
#include "engine/replication/ClientNet.h"
#include "engine/replication/EntityRows.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Links.h"
#include "engine/replication/Replicas.h"
#include "engine/replication/ServerNet.h"
#include "engine/replication/Ticks.h"

namespace engine {

// The replicas and links are given the layouts, so the layouts must be made first. Members are
// destroyed in reverse order, so the client or server part goes before everything it refers to.
Net::Net(World& world)
    : _world(world),
      _layouts(std::make_unique<LayoutRegistry>()),
      _replicas(std::make_unique<Replicas>(world, *_layouts)),
      _links(std::make_unique<Links>(world, *_layouts)) {
  if (world.IsServer())
    _server = std::make_unique<ServerNet>(world, *_layouts, *_replicas, *_links);
  else
    _client = std::make_unique<ClientNet>(world, *_layouts, *_replicas, *_links);
}

// Has to be defined here, where the types are complete: the header only declares them, and
// unique_ptr couldn't delete them there.
Net::~Net() = default;

Relevancy& Net::GetRelevancy() {
  if (!_server) throw InvalidOperation("relevancy is the server's");
  return _server->GetRelevancy();
}

void Net::IgnoreCallsInProtocol() {
  _links->IgnoreCallsInProtocol();
}
void Net::UseLocal(int scope) {
  _links->UseLocal(scope);
}
void Net::UseConditions(const LinkConditions& conditions) {
  _links->UseConditions(conditions);
}
bool Net::Listen(uint16_t port) {
  return _links->Listen(port);
}
Entity Net::Connect(const std::string& address, uint16_t port) {
  return _links->Connect(address, port);
}
void Net::Disconnect(Entity connection, DisconnectReason reason) {
  _links->Disconnect(connection, reason);
}
ConnectionState Net::StateOf(Entity connection) const {
  return _links->StateOf(connection);
}
size_t Net::PendingCallBytes(Entity connection) const {
  return _links->PendingCallBytes(connection);
}

uint32_t Net::ServerTick() const {
  return _client ? _client->Clock().PlayedTick() : _world.Tick();
}
uint32_t Net::InterpolationTick() const {
  return _client ? _client->Clock().InterpolationTick() : _world.Tick();
}
// Differs from ServerTick while a client replays: going from a row of tick 96 to the current tick
// 100, this returns 97 to 100 in turn, while ServerTick stays at 100.
uint32_t Net::PredictingTick() const {
  return _client ? _client->Played().Tick() : _world.Tick();
}
bool Net::IsFinalTick() const {
  return !_client || _client->Played().IsFinalTick();
}
bool Net::ShouldPredict(Entity entity, uint32_t tick) const {
  if (_server) return true;
  const Predicted* predicted = _world.Get<Predicted>(entity);
  // The entity already holds the state at the end of its start tick: with start 96, tick 96 gives
  // false and 97 is the first to predict.
  return predicted && IsNewer(tick, predicted->start);
}

std::span<const PlayedTick> Net::PlayedTicks() const {
  return _client ? std::span<const PlayedTick>(_client->Played().PlayedTicks()) : std::span<const PlayedTick>();
}
uint32_t Net::TakePredictionErrors() {
  return _client ? _client->TakePredictionErrors() : 0;
}
std::vector<TemplateTraffic> Net::Traffic() const {
  return _server ? _server->Sender().Traffic() : std::vector<TemplateTraffic>();
}
bool Net::IsSettled(Entity connection) const {
  return _server && _server->IsSettled(connection);
}

const IReplicaNames& Net::Names() const {
  // The cast gives both branches a common type.
  return _server ? static_cast<const IReplicaNames&>(_server->Sender()) : _client->Copies();
}
Entity Net::FindReplica(ReplicaId name) const {
  return Names().FindReplica(name);
}
RowWords Net::WordsOf(Entity entity) const {
  RowWords row;
  const Replica* replica = _world.Get<Replica>(entity);
  if (replica) WriteRow(_world, entity, _replicas->Templates()[replica->type].layout, Names(), row);
  return row;
}
std::string Net::NameOfWord(Entity entity, size_t word) const {
  const Replica* replica = _world.Get<Replica>(entity);
  return replica ? _replicas->Templates()[replica->type].layout.NameOf(word) : std::string();
}

void Net::Receive() {
  // Runs before new packets are read, so a connection lost during this call isn't handled here
  // yet. The client advances last, after the new packets.
  if (_server) _server->DestroyLost();
  _links->Receive();
  if (_client) _client->Advance();
}

void Net::SendCalls() {
  _links->SendCalls();
}

}  // namespace engine
