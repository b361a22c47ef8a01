/*
 * Fills a list of icon buttons from the visible social button records and asks the player to
 * confirm before a link is opened. InjectFrom wires the list data and adds the rows; the views
 * only bind to that data. A click runs from the button through SelectCommand to the list's
 * selection, and the subscription on SelectedButton calls OpenSocial. All buttons share one
 * message box configuration, so OpenSocial rewrites its name and link each time.
 */
#include "ui/lobby/SocialButtonsController.h"

#include "battle/client/services/IUiManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

namespace {

class SocialButtonMapper final : public IController<SocialButtonSetting, SocialButtonViewData> {
 public:
  void InitializeFrom(const SocialButtonSetting& setting, SocialButtonViewData& view) override {
    // The atlas goes first because the view redraws on a change of IconName and reads the atlas
    // name at that moment.
    view.IconAtlasName.OnNext(setting.IconAtlasName);
    view.IconName.OnNext(setting.IconName);
  }
  void Clear(SocialButtonViewData&) override {}
};

}  // namespace

void SocialButtonSetting::Describe(engine::TypeBuilder<SocialButtonSetting>& t) {
  t.Field("Id", &SocialButtonSetting::Id);
  t.Field("Alias", &SocialButtonSetting::Alias);
  t.Field("IconAtlasName", &SocialButtonSetting::IconAtlasName);
  t.Field("IconName", &SocialButtonSetting::IconName);
  t.Field("Uri", &SocialButtonSetting::Uri);
  t.Field("IsVisible", &SocialButtonSetting::IsVisible);
}

// --- Views

void SocialButtonView::Describe(engine::TypeBuilder<SocialButtonView>& t) {
  t.Base<BaseView>();
  t.Field("_button", &SocialButtonView::_button);
}

void SocialButtonView::Initialize(SocialButtonViewData& data) {
  // The handler keeps a reference to the data, so Cleanup has to remove it before the data goes
  // away.
  _button->OnClick().Add(this, [&data] { data.SelectCommand.OnNext(); });
  _iconChanges = data.IconName.Subscribe([this](const std::string&) { ShowIcon(); });
  // Shows a name that was set before the view was bound.
  ShowIcon();
}

void SocialButtonView::Cleanup(SocialButtonViewData&) {
  _iconChanges.End();
  if (const ButtonController* button = _button.Get()) button->OnClick().Remove(this);
}

void SocialButtonView::ShowIcon() const {
  const std::string& name = ViewData()->IconName.Value();
  // An empty name leaves the button's sprite as it is.
  if (!name.empty()) _button->SetSprite(name, ViewData()->IconAtlasName.Value());
}

void SocialButtonsListView::Describe(engine::TypeBuilder<SocialButtonsListView>& t) {
  t.Base<BaseView>();
  t.Field("_buttonsList", &SocialButtonsListView::_buttonsList);
}

// --- Controller

void SocialButtonsController::Describe(engine::TypeBuilder<SocialButtonsController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &SocialButtonsController::_view);
  t.Field("_messageConfiguration", &SocialButtonsController::_messageConfiguration);
}

void SocialButtonsController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _socialButtonsSettingsRepository);

  auto& buttons = _widgetData.SocialButtons;
  buttons.AddSelection(_widgetData.SelectedButton, {});
  buttons.AddController(std::make_shared<SocialButtonMapper>());
  _selection = _widgetData.SelectedButton.Subscribe([this](std::optional<int32_t> id) { OpenSocial(id); });
  // The variable is handed over once; later only its value changes.
  if (!_messageConfiguration.IsEmpty())
    _messageConfiguration.Message.Variables().Set("social_network_name", _socialName);
  for (const auto& setting : _socialButtonsSettingsRepository->GetAllData())
    if (setting->IsVisible) buttons.Add(*setting);
}

void SocialButtonsController::Shutdown() {
  // Ends first, so that no change of the selection while the list is cleared can open a message
  // box.
  _selection.End();
  SetVisible(false);
  _widgetData.SocialButtons.Clear();
}

void SocialButtonsController::OpenSocial(std::optional<int32_t> id) {
  // No id means that nothing is selected.
  if (!id) return;
  const SocialButtonSetting& setting = _socialButtonsSettingsRepository->GetData(*id);
  _socialName->Set(setting.Alias);
  _messageConfiguration.OpenUrlOnConfirm = setting.Uri;
  _uiManager->ShowMessageBox(_messageConfiguration, {});
}

}  // namespace ui
