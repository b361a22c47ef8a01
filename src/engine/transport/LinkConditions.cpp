/*
 * Delays, loses and repeats packets on their way to and from an inner transport. Send and the
 * inner transport's events both go through Put, which draws the faults and the due time and stores
 * the packet in the lane of its direction. Packets leave a lane only during Poll or Flush, so one
 * of them has to be called regularly.
 */
#include "engine/transport/LinkConditions.h"

#include "engine/base/Clock.h"

namespace engine {

// Seconds by which a packet may be early: sums of frame times are rounded.
constexpr double kRounding = 1e-6;

ConditionedTransport::ConditionedTransport(std::unique_ptr<IPacketTransport> inner, const LinkConditions& conditions)
    : _inner(std::move(inner)), _conditions(conditions), _random(conditions.seed) {}

double ConditionedTransport::Now() {
  return static_cast<double>(CurrentClock().Nanoseconds()) / 1e9;
}

// Reliable packets are never dropped; each loss only makes them later. With a delay of 0.05, no
// spread and two losses, a packet is due after 0.05 + 2 * 0.17 = 0.39 seconds.
void ConditionedTransport::Put(Lane& lane, TransportEvent event) {
  const double now = Now();
  double due = now + _conditions.delay + _conditions.spread * _random.NextDouble();
  if (event.delivery == Delivery::Reliable) {
    // A lost reliable packet is missed after a round trip and sent again.
    for (int tries = 0; tries < 20 && _random.NextDouble() < _conditions.loss; ++tries)
      due += 3 * _conditions.delay + 0.02;
    // Keeps the order of sending: if the previous packet is due at 1.2 and this one at 1.1, this
    // one also gets 1.2, and Take prefers the earlier entry.
    lane.lastOrdered = std::max(due, lane.lastOrdered);
    lane.packets.push_back({lane.lastOrdered, std::move(event)});
    return;
  }
  if (_random.NextDouble() < _conditions.loss) return;
  if (_random.NextDouble() < _conditions.duplicates)
    lane.packets.push_back({now + _conditions.delay + _conditions.spread * _random.NextDouble(), event});
  // Comes last because the move empties `event`, which the duplicate still has to copy. Each copy
  // has its own random delay, so either may arrive first.
  lane.packets.push_back({due, std::move(event)});
}

bool ConditionedTransport::Lane::Take(double now, TransportEvent& event) {
  const auto first = std::ranges::min_element(packets, {}, &Waiting::due);  // the first sent of packets due together
  if (first == packets.end() || first->due > now + kRounding) return false;
  std::swap(event, first->event);
  packets.erase(first);
  return true;
}

bool ConditionedTransport::Poll(TransportEvent& event) {
  SendDue();
  for (TransportEvent arrived; _inner->Poll(arrived);) Put(_in, std::move(arrived));
  return _in.Take(Now(), event);
}

void ConditionedTransport::Send(PeerId peer, std::span<const uint8_t> data, Delivery delivery) {
  Put(_out, {.delivery = delivery, .peer = peer, .data = {data.begin(), data.end()}});
}

void ConditionedTransport::Flush() {
  SendDue();
  _inner->Flush();
}

void ConditionedTransport::SendDue() {
  const double now = Now();
  for (TransportEvent packet; _out.Take(now, packet);) _inner->Send(packet.peer, packet.data, packet.delivery);
}

// Reliable packets that still wait are sent at once, since they have to arrive before the link
// ends. Waiting unreliable ones are dropped, as are events not yet polled.
void ConditionedTransport::Disconnect(PeerId peer, DisconnectReason reason) {
  const auto ofPeer = [peer](const Waiting& waiting) { return waiting.event.peer == peer; };
  for (const Waiting& waiting : _out.packets)
    if (ofPeer(waiting) && waiting.event.delivery == Delivery::Reliable)
      _inner->Send(peer, waiting.event.data, Delivery::Reliable);
  std::erase_if(_out.packets, ofPeer);
  std::erase_if(_in.packets, ofPeer);
  _inner->Disconnect(peer, reason);
}

}  // namespace engine
