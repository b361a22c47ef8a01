/*
 * Maintains the rows of the letter list in two sections, inbox and trash, and switches between the
 * panels around them. Rows are created and removed through _lettersList, while _letterViews finds
 * them by letter id, so the two have to change together. A new row comes back unfilled for the
 * caller to initialize; later updates go through the id, and an unknown id is ignored.
 */
#include "ui/mailbox/MailboxView.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/mailbox/Mailbox.h"
#include "ui/controllers/DropdownListView.h"
#include "ui/mailbox/MailboxLetterFullView.h"
#include "ui/mailbox/MailboxLetterPreviewView.h"
#include "ui/rewards/ClaimLetterItemsController.h"

namespace ui {

void MailboxView::Describe(engine::TypeBuilder<MailboxView>& t) {
  t.Base<BaseView>();
  t.Field("_lettersList", &MailboxView::_lettersList);
  t.Field("_inboxDropdownListView", &MailboxView::_inboxDropdownListView);
  t.Field("_trashDropdownListView", &MailboxView::_trashDropdownListView);
  t.Field("_showInboxDropdownIfEmpty", &MailboxView::_showInboxDropdownIfEmpty);
  t.Field("_showTrashDropdownIfEmpty", &MailboxView::_showTrashDropdownIfEmpty);
  t.Field("_currentMessageCountLabel", &MailboxView::_currentMessageCountLabel);
  t.Field("_deletedMessageCountLabel", &MailboxView::_deletedMessageCountLabel);
  t.Field("_lettersRootView", &MailboxView::_lettersRootView);
  t.Field("_letterFullView", &MailboxView::_letterFullView);
  t.Field("_claimLetterItemsController", &MailboxView::_claimLetterItemsController);
}

void MailboxView::Initialize() {
  // The map holds plain pointers to the rows, so it is emptied along with them.
  _letterViews.clear();
  _lettersList.Clear();
  SetLetterFullViewVisible(false);
}

// The number comes from the caller and isn't checked against the rows.
void MailboxView::SetMessageCount(size_t count) const {
  _inboxDropdownListView->SetVisible(count != 0 || _showInboxDropdownIfEmpty);
  _currentMessageCountLabel->SetText(std::to_string(count));
}

void MailboxView::SetDeletedMessageCount(size_t count) const {
  _trashDropdownListView->SetVisible(count != 0 || _showTrashDropdownIfEmpty);
  _deletedMessageCountLabel->SetText(std::to_string(count));
}

MailboxLetterPreviewView* MailboxView::FindLetterView(const core::UniqueId& letterId) const {
  const auto found = _letterViews.find(letterId);
  return found == _letterViews.end() ? nullptr : found->second;
}

// The id must not be listed yet: a second call would redirect the map entry to the new row, and
// DeleteLetter could no longer reach the old one. Letters added one after another end up with the
// last one on top.
MailboxLetterPreviewView& MailboxView::AddLetterOnTop(const core::UniqueId& letterId, bool isTrash) {
  const DropdownListView& section = isTrash ? *_trashDropdownListView : *_inboxDropdownListView;
  engine::SceneObject& row = _lettersList.Add(section.ElementsRoot());
  row.SetFirstSibling();
  return *(_letterViews[letterId] = row.Find<MailboxLetterPreviewView>());
}

void MailboxView::UpdateLetterView(const items::Letter& letter, bool isOpened) const {
  MailboxLetterPreviewView* view = FindLetterView(letter.Id);
  if (!view) return;
  view->UpdateView(letter, isOpened);
  engine::SceneObject& trash = _trashDropdownListView->ElementsRoot();
  // The check of the parent lets a row move once. Later updates of a letter in the trash leave it
  // at its place instead of lifting it to the top again.
  if (!letter.IsDeleted() || view->Object().Parent() == &trash) return;
  view->Object().SetParent(&trash, false);
  view->Object().SetFirstSibling();
}

void MailboxView::DeleteLetter(const core::UniqueId& letterId) {
  const auto found = _letterViews.find(letterId);
  if (found == _letterViews.end()) return;
  // The row is removed first, because erasing the entry ends the use of `found`.
  _lettersList.Remove(found->second->Object());
  _letterViews.erase(found);
}

MailboxLetterFullView& MailboxView::GetLetterFullView() const {
  return *_letterFullView;
}

ClaimLetterItemsController& MailboxView::GetClaimLetterItemsController() const {
  return *_claimLetterItemsController;
}

void MailboxView::SetLetterFullViewVisible(bool visible) const {
  _letterFullView->SetVisible(visible);
}

void MailboxView::SetClaimLetterItemsVisible(bool visible) const {
  _claimLetterItemsController->SetVisible(visible);
  _lettersRootView->SetVisible(!visible);
}

}  // namespace ui
