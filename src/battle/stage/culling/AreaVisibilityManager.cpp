/*
 * Switches areas of the map on and off as the target enters and leaves volumes. Start collects the
 * areas and volumes, LateTick compares the target's position with each volume's bounds, and
 * ApplyVolumes turns the result into two lists, but only when some volume was entered or left. The
 * state of each volume carries over between updates.
 */
#include "battle/stage/culling/AreaVisibilityManager.h"

#include <algorithm>

#include "battle/stage/culling/AreaVisibility.h"
#include "core/config/ConfigVarManager.h"
#include "engine/scene/Scenes.h"

namespace battle {

using CombinationType = VisibilityVolumeAuthoring::CombinationType;

// RegisterConfigVars has to run before the first LateTick, which reads this without a test.
static core::ConfigVar* _enableAreaVisibility;

void AreaVisibilityManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_enableAreaVisibility, {"graphics.enable_area_visibility", "true", "Enable area visibility"});
}

static void SetVisible(const std::vector<engine::Ref<Area>>& areas, bool visible) {
  for (const engine::Ref<Area>& area : areas)
    if (area) area->SetVisible(visible);
}

void AreaVisibilityManager::Start() {
  _areas.clear();
  for (Area* area : engine::FindAllInScenes<Area>(engine::Search::All)) _areas.emplace_back(area);
  _visibilityVolumes.clear();
  // The bounds are computed once here, so a volume that moves later keeps its old bounds.
  for (auto* authoring : engine::FindAllInScenes<VisibilityVolumeAuthoring>(engine::Search::All))
    _visibilityVolumes.push_back({authoring, authoring->GetAabb()});
  _firstRun = true;
}

void AreaVisibilityManager::ResetVisibility() {
  SetVisible(_areas, true);
}

void AreaVisibilityManager::LateTick() {
  // Cleared before the early return, so that without a position no old change is reported.
  _hasChangesInThisUpdate = false;
  engine::Vec3 position;
  if (!_enableAreaVisibility->BoolValue() || !_targetPositionProvider ||
      !_targetPositionProvider->TryRetrievePosition(position))
    return;
  for (VisibilityVolume& volume : _visibilityVolumes) {
    const bool wasActive = std::exchange(volume.IsActive, volume.Bounds.Contains(position));
    volume.HasChanged = volume.IsActive != wasActive;
    _hasChangesInThisUpdate |= volume.HasChanged;
  }
  if (_hasChangesInThisUpdate) ApplyVolumes();
}

void AreaVisibilityManager::ApplyVolumes() {
  // An Override volume without areas doesn't count, or entering it would hide everything.
  const auto isOverriding = [](const VisibilityVolume& volume) {
    const VisibilityVolumeAuthoring* authoring = volume.Authoring.Get();
    return authoring && authoring->Combination() == CombinationType::Override && !authoring->VisibleAreas().empty();
  };
  const bool isOverridden = std::ranges::any_of(
      _visibilityVolumes, [&](const VisibilityVolume& volume) { return volume.IsActive && isOverriding(volume); });
  _toEnable.clear();
  _toDisable.clear();
  // Until now all areas were visible, so the first change has to hide all that no active volume
  // shows. Later changes only need the areas of volumes that are active or were just left.
  if (std::exchange(_firstRun, false)) _toDisable = _areas;
  for (const VisibilityVolume& volume : _visibilityVolumes) {
    const VisibilityVolumeAuthoring* authoring = volume.Authoring.Get();
    if (!authoring || (!volume.IsActive && !volume.HasChanged)) continue;
    // If Merge {A, B} and Override {B, C} are both active, A and B go to the disabled list and B
    // and C to the enabled one. B is then removed from the first, so A is hidden and B and C are
    // shown.
    Areas& areas = volume.IsActive && isOverriding(volume) == isOverridden ? _toEnable : _toDisable;
    areas.insert(areas.end(), authoring->VisibleAreas().begin(), authoring->VisibleAreas().end());
  }
  // Areas that stay visible aren't disabled in between: that would restart the objects in them.
  std::erase_if(_toDisable, [this](const engine::Ref<Area>& area) { return std::ranges::count(_toEnable, area) > 0; });
  SetVisible(_toDisable, false);
  SetVisible(_toEnable, true);
}

}  // namespace battle
