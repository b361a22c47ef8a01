#pragma once

#include <cstdint>

#include "engine/math/Types.h"
#include "engine/simtest/SimulationBench.h"

namespace engine {

// A small shooting game to try the network with: capsules walk through a yard of boxes, one rides on a platform, and
// they shoot at where they see each other. The template is called
// "Walker".
BenchGame Yard();

struct YardCommand {
  Vec3 way;            // metres a second
  Vec3 aim;            // from the shooter's eyes
  bool fires = false;  // each tick with it is a shot
};

struct YardWalker {
  Vec3 velocity;
};
// Counted by the server.
struct YardScore {
  int shots = 0;
  int hits = 0;
};

constexpr Vec3 kYardEyes{0, 1.6f, 0};       // above a walker's position, which is at its feet
constexpr Vec3 kYardPlatform{0, 0.5f, 10};  // the middle of the platform's way, on its top

// Two clients that walk about and shoot at each other.
class YardMatch {
 public:
  explicit YardMatch(const BenchSettings& settings);

  // One frame with input for both; without, they stand still.
  void Frame(bool withInput = true);

  struct Player {
    SimulationBench::Client* client = nullptr;
    Entity walker;  // the server's
  };
  SimulationBench bench;
  Player players[2];

 private:
  void Steer(int index);

  int _frame = 0;
};

}  // namespace engine
