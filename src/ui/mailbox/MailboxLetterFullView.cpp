/*
 * Shows one letter in full: its sender, its message and the items that come with it. Each call
 * with a letter replaces the former items, which are created through the items manager and drawn
 * with pooled views. _items and _itemViews are filled and cleared together. The click handler must
 * be set by the other InitializeFrom first, since each item view receives it on creation.
 */
#include "ui/mailbox/MailboxLetterFullView.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/mailbox/ItemsReward.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/mailbox/LetterTexts.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("MailboxLetterFullView");

void MailboxLetterFullView::Describe(engine::TypeBuilder<MailboxLetterFullView>& t) {
  using V = MailboxLetterFullView;
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_sender", &V::_sender);
  t.Field("_senderLabel", &V::_senderLabel);
  t.Field("_message", &V::_message);
  t.Field("_messageLabel", &V::_messageLabel);
  t.Field("_claimItemsObject", &V::_claimItemsObject);
  t.Field("_claimItemsButton", &V::_claimItemsButton);
  t.Field("_attachmentView", &V::_attachmentView);
  t.Field("_itemsToClaimRect", &V::_itemsToClaimRect);
  t.Field("_itemViewPool", &V::_itemViewPool);
}

void MailboxLetterFullView::InjectFrom(engine::Scope& scope) {
  scope.Get(_npcBioDataRepository, _photoStudioManager, _itemsManager);
}

void MailboxLetterFullView::OnCreate() {
  _claimItemsButton->OnClick().Add(this, [this] {
    // The callback is set from outside, so a click before that does nothing.
    if (_claimCallback) _claimCallback();
  });
}

void MailboxLetterFullView::InitializeFrom(ItemView::IClickEventsHandler& itemSelectionController) {
  _itemSelectionController = &itemSelectionController;
}

void MailboxLetterFullView::InitializeFrom(const items::Letter& letter) {
  if (const auto& description = letter.LetterDescription) {
    LetterTexts::ShowSender(description->From.get(), *_npcBioDataRepository, *_sender, *_senderLabel, kLog);
    LetterTexts::ShowMessage(description->Message.get(), *_message, *_messageLabel, kLog);
  }
  const auto* reward = letter.GetReward<items::ItemsReward>();
  if (reward) {
    UpdateRewardItems(reward->Items, reward->RemovedItems);
  } else {
    // Still needed without an ItemsReward, to clear away the items of the former letter.
    UpdateRewardItems({}, {});
  }
  SetClaimItemsObjectVisible(reward && reward->HasRewards());
}

void MailboxLetterFullView::UpdateRewardItems(std::span<const items::ItemWithContainerDto> items,
                                              std::span<const items::ItemWithContainerDto> removedItems) {
  // Views and items are released through the lists, so the lists may be cleared only afterwards.
  for (ItemView* view : _itemViews) _itemViewPool.Destroy(view->Object());
  for (const items::ItemPtr& item : _items) _itemsManager->Remove(item->Id());
  _itemViews.clear();
  _items.clear();
  // Items already taken count too. A letter with no items left and three removed ones still shows
  // the attachments, with three dimmed views.
  _attachmentView->SetVisible(!items.empty() || !removedItems.empty());
  for (const items::ItemWithContainerDto& record : items) AddItem(record, false);
  for (const items::ItemWithContainerDto& record : removedItems) AddItem(record, true);
}

void MailboxLetterFullView::AddItem(const items::ItemWithContainerDto& record, bool isTaken) {
  items::ItemPtr item = _itemsManager->GetItemFromRewardDto(record);
  // A record that gives no item is left out before a view is made, so both lists keep the same
  // length and order.
  if (!item) return;
  auto& view = _itemViewPool.Instantiate<ItemView>(*_itemsToClaimRect);
  view.ClickEventsHandler = _itemSelectionController;
  view.InitializeFrom(item.get(), false, false);
  view.HideLevelArmor();
  view.SetRotated(false);
  _photoStudioManager->SetItemIcon(item.get(), view, true);
  view.SetVisible(true);
  view.SetDimOverlay(isTaken);
  _itemViews.push_back(&view);
  // Comes last, because the move empties `item`, which the calls above still use.
  _items.push_back(std::move(item));
}

void MailboxLetterFullView::SetClaimItemsObjectVisible(bool visible) const {
  _claimItemsObject->SetActive(visible);
}

// Also finds items that were already taken. The pointer is meant for use at once, since the next
// UpdateRewardItems clears the list it comes from.
items::Item* MailboxLetterFullView::FindItemInRewards(const core::UniqueId& itemId) const {
  const auto found = std::ranges::find(_items, itemId, &items::Item::Id);
  return found == _items.end() ? nullptr : found->get();
}

}  // namespace ui
