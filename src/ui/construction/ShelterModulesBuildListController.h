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

// The list of all that can be built. Choosing a level of a module opens it, unless a guideline wants the player to
// choose another one.
class ShelterModulesBuildListController final : public GenericController<BaseView>,
                                                public battle::IQuestUiElementGuidelineController {
 public:
  ENGINE_TYPE(ShelterModulesBuildListController)
  // Opens the level; false when it can't be opened now.
  using OnModuleSelected = std::function<bool(const meta::ModuleLeveledId& module)>;

  void InjectFrom(engine::Scope& scope) override;
  // The context stays until Shutdown.
  void InitializeFrom(const meta::AccountContext& accountContext, OnModuleSelected onModuleSelected);
  void Shutdown();

  // Only these modules, or all of them. Modules that are shown already get their present state.
  void UpdateWithDisplayList(std::span<const core::UniqueId> moduleDisplayList);
  void ShowAllModules();
  // As if the player had chosen the next level.
  void SelectModuleForBuildOrUpgrade(const core::UniqueId& moduleFoundationId);

  void SetVisible(bool value) override;
  using AbstractController::SetVisible;

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager*) override {}
  engine::SceneObject* GetElementObject() override { return &Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override;
  void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) override;

 private:
  using ModuleGuidelineMapper = GuidelineMapper<meta::ModuleLeveledId, meta::ModuleLeveledId, ModuleInListViewData>;

  // From InitializeFrom to Shutdown. What comes later uses what comes before.
  struct List {
    std::shared_ptr<ModuleInListMap> ModulesMap;  // of all levels of accounts
    ModulesLevelsListViewData ViewData;
    std::shared_ptr<ModuleInListMapper> ModuleMapper;
    std::shared_ptr<ModuleGuidelineMapper> GuidelineMapper;
    std::vector<core::UniqueId> FoundationIds;  // that are listed
    engine::Subscription Selections;
  };
  std::shared_ptr<BuildModuleLevelMapper::ModuleMapper> MakeModuleMapper(const meta::AccountContext& accountContext);

  void UpdateWithModules(const meta::IShelterModuleFoundationDataRepository::Rows& modules);
  void RefreshAllModules();
  void SelectModule(const meta::ModuleLeveledId& module);
  bool TryOpen(const meta::ModuleLeveledId& module);

  static std::optional<meta::ModuleLeveledId> GetModuleFromNotification(
      const meta::AbstractQuestGuidelineNotificationData& notification);
  // Whether the guideline wants this level to be chosen. If it has to be followed, nothing else can be touched then.
  bool HasModuleGuideline(const meta::ModuleLeveledId& module) const;

  engine::Ref<ModulesListView> _modulesListView;
  engine::Ref<PlayerLevelView> _playerLevelView;
  int32_t _maxItemsCount = 0;  // recipes that an entry shows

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
