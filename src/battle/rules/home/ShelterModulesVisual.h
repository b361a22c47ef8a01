#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "battle/rules/home/ShelterModuleVisual.h"
#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "meta/shelter/IShelterBlock.h"

namespace core {
class EventManager;
}
namespace engine {
class CommandBuffer;
class Scope;
class SceneCollider;
}  // namespace engine
namespace meta {
class IAlertNotificationManager;
class ShelterModuleChangedEventArgs;
class ShelterModuleInfoSelectedEventArgs;
class ShelterModulesManager;
class UiWindowInteractEventArgs;
}  // namespace meta

namespace battle {

// The shelter's camera for modules was switched on, or all cameras of modules were switched off.
class ShelterModuleCameraChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShelterModuleCameraChangedEventArgs)
  ShelterModuleCameraChangedEventArgs() = default;
  explicit ShelterModuleCameraChangedEventArgs(bool isActive) : IsActive(isActive) {}
  bool IsActive = false;
};

// The object that marks a module in the shelter while a quest points at the module.
struct QuestShelterModuleGuideline {
  ENGINE_RECORD(QuestShelterModuleGuideline)
  core::UniqueId ShelterModuleFoundationId;
  engine::Ref<engine::SceneObject> ShelterModuleGuideline;
};

// Shows the player's modules in the scene of his shelter. The scene consists of blocks with one or more modules. A
// block is a ruin until one of its modules is built; while the player looks at the ruin, he sees a template of the
// built block. Built blocks are outlined instead.
//
// While a screen about modules is open, the scene is seen by a camera for modules, and the selected module shows what
// its next level looks like.
class ShelterModulesVisual final : public engine::Component {
 public:
  ENGINE_TYPE(ShelterModulesVisual)

  struct DisplayGroup {
    ENGINE_RECORD(DisplayGroup)
    void SetVisible(bool value) const;
    std::vector<engine::Ref<engine::SceneObject>> HighlightGroup;  // outlined
    std::vector<engine::Ref<engine::SceneObject>> VisualGroup;     // shown and hidden
  };

  class ShelterBlock final : public meta::IShelterBlock {
   public:
    ENGINE_RECORD(ShelterBlock)

    const std::vector<core::UniqueId>& GetModuleUniqueIds() const override;
    const DisplayGroup& BlockBuildVisuals() const { return _blockBuildVisuals; }

    void SetBuilt(bool value);
    void SetHighlighted(bool value);
    void SetTemplateVisible(bool value) const;  // does nothing for built blocks
    void SetPreviewVisible(bool value) const;   // clears the rubble away while a module's preview stands there

    core::UniqueId ShelterBlockId;
    engine::Ref<engine::SceneCollider> Collider;  // where the player has to look
    std::vector<engine::Ref<ShelterModuleVisual>> ModulesVisual;
    bool IsBuilt = false;
    bool IsHighlighted = false;

   private:
    bool _alwaysBuilt = false;
    DisplayGroup _blockRuinedVisuals;
    DisplayGroup _blockTemplateVisuals;
    DisplayGroup _blockBuildVisuals;
    mutable std::vector<core::UniqueId> _modulesUniqueIds;
  };

  // Only the event manager may be missing. When several clients of a process share the scene, it shows the modules of
  // the one that came last.
  void InjectFrom(engine::Scope& scope);
  // Call it once, when the account's modules are loaded. The commands make the entities at which the player looks.
  void InitializeFrom(engine::CommandBuffer& commands);
  void Shutdown();

  // Call it in each frame with the module whose panel is open, or an empty id.
  void UpdateHighlightedBlock(const core::UniqueId& currentModule);
  ShelterModuleVisual* GetModuleVisual(const core::UniqueId& foundationUniqueId) const;

  void OnCreate() override;

 private:
  void InitializeBlockMap();
  void InitializeLevels();
  void CreateInteractiveEntities(const ShelterBlock& block, engine::CommandBuffer& commands) const;
  void UpdateBlockVisuals(ShelterBlock& block) const;
  ShelterBlock* FindBlock(const core::UniqueId& foundationId);
  int32_t GetKnownLevel(const core::UniqueId& foundationId) const;  // 0 for unknown modules

  void OnShelterModuleChanged(const meta::ShelterModuleChangedEventArgs& eventArgs);
  void OnShelterModuleSelected(const meta::ShelterModuleInfoSelectedEventArgs& eventArgs);
  void OnUiWindowInteract(const meta::UiWindowInteractEventArgs& eventArgs);
  void ActivateBaseModuleCamera();
  void DeactivateAllModuleCameras();
  void PublishCameraChanged(bool isActive) const;
  void ResetModulePreview();
  void UpdateGuidelines() const;

  engine::Ref<engine::SceneObject> _baseModuleCamera;
  std::vector<int32_t> _viewsWithModuleCameraInteraction;  // the windows during which modules have their cameras
  std::vector<ShelterBlock> _shelterBlocks;
  std::vector<engine::Ref<ShelterModuleVisual>> _modulesVisuals;  // those of all blocks
  std::vector<QuestShelterModuleGuideline> _modulesGuidelines;

  std::unordered_map<core::UniqueId, int32_t> _modulesLevel;
  core::EventManager* _eventManager = nullptr;
  meta::ShelterModulesManager* _modulesManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  core::UniqueId _lastSelectedModule;
  bool _moduleCameraInteractionActive = false;
  core::UniqueId _cameraInteractionSelectedModule;  // the module with a preview
};

}  // namespace battle
