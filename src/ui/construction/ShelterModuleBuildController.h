#pragma once

#include <functional>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "items/model/Item.h"
#include "ui/construction/ShelterModuleBuildView.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}
namespace items {
class IAccountItemsProvider;
}
namespace meta {
class ICraftInfoProvider;
class ShelterModulesManager;
}  // namespace meta

namespace ui {

class IUiItemsManager;
class MultipleItemsSelectionController;
class UiManager;

// Builds one level of a module: the player sends the required items from the inventory, then starts the build, and sees
// the time that is left. Changes are shown with the next frame.
class ShelterModuleBuildController final : public GenericController<ShelterModuleBuildView> {
 public:
  ENGINE_TYPE(ShelterModuleBuildController)

  void InjectFrom(engine::Scope& scope) override;
  // All arguments have to stay valid until Shutdown.
  void InitializeFrom(const items::IAccountItemsProvider& itemsProvider,
                      MultipleItemsSelectionController& multipleItemsSelectionController,
                      IItemSelectionController& itemSelectionController);
  void Shutdown();

  // The data has to be the repository's own, not a copy.
  void SetModuleFoundationData(const meta::ShelterModuleFoundationData& foundationData, int32_t level);
  void SetDirty() { _isDirty = true; }
  bool UpdateViewIfDirty();

  // The callback is also called when the build is done.
  void SetOnCloseButtonClickCallback(std::function<void()> callback);
  // Whether the close button is hidden during a build. By default, it is only shown for modules that are built.
  void HideCloseButtonWhenBuilding(bool value);
  void CloseButtonAlwaysVisible(bool value);

  void OnEnable() override { UpdateViewIfDirty(); }
  void OnUpdate() override { UpdateViewIfDirty(); }

 private:
  using ModuleState = ShelterModuleBuildView::ModuleState;

  const items::ShelterModuleComponent* FindModule() const;  // null if the shelter has no such module
  std::vector<items::Item*> GatherInventoryItems() const;

  void SetupModuleView();
  ModuleState GetState(const items::ShelterModuleComponent& module) const;
  void SetupBuildButton(ModuleState state);
  void SetupCountdown(const items::ShelterModuleComponent& module,
                      const meta::ShelterModuleBuildRequirement& requirement);
  void SetupModuleBuildRequirements(const meta::ShelterModuleBuildRequirement& requirement,
                                    const items::ShelterModuleComponent& module);
  void SetupNewRecipes();
  void UpdateCloseButtonVisibility();

  void OnSendButtonClick();
  engine::Task<> SendResources(std::vector<core::UniqueId> selectedItems);
  engine::Task<> StartBuild();

  engine::LocalizedString _notMeetRequirementsMessage;
  engine::LocalizedString _notEnoughResources;

  UiManager* _uiManager = nullptr;
  meta::ShelterModulesManager* _shelterModulesManager = nullptr;
  meta::ICraftInfoProvider* _craftManager = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
  core::EventManager* _eventManager = nullptr;

  const items::IAccountItemsProvider* _itemsProvider = nullptr;
  MultipleItemsSelectionController* _multipleItemsSelectionController = nullptr;
  const meta::ShelterModuleFoundationData* _shelterModuleFoundationData = nullptr;
  int32_t _level = 0;
  bool _isDirty = false;
  bool _hideCloseButtonWhenBuilding = false;
  bool _closeButtonAlwaysVisible = false;
  std::function<void()> _closeCallback;
};

}  // namespace ui
