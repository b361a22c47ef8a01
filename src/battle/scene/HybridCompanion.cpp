/*
 * Names the two copy directions for the type system and sets one on an entity by adding the
 * matching marker component, CopyToObject or CopyFromObject.
 */
#include "battle/scene/HybridCompanion.h"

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
  // Reached only by a number cast to the enum that is neither of the two directions; the entity is
  // left unchanged then.
  throw engine::OutOfRange("transformationCopyType", std::to_string(static_cast<int32_t>(transformationCopyType)));
}

}  // namespace battle
