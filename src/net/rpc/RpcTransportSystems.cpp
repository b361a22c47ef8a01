/*
 * Turns queued messages into RpcPacket calls on one side and joins them again on the other. The
 * send system takes all new messages in each update, then sends packets until a byte budget is
 * used up; a MessagePart remembers where to go on in the next update. The receive system stores
 * parts by peer and message id as they arrive, and hands a message to the transport when its count
 * of parts is complete. SequenceId counts down, so the highest id carries the start of the data.
 */
#include "net/rpc/RpcTransportSystems.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Net.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "net/rpc/RpcConnectionId.h"

namespace net {

namespace {

const engine::Logger kLog = engine::Logger::Get("RpcTransport");

// Returns a spare object, or a new one.
template <class T>
T Take(std::vector<T>& spare) {
  // A spare object keeps its old content, so the caller must reset it.
  if (spare.empty()) return T();
  T taken = std::move(spare.back());
  spare.pop_back();
  return taken;
}

}  // namespace

void RpcTransportSendSystem::Describe(engine::TypeBuilder<RpcTransportSendSystem>& t) {
  t.Base<engine::System>();
}
void RpcTransportReceiveSystem::Describe(engine::TypeBuilder<RpcTransportReceiveSystem>& t) {
  t.Base<engine::System>();
}

void RpcTransportSendSystem::OnUpdate() {
  if (_messageParts.empty() && !_owner.HasMessageToSend()) return;
  _sentData.clear();
  ForgetLostConnections();

  // Pop swaps the buffer of the spare part into the queue, so memory circulates between both. The
  // last part taken finds no message and goes back to the spares.
  MessagePart part = Take(_spareParts);
  while (_owner.PopMessageToSend(part.Message)) {
    ConstructMessagePart(part);
    _messageParts.push_back(std::move(part));
    part = Take(_spareParts);
  }
  _spareParts.push_back(std::move(part));

  // The first `left` entries are always the waiting messages found so far, so the search below
  // sees only earlier ones. If a message to A waits, a later one to B or to all may go, but the
  // next to A waits too; a waiting message to all holds up everything after it.
  size_t left = 0;  // messages that wait for the next update
  for (size_t i = 0; i < _messageParts.size(); ++i) {
    const engine::Entity receiver = _messageParts[i].Receiver;
    const bool mustWait =
        std::any_of(_messageParts.begin(), _messageParts.begin() + static_cast<ptrdiff_t>(left),
                    [&](const MessagePart& earlier) { return earlier.Receiver == receiver || !earlier.Receiver; });
    if (!mustWait && TrySend(_messageParts[i]))
      _spareParts.push_back(std::move(_messageParts[i]));
    else if (i != left++)
      _messageParts[left - 1] = std::move(_messageParts[i]);
  }
  _messageParts.resize(left);
  if (GetWorld().IsServer()) EndGreedyConnections();
}

void RpcTransportSendSystem::ForgetLostConnections() {
  std::erase_if(_messageParts, [this](const MessagePart& part) {
    return part.Receiver && !GetWorld().Has<engine::ConnectionStream>(part.Receiver);
  });
}

void RpcTransportSendSystem::EndGreedyConnections() {
  BytesByConnection waiting;
  // Messages to all peers count for nobody. The size of the struct is added so that many empty
  // messages reach the limit too. The data counts in full, even if some of it was already sent.
  for (const MessagePart& part : _messageParts)
    if (part.Receiver) Count(waiting, part.Receiver, sizeof(MessagePart) + part.Message.Data.size());
  for (const auto& [connection, size] : waiting) {
    if (size <= kMaxWaitingBytesOfClient) continue;
    kLog.Error("A client asks for more than it takes (ConnectionId={ConnectionId})", connection.index);
    GetWorld().Net().Disconnect(connection);
  }
}

void RpcTransportSendSystem::ConstructMessagePart(MessagePart& part) const {
  const size_t size = part.Message.Data.size();
  // Fits into 16 bits because Send limits the size. 510 bytes go as one whole message; 511 bytes
  // need ids 1 and 0; 1020 bytes need ids 2, 1 and 0, where the last packet is empty.
  const auto fullPackets = static_cast<uint16_t>(size / RpcPacket::kPacketCapacity);
  part.SequenceLength = static_cast<uint16_t>(fullPackets + 1);
  part.SequenceId = size <= RpcPacket::kPacketCapacity ? RpcPacket::kEmptySequenceId : fullPackets;
  part.DataOffset = 0;
  part.Receiver = RpcConnectionId::EntityOf(part.Message.ConnectionId);
}

bool RpcTransportSendSystem::TrySend(MessagePart& part) {
  // 1200 bytes to a peer that got nothing yet in this update: two packets of 510 bytes go out, but
  // the last 180 would make the sum 1200, which isn't below the limit. SequenceId is then 0 and
  // DataOffset 1020, and the next update continues there.
  while (CanBeSent(part) && !IsConnectionPipelineOverflowed(part.Receiver)) {
    SendPacket(part);
    if (part.SequenceId == 0 || part.SequenceId == RpcPacket::kEmptySequenceId) return true;
    --part.SequenceId;
  }
  return false;
}

void RpcTransportSendSystem::SendPacket(MessagePart& part) {
  const std::span<const uint8_t> rest = std::span(part.Message.Data).subspan(part.DataOffset);
  const std::span<const uint8_t> data = rest.first(std::min(rest.size(), RpcPacket::kPacketCapacity));
  RpcPacket packet{part.Message.Id, part.SequenceLength, part.SequenceId, 0, {}};
  packet.SetData(data);
  engine::Call(Commands(), packet, part.Receiver ? engine::To(part.Receiver) : engine::ToAll());
  Count(_sentData, part.Receiver, data.size());
  part.DataOffset += data.size();
}

bool RpcTransportSendSystem::CanBeSent(const MessagePart& part) const {
  const size_t size = std::min(part.Message.Data.size() - part.DataOffset, RpcPacket::kPacketCapacity);
  size_t toReceiver = 0;  // for a broadcast, the most that any receiver got
  for (const auto& [connection, sent] : _sentData)
    if (connection && (!part.Receiver || connection == part.Receiver)) toReceiver = std::max(toReceiver, sent);
  // Bytes sent to all peers are stored under the null entity and count against each receiver.
  return size + SentData({}) + toReceiver < RpcPacket::kMaxSendRpcSize;
}

bool RpcTransportSendSystem::IsConnectionPipelineOverflowed(engine::Entity connection) const {
  // More than 3 * 1200 = 3600 pending bytes hold a peer back. Messages to all skip this check.
  return connection &&
         GetWorld().Net().PendingCallBytes(connection) > kMaxPacketsInRpcBuffer * RpcPacket::kMaxSendRpcSize;
}

size_t RpcTransportSendSystem::SentData(engine::Entity connection) const {
  const auto found = std::ranges::find(_sentData, connection, &std::pair<engine::Entity, size_t>::first);
  return found == _sentData.end() ? 0 : found->second;
}

void RpcTransportSendSystem::Count(BytesByConnection& bytes, engine::Entity connection, size_t size) {
  const auto found = std::ranges::find(bytes, connection, &std::pair<engine::Entity, size_t>::first);
  if (found == bytes.end())
    bytes.emplace_back(connection, size);
  else
    found->second += size;
}

void RpcTransportReceiveSystem::OnCreate() {
  _packets = NewQuery().All<RpcPacket, engine::ReceivedFrom>();
}

void RpcTransportReceiveSystem::OnUpdate() {
  Each(_packets, [this](engine::Entity entity) {
    // The command runs later, at the end of the simulation, so the packet can still be read below.
    Commands().Destroy(entity);
    Process(*GetWorld().Get<RpcPacket>(entity), PeerOf(GetWorld().Get<engine::ReceivedFrom>(entity)->connection));
  });
  // Comes after the packets, so that the last ones of a lost connection are still processed.
  // Unfinished messages go with their peer.
  std::erase_if(_peers,
                [this](const Peer& peer) { return !GetWorld().Has<engine::ConnectionStream>(peer.Connection); });
}

// The reference is valid only until another peer is added or removed.
RpcTransportReceiveSystem::Peer& RpcTransportReceiveSystem::PeerOf(engine::Entity connection) {
  const auto found = std::ranges::find(_peers, connection, &Peer::Connection);
  if (found != _peers.end()) return *found;
  return _peers.emplace_back(Peer{connection, RpcConnectionId::Of(connection), {}, 0});
}

void RpcTransportReceiveSystem::Process(const RpcPacket& packet, Peer& peer) {
  if (packet.SequenceId == RpcPacket::kEmptySequenceId)
    return _owner.OnMessageReceived(packet.PacketId, packet.Data(), peer.Id);

  UnfinishedMessage& message = FindOrCreate(packet, peer);
  // The offset is the end of the data before this part is appended. A part that Add refuses
  // changes neither the data nor the count.
  if (!message.Parts.Add(packet.SequenceId, {message.Data.size(), packet.Length})) return;
  message.Data.insert(message.Data.end(), packet.Data().begin(), packet.Data().end());
  ++peer.BufferedParts;
  // Must come before the limit. A server buffers 262,144 / 510 = 514 parts of a client, yet a
  // single message of 515 passes, because its last part completes it; with 516 the 515th part ends
  // the connection.
  if (message.Parts.Count() == message.SequenceLength) return Complete(message, peer);

  if (peer.BufferedParts <= (GetWorld().IsServer() ? kMaxBufferedPartsOfClient : kMaxBufferedParts)) return;
  kLog.Error("A peer sends more than it finishes (ConnectionId={ConnectionId})", peer.Connection.index);
  peer.Messages.clear();
  peer.BufferedParts = 0;
  GetWorld().Net().Disconnect(peer.Connection);
}

RpcTransportReceiveSystem::UnfinishedMessage& RpcTransportReceiveSystem::FindOrCreate(const RpcPacket& packet,
                                                                                      Peer& peer) {
  // Senders number their messages independently, so an id is unique only within its peer.
  const auto found = std::ranges::find(peer.Messages, packet.PacketId, &UnfinishedMessage::Id);
  if (found != peer.Messages.end()) return *found;
  UnfinishedMessage& message = peer.Messages.emplace_back(Take(_spareMessages));
  message.Id = packet.PacketId;
  message.SequenceLength = packet.SequenceLength;
  message.Parts.Clear();
  message.Data.clear();
  return message;
}

void RpcTransportReceiveSystem::Complete(UnfinishedMessage& message, Peer& peer) {
  _joined.clear();
  // Parts may arrive in any order. If 1200 bytes come as ids 2, 0, 1, their offsets are 0, 510 and
  // 690; going from id 2 down to 0 restores 510 + 510 + 180 bytes.
  for (uint16_t sequenceId = message.SequenceLength; sequenceId-- > 0;)
    if (const MessagePart* part = message.Parts.Find(sequenceId)) {
      const std::span<const uint8_t> data = std::span(message.Data).subspan(part->Offset, part->Length);
      _joined.insert(_joined.end(), data.begin(), data.end());
    }
  _owner.OnMessageReceived(message.Id, _joined, peer.Id);
  // Needs the parts, so it comes before the move. The transport has copied _joined by now, so the
  // next message can reuse it.
  peer.BufferedParts -= message.Parts.Count();
  _spareMessages.push_back(std::move(message));
  // The index comes from the address, so `message` has to be an element of peer.Messages.
  peer.Messages.erase(peer.Messages.begin() + (&message - peer.Messages.data()));
}

}  // namespace net
