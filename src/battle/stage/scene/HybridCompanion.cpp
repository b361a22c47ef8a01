/*
 * Ties an entity to the scene object that shows it, by components on the entity. LinkCompanion
 * adds a link, a reference to the object's transform and a tag for the copy direction;
 * FindCompanion reads the link back.
 */
#include "battle/stage/scene/HybridCompanion.h"

#include "engine/base/Error.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<TransformationCopyType>& t) {
  t.Value("EntityToSceneObject", TransformationCopyType::EntityToSceneObject);
  t.Value("SceneObjectToEntity", TransformationCopyType::SceneObjectToEntity);
}

void CopyTransformUtils::SetCopyTransform(engine::Entity entity, TransformationCopyType transformationCopyType,
                                          engine::World& world) {
  switch (transformationCopyType) {
    case TransformationCopyType::EntityToSceneObject:
      world.Add(entity, engine::CopyToObject());
      return;
    case TransformationCopyType::SceneObjectToEntity:
      world.Add(entity, engine::CopyFromObject());
      return;
  }
  // Reached only by numbers outside the enum, since both of its values return above.
  throw engine::OutOfRange("transformationCopyType", std::to_string(static_cast<int32_t>(transformationCopyType)));
}

engine::SceneObject* FindCompanion(const engine::World& world, engine::Entity entity) {
  const auto* link = world.Get<HybridCompanionLink>(entity);
  return link ? link->GetCompanion() : nullptr;
}

void LinkCompanion(engine::Entity entity, engine::SceneObject& companion, TransformationCopyType copyType,
                   engine::World& world) {
  world.Add(entity, HybridCompanionLink(companion));
  // The copy tags name only a direction, so the transform to copy is stored beside them.
  world.Add(entity, engine::Ref<engine::Transform>(&companion.GetTransform()));
  CopyTransformUtils::SetCopyTransform(entity, copyType, world);
}

}  // namespace battle
