/*
 * Describes the record of a kind of projectile to the type system, where each field goes by the
 * same name as in the C++ struct.
 */
#include "battle/rules/projectiles/ProjectileData.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void ProjectileData::Describe(engine::TypeBuilder<ProjectileData>& t) {
  t.Field("Id", &ProjectileData::Id);
  t.Field("VisualName", &ProjectileData::VisualName);
  t.Field("ImpactFxName", &ProjectileData::ImpactFxName);
  t.Field("DecalName", &ProjectileData::DecalName);
  t.Field("EffectFxName", &ProjectileData::EffectFxName);
  t.Field("TrailFxName", &ProjectileData::TrailFxName);
}

}  // namespace battle
