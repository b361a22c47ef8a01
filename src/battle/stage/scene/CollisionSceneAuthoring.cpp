/*
 * Brings a map's collision from a file into the worlds. OnCreate first loads the file and waits
 * for it, and only then lets WorldPart::OnCreate go on, which calls AddTo; there the bytes go
 * through CollisionSceneUtils::DeserializeEntities. IsFor tells which worlds want the collision.
 * Validate is apart from this and checks the scenes of a content file.
 */
#include "battle/stage/scene/CollisionSceneAuthoring.h"

#include "battle/stage/scene/CollisionSceneUtils.h"
#include "engine/assets/AssetService.h"
#include "engine/base/Clock.h"
#include "engine/entity/World.h"
#include "engine/entity/Worlds.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("CollisionSceneLoader");

}

void CollisionSceneAuthoring::Describe(engine::TypeBuilder<CollisionSceneAuthoring>& t) {
  t.Base<WorldPart>();
  t.Field("_collisionScenePath", &CollisionSceneAuthoring::_collisionScenePath);
}

void CollisionSceneAuthoring::OnCreate() {
  // Returns before WorldPart::OnCreate, so this call adds nothing to a world.
  if (_collisionScenePath.empty())
    return kLog.Error("The collision scene has no asset address: generate it and set the address");
  auto file = engine::Load<engine::BytesAsset>(_collisionScenePath);
  file.Wait();  // else characters could fall through the ground
  if (!file.IsSucceeded()) return kLog.Error("Can't load asset! (path={Path})", _collisionScenePath);
  WorldPart::OnCreate();  // calls AddTo, which loads the same file
}

// Worlds of other kinds that are no server get no collision from here.
bool CollisionSceneAuthoring::IsFor(const engine::World& world) const {
  return world.IsServer() || world.Kind() == engine::WorldKind::Client;
}

void CollisionSceneAuthoring::AddTo(engine::World& world) {
  // Started before the load, so the logged time covers both loading the file and adding its
  // bodies.
  const engine::Stopwatch stopwatch;
  auto file = engine::Load<engine::BytesAsset>(_collisionScenePath);
  file.Wait();
  // Logs nothing itself, because OnCreate reports a failed load and DeserializeEntities broken
  // bytes.
  if (!file.IsSucceeded() || !CollisionSceneUtils::DeserializeEntities(file.Result()->Bytes(), world)) return;
  kLog.Info("Collision scene added into world  successfully (world={WorldName};time={Time} sec)", world.Name(),
            stopwatch.Seconds());
}

// The checks are independent: a renamed scene that is no root and has no path logs three errors.
void CollisionSceneAuthoring::Validate(const std::string& file, std::span<engine::SceneObject* const> roots) {
  for (const engine::SceneObject* root : roots)
    for (const auto* scene : root->FindAllBelow<CollisionSceneAuthoring>()) {
      if (&scene->Object() != root) kLog.Error("{File}: CollisionSceneAuthoring should be root object!", file);
      if (scene->Object().Name() != kCollisionSceneGeneratedName)
        kLog.Error("{File}: Do not rename automatically generated names!", file);
      if (scene->_collisionScenePath.empty())
        kLog.Error("{File}: the asset address is missing on {Name}: generate the collision scene and set it", file,
                   kCollisionSceneGeneratedName);
    }
}

}  // namespace battle
