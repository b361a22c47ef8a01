#pragma once

#include <memory>

#include "engine/base/Random.h"
#include "engine/transport/IPacketTransport.h"

namespace engine {

// A bad link on demand. The times are in seconds and count for each way, so a round trip takes twice the delay.
struct LinkConditions {
  double delay = 0;
  double spread = 0;     // up to this much longer, each packet on its own
  float loss = 0;        // share of the packets, 0 to 1; reliable ones come later instead
  float duplicates = 0;  // share of the unreliable packets that come twice
  uint32_t seed = 1;     // equal seeds and calls give equal links
};

// Puts the conditions between a transport and its user, in both directions. One side of a link is enough. Goes by the
// program's clock.
class ConditionedTransport final : public IPacketTransport {
 public:
  ConditionedTransport(std::unique_ptr<IPacketTransport> inner, const LinkConditions& conditions);

  bool Listen(uint16_t port) override { return _inner->Listen(port); }
  PeerId Connect(const std::string& address, uint16_t port) override { return _inner->Connect(address, port); }
  bool Poll(TransportEvent& event) override;
  void Send(PeerId peer, std::span<const uint8_t> data, Delivery delivery) override;
  void Flush() override;
  void Disconnect(PeerId peer, DisconnectReason reason) override;

  // Holds for packets from now on.
  void Set(const LinkConditions& conditions) { _conditions = conditions; }

 private:
  struct Waiting {
    double due = 0;
    TransportEvent event;
  };
  // One direction: packets by the time when they are due.
  struct Lane {
    std::vector<Waiting> packets;
    double lastOrdered = 0;  // what must keep its order isn't due before this
    bool Take(double now, TransportEvent& event);
  };

  void Put(Lane& lane, TransportEvent event);
  static double Now();
  void SendDue();

  std::unique_ptr<IPacketTransport> _inner;
  LinkConditions _conditions;
  Random _random;
  Lane _out;
  Lane _in;
};

}  // namespace engine
