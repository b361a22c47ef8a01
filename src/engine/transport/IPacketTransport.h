#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

enum class Delivery : uint8_t {
  Unreliable,  // may be lost, come twice or in another order
  Reliable,    // once each, in the order of sending
};

// Why a link ended. The number travels to the other side.
enum class DisconnectReason : uint32_t {
  Closed = 0,    // somebody asked for it
  Timeout = 1,   // 15 seconds of silence, or nobody answered
  Protocol = 2,  // the two programs don't describe their traffic alike
};

// The far end of a link as its transport knows it: from 1 on, never used again.
using PeerId = uint32_t;

struct TransportEvent {
  enum class Kind : uint8_t { Connected, Packet, Disconnected };

  Kind kind = Kind::Packet;
  Delivery delivery = Delivery::Reliable;
  PeerId peer = 0;
  DisconnectReason reason = DisconnectReason::Closed;
  std::vector<uint8_t> data;
};

// Carries packets between two processes, or two worlds of one. Main thread only.
class IPacketTransport {
 public:
  // An unreliable packet up to this size travels in one piece.
  static constexpr size_t kPacketSize = 1200;

  virtual ~IPacketTransport() = default;

  // False when the port is taken.
  virtual bool Listen(uint16_t port) = 0;
  // Begins to connect; Connected or Disconnected follows. 0 when the address can't be used.
  virtual PeerId Connect(const std::string& address, uint16_t port) = 0;
  // Takes the next event; false when there is none. Pass the same event again: its memory is used for the next packet.
  virtual bool Poll(TransportEvent& event) = 0;
  // To an unknown peer: nothing happens.
  virtual void Send(PeerId peer, std::span<const uint8_t> data, Delivery delivery) = 0;
  // What was sent leaves now instead of at the next poll.
  virtual void Flush() = 0;
  // Takes effect at once on this side, without an event; what was sent before still arrives.
  virtual void Disconnect(PeerId peer, DisconnectReason reason) = 0;
};

}  // namespace engine
