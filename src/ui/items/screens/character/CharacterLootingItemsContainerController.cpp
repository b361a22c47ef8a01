/*
 * Shows the player's equipment beside a target container, which may be loot, a trader's shop or
 * the player's own stash. InitializeFrom stores the settings and binds the equipment side;
 * OnAfterOpen finds the page widget, subscribes to events and fills the container side. A
 * container that isn't inspected yet is covered by an inspection view while a search is started or
 * joined, and the event of a started operation brings up its progress. Most methods read
 * `_settings` anew when they run, so these have to stay filled until Shutdown. The page is set
 * only while the screen is open.
 */
#include "ui/items/screens/character/CharacterLootingItemsContainerController.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/Task.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/account/IAccount.h"
#include "items/components/EconomicComponents.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/equipment/Equipment.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/shops/OpenShopContinuousOperation.h"
#include "ui/controllers/DropdownButtonsListController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/character/AccountBalanceController.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/character/OverallWeightController.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemControlPanelController.h"
#include "ui/items/screens/information/ItemHeaderController.h"

namespace ui {

using items::Item;

void CharacterLootingItemsContainerController::Describe(
    engine::TypeBuilder<CharacterLootingItemsContainerController>& t) {
  using Self = CharacterLootingItemsContainerController;
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &Self::_view);
  t.Field("_containerWidget", &Self::_containerWidget);
  t.Field("_characterEquipmentController", &Self::_characterEquipmentController);
  t.Field("_characterVisualController", &Self::_characterVisualController);
  t.Field("_itemHeaderController", &Self::_itemHeaderController);
  t.Field("_itemSelectionController", &Self::_itemSelectionController);
  t.Field("_overallWeightController", &Self::_overallWeightController);
  t.Field("_itemControlPanelController", &Self::_itemControlPanelController);
  t.Field("_overrideItemInformationPosition", &Self::_overrideItemInformationPosition);
  t.Field("_overrideContainerItemInformationPosition", &Self::_overrideContainerItemInformationPosition);
  t.Field("_accountBalanceController", &Self::_accountBalanceController);
  t.Field("_inventoryOperationButtons", &Self::_inventoryOperationButtons);
}

void CharacterLootingItemsContainerController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _itemsManager, _itemsOperationProcessor, _itemActionListController,
            _alertNotificationManager, _questGuidelineManager);
}

void CharacterLootingItemsContainerController::InitializeFrom(Settings settings) {
  using AutoExpandInfo = ItemSelectionController::AutoExpandInfo;
  // Stored before anything is bound, because the callbacks below read the settings through `this`
  // each time they are called.
  _settings = std::move(settings);
  _overallWeightController->InitializeFrom(*_settings.AttributesDataProvider);
  ItemSelectionController& selection = *_itemSelectionController;
  // The player can't rearrange items within the looted container.
  const auto drop = [this](const Item& dropped, const Item& target, const std::function<bool()>& defaultHandler) {
    const items::IItemsContainer* container = _settings.TargetItemsContainer;
    // Without a target container each item counts as looted, so in list mode every drop is then
    // refused.
    const auto isLooted = [&](const Item& item) { return !container || container->FindItem(item.Id(), true); };
    // In list mode, loot dropped on loot gives false and the default handler never runs. Loot
    // dropped on a worn item, or a worn item on loot, still reaches the handler, as does every
    // drop when the container isn't shown as a list.
    return !(_settings.ShowAsList && isLooted(dropped) && isLooted(target)) && defaultHandler();
  };
  selection.InitializeFrom(
      [this](const core::UniqueId& itemId) { return FindItem(itemId); }, nullptr,
      {.EnableClickInteraction = true,
       .AutoExpand = _settings.ShowAsList ? AutoExpandInfo::ForLootedContainers : AutoExpandInfo::Never,
       .AdditionalOnDropHandler = drop});
  // There may be no equipment. The slots then stay unbound, while the figure is still given the
  // template id.
  if (_settings.OwnerEquipment)
    _characterEquipmentController->InitializeFrom(*_settings.OwnerEquipment, items::ItemSlotAccess::ForOwner,
                                                  selection);
  _characterVisualController->InitializeFrom(_settings.OwnerEquipment, _settings.OwnerCharacterTemplateId, false);
  _accountBalanceController->InitializeFrom();
}

