#include "engine/transport/UdpTransport.h"

#include <enet/enet.h>
#include <enet/time.h>

#include "engine/base/OrderedMap.h"

namespace engine {
namespace {

constexpr size_t kMostPeers = 256;
constexpr size_t kMostAttempts = 16;  // of a client: links to a dead server take a while to end
// Keeps one machine from taking the places of all others. Many players may share an address, as in a mobile network.
constexpr size_t kMostPeersOfAddress = 16;
constexpr enet_uint32 kSilenceMs = 15'000;
constexpr int kReceiveBufferBytes = 4 * 1024 * 1024;  // the system may give less
constexpr int kMostStops = 2000;                      // of the library in one poll
constexpr size_t kMostPacketBytes = 64 * 1024;        // what a peer can make us hold
constexpr size_t kMostWaitingBytes = 1024 * 1024;
constexpr uint8_t kReliableChannel = 0;
constexpr uint8_t kUnreliableChannel = 1;
constexpr size_t kChannels = 2;

// The library reports silence as number 0, so reasons travel one higher.
enet_uint32 ToWire(DisconnectReason reason) {
  return static_cast<enet_uint32>(reason) + 1;
}
DisconnectReason FromWire(enet_uint32 number) {
  switch (number) {
    case 0:
      return DisconnectReason::Timeout;
    case 3:
      return DisconnectReason::Protocol;
    default:
      return DisconnectReason::Closed;
  }
}

// Starts the library with the first transport, and stops it after the last: every transport holds the result.
std::shared_ptr<void> UseLibrary() {
  static std::weak_ptr<void> running;
  std::shared_ptr<void> library = running.lock();
  if (!library) {
    enet_initialize();
    library = std::shared_ptr<void>(nullptr, [](void*) { enet_deinitialize(); });
    running = library;
  }
  return library;
}

}  // namespace

class UdpTransport::Host {
 public:
  ~Host() {
    if (!_host) return;
    for (; _readEvents < _events.size(); ++_readEvents)
      if (_events[_readEvents].type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(_events[_readEvents].packet);
    for (const auto& [id, peer] : _peers) enet_peer_disconnect_now(peer, ToWire(DisconnectReason::Closed));
    enet_host_flush(_host);
    enet_host_destroy(_host);
  }

  // Opens the socket with the first call.
  bool Open(const ENetAddress* address, size_t peers) {
    if (_host) return true;
    _host = enet_host_create(address, peers, kChannels, 0, 0);
    if (!_host) return false;
    _host->maximumPacketSize = kMostPacketBytes;
    _host->maximumWaitingData = kMostWaitingBytes;
    if (address) enet_socket_set_option(_host->socket, ENET_SOCKOPT_RCVBUF, kReceiveBufferBytes);
    _host->compressor.context = this;  // nothing is compressed: this is where the library lets the callback find us
    _host->intercept = [](ENetHost* host, ENetEvent*) {
      static_cast<Host*>(host->compressor.context)->BeforeDatagram();
      return 0;
    };
    return true;
  }
  bool IsOpen() const { return _host != nullptr; }

  PeerId Connect(const ENetAddress& address) {
    NoticeSleep();  // before there is a new peer
    ENetPeer* peer = enet_host_connect(_host, &address, kChannels, 0);
    return peer ? Add(peer) : 0;
  }

  bool Poll(TransportEvent& event) {
    NoticeSleep();
    ENetEvent from;
    while (_host && Service(from)) {
      PeerId id = static_cast<PeerId>(reinterpret_cast<uintptr_t>(from.peer->data));
      event.peer = id;
      event.delivery = Delivery::Reliable;
      event.data.clear();
      switch (from.type) {
        case ENET_EVENT_TYPE_CONNECT:
          event.kind = TransportEvent::Kind::Connected;
          event.peer = id ? id : Add(from.peer);
          // without this unreliable packets are dropped on purpose whenever the round trip varies
          enet_peer_throttle_configure(from.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_SCALE,
                                       0);
          return true;
        case ENET_EVENT_TYPE_RECEIVE:
          event.kind = TransportEvent::Kind::Packet;
          event.delivery = from.channelID == kReliableChannel ? Delivery::Reliable : Delivery::Unreliable;
          event.data.assign(from.packet->data, from.packet->data + from.packet->dataLength);
          enet_packet_destroy(from.packet);
          if (id) return true;
          break;
        case ENET_EVENT_TYPE_DISCONNECT:
          event.kind = TransportEvent::Kind::Disconnected;
          event.reason = FromWire(from.data);
          from.peer->data = nullptr;
          if (_peers.Erase(id)) return true;  // else our side has disconnected
          break;
        case ENET_EVENT_TYPE_NONE:
          break;
      }
    }
    return _host && EndSilentPeer(event);
  }

  void Send(PeerId id, std::span<const uint8_t> data, Delivery delivery) {
    ENetPeer* const* peer = _peers.Find(id);
    if (!peer) return;
    const bool reliable = delivery == Delivery::Reliable;
    // unsequenced: the user of an unreliable packet knows better which of two is the newer one
    ENetPacket* packet = enet_packet_create(
        data.data(), data.size(),
        reliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNSEQUENCED | ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT);
    if (packet && enet_peer_send(*peer, reliable ? kReliableChannel : kUnreliableChannel, packet) < 0)
      enet_packet_destroy(packet);
  }

  void Flush() {
    if (_host) enet_host_flush(_host);
  }

  void Disconnect(PeerId id, DisconnectReason reason) {
    ENetPeer* const* found = _peers.Find(id);
    if (!found) return;
    ENetPeer* peer = *found;
    peer->data = nullptr;
    _peers.Erase(id);
    enet_peer_disconnect_later(peer, ToWire(reason));
    enet_host_flush(_host);
  }

 private:
  void BeforeDatagram() {
    // The server's own machine may take all places: its players are the owner's.
    const bool isFromHere = _host->receivedAddress.host == ENET_HOST_TO_NET_32(INADDR_LOOPBACK);
    _host->duplicatePeers = isFromHere ? kMostPeers : kMostPeersOfAddress;
    // When a peer leaves, the library drops what it still holds of the peer's packets.
    for (ENetEvent event; enet_host_check_events(_host, &event) > 0;) _events.push_back(event);
  }

  // Asks the library again while packets wait. It stops at datagrams that are empty or too long and after 256 packets,
  // so their sender would keep us from hearing the players.
  bool Service(ENetEvent& event) {
    if (_readEvents == _events.size()) {
      _events.clear();
      _readEvents = 0;
    }
    for (int stops = 0; _events.empty() && stops < kMostStops; ++stops) {
      if (enet_host_service(_host, &event, 0) > 0) {
        _events.push_back(event);
        break;
      }
      enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE;
      if (enet_socket_wait(_host->socket, &condition, 0) != 0 || !(condition & ENET_SOCKET_WAIT_RECEIVE)) break;
    }
    if (_events.empty()) return false;
    event = _events[_readEvents++];
    return true;
  }

  // A program that has slept for too long, say in a suspended laptop, was given up by all peers on other machines.
  void NoticeSleep() {
    const enet_uint32 now = enet_time_get();
    if (now - std::exchange(_polledAt, now) >= kSilenceMs) _gaveUpUntil = _lastPeer;
  }
  bool HasGivenUp(PeerId id, const ENetPeer& peer) const {
    return id <= _gaveUpUntil && peer.address.host != ENET_HOST_TO_NET_32(INADDR_LOOPBACK);
  }

  // Ends a peer that has been silent for too long. The library looks for silence at intervals that double, and would
  // find it up to 15 seconds late.
  bool EndSilentPeer(TransportEvent& event) {
    for (const auto& [id, peer] : _peers) {
      const enet_uint32 unansweredSince = peer->earliestTimeout;
      const bool isSilent = unansweredSince && ENET_TIME_DIFFERENCE(_host->serviceTime, unansweredSince) >= kSilenceMs;
      if (!isSilent && !HasGivenUp(id, *peer)) continue;
      event.kind = TransportEvent::Kind::Disconnected;
      event.peer = id;
      event.reason = DisconnectReason::Timeout;
      event.data.clear();
      enet_peer_reset(peer);
      peer->data = nullptr;
      _peers.Erase(event.peer);
      return true;
    }
    return false;
  }

  PeerId Add(ENetPeer* peer) {
    const PeerId id = ++_lastPeer;
    peer->data = reinterpret_cast<void*>(static_cast<uintptr_t>(id));
    enet_peer_timeout(peer, 0, kSilenceMs, kSilenceMs);
    _peers.Add(id, peer);
    return id;
  }

  std::shared_ptr<void> _library = UseLibrary();
  ENetHost* _host = nullptr;
  std::vector<ENetEvent> _events;  // in their order
  size_t _readEvents = 0;
  OrderedMap<PeerId, ENetPeer*> _peers;
  PeerId _lastPeer = 0;
  enet_uint32 _polledAt = enet_time_get();
  PeerId _gaveUpUntil = 0;  // peers up to this one have given up the link
};

UdpTransport::UdpTransport() : _host(std::make_unique<Host>()) {}
UdpTransport::~UdpTransport() = default;

bool UdpTransport::Listen(uint16_t port) {
  const ENetAddress address{ENET_HOST_ANY, port};
  return !_host->IsOpen() && _host->Open(&address, kMostPeers);
}

PeerId UdpTransport::Connect(const std::string& address, uint16_t port) {
  ENetAddress target{0, port};
  if (enet_address_set_host_ip(&target, address.c_str()) < 0 || !_host->Open(nullptr, kMostAttempts)) return 0;
  return _host->Connect(target);
}

bool UdpTransport::Poll(TransportEvent& event) {
  return _host->Poll(event);
}
void UdpTransport::Send(PeerId peer, std::span<const uint8_t> data, Delivery delivery) {
  _host->Send(peer, data, delivery);
}
void UdpTransport::Flush() {
  _host->Flush();
}
void UdpTransport::Disconnect(PeerId peer, DisconnectReason reason) {
  _host->Disconnect(peer, reason);
}

}  // namespace engine
