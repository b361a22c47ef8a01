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

// An entity's companion is the one scene object that shows it. Whoever wants one gives the entity one of the requests
// below; HybridCompanionSystem makes it, and adds the HybridCompanionLink by which everybody finds it. It ends with the
// entity.
//
//   world.Add(item, HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, "Items/Rifle"});
namespace battle {

// Which of the two goes where the other is.
enum class TransformationCopyType : int32_t { EntityToSceneObject = 0, SceneObjectToEntity = 1 };
void Describe(engine::TypeBuilder<TransformationCopyType>& t);

namespace CopyTransformUtils {

void SetCopyTransform(engine::Entity entity, TransformationCopyType transformationCopyType, engine::World& world);

}

// --- Requests

// An empty object.
struct HybridCompanion {
  TransformationCopyType TransformCopyTo = TransformationCopyType::EntityToSceneObject;
};
struct HybridCompanionTemplate {
  TransformationCopyType TransformCopyTo = TransformationCopyType::EntityToSceneObject;
  engine::AssetRef<engine::Template> Template;
};
// A copy of an object of the scene, which is switched off.
struct HybridCompanionDuplicateSceneObject {
  TransformationCopyType TransformCopyTo = TransformationCopyType::EntityToSceneObject;
  engine::Ref<engine::SceneObject> SourceObject;
  bool DisableClone = false;
};
// A copy of the template at that address. It is loaded first, and only a few are made in one frame.
struct HybridCompanionAssetTemplate {
  TransformationCopyType TransformCopyTo = TransformationCopyType::EntityToSceneObject;
  std::string AssetAddress;
};
// Beside the one above: entities of the same id show the same object, one after the other.
struct HybridCompanionReusable {
  std::string ReusableAssetAddress;   // what the object is made of
  core::UniqueId ReusableVisualId;    // empty: it isn't used again
  engine::Entity VisualOwner;         // who shows it now, if anybody
  bool ForceUnlinkFromOwner = false;  // don't wait for the owner's end
};

// --- Links

class HybridCompanionLink {
 public:
  explicit HybridCompanionLink(engine::SceneObject& companion) : _companion(&companion) {}

  // Null when it is gone.
  engine::SceneObject* GetCompanion() const { return _companion.Get(); }

 private:
  engine::Ref<engine::SceneObject> _companion;
};

// Its request has failed: it will never have a companion.
struct HybridCompanionFailedTag {};

// Null when the entity has none, or not yet.
engine::SceneObject* FindCompanion(const engine::World& world, engine::Entity entity);
// Makes an object that is there the entity's companion. It outlives the entity.
void LinkCompanion(engine::Entity entity, engine::SceneObject& companion, TransformationCopyType copyType,
                   engine::World& world);

// Beside a link that somebody else made, to the companion of another entity. Such a link goes with the companion, or
// with the owner's own link unless the object is kept for others.
struct HybridCompanionUnsafeLink {
  engine::Ref<engine::SceneObject> Companion;
  engine::Entity CompanionOwner;
  core::UniqueId OwnerReusableVisualId;
};

// Beside a link of that kind: the companion goes where the entity is.
struct HybridCopyTransformToSceneObject {};

// What the companion shows, in its own space.
struct LocalRenderBounds {
  engine::Aabb Value;
};

}  // namespace battle
