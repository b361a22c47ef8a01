/*
 * Passes finished texts and the button's state on to the widgets of the shelter's screen. The
 * setters keep nothing themselves, which is why they can be const; the wording and the state are
 * decided by the caller.
 */
#include "battle/shelter/ShelterHudView.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"

namespace battle {

void ShelterHudView::Describe(engine::TypeBuilder<ShelterHudView>& t) {
  t.Base<engine::Component>();
  // Nothing else here sets these references, so the widgets are attached through these registered
  // names.
  t.Field("_accountText", &ShelterHudView::_accountText);
  t.Field("_questsText", &ShelterHudView::_questsText);
  t.Field("_messageText", &ShelterHudView::_messageText);
  t.Field("_playButtonText", &ShelterHudView::_playButtonText);
  t.Field("_playButton", &ShelterHudView::_playButton);
}

void ShelterHudView::SetAccount(std::string text) const {
  engine::SetText(_accountText, std::move(text));
}

void ShelterHudView::SetQuests(std::string text) const {
  engine::SetText(_questsText, std::move(text));
}

void ShelterHudView::SetMessage(std::string text) const {
  engine::SetText(_messageText, std::move(text));
}

void ShelterHudView::SetPlayButton(std::string text, bool interactable) const {
  engine::SetText(_playButtonText, std::move(text));
  // The label is a reference of its own, so its text is set even when the button is missing.
  if (engine::Button* button = _playButton.Get()) button->SetInteractable(interactable);
}

engine::Button* ShelterHudView::PlayButton() const {
  return _playButton.Get();
}

}  // namespace battle
