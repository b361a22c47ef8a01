/*
 * Covers the raid's HUD with a bar of tabs and decides which screen the character's tab shows.
 * InitializeFrom stores the character and builds the tabs once; after that, keys arrive through
 * HandleInput and opened containers through Update, and both end in Open, which hides the HUD, or
 * Close, which brings it back. The own equipment and the three looting screens share the first
 * tab: _selectedScreen names the one in use, and _lootedItem is set for as long as looting lasts.
 * FinishLooting resets both and notes the tick, by which Update knows not to reopen what was just
 * closed.
 */
#include "ui/hud/CharacterTabsController.h"

#include <algorithm>
#include <array>

#include "battle/client/loading/SceneManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/rules/input/InputActions.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ClientSessionQuestManager.h"
#include "battle/rules/world/InteractionData.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/BaseComponent.h"
#include "items/operations/dissect/DissectItemContinuousOperation.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/StockControllers.h"
#include "ui/controllers/tabs/TabBarController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/hud/CharacterDissectingController.h"
#include "ui/hud/CharacterLootingController.h"
#include "ui/hud/InteractionTracker.h"
#include "ui/items/screens/character/CharacterEquipmentController.h"
#include "ui/items/screens/character/CharacterLootingItemsContainerController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/quests/QuestHubController.h"
#include "ui/quests/QuestHubTabController.h"
#include "ui/screens/UiManager.h"
#include "ui/voices/NpcMessageController.h"
#include "ui/voices/PopupNotificationController.h"

