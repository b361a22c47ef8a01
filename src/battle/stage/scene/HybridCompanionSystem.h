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

// Gives entities their companions and takes them away again. The states of the game add it to their worlds by hand.
// Servers have companions, too, which nobody sees: shots hit their parts.
class HybridCompanionSystem final : public engine::System {
 public:
  ENGINE_TYPE(HybridCompanionSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // The companion stays when the entity ends, for the next one that asks for it.
  void DontDestroyHybridCompanion(engine::Entity entity);
  bool IsReusableVisualExists(const core::UniqueId& visualId) { return FindVisual(visualId) != nullptr; }
  static bool IsAssetLoaded(std::string_view address);

 private:
  struct VisualInstance {
    engine::Ref<engine::SceneObject> Object;
    bool IsBusy = false;  // an entity shows it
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

  // Null for the empty id, and when the object is gone.
  VisualInstance* FindVisual(const core::UniqueId& visualId);

  void InitializeCompanion(engine::Entity entity, const engine::AssetRef<engine::Template>& asset);
  void InitializeReusableCompanion(engine::Entity entity, VisualInstance& visual);
  void ReuseVisual(engine::Entity entity, VisualInstance& visual);
  void UnlinkHybridCompanion(engine::Entity owner);
  void AttachCompanionToEntity(engine::Entity entity, engine::SceneObject* companion, TransformationCopyType copyType,
                               const core::UniqueId& visualId = {});

  engine::Logger _logger = engine::Logger::Get("HybridCompanionSystem");  // of its world, later on
  engine::EntityQuery _simple, _templates, _duplicates;                   // ask for a companion of that kind
  engine::EntityQuery _requested, _loading, _waiting;                     // ask for one by address
  engine::EntityQuery _ended, _borrowers;
  engine::Ref<engine::SceneObject> _rootContainer;
  std::unordered_map<core::UniqueId, VisualInstance> _visualInstances;
};

// Moves the companions that were linked by hand and ask for it, by HybridCopyTransformToSceneObject.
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
