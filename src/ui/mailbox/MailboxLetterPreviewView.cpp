/*
 * Fills one row of the letter list and turns taps on it into a callback. InitializeFrom sets what
 * belongs to the letter for good, its id, sender and callback, and then calls UpdateView, which
 * copies the letter's flags into the row. UpdateState derives the style and the icon from those
 * copies, so the row can be restyled without the letter at hand. The row doesn't keep the letter,
 * so whoever owns the row has to pass it again after a change.
 */
#include "ui/mailbox/MailboxLetterPreviewView.h"

#include <algorithm>

#include "core/time/DateTimeUtils.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "items/mailbox/MailboxUtils.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/style/Switchers.h"
#include "ui/mailbox/LetterTexts.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("MailboxLetterPreviewView");

void Describe(engine::TypeBuilder<MailboxLetterPreviewView::State>& t) {
  using State = MailboxLetterPreviewView::State;
  t.Value("Normal", State::Normal);
  t.Value("NormalWithAlert", State::NormalWithAlert);
  t.Value("Selected", State::Selected);
  t.Value("SelectedWithAlert", State::SelectedWithAlert);
  t.Value("SelectedInTrash", State::SelectedInTrash);
  t.Value("NormalInTrash", State::NormalInTrash);
  t.Value("SelectedInTrashWithAlert", State::SelectedInTrashWithAlert);
  t.Value("NormalInTrashWithAlert", State::NormalInTrashWithAlert);
}

void MailboxLetterPreviewView::Describe(engine::TypeBuilder<MailboxLetterPreviewView>& t) {
  using V = MailboxLetterPreviewView;
  t.Base<BaseView>().Implements<engine::IPointerHandler>();
  t.Field("_stateStyleController", &V::_stateStyleController);
  t.Field("_sender", &V::_sender);
  t.Field("_senderLabel", &V::_senderLabel);
  t.Field("_messageLabel", &V::_messageLabel);
  t.Field("_timerFormat", &V::_timerFormat);
  t.Field("_deleteTimeIconSwitcher", &V::_deleteTimeIconSwitcher);
  t.Field("_guidelineView", &V::_guidelineView);
  t.Field("_iconImage", &V::_iconImage);
  t.Field("_rewardIcon", &V::_rewardIcon);
  t.Field("_rewardEmptyIcon", &V::_rewardEmptyIcon);
  t.Field("_newMessageIcon", &V::_newMessageIcon);
  t.Field("_messageIcon", &V::_messageIcon);
}

void MailboxLetterPreviewView::InitializeFrom(const items::Letter& letter,
                                              const meta::INpcBioDataRepository& npcBioRepository,
                                              LetterClick onLetterClick) {
  // The id is what a tap reports later.
  _letterId = letter.Id;
  // Without a description the sender label is left as it was.
  if (letter.LetterDescription)
    LetterTexts::ShowSender(letter.LetterDescription->From.get(), npcBioRepository, *_sender, *_senderLabel, kLog);
  SetGuidelineVisible(false);
  UpdateView(letter, false);
  _onLetterClick = std::move(onLetterClick);
}

// Returns when the letter goes to the trash or, once there, when it is deleted for good. Nothing if that never happens.
static std::optional<engine::UtcTime> TimeOfNextStep(const items::Letter& letter) {
  // The value that stands for "never" is taken from a letter made to be eternal, once, instead of
  // being repeated here as a number.
  static const std::optional<int32_t> kNever = items::MailboxUtils::CreateEternalLetter({}, {}).ExpiresAfterSending;
  const bool isInTrash = letter.IsDeleted();
  if (const auto& description = letter.LetterDescription)
    if ((isInTrash ? description->ExpiresAfterSending : description->RewardsExpiresAfterSending) == kNever)
      return std::nullopt;
  // A letter without a description also gets here, since there is no term to compare.
  return isInTrash ? letter.CalculateExpirationTimeUtc() : letter.CalculateDeleteTimeUtc();
}

// The flags have to be copied before UpdateState reads them. The time left is worked out during
// this call, so the text moves on when the method is called again.
void MailboxLetterPreviewView::UpdateView(const items::Letter& letter, bool isOpened) {
  _isOpened = isOpened;
  _isRead = letter.IsRead();
  _wasReward = letter.WasRewards();
  _hasReward = letter.HasRewards();
  _intactReward = letter.IsIntactRewards();
  _isDelete = letter.IsDeleted();
  SetDeleteTime(TimeOfNextStep(letter));
  UpdateState();
}

// Works from the flags of the last UpdateView and leaves the time text alone.
void MailboxLetterPreviewView::SetClosed() {
  _isOpened = false;
  UpdateState();
}

void MailboxLetterPreviewView::SetGuidelineVisible(bool value) const {
  _guidelineView->SetVisible(value);
}

void MailboxLetterPreviewView::OnPointer(engine::PointerKind, engine::PointerEvent&) {
  if (const LetterClick click = _onLetterClick) click(_letterId);  // a copy: the callback can destroy this row
}

// Shows the time left. Adds a minute, so that the minute that has begun still counts.
void MailboxLetterPreviewView::SetDeleteTime(std::optional<engine::UtcTime> deleteTime) const {
  std::string text;
  if (deleteTime) {
    // With 2 min 30 s left, 3 min 30 s is formatted, so the minutes read 3. A deadline 5 minutes
    // ago gives -4 minutes, which is raised to zero.
    const engine::Duration left = *deleteTime - core::DateTimeUtils::UtcNow() + engine::Duration::FromMinutes(1);
    text = engine::FormatDuration(std::max(left, engine::Duration()), _timerFormat);
  }
  // Has to test the text before the next line moves it away.
  _messageLabel->Object().SetActive(!text.empty());
  _messageLabel->SetText(std::move(text));
  _deleteTimeIconSwitcher->Object().SetActive(deleteTime.has_value());
}

void MailboxLetterPreviewView::UpdateState() const {
  // A letter that was read keeps its alert while it still has rewards.
  const bool hasAlert = !_isRead || _hasReward;
  State state;
  // Combines three flags into one of eight states: a closed, unread letter in the trash, for
  // example, gives NormalInTrashWithAlert.
  if (_isDelete) {
    state = _isOpened ? (hasAlert ? State::SelectedInTrashWithAlert : State::SelectedInTrash)
                      : (hasAlert ? State::NormalInTrashWithAlert : State::NormalInTrash);
  } else {
    state = _isOpened ? (hasAlert ? State::SelectedWithAlert : State::Selected)
                      : (hasAlert ? State::NormalWithAlert : State::Normal);
  }
  _deleteTimeIconSwitcher->SetState(!_isDelete);
  _stateStyleController.SetValue(state);
  _iconImage->SetSprite(Icon());
}

// Whether the letter was read matters just for letters that came without rewards. Once the rewards
// are no longer intact the empty icon is used, even if HasRewards still holds and keeps the alert
// on.
const engine::AssetRef<engine::Sprite>& MailboxLetterPreviewView::Icon() const {
  if (_wasReward) return _intactReward ? _rewardIcon : _rewardEmptyIcon;
  return _isRead ? _messageIcon : _newMessageIcon;
}

}  // namespace ui
