/*
 * Fills the head of a module page from one Data value and routes the upgrade button to the owner's
 * callback. The title is a template whose name and level are shared variables, so template, name
 * and level can each change separately. The callback is connected to the button while the view is
 * enabled and taken away when it is disabled.
 */
#include "ui/construction/ShelterModuleView.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/ui/Label.h"
#include "ui/construction/UpgradeButtonWidgetController.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

using core::LocalizationUtils::CopyFrom;

void ShelterModuleView::Describe(engine::TypeBuilder<ShelterModuleView>& t) {
  using Self = ShelterModuleView;
  t.Base<BaseView>();
  t.Field("_icon", &Self::_icon);
  t.Field("_moduleName", &Self::_moduleName);
  t.Field("_moduleDescription", &Self::_moduleDescription);
  t.Field("_upgradeButton", &Self::_upgradeButton);
  t.Field("_upgradeButtonRect", &Self::_upgradeButtonRect);
  t.Field("_upgradeViewStyleConfig", &Self::_upgradeViewStyleConfig);
}

void ShelterModuleView::OnCreate() {
  engine::VariableList& variables = _moduleName->GetString().Variables();
  variables.Set("module-level", _moduleLevelVariable);
  variables.Set("module-name", _moduleNameVariable);
}

void ShelterModuleView::InitializeFrom(const Data& data) {
  SetIcon(data.IconAtlasName, data.IconSpriteName);
  SetNameTemplate(data.ModuleNameTemplate);
  SetName(data.ModuleName);
  SetLevel(data.CurrentLevel);
  SetCanBeUpgraded(data.CanBeUpgraded);
  SetUpgradeButtonVisible(data.UpgradeButtonVisible);
  SetDescription(data.ModuleDescription);
  if (UpgradeButtonWidgetController* button = _upgradeButton.Get()) {
    // The button is about the next level: a page for level 2 gives it 3. The Ref may be empty, in
    // which case the page has no button to fill.
    button->SetupModuleLevel(data.CurrentLevel + 1);
    // SetCanBeUpgraded above changes the page's style alone, so the button has to be told
    // separately.
    button->SetModuleCanBeUpgraded(data.CanBeUpgraded);
    button->SetWillBeReadyAtUtc(data.WillBeReadyAtUtc);
  }
}

void ShelterModuleView::SetNameTemplate(const core::LocalizedReference& moduleName) {
  engine::LocalizedString& title = _moduleName->GetString();
  // The title's own text is saved on the first call, before anything replaces it; later calls must
  // not overwrite the saved copy with a custom template.
  if (!_defaultNameTemplate) _defaultNameTemplate = title;
  if (moduleName.IsEmpty())
    title.SetReference(_defaultNameTemplate->Table(), _defaultNameTemplate->Entry());
  else
    CopyFrom(title, moduleName);
}

void ShelterModuleView::SetName(const core::LocalizedReference& moduleName) const {
  CopyFrom(*_moduleNameVariable, moduleName);
}

void ShelterModuleView::SetUpgradeButtonVisible(bool visible) const {
  if (BaseView* block = _upgradeButtonRect.Get()) block->SetVisible(visible);
}

void ShelterModuleView::SetDescription(const core::LocalizedReference& moduleDescription) const {
  CopyFrom(_moduleDescription->GetString(), moduleDescription);
}

void ShelterModuleView::SetIcon(const std::string& atlasName, const std::string& spriteName) const {
  if (AssetImageController* icon = _icon.Get()) icon->InitializeFrom(atlasName, spriteName);
}

void ShelterModuleView::SetUpgradeCallback(std::function<void()> upgradeCallback) {
  _upgradeCallback = std::move(upgradeCallback);
  // The button holds its own copy of the callback, so an enabled view must hand over the new one
  // now. A disabled view leaves that to OnEnable.
  if (IsActiveAndEnabled()) ConnectUpgradeButton(true);
}

void ShelterModuleView::ConnectUpgradeButton(bool connected) const {
  if (UpgradeButtonWidgetController* button = _upgradeButton.Get())
    button->SetOnClickCallback(connected ? _upgradeCallback : std::function<void()>());
}

}  // namespace ui
