#pragma once

#include <cstdint>
#include <string>

#include "core/data/MultiObjectDataRepository.h"
#include "engine/types/TypeInfo.h"

namespace battle {

// The effects of a kind of projectile: addresses of assets, empty for missing ones.
struct ProjectileData {
  ENGINE_RECORD(ProjectileData)
  int32_t Id = 0;            // 0 to 255
  std::string VisualName;    // of a thrown projectile
  std::string ImpactFxName;  // effects and decals for each surface
  std::string DecalName;     // for surfaces without a decal in the ImpactFx
  std::string EffectFxName;  // of the explosion
  std::string TrailFxName;   // of a bullet

  int32_t GetId() const { return Id; }
};
using IProjectileDataRepository = core::IMultiObjectDataRepository<ProjectileData, int32_t>;

class ProjectileDataRepository final : public core::MultiObjectDataRepository<ProjectileData, int32_t> {
 public:
  std::string_view FilePath() const override { return "projectiles.json"; }
};

}  // namespace battle
