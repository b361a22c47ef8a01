/*
 * Connects the buttons of the shelter's view to one events handler, and gives the tab buttons
 * their look by the answers of this handler. InitializeFrom stores the handler before it adds the
 * click callbacks that use it. UpdateButtonStates asks the handler anew at each call and keeps no
 * answers, so it has to be called again after a change. Shutdown removes the callbacks before it
 * clears the handler.
 */
#include "ui/shelter/ShelterHudView.h"

#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void Describe(engine::TypeBuilder<ShelterHudView::TabState>& t) {
  using State = ShelterHudView::TabState;
  t.Value("Normal", State::Normal).Value("Locked", State::Locked).Value("Alert", State::Alert);
}

void ShelterHudView::Describe(engine::TypeBuilder<ShelterHudView>& t) {
  t.Base<BaseView>();
  t.Field("_tabs", &ShelterHudView::_tabs);
  t.Field("_playButton", &ShelterHudView::_playButton);
  t.Field("_settingsButton", &ShelterHudView::_settingsButton);
  t.Field("_buttonStylePreset", &ShelterHudView::_buttonStylePreset);
  t.Field("_questGuidelineUiElements", &ShelterHudView::_questGuidelineUiElements);
}

void ShelterHudView::ButtonSetting::Describe(engine::TypeBuilder<ButtonSetting>& t) {
  t.Field("TabId", &ButtonSetting::TabId);
  t.Field("Button", &ButtonSetting::Button);
  t.Field("Lock", &ButtonSetting::Lock);
  t.Field("IgnoreStyleChange", &ButtonSetting::IgnoreStyleChange);
}

void ShelterHudView::InitializeFrom(IEventsHandler& eventsHandler) {
  _eventsHandler = &eventsHandler;
  _playButton->OnClick().Add(this, [this] { _eventsHandler->OnDeployClick(); });
  _settingsButton->OnClick().Add(this, [this] { _eventsHandler->OnSettingsClick(); });
  for (const ButtonSetting& tab : _tabs) {
    // Decides once whether the tab has a button. UpdateButtonStates later changes only the look.
    tab.Button->SetVisible(eventsHandler.HasTab(tab.TabId));
    // Copies the id, so the callback doesn't depend on the element of _tabs.
    tab.Button->OnClick().Add(this, [this, tabId = tab.TabId] { _eventsHandler->OnTabClick(tabId); });
  }
}

void ShelterHudView::Shutdown() {
  _playButton->OnClick().Remove(this);
  _settingsButton->OnClick().Remove(this);
  for (const ButtonSetting& tab : _tabs) tab.Button->OnClick().Remove(this);
  _eventsHandler = nullptr;
}

void ShelterHudView::UpdateButtonStates() const {
  // Without a handler, as before InitializeFrom or after Shutdown, the buttons keep their look.
  if (!_eventsHandler) return;
  for (const ButtonSetting& tab : _tabs) {
    if (tab.IgnoreStyleChange || !_eventsHandler->HasTab(tab.TabId)) continue;
    // Locked goes before Alert: a tab that isn't available shows its lock, and HasAlert isn't
    // asked.
    if (!_eventsHandler->IsAvailable(tab.TabId)) {
      SetButtonAlertState(tab, TabState::Locked);
    } else {
      SetButtonAlertState(tab, _eventsHandler->HasAlert(tab.TabId) ? TabState::Alert : TabState::Normal);
    }
  }
}

void ShelterHudView::SetButtonAlertState(const ButtonSetting& tab, TabState state) const {
  tab.Lock->SetVisible(state == TabState::Locked);
  tab.Button->SetStylePreset(_buttonStylePreset.GetValue(state));
  tab.Button->SetAlertVisible(state == TabState::Alert);
}

}  // namespace ui
