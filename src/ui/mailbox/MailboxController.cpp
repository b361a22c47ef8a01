/*
 * Keeps the mailbox screen in step with the letters in the mailbox manager. Manager events and a
 * regular expiry pass add, update or remove letter previews, and UpdateView then refreshes the
 * counts and the overall state. Choosing a preview goes through SetSelectedLetter, which marks the
 * letter as read and fades to its full view. From there the player can open the view for claiming
 * items, which borrows the item action list and has to give it back on closing. _selectedLetterId
 * ties these paths together, and delayed callbacks read it when they run.
 */
#include "ui/mailbox/MailboxController.h"

#include <algorithm>
#include <utility>

#include "battle/client/home/MailboxManager.h"
#include "core/events/EventManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/events/ItemEvents.h"
#include "items/mailbox/ItemsReward.h"
#include "meta/events/TrustedEvents.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/style/GenericSwitcherType.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/mailbox/MailboxLetterFullView.h"
#include "ui/mailbox/MailboxLetterPreviewView.h"
#include "ui/rewards/ClaimLetterItemsController.h"
#include "ui/screens/UiManager.h"

namespace ui {

using core::UniqueId;
using meta::MailboxNotification;

static constexpr double kExpirationActualizationTime = 60;  // seconds

void Describe(engine::TypeBuilder<MailboxController::State>& t) {
  t.Value("NoLetters", MailboxController::State::NoLetters);
  t.Value("LetterNotSelected", MailboxController::State::LetterNotSelected);
  t.Value("LetterSelected", MailboxController::State::LetterSelected);
}

void MailboxController::Describe(engine::TypeBuilder<MailboxController>& t) {
  t.Base<AbstractController>().Implements<IShelterScreen>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &MailboxController::_view);
  t.Field("_fadeAnimation", &MailboxController::_fadeAnimation);
  t.Field("_stateSwitcher", &MailboxController::_stateSwitcher);
  t.Field("_claimItemsCloseButton", &MailboxController::_claimItemsCloseButton);
  t.Field("_itemSelectionController", &MailboxController::_itemSelectionController);
  t.Field("_isItemClaimedMessage", &MailboxController::_isItemClaimedMessage);
  t.Field("_questGuidelineUiElements", &MailboxController::_questGuidelineUiElements);
}

void MailboxController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_mailboxManager, _eventManager, _npcBioDataRepository, _alertNotificationManager, _uiManager,
            _questGuidelineManager, _itemActionListController);
}

void MailboxController::OnCreate() {
  _claimItemsCloseButton->OnClick().Add(this, [this] {
    // While a quest guideline holds the player here, the click does nothing.
    if (CanBecomeInvisible()) SetClaimLetterItemsVisible(false);
  });
  View().GetLetterFullView().SetClaimItemsButtonClickCallback([this] { OpenClaimLetterItems(); });
}

// Connects the views and subscribes to everything that can change the list. The callbacks capture
// this controller, so Shutdown has to end each subscription made here.
void MailboxController::InitializeFrom(const ShelterScreenContext& context) {
  _setCloseButtonVisibleCallback = context.SetTabBarCloseButtonVisible;
  MailboxLetterFullView& letterView = View().GetLetterFullView();
  _itemSelectionController->InitializeFrom(
      [&letterView](const UniqueId& itemId) { return letterView.FindItemInRewards(itemId); }, nullptr,
      {.AutoExpand = ItemSelectionController::AutoExpandInfo::Always});
  letterView.InitializeFrom(*_itemSelectionController);
  View().GetClaimLetterItemsController().InitializeFrom(context.Inventory, {});
  _newLetters = _mailboxManager->OnNewLetterReceived.Subscribe([this](const items::Letter& letter) {
    AddLetter(letter);
    UpdateView();
  });
  _deletedLetters =
      _mailboxManager->OnLetterDeleted.Subscribe([this](const UniqueId& letterId) { DeleteLetter(letterId); });
  _eventManager->Subscribe<items::LetterItemsListChangedEventArgs>(
      [this](const auto& eventArgs) { OnLetterItemsListChanged(eventArgs.LetterId); }, this);
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, true);
}

void MailboxController::Shutdown() {
  _newLetters.End();
  _deletedLetters.End();
  _eventManager->UnsubscribeByKey(this);
  _alertNotificationManager->UnsubscribeByKey(this);
  View().GetClaimLetterItemsController().Shutdown();
  View().Initialize();
  _selectedLetterId = UniqueId::Empty;
}

