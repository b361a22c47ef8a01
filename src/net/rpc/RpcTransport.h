#pragma once

#include <cstddef>
#include <cstdint>
#include <mutex>
#include <span>
#include <vector>

#include "core/wire/ITransport.h"
#include "engine/entity/Worlds.h"

namespace net {

class RpcTransportReceiveSystem;
class RpcTransportSendSystem;

// Sends messages of any length over the connections of one world, by remote calls. Long messages are split and sent in
// parts. Messages to one peer arrive in the order of sending; only one that goes to all peers may overtake them.
//
// Make it when the world's systems exist, and keep it while a battle or the shelter runs in the world. Incomplete
// messages are lost when it is destroyed. Send and Receive may be called from any thread.
class RpcTransport final : public core::ITransport {
 public:
  static constexpr size_t kMaxMessageSize = 33'422'339;

  struct Message {
    uint32_t Id = 0;
    core::ConnectionIdPtr ConnectionId;  // the receiver; for a received message the sender
    std::vector<uint8_t> Data;
  };

  explicit RpcTransport(engine::World& world);
  RpcTransport(const RpcTransport&) = delete;
  RpcTransport& operator=(const RpcTransport&) = delete;
  ~RpcTransport() override;

  // Throws for data above kMaxMessageSize, and for a receiver that is no RpcConnectionId.
  void Send(std::span<const uint8_t> data, const core::ConnectionIdPtr& receiver) override;
  // Takes over the memory of `data` for later messages.
  bool Receive(std::vector<uint8_t>& data, core::ConnectionIdPtr& sender) override;
  // Main thread only.
  void Disconnect(const core::ConnectionIdPtr& peer) override;

  // --- For RpcTransportSendSystem and RpcTransportReceiveSystem

  bool HasMessageToSend() const { return !_outcome.IsEmpty(); }
  bool PopMessageToSend(Message& message) { return _outcome.Pop(message); }
  void OnMessageReceived(uint32_t id, std::span<const uint8_t> data, const core::ConnectionIdPtr& sender) {
    _income.Push(id, data, sender);
  }

 private:
  // A queue of messages, first in, first out. Reuses the memory of removed messages.
  class Queue {
   public:
    bool IsEmpty() const;
    void Push(uint32_t id, std::span<const uint8_t> data, const core::ConnectionIdPtr& connection);
    // Also gives the message the next number as its id, starting with 1.
    void PushNumbered(std::span<const uint8_t> data, const core::ConnectionIdPtr& connection);
    bool Pop(Message& message);

   private:
    void Append(uint32_t id, std::span<const uint8_t> data, const core::ConnectionIdPtr& connection);

    mutable std::mutex _lock;
    std::vector<Message> _ring;
    size_t _first = 0;
    size_t _count = 0;
    uint32_t _idCounter = 0;
  };

  Queue _outcome;
  Queue _income;
  engine::WorldRef _world;
  RpcTransportSendSystem* _transportSendSystem = nullptr;
  RpcTransportReceiveSystem* _transportReceiveSystem = nullptr;
};

}  // namespace net
