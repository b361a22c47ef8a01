#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "net/rpc/RpcPacket.h"
#include "net/rpc/RpcTransport.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace net {

// Cuts messages into packets, at most one of each message in an update. Parts that have waited go before new messages.
class RpcTransportSendSystem final : public SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(RpcTransportSendSystem)
  static constexpr size_t kMaxPacketsInRpcBuffer = 3;

  explicit RpcTransportSendSystem(RpcTransport& owner) : _owner(owner) {}

 private:
  // What of a message is still to be sent.
  struct MessagePart {
    RpcTransport::Message Message;
    uint16_t SequenceLength = 0;
    uint16_t SequenceId = 0;
    size_t DataOffset = 0;
    engine::Entity Receiver;  // null for everybody
  };

  void OnUpdate() override;
  void ConstructMessagePart(MessagePart& part) const;
  // True when the message is finished.
  bool TrySend(MessagePart& part);
  bool CanBeSent(const MessagePart& part) const;
  bool IsConnectionPipelineOverflowed(engine::Entity connection) const;
  size_t SentData(engine::Entity connection) const;
  void CountSentData(engine::Entity connection, size_t size);

  RpcTransport& _owner;
  std::vector<MessagePart> _messageParts;
  std::vector<MessagePart> _spareParts;                      // of finished messages, for their memory
  std::vector<std::pair<engine::Entity, size_t>> _sentData;  // in this update, by receiver
};

// Joins packets to messages again. What a peer can make it keep is limited, and goes with the connection.
class RpcTransportReceiveSystem final : public SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(RpcTransportReceiveSystem)
  // Of one connection. Clients need much more room: a server tells them all at once about a raid.
  static constexpr size_t kMaxBufferedPartsOfClient = 256 * 1024 / RpcPacket::kPacketCapacity;
  static constexpr size_t kMaxBufferedParts = RpcPacket::kMaxSequenceLength;

  explicit RpcTransportReceiveSystem(RpcTransport& owner) : _owner(owner) {}

 private:
  struct MessagePart {
    size_t Offset = 0;
    size_t Length = 0;
  };
  struct UnfinishedMessage {
    uint32_t Id = 0;
    uint16_t SequenceLength = 0;
    engine::OrderedMap<uint16_t, MessagePart> Parts;  // by SequenceId
    std::vector<uint8_t> Data;                        // as they came
  };
  struct Peer {
    engine::Entity Connection;
    core::ConnectionIdPtr Id;
    std::vector<UnfinishedMessage> Messages;
    size_t BufferedParts = 0;
  };

  void OnCreate() override;
  void OnUpdate() override;
  Peer& PeerOf(engine::Entity connection);
  void Process(const RpcPacket& packet, Peer& peer);
  UnfinishedMessage& FindOrCreate(const RpcPacket& packet, Peer& peer);
  void Complete(UnfinishedMessage& message, Peer& peer);

  RpcTransport& _owner;
  engine::EntityQuery _packets;
  std::vector<Peer> _peers;
  std::vector<UnfinishedMessage> _spareMessages;  // finished, for their memory
  std::vector<uint8_t> _joined;
};

}  // namespace net