void CharacterLootingItemsContainerController::InitializeFrom(const ShelterScreenContext& context) {
  const core::ConnectionIdPtr player = context.DataProvider.GetLocalConnectionIdHackReplaceWithAccountContext();
  const meta::Account& account = context.AccountContext.Account();
  // The player's own inventory is the target here. The account is passed along because IsStash
  // compares its inventory id with the container's owner; without it the sort button would stay
  // hidden.
  InitializeFrom({.OwnerCharacterTemplateId = account.GetCharacterTemplateId(),
                  .OwnerEquipment = &context.Equipment,
                  .AttributesDataProvider = context.DataProvider.GetPlayerAttributesDataProvider(player),
                  .TargetItemsContainer = &context.Inventory,
                  .Account = &account});
}

void CharacterLootingItemsContainerController::Shutdown() {
  SetVisible(false);
  _characterEquipmentController->Clear();
  _characterVisualController->Shutdown();
  _overallWeightController->Shutdown();
  _itemHeaderController->Shutdown();
  _accountBalanceController->Shutdown();
  _itemControlPanelController->Shutdown();
  // Comes last and drops the pointers and callbacks together, so that nothing of the former
  // equipment or container is reached through the settings afterwards.
  _settings = {};
}

void CharacterLootingItemsContainerController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  _characterEquipmentController->SetVisible(value);
  _overallWeightController->SetVisible(value);
  _itemControlPanelController->SetVisible(value);
  _inventoryOperationButtons->SetState(false);
}

// --- Opening and closing

void CharacterLootingItemsContainerController::OnAfterOpen() {
  auto* page = _containerWidget.TryGetComponent<PageItemsContainerController>();
  // Without a page component the opening ends here, before any subscription.
  // `_pageItemsContainerController` then stays null, which makes OnBeforeClose return early as
  // well.
  if (!page) return;
  _pageItemsContainerController = page;
  ItemSelectionController& selection = *_itemSelectionController;
  // The check asks IsShop at the time of the call, so it follows the target that is set then.
  _itemActionListController->InitializeFrom(selection,
                                            {.InfoOnlyAvailableCheck = [this](const Item&) { return IsShop(); }});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);

  using items::ContainerChangedEventArgs;
  // The event subscriptions here share `this` as their key, which lets OnBeforeClose end them with
  // a single call.
  _eventManager->Subscribe<items::ContinuousOperationStartedEventArgs>(
      [this](const auto& eventArgs) { OnOperationStarted(eventArgs); }, this);
  _eventManager->Subscribe<ContainerChangedEventArgs>(
      [this](const auto& eventArgs) { OnContainerChanged(eventArgs.ContainerItemId); }, this);
  _eventManager->Subscribe<items::DropItemEventArgs>([this](const auto& eventArgs) { OnItemDropped(eventArgs); }, this);
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, false);
  // Refreshed elements only need to be marked again. The active guideline stays, whereas
  // UpdateGuidelines would clear it first.
  _eventManager->Subscribe<QuestGuidelineElementsRefreshedEventArgs>(
      [this](const auto&) { _questGuidelineManager->UpdateUiElementsGuidelines(*this, true); }, this);

  // The selection outlives one opening, so entries from the last time go before the current ones
  // are added.
  selection.ClearEquipments();
  selection.AddEquipment(_settings.OwnerEquipment, _overrideItemInformationPosition.Get(), false);
  // Only in list mode is the container itself added to the selection, with its own position for
  // the item information.
  if (_settings.ShowAsList)
    selection.AddContainer(_settings.TargetItemsContainer, _overrideContainerItemInformationPosition.Get(), true);
  _characterEquipmentController->Refresh();
  _characterVisualController->Refresh();
  if (_settings.OwnerEquipment) {
    // The panel receives the item that owns the container, or null when there is no target.
    items::Item* container = _settings.TargetItemsContainer ? _settings.TargetItemsContainer->Owner() : nullptr;
    _itemControlPanelController->InitializeFrom(*_settings.OwnerEquipment, selection, _itemActionListController,
                                                {.Container = container, .CanSwapFromEquipment = _settings.ShowAsList});
  }
  SetupTarget();
  // The balance is shown for a shop and for the stash. For a looted crate it stays hidden.
  _accountBalanceController->SetVisible(IsShop() || IsStash());
  SetupContainerActions();
  page->SetVisible(true);
  // Comes last, when the equipment is refreshed and the page is filled and visible, since both are
  // asked for guidelines.
  UpdateGuidelines();
}

