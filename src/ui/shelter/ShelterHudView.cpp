#include "ui/shelter/ShelterHudView.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void ShelterHudView::Describe(engine::TypeBuilder<ShelterHudView>& t) {
  t.Base<BaseView>();
  t.Field("_account", &ShelterHudView::_account);
  t.Field("_quests", &ShelterHudView::_quests);
  t.Field("_message", &ShelterHudView::_message);
  t.Field("_playButtonName", &ShelterHudView::_playButtonName);
  t.Field("_playButtonBusy", &ShelterHudView::_playButtonBusy);
  t.Field("_playButton", &ShelterHudView::_playButton);
}

void ShelterHudView::Initialize(ShelterHudViewData& viewData) {
  _account.Bind(viewData.Account);
  _quests.Bind(viewData.Quests);
  _message.Bind(viewData.Message);
  _playButtonName.Bind(viewData.PlayButtonName);
  _playButtonBusy.Bind(viewData.IsPlayButtonBusy);
  _playButton.Bind(viewData.Play);
}

void ShelterHudView::Cleanup(ShelterHudViewData&) {
  _account.Clear();
  _quests.Clear();
  _message.Clear();
  _playButtonName.Clear();
  _playButtonBusy.Clear();
  _playButton.Clear();
}

}  // namespace ui
