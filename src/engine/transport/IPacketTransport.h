#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

enum class Delivery : uint8_t {
  Unreliable,  // may be lost, duplicated or reordered
  Reliable,    // arrives once, in the order of sending
};

// The reason for the end of a link. The number is sent to the other side.
enum class DisconnectReason : uint32_t {
  Closed = 0,    // one side has closed the link
  Timeout = 1,   // 15 seconds without packets, or no response
  Protocol = 2,  // the two programs have registered different layouts
};

// The transport's number for the other side of a link: starts with 1, never reused.
using PeerId = uint32_t;

struct TransportEvent {
  enum class Kind : uint8_t { Connected, Packet, Disconnected };

  Kind kind = Kind::Packet;
  Delivery delivery = Delivery::Reliable;
  PeerId peer = 0;
  DisconnectReason reason = DisconnectReason::Closed;
  std::vector<uint8_t> data;
};

// Sends packets between two processes, or between two worlds in one process. Main thread only.
class IPacketTransport {
 public:
  // Unreliable packets up to this size aren't split.
  static constexpr size_t kPacketSize = 1200;

  virtual ~IPacketTransport() = default;

  // False when the port is already in use.
  virtual bool Listen(uint16_t port) = 0;
  // Starts to connect; a Connected or Disconnected event follows. Returns 0 for an invalid address.
  virtual PeerId Connect(const std::string& address, uint16_t port) = 0;
  // Returns the next event; false when there is none. Pass the same object again, so that its memory is reused.
  virtual bool Poll(TransportEvent& event) = 0;
  // Does nothing for an unknown peer.
  virtual void Send(PeerId peer, std::span<const uint8_t> data, Delivery delivery) = 0;
  // Sends all packets now instead of at the next poll.
  virtual void Flush() = 0;
  // Takes effect at once on this side, without an event. Packets that were sent before still arrive.
  virtual void Disconnect(PeerId peer, DisconnectReason reason) = 0;
};

}  // namespace engine
