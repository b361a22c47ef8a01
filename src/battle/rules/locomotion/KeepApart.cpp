#include "battle/rules/locomotion/KeepApart.h"

#include <algorithm>
#include <vector>

#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/PlayerCommands.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

namespace {

constexpr float kSpace = 0.8f;   // metres between the middles of two characters
constexpr float kLeaving = 2;    // m/s: how fast characters leave each other's place at most
constexpr float kSqueezing = 1;  // m/s: how fast a bot goes through another one at most
constexpr float kShoving = 40;   // m/s²: how strongly bots in the same place press each other aside

// A player meets others where he sees them. Else the server would stop him at places that are free on his screen, and
// his view would jerk.
const engine::CollisionWorld& SeenBy(const engine::World& world, Entity character, uint32_t tick) {
  const auto* delay = world.Get<engine::CommandDelay>(character);
  return world.Physics().History().At(tick, delay ? delay->ticks : 0);
}

// Of two who stand in the same place, one goes more slowly. Each sees the other where he was a moment ago: were both as
// fast and on the same way, each would be pushed on by the other behind him, for ever.
bool GoesSlowly(const engine::World& world, Entity character, Entity other) {
  const bool isStanding = world.Get<LocomotionInput>(character)->InputVelocity == engine::Vec2();
  return isStanding && world.Get<net::PlayerId>(character)->Value < world.Get<net::PlayerId>(other)->Value;
}

}  // namespace

Vec3 KeepApart(const engine::World& world, Entity character, Vec3 velocity, Vec3 ground, const net::GameTime& time) {
  const Vec3 position = world.Get<engine::Position>(character)->value;
  const LocomotionPose pose = world.Get<LocomotionState>(character)->Pose;
  const auto& body = world.Get<LocomotionPoseSettings>(character)->Get(pose);
  const Vec3 reach{kSpace, body.ColliderHeight / 2 - body.ColliderRadius, kSpace};
  const Vec3 middle = position + body.ColliderCenter;
  const engine::CollisionWorld& seen = SeenBy(world, character, time.Tick);
  std::vector<int> others;
  seen.Overlap({middle - reach, middle + reach},
               {.belongsTo = CollisionCategory::kQueries, .collidesWith = CollisionCategory::kCharacters},
               engine::BodyChoice::All, others);
  for (const int index : others) {
    const engine::CollisionBody& other = seen.Body(index);
    if (other.entity == character || !world.Has<IsCharacterTag>(other.entity) || world.Has<IsDeadState>(other.entity))
      continue;
    Vec3 away = position - other.pose.position;
    away.y = 0;
    const float missing = kSpace - Length(away);  // negative while there is space between them
    if (away == Vec3()) {
      const bool isFirst = world.Get<net::PlayerId>(character)->Value < world.Get<net::PlayerId>(other.entity)->Value;
      away.x = isFirst ? 1.0f : -1.0f;
    }
    away = Normalize(away - ground * Dot(away, ground));

    const float leaving = GoesSlowly(world, character, other.entity) ? kLeaving / 4 : kLeaving;
    float slowest = std::min(missing / time.TickDuration, leaving);
    if (world.Has<CharacterBotOwner>(character) && world.Has<CharacterBotOwner>(other.entity)) {
      if (missing <= 0) continue;
      velocity += away * (kShoving * missing / kSpace * time.TickDuration);
      slowest = -kSqueezing;
    }
    velocity += away * std::max(slowest - Dot(velocity, away), 0.0f);
  }
  return velocity;
}

}  // namespace battle