bool MailboxController::HasNotification() const {
  return _alertNotificationManager->HasAlert<MailboxNotification>();
}

// --- Opening and closing

void MailboxController::OnAfterOpen() {
  SetupItemActionList();
  // Cleared before RefreshMailbox, whose UpdateView would otherwise choose the state for a letter
  // from the last visit.
  _selectedLetterId = UniqueId::Empty;
  RefreshMailbox();
  UpdateGuidelines();
}

// Sets up the item panel, each time that the mailbox takes it back from ClaimLetterItemsController, which shares it.
void MailboxController::SetupItemActionList() {
  ItemSelectionController& selection = *_itemSelectionController;
  _itemActionListController->InitializeFrom(
      selection,
      {.InfoOnlyAvailableCheck = [](const items::Item&) { return true; },
       .CanShowInformationCheck = [this](const items::Item& item) { return CanShowInformationCheck(item); }});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
}

void MailboxController::OnBeforeClose() {
  // The order matters: closing the claim view calls SetupItemActionList, which attaches the action
  // list again. Detaching and hiding it must therefore come last.
  _itemSelectionController->ResetSelection();
  if (View().GetClaimLetterItemsController().IsVisible()) SetClaimLetterItemsVisible(false);
  _itemSelectionController->SetItemActionList(nullptr);
  _itemActionListController->SetVisible(false);
}

// --- The list of letters

void MailboxController::RefreshMailbox() {
  _itemSelectionController->ResetSelection();
  const items::Mailbox& mailbox = _mailboxManager->GetMailbox();
  // Drops alerts for letters that have left the mailbox, since no preview remains through which
  // the player could clear them.
  _alertNotificationManager->DeactivateAlert<MailboxNotification>(
      [&](const MailboxNotification& notification) { return !mailbox.ContainsLetter(notification.LetterId); });
  View().Initialize();
  // Each letter goes on top of the one before, so the last letter in the mailbox ends up first in
  // the list.
  for (const items::Letter& letter : mailbox) AddLetter(letter);
  // A rebuild can come in the middle of a fade, so the fade is stopped and its target shown in
  // full.
  _fadeAnimation.Stop();
  _fadeAnimation.ForceShow();
  UpdateView();
}

// Returns null for a letter without an ItemsReward and for a reward without an origin. Callers
// have to check.
static const items::IRewardOrigin* OriginOf(const items::Letter& letter) {
  const auto* reward = letter.GetReward<items::ItemsReward>();
  return reward ? reward->RewardOrigin.get() : nullptr;
}

static bool IsExpired(const items::Letter& letter) {
  // The limit itself counts as expired: a letter that expires at 12:00:00 is expired at exactly
  // that time.
  return core::DateTimeUtils::UtcNow() >= letter.CalculateExpirationTimeUtc();
}

void MailboxController::AddLetter(const items::Letter& letter) {
  // A letter that already has a preview isn't added twice, and an expired one gets no preview
  // although it may still be in the mailbox. Other methods therefore can't rely on finding a
  // preview for each letter.
  if (View().FindLetterView(letter.Id) || IsExpired(letter)) return;
  View()
      .AddLetterOnTop(letter.Id, letter.IsDeleted())
      .InitializeFrom(letter, *_npcBioDataRepository,
                      [this](const UniqueId& letterId) { SetSelectedLetter(letterId, false); });
}

// Removes the letter from the screen and drops its alert, but doesn't touch the mailbox itself.
// That is why the expiry pass can call it while going through the mailbox.
void MailboxController::DeleteLetter(const UniqueId& letterId) {
  if (!View().FindLetterView(letterId)) return;
  if (letterId == _selectedLetterId) {
    View().SetLetterFullViewVisible(false);
    // Cleared before the claim view is closed below, because closing it reopens the selected
    // letter. With an empty id, SetSelectedLetter finds no letter and returns.
    _selectedLetterId = UniqueId::Empty;
  }
  View().DeleteLetter(letterId);
  const ClaimLetterItemsController& claimItems = View().GetClaimLetterItemsController();
  if (claimItems.IsVisible() && claimItems.LetterId() == letterId) SetClaimLetterItemsVisible(false);
  _alertNotificationManager->DeactivateAlert<MailboxNotification>(letterId);
  UpdateView();
}

