/*
 * Shows what can be done with a selected item: first a button beside its cell, then one of two
 * information panels. StartInteraction stores a callback that opens the right panel, and Expand
 * runs it, after searching the container if its content isn't known yet. The panels send their
 * requests back here, to split, unload, rotate or inspect an item. Battle sessions use continuous
 * operations that can be cancelled, other sessions use single requests. InjectFrom and then
 * InitializeFrom must run before an interaction starts. In each late update, lost items are closed
 * and the button follows its cell.
 */
#include "ui/items/screens/information/ItemActionListController.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "battle/client/services/IUiManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/UnloadCartridgesRequest.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "items/operations/moving/SplitItemOperation.h"
#include "ui/controllers/ButtonController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/ItemReceiverView.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/items/views/item/ItemViewDataAdapter.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"

namespace ui {

namespace {

bool IsInspected(const items::Item& item) {
  return items::ItemUtils::IsInspected(item, nullptr);
}

// Evaluates an optional check from the options. When it isn't set, the caller's default counts, so
// each call states what happens without a check.
bool Answer(const ItemActionListController::ItemCheck& check, const items::Item& item, bool withoutCheck) {
  return check ? check(item) : withoutCheck;
}

// Returns a cell near an item's place where the turned item fits. Looks right and up first, then down and left.
items::Cell FindCellForRotate(const items::Item& item, const items::IItemsContainer& container) {
  const items::Cell at = container.GetItemPosition(item);
  if (at == items::Cell::None) return at;
  const items::ItemSize size = item.GetSize(!item.IsRotated());
  // The turned item can cover its old cell from at most this far away. A turned size of 3 by 1
  // gives a reach of 2, so from cell (4, 5) the first tries are (4, 5), (4, 4), (4, 3) and then
  // (5, 5).
  const int32_t reach = std::max(size.Width, size.Height) - 1;
  // The id goes along because the item still lies in this container while the cells are tried.
  const auto fits = [&](items::Cell cell) { return container.CanFit(cell, size, item.Id()); };
  for (int32_t i = at.I; i <= std::min(at.I + reach, container.Width()); ++i)
    for (int32_t j = at.J; j >= std::max(at.J - reach, 0); --j)
      if (fits({i, j})) return {i, j};
  for (int32_t j = at.J; j <= std::min(at.J + reach, container.Height()); ++j)
    for (int32_t i = at.I; i >= std::max(at.I - reach, 0); --i)
      if (fits({i, j})) return {i, j};
  return items::Cell::None;
}

// A place for the buttons: their corner Pivot touches the corner CellCorner of the item's cell.
struct Side {
  engine::Vec2 Pivot;
  size_t CellCorner;
};
// The order matters. ChooseButtonsSide takes entries 0 and 1 as left and right, and the later ones
// are alternatives. The fourth entry is also below the cell, and the last one above it, but both
// end at the cell's right edge instead of starting at its left one.
constexpr std::array<Side, 6> kSides = {{
    {{1, 0}, 0},  // left, below names
    {{0, 1}, 2},  // right
    {{0, 1}, 0},  // below
    {{1, 1}, 3},
    {{0, 0}, 1},  // above
    {{1, 0}, 2},
}};

// Corners 0 and 2 are opposite: (10, 20) and (50, 60) give a rectangle at (10, 20) that is 40 wide
// and 40 high.
engine::Rect AreaOf(const engine::RectTransform& rect) {
  const auto corners = rect.WorldCorners();
  return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}
engine::Rect AreaOf(const engine::Component& component) {
  return AreaOf(*engine::RectTransform::Of(component.Object()));
}

}  // namespace

void ItemActionListController::Describe(engine::TypeBuilder<ItemActionListController>& t) {
  using C = ItemActionListController;
  t.Base<AbstractController>().Mark(engine::Steps::kLateUpdate);
  t.Field("_view", &C::_view);
  t.Field("_panels", &C::_panels);
  t.Field("_panelsRoot", &C::_panelsRoot);
  t.Field("_canvasGroup", &C::_canvasGroup);
  t.Field("_buttonsRoot", &C::_buttonsRoot);
  t.Field("_expandButton", &C::_expandButton);
  t.Field("_infoButton", &C::_infoButton);
  t.Field("_inspectButton", &C::_inspectButton);
}

void ItemActionListController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _itemsOperationProcessor, _itemsInteractionManager, _splitItemController,
            _questGuidelineManager);
  // The panels are made once. Another injection renews the services but keeps the panels, to which
  // other code here holds pointers.
  if (_mainPanel) return;
  _panels.SetContainer(scope);
  _mainPanel = &_panels.Instantiate<ItemInformationController>(*_panelsRoot);
  _alternativePanel = &_panels.Instantiate<ItemInformationController>(*_panelsRoot);
}

