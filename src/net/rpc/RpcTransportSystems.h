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

// Splits messages into packets. A message waits until all earlier ones to the same peer, or to all, are sent. One to
// all peers waits only for others of its kind, so that a slow peer doesn't hold up the rest.
class RpcTransportSendSystem final : public SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(RpcTransportSendSystem)
  static constexpr size_t kMaxPacketsInRpcBuffer = 3;
  // A client for which more than that waits has asked faster than anybody plays: its connection is ended.
  static constexpr size_t kMaxWaitingBytesOfClient = 1024 * 1024;

  explicit RpcTransportSendSystem(RpcTransport& owner) : _owner(owner) {}

 private:
  // The remaining part of a message.
  struct MessagePart {
    RpcTransport::Message Message;
    uint16_t SequenceLength = 0;
    uint16_t SequenceId = 0;
    size_t DataOffset = 0;
    engine::Entity Receiver;  // null for all peers
  };
  using BytesByConnection = std::vector<std::pair<engine::Entity, size_t>>;

  void OnUpdate() override;
  void ForgetLostConnections();
  void EndGreedyConnections();
  void ConstructMessagePart(MessagePart& part) const;
  // Sends as much as is possible in this update. True when the whole message was sent.
  bool TrySend(MessagePart& part);
  void SendPacket(MessagePart& part);
  bool CanBeSent(const MessagePart& part) const;
  bool IsConnectionPipelineOverflowed(engine::Entity connection) const;
  size_t SentData(engine::Entity connection) const;
  static void Count(BytesByConnection& bytes, engine::Entity connection, size_t size);

  RpcTransport& _owner;
  std::vector<MessagePart> _messageParts;  // all unfinished messages, in their order
  std::vector<MessagePart> _spareParts;    // finished messages, whose memory is reused
  BytesByConnection _sentData;             // the bytes sent in this update, by receiver
};

// Joins packets to messages. Limits the memory for each peer, and frees it when the connection is lost.
class RpcTransportReceiveSystem final : public SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(RpcTransportReceiveSystem)
  // Limits for one connection. Clients need a higher limit: a server sends them much data at the start of a raid.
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
    std::vector<uint8_t> Data;                        // the data of the parts, in the order of arrival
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
  std::vector<UnfinishedMessage> _spareMessages;  // finished messages, whose memory is reused
  std::vector<uint8_t> _joined;
};

}  // namespace net