void MailboxController::UpdateView() {
  const items::Mailbox& mailbox = _mailboxManager->GetMailbox();
  View().SetMessageCount(mailbox.InboxCount());
  View().SetDeletedMessageCount(mailbox.TrashCount());
  // An empty mailbox wins over any selection. With letters present, the state depends only on
  // whether _selectedLetterId is set.
  _stateSwitcher.SetState(mailbox.Count() == 0          ? State::NoLetters
                          : _selectedLetterId.IsEmpty() ? State::LetterNotSelected
                                                        : State::LetterSelected);
}

void MailboxController::OnUpdate() {
  // Runs the expiry pass at most once in 60 seconds. The time restarts from the pass itself, so
  // after one at 60.4 seconds the next comes no earlier than 120.4.
  if (_sinceExpirationActualization.Seconds() < kExpirationActualizationTime) return;
  _sinceExpirationActualization.Restart();
  ActualizeLettersExpirationTime();
}

void MailboxController::ActualizeLettersExpirationTime() {
  for (const items::Letter& letter : _mailboxManager->GetMailbox()) {
    if (IsExpired(letter)) {
      // An expired letter that stays in the mailbox comes up again in each pass. Its preview is
      // gone by then, so DeleteLetter returns at once.
      DeleteLetter(letter.Id);
    } else {
      View().UpdateLetterView(letter, letter.Id == _selectedLetterId);
    }
  }
  UpdateView();
}

// --- The open letter

void MailboxController::SetSelectedLetter(UniqueId letterId, bool force) {
  const MailboxLetterPreviewView* preview = View().FindLetterView(letterId);
  items::Mailbox& mailbox = _mailboxManager->GetMailbox();
  const items::Letter* letter = mailbox.GetLetter(letterId);
  // Clicking the open letter again does nothing. `force` gets past this check to show the same
  // letter anew, as after claiming items.
  if (!preview || !letter || (preview->IsOpened() && !force)) return;
  const UniqueId formerId = std::exchange(_selectedLetterId, letterId);
  // When the same letter is reopened by force, this closes its own preview, and UpdateLetterView
  // below marks it as open again.
  if (MailboxLetterPreviewView* former = View().FindLetterView(formerId)) former->SetClosed();
  // The selected item may belong to the former letter, whose item views are about to be replaced.
  _itemSelectionController->ResetSelection();
  if (!letter->IsRead()) {
    _mailboxManager->MarkLetterAsRead(letterId);
    mailbox.MarkLetterAsRead(letterId, core::DateTimeUtils::UtcNow());
    // Reading is enough to clear the alert of a letter without rewards. A letter with rewards
    // keeps its alert here.
    if (!letter->HasRewards()) _alertNotificationManager->DeactivateAlert<MailboxNotification>(letterId);
  }
  View().UpdateLetterView(*letter, true);
  View().SetLetterFullViewVisible(true);
  if (const auto* origin = OriginOf(*letter))
    _eventManager->Publish(meta::LetterInfoSelectedEventArgs(origin->GetOriginId()));
  UpdateView();
  if (force) return ShowSelectedLetter();
  // The callback reads _selectedLetterId when it runs, so if the player has chosen another letter
  // by then, the newer one is shown. The flag is true when no letter was open before.
  _fadeAnimation.Play([this] { ShowSelectedLetter(); }, formerId.IsEmpty());
}

void MailboxController::ShowSelectedLetter() {
  const items::Letter* letter = _mailboxManager->GetMailbox().GetLetter(_selectedLetterId);
  if (letter) View().GetLetterFullView().InitializeFrom(*letter);
  UpdateGuidelines();
}

// Takes the first letter whose reward has this origin id. If the id is empty or no letter matches,
// the selection stays as it is.
void MailboxController::SetSelectedLetterWithRewardDataId(const UniqueId& rewardDataId) {
  if (rewardDataId.IsEmpty()) return;
  const items::Mailbox& mailbox = _mailboxManager->GetMailbox();
  const auto found = std::ranges::find_if(mailbox, [&](const items::Letter& letter) {
    const auto* origin = OriginOf(letter);
    return origin && origin->GetOriginId() == rewardDataId;
  });
  if (found != mailbox.end()) SetSelectedLetter(found->Id, false);
}

void MailboxController::OnLetterItemsListChanged(const UniqueId& letterId) {
  const items::Letter* letter = _mailboxManager->GetMailbox().GetLetter(letterId);
  if (!letter) return;
  // With its last reward gone, the letter may belong in another part of the list, so the whole
  // list is rebuilt instead of one preview.
  if (!letter->HasRewards()) return RefreshMailbox();
  if (letterId == _selectedLetterId) ShowSelectedLetter();
  View().UpdateLetterView(*letter, letterId == _selectedLetterId);
}

