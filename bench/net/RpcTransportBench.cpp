/*
 * Runs a server and one client over UDP in a simulated bench and sends messages from the server to
 * the client. One benchmark compares the bytes on the wire with the bytes of the messages, the
 * other counts heap allocations for each frame. Both measure the same frames without messages too
 * and subtract them, since the connection has traffic and work of its own.
 */
#include <benchmark/benchmark.h>

#include "engine/replication/Connection.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/NetStats.h"
#include "engine/simtest/SimulationBench.h"
#include "engine/testing/Allocations.h"
#include "net/Register.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/rpc/RpcTransport.h"

namespace net {
namespace {

// The members are initialized in this order, and each needs those before it: the client comes from
// the bench, the connection from the client, the receiver from the connection.
struct Pair {
  engine::SimulationBench bench{
      {.addSystems = RegisterSystems, .prepare = [](engine::World& w) { RegisterLayouts(w.Net().Layouts()); }},
      {.overUdp = true}};
  engine::SimulationBench::Client& client = bench.AddClient();
  const engine::Entity connection = bench.ConnectionOf(client);
  const core::ConnectionIdPtr receiver = RpcConnectionId::Of(connection);
  RpcTransport server{bench.Server().GetWorld()};
  RpcTransport peer{client.GetWorld()};
  std::vector<uint8_t> data;
  core::ConnectionIdPtr sender;

  uint64_t BytesOut() { return bench.Server().GetWorld().Get<engine::NetStats>(connection)->bytesOut; }
  // Sends once and then runs frames until the peer has the whole message; a message that never
  // arrives would keep it here forever.
  void Exchange(const std::vector<uint8_t>& message) {
    server.Send(message, receiver);
    while (!peer.Receive(data, sender)) bench.Frame();
  }
};

// Bytes sent for each byte of messages of 100 KB. The snapshots, in whose datagrams the packets travel, are taken off;
// the 8 bytes with which the link names each packet are added.
void WireBytes(benchmark::State& state) {
  Pair pair;
  const std::vector<uint8_t> message(100'000, 7);
  // Nothing is sent during these 200 frames, so their average is what the connection costs by
  // itself.
  const uint64_t idle = pair.BytesOut();
  pair.bench.Frames(200);
  const double idleBytes = static_cast<double>(pair.BytesOut() - idle) / 200;
  double sent = 0, payload = 0;
  for (auto _ : state) {
    const uint64_t before = pair.BytesOut();
    const uint32_t tick = pair.bench.Server().GetWorld().Tick();
    pair.Exchange(message);
    const double ticks = pair.bench.Server().GetWorld().Tick() - tick;
    // If an exchange takes 10 ticks and an idle frame costs 50 bytes, 500 bytes are taken off and
    // 80 are added.
    sent += static_cast<double>(pair.BytesOut() - before) - ticks * idleBytes + ticks * 8;
    payload += static_cast<double>(message.size());
  }
  state.counters["bytes for each byte"] = sent / payload;
}
BENCHMARK(WireBytes)->Iterations(5)->Unit(benchmark::kMillisecond);

// Allocations of a stream of small and split messages, against those of the same frames without any.
void Stream(benchmark::State& state) {
  Pair pair;
  const std::vector<uint8_t> small(200, 7), large(3000, 7);
  // Runs 100 frames and returns the average allocations of one. When sending, 10 messages are
  // large and 90 small. The peer is emptied after each frame, so messages don't gather there.
  const auto run = [&](bool sends) {
    const size_t before = engine::AllocationCount();
    for (int i = 0; i < 100; ++i) {
      if (sends) pair.server.Send(i % 10 == 0 ? large : small, pair.receiver);
      pair.bench.Frame();
      while (pair.peer.Receive(pair.data, pair.sender)) continue;
    }
    return static_cast<double>(engine::AllocationCount() - before) / 100;
  };
  // The first runs let buffers and pools grow, so that their growth isn't counted below.
  for (int i = 0; i < 10; ++i) run(true);
  double with = 0, without = 0;
  for (auto _ : state) {
    with += run(true);
    without += run(false);
  }
  state.counters["allocations"] = (with - without) / static_cast<double>(state.iterations());
}
BENCHMARK(Stream)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace net
