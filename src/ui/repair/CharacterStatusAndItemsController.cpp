/*
 * Fills a grid with repair kits, dims those that can't help, and turns a drop on a body part or a
 * click on the button into a repair operation. Whether there is an account decides between shelter
 * and raid, and so which operation runs and what is refreshed. InitializeFrom has to come before
 * opening, because opening reads the equipment and the health through the pointers that it stores.
 * Kits keep their place in a cached list, and the current damage is kept as a mask; dimming
 * combines both with the kit in use. While the screen is open, events and a periodic update keep
 * these up to date.
 */
#include "ui/repair/CharacterStatusAndItemsController.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "core/time/DateTimeUtils.h"
#include "engine/process/FrameClock.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/damage/RepairScheduler.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/events/ItemEvents.h"
#include "items/operations/body/RepairBodyContinuousOperation.h"
#include "items/operations/body/RepairBodyPartItemOperation.h"
#include "items/operations/body/RepairFullBodyOperation.h"
#include "meta/account/AccountContext.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/DoInstantlyView.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/items/screens/character/AccountBalanceController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/views/containers/LooseItems.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/repair/CharacterStatusController.h"
#include "ui/screens/FullRepairOffer.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiManager.h"

namespace ui {

using items::BodyPartStatus;
using items::Item;

void CharacterStatusAndItemsController::Describe(engine::TypeBuilder<CharacterStatusAndItemsController>& t) {
  using C = CharacterStatusAndItemsController;
  t.Base<AbstractController>().Implements<IShelterScreen>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &C::_view);
  t.Field("_shelterUpdateInterval", &C::_shelterUpdateInterval);
  t.Field("_sessionUpdateInterval", &C::_sessionUpdateInterval);
  t.Field("_containerWeight", &C::_containerWeight);
  t.Field("_characterStatusController", &C::_characterStatusController);
  t.Field("_itemSelectionController", &C::_itemSelectionController);
  t.Field("_itemsContainerView", &C::_itemsContainerView);
  t.Field("_itemsContainerLayoutElement", &C::_itemsContainerLayoutElement);
  t.Field("_noItemsLabel", &C::_noItemsLabel);
  t.Field("_autoRepairTimerRoot", &C::_autoRepairTimerRoot);
  t.Field("_autoRepairTimer", &C::_autoRepairTimer);
  t.Field("_instantRepairRoot", &C::_instantRepairRoot);
  t.Field("_doInstantlyView", &C::_doInstantlyView);
  t.Field("_accountBalanceController", &C::_accountBalanceController);
  t.Field("_timeFakeAnimation", &C::_timeFakeAnimation);
  t.Field("_repairAllDamageMessage", &C::_repairAllDamageMessage);
  t.Field("_conditionIsPerfectMessage", &C::_conditionIsPerfectMessage);
}

// The settings are kept as a pointer into the repository's data, so that data has to outlive this
// controller.
void CharacterStatusAndItemsController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _photoStudioManager, _itemsOperationProcessor, _itemActionListManager,
            _itemActionListController, _draggableItemController, _uiManager);
  _repairSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().RepairSettings;
}

void CharacterStatusAndItemsController::OnCreate() {
  // Both callbacks are set once here, not at each opening, so they don't pile up when the screen
  // is reopened.
  _doInstantlyView->DoInstantlyButton().OnClick().Add(this, [this] { OnInstantRepairClicked(); });
  _autoRepairTimer->SetOnCountdownFinishedCallback(
      [this] { _eventManager->Publish(core::RequestUpdateAutoRepairEventArgs()); });
}

// The context always supplies an account, so this path means shelter mode.
void CharacterStatusAndItemsController::InitializeFrom(const ShelterScreenContext& context) {
  InitializeFrom(context.Equipment, &context.Inventory, context.DataProvider, &context.AccountContext);
}

void CharacterStatusAndItemsController::InitializeFrom(items::Equipment& equipment, items::IItemsContainer* inventory,
                                                       const items::ItemsOperationContext::IDataProvider& dataProvider,
                                                       const meta::AccountContext* accountContext) {
  _equipment = &equipment;
  _inventory = inventory;
  _dataProvider = &dataProvider;
  _accountContext = accountContext;
  ItemSelectionController& selection = *_itemSelectionController;
  // The selection finds items through FindItem, so it sees the same equipment and inventory as the
  // rest of this class. Kits dropped on the body come back through UseKit.
  selection.InitializeFrom([this](const core::UniqueId& itemId) { return FindItem(itemId); }, nullptr,
                           {.EnableClickInteraction = true});
  _characterStatusController->InitializeFrom(
      dataProvider, selection,
      [this](const core::UniqueId& itemId, int32_t bodyPartId) { UseKit(itemId, bodyPartId); });
  _accountBalanceController->InitializeFrom();
}

