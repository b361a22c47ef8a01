#pragma once

#include <map>
#include <string>
#include <utility>

#include "engine/base/OrderedMap.h"
#include "engine/transport/IPacketTransport.h"

namespace engine {

// Sends packets between worlds in one process, without loss or delay: packets arrive at the other side's next poll. The
// port identifies the listener; the address is ignored. Listeners of different scopes are separate, so that several
// client loops can each have a server on the same port.
class LocalTransport final : public IPacketTransport {
 public:
  explicit LocalTransport(int scope = 0) : _scope(scope) {}
  LocalTransport(const LocalTransport&) = delete;
  LocalTransport& operator=(const LocalTransport&) = delete;
  ~LocalTransport() override;  // ends all links

  bool Listen(uint16_t port) override;
  // Waits until a transport listens on that port.
  PeerId Connect(const std::string& address, uint16_t port) override;
  bool Poll(TransportEvent& event) override;
  void Send(PeerId peer, std::span<const uint8_t> data, Delivery delivery) override;
  void Flush() override {}
  void Disconnect(PeerId peer, DisconnectReason reason) override;

 private:
  using Address = std::pair<int, uint16_t>;  // scope and port
  struct Link {
    Address target;                   // set while connecting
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
  std::vector<TransportEvent> _inbox;  // entries before _taken are processed; their memory is reused
  size_t _taken = 0;
  size_t _end = 0;
};

}  // namespace engine
