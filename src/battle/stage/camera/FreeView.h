#pragma once

#include "battle/stage/camera/CameraComponents.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/physics/CollisionFilter.h"

namespace engine {
class CollisionWorld;
}

// Where the camera of a character can see him and what he aims at. The camera stays `size` metres away from walls.
namespace battle {

// What the camera can't go through.
constexpr engine::CollisionFilter kCameraObstacles = {
    .belongsTo = CollisionCategory::kQueries,
    .collidesWith = CollisionCategory::kMap | CollisionCategory::kCameraBlockers};

// How the camera can see the character and what he aims at, in metres from where it would like to be.
struct FreeView {
  float Forward = 0;       // along the line of sight, past all obstacles: shots go where the crosshair is
  float Inwards = 0;       // towards the character's middle: away from a wall at his shoulder
  float InwardsOnly = 0;   // the same, but also far enough for a free view without going forward
  bool IsBlocked = false;  // there is none without going forward
};
FreeView FindView(const engine::CollisionWorld& collisions, const CameraLookAt& lookAt, engine::Vec3 camera,
                  float size);

// The way of a camera that goes forward along its line of sight, and inwards.
engine::Vec3 GetWay(const CameraLookAt& lookAt, engine::Vec3 camera, float forward, float inwards);
// Walls that are too near push the camera away, but not behind something else. Returns the new way from `camera`.
engine::Vec3 PushOffWalls(const engine::CollisionWorld& collisions, const CameraLookAt& lookAt, engine::Vec3 camera,
                          engine::Vec3 way, float size);

}  // namespace battle
