#pragma once

#include <cstdint>

#include "battle/rules/world/SceneObject.h"
#include "engine/entity/System.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class LayoutRegistry;
}

// Things of the map have an entity in every world, made of the same scene. Of those that are marked for it, the server
// has a ghost besides, which carries the state of the thing to the clients.
namespace battle {

// --- On the ghost

struct SceneObjectGhost {
  core::UniqueId SceneObjectId;
};
// Of the thing's InteractiveObject.
struct SceneObjectState {
  int32_t StateId = 0;
  uint32_t TickStarted = 0;
};

// On the thing.
struct SceneObjectGhostLink {
  engine::Entity GhostEntity;
};

void RegisterSceneObjectLayouts(engine::LayoutRegistry& layouts);
// After the layouts.
void AddSceneObjectGhostTemplate(engine::World& world);

class SceneObjectInitializationServerSystem final : public engine::System {
 public:
  ENGINE_TYPE(SceneObjectInitializationServerSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _unpairedObjects;
};

// Pairs things with their ghosts as these come and go.
class SceneObjectInitializationClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(SceneObjectInitializationClientSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _unpairedObjects, _pairedObjects, _ghosts;
};

class SceneObjectUpdateServerSystem final : public engine::System {
 public:
  ENGINE_TYPE(SceneObjectUpdateServerSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _objects;
};

// A client changes the state of what its player uses at once. This gives the server some time to agree, and then has
// the thing take the server's state.
class SceneObjectUpdateClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(SceneObjectUpdateClientSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Reconcile(engine::Entity entity);

  engine::EntityQuery _objects;
};

}  // namespace battle