// Panels start hidden, and the list itself becomes opaque again in case SetShowState had hidden
// it.
void ItemActionListController::InitializeFrom(ItemSelectionController& itemSelectionController, Options options) {
  _itemSelectionController = &itemSelectionController;
  _options = std::move(options);
  for (ItemInformationController* panel : {_mainPanel, _alternativePanel}) {
    panel->InitializeFrom(*this, itemSelectionController, _options.AdditionalOnDropHandler);
    panel->SetVisible(false);
  }
  SetShowState(true);
}

void ItemActionListController::Shutdown() {
  for (ItemInformationController* panel : {_mainPanel, _alternativePanel}) panel->Shutdown();
}

// --- Opening and closing

void ItemActionListController::OnCreate() {
  for (const auto& button : {_expandButton, _infoButton, _inspectButton}) {
    // The three buttons differ in look only: the stored callback decides whether the container has
    // to be searched first.
    button->OnClick().Add(this, [this] { Expand(); });
  }
}

void ItemActionListController::OnStart() {
  // An interaction may have begun before the start step; hiding the list then would close what the
  // player has just opened.
  if (!_onExpandCallback) SetVisible(false);
}

void ItemActionListController::StartInteraction(items::Item& item, bool autoExpandInfo, engine::RectTransform& target,
                                                bool victimEquipment,
                                                std::optional<items::ItemStatusId> additionalStatuses,
                                                bool doNotUpdateItemPrice) {
  SetVisible(true);
  // Runs now or much later, after a click or a finished search. It therefore shares ownership of
  // the item, and holds the cell by a reference that is tested before use.
  const auto openPanel = [this, &panel = victimEquipment ? *_alternativePanel : *_mainPanel,
                          item = item.shared_from_this(), additionalStatuses, doNotUpdateItemPrice,
                          cell = engine::Ref(&target)] {
    if (!cell) return;
    // Asked when the panel opens, not when the item is selected, as the answer may have changed in
    // between.
    if (!Answer(_options.CanShowInformationCheck, *item, true)) return _itemSelectionController->ResetInteractionItem();
    // A panel that turns to another item would otherwise leave the search of its previous one
    // running.
    if (panel.CurrentItem() != item.get()) CancelInspection(panel);
    panel.ShowInfo(*item, additionalStatuses, Answer(_options.InfoOnlyAvailableCheck, *item, false),
                   doNotUpdateItemPrice, *cell);
  };
  _targetButtonRectTransform = &target;
  // Kept until the list closes, so the same button can open the panel again after Close has
  // brought it back.
  _onExpandCallback = [this, openPanel, item = item.shared_from_this()] {
    if (IsInspected(*item)) return openPanel();
    Inspect(*item, openPanel);
  };
  // Items that aren't inspected skip the button, and their search begins at once.
  if (autoExpandInfo || !IsInspected(item)) return Expand();
  ShowExpandButton(item);
}

void ItemActionListController::Expand() {
  HideExpandButton();
  if (const auto expand = _onExpandCallback) expand();  // a copy: the call may clear it
}

void ItemActionListController::StopInteraction(const core::UniqueId& itemId) {
  for (ItemInformationController* panel : {_mainPanel, _alternativePanel}) {
    if (!panel->CurrentItem() || panel->CurrentItem()->Id() != itemId) continue;
    // Comes before hiding, because the operation is found through the panel's current item.
    CancelInspection(*panel);
    panel->SetVisible(false);
    break;
  }
  HideIfNothingIsShown();
}

