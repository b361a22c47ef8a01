#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "ui/construction/ModulesListMappers.h"
#include "ui/construction/ModulesListView.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}
namespace meta {
class Account;
class AccountContext;
}  // namespace meta

namespace ui {

class PlayerLevelView;
class QuestGuidelineManager;

// The list of all modules that can be built. Selecting a level of a module opens the level's page, unless a guideline
// tells the player to select another one.
class ShelterModulesBuildListController final : public GenericController<BaseView>,
                                                public battle::IQuestUiElementGuidelineController {
 public:
  ENGINE_TYPE(ShelterModulesBuildListController)
  // Opens the page of the level. Returns false if it can't be opened now.
  using OnModuleSelected = std::function<bool(const meta::ModuleLeveledId& module)>;

  void InjectFrom(engine::Scope& scope) override;
  // The context has to stay valid until Shutdown.
  void InitializeFrom(const meta::AccountContext& accountContext, OnModuleSelected onModuleSelected);
  void Shutdown();

  // Lists only these modules, or all if there are no ids. Modules that were listed before get their current state.
  void UpdateWithDisplayList(std::span<const core::UniqueId> moduleDisplayList);
  void ShowAllModules();
  // Selects the next level of the module, as a tap does.
  void SelectModuleForBuildOrUpgrade(const core::UniqueId& moduleFoundationId);

  void SetVisible(bool value) override;
  using AbstractController::SetVisible;

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager*) override {}
  engine::SceneObject* GetElementObject() override { return &Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override;
  void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) override;

 private:
  using ModuleGuidelineMapper = GuidelineMapper<meta::ModuleLeveledId, meta::ModuleLeveledId, ModuleInListViewData>;

  // Exists from InitializeFrom to Shutdown. Later members use earlier ones.
  struct List {
    std::shared_ptr<ModuleInListMap> ModulesMap;  // the modules' levels, for all account levels
    ModulesLevelsListViewData ViewData;
    std::shared_ptr<ModuleInListMapper> ModuleMapper;
    std::shared_ptr<ModuleGuidelineMapper> GuidelineMapper;
    std::vector<core::UniqueId> FoundationIds;  // the listed modules
    engine::Subscription Selections;
  };
  std::shared_ptr<BuildModuleLevelMapper::ModuleMapper> MakeModuleMapper(const meta::AccountContext& accountContext);

  void UpdateWithModules(const meta::IShelterModuleFoundationDataRepository::Rows& modules);
  void RefreshAllModules();
  void SelectModule(const meta::ModuleLeveledId& module);
  bool TryOpen(const meta::ModuleLeveledId& module);

  static std::optional<meta::ModuleLeveledId> GetModuleFromNotification(
      const meta::AbstractQuestGuidelineNotificationData& notification);
  // Whether a guideline points at this level. If the guideline is mandatory, the player can't touch anything else.
  bool HasModuleGuideline(const meta::ModuleLeveledId& module) const;

  engine::Ref<ModulesListView> _modulesListView;
  engine::Ref<PlayerLevelView> _playerLevelView;
  int32_t _maxItemsCount = 0;  // the number of recipes that an entry shows

  meta::ShelterModulesManager* _shelterModulesManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  const meta::IShelterModuleFoundationDataRepository* _shelterModuleFoundationDataRepository = nullptr;
  meta::ICraftInfoProvider* _craftManager = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;

  const meta::Account* _account = nullptr;
  OnModuleSelected _onModuleSelected;
  std::unique_ptr<List> _list;
};

}  // namespace ui
