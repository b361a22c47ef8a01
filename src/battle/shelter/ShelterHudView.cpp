#include "battle/shelter/ShelterHudView.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"

namespace battle {

namespace {

void Write(const engine::Ref<engine::Label>& label, std::string text) {
  if (engine::Label* target = label.Get()) target->SetText(std::move(text));
}

}  // namespace

void ShelterHudView::Describe(engine::TypeBuilder<ShelterHudView>& t) {
  t.Base<engine::Component>();
  t.Field("_accountText", &ShelterHudView::_accountText);
  t.Field("_questsText", &ShelterHudView::_questsText);
  t.Field("_messageText", &ShelterHudView::_messageText);
  t.Field("_playButtonText", &ShelterHudView::_playButtonText);
  t.Field("_playButton", &ShelterHudView::_playButton);
}

void ShelterHudView::SetAccount(std::string text) const {
  Write(_accountText, std::move(text));
}

void ShelterHudView::SetQuests(std::string text) const {
  Write(_questsText, std::move(text));
}

void ShelterHudView::SetMessage(std::string text) const {
  Write(_messageText, std::move(text));
}

void ShelterHudView::SetPlayButton(std::string text, bool interactable) const {
  Write(_playButtonText, std::move(text));
  if (engine::Button* button = _playButton.Get()) button->SetInteractable(interactable);
}

engine::Button* ShelterHudView::PlayButton() const {
  return _playButton.Get();
}

}  // namespace battle
