#pragma once

#include <memory>

#include "engine/transport/IPacketTransport.h"

namespace engine {

// Sends packets over UDP (IPv4).
class UdpTransport final : public IPacketTransport {
 public:
  UdpTransport();
  ~UdpTransport() override;  // ends all links

  bool Listen(uint16_t port) override;
  // `address` has to be in dotted form.
  PeerId Connect(const std::string& address, uint16_t port) override;
  bool Poll(TransportEvent& event) override;
  void Send(PeerId peer, std::span<const uint8_t> data, Delivery delivery) override;
  void Flush() override;
  void Disconnect(PeerId peer, DisconnectReason reason) override;

 private:
  class Host;
  std::unique_ptr<Host> _host;
};

}  // namespace engine
