// yard [ROUND_TRIP_MS] [LOSS_PERCENT] [SPREAD_MS] [SECONDS]: plays the yard in real time, a server and two clients over
// UDP on this machine, and tells once a second how they get on. Without arguments 100 ms, 2 %, 10 ms, 30 s.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/replication/NetStats.h"
#include "engine/simtest/Yard.h"

int main(int argc, char** argv) {
  using namespace engine;
  using Clock = std::chrono::steady_clock;
  const auto argument = [&](int i, double otherwise) { return argc > i ? std::atof(argv[i]) : otherwise; };
  YardMatch match({.roundTripMs = argument(1, 100),
                   .spreadMs = argument(3, 10),
                   .loss = static_cast<float>(argument(2, 2) / 100),
                   .overUdp = true});
  World& server = match.bench.Server().GetWorld();

  const int seconds = static_cast<int>(argument(4, 30));
  const Clock::time_point start = Clock::now();
  std::printf("second player   round trip   ahead   wrong rows   shots hits   apart from the server (m)\n");
  for (int frame = 1; frame <= seconds * 60; ++frame) {
    match.Frame();
    std::this_thread::sleep_until(start + frame * std::chrono::microseconds(16'667));
    if (frame % 60 != 0) continue;
    for (int i = 0; i < 2; ++i) {
      const YardMatch::Player& player = match.players[i];
      const SimulationBench::Client& client = *player.client;
      const Entity copy = client.CopyOf(player.walker);
      const NetStats* stats = client.GetWorld().Get<NetStats>(client.Connection());
      if (!copy || !stats) {
        std::printf("%6d %6d   not in the game\n", frame / 60, i + 1);
        continue;
      }
      // the client is some ticks ahead, and so is its walker
      const Vec3 way = client.GetWorld().Get<Position>(copy)->value - server.Get<Position>(player.walker)->value;
      const YardScore& score = *server.Get<YardScore>(player.walker);
      std::printf("%6d %6d %9.0f ms %7d %12u %7d %4d %12.2f\n", frame / 60, i + 1,
                  static_cast<double>(stats->roundTrip), static_cast<int>(client.GetNet().ServerTick() - server.Tick()),
                  client.GetNet().TakePredictionErrors(), score.shots, score.hits, static_cast<double>(Length(way)));
    }
  }
}
