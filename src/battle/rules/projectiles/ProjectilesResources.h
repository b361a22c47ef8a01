#pragma once

#include <map>
#include <string>

#include "battle/rules/projectiles/ImpactFxContainer.h"
#include "battle/rules/projectiles/ProjectileData.h"
#include "engine/assets/AssetService.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace battle {

// What the rows of "projectiles.json" show, loaded once for each address. Whoever has them lets go of them by ending
// this object.
class ProjectilesResources final : public engine::TaskOwner {
 public:
  explicit ProjectilesResources(const IProjectileDataRepository& projectilesRepository)
      : _projectilesRepository(projectilesRepository) {}
  ~ProjectilesResources() { EndTasks(); }

  // Ends when all are there. What can't be had is an error in the log, and missing from then on.
  engine::Task<> LoadAsync();

  const IProjectileDataRepository& ProjectilesRepository() const { return _projectilesRepository; }
  // Null for rows without, and for unknown ones.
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
