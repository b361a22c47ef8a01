#pragma once

#include <cstdint>

#include "battle/rules/world/SceneObject.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Query.h"
#include "engine/math/Types.h"
#include "engine/scene/Ref.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Solid bodies that follow the animation of an object of the map, such as platforms and gates.
namespace battle {

// A point on an animated scene object, before and after the physics step. The object has a list of them.
struct SceneObjectAnchorState {
  int32_t AnchorId = 0;
  engine::Vec3 PrevPosition;
  engine::Quat PrevRotation;
  engine::Vec3 NextPosition;
  engine::Quat NextRotation;

  // The first anchor with that id; null when there is none.
  static const SceneObjectAnchorState* Find(const engine::DynamicList<SceneObjectAnchorState>& anchors,
                                            int32_t anchorId);
};

// On a body: the anchor that it follows.
struct PhysicsBodyAnimation {
  core::UniqueId AnimatedObjectId;  // of its SceneObject
  int32_t AnchorId = 0;
};
// On a body whose animated object was found.
struct PhysicsBodyAnimationSource {
  engine::Entity SceneObjectEntity;
};

// Belongs beside a PhysicsShape, whose body then follows the anchor.
class PhysicsBodyAnimationAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(PhysicsBodyAnimationAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  engine::Ref<SceneObjectAuthoring> _animatedSceneObject;
  int32_t _anchorId = 0;
};

// Moves each body to its anchor as soon as both exist, and links them.
class PhysicsBodyAnimationInitializationSystem final
    : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint> {
 public:
  ENGINE_TYPE(PhysicsBodyAnimationInitializationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _unlinkedBodies, _animatedObjects;
};

}  // namespace battle
