#pragma once

#include <memory>

#include "engine/base/Random.h"
#include "engine/transport/IPacketTransport.h"

namespace engine {

// The simulated faults of a link. Times are in seconds for each direction, so a round trip takes twice the delay.
struct LinkConditions {
  double delay = 0;
  double spread = 0;     // the maximum random additional delay of each packet
  float loss = 0;        // the fraction of lost packets, 0 to 1; reliable packets arrive later instead
  float duplicates = 0;  // the fraction of unreliable packets that arrive twice
  uint32_t seed = 1;     // equal seeds and calls give equal results
};

// Adds the conditions to another transport, for both directions. It is enough to use it on one side of a link. Uses the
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

  // Takes effect for later packets.
  void Set(const LinkConditions& conditions) { _conditions = conditions; }

 private:
  struct Waiting {
    double due = 0;
    TransportEvent event;
  };
  // The packets of one direction, sorted by the time of their delivery.
  struct Lane {
    std::vector<Waiting> packets;
    double lastOrdered = 0;  // reliable packets aren't delivered before this time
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