// Leaves open containers alone, so that their content stays visible while something else in the
// list closes.
void ItemActionListController::StopInteractionIfNotContainer() {
  for (ItemInformationController* panel : {_mainPanel, _alternativePanel})
    if (!panel->CurrentItem() || !panel->CurrentItem()->IsContainer()) panel->SetVisible(false);
  HideIfNothingIsShown();
}

void ItemActionListController::HideIfNothingIsShown() {
  if (!_mainPanel->IsVisible() && !_alternativePanel->IsVisible()) SetVisible(false);
}

// Also runs from the late update, when the panels may not have been made yet; hence the null test.
void ItemActionListController::CloseLostItems() {
  for (ItemInformationController* panel : {_mainPanel, _alternativePanel})
    if (panel && panel->HasLostItem()) Close(*panel);
}

void ItemActionListController::OnBeforeClose() {
  for (ItemInformationController* panel : {_mainPanel, _alternativePanel})
    if (panel) panel->SetVisible(false);
  HideExpandButton();
  // Without a target, the late update stops placing the buttons.
  _targetButtonRectTransform = nullptr;
  _onExpandCallback = nullptr;
}

// Invisible isn't enough: a transparent list would still catch clicks, so both settings change
// together.
void ItemActionListController::SetShowState(bool show) const {
  _canvasGroup->SetAlpha(show ? 1.0f : 0.0f);
  _canvasGroup->SetBlocksPointer(show);
}

bool ItemActionListController::IsShowItemInfo(const core::UniqueId& itemId) const {
  return std::ranges::any_of(std::array{_mainPanel, _alternativePanel}, [&](const ItemInformationController* panel) {
    return panel->CurrentItem() && panel->CurrentItem()->Id() == itemId;
  });
}

// Tells whether a panel shows something that lies in the given container, not whether it shows the
// container itself.
bool ItemActionListController::IsShowParent(const items::Item& item) const {
  return item.IsContainer() &&
         std::ranges::any_of(std::array{_mainPanel, _alternativePanel}, [&](const ItemInformationController* panel) {
           return panel->CurrentItem() && item.Container()->FindItem(panel->CurrentItem()->Id(), true);
         });
}

bool ItemActionListController::IsShowContainer() const {
  return std::ranges::any_of(std::array{_mainPanel, _alternativePanel}, [](const ItemInformationController* panel) {
    return panel->CurrentItem() && panel->CurrentItem()->IsContainer();
  });
}

void ItemActionListController::OverridePreferableInfoAlignmentToRight(bool right) {
  // Sets the side that the buttons try first; the panels get the same preference.
  _alignToLeft = !right;
  _mainPanel->SetPreferableAlignmentRight(right);
  _alternativePanel->SetPreferableAlignmentRight(right);
}

// --- The buttons beside the cell

void ItemActionListController::ShowExpandButton(const items::Item& item) {
  const bool isModule = item.Parent() && items::GetSlots(*item.Parent());
  const bool showsContent = item.IsContainer() && !isModule && Answer(_options.ShowContainerViewCheck, item, true);
  const bool isInspected = IsInspected(item);
  _expandButton->SetVisible(showsContent && isInspected);
  _infoButton->SetVisible(!showsContent && isInspected);
  _inspectButton->SetVisible(showsContent && !isInspected);
  if (showsContent && !isInspected) {
    // A red button warns that the search would be refused now. It can still be clicked, which
    // shows the reason.
    const bool canInspect = _itemsOperationProcessor->CanExecute(*MakeInspection(item));
    _inspectButton->SetStyle(canInspect ? UiStyle::Green : UiStyle::Red);
  }
  _buttonsRoot->Object().SetActive(true);
  ChooseButtonsSide();
}