void CharacterStatusAndItemsController::Shutdown() {
  // Hiding comes first, while the provider and the account are still set. Afterwards the null
  // provider stops OnUpdate and tells a repair that is still being awaited not to touch the grid.
  SetVisible(false);
  _characterStatusController->Shutdown();
  _accountBalanceController->Shutdown();
  _dataProvider = nullptr;
  _accountContext = nullptr;
}

const items::IHealthDataProvider* CharacterStatusAndItemsController::Health() const {
  return _dataProvider->GetPlayerHealthDataProvider(_dataProvider->GetLocalConnectionIdHackReplaceWithAccountContext());
}

const items::RepairScheduler* CharacterStatusAndItemsController::RepairScheduler() const {
  return _dataProvider->GetPlayerRepairScheduler(_dataProvider->GetLocalConnectionIdHackReplaceWithAccountContext());
}

bool CharacterStatusAndItemsController::HasNotification() const {
  // The mode is tested first because the account and the provider are set and cleared together:
  // before InitializeFrom and after Shutdown, Health would go through a null provider.
  const items::IHealthDataProvider* health = IsShelterMode() ? Health() : nullptr;
  return health && !health->IsFullHealth();
}

// --- Opening and closing

void CharacterStatusAndItemsController::SetVisible(bool value) {
  _characterStatusController->SetVisible(value);
  // The balance is shown only in the shelter, since a raid has no account to pay from.
  _accountBalanceController->SetVisible(value && IsShelterMode());
  AbstractController::SetVisible(value);
}

void CharacterStatusAndItemsController::OnAfterOpen() {
  ItemSelectionController& selection = *_itemSelectionController;
  _itemActionListController->InitializeFrom(selection, {.InfoOnlyAvailableCheck = [](const Item&) { return true; }});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
  // The filter rejects repair kits. It is set on a manager that comes from the scope, so
  // OnBeforeClose has to clear it again.
  _itemActionListManager->SetActionsFilter(
      [](const Item& item) { return !item.HasComponent<items::RepairKitComponent>(); });

  // The waiting time starts anew, as the calls below already bring everything up to date.
  _sinceUpdate = 0;
  UpdateAutoRepairTimer();
  UpdateInstantRepair();
  InitializeItems();
  // New health changes both the price of a full repair and the set of kits that help.
  _eventManager->Subscribe<core::AccountHealthChangedEventArgs>(
      [this](const auto&) {
        UpdateInstantRepair();
        UpdateRepairMask();
      },
      this);
  // The event comes for other items too; UpdateKit ignores those without a view in the grid.
  _eventManager->Subscribe<items::ItemChangedEventArgs>([this](const auto& eventArgs) { UpdateKit(eventArgs.ItemId); },
                                                        this);
  _eventManager->Subscribe<core::ResponseUpdateAutoRepairEventArgs>([this](const auto&) { UpdateAutoRepairTimer(); },
                                                                    this);
  CheckBodyPartStates();
  // CheckBodyPartStates updates the mask only if a part has changed since the last check, and its
  // cache survives closing. The grid has just been filled again, so without this call its views
  // could stay without the right dimming. It has to follow InitializeItems for the same reason.
  UpdateRepairMask();
}

void CharacterStatusAndItemsController::OnBeforeClose() {
  _itemActionListManager->ClearActionsFilter();
  // Removes all three subscriptions at once, since OnAfterOpen registered them with this object as
  // the key.
  _eventManager->UnsubscribeByKey(this);
  ItemSelectionController& selection = *_itemSelectionController;
  selection.ResetSelection();
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(nullptr);
}

