#pragma once

#include <cstdint>

#include "engine/math/Types.h"
#include "engine/simtest/SimulationBench.h"

namespace engine {

// A small shooting game for testing the network: capsules walk through a yard with boxes, one rides on a platform, and
// they shoot at each other's visible positions. The name of the template is "Walker".
BenchGame Yard();

struct YardCommand {
  Vec3 way;            // in metres per second
  Vec3 aim;            // relative to the shooter's eyes
  bool fires = false;  // every tick with this flag is a shot
};

struct YardWalker {
  Vec3 velocity;
};
// Counted by the server.
struct YardScore {
  int shots = 0;
  int hits = 0;
};

constexpr Vec3 kYardEyes{0, 1.6f, 0};       // relative to a walker's position, which is at its feet
constexpr Vec3 kYardPlatform{0, 0.5f, 10};  // the middle of the platform's path, on its upper side

// Two clients that walk around and shoot at each other.
class YardMatch {
 public:
  explicit YardMatch(const BenchSettings& settings);

  // Runs one frame with input for both players; without input, they don't move.
  void Frame(bool withInput = true);

  struct Player {
    SimulationBench::Client* client = nullptr;
    Entity walker;  // the entity in the server's world
  };
  SimulationBench bench;
  Player players[2];

 private:
  void Steer(int index);

  int _frame = 0;
};

}  // namespace engine
