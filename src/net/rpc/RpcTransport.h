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

// Carries messages of any length over the remote calls of one world's connections. Long ones travel in parts, one in
// each update of the world, side by side with others: a short message may overtake a long one, so nobody may rely on
// the order of sending.
//
// Whoever lets a battle or the shelter run in the world makes it, once the world's systems are there. What hasn't
// arrived whole at its end is lost. Send and Receive may be called from any thread.
class RpcTransport final : public core::ITransport {
 public:
  static constexpr size_t kMaxMessageSize = 33'422'339;

  struct Message {
    uint32_t Id = 0;
    core::ConnectionIdPtr ConnectionId;  // the receiver, of a received one the sender
    std::vector<uint8_t> Data;
  };

  explicit RpcTransport(engine::World& world);
  RpcTransport(const RpcTransport&) = delete;
  RpcTransport& operator=(const RpcTransport&) = delete;
  ~RpcTransport() override;

  // Throws above kMaxMessageSize, and for a receiver that is no RpcConnectionId.
  void Send(std::span<const uint8_t> data, const core::ConnectionIdPtr& receiver) override;
  // Uses the vector's memory for messages to come.
  bool Receive(std::vector<uint8_t>& data, core::ConnectionIdPtr& sender) override;
  // Main thread.
  void Disconnect(const core::ConnectionIdPtr& peer) override;

  // --- For the two systems

  bool HasMessageToSend() const { return !_outcome.IsEmpty(); }
  bool PopMessageToSend(Message& message) { return _outcome.Pop(message); }
  void OnMessageReceived(uint32_t id, std::span<const uint8_t> data, const core::ConnectionIdPtr& sender) {
    _income.Push(id, data, sender);
  }

 private:
  // First in, first out. Messages that have left leave their memory to later ones.
  class Queue {
   public:
    bool IsEmpty() const;
    void Push(uint32_t id, std::span<const uint8_t> data, const core::ConnectionIdPtr& connection);
    // The same with the next number as its id, from 1 on.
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
