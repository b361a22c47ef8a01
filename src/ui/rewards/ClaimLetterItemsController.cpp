/*
 * Shows the items of one mailbox letter next to the player's inventory, so that they can be taken
 * over. Open marks a letter as read, builds its item grid and shows the screen; OnAfterOpen then
 * wires the inventory page and the events. When the letter's list of items changes, the grid drops
 * what was taken, and once it is empty the screen goes back to the letter list after a delay. The
 * letter is remembered by `_letterId` and looked up in the mailbox when needed, so lookups have to
 * handle a letter that is gone.
 */
#include "ui/rewards/ClaimLetterItemsController.h"

#include <algorithm>

#include "battle/client/home/MailboxManager.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/events/ItemEvents.h"
#include "items/mailbox/ItemsReward.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/screens/UiManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("ClaimLetterItemsController");

void Describe(engine::TypeBuilder<ClaimLetterItemsController::State>& t) {
  using State = ClaimLetterItemsController::State;
  t.Value("Normal", State::Normal);
  t.Value("NoItems", State::NoItems);
  t.Value("CantTakeItems", State::CantTakeItems);
}

void ClaimLetterItemsController::Describe(engine::TypeBuilder<ClaimLetterItemsController>& t) {
  using C = ClaimLetterItemsController;
  t.Base<AbstractController>();
  t.Field("_view", &C::_view);
  t.Field("_letterItemsContainerController", &C::_letterItemsContainerController);
  t.Field("_inventoryWidget", &C::_inventoryWidget);
  t.Field("_itemSelectionController", &C::_itemSelectionController);
  t.Field("_takeAllItemsButton", &C::_takeAllItemsButton);
  t.Field("_uiStyleGroupConfig", &C::_uiStyleGroupConfig);
  t.Field("_itemsInMailboxPrompt", &C::_itemsInMailboxPrompt);
  t.Field("_claimedAllItemsMessage", &C::_claimedAllItemsMessage);
  t.Field("_containerViewScrollRect", &C::_containerViewScrollRect);
  t.Field("_visualContainerWidth", &C::_visualContainerWidth);
  t.Field("_closeDelay", &C::_closeDelay);
  t.Field("_autoScrollPadding", &C::_autoScrollPadding);
  t.Field("_autoScrollDelayBySeconds", &C::_autoScrollDelayBySeconds);
}

void ClaimLetterItemsController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_mailboxManager, _eventManager, _itemTemplatesRepository, _itemPresetDataRepository,
            _itemsOperationProcessor, _draggableItemController, _alertNotificationManager, _uiManager,
            _questGuidelineManager, _itemActionListController);
}

void ClaimLetterItemsController::OnCreate() {
  _takeAllItemsButton->OnClick().Add(this, [this] { TakeAll(); });
}

void ClaimLetterItemsController::InitializeFrom(items::IItemsContainer& inventory,
                                                std::function<void()> returnToLetterList) {
  _inventory = &inventory;
  _returnToLetterList = std::move(returnToLetterList);
  _itemSelectionController->InitializeFrom(
      [this](const core::UniqueId& itemId) { return FindItem(itemId); }, nullptr,
      {.EnableClickInteraction = true,
       .AdditionalOnDropHandler = [this](const items::Item& item, const items::Item& target,
                                         const auto& defaultHandler) {
         return DropItemOnItem(item, target, defaultHandler);
       }});
  // This subscription lasts until Shutdown and not just while the screen is open, so an expected
  // letter is noticed while the screen is closed.
  _newLetters = _mailboxManager->OnNewLetterReceived.Subscribe(
      [this](const items::Letter& letter) { OnNewLetterReceived(letter); });
}

void ClaimLetterItemsController::Shutdown() {
  // Closing comes first, since the prompt in OnBeforeClose still needs `_letterId` to find the
  // letter.
  SetVisible(false);
  _newLetters.End();
  _expectedLetters.clear();
  _letterId = core::UniqueId::Empty;
  _inventory = nullptr;
}

// --- Expected letters

void ClaimLetterItemsController::OpenExpectedLetter(ExpectedLetter expected) {
  // The ids are collected before a letter is opened, because Open marks letters as read and runs a
  // callback, which could disturb a loop over the mailbox itself.
  std::vector<core::UniqueId> letterIds;
  for (const items::Letter& letter : _mailboxManager->GetMailbox())
    if (!letter.IsRead() && expected.IsThis(letter)) letterIds.push_back(letter.Id);
  // Each letter is looked up again, as opening the one before may have changed the mailbox. If
  // several match, they are opened in turn and the last one stays on the screen.
  for (const core::UniqueId& letterId : letterIds)
    if (const items::Letter* letter = _mailboxManager->GetMailbox().GetLetter(letterId))
      Open(*letter, expected.OpenCallback);
  // Moved from only now, since the loops above still use `expected`.
  _expectedLetters.push_back(std::move(expected));
}