namespace ui {

using items::Item;

static const engine::Logger kLog = engine::Logger::Get("CharacterTabsController");

void CharacterTabsController::Describe(engine::TypeBuilder<CharacterTabsController>& t) {
  using Self = CharacterTabsController;
  t.Base<engine::Component>().Implements<engine::IInjectable>();
  t.Field("_tabBar", &Self::_tabBar);
  t.Field("_closeButton", &Self::_closeButton);
  t.Field("_characterScreens", &Self::_characterScreens);
  t.Field("_equipmentController", &Self::_equipmentController);
  t.Field("_lootingItemsContainerController", &Self::_lootingItemsContainerController);
  t.Field("_lootingController", &Self::_lootingController);
  t.Field("_dissectingController", &Self::_dissectingController);
  t.Field("_questHubController", &Self::_questHubController);
  t.Field("_hideAllTabsForControllerInList", &Self::_hideAllTabsForControllerInList);
  // These two take no parameters, since both work on _lootedItem, and they are described by name
  // along with the fields.
  t.Method("ShowDissectingView", &Self::ShowDissectingView);
  t.Method("ShowBodyLootingView", &Self::ShowBodyLootingView);
}

void CharacterTabsController::InjectFrom(engine::Scope& scope) {
  scope.Get(_uiManager, _itemActionListManager, _itemMessageBoxController, _splitItemController, _questGuidelineManager,
            _popupNotificationController, _npcMessageController, _analyticManager, _sceneManager);
}

// Added here and not in InitializeFrom, which runs again for each character: a click would
// otherwise call TryClose several times.
void CharacterTabsController::OnCreate() {
  _closeButton->OnClick().Add(this, [this] { TryClose(); });
}

// --- Character and tabs

void CharacterTabsController::InitializeFrom(const Character& character) {
  // Ends the former character first, so a second InitializeFrom needs no Shutdown by the caller.
  // Without a character it does nothing.
  Shutdown();
  _character.emplace(character);
  // A tick left from the former character would hold back containers in Update until the new ticks
  // had passed it. From zero, Update waits only for tick 5.
  _lootingFinishedAt = 0;
  BuildTabs();
  _selectedScreen = _equipmentController.Get();
  // Without equipment or attributes this screen stays uninitialized, but the quests below are
  // still set up.
  if (items::Equipment* equipment = OwnEquipment(); equipment && Attributes())
    _equipmentController->InitializeFrom(character.DataProvider.CharacterVisualTemplateId(), *equipment, *Attributes());
  // The hub gets a getter and not a list, so it can ask for the current quests each time. The
  // capture binds to the manager itself, not to the parameter `character`, and stays good after
  // this call. The empty list is static because it is returned by reference.
  const auto getQuests = [&manager = character.QuestManager]() -> const meta::QuestInfo& {
    static const meta::QuestInfo kNoQuests;
    const meta::QuestInfo* quests = manager.GetPlayerQuests();
    return quests ? *quests : kNoQuests;
  };
  _questHubController->InitializeFrom({.QuestInfoGetter = getQuests});
}

void CharacterTabsController::BuildTabs() {
  // Shutdown doesn't reset the flag, so the tabs are built for the first character only. Building
  // again would add the same screens and tabs twice.
  if (std::exchange(_areTabsBuilt, true)) return;
  _characterScreens->InitializeFrom(false);
  _characterScreens->AddController(*_equipmentController);
  _characterScreens->AddController(*_lootingItemsContainerController);
  _characterScreens->AddController(*_lootingController);
  _characterScreens->AddController(*_dissectingController);

  TabBarController& bar = *_tabBar;
  bar.InitializeFrom(false);
  // The order gives the indices: 0 is the character, 1 the quests, 2 the daily tab and 3 the
  // contracts. The constants in the header, isAvailable below and the sum in ShowQuest depend on
  // it.
  const std::array<AbstractController*, 4> tabs{_characterScreens.Get(), _questHubController.Get(),
                                                &_questHubController->DailyTab(), &_questHubController->ContractTab()};
  for (AbstractController* tab : tabs)
    bar.AddTab(*tab, bar.TabsCount(), [this](int32_t index) { OnTabSelected(index); });
  // Looks at neither argument: the tabs are shown or hidden together, depending on the screen that
  // is selected at the moment.
  const auto isVisible = [this](std::optional<int32_t>, int32_t) {
    return std::ranges::find(_hideAllTabsForControllerInList, _selectedScreen) == _hideAllTabsForControllerInList.end();
  };
  // Only tabs 2 and 3 can be unavailable. The message box comes up only if the caller asks for it,
  // so a silent check is possible too.
  const auto isAvailable = [this](int32_t tab, bool showMessage) {
    const bool hasQuests = tab == 2   ? _questHubController->DynamicMissionsAvailable()
                           : tab == 3 ? _questHubController->ContractsAvailable()
                                      : true;
    if (!hasQuests && showMessage) _uiManager->ShowMessageBox(engine::LocalizedString("Hud", "no-such-quests"));
    return hasQuests;
  };
  bar.SetCheckers(isVisible, isAvailable, {}, {});
  bar.SetVisible(false);
}

void CharacterTabsController::Shutdown() {
  if (!_character) return;
  // Has to come before the reset below, because Close shows the HUD and finishes the action
  // through _character.
  if (IsVisible()) Close();
  _equipmentController->Shutdown();
  _lootingItemsContainerController->Shutdown();
  _lootingController->Shutdown();
  _dissectingController->Shutdown();
  _questHubController->Shutdown();
  _itemActionListManager->ClearEquipments();  // the equipment ends with the connection
  // Released only after the looting screen has been shut down, since that screen works with the
  // container. Close leaves it alone, so it lives on after the screens are hidden.
  _shownContainer = nullptr;
  _character.reset();
}

// Asked of the session on each call and not cached. The result can be null, so it is tested before
// the looting screens are opened. Needs a character.
items::Equipment* CharacterTabsController::OwnEquipment() const {
  return _character->Session.GetPlayerEquipment(_character->PlayerId);
}

items::IAttributesDataProvider* CharacterTabsController::Attributes() const {
  const battle::BattleSession& session = _character->Session;
  return session.GetPlayerAttributesDataProvider(session.GetLocalConnectionIdHackReplaceWithAccountContext());
}

// --- Opening and closing

bool CharacterTabsController::IsVisible() const {
  // The bar stands for all the screens, because Open and Close switch it. Without a character the
  // answer is false.
  return _character && _tabBar->IsVisible();
}

// True only for the three looting screens, not for the own equipment or the quests. The toggle
// keys use it to leave a looting screen alone.
bool CharacterTabsController::IsLooting() const {
  return _lootingItemsContainerController->IsVisible() || _lootingController->IsVisible() ||
         _dissectingController->IsVisible();
}

bool CharacterTabsController::CanShowScreenView() const {
  const battle::InteractionData* work = _character->Tracker.CurrentData();
  // Having no current work counts as allowed, while a stun forbids the screens whatever the work
  // says.
  return !_character->Tracker.IsStunned() && (!work || work->CanShowFullScreenViews);
}

bool CharacterTabsController::CanOpenOrTell() const {
  if (CanShowScreenView()) return true;
  // A stun refuses without a message. Past this line the character isn't stunned, so the first
  // test can only have failed because of current work, and CurrentData below isn't null.
  if (_character->Tracker.IsStunned()) return false;
  engine::LocalizedString reason = core::LocalizationUtils::CreateLocalizedString(
      _character->Tracker.CurrentData()->LocalizedActionsBlockedNotification);
  if (reason.IsEmpty()) reason = {"Menu", "INTERACTION_NOTIFICATION"};
  _popupNotificationController->ShowMessage(reason, false, NpcMessageController::kAnswer);
  return false;
}

void CharacterTabsController::Open(int32_t tabIndex) {
  _character->SetHudVisible(false);
  _npcMessageController->SetAtLowerEdge(true);
  _tabBar->SetVisible(true);
  SelectTab(tabIndex);
  // With a transparent background the raid stays visible behind the tabs, so the full-screen flag
  // is left off.
  _uiManager->SetFullScreenViewIsVisible(!_tabBar->IsBackgroundTransparent());
}

void CharacterTabsController::OnTabSelected(int32_t index) {
  // While a guideline is being followed the choice is dropped, and the former tab stays. The
  // analytics event below is sent for tab 1 only, not for tabs 2 and 3.
  if (_questGuidelineManager->HasAnyActiveFollowingGuideline(true)) return;
  if (index == kQuestsTabIndex) _analyticManager->OpenMissions("tab_select", _sceneManager->CurrentSceneName());
  SelectTab(index);
}

void CharacterTabsController::SelectTab(int32_t index) {
  // The first tab holds several screens, so the right one is chosen before the tab is shown. Other
  // tabs leave _selectedScreen as it is, and coming back shows the same screen again.
  if (index == kCharacterTabIndex) _characterScreens->SetSelected(*_selectedScreen);
  _tabBar->SetSelected(index);
}

void CharacterTabsController::ToggleEquipment() {
  if (!_character || IsLooting() || !CanOpenOrTell()) return;
  // The key closes whatever is open: pressed over the quests, it doesn't switch to the equipment.
  // ToggleQuests works the same way.
  if (IsVisible()) return TryClose();
  Open(kCharacterTabIndex);
}

void CharacterTabsController::ToggleQuests() {
  if (!_character || IsLooting() || !CanOpenOrTell()) return;
  if (IsVisible()) return TryClose();
  Open(kQuestsTabIndex);
}

// Does nothing while the quests are already shown. The tab comes from the quest's type: type 0
// opens tab 1, and type 2 opens tab 1 + 2 = 3.
void CharacterTabsController::ShowQuest(const core::UniqueId& questId) {
  if (!_character || _questHubController->IsVisible() || !CanOpenOrTell()) return;
  // The tabs lie in the order of the types. Opening one selects its first quest.
  Open(kQuestsTabIndex + _questHubController->GetMissionType(questId));
  // Has to follow Open, whose selection of the first quest would replace this one. With an empty
  // id the first quest stays selected.
  if (!questId.IsEmpty()) _questHubController->SetSelectedQuest(questId);
}

void CharacterTabsController::TryClose() {
  if (!IsVisible()) return;
  // The reasons to stay open count only while the screens are allowed. After a stun, or during
  // work that forbids them, the close always goes through, and Update relies on that.
  if (CanShowScreenView() && (IsSearchStarting() || !_questGuidelineManager->IsCorrectGuidelineUiElementInteraction(
                                                        &_closeButton->Object(), true)))
    return;
  Close();
}

// Tells whether the search of a container is about to begin: until it has begun, the character can't stop it.
bool CharacterTabsController::IsSearchStarting() const {
  using enum battle::CharacterBase::Action;
  // The action alone isn't enough, as other work can have the same one. It is therefore confirmed
  // below by the type of the operation that the looted item takes part in.
  const auto action = _character->DataProvider.TryGetCharacterAction();
  if (action != RemoveEquipment && action != PerformingInteraction && action != BeforeContinuousOperation) return false;
  if (!_lootingItemsContainerController->IsVisible()) return false;
  const auto* base = _lootedItem ? _lootedItem->GetComponent<items::BaseComponent>() : nullptr;
  // No looted item, no base component or no operation each mean that no search is starting.
  return base && base->ParticipateInOperation() &&
         _character->Session.ItemsOperationProcessor().GetOperationType(base->ParticipateInOperation()->OperationId) ==
             &items::InspectItemsContainerContinuousOperation::StaticType();
}

bool CharacterTabsController::IsCarriedByOther(const Item& item) const {
  const items::Equipment* carrier = _character->Session.FindEquipmentContainingItem(item.Id());
  // An item that lies in no equipment has no carrier, and one in the player's own equipment isn't
  // carried by another; both give false.
  return carrier && carrier != OwnEquipment();
}

// Tells that somebody else uses or has what the player wanted to search. A message box would stand in the way of a
// player who is back in the raid at once.
void CharacterTabsController::TellOfOther() const {
  _npcMessageController->ShowMessage(items::ErrorCodes::IsInUse, -1, NpcMessageController::kAnswer);
}

void CharacterTabsController::Close() {
  // The screens' questions for a number would stay in front of the raid, where the mouse can't answer them.
  _itemMessageBoxController->Cancel();
  _splitItemController->Cancel();
  _uiManager->SetFullScreenViewIsVisible(false);
  _tabBar->SetVisible(false);
  _npcMessageController->SetAtLowerEdge(false);
  _character->SetHudVisible(true);
  FinishLooting();
}

void CharacterTabsController::FinishLooting() {
  _selectedScreen = _equipmentController.Get();
  // Closing without having looted stops here: no tick is noted and no action is finished. The
  // exchange also makes a second call harmless, for example when Close follows after the container
  // has moved.
  if (!std::exchange(_lootedItem, nullptr)) return;
  _lootingFinishedAt = _character->DataProvider.GetPredictedTick();
  // Work that closes the screens, such as the repair of a vest, has ended the search, and goes on.
  if (CanShowScreenView()) _character->FinishAction();
}

// --- Looting

void CharacterTabsController::ShowLootingView(Item& item, bool autoInspect) {
  if (!_character || !CanShowScreenView() || !OwnEquipment() || !Attributes()) return;
  // Chooses between three cases. An item that doesn't lie in an equipment adapter is shown as a
  // container itself; a body with LootedAsContainer is shown through an item made for it; any
  // other body gets the screen with two equipments, which doesn't use autoInspect.
  const auto* body = dynamic_cast<const items::EquipmentContainerAdapter*>(item.Container());
  if (!body) return ShowContainer(item, item, autoInspect);
  items::Equipment& victim = body->Equipment();
  if (victim.Settings().LootedAsContainer)
    return ShowContainer(item, *items::EquipmentUtils::CreateEquipmentItem(victim), autoInspect);
  kLog.Info("Show character looting view");
  BeginLooting(*_lootingController, item);
  _lootingController->InitializeFrom(*Attributes(), _character->DataProvider.CharacterVisualTemplateId(),
                                     *OwnEquipment(), item.TemplateId(), victim);
  Open(kCharacterTabIndex);
}

void CharacterTabsController::ShowBodyLootingView() {
  // The copy keeps the item alive during the call, because BeginLooting assigns _lootedItem anew
  // while the item is passed by reference. ShowDissectingView takes a copy for the same reason.
  if (const items::ItemPtr body = _lootedItem) ShowLootingView(*body, false);
}

void CharacterTabsController::ShowDissectingView() {
  const items::ItemPtr item = _lootedItem;
  const auto* body = item ? dynamic_cast<const items::EquipmentContainerAdapter*>(item->Container()) : nullptr;
  // Only a body can be dissected. When nothing is looted, `body` is null too, so _character isn't
  // touched without looting.
  if (!body || !CanOpenOrTell() || !OwnEquipment()) return;
  kLog.Info("Show character dissecting view");
  BeginLooting(*_dissectingController, *item);
  _dissectingController->InitializeFrom(body->Equipment(), [this] { Close(); });
  Open(kCharacterTabIndex);
}

void CharacterTabsController::ShowContainer(Item& item, Item& container, bool autoInspect) {
  // Leaves before anything is changed, so the present screen and looted item stay as they are.
  if (!container.Container()) return;
  kLog.Info("Show container looting view");
  BeginLooting(*_lootingItemsContainerController, item);
  // The screen is given the container and not the item that holds it. For a body that item was
  // made just for this view, and this pointer keeps it from ending with the call.
  _shownContainer = container.shared_from_this();
  _lootingItemsContainerController->InitializeFrom(
      {.OwnerCharacterTemplateId = _character->DataProvider.CharacterVisualTemplateId(),
       .OwnerEquipment = OwnEquipment(),
       .AttributesDataProvider = Attributes(),
       .TargetItemsContainer = container.Container(),
       .AutoInspectContainer = autoInspect,
       .ShowAsList = true,
       .OnCancelInspect = [this] { TryClose(); },
       .OnInspectRefused =
           [this](const items::ErrorInfo& reason) {
             // Only noted here: Update closes the screens on its next call, not in the middle of
             // the screen's own callback.
             _isSearchRefused = true;
             // The screen of a bag that somebody has picked up has told so when it closed.
             if (IsVisible() && reason.ErrorCode == items::ErrorCodes::IsInUse) TellOfOther();
           },
       .OnTargetContainerMove =
           [this] {
             // The looting ends but the screens stay open. FinishLooting puts the own equipment
             // back into _selectedScreen, so it has to run before SelectTab shows it.
             FinishLooting();
             SelectTab(kCharacterTabIndex);
           },
       .ContainerChangedCallback = [this](items::IItemsContainer& dropped,
                                          bool inspect) { ShowLootingView(*dropped.Owner(), inspect); },
       .Dissect = [this] { DissectLootedItem(); }});
  Open(kCharacterTabIndex);
}

// Has to run before Open, which shows _selectedScreen. Setting _lootedItem is also what makes
// Close finish the character's action later.
void CharacterTabsController::BeginLooting(AbstractController& screen, Item& item) {
  screen.SetVisible(false);  // the screen may still show another container
  _selectedScreen = &screen;
  _lootedItem = item.shared_from_this();
}

void CharacterTabsController::DissectLootedItem() {
  if (!_lootedItem) return;
  const auto operation =
      std::make_shared<items::DissectItemContinuousOperation>(_lootedItem->Id(), /*blockTillPreparationFinished=*/true);
  items::IItemsOperationProcessor& processor = _character->Session.ItemsOperationProcessor();
  // Tested before executing, so a refusal leaves the screens open under a message with the reason.
  // Only an accepted operation closes them.
  if (!processor.CanExecute(*operation)) return _uiManager->ShowMessageBox(operation->GetErrorInfo(), true);
  processor.Execute(operation);
  Close();
}

// --- Input and update

bool CharacterTabsController::HandleInput(const battle::InputActions& inputActions) {
  if (!_character) return false;
  const battle::GameplayUiActions& keys = inputActions.GameplayUI;
  const bool wasVisible = IsVisible();
  // If both keys are pressed in one frame, the inventory wins and the other is ignored.
  if (keys.OpenInventory.TriggeredThisFrame()) {
    ToggleEquipment();
  } else if (keys.OpenStatus.TriggeredThisFrame()) {
    ToggleQuests();
  }
  // The frame in which a key closes the screens counts as used as well, so that key press isn't
  // taken for something else. Only closed before and closed after gives false.
  return wasVisible || IsVisible();
}

void CharacterTabsController::Update() {
  if (!_character) return;
  // The flag is cleared even if the screens are already closed; otherwise an old refusal would
  // close the next screen that opens.
  if (std::exchange(_isSearchRefused, false) && IsVisible()) Close();
  if (IsVisible()) {
    if (!CanShowScreenView()) TryClose();
    // If TryClose has just closed the screens, _lootedItem is null here, so Close doesn't run
    // twice.
    if (_lootedItem && IsCarriedByOther(*_lootedItem)) {
      Close();
      TellOfOther();
    }
    return;
  }
  // Show the container that the character has opened. For some ticks after the screens have closed, the character's
  // state still names the former container.
  const core::UniqueId& itemId = _character->Tracker.InspectedItemId();
  // With looting finished at tick 100, nothing opens while the interpolation tick is below 105.
  if (itemId.IsEmpty() ||
      _character->DataProvider.GetInterpolationTick() < _lootingFinishedAt + kActionFinishedTickTolerance)
    return;
  // The character goes on with a search that the player has ended while its weapon was being reloaded.
  const bool isOver = _character->Tracker.InspectionStartedTick() <= _lootingFinishedAt;
  Item* item = isOver ? nullptr : _character->Session.ItemsManager().Find(itemId);
  // Without an item, because the search is over or the id can't be found, the action is finished
  // so that the character doesn't stay in it.
  item ? ShowLootingView(*item, true) : _character->FinishAction();
}

}  // namespace ui
