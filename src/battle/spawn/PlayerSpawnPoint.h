#pragma once

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

// Where players come into the world: asked for and answered on their connections.
namespace battle {

struct SpawnPointRequest {
  core::UniqueId AccountId;
};

// The answer, used up when the character is made.
struct SpawnPointLink {
  engine::Entity Entity;  // whose place counts; null for the two below
  engine::Vec3 Position;
  engine::Quat Rotation;
};
// Comes with it; whoever tells the client takes it away.
struct SpawnPointAssignedTag {};

}  // namespace battle
