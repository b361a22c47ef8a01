/*
 * Joins transports of one process by writing straight into each other's inbox. Connect only
 * records the target; TryConnect, run by Poll, looks it up among the listeners, gives each side
 * its own number for the other and pushes Connected to both. From then on Send and Disconnect use
 * the stored pointer to the other side. The pointer stays valid because a transport ends its links
 * when it is destroyed.
 */
#include "engine/transport/LocalTransport.h"

namespace engine {

std::map<LocalTransport::Address, LocalTransport*>& LocalTransport::Listeners() {
  static std::map<Address, LocalTransport*> listeners;
  return listeners;
}

LocalTransport::~LocalTransport() {
  std::erase_if(Listeners(), [this](const auto& entry) { return entry.second == this; });
  while (!_links.IsEmpty()) Disconnect(_links.begin()->first, DisconnectReason::Closed);
}

bool LocalTransport::Listen(uint16_t port) {
  // emplace doesn't replace an entry, so a second listener on the same scope and port gets false.
  return Listeners().emplace(Address(_scope, port), this).second;
}

PeerId LocalTransport::Connect(const std::string&, uint16_t port) {
  // Connecting and accepted links share this counter, so numbers are unique within a transport and
  // 0 stays free.
  const PeerId peer = ++_lastPeer;
  _links.Add(peer, {.target = {_scope, port}});
  ++_connecting;
  return peer;
}

void LocalTransport::TryConnect() {
  for (auto& [peer, link] : _links) {
    if (link.other) continue;
    const auto listener = Listeners().find(link.target);
    if (listener == Listeners().end()) continue;
    link.other = listener->second;
    link.otherPeer = ++link.other->_lastPeer;
    --_connecting;
    Push(TransportEvent::Kind::Connected, peer);
    link.other->Push(TransportEvent::Kind::Connected, link.otherPeer);
    const Link back{.other = this, .otherPeer = peer};
    link.other->_links.Add(link.otherPeer, back);  // may be this transport's own map: `link` is gone after it
    if (_connecting == 0) return;
  }
}

bool LocalTransport::Poll(TransportEvent& event) {
  if (_connecting > 0) TryConnect();
  if (_taken == _end) {
    // Only the positions are reset. The entries stay, so that Push can fill them again.
    _taken = _end = 0;
    return false;
  }
  std::swap(event, _inbox[_taken++]);
  return true;
}

void LocalTransport::Send(PeerId peer, std::span<const uint8_t> data, Delivery delivery) {
  const Link* link = _links.Find(peer);
  // Data sent before the link is connected is dropped, even if it is reliable.
  if (!link || !link->other) return;
  TransportEvent& event = link->other->Push(TransportEvent::Kind::Packet, link->otherPeer);
  event.delivery = delivery;
  event.data.assign(data.begin(), data.end());
}

void LocalTransport::Disconnect(PeerId peer, DisconnectReason reason) {
  const Link* found = _links.Find(peer);
  if (!found) return;
  // A copy, because Erase destroys the link that `found` points to.
  const Link link = *found;
  _links.Erase(peer);
  if (!link.other) {
    --_connecting;
    return;
  }
  link.other->_links.Erase(link.otherPeer);
  link.other->Push(TransportEvent::Kind::Disconnected, link.otherPeer).reason = reason;
}

// Sets every field, since a reused entry holds whatever Poll swapped into it. The reference is
// valid only until the next Push, which may move the inbox.
TransportEvent& LocalTransport::Push(TransportEvent::Kind kind, PeerId peer) {
  if (_end == _inbox.size()) _inbox.emplace_back();
  TransportEvent& event = _inbox[_end++];
  event.kind = kind;
  event.delivery = Delivery::Reliable;
  event.peer = peer;
  event.reason = DisconnectReason::Closed;
  event.data.clear();
  return event;
}

}  // namespace engine
