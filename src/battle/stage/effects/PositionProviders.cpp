/*
 * Answers where an effect should be, from an entity, a scene object or an anchor on an interactive
 * entity, and moves a component's object to the answer. The entity providers share FindMatrix, so
 * they treat a vanished world and an entity without a place alike. Each query looks its target up
 * again, and a failed one returns false with a default value. CopyTransformFromPositionProvider
 * asks its provider on every late update and leaves its object where it is when there is no
 * answer.
 */
#include "battle/stage/effects/PositionProviders.h"

#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/SceneObjectExtensions.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Matrix.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Quat;
using engine::Vec3;

namespace {

// Returns the entity's matrix, or one made from its pose: items on the ground have no WorldMatrix.
std::optional<engine::Mat4> FindMatrix(const engine::WorldRef& worldRef, engine::Entity entity) {
  const engine::World* world = worldRef.Get();
  if (!world) return {};
  if (const auto* matrix = world->Get<engine::WorldMatrix>(entity)) return matrix->value;
  // PoseOf is reached only for entities that have a Position; others give an empty result.
  if (!world->Has<engine::Position>(entity)) return {};
  const engine::Pose pose = engine::PoseOf(*world, entity);
  // The scale is one because a pose holds only a position and a rotation.
  return engine::ToMatrix(pose.position, pose.rotation, Vec3::One());
}

bool TryGetRotation(const std::optional<engine::Mat4>& matrix, Quat& rotation) {
  // The output is written on failure too, so the caller never keeps a rotation from an earlier
  // call.
  rotation = matrix ? Quat::FromMatrix(*matrix) : Quat();
  return matrix.has_value();
}

}  // namespace

bool EntitiesPositionProvider::TryRetrievePosition(Vec3& position) const {
  const std::optional<engine::Mat4> matrix = FindMatrix(_world, _entity);
  // The fourth column of the matrix holds the translation.
  position = matrix ? matrix->columns[3].Xyz() : Vec3();
  return matrix.has_value();
}
bool EntitiesPositionProvider::TryRetrieveRotation(Quat& rotation) const {
  return TryGetRotation(FindMatrix(_world, _entity), rotation);
}

SceneObjectPositionProvider::SceneObjectPositionProvider(engine::SceneObject& target) : _target(&target) {}

bool SceneObjectPositionProvider::TryRetrievePosition(Vec3& position) const {
  const engine::SceneObject* target = _target.Get();
  position = target ? target->Position() : Vec3();
  return target;
}

bool SceneObjectPositionProvider::TryRetrieveRotation(Quat& rotation) const {
  const engine::SceneObject* target = _target.Get();
  rotation = target ? target->Rotation() : Quat();
  return target;
}

EntityInteractionAnchorPositionProvider::EntityInteractionAnchorPositionProvider(const engine::World& world,
                                                                                 engine::Entity entity,
                                                                                 BoundsPointType anchorPointType,
                                                                                 const engine::SceneObject* sceneObject)
    : _world(world), _entitySource(entity), _anchorPointType(anchorPointType), _sceneObject(sceneObject) {
  // The box is copied once, so later changes of the entity's bounds have no effect on the anchor.
  // Without bounds, the height of the scene object is used instead.
  if (const auto* bounds = world.Get<LocalRenderBounds>(entity)) _aabb = bounds->Value;
}

bool EntityInteractionAnchorPositionProvider::TryRetrievePosition(Vec3& position) const {
  const std::optional<engine::Mat4> matrix = FindMatrix(_world, _entitySource);
  position = matrix ? matrix->columns[3].Xyz() : Vec3();
  if (!matrix) return false;
  const engine::SceneObject* sceneObject = _sceneObject.Get();
  // This is also the path once a scene object that was given has been destroyed, since the
  // reference is looked up on every call.
  if (!sceneObject) {
    // A door's own position is at the foot of its hinge, often out of sight.
    if (const auto* collider = _world.Get()->Get<engine::Collider>(_entitySource); collider && *collider)
      position = engine::TransformPoint(*matrix, collider->LocalBounds().Center());
    return true;
  }
  if (_aabb) {
    // The box is local to the entity, so the matrix is passed along to place the point in the
    // world.
    position = BoundsUtils::GetBoundsPoint(*matrix, *_aabb, _anchorPointType);
  } else {
    // Measured once and then kept: later changes of the object's size don't move the marker.
    if (!_height) _height = SceneObjectExtensions::CalculateRenderBounds(*sceneObject).Size().y;
    // Raises the marker from the entity's position by the full height: at y = 2 with a height of
    // 1.5, it is at 3.5. The anchor type plays no part here.
    position.y += *_height;
  }
  return true;
}
bool EntityInteractionAnchorPositionProvider::TryRetrieveRotation(Quat& rotation) const {
  return TryGetRotation(FindMatrix(_world, _entitySource), rotation);
}

void CopyTransformFromPositionProvider::Describe(engine::TypeBuilder<CopyTransformFromPositionProvider>& t) {
  t.Base<Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_copyPosition", &CopyTransformFromPositionProvider::_copyPosition);
  t.Field("_copyRotation", &CopyTransformFromPositionProvider::_copyRotation);
}

void CopyTransformFromPositionProvider::OnLateUpdate() {
  Vec3 position;
  Quat rotation;
  // Both values are required even if just one is copied, so a provider without a rotation also
  // stops the position from being updated.
  if (!_positionProvider || !_positionProvider->TryRetrievePosition(position) ||
      !_positionProvider->TryRetrieveRotation(rotation))
    return;
  if (_copyPosition) GetTransform().SetPosition(position);
  if (_copyRotation) GetTransform().SetRotation(rotation);
}

}  // namespace battle
