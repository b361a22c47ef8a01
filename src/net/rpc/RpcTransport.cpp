/*
 * Hands messages from callers to the two systems it adds to a world, and back. Send puts a
 * numbered copy into _outcome, where the send system takes it; the receive system puts joined
 * messages into _income, where Receive finds them. Each queue has its own lock, so sending and
 * receiving don't block each other. Buffers are swapped through the queues instead of being freed.
 */
#include "net/rpc/RpcTransport.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/entity/SystemGroup.h"
#include "engine/log/Log.h"
#include "engine/replication/Net.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/rpc/RpcTransportSystems.h"

namespace net {

static const engine::Logger kLog = engine::Logger::Get("RpcTransport");

// A split message has size / 510 + 1 packets: 33,422,339 bytes give 65,533 + 1 = 65,534, and one
// byte more would give 65,535.
static_assert(RpcTransport::kMaxMessageSize / RpcPacket::kPacketCapacity + 1 == RpcPacket::kMaxSequenceLength);

RpcTransport::RpcTransport(engine::World& world) : _world(world) {
  _transportSendSystem = &world.Add(std::make_unique<RpcTransportSendSystem>(*this));
  _transportReceiveSystem = &world.Add(std::make_unique<RpcTransportReceiveSystem>(*this));
  world.Simulation().Append(*_transportSendSystem);
  world.Simulation().Append(*_transportReceiveSystem);
}

// The systems hold a reference to this object, so they mustn't outlive it.
RpcTransport::~RpcTransport() {
  engine::World* world = _world.Get();
  if (!world) return;
  world->Destroy(*_transportSendSystem);
  world->Destroy(*_transportReceiveSystem);
}

void RpcTransport::Send(std::span<const uint8_t> data, const core::ConnectionIdPtr& receiver) {
  if (data.size() > kMaxMessageSize) throw engine::OutOfRange("data", "a message has at most 65,534 packets");
  if (receiver && !dynamic_cast<const RpcConnectionId*>(receiver.get()))
    throw engine::Argument("Not a connection of this kind", "receiver");
  _outcome.PushNumbered(data, receiver ? receiver : RpcConnectionId::Empty());
}

bool RpcTransport::Receive(std::vector<uint8_t>& data, core::ConnectionIdPtr& sender) {
  Message message;
  message.Data.swap(data);
  const bool hasMessage = _income.Pop(message);
  // Without a message the caller gets its own buffer back, empty but with its capacity.
  if (!hasMessage) message.Data.clear();
  data.swap(message.Data);
  sender = std::move(message.ConnectionId);
  return hasMessage;
}

void RpcTransport::Disconnect(const core::ConnectionIdPtr& peer) {
  engine::World* world = _world.Get();
  const engine::Entity connection = RpcConnectionId::EntityOf(peer);
  if (!world || !world->IsServer() || !connection) return;
  kLog.Warn("Ended the connection of a peer that misbehaves (ConnectionId={ConnectionId})", connection.index);
  world->Net().Disconnect(connection);
}

bool RpcTransport::Queue::IsEmpty() const {
  const std::scoped_lock lock(_lock);
  return _count == 0;
}

void RpcTransport::Queue::Push(uint32_t id, std::span<const uint8_t> data, const core::ConnectionIdPtr& connection) {
  const std::scoped_lock lock(_lock);
  Append(id, data, connection);
}

void RpcTransport::Queue::PushNumbered(std::span<const uint8_t> data, const core::ConnectionIdPtr& connection) {
  const std::scoped_lock lock(_lock);
  // Numbering under the lock keeps the ids in the order of the queue.
  Append(++_idCounter, data, connection);
}

void RpcTransport::Queue::Append(uint32_t id, std::span<const uint8_t> data, const core::ConnectionIdPtr& connection) {
  if (_count == _ring.size()) {
    // Moves the oldest message to index 0 before the ring grows. With 4 slots and _first = 3 the
    // order is 3, 0, 1, 2; without the rotation the new slots would come between 3 and 0.
    std::rotate(_ring.begin(), _ring.begin() + static_cast<ptrdiff_t>(_first), _ring.end());
    _first = 0;
    _ring.resize(_count * 2 + 4);
  }
  Message& message = _ring[(_first + _count++) % _ring.size()];
  message.Id = id;
  message.ConnectionId = connection;
  message.Data.assign(data.begin(), data.end());
}

bool RpcTransport::Queue::Pop(Message& message) {
  const std::scoped_lock lock(_lock);
  // Otherwise the swap would leave the caller's old id in the ring and keep it alive.
  message.ConnectionId.reset();
  if (_count == 0) return false;
  std::swap(message, _ring[_first]);
  _first = (_first + 1) % _ring.size();
  --_count;
  return true;
}

}  // namespace net
