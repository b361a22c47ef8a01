/*
 * Derives the look of a quest's list entry from three stored facts: the quest's state, the
 * selection and the alert. Each setter saves its fact and recomputes what depends on it, so the
 * final look is the same in whatever order they are called. Changes of state or selection refresh
 * the sign without animation, while SetAlertVisible replays it. A click only passes the entry to
 * the handler; the entry looks selected once the owner calls SetSelected.
 */
#include "ui/quests/QuestPreviewView.h"

#include "engine/scene/SceneObject.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/style/GenericSwitcherType.h"

namespace ui {

using meta::QuestNotificationType;
using meta::QuestState;

void Describe(engine::TypeBuilder<QuestPreviewView::State>& t) {
  using State = QuestPreviewView::State;
  t.Value("Available", State::Available).Value("AvailableSelected", State::AvailableSelected);
  t.Value("InProgress", State::InProgress).Value("InProgressSelected", State::InProgressSelected);
  t.Value("ReadyToGiveReward", State::ReadyToGiveReward);
  t.Value("ReadyToGiveRewardSelected", State::ReadyToGiveRewardSelected);
  t.Value("Completed", State::Completed).Value("CompletedSelected", State::CompletedSelected);
}

void QuestPreviewView::Describe(engine::TypeBuilder<QuestPreviewView>& t) {
  t.Base<BaseView>().Implements<engine::IPointerHandler>();
  t.Field("_nameLocalizeEvent", &QuestPreviewView::_nameLocalizeEvent);
  t.Field("_descriptionLocalizeEvent", &QuestPreviewView::_descriptionLocalizeEvent);
  t.Field("_npcImage", &QuestPreviewView::_npcImage);
  t.Field("_alertView", &QuestPreviewView::_alertView);
  t.Field("_guidelineView", &QuestPreviewView::_guidelineView);
  t.Field("_alertViewSwitcher", &QuestPreviewView::_alertViewSwitcher);
  t.Field("_alertAnimation", &QuestPreviewView::_alertAnimation);
  t.Field("_uiStyleGroupConfig", &QuestPreviewView::_uiStyleGroupConfig);
}

void QuestPreviewView::OnPointer(engine::PointerKind, engine::PointerEvent&) {
  // Calls a copy, so the handler may replace itself through SetOnClickHandler while it runs.
  // Without a handler the click is ignored.
  if (const auto onClick = _onQuestClick) onClick(*this);
}

void QuestPreviewView::SetQuestGiverImageData(const SpriteData& image) const {
  AssetImageController* npcImage = _npcImage.Get();
  // The picture is optional; an entry built without one skips this step.
  if (!npcImage) return;
  npcImage->Object().SetActive(!image.Icon.empty());  // a quest giver without a picture leaves no gap
  npcImage->InitializeFrom(image.Atlas, image.Icon);
}

void QuestPreviewView::SetName(const engine::LocalizedString& name) const {
  _nameLocalizeEvent->SetString(name);
}

void QuestPreviewView::SetDescription(const std::optional<engine::LocalizedString>& description) const {
  engine::LocalizedText* text = _descriptionLocalizeEvent.Get();
  if (!text) return;
  // Without a description the label is hidden and keeps its old text, which can't be seen until a
  // new description replaces it.
  text->Object().SetActive(description.has_value());
  if (description) text->SetString(*description);
}

// --- State and alerts

QuestPreviewView::State QuestPreviewView::GetViewState(QuestState questState, bool isSelected) {
  switch (questState) {
    case QuestState::InProgress:
      return isSelected ? State::InProgressSelected : State::InProgress;
    case QuestState::ReadyToGiveReward:
      return isSelected ? State::ReadyToGiveRewardSelected : State::ReadyToGiveReward;
    case QuestState::Completed:
      return isSelected ? State::CompletedSelected : State::Completed;
    // States without a look of their own, including the initial Unavailable, appear as available:
    // Unavailable and selected gives AvailableSelected.
    default:
      return isSelected ? State::AvailableSelected : State::Available;
  }
}

void QuestPreviewView::SetQuestState(QuestState state) {
  _questState = state;
  UpdateViewState();
}

void QuestPreviewView::SetSelected(bool selected) {
  _isSelected = selected;
  UpdateViewState();
}

void QuestPreviewView::UpdateViewState() {
  _uiStyleGroupConfig.SetValue(GetViewState(_questState, _isSelected));
  UpdateAlert(false);
}

void QuestPreviewView::SetAlertVisible(bool value, QuestNotificationType alertType) {
  _hasAlert = value;
  _alertType = alertType;
  UpdateAlert(true);
}

void QuestPreviewView::UpdateAlert(bool withAnimation) {
  // _hasAlert stays set while the sign is suppressed, so deselecting the entry brings the sign
  // back without another SetAlertVisible call.
  const bool isVisible = _hasAlert && !_isSelected && _questState != QuestState::Completed;
  _alertView->SetVisible(isVisible);
  if (!isVisible) return;
  // A reward that waits to be taken overrides the alert's own type. Completed here is the kind of
  // notification, not the quest's state, which was ruled out above.
  _alertViewSwitcher.SetState(_questState == QuestState::ReadyToGiveReward ? QuestNotificationType::Completed
                                                                           : _alertType);
  engine::SequencePlayer* animation = _alertAnimation.Get();
  // Only SetAlertVisible asks for the animation; otherwise it would replay each time the player
  // moves the selection away from an entry.
  if (animation && withAnimation) animation->Restart();
}

void QuestPreviewView::SetGuidelineVisible(bool value) const {
  _guidelineView->SetVisible(value);
}

}  // namespace ui
