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

// Objects of the map have an entity in every world, made from the same scene. For objects marked as replicated, the
// server also has a ghost, which sends the object's state to the clients.
namespace battle {

// --- Components of the ghost

struct SceneObjectGhost {
  core::UniqueId SceneObjectId;
};
// The state of the object's InteractiveObject.
struct SceneObjectState {
  int32_t StateId = 0;
  uint32_t TickStarted = 0;
};

// On the object: its ghost.
struct SceneObjectGhostLink {
  engine::Entity GhostEntity;
};

// On a server's object: its ghost has the object's state. Remove it whenever CurrentStateId or StateStartedTick
// changes, or clients won't hear of that.
struct SceneObjectStateSent {};

void RegisterSceneObjectLayouts(engine::LayoutRegistry& layouts);
// Call it after RegisterSceneObjectLayouts.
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

// Links objects with their ghosts, and unlinks them when the ghosts are gone.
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

// A client changes the state of an object at once when its player uses it. Waits some time for the server to confirm
// that, and then applies the server's state.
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