void CharacterStatusAndItemsController::OnUpdate() {
  if (!_dataProvider) return;
  _sinceUpdate += static_cast<float>(engine::FrameClock::Get().Delta());
  // The time beyond the interval is dropped. With the default of 0.25 s in a raid and frames of
  // 0.1 s, the sum reaches 0.3 in the third frame, the update runs, and counting restarts at 0.
  if (_sinceUpdate < (IsShelterMode() ? _shelterUpdateInterval : _sessionUpdateInterval)) return;
  _sinceUpdate = 0;
  if (IsShelterMode()) {
    // Time alone can change the offer in the shelter, because the body recovers by itself; damage
    // is reported there by an event.
    UpdateInstantRepair();
  } else {
    CheckBodyPartStates();
  }
}

// --- Repair kits

Item* CharacterStatusAndItemsController::FindItem(const core::UniqueId& itemId) const {
  if (Item* item = _equipment->FindItem(itemId)) return item;
  return _inventory ? _inventory->FindItem(itemId, true) : nullptr;
}

// Collects the kits in three groups: those in equipment slots that repairs may use, those in the
// inventory, and those in the other slots. The order matters, as a single index then separates
// usable kits from unusable ones.
void CharacterStatusAndItemsController::InitializeItems() {
  std::vector<Item*> kits;
  const auto isRepairKit = [](const Item& item) {
    const auto* durability = item.GetComponent<items::DurabilityComponent>();
    // A kit without durability, or with infinite durability, isn't listed.
    return item.HasComponent<items::RepairKitComponent>() && durability && !durability->InfiniteDurability();
  };
  const auto addEquipped = [&](bool usable) {
    const auto isInSlot = [&](items::EquipmentSlotType type) {
      const auto& slots = _repairSettings->UsableEquipmentSlotTypes;
      // One test serves both passes: with true it accepts the slots in the settings, with false
      // exactly the others, so no slot is visited in both.
      return (std::ranges::find(slots, type) != slots.end()) == usable;
    };
    items::EquipmentUtils::GatherAllCompatibleItemsFromEquipmentSlots(*_equipment, isRepairKit, isInSlot, kits);
  };
  addEquipped(true);
  items::EquipmentUtils::GatherAllCompatibleItemsFromItemsContainer(_inventory, isRepairKit, kits);
  // Has to be read between the second and the third group. With 2 kits in usable slots and 3 in
  // the inventory it is 5, so the kits at 0 to 4 are usable and the rest are not.
  _unusableRepairKitsStartIndex = kits.size();
  addEquipped(false);

  _itemsCache.clear();
  for (const Item* kit : kits) _itemsCache.push_back(kit->Id());
  _noItemsLabel->SetVisible(kits.empty());
  ShowLooseItems({.View = *_itemsContainerView,
                  .Element = *_itemsContainerLayoutElement,
                  .Width = _containerWeight,
                  .HasSpareRows = true},
                 kits, *_draggableItemController, *_itemSelectionController, *_photoStudioManager);
}

// Refreshes the view of one kit, or removes it once the item no longer exists. The cached list
// isn't shortened then, so the index of the first unusable kit stays right for those that remain.
void CharacterStatusAndItemsController::UpdateKit(const core::UniqueId& itemId) {
  ItemView* itemView = _itemsContainerView->FindItemView(itemId);
  if (!itemView) return;
  if (const Item* item = FindItem(itemId)) {
    itemView->InitializeFrom(item, /*setupSize=*/false, /*enableClickInteraction=*/true);
    itemView->SetRotated(false);
    // Set again after the view is initialized, from the current mask and the kit in use.
    UpdateDimOverlay(*itemView);
  } else {
    _itemsContainerView->RemoveItemView(*itemView);
  }
}

bool CharacterStatusAndItemsController::IsUnusable(const core::UniqueId& kitId) const {
  // An id that isn't in the list gives the list's size, which is never below the start index, so
  // unknown kits count as unusable. With 7 kits and a start index of 5, place 4 is usable, while 5
  // and an unknown id, at 7, are not.
  const auto place = static_cast<size_t>(std::ranges::find(_itemsCache, kitId) - _itemsCache.begin());
  return place >= _unusableRepairKitsStartIndex;
}

void CharacterStatusAndItemsController::UpdateDimOverlay(ItemView& itemView) const {
  const Item* item = FindItem(itemView.ItemId());
  const auto* kit = item ? item->GetComponent<items::RepairKitComponent>() : nullptr;
  // The test for a missing kit has to stay first: it also covers a missing item, which the later
  // terms dereference.
  itemView.SetDimOverlay(!kit || item->Id() == _currentItemId || IsUnusable(item->Id()) ||
                         kit->ExcludesOptions(_cachedBodyPartStatus));
}

