#pragma once

#include <cstdint>

#include "battle/rules/world/SceneObject.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Query.h"
#include "engine/math/Types.h"
#include "engine/scene/Ref.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Solid things that go with the animation of an object of the map: platforms, leaves of gates.
namespace battle {

// A place on an animated scene object, at the start and at the end of the physics step. The object has a list of them.
struct SceneObjectAnchorState {
  int32_t AnchorId = 0;
  engine::Vec3 PrevPosition;
  engine::Quat PrevRotation;
  engine::Vec3 NextPosition;
  engine::Quat NextRotation;

  // The first one with that id; null when there is none.
  static const SceneObjectAnchorState* Find(const engine::DynamicList<SceneObjectAnchorState>& anchors,
                                            int32_t anchorId);
};

// On the body: what it follows.
struct PhysicsBodyAnimation {
  core::UniqueId AnimatedObjectId;  // of its SceneObject
  int32_t AnchorId = 0;
};
// Once that is found.
struct PhysicsBodyAnimationSource {
  engine::Entity SceneObjectEntity;
};

class PhysicsBodyAnimationAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(PhysicsBodyAnimationAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  engine::Ref<SceneObjectAuthoring> _animatedSceneObject;
  int32_t _anchorId = 0;
};

// Puts each body to its anchor as soon as both are there, and links them for good.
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
