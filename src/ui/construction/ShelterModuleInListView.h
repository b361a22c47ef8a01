/*
 * Defines the contract of a list row: the inputs an owner may set and the numbered looks they lead
 * to. The owner fills in the ids, texts and click handler, then reports state, selection, alert
 * and top level through separate setters. The row remembers these last four, so each setter can
 * work out the whole look again without asking the owner for the rest.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/locale/LocalizedString.h"
#include "engine/ui/PointerEvents.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/GenericSwitcher.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class ClipPlayer;
class LocalizedText;
}  // namespace engine

namespace ui {

class AbstractSwitcher;
class AssetImageController;
class ButtonController;
class CountdownWithProgressController;
class UpgradeButtonWidgetController;

// One module in the plain list of modules. A tap anywhere on the row selects it.
class ShelterModuleInListView final : public BaseView, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(ShelterModuleInListView)

  enum class ModuleState { Locked = 0, CanBeBuild = 1, Normal = 2, BuildingInProgress = 3, CraftSomething = 4 };
  // The look of the row. The odd values are for a selected row.
  enum class ViewState {
    // The values up to 9 follow ModuleState in order: the look is 2 * ModuleState, plus 1 when
    // selected. BuildingInProgress is 3 there, so it becomes 6 or 7 here. Keep both enums in step.
    Locked = 0,
    LockedSelected = 1,
    CanBeBuild = 2,
    CanBeBuildSelected = 3,
    Normal = 4,
    NormalSelected = 5,
    BuildingInProgress = 6,
    BuildingInProgressSelected = 7,
    CraftSomething = 8,
    CraftSomethingSelected = 9,
    // From here on the values have no ModuleState of their own; they replace the computed look. A
    // ModuleState with the value 5 would land on 10 and be taken for WithAlert.
    WithAlert = 10,
    WithAlertSelected = 11,
    MaxLevelReached = 12,
    MaxLevelReachedSelected = 13
  };

  core::UniqueId ModuleId;  // the id of the module's item
  core::UniqueId ModuleFoundationId;

  void SetName(const core::LocalizedReference& name, int32_t level) const;  // a level below 1 isn't shown
  void SetShortDescription(const core::LocalizedReference& description) const;
  void SetIcon(const std::string& atlasName, const std::string& spriteName) const;
  void SetOnClickHandler(std::function<void()> callback) { _onModuleClick = std::move(callback); }

  void SetModuleState(ModuleState state);
  void SetSelected(bool selected);
  void SetAlertVisible(bool visible);
  void SetMaxLevelReached(bool value);
  ViewState GetViewState(ModuleState moduleState, bool isSelected, bool hasAlert) const;

  void SetNextLevel(int32_t nextLevel) const;
  void SetCanBeUpgraded(bool value) const;
  // Sets the seconds that are left. With 0, the timer is hidden.
  void SetTimer(float duration);
  void PlayAlertAnimation() const;
  void SetGuidelineVisible(bool value) const;

  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
  // The kind isn't checked because Handles asks for clicks alone.
  void OnPointer(engine::PointerKind, engine::PointerEvent&) override { OnClick(); }
  void OnCreate() override;

 private:
  void OnClick() const;
  void UpdateViewState();
  void ShowTimer(bool visible) const;

  engine::Ref<AssetImageController> _icon;
  engine::Ref<BaseView> _guidelineView;
  GenericSwitcher<ViewState> _stateSwitcher;
  engine::Ref<ButtonController> _selectButton;
  engine::LocalizedString _buildButtonText;
  engine::LocalizedString _openButtonText;
  engine::Ref<UpgradeButtonWidgetController> _upgradeButton;
  engine::Ref<engine::LocalizedText> _titleLocalizeEvent;  // with {module-name} and {module-level}
  engine::Ref<engine::LocalizedText> _descriptionLocalizeEvent;
  engine::Ref<AbstractSwitcher> _selectedSwitcher;
  engine::LocalizedString _levelLocalizedString;  // the text for {module-level}; contains the number
  UiStyleGroupConfig<ViewState> _uiStyleGroupConfig;
  engine::Ref<AbstractSwitcher> _timerSwitcher;
  engine::Ref<CountdownWithProgressController> _countdownController;
  engine::Ref<engine::ClipPlayer> _alertAnimation;

  // Shared with the title's variable list. The pointers are const, but the objects aren't, which
  // is why the const method SetName can change the title.
  const std::shared_ptr<engine::LocalizedString> _nameLocalizedString = std::make_shared<engine::LocalizedString>();
  const std::shared_ptr<engine::StringVariable> _levelVariable = std::make_shared<engine::StringVariable>();
  std::function<void()> _onModuleClick;
  // These defaults aren't applied to the switchers by OnCreate; the first state setter does that.
  ModuleState _moduleState = ModuleState::Locked;
  bool _isSelected = false;
  bool _hasAlert = false;
  bool _maxLevelReached = false;
};
void Describe(engine::TypeBuilder<ShelterModuleInListView::ViewState>& t);

}  // namespace ui