// Without a scheduler the body counts as undamaged. All views are dimmed anew, since a change in
// the mask can affect any kit.
void CharacterStatusAndItemsController::UpdateRepairMask() {
  const items::RepairScheduler* scheduler = RepairScheduler();
  _cachedBodyPartStatus = scheduler ? scheduler->GetBodyPartsMaskForRepair() : BodyPartStatus::Normal;
  const ItemsContainerView& grid = *_itemsContainerView;
  for (int32_t i = 0; i < grid.ItemViewsCount(); ++i) UpdateDimOverlay(*grid.GetItemView(i));
}

// Compares all body parts with their last state: in raids, no event tells of new wounds.
void CharacterStatusAndItemsController::CheckBodyPartStates() {
  const items::IHealthDataProvider* health = Health();
  if (!health) return;
  constexpr float kSameHealth = 0.5f;
  bool hasChanged = false;
  for (const auto& [bodyPartId, itemId] : health->GetBodyPartsItemsIds()) {
    const auto state = health->TryGetBodyPartState(bodyPartId);
    if (!state) continue;
    const items::BodyPartState* cached = _cachedBodyPartStates.Find(bodyPartId);
    // A part seen for the first time has no cached state and so counts as changed. The tolerance
    // keeps tiny differences in the maximum from causing an update.
    if (cached && cached->Status == state->Status && std::abs(cached->MaxHealth - state->MaxHealth) <= kSameHealth)
      continue;
    _cachedBodyPartStates[bodyPartId] = *state;
    hasChanged = true;
  }
  if (hasChanged) UpdateRepairMask();
}

// --- Repair with a kit

void CharacterStatusAndItemsController::UseKit(const core::UniqueId& itemId, int32_t bodyPartId) {
  const Item* item = FindItem(itemId);
  const auto* kit = item ? item->GetComponent<items::RepairKitComponent>() : nullptr;
  // Only one kit can be in use at a time; further drops are ignored without a message until the
  // current one is released.
  if (!kit || !_currentItemId.IsEmpty()) return;
  const items::RepairScheduler* scheduler = RepairScheduler();
  const BodyPartStatus status = scheduler ? scheduler->GetBodyPartStatus(bodyPartId) : BodyPartStatus::Normal;
  const auto& messages = *battle::LocalizationConstantsAsset::Instance();
  // A missing scheduler also gives Normal and ends here, so the scheduler isn't null in the checks
  // below.
  if (status == BodyPartStatus::Normal)
    return _uiManager->ShowMessageBox(messages.CantUseRepairMedKitForNoMalfunctions, {});
  if (IsUnusable(itemId)) return _uiManager->ShowMessageBox(messages.CantUseRepairMedKitFrom, {});
  if (kit->ExcludesOptions(status)) return _uiManager->ShowMessageBox(messages.CantUseRepairMedKitForStatus, {});
  if (!scheduler->CheckBodyPartToRepair(bodyPartId, kit->GetAllOptionsMask()))
    return _uiManager->ShowMessageBox(messages.CantUseRepairMedKitForRepairStatus, {});
  if (IsShelterMode()) {
    RepairBodyPart(itemId, bodyPartId);
  } else {
    // In a raid, neither the kit in use nor the animation is set here; the started operation
    // itself makes the body ignore further drops.
    _itemsOperationProcessor->Execute(std::make_shared<items::RepairBodyContinuousOperation>(
        items::RepairStrategyType::BodyPart, BodyPartStatus::Normal, itemId, bodyPartId, false));
  }
}

