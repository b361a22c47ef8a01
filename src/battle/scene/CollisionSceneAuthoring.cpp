/*
 * Reads a file of collision entities from the packaged folder once and loads it into the server
 * and client worlds that exist when the component is created; other kinds of world are passed
 * over.
 */
#include "battle/scene/CollisionSceneAuthoring.h"

#include "engine/entity/WorldFile.h"
#include "engine/entity/Worlds.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/physics/BodyFile.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger _logger = engine::Logger::Get("CollisionSceneLoader");

}

void CollisionSceneAuthoring::Describe(engine::TypeBuilder<CollisionSceneAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_collisionScenePath", &CollisionSceneAuthoring::_collisionScenePath);
}

void CollisionSceneAuthoring::OnCreate() {
  const auto bytes = engine::ReadBytes(engine::PackagedFolder(), _collisionScenePath);
  // Without the file no world is touched.
  if (!bytes) return _logger.Error("Can't load asset! (path={Path})", _collisionScenePath);
  engine::WorldFile file;
  // The types are registered before the first Load, and the same reader then serves all the
  // worlds.
  engine::AddEntityFileTypes(file);
  engine::AddPhysicsFileTypes(file);
  for (engine::World* world : engine::Worlds::All())
    if ((world->IsServer() || world->Kind() == engine::WorldKind::Client) && file.Load(*bytes, *world))
      _logger.Info("Collision scene added into world {WorldName} (path={Path})", world->Name(), _collisionScenePath);
}

}  // namespace battle
