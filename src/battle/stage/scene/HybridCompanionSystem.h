#pragma once

#include <string_view>
#include <unordered_map>

#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/System.h"
#include "engine/log/Log.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Makes and destroys the companions of entities. The states of the game add the system to their worlds by hand. Servers
// have companions, too: nothing draws them, but shots hit their colliders.
class HybridCompanionSystem final : public engine::System {
 public:
  ENGINE_TYPE(HybridCompanionSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Keeps the entity's companion when the entity is destroyed, for the next entity that requests it.
  void DontDestroyHybridCompanion(engine::Entity entity);
  // The object that entities with that ReusableVisualId use, if there is one yet.
  engine::SceneObject* FindReusableVisual(const core::UniqueId& visualId);
  bool IsReusableVisualExists(const core::UniqueId& visualId) { return FindVisual(visualId) != nullptr; }
  static bool IsAssetLoaded(std::string_view address);

 private:
  struct VisualInstance {
    engine::Ref<engine::SceneObject> Object;
    bool IsBusy = false;  // an entity uses it
  };

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void UpdateSimpleCompanions();
  void UpdateTemplateCompanions();
  void UpdateSceneDuplicateCompanions();
  void UpdateAssetCompanions();
  void UpdateReusableCompanions();
  void UpdateCompanionsCleanUp();
  void UpdateUnsafeCompanionLinks();

  // Null for the empty id, and when the object was destroyed.
  VisualInstance* FindVisual(const core::UniqueId& visualId);

  void InitializeCompanion(engine::Entity entity, const engine::AssetRef<engine::Template>& asset);
  void InitializeReusableCompanion(engine::Entity entity, VisualInstance& visual);
  void ReuseVisual(engine::Entity entity, VisualInstance& visual);
  void UnlinkHybridCompanion(engine::Entity owner);
  void DestroyCompanion(engine::SceneObject* companion);
  void AttachCompanionToEntity(engine::Entity entity, engine::SceneObject* companion, TransformationCopyType copyType,
                               const core::UniqueId& visualId = {});

  engine::Logger _logger = engine::Logger::Get("HybridCompanionSystem");  // replaced by the logger of its world
  engine::EntityQuery _simple, _templates, _duplicates;                   // entities that request such a companion
  engine::EntityQuery _requested, _loading, _waiting;                     // those that request one by address
  engine::EntityQuery _ended, _borrowers;
  engine::Ref<engine::SceneObject> _rootContainer;
  std::unordered_map<core::UniqueId, VisualInstance> _visualInstances;
};

// Moves companions with a HybridCopyTransformToSceneObject to their entities.
class HybridCompanionCopyTransformToSceneObjectSystem final : public engine::System {
 public:
  ENGINE_TYPE(HybridCompanionCopyTransformToSceneObjectSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _leaders;
};

}  // namespace battle
