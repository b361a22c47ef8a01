/*
 * Creates entities for scene objects and then lets the components fill them in. Adding an object
 * records it in two places: `_entities` answers EntityOf, and `_parts` keeps the order for
 * ConvertComponents. Parents must be added before their children, because Put reads the parent
 * entity's WorldMatrix to make the child's pose relative.
 */
#include "engine/bridge/ConversionRun.h"

#include "engine/bridge/Conversion.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Matrix.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Conversion");
constexpr float kScaleTolerance = 1e-4f;

// Returns the object's scale if it is the same in all directions, else 1: entities have a single scale. A box's three
// sides are the affair of its collider and its picture.
float EvenScale(const Transform& transform) {
  const Vec3 scale = transform.Scale();
  // The tolerance is relative to x: (2, 2, 2.0001) counts as even and gives 2, while (1, 3, 1)
  // gives 1. A zero or negative x also gives 1, so Put never writes a matrix with scale 0, by
  // which a child would have to divide.
  const bool isEven = std::abs(scale.y - scale.x) <= kScaleTolerance * scale.x &&
                      std::abs(scale.z - scale.x) <= kScaleTolerance * scale.x;
  return isEven && scale.x > 0 && std::abs(scale.x - 1) > kScaleTolerance ? scale.x : 1;
}

// Gives the entity the object's place in the world, relative to the parent entity, whatever objects lie between them.
void Put(World& world, Entity entity, const Transform& transform, Entity parent) {
  Pose pose = transform.WorldPose();
  float scale = EvenScale(transform);
  // Written before the pose becomes relative, since children need this matrix in world space.
  world.Add(entity, WorldMatrix{ToMatrix(pose.position, pose.rotation, Vec3::One() * scale)});
  // Without a parent matrix, the pose stays in world space and no Parent is added. Otherwise, with
  // a parent at x = 10 of scale 2 and a child at x = 16 of scale 2, both unrotated, the child gets
  // position (16 - 10) / 2 = 3 and scale 2 / 2 = 1, so no Scale.
  if (const auto* above = world.Get<WorldMatrix>(parent)) {
    const Pose parentPose = ToPose(above->value);
    const float parentScale = ScaleOf(above->value).x;
    pose = {InverseTransformPoint(parentPose, pose.position) / parentScale,
            Inverse(parentPose.rotation) * pose.rotation};
    scale /= parentScale;
    world.Add(entity, Parent{parent});
  }
  world.Add(entity, Position{pose.position});
  world.Add(entity, Rotation{pose.rotation});
  if (std::abs(scale - 1) > kScaleTolerance) world.Add(entity, Scale{scale});
}

}  // namespace

Entity ConvertContext::EntityOf(const SceneObject* other) const {
  return _run.EntityOf(other);
}

Entity ConversionRun::EntityOf(const SceneObject* object) const {
  const auto found = object ? _entities.find(object->InstanceId()) : _entities.end();
  return found == _entities.end() ? Entity() : found->second;
}

Entity ConversionRun::AddAlone(SceneObject& object, Entity parent) {
  // A known object keeps its first entity and parent; the `parent` passed now is ignored.
  const auto [place, isNew] = _entities.try_emplace(object.InstanceId());
  if (!isNew) return place->second;
  const Entity entity = place->second = _world.Create();
  _parts.push_back({&object, entity});
  Put(_world, entity, object.GetTransform(), parent);
  return entity;
}

Entity ConversionRun::AddTree(SceneObject& root) {
  if (const Entity known = EntityOf(&root)) return known;
  const Entity entity = AddAlone(root);
  // The root is the first entry of its own list. An object without children gets no list.
  if (root.ChildCount() > 0) AddLinked(_world, entity, entity);
  AddBelow(root, entity, entity);
  return entity;
}

void ConversionRun::AddBelow(SceneObject& object, Entity entity, Entity root) {
  for (size_t i = 0; i < object.ChildCount(); ++i) {
    SceneObject& child = object.Child(i);
    // Creates the child before descending, so that its matrix exists for the objects below. The
    // links go to the tree's root, not to the direct parent.
    const Entity childEntity = AddAlone(child, entity);
    AddLinked(_world, root, childEntity);
    AddBelow(child, childEntity, root);
  }
}

// The run is const here, so components can look up entities but can't add parts while the loop
// runs. An object that was destroyed meanwhile is skipped.
void ConversionRun::ConvertComponents() const {
  for (const Part& part : _parts)
    if (SceneObject* object = part.object.Get()) Convert(*object, part.entity);
}

void ConversionRun::Convert(SceneObject& object, Entity entity) const {
  ConvertContext context(*this, _world, object, entity);
  // Catches per object, so that the loop in ConvertComponents goes on with the next one. What the
  // object's components added before the exception stays on the entity.
  try {
    // By index, since a component may add others.
    for (size_t i = 0; i < object.Components().size(); ++i) object.Components()[i]->Convert(context);
  } catch (const std::exception& error) {
    kLog.Error(error, "Can't convert {Object} for {World}", object.Path(), _world.Name());
  }
}

}  // namespace engine
