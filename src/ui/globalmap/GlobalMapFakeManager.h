#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "ui/globalmap/GlobalMapFakeController.h"
#include "ui/globalmap/UnitDescription.h"

namespace battle {
class GlobalMapManager;
class ICameraManager;
}  // namespace battle
namespace engine {
class Animator;
class BoxCollider;
class Camera;
}  // namespace engine
namespace items {
class Equipment;
class Item;
}  // namespace items

namespace ui {

// The small world of the global map, which takes the place of the shelter on the screen: a landscape from above, on
// which the raid's locations are marked, and armed figures that only decorate it.
class GlobalMapFakeManager final : public engine::Component,
                                   public engine::IInjectable,
                                   public GlobalMapFakeController::IDataProvider {
 public:
  ENGINE_TYPE(GlobalMapFakeManager)

  // The screen over it, before InjectFrom.
  void SetExternalUiController(GlobalMapFakeController& controller) { _globalMapUiController = &controller; }
  void InjectFrom(engine::Scope& scope) override;
  // Once, until Shutdown. Creates the figures and loads the missions by and by.
  void Initialize();
  void Shutdown();
  bool IsInitialized() const { return _initialized; }
  const engine::Task<>& InitializationTask() const { return _initializationTask; }

  bool IsVisible() const;
  void SetVisible(bool value);
  bool CanBecomeInvisible() const;
  void SetCameraAndLightEnabled(bool value);
  void ResetCameraPosition();

  int32_t CurrentUnitsCount() const override;
  int32_t MaxUnitsCount() const override;
  int32_t GetUnitsCount() const override { return static_cast<int32_t>(_unitDescriptions.size()); }
  engine::Vec3 GetUnitPosition(int32_t index) const override;
  const UnitDescription& GetUnitDescription(int32_t index) const override;
  engine::Transform& GetLocationsRoot() const override;
  float GetDeployEstimatedTime() const override;
};

}  // namespace ui