// --- Taking a letter's items

void MailboxController::OpenClaimLetterItems() {
  const items::Letter* letter = _mailboxManager->GetMailbox().GetLetter(_selectedLetterId);
  // The former letter's button can still be pressed while that letter fades out.
  if (!letter || !letter->GetReward<items::ItemsReward>()) return;
  View().GetClaimLetterItemsController().InitializeOnOpening(*letter);
  SetClaimLetterItemsVisible(true);
  UpdateGuidelines();
}

void MailboxController::SetClaimLetterItemsVisible(bool value) {
  _itemSelectionController->ResetSelection();
  // The shelter's close button is hidden while items are being claimed, so the player leaves by
  // _claimItemsCloseButton first. The callback is unset until InitializeFrom has run.
  if (_setCloseButtonVisibleCallback) _setCloseButtonVisibleCallback(!value);
  View().SetClaimLetterItemsVisible(value);
  if (value) return;
  // The claim view has used the shared action list, so it is set up for the mailbox again. The
  // letter is then reopened by force, because its preview is still open and a plain call would
  // return early.
  SetupItemActionList();
  SetSelectedLetter(_selectedLetterId, true);
}

// --- Guidelines of quests

void MailboxController::UpdateGuidelines() {
  if (!IsVisible()) return;
  const items::Mailbox& mailbox = _mailboxManager->GetMailbox();
  const auto findGuideline = [this](const items::Letter* letter) {
    const auto* origin = letter ? OriginOf(*letter) : nullptr;
    return origin ? _questGuidelineManager->GetRewardGuidelineNotification(origin->GetOriginId()) : nullptr;
  };
  const bool isAtRightLetter = findGuideline(mailbox.GetLetter(_selectedLetterId)) != nullptr;
  // Cleared before the loop, so that a guideline from an earlier call doesn't stay active when no
  // letter needs following now.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  bool isLetterToFollow = false;
  for (const items::Letter& letter : mailbox) {
    MailboxLetterPreviewView* preview = View().FindLetterView(letter.Id);
    if (!preview) continue;
    const auto guideline = isAtRightLetter ? nullptr : findGuideline(&letter);
    preview->SetGuidelineVisible(guideline != nullptr);
    if (!guideline || !guideline->QuestGuidelineInfo.IsFollowGuidelineRequired) continue;
    _questGuidelineManager->SetActiveFollowingGuideline(guideline, &preview->Object(), *this);
    isLetterToFollow = true;
  }
  QuestGuidelineManager::ClearUiElementsGuidelinesObsolete(_questGuidelineUiElements);
  // UI elements get their guidelines only when no letter has to be followed, so the player isn't
  // led to two places at once.
  if (!isLetterToFollow) _questGuidelineManager->UpdateUiElementsGuidelinesObsolete(_questGuidelineUiElements, *this);
}

// Returns false while a guideline keeps the player here, unless the guideline leads to the close button itself.
bool MailboxController::CanBecomeInvisible() const {
  const engine::SceneObject* close = &_claimItemsCloseButton->Object();
  const auto closing = std::ranges::find_if(_questGuidelineUiElements, [&](const QuestUiElementGuideline& element) {
    return element.UiElement.Get() == close && element.UiElementId != 0 &&
           _questGuidelineManager->HasUiElementsGuidelines(element.UiElementId);
  });
  return closing != _questGuidelineUiElements.end() || !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

// Returns whether the player may read about the item. For an item that was already taken, a message says so first.
bool MailboxController::CanShowInformationCheck(const items::Item& item) const {
  if (!_questGuidelineManager->CanShowItemInformationView()) return false;
  const items::Letter* letter = _mailboxManager->GetMailbox().GetLetter(_selectedLetterId);
  const auto* reward = letter ? letter->GetReward<items::ItemsReward>() : nullptr;
  if (!reward || !reward->IsRemovedItem(item.Id())) return true;
  // The panel makes way for the message and comes back when the callback runs. The Ref is checked
  // there because the panel may be gone by then.
  _itemActionListController->SetShowState(false);
  _uiManager->ShowMessageBox(_isItemClaimedMessage, [panel = engine::Ref(_itemActionListController)] {
    if (panel) panel->SetShowState(true);
  });
  return true;
}

}  // namespace ui