void ClaimLetterItemsController::OnNewLetterReceived(const items::Letter& letter) {
  const auto found =
      std::ranges::find_if(_expectedLetters, [&](const ExpectedLetter& expected) { return expected.IsThis(letter); });
  if (found == _expectedLetters.end()) return;
  // The entry is taken out of the list before Open runs its callback. A callback that registers
  // another expected letter could otherwise invalidate `found`.
  const ExpectedLetter expected = std::move(*found);
  _expectedLetters.erase(found);
  // A player who has left the screen finds the letter in the mailbox.
  const engine::SceneObject* screen = View().Object().Parent();
  // The parent is asked because this view may itself be hidden until Open shows it. Without a
  // parent, the letter is opened.
  if (!screen || screen->IsActiveInHierarchy()) Open(letter, expected.OpenCallback);
}

void ClaimLetterItemsController::Open(const items::Letter& letter, const std::function<void()>& openCallback) {
  if (openCallback) openCallback();
  // Arms the prompt about remaining items, which OnBeforeClose uses up.
  _showItemsInMailboxPrompt = true;
  _mailboxManager->MarkLetterAsRead(letter.Id);
  // The items have to be in place before the screen appears, since OnAfterOpen scrolls the
  // inventory to a space for them.
  InitializeOnOpening(letter);
  SetVisible(true);
}

// --- Items of the letter

void ClaimLetterItemsController::InitializeOnOpening(const items::Letter& letter) {
  _letterId = letter.Id;
  // A return that is still waiting from the former letter would otherwise take the player away
  // from this one.
  _returning.Stop();
  if (!letter.GetReward<items::ItemsReward>()) return kLog.Error("Items reward data is null");
  const auto former = std::exchange(  // alive until the grid shows the new items
      _letterItems, std::make_unique<LetterItemsContext>(letter, _visualContainerWidth, *_itemTemplatesRepository,
                                                         *_itemPresetDataRepository));
  _letterItemsContainerController->InitializeFrom(_letterItems->ItemsContainer(), *_itemSelectionController,
                                                  {.EnableInteraction = false});
  _letterItemsContainerController->SetLockedStateForEmptyCells();
  engine::ScrollView& scroll = *_containerViewScrollRect;
  // Leftover movement from the former letter would carry the view away from the position set next.
  scroll.StopMovement();
  scroll.SetNormalizedPosition({0, 1});
  // The list belongs to the letter on display: the inventory dims items whose ids are not in it.
  _takenItemIds.clear();
  CalculateCanTakeAllItems();
}

// Null if the letter is no longer in the mailbox or carries no items reward.
const items::ItemsReward* ClaimLetterItemsController::GetReward() const {
  const items::Letter* letter = _mailboxManager->GetMailbox().GetLetter(_letterId);
  return letter ? letter->GetReward<items::ItemsReward>() : nullptr;
}

// The pointers are borrowed from the letter's cache and must not be kept beyond a change of it.
// Without a letter the list is empty.
static std::vector<items::Item*> ItemsOf(const LetterItemsContext* letter) {
  std::vector<items::Item*> items;
  if (letter)
    for (const items::ItemPtr& item : letter->ItemsCache()) items.push_back(item.get());
  return items;
}

void ClaimLetterItemsController::CalculateCanTakeAllItems() {
  const std::vector<items::Item*> items = ItemsOf(_letterItems.get());
  std::vector<core::UniqueId> fittingItemIds;
  // Despite its name, the flag is also true if just a part of the items fits. With three items and
  // room for one, HasRoomFor fails but `fittingItemIds` isn't empty, so the state is Normal; with
  // room for none it is CantTakeItems.
  _canTakeAllItems =
      items.empty() || (_inventory && (items::ItemsContainerUtils::HasRoomFor(*_inventory, items, fittingItemIds) ||
                                       !fittingItemIds.empty()));
  // The empty list is tested first, because it sets `_canTakeAllItems` as well and would otherwise
  // count as Normal.
  _uiStyleGroupConfig.SetValue(items.empty()      ? State::NoItems
                               : _canTakeAllItems ? State::Normal
                                                  : State::CantTakeItems);
}

void ClaimLetterItemsController::OnLetterItemsListChanged(const core::UniqueId& letterId) {
  const items::Letter* letter = _mailboxManager->GetMailbox().GetLetter(letterId);
  if (!letter) return;
  // Done before the check for the displayed letter, so the alert also goes out for a letter that
  // isn't on the screen.
  if (letter->IsRead() && !letter->HasRewards())
    _alertNotificationManager->DeactivateAlert<meta::MailboxNotification>(letterId);
  if (letterId != _letterId || !_letterItems) return;
  // The taken items have to leave the letter's container before the grid is redrawn from it and
  // the remaining ones are counted.
  _letterItems->RemoveTaken(*letter);
  _letterItemsContainerController->ForceUpdate();
  // Taking items has freed more cells, which need the locked look too.
  _letterItemsContainerController->SetLockedStateForEmptyCells();
  CalculateCanTakeAllItems();
  if (_letterItems->ItemsCache().empty()) ReturnToLetterList();
}

