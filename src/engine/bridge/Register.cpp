/*
 * Enters the bridge's components, settings assets and systems into the engine's registries, so
 * that scenes and worlds can use them.
 */
#include "engine/bridge/Register.h"

#include "engine/bridge/Conversion.h"
#include "engine/bridge/MapFiles.h"
#include "engine/bridge/SceneBodies.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

void RegisterBridgeTypes(TypeRegistry& r) {
  r.Module("bridge");
  r.Add<BoxCollider>();
  r.Add<SphereCollider>();
  r.Add<CapsuleCollider>();
  r.Add<MeshCollider>();
  r.Add<PhysicsShape>();
  r.Add<PhysicsBody>();
  r.Add<PhysicsJoint>();
  r.Add<ShapeSettingsAsset>();
  r.Add<NavAreaVolume>();
  r.Add<NavigationSettings>();
}

void RegisterBridgeSystems(SystemRegistry& r) {
  // Conversion::Of throws for a world that lacks the Conversion system, so requests and templates
  // depend on this entry.
  r.Add<Conversion, CopyFromObjectSystem, CopyToObjectSystem>();
}

}  // namespace engine