// The buttons go where they hide the fewest items and texts, but stay on the screen.
void ItemActionListController::ChooseButtonsSide() {
  const engine::Canvas* canvas = engine::RootCanvas(_targetButtonRectTransform->Object());
  if (!canvas) return;
  const engine::SceneObject& cell = _targetButtonRectTransform->Object();
  const auto* row = cell.FindAbove<ButtonController>();  // recipes, for example, are buttons with a cell in them
  const engine::SceneObject& own = row ? row->Object() : cell;
  engine::RectTransform* list = row ? engine::RectTransform::Of(own)->ParentRect() : nullptr;
  if (list) engine::RebuildNow(*list);  // new rows overlap until their list is laid out
  // The areas that should stay visible. An area may be listed several times, and then weighs that
  // much more.
  std::vector<engine::Rect> needed;
  for (const ItemView* other : canvas->Object().FindAllBelow<ItemView>(engine::Search::Active)) {
    const bool isCell = other->Object().FindAllBelow<ItemView>().size() == 1;  // and not the row around a cell
    if (isCell && &other->Object() != &cell && !other->ItemId().IsEmpty()) needed.push_back(AreaOf(*other));
  }
  // The name and the price beside the cell matter most: the player is about to read them. Then come other buttons.
  const auto* tile = cell.FindAbove<ItemViewDataAdapter>();
  for (const engine::Label* label : canvas->Object().FindAllBelow<engine::Label>(engine::Search::Active)) {
    const engine::SceneObject& text = label->Object();
    if (label->Text().empty() || text.IsBelow(own) || text.IsBelow(_buttonsRoot->Object())) continue;
    const bool isButton = text.FindAbove<ButtonController>() || text.FindAbove<ItemReceiverView>();
    const int weight = tile && text.IsBelow(tile->Object()) ? 3 : isButton ? 2 : 1;
    // Repeating the area makes a plain count work as a weighted sum. A side that covers the item's
    // price scores 3 and loses to one that covers two ordinary labels, which scores 2.
    needed.insert(needed.end(), static_cast<size_t>(weight), AreaOf(*label));
  }
  // Measures by really moving the buttons to the side. A side that doesn't fit on the screen gets
  // the largest score, so it wins only if none fits.
  const auto countHidden = [&](size_t side) {
    PlaceButtons(side);
    if (!AreButtonsOnScreen()) return std::numeric_limits<ptrdiff_t>::max();
    const engine::Rect area = AreaOf(*_buttonsRoot);
    return std::ranges::count_if(needed, [&area](const engine::Rect& other) { return area.Overlaps(other); });
  };
  const std::array<size_t, kSides.size()> sides = {_alignToLeft ? 0u : 1u, _alignToLeft ? 1u : 0u, 2, 3, 4, 5};
  // The first of equal scores wins, so the preferred side comes first in the array. If no side
  // fits, it is used as well.
  _buttonsSide = *std::ranges::min_element(sides, {}, countHidden);
  // Measuring has left the buttons on whichever side was tried last.
  PlaceButtons(_buttonsSide);
}

void ItemActionListController::HideExpandButton() {
  _buttonsRoot->Object().SetActive(false);
}

void ItemActionListController::OnLateUpdate() {
  CloseLostItems();
  // Keeps the buttons beside their cell, which may scroll, or get another place when the screen's size changes.
  if (!_targetButtonRectTransform || !_buttonsRoot->Object().IsActiveSelf()) return;
  // Keeps the chosen side as long as it fits. Choosing anew in each frame would search the whole
  // canvas and could make the buttons jump.
  PlaceButtons(_buttonsSide);
  // There is no place on the screen beside a cell that has been scrolled off it.
  const bool isCellOnScreen = AreaOf(*this).Overlaps(AreaOf(*_targetButtonRectTransform));
  if (isCellOnScreen && !AreButtonsOnScreen()) ChooseButtonsSide();
}

// The panels were placed for the old size. The buttons need nothing here, as the late update moves
// them anyway.
void ItemActionListController::OnRectChanged() {
  for (const ItemInformationController* panel : {_mainPanel, _alternativePanel})
    if (panel) panel->Place();
}

// For a cell from (100, 200) to (140, 240) and buttons of 60 by 30, side 0 puts their lower right
// corner at (100, 200), so they cover x from 40 to 100. Side 1 puts their upper left corner at
// (140, 240), and they cover x from 140 to 200.
void ItemActionListController::PlaceButtons(size_t side) const {
  _buttonsRoot->SetPivot(kSides[side].Pivot);
  _buttonsRoot->SetPosition(_targetButtonRectTransform->WorldCorners()[kSides[side].CellCorner]);
}

