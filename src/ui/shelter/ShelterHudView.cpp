#include "ui/shelter/ShelterHudView.h"

#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void ShelterHudView::Describe(engine::TypeBuilder<ShelterHudView>& t) {
  t.Base<BaseView>();
  t.Field("_tabs", &ShelterHudView::_tabs);
  t.Field("_account", &ShelterHudView::_account);
  t.Field("_quests", &ShelterHudView::_quests);
  t.Field("_playButton", &ShelterHudView::_playButton);
}

void ShelterHudView::ButtonSetting::Describe(engine::TypeBuilder<ButtonSetting>& t) {
  t.Field("TabId", &ButtonSetting::TabId);
  t.Field("Button", &ButtonSetting::Button);
}

void ShelterHudView::InitializeFrom(IEventsHandler& eventsHandler) {
  _eventsHandler = &eventsHandler;
  for (const ButtonSetting& tab : _tabs)
    tab.Button.Get()->OnClick().Add(this, [this, tabId = tab.TabId] { _eventsHandler->OnTabClick(tabId); });
}

void ShelterHudView::Shutdown() {
  for (const ButtonSetting& tab : _tabs) tab.Button.Get()->OnClick().Remove(this);
  _eventsHandler = nullptr;
}

void ShelterHudView::UpdateButtonStates() {
  for (const ButtonSetting& tab : _tabs) {
    const bool isAvailable = _eventsHandler->IsAvailable(tab.TabId);
    tab.Button.Get()->SetVisible(isAvailable);
    tab.Button.Get()->SetAlertVisible(isAvailable && _eventsHandler->HasAlert(tab.TabId));
  }
}

void ShelterHudView::Initialize(ShelterHudViewData& viewData) {
  _account.Bind(viewData.Account);
  _quests.Bind(viewData.Quests);
  _playButton.Bind(viewData.Play);
}

void ShelterHudView::Cleanup(ShelterHudViewData&) {
  _account.Clear();
  _quests.Clear();
  _playButton.Clear();
}

}  // namespace ui
