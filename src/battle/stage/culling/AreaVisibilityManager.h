#pragma once

#include <vector>

#include "battle/stage/effects/PositionProviders.h"
#include "engine/math/Types.h"
#include "engine/scene/Ref.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class Area;
class VisibilityVolumeAuthoring;

// Hides the areas of the map that aren't visible from the target's position. Knows the areas and volumes of the scenes
// that are loaded at its start. All areas stay visible until the target enters its first volume.
class AreaVisibilityManager final : public engine::IStartable, public engine::ILateTickable {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Without a target, the visibility of areas doesn't change.
  void SetTarget(PositionProviderPtr targetPositionProvider) {
    _targetPositionProvider = std::move(targetPositionProvider);
  }
  void ResetVisibility();  // shows all areas
  bool HasChangesInThisUpdate() const { return _hasChangesInThisUpdate; }

  void Start() override;
  void LateTick() override;

 private:
  struct VisibilityVolume {
    engine::Ref<VisibilityVolumeAuthoring> Authoring;
    engine::Aabb Bounds;
    bool IsActive = false;    // the target is inside
    bool HasChanged = false;  // in this update
  };
  using Areas = std::vector<engine::Ref<Area>>;

  void ApplyVolumes();

  Areas _areas;
  std::vector<VisibilityVolume> _visibilityVolumes;
  PositionProviderPtr _targetPositionProvider;
  bool _hasChangesInThisUpdate = false;
  bool _firstRun = true;
  Areas _toEnable;  // this and the next are only used within ApplyVolumes
  Areas _toDisable;
};

}  // namespace battle
