/*
 * Loads the assets named by the projectile rows into one map per kind, keyed by asset name, and
 * finds them again by row id. Rows that share a name share the asset. A lookup made before
 * LoadAsync has finished returns null for what isn't there yet.
 */
#include "battle/rules/projectiles/ProjectilesResources.h"

#include "engine/log/Log.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("ProjectilesResources");

engine::Task<> ProjectilesResources::LoadAsync() {
  for (const auto& row : _projectilesRepository.GetAllData()) {
    // Each load is awaited before the next begins. Load checks the map first and fills it last, so
    // parallel loads could fetch a shared name twice.
    engine::Task<> visual = Load(row->VisualName, _visuals, row->Id);
    co_await visual;
    engine::Task<> impact = Load(row->ImpactFxName, _impacts, row->Id);
    co_await impact;
    engine::Task<> decal = Load(row->DecalName, _decals, row->Id);
    co_await decal;
    engine::Task<> effect = Load(row->EffectFxName, _effects, row->Id);
    co_await effect;
    engine::Task<> trail = Load(row->TrailFxName, _trails, row->Id);
    co_await trail;
  }
}

template <class T>
engine::Task<> ProjectilesResources::Load(const std::string& name, Assets<T>& assets, int32_t projectileId) {
  // An empty name means that the row has no such asset.
  if (name.empty() || assets.contains(name)) co_return;
  engine::AssetHandle<T> asset = engine::AssetService::Current().Load<T>(name);
  co_await asset.Finished();
  if (asset.IsSucceeded()) {
    // Only successful loads are stored, so Find can use the result without checking. A failed name
    // is tried and reported again for the next row that has it.
    assets.emplace(name, std::move(asset));
  } else {
    kLog.Error("Can't load resource {ResourceName} for projectile: {ProjectileId}", name, projectileId);
  }
}

template <class T>
const T* ProjectilesResources::Find(int32_t projectileDataId, std::string ProjectileData::*name,
                                    const Assets<T>& assets) const {
  const ProjectileData* row = _projectilesRepository.TryGetData(projectileDataId);
  // An unknown row and a missing asset both end up as end(), and so as null.
  const auto found = row ? assets.find(row->*name) : assets.end();
  return found == assets.end() ? nullptr : found->second.Result().Get();
}
const engine::SceneObject* ProjectilesResources::FindTemplate(int32_t projectileDataId,
                                                              std::string ProjectileData::*name,
                                                              const Assets<engine::Template>& assets) const {
  const auto* found = Find(projectileDataId, name, assets);
  // The object belongs to the loaded template, so it lives only as long as the asset held in the
  // map.
  return found ? &found->Root() : nullptr;
}

const ImpactFxContainer* ProjectilesResources::GetImpactFxContainer(int32_t projectileDataId) const {
  return Find(projectileDataId, &ProjectileData::ImpactFxName, _impacts);
}
const engine::SceneObject* ProjectilesResources::GetDecal(int32_t projectileDataId) const {
  return FindTemplate(projectileDataId, &ProjectileData::DecalName, _decals);
}
const engine::SceneObject* ProjectilesResources::GetEffectFx(int32_t projectileDataId) const {
  return FindTemplate(projectileDataId, &ProjectileData::EffectFxName, _effects);
}
const engine::SceneObject* ProjectilesResources::GetTrailFx(int32_t projectileDataId) const {
  return FindTemplate(projectileDataId, &ProjectileData::TrailFxName, _trails);
}

}  // namespace battle
