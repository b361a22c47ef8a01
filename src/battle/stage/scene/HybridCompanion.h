#pragma once

#include <cstdint>
#include <string>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"

namespace engine {
class World;
}

// An entity's companion is the scene object that shows the entity. To get one, add one of the requests below to the
// entity. HybridCompanionSystem makes the companion, and adds a HybridCompanionLink to the entity. The companion is
// destroyed with the entity.
//
//   world.Add(item, HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, "Items/Rifle"});
namespace battle {

// Which one follows the other: the companion the entity, or the entity the companion.
enum class TransformationCopyType : int32_t { EntityToSceneObject = 0, SceneObjectToEntity = 1 };
void Describe(engine::TypeBuilder<TransformationCopyType>& t);

namespace CopyTransformUtils {

void SetCopyTransform(engine::Entity entity, TransformationCopyType transformationCopyType, engine::World& world);

}

// --- Requests

// Requests an empty object.
struct HybridCompanion {
  TransformationCopyType TransformCopyTo = TransformationCopyType::EntityToSceneObject;
};
struct HybridCompanionTemplate {
  TransformationCopyType TransformCopyTo = TransformationCopyType::EntityToSceneObject;
  engine::AssetRef<engine::Template> Template;
};
// Requests a copy of a scene object, which is deactivated.
struct HybridCompanionDuplicateSceneObject {
  TransformationCopyType TransformCopyTo = TransformationCopyType::EntityToSceneObject;
  engine::Ref<engine::SceneObject> SourceObject;
  bool DisableClone = false;
};
// Requests a copy of the template at that address. The template is loaded first; each frame makes only a few copies.
struct HybridCompanionAssetTemplate {
  TransformationCopyType TransformCopyTo = TransformationCopyType::EntityToSceneObject;
  std::string AssetAddress;
};
// Beside a HybridCompanionAssetTemplate: entities with the same ReusableVisualId use the same object one after another.
struct HybridCompanionReusable {
  std::string ReusableAssetAddress;   // the address of the object's template
  core::UniqueId ReusableVisualId;    // empty: the object isn't reused
  engine::Entity VisualOwner;         // the entity that uses the object now, if any
  bool ForceUnlinkFromOwner = false;  // take the object from its owner at once
};

// --- Links

class HybridCompanionLink {
 public:
  explicit HybridCompanionLink(engine::SceneObject& companion) : _companion(&companion) {}

  // Null when the companion was destroyed.
  engine::SceneObject* GetCompanion() const { return _companion.Get(); }

 private:
  engine::Ref<engine::SceneObject> _companion;
};

// The request has failed: the entity will never have a companion.
struct HybridCompanionFailedTag {};

// Null when the entity has no companion, or none yet.
engine::SceneObject* FindCompanion(const engine::World& world, engine::Entity entity);
// Makes an existing object the entity's companion. The object outlives the entity.
void LinkCompanion(engine::Entity entity, engine::SceneObject& companion, TransformationCopyType copyType,
                   engine::World& world);

// Beside a HybridCompanionLink to the companion of another entity. The link is removed with the companion, or with the
// owner's own link unless the object is kept for reuse.
struct HybridCompanionUnsafeLink {
  engine::Ref<engine::SceneObject> Companion;
  engine::Entity CompanionOwner;
  core::UniqueId OwnerReusableVisualId;
};

// Beside a HybridCompanionUnsafeLink: the companion follows the entity.
struct HybridCopyTransformToSceneObject {};

// The bounding box of the companion's renderers, in its own space.
struct LocalRenderBounds {
  engine::Aabb Value;
};

}  // namespace battle
