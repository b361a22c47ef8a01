#pragma once

#include <memory>

#include "engine/locale/LocalizedString.h"
#include "ui/construction/ModulesListViewData.h"
#include "ui/controllers/Bindings.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/framework/style/GenericSwitcher.h"

namespace ui {

// The list of all modules that can be built, grouped by the account level that they require.
class ModulesListView final : public BoundView<ModulesLevelsListViewData> {
 public:
  ENGINE_TYPE(ModulesListView)

  // Call it once the list is laid out. Ignores modules that aren't shown.
  void ScrollTo(const ModuleInListViewData& module) const;

 private:
  void Initialize(ModulesLevelsListViewData& viewData) override;
  void Cleanup(ModulesLevelsListViewData& viewData) override;

  engine::Ref<ScrollViewAutoScrollTo> _autoScrollTo;
  GenericListView _modulesList;
};

// One account level of the list.
class LevelInListView final : public BoundView<ModulesLevelUnlockViewData> {
 public:
  ENGINE_TYPE(LevelInListView)

  enum class ModuleListLevelStyle { NotAvailable = 0, Available = 1 };

 private:
  void Initialize(ModulesLevelUnlockViewData& viewData) override;
  void Cleanup(ModulesLevelUnlockViewData& viewData) override;

  UiStyleGroupConfig<ModuleListLevelStyle> _styles;
  engine::Ref<engine::Label> _levelView;
  GenericListView _modulesList;
  engine::Subscription _levelChanges;
  engine::Subscription _availableChanges;
};
void Describe(engine::TypeBuilder<LevelInListView::ModuleListLevelStyle>& t);

// One level of a module in the list.
class ModuleLevelView final : public BoundView<ModuleInListViewData> {
 public:
  ENGINE_TYPE(ModuleLevelView)

  enum class ModuleViewState {
    Locked = 0,
    LockedSelected = 1,
    CanBeBuild = 2,
    CanBeBuildSelected = 3,
    Normal = 4,
    NormalSelected = 5,
    BuildingInProgress = 6,
    BuildingInProgressSelected = 7
  };

  void OnCreate() override;

 private:
  void Initialize(ModuleInListViewData& moduleInList) override;
  void Cleanup(ModuleInListViewData& moduleInList) override;
  void UpdateState();
  void UpdateModuleName(const ModuleInListViewData::LeveledName& name) const;

  BaseViewBinding _alertView;
  BaseViewBinding _guidelineView;
  SpriteBinding _icon;
  GenericSwitcher<ModuleViewState> _stateSwitcher;
  ButtonBinding _selectButton;
  engine::Ref<engine::LocalizedText> _titleLocalizeEvent;  // with {module-name} and {module-level}
  engine::LocalizedString _levelLocalizedString;           // the text for {module-level}; contains the number
  UiStyleGroupConfig<ModuleViewState> _uiStyleGroupConfig;
  engine::Ref<AbstractSwitcher> _timerSwitcher;
  TimerBinding _countdownController;
  GenericListView _itemsList;

  const std::shared_ptr<engine::LocalizedString> _nameLocalizedString = std::make_shared<engine::LocalizedString>();
  const std::shared_ptr<engine::IntVariable> _levelValueVariable = std::make_shared<engine::IntVariable>();
  engine::Subscription _nameChanges;
  engine::Subscription _stateChanges;
  engine::Subscription _selectedChanges;
};
void Describe(engine::TypeBuilder<ModuleLevelView::ModuleViewState>& t);

}  // namespace ui