// This controller's own rectangle stands for the screen. Two opposite corners are enough, since
// both areas are upright rectangles.
bool ItemActionListController::AreButtonsOnScreen() const {
  const engine::Rect screen = AreaOf(*this), area = AreaOf(*_buttonsRoot);
  return screen.Contains(area.Min()) && screen.Contains(area.Max());
}

// --- Searching containers

items::ItemOperationPtr ItemActionListController::MakeInspection(const items::Item& item) const {
  if (_itemsOperationProcessor->IsBattleSession())
    return std::make_shared<items::InspectItemsContainerContinuousOperation>(item.Id());
  return std::make_shared<items::InspectItemsContainerRequest>(item.Id());
}

// Does not run the continuation for an item that is already inspected, so callers who need it must
// test that first, as the expand callback does. In battle the continuation runs while the search
// is going on, otherwise only after it has succeeded.
void ItemActionListController::Inspect(const items::Item& item, std::function<void()> continuation) {
  if (IsInspected(item)) return;
  const items::ItemOperationPtr operation = MakeInspection(item);
  if (_itemsOperationProcessor->IsBattleSession()) {
    // The answer may come after the list is gone, so this keeps the item's id and a tested
    // reference instead of relying on the list.
    const auto refuse = [self = engine::Ref(this), id = item.Id()](const items::ErrorInfo& reason) {
      if (!self) return;
      self->StopInteraction(id);
      self->_itemSelectionController->ResetInteractionItem();
      self->_uiManager->ShowMessageBox(reason, true);
    };
    if (!_itemsOperationProcessor->CanExecute(*operation)) return refuse(operation->GetErrorInfo());
    // The panel shows the progress at once, and closes when the server refuses: somebody else searches the container.
    Execute(operation, [refuse](const items::IItemsOperationProcessor::OperationResult& result) {
      if (!result.Success) refuse(result.ErrorInfo);
    });
    if (continuation) continuation();
    return;
  }
  // Outside battle there is no progress to show, so input is locked while the request runs. The
  // callback captures the lock to keep it beyond this function.
  const InputLock lock(Object().FindAbove<UiManager>(), _inspectButton.Get());
  Execute(operation, [self = engine::Ref(this), lock, continuation = std::move(continuation)](
                         const items::IItemsOperationProcessor::OperationResult& result) {
    if (!self) return;
    if (!result.Success) return self->_uiManager->ShowMessageBox(result.ErrorInfo, true);
    // The player may have closed the list during the request, and a panel must not pop up then.
    if (continuation && self->IsVisible()) continuation();
  });
}

// Does nothing if the panel is empty or the content is known. Must be called before the panel is
// hidden or gets another item.
void ItemActionListController::CancelInspection(const ItemInformationController& panel) const {
  const items::Item* item = panel.CurrentItem();
  if (!item || IsInspected(*item)) return;
  // The item may take part in an operation of another kind, such as a move, which has to go on.
  // Requests from outside battle have a different type too and aren't cancelled.
  const auto& operation = item->GetComponent<items::BaseComponent>()->ParticipateInOperation();
  if (operation && _itemsOperationProcessor->GetOperationType(operation->OperationId) ==
                       &items::InspectItemsContainerContinuousOperation::StaticType())
    _itemsOperationProcessor->Cancel(operation->OperationId, nullptr);
}

// --- Requests of the panels

bool ItemActionListController::ShowDescriptionFirst(const items::Item& item) const {
  return Answer(_options.ShowDescriptionFirstCheck, item, false);
}

bool ItemActionListController::IsNeedShowContainerView(const ItemInformationController&,
                                                       const items::Item& item) const {
  return Answer(_options.ShowContainerViewCheck, item, true);
}

// The panel now shows the item, so the button that offers to open it has to go.
void ItemActionListController::SetItem(ItemInformationController&, items::Item&) {
  HideExpandButton();
}

void ItemActionListController::Close(ItemInformationController& panel) {
  CancelInspection(panel);
  // Held here because the panel may give up its item when it is hidden, and the button below still
  // needs it.
  const items::ItemPtr item = panel.CurrentItem() ? panel.CurrentItem()->shared_from_this() : nullptr;
  panel.SetVisible(false);
  // Goes one step back, to the button beside the cell, and leaves the item selected. Otherwise the
  // selection ends too.
  if (item && _hideInfoOnClose) return ShowExpandButton(*item);
  _itemSelectionController->ResetInteractionItem();
  HideIfNothingIsShown();
}