// The id is taken by value because the coroutine goes on after the caller has returned, when a
// reference could be dangling.
engine::Task<> CharacterStatusAndItemsController::RepairBodyPart(core::UniqueId itemId, int32_t bodyPartId) {
  // Has to be set before UpdateKit, which then dims the kit because it is in use.
  _currentItemId = itemId;
  UpdateKit(itemId);
  _characterStatusController->PlayFakeAnimation(bodyPartId, _timeFakeAnimation, [this] {
    // The id is cleared before UpdateKit, or the kit would be dimmed again as still in use.
    const core::UniqueId usedItemId = std::exchange(_currentItemId, core::UniqueId::Empty);
    UpdateKit(usedItemId);
  });
  const auto operation = std::make_shared<items::RepairBodyPartItemOperationRequest>(itemId, bodyPartId);
  auto repair =
      ExecuteBesideOthers(*_uiManager, *_itemsOperationProcessor, operation, _doInstantlyView->DoInstantlyButton());
  co_await repair;
  _eventManager->Publish(core::RequestUpdateAutoRepairEventArgs());
  _characterStatusController->StopFakeAnimation(bodyPartId);
  // The screen may have been shut down during the wait. The event above is still published, but
  // the kits can no longer be refreshed.
  if (!_dataProvider) co_return;
  // The operation may have worn the kit or used it up, and the body now has different damage, so
  // both the view and the mask are renewed.
  UpdateKit(itemId);
  UpdateRepairMask();
}

// --- Repair without kits

void CharacterStatusAndItemsController::OnInstantRepairClicked() {
  if (!_dataProvider) return;
  // Relies on the state that UpdateInstantRepair last gave the button.
  if (_doInstantlyView->CurrentState() == DoInstantlyView::State::Unavailable)
    return _uiManager->ShowMessageBox(items::ErrorCodes::NotEnoughZazoruInPlayer, true);
  // The offer is computed again, because the last periodic update may be seconds old; the question
  // then names the current price.
  const std::optional<FullRepairOffer> offer = GetFullRepairOffer(*_dataProvider);
  if (!offer) return _uiManager->ShowMessageBox(_conditionIsPerfectMessage, {});
  battle::MessageBoxConfiguration question = _repairAllDamageMessage;
  question.Message.Variables().Set("money-count", std::make_shared<engine::StringVariable>(offer->Price));
  _uiManager->ShowMessageBox(
      question,
      [self = engine::Ref(this)] {
        if (self) self->RepairFullBody();
      },
      true);
}

engine::Task<> CharacterStatusAndItemsController::RepairFullBody() {
  const auto operation = std::make_shared<items::RepairFullBodyOperationRequest>();
  auto repair =
      ExecuteBesideOthers(*_uiManager, *_itemsOperationProcessor, operation, _doInstantlyView->DoInstantlyButton());
  co_await repair;
  _eventManager->Publish(core::RequestUpdateAutoRepairEventArgs());
}

// Shows the countdown only in the shelter and only while there is something to repair. When the
// countdown ends, it requests an update, and the response event leads back here to start the next
// one or to hide it.
void CharacterStatusAndItemsController::UpdateAutoRepairTimer() {
  std::optional<meta::AccountContext::AutoRepairCountdown> countdown;
  if (IsShelterMode() && GetFullRepairOffer(*_dataProvider))
    countdown = _accountContext->GetAutoRepairCountdown(core::DateTimeUtils::UtcNow());
  _autoRepairTimerRoot->SetVisible(countdown.has_value());
  if (!countdown) return;
  constexpr float kShortestTime = 1;  // seconds; so that an overdue repair isn't requested each frame
  // Only the remaining time is raised, not the whole duration: with -3 s left the countdown runs
  // for 1 s, with 40 s left it runs for 40 s.
  _autoRepairTimer->StartCountdown(countdown->Duration, std::max(countdown->TimeLeft, kShortestTime));
}

void CharacterStatusAndItemsController::UpdateInstantRepair() {
  std::optional<FullRepairOffer> offer;
  // The mode has to be tested first, as the account is null in raids. Once the automatic repair is
  // complete, nothing is offered for money.
  if (IsShelterMode() && !_accountContext->IsCompleteAutoRepair(core::DateTimeUtils::UtcNow()))
    offer = GetFullRepairOffer(*_dataProvider);
  _instantRepairRoot->SetVisible(offer.has_value());
  using Balance = AccountBalanceController::State;
  // Without an offer the balance returns to normal, so that a warning from an earlier offer
  // doesn't remain.
  _accountBalanceController->SetState(!offer || offer->CanPay ? Balance::Normal : Balance::NotEnough);
  if (!offer) return;
  DoInstantlyView& button = *_doInstantlyView;
  button.SetPrice(offer->Price);
  button.SetState(offer->CanPay ? DoInstantlyView::State::Available : DoInstantlyView::State::Unavailable);
}

}  // namespace ui