void CharacterLootingItemsContainerController::OnBeforeClose() {
  PageItemsContainerController* page = _pageItemsContainerController.Get();
  // The page is set only by a completed OnAfterOpen, so a close without one has nothing to undo.
  if (!page) return;
  page->SetVisible(false);
  page->Shutdown();
  // From here on, UpdateGuidelines and SetUpgradeButtonCallback do nothing until the screen is
  // opened again.
  _pageItemsContainerController = nullptr;
  _accountBalanceController->SetVisible(false);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _eventManager->UnsubscribeByKey(this);
  _itemSelectionController->ResetSelection();
  _itemActionListController->SetVisible(false);
  // The action list comes from the scope and not from this screen's own fields, so the selection
  // must not keep it after closing.
  _itemSelectionController->SetItemActionList(nullptr);
}

bool CharacterLootingItemsContainerController::CanBecomeInvisible() const {
  // The screen can't be hidden while the player is required to follow a guideline on it.
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

// --- Container and guidelines

void CharacterLootingItemsContainerController::UpdateGuidelines() {
  PageItemsContainerController* page = _pageItemsContainerController.Get();
  // Returns before clearing, so a call while the screen is closed leaves the active guideline
  // alone.
  if (!page || !_settings.OwnerEquipment) return;
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _characterEquipmentController->UpdateGuidelines(*this);
  page->UpdateGuideline();
  // Marks other elements, too, such as the slots of an open item panel. They don't keep the player on this screen.
  _questGuidelineManager->UpdateUiElementsGuidelines(*this, /*hasActiveGuideline=*/true);
}

Item* CharacterLootingItemsContainerController::FindItem(const core::UniqueId& itemId) const {
  // The equipment is searched first. An item found there is returned without a look at the
  // container.
  if (Item* item = _settings.OwnerEquipment ? _settings.OwnerEquipment->FindItem(itemId) : nullptr) return item;
  const items::IItemsContainer* container = _settings.TargetItemsContainer;
  if (!container) return nullptr;
  // The item that owns the container is matched by its id, because the search below it is for the
  // contents. This lets the selection resolve the container as well as what lies in it.
  return container->OwnerId() == itemId ? container->Owner() : container->FindItem(itemId, true);
}

bool CharacterLootingItemsContainerController::IsShop() const {
  const items::IItemsContainer* container = _settings.TargetItemsContainer;
  // What makes a shop is a component on the owning item, so a container without an owner is never
  // one.
  return container && container->Owner() && container->Owner()->GetComponent<items::ShopTemplateComponent>();
}

bool CharacterLootingItemsContainerController::IsStash() const {
  const items::IItemsContainer* container = _settings.TargetItemsContainer;
  // Without an account in the settings no container counts as the stash.
  return container && _settings.Account && container->OwnerId() == _settings.Account->GetInventoryId();
}

void CharacterLootingItemsContainerController::SetUpgradeButtonCallback(std::function<void()> callback,
                                                                        std::function<bool()> check) const {
  // Has to be called while the screen is open. Without a page the callback is dropped and not kept
  // for the next opening.
  if (PageItemsContainerController* page = _pageItemsContainerController.Get())
    page->SetAddPageCallback(std::move(callback), std::move(check));
}

void CharacterLootingItemsContainerController::SetupContainerActions() {
  DropdownButtonsListController& actions = *_inventoryOperationButtons;
  actions.SetVisible(IsStash());
  // Only the stash can be sorted from here, so for other containers the hidden buttons aren't set
  // up.
  if (!IsStash()) return;
  const auto sort = [this] { _pageItemsContainerController->SortContainer(); };
  actions.InitializeFrom({{battle::LocalizationConstantsAsset::Instance()->SortContainer, sort}}, false);
}

void CharacterLootingItemsContainerController::SetupTarget() {
  if (!_settings.TargetItemsContainer) return;
  items::IItemsContainer& container = *_settings.TargetItemsContainer;
  // Asked before the page is filled. The answer is needed further down to decide who controls the
  // inspection view.
  const bool isRefreshing = RefreshShop();
  PageItemsContainerController& page = *_pageItemsContainerController;
  // Takes the owner from the page at the time of the call, so the header follows the page shown
  // and not the target in the settings.
  page.SetPageChangeCallback([this, &page] { _itemHeaderController->InitializeFrom(page.ItemsContainer()->Owner()); });
  // First, because the rows of the list ask whether there is room for their items.
  if (_settings.ShowAsList && _settings.OwnerEquipment) page.InitializeFrom(*_settings.OwnerEquipment);
  page.InitializeFrom(container, *_itemSelectionController,
                      {.ShowAsList = _settings.ShowAsList, .Dissect = _settings.Dissect});
  // RefreshShop has already shown the inspection view. The container counts as inspected in that
  // case, so the next line would hide the view while the goods are still being requested.
  if (isRefreshing) return;
  page.SetInspectionViewVisible(!container.IsInspected(), false);
  if (!container.IsInspected()) Inspect();
}

// --- Searching the container

// Requests the goods of a trader on the map, which differ for each player. Returns whether a request was needed.
bool CharacterLootingItemsContainerController::RefreshShop() {
  // The target must be set, which SetupTarget has checked.
  const items::IItemsContainer& container = *_settings.TargetItemsContainer;
  // A shop that isn't inspected yet is left to Inspect, which requests the goods itself. Handling
  // it here too would send two requests.
  if (!_itemsOperationProcessor->IsBattleSession() || !IsShop() || !container.IsInspected()) return false;
  for (const Item& item : container.GetItems(false)) {
    // One item without the commodity component is enough. With three items of which the second
    // lacks it, the first is skipped, the second sends the request, and the third is never looked
    // at.
    if (item.GetComponent<items::CommodityComponent>()) continue;
    _pageItemsContainerController->SetInspectionViewVisible(true, false);
    _itemsOperationProcessor->Execute(std::make_shared<meta::OpenShopContinuousOperation>(container.OwnerId()));
    return true;
  }
  // Reached when every item has the component, and also when the shop is empty.
  return false;
}

// Compares the addresses of the type descriptions, so only exactly these two operations count. The
// request that Inspect sends outside a battle is not among them and brings up no progress.
static bool IsSearch(const engine::TypeInfo* operation) {
  return operation == &items::InspectItemsContainerContinuousOperation::StaticType() ||
         operation == &meta::OpenShopContinuousOperation::StaticType();
}

void CharacterLootingItemsContainerController::Inspect() {
  // The target and its owner must both exist, as the owner carries the state of the operation.
  Item& owner = *_settings.TargetItemsContainer->Owner();
  const auto* base = owner.GetComponent<items::BaseComponent>();
  const auto& running = base->ParticipateInOperation();
  // A search may be under way already, for example when the screen is opened again. It is joined
  // and not started twice: for one of 10 seconds with 4 left, the duration is 10 and the end time
  // lies 4 seconds ahead.
  if (running && IsSearch(_itemsOperationProcessor->GetOperationType(running->OperationId)))
    return ShowInspection(running->OperationDuration, running->GetEndDateTime());
  // The container then stays covered until a search starts in another way, which
  // OnOperationStarted notices.
  if (!_settings.AutoInspectContainer) return;
  items::ItemOperationPtr search;
  // Outside a battle one request does for any target. In a battle a trader gets the shop
  // operation, and anything else, such as a crate, the search operation.
  if (!_itemsOperationProcessor->IsBattleSession()) {
    search = std::make_shared<items::InspectItemsContainerRequest>(owner.Id());
  } else if (IsShop()) {
    search = std::make_shared<meta::OpenShopContinuousOperation>(owner.Id());
  } else {
    search = std::make_shared<items::InspectItemsContainerContinuousOperation>(owner.Id());
  }
  using Search = engine::Task<items::IItemsOperationProcessor::OperationResult>;
  // The id is captured by value, because the screen may show another container by the time the
  // search ends.
  _itemsOperationProcessor->ExecuteAsync(search).Then(*this, [this, ownerId = owner.Id()](const Search& ended) {
    // The result is read only in the state Done; any other state means there is no outcome to look
    // at.
    if (ended.State() != engine::TaskState::Done) {
      // The search was dropped behind a refused operation. Begins it anew if the player still waits for it.
      const items::IItemsContainer* shown = IsVisible() ? _settings.TargetItemsContainer : nullptr;
      // If the player went from crate A to crate B meanwhile, the ids differ and nothing is begun
      // for B on account of A's search.
      if (shown && shown->OwnerId() == ownerId) Inspect();
    } else if (!ended.Result().Success && _settings.OnInspectRefused) {
      // Only a refusal is reported. A search that succeeded needs nothing from this continuation.
      _settings.OnInspectRefused(ended.Result().ErrorInfo);
    }
  });
}

void CharacterLootingItemsContainerController::ShowInspection(float duration, engine::UtcTime endDateTime) {
  PageItemsContainerController& page = *_pageItemsContainerController;
  // Called both for a search that is joined and for one that has just started. The duration and
  // end time are known here, so the progress can be set up along with the view, unlike where
  // SetupTarget and RefreshShop show it.
  page.SetInspectionViewVisible(true, true);
  page.SetupInspectingProgressController(duration, endDateTime, _settings.OnCancelInspect);
}

// --- Item events

void CharacterLootingItemsContainerController::OnOperationStarted(
    const items::ContinuousOperationStartedEventArgs& eventArgs) {
  // Inspect doesn't show progress for a search that it starts itself; that happens here, once the
  // operation has begun. Operations on other items, and other kinds of operation on this
  // container, are ignored.
  const items::IItemsContainer* container = _settings.TargetItemsContainer;
  if (container && eventArgs.ItemId == container->OwnerId() &&
      IsSearch(_itemsOperationProcessor->GetOperationType(eventArgs.OperationId)))
    ShowInspection(eventArgs.OperationDuration, eventArgs.GetEndDateTime());
}

void CharacterLootingItemsContainerController::OnContainerChanged(const core::UniqueId& containerItemId) {
  const Item* owner = _settings.TargetItemsContainer ? _settings.TargetItemsContainer->Owner() : nullptr;
  if (!owner || !_settings.OnTargetContainerMove) return;
  // Once the container lies in the player's equipment, any container change leads to the callback,
  // whatever its id.
  const bool isTaken = _settings.OwnerEquipment && _settings.OwnerEquipment->ContainsItem(owner->Id());
  // For a bag that lies in a crate, a change of the crate calls back even if the bag stayed where
  // it was, as the event tells only which container changed. A change inside the bag alone
  // doesn't, unless the bag has been taken.
  if (isTaken || (owner->Parent() && owner->Parent()->Id() == containerItemId)) _settings.OnTargetContainerMove();
}

void CharacterLootingItemsContainerController::OnItemDropped(const items::DropItemEventArgs& eventArgs) {
  // Drops that aren't marked as automatic are treated like an unknown item, so they never switch
  // the screen to another container.
  const Item* item = eventArgs.Auto ? _itemsManager->Find(eventArgs.ItemId) : nullptr;
  // The screen hears of the same drop again once it shows the dropped container.
  if (item && item->IsContainer() && item->Container() != _settings.TargetItemsContainer &&
      _settings.ContainerChangedCallback)
    _settings.ContainerChangedCallback(*item->Container(), true);
}

}  // namespace ui
