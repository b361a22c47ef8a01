/*
 * Finds the effects for a hit from the material of the surface, and readies the templates behind
 * them for the pool. The entries are settings of an asset, with a default for materials that have
 * none.
 */
#include "battle/rules/projectiles/ImpactFxContainer.h"

#include <algorithm>

#include "battle/stage/scene/ObjectsPool.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<ImpactFx::VisualRotationType>& t) {
  t.Value("Direction", ImpactFx::VisualRotationType::Direction);
  t.Value("SurfaceNormal", ImpactFx::VisualRotationType::SurfaceNormal);
}
void ImpactFx::Describe(engine::TypeBuilder<ImpactFx>& t) {
  t.Field("Visual", &ImpactFx::Visual);
  t.Field("VisualRotation", &ImpactFx::VisualRotation);
  t.Field("Sound", &ImpactFx::Sound);
  t.Field("Decal", &ImpactFx::Decal);
}
void ImpactFxContainer::Data::Describe(engine::TypeBuilder<Data>& t) {
  t.Field("MaterialType", &Data::MaterialType);
  t.Field("Fx", &Data::Fx);
}
void ImpactFxContainer::Describe(engine::TypeBuilder<ImpactFxContainer>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("_poolSize", &ImpactFxContainer::_poolSize);
  t.Field("_defaultFx", &ImpactFxContainer::_defaultFx);
  t.Field("_data", &ImpactFxContainer::_data);
}

// The first entry with the material wins; later ones for the same material are never returned. The
// reference points into this asset, so it mustn't outlive it.
const ImpactFx& ImpactFxContainer::GetFxFor(int32_t materialType) const {
  const auto found = std::ranges::find(_data, materialType, &Data::MaterialType);
  return found == _data.end() ? _defaultFx : found->Fx;
}

void ImpactFxContainer::PrepareFxForPooling(ObjectsPool& pool) const {
  const auto prepare = [&](const ImpactFx& fx) {
    // Sounds are left out because they are played from the template itself and need no instance.
    if (fx.Visual) pool.Prepare(fx.Visual->Root(), _poolSize);
    if (fx.Decal) pool.Prepare(fx.Decal->Root());
  };
  prepare(_defaultFx);
  for (const Data& data : _data) prepare(data.Fx);
}

}  // namespace battle