// Unlike Close, this ends the selection without hiding the panel itself or returning to the
// button.
void ItemActionListController::Back(ItemInformationController& panel) {
  CancelInspection(panel);
  _itemSelectionController->ResetInteractionItem();
}

void ItemActionListController::SplitItem(ItemInformationController& panel, items::Item& item) {
  const auto* stack = item.GetComponent<items::StackableComponent>();
  if (!stack || !stack->CanBeSplitted()) return;
  // The count isn't chosen yet, so the guideline is asked with 0, before the player is bothered
  // with the number box.
  if (!_questGuidelineManager->IsCorrectGuidelineItemOperation(items::SplitItemOperationRequest(item, 0), true)) return;
  const auto split = [self = engine::Ref(this), &panel, item = item.shared_from_this()](int32_t count) {
    if (!self) return;
    const auto operation = std::make_shared<items::SplitItemOperationRequest>(*item, count);
    // Goes straight to the processor, so a refusal has to be read from the operation and shown
    // here.
    if (self->_itemsOperationProcessor->Execute(operation)) return panel.OnBackClick();
    self->_uiManager->ShowMessageBox(operation->GetErrorInfo(), true);
  };
  // The whole stack can't be chosen, since that would leave nothing behind to split from.
  _splitItemController->InitializeFrom(item, stack->Quantity, split, {}, /*canSelectWholeStack=*/false);
}

// Ignores anything but magazines and firearms. The panel goes back as soon as the operation is
// accepted, not when the last cartridge is out.
void ItemActionListController::UnloadCartridges(ItemInformationController& panel, items::Item& item) {
  if (!item.HasComponent<items::MagazineComponent>() && !item.HasComponent<items::FirearmComponent>()) return;
  items::ItemOperationPtr operation;
  if (_itemsOperationProcessor->IsBattleSession()) {
    operation = std::make_shared<items::UnloadCartridgesContinuousOperation>(item.Id());
  } else {
    operation = std::make_shared<items::UnloadCartridgesRequest>(item.Id());
  }
  if (Execute(operation)) panel.OnBackClick();
}

// Turns only items that lie directly in a container. The turn is a move within the same parent, so
// the item may end up in a nearby cell if it doesn't fit in its own.
void ItemActionListController::RotateItem(ItemInformationController& panel, items::Item& item) {
  const items::Item* parent = item.Parent();
  if (!parent || !parent->IsContainer()) return;
  const items::Cell cell = FindCellForRotate(item, *parent->Container());
  if (cell == items::Cell::None) return _uiManager->ShowMessageBox(items::ErrorCodes::CantRotateItem, true);
  if (Execute(std::make_shared<items::AddItemOperation>(item.Id(), parent->Id(), cell, /*rotate=*/true)))
    panel.OnBackClick();
}

void ItemActionListController::InspectItem(ItemInformationController&, items::Item& item) {
  // The panel that asked is already open, so nothing has to follow the search.
  Inspect(item, {});
}

// Returns whether the operation was accepted; its outcome comes later through the callback. A
// caller with its own callback replaces the default one and must report a failed result itself, as
// Inspect does.
bool ItemActionListController::Execute(const items::ItemOperationPtr& operation,
                                       items::IItemsOperationProcessor::ResultCallback resultCallback) const {
  // Captures the manager and not this list, so a late error can still be shown after the list is
  // gone.
  const auto showError = [uiManager = _uiManager](const items::ErrorInfo& errorInfo) {
    uiManager->ShowMessageBox(errorInfo, true);
  };
  if (!resultCallback) {
    resultCallback = [showError](const items::IItemsOperationProcessor::OperationResult& result) {
      if (!result.Success) showError(result.ErrorInfo);
    };
  }
  items::ErrorInfo errorInfo;
  return _itemsInteractionManager->Interact(operation, errorInfo, std::move(resultCallback), showError);
}

}  // namespace ui
