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

// Hides the areas of the map that can't be seen from where its target is. It knows those, and their volumes, that the
// scenes have when it starts. All areas stay as they are until the target enters its first volume.
class AreaVisibilityManager final : public engine::IStartable, public engine::ILateTickable {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Without one, what is seen stays as it is.
  void SetTarget(PositionProviderPtr targetPositionProvider) {
    _targetPositionProvider = std::move(targetPositionProvider);
  }
  void ResetVisibility();  // shows all
  bool HasChangesInThisUpdate() const { return _hasChangesInThisUpdate; }

  void Start() override;
  void LateTick() override;

 private:
  struct VisibilityVolume {
    engine::Ref<VisibilityVolumeAuthoring> Authoring;
    engine::Aabb Bounds;
    bool IsActive = false;    // the target is inside
    bool HasChanged = false;  // just now
  };
  using Areas = std::vector<engine::Ref<Area>>;

  void ApplyVolumes();

  Areas _areas;
  std::vector<VisibilityVolume> _visibilityVolumes;
  PositionProviderPtr _targetPositionProvider;
  bool _hasChangesInThisUpdate = false;
  bool _firstRun = true;
  Areas _toEnable;  // these two only within ApplyVolumes
  Areas _toDisable;
};

}  // namespace battle
