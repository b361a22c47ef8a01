#pragma once

#include <cstddef>
#include <unordered_map>

#include "core/values/UniqueId.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/lists/GenericListController.h"

namespace engine {
class Label;
}
namespace items {
struct Letter;
}

namespace ui {

class ClaimLetterItemsController;
class DropdownListView;
class MailboxLetterFullView;
class MailboxLetterPreviewView;

// The list of letters, in two parts, with the open letter beside it. The panel for taking a letter's items replaces
// both.
class MailboxView final : public BaseView {
 public:
  ENGINE_TYPE(MailboxView)

  // Shows the mailbox without letters.
  void Initialize();
  void SetMessageCount(size_t count) const;
  void SetDeletedMessageCount(size_t count) const;

  MailboxLetterPreviewView* FindLetterView(const core::UniqueId& letterId) const;  // null if the letter isn't listed
  MailboxLetterPreviewView& AddLetterOnTop(const core::UniqueId& letterId, bool isTrash);
  // A letter that has moved to the trash becomes the first letter there.
  void UpdateLetterView(const items::Letter& letter, bool isOpened) const;
  void DeleteLetter(const core::UniqueId& letterId);

  void SetLetterFullViewVisible(bool visible) const;
  void SetClaimLetterItemsVisible(bool visible) const;
  MailboxLetterFullView& GetLetterFullView() const;
  ClaimLetterItemsController& GetClaimLetterItemsController() const;

 private:
  GenericListController _lettersList;
  engine::Ref<DropdownListView> _inboxDropdownListView;
  engine::Ref<DropdownListView> _trashDropdownListView;
  bool _showInboxDropdownIfEmpty = false;
  bool _showTrashDropdownIfEmpty = false;
  engine::Ref<engine::Label> _currentMessageCountLabel;
  engine::Ref<engine::Label> _deletedMessageCountLabel;
  engine::Ref<BaseView> _lettersRootView;
  engine::Ref<MailboxLetterFullView> _letterFullView;
  engine::Ref<ClaimLetterItemsController> _claimLetterItemsController;

  std::unordered_map<core::UniqueId, MailboxLetterPreviewView*> _letterViews;
};

}  // namespace ui
