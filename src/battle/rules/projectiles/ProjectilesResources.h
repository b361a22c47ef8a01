#pragma once

#include <map>
#include <string>

#include "battle/rules/projectiles/ImpactFxContainer.h"
#include "battle/rules/projectiles/ProjectileData.h"
#include "engine/assets/AssetService.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace battle {

// Loads the assets that the rows of "projectiles.json" name, each address once, and keeps them until this object is
// destroyed.
class ProjectilesResources final : public engine::TaskOwner {
 public:
  explicit ProjectilesResources(const IProjectileDataRepository& projectilesRepository)
      : _projectilesRepository(projectilesRepository) {}
  ~ProjectilesResources() { EndTasks(); }

  // Ends when all assets are loaded. An asset that fails is reported in the log as an error, and stays missing.
  engine::Task<> LoadAsync();

  const IProjectileDataRepository& ProjectilesRepository() const { return _projectilesRepository; }
  // These return null for unknown rows, and for rows without such an asset.
  const ImpactFxContainer* GetImpactFxContainer(int32_t projectileDataId) const;
  const engine::SceneObject* GetDecal(int32_t projectileDataId) const;
  const engine::SceneObject* GetEffectFx(int32_t projectileDataId) const;
  const engine::SceneObject* GetTrailFx(int32_t projectileDataId) const;

 private:
  template <class T>
  using Assets = std::map<std::string, engine::AssetHandle<T>, std::less<>>;

  template <class T>
  engine::Task<> Load(const std::string& name, Assets<T>& assets, int32_t projectileId);
  template <class T>
  const T* Find(int32_t projectileDataId, std::string ProjectileData::*name, const Assets<T>& assets) const;
  const engine::SceneObject* FindTemplate(int32_t projectileDataId, std::string ProjectileData::*name,
                                          const Assets<engine::Template>& assets) const;

  const IProjectileDataRepository& _projectilesRepository;
  Assets<engine::Template> _visuals;
  Assets<ImpactFxContainer> _impacts;
  Assets<engine::Template> _decals;
  Assets<engine::Template> _effects;
  Assets<engine::Template> _trails;
};

}  // namespace battle