// --- Opening and closing

void ClaimLetterItemsController::SetVisible(bool value) {
  _letterItemsContainerController->SetVisible(value);
  AbstractController::SetVisible(value);
}

void ClaimLetterItemsController::OnAfterOpen() {
  auto* page = _inventoryWidget.TryGetComponent<PageItemsContainerController>();
  // Nothing is wired up in this case, and as the page reference stays null, OnBeforeClose has
  // nothing to undo.
  if (!page || !_inventory) return;
  _inventoryItemsContainerController = page;
  _freeCells.SetStash(page);
  ItemSelectionController& selection = *_itemSelectionController;
  // Shared by the action list and the inventory grid, so a drop from either ends up in the same
  // DropItem.
  const auto dropItem = [this](items::IItemsContainer& container, const core::UniqueId& itemId, items::Cell cell,
                               bool rotate, const std::function<void()>& defaultHandler) {
    return DropItem(container, itemId, cell, rotate, defaultHandler);
  };
  _itemActionListController->InitializeFrom(
      selection, {.InfoOnlyAvailableCheck = [](const items::Item&) { return true; },
                  .ShowContainerViewCheck = [](const items::Item&) { return false; },
                  .CanShowInformationCheck =
                      [this](const items::Item&) { return _questGuidelineManager->CanShowItemInformationView(); },
                  .AdditionalOnDropHandler = dropItem});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
  // Replaces the provider of the injected drag controller while the screen is open; OnBeforeClose
  // puts the default back.
  _draggableItemController->SetDataProvider([this](const core::UniqueId& itemId) { return FindItem(itemId); });

  _eventManager->Subscribe<items::LetterItemsListChangedEventArgs>(
      [this](const auto& eventArgs) { OnLetterItemsListChanged(eventArgs.LetterId); }, this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) { OnContainerChanged(eventArgs.ContainerItemId); }, this);

  const auto dimOthers = [this](ItemView& itemView) {
    // Items taken from this letter stay bright among the rest of the inventory. An id that isn't
    // in the list has a count of 0 and is dimmed.
    itemView.SetDimOverlay(std::ranges::count(_takenItemIds, itemView.ItemId()) == 0);
  };
  page->InitializeFrom(*_inventory, selection,
                       {.Grid = {.AdditionalOnDropHandler = dropItem,
                                 .ItemViewModifier = dimOthers,
                                 .OverrideHighlightingDataProvider = &_freeCells}});
  // Another page has its free cells elsewhere, so the search for a place starts again.
  page->SetPageChangeCallback([this] { ScrollToFirstFreeSpace(); });
  page->SetVisible(true);
  ScrollToFirstFreeSpace();
}

void ClaimLetterItemsController::OnBeforeClose() {
  PageItemsContainerController* page = _inventoryItemsContainerController.Get();
  if (!page) return;
  ItemSelectionController& selection = *_itemSelectionController;
  selection.ResetSelection();
  // Has to happen before the page reference is reset, which OnContainerChanged dereferences
  // unchecked.
  _eventManager->UnsubscribeByKey(this);
  _draggableItemController->SetDefaultDataProvider();
  page->SetVisible(false);
  page->Shutdown();
  _inventoryItemsContainerController = nullptr;
  _freeCells.SetStash(nullptr);
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(nullptr);
  const items::ItemsReward* reward = GetReward();
  // The exchange stands first in the condition, so the flag is cleared even if no reward is left.
  // The prompt thus appears at most once per Open, and only if items remain in the letter.
  const bool showPrompt = std::exchange(_showItemsInMailboxPrompt, false) && reward && reward->HasRewards();
  if (showPrompt && !_itemsInMailboxPrompt.IsEmpty()) _uiManager->ShowMessageBox(_itemsInMailboxPrompt, {});
}

void ClaimLetterItemsController::ScrollToFirstFreeSpace() const {
  _freeCells.ScrollToFirstFor(ItemsOf(_letterItems.get()), _autoScrollPadding, _autoScrollDelayBySeconds);
}

void ClaimLetterItemsController::OnContainerChanged(const core::UniqueId& containerId) {
  // Changes of containers other than the one on the current page don't trigger a new calculation.
  if (_inventoryItemsContainerController->IsCurrentContainer(containerId)) CalculateCanTakeAllItems();
}

void ClaimLetterItemsController::ReturnToLetterList() {
  // At most one return is pending, even if the empty list is reported twice.
  _returning.Stop();
  // ReturnLater calls the callback without a check, so it must not be started without one.
  if (_returnToLetterList && Object().IsActiveInHierarchy()) _returning = StartRoutine(ReturnLater());
}

// Stopping `_returning` during the wait cancels the return, as InitializeOnOpening does when
// another letter is opened in the meantime.
engine::Task<> ClaimLetterItemsController::ReturnLater() {
  co_await engine::Seconds(_closeDelay);
  _returnToLetterList();
}

}  // namespace ui
