#pragma once

#include <memory>
#include <vector>

#include "battle/stage/animation/AnimatorParameterIds.h"
#include "engine/assets/AssetService.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "items/equipment/Equipment.h"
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
namespace ui {

// The small world of the global map, which replaces the shelter on the screen: a landscape from above, in which the
// raid's locations are marked, with armed figures as decoration.
class GlobalMapFakeManager final : public engine::Component,
                                   public engine::IInjectable,
                                   public GlobalMapFakeController::IDataProvider {
 public:
  ENGINE_TYPE(GlobalMapFakeManager)

  // Sets the screen over the map. Call it before InjectFrom.
  void SetExternalUiController(GlobalMapFakeController& controller) { _globalMapUiController = &controller; }
  void InjectFrom(engine::Scope& scope) override;
  // Call it once; ended by Shutdown. Creates the figures and loads the missions over several frames.
  void Initialize();
  void Shutdown();
  const engine::Task<>& InitializationTask() const { return _initializationTask; }

  bool IsVisible() const;
  void SetVisible(bool value);
  bool CanBecomeInvisible() const;
  void ResetCameraPosition();

  int32_t CurrentUnitsCount() const override;
  int32_t MaxUnitsCount() const override;
  int32_t GetUnitsCount() const override { return static_cast<int32_t>(_unitDescriptions.size()); }
  engine::Vec3 GetUnitPosition(int32_t index) const override;
  const UnitDescription& GetUnitDescription(int32_t index) const override;
  const std::vector<meta::GlobalMapLocation>& GetLocations() const override;
  engine::Transform& GetLocationsRoot() const override { return *_locationsRoot; }
  float GetDeployEstimatedTime() const override;

  void OnUpdate() override;

 private:
  struct Unit {
    engine::Ref<engine::SceneObject> Figure;
    engine::Ref<engine::Animator> Animator;
    std::vector<engine::Ref<engine::SceneObject>> Weapons;  // in the figure's hands and on its body
    std::unique_ptr<items::Equipment> Equipment;
    const items::Item* ActiveWeapon = nullptr;
    int32_t AimingType = 0;
    double AimingTypeChangeTime = 0;  // seconds since the scene was loaded
  };

  engine::Task<> Load();
  engine::Task<> CreateUnit(size_t index);
  engine::Task<> LoadWeapon(size_t index, const items::Item* weapon);
  void UpdateAnimator(const Unit& unit) const;
  void FitCamera() const;

  engine::Ref<engine::Camera> _camera;
  engine::Ref<engine::SceneObject> _light;  // also contains the fog and the sky of the map
  engine::Ref<engine::Transform> _locationsRoot;
  engine::AssetRef<engine::Template> _unitTemplate;
  std::vector<engine::Ref<engine::Transform>> _unitPoints;
  engine::Ref<engine::BoxCollider> _cameraBounds;
  bool _autoDisableOnStart = true;

  engine::Ref<GlobalMapFakeController> _globalMapUiController;
  battle::ICameraManager* _cameraManager = nullptr;
  battle::GlobalMapManager* _globalMapManager = nullptr;
  battle::AnimatorParameterIds _animatorParameterIds;
  engine::Vec3 _cameraDefaultPosition;
  float _cameraDefaultFieldOfView = 0;  // degrees, on wide screens
  engine::Task<> _initializationTask;
  std::vector<UnitDescription> _unitDescriptions;
  std::vector<Unit> _units;
};

}  // namespace ui
