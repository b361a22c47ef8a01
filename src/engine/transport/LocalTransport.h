#pragma once

#include <map>
#include <string>
#include <utility>

#include "engine/base/OrderedMap.h"
#include "engine/transport/IPacketTransport.h"

namespace engine {

// Packets between worlds of one process, without loss or delay: what was sent is there at the other side's next poll.
// The port only names the listener, the address nothing. Listeners of different scopes don't see each other, so several
// client loops can each have a server on the same port.
class LocalTransport final : public IPacketTransport {
 public:
  explicit LocalTransport(int scope = 0) : _scope(scope) {}
  LocalTransport(const LocalTransport&) = delete;
  LocalTransport& operator=(const LocalTransport&) = delete;
  ~LocalTransport() override;  // ends all links

  bool Listen(uint16_t port) override;
  // Waits until somebody listens there.
  PeerId Connect(const std::string& address, uint16_t port) override;
  bool Poll(TransportEvent& event) override;
  void Send(PeerId peer, std::span<const uint8_t> data, Delivery delivery) override;
  void Flush() override {}
  void Disconnect(PeerId peer, DisconnectReason reason) override;

 private:
  using Address = std::pair<int, uint16_t>;  // scope, port
  struct Link {
    Address target;                   // while connecting
    LocalTransport* other = nullptr;  // null while connecting
    PeerId otherPeer = 0;
  };
  static std::map<Address, LocalTransport*>& Listeners();

  void TryConnect();
  TransportEvent& Push(TransportEvent::Kind kind, PeerId peer);

  int _scope;
  PeerId _lastPeer = 0;
  int _connecting = 0;
  OrderedMap<PeerId, Link> _links;
  std::vector<TransportEvent> _inbox;  // those before _taken are used up and lend their memory to new ones
  size_t _taken = 0;
  size_t _end = 0;
};

}  // namespace engine
