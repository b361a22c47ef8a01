#pragma once

#include <cstdint>
#include <string>

#include "core/data/MultiObjectDataRepository.h"
#include "engine/types/TypeInfo.h"

namespace battle {

// What a kind of projectile looks like: addresses of assets, empty for what it doesn't have.
struct ProjectileData {
  ENGINE_RECORD(ProjectileData)
  int32_t Id = 0;            // 0 to 255
  std::string VisualName;    // of a thrown one
  std::string ImpactFxName;  // effects and decals for each surface
  std::string DecalName;     // for surfaces that have none there
  std::string EffectFxName;  // of its explosion
  std::string TrailFxName;   // of a bullet

  int32_t GetId() const { return Id; }
};
using IProjectileDataRepository = core::IMultiObjectDataRepository<ProjectileData, int32_t>;

class ProjectileDataRepository final : public core::MultiObjectDataRepository<ProjectileData, int32_t> {
 public:
  std::string_view FilePath() const override { return "projectiles.json"; }
};

}  // namespace battle
