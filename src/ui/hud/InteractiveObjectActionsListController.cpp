/*
 * Turns the object that the character looks at into a panel and a row of action buttons, and hands
 * the chosen action to the caller. TryShowInteractiveActionView compares each look with the last
 * one; on a change, SetupView picks the panel and fills _actionButtonInfos, from which
 * CreateActionButtons makes those buttons that the data provider allows. Item events rebuild both
 * between two looks, notifications just the buttons. The services from InjectFrom and the data
 * provider from InitializeFrom have to be there first. Hiding or cancelling forgets the look, so
 * the next one builds everything anew.
 */
#include "ui/hud/InteractiveObjectActionsListController.h"

#include <algorithm>
#include <array>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/client/services/IUiManager.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/world/Interactions.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/process/FrameClock.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "items/components/DissectableComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/LockComponent.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/interactions/InteractionComponents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "meta/crafting/CraftProcesses.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/shops/PriceManagers.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/fingers/FingerHintManager.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/hud/InteractiveObjectPointerController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/items/views/item/ItemViewVisualExtensions.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/voices/NpcMessageController.h"

namespace ui {

using ActionsList = InteractiveObjectActionsListController;
using items::InteractiveActionType;
using ObjectState = InformationObjectView::State;
namespace InteractionAction = battle::InteractionAction;

void Describe(engine::TypeBuilder<ActionButtonState>& t) {
  using enum ActionButtonState;
  t.Value("Normal", Normal).Value("Disabled", Disabled).Value("Locked", Locked);
}

void SpriteConfiguration::Describe(engine::TypeBuilder<SpriteConfiguration>& t) {
  t.Field("AtlasName", &SpriteConfiguration::AtlasName);
  t.Field("SpriteName", &SpriteConfiguration::SpriteName);
}

void ActionsList::Describe(engine::TypeBuilder<ActionsList>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ActionsList::_view);
  t.Field("_objectPointerController", &ActionsList::_objectPointerController);
  t.Field("_group", &ActionsList::_group);
  t.Field("_popupMessageDuration", &ActionsList::_popupMessageDuration);
  t.Field("_interactionButtonStyle", &ActionsList::_interactionButtonStyle);
  t.Field("_characterName", &ActionsList::_characterName);
  t.Field("_unknownObjectName", &ActionsList::_unknownObjectName);
  t.Field("_unknownCharacterName", &ActionsList::_unknownCharacterName);
  t.Field("_noSpacePopupMessage", &ActionsList::_noSpacePopupMessage);
  t.Field("_noKeyPopupMessage", &ActionsList::_noKeyPopupMessage);
  t.Field("_doorIsLockedLabel", &ActionsList::_doorIsLockedLabel);
  t.Field("_disableMessage", &ActionsList::_disableMessage);
  t.Field("_dontHaveRequiredItemMessage", &ActionsList::_dontHaveRequiredItemMessage);
  t.Field("_actionDefault", &ActionsList::_actionDefault);
  t.Field("_actionInspect", &ActionsList::_actionInspect);
  t.Field("_actionOpen", &ActionsList::_actionOpen);
  t.Field("_actionPlace", &ActionsList::_actionPlace);
  t.Field("_actionLoot", &ActionsList::_actionLoot);
  t.Field("_actionDissect", &ActionsList::_actionDissect);
  t.Field("_actionDissectVictim", &ActionsList::_actionDissectVictim);
  t.Field("_actionUnlock", &ActionsList::_actionUnlock);
  t.Field("_actionPush", &ActionsList::_actionPush);
  t.Field("_actionClimb", &ActionsList::_actionClimb);
  t.Field("_actionPickUp", &ActionsList::_actionPickUp);
  t.Field("_actionSwap", &ActionsList::_actionSwap);
  t.Field("_actionSwapFirst", &ActionsList::_actionSwapFirst);
  t.Field("_actionSwapSecond", &ActionsList::_actionSwapSecond);
  t.Field("_actionStartCraft", &ActionsList::_actionStartCraft);
}

void ActionsList::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_photoStudioManager, _uiManager, _presetDataRepository, _itemTemplatesRepository, _itemsManager,
            _uiItemsManager, _interactionManager, _alertNotificationManager, _questGuidelineManager, _fingerHintManager,
            _eventManager, _npcMessageController, _priceManager, _input);
}

void ActionsList::InitializeFrom(items::Equipment* equipment, battle::IHudDataProvider& dataProvider,
                                 std::function<void(const InGameUiEventArgs&)> onUiEvent) {
  // Without this, a second call for a new character would subscribe again on top of the old
  // subscriptions. The equipment may be null; SetInteractiveItem then shows nothing.
  Shutdown();
  _equipment = equipment;
  _dataProvider = &dataProvider;
  _onUiEvent = std::move(onUiEvent);
  const auto refreshGuidelines = [this] {
    const bool isConcerned = std::ranges::any_of(_actionButtonInfos, [this](const auto& entry) {
      return _questGuidelineManager->HasInteractionGuidelineNotification(entry.second.ActionType);
    });
    // The infos from the last SetupView are used again, since a notification changes the guideline
    // marks and not what can be done with the object.
    if (IsVisible() && isConcerned) CreateActionButtons();
  };
  _alertNotificationManager->Subscribe(refreshGuidelines, this, true);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) { OnItemChanged(eventArgs.ContainerItemId); }, this);
  _eventManager->Subscribe<items::ItemChangedEventArgs>(
      [this](const auto& eventArgs) { OnItemChanged(eventArgs.ItemId); }, this);
}

void ActionsList::Shutdown() {
  // The data provider doubles as the sign that the list is initialized, which makes a repeated
  // Shutdown harmless. The subscriptions have to end before it becomes null, because OnItemChanged
  // uses it without a check.
  if (!_dataProvider) return;
  _alertNotificationManager->UnsubscribeByKey(this);
  _eventManager->UnsubscribeByKey(this);
  _dataProvider = nullptr;
  Cancel();
  SetVisible(false);
}

void ActionsList::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  _objectPointerController->SetVisible(value);
  if (value) return;
  View().SetRaycastBlocker(false);
  // With an empty look, the next object counts as changed even if it is the same one, so the list
  // is built again when it comes back.
  _lookAtEntity = {};
  _possibleInteractionActions.clear();
  // The HUD is hidden for the first time before this list has its services.
  if (_fingerHintManager) _fingerHintManager->ClearInteractiveActionTypes();
}

bool ActionsList::IsDynamicPointerAnchorEnabled() const {
  return _objectPointerController->HasWorldAnchor();
}

// The list stays visible as it is, but without buttons and without a look. If the object is still
// in view, the next TryShowInteractiveActionView therefore creates the buttons again.
void ActionsList::Cancel() {
  _onActionCallback = nullptr;
  ClearButtons();
  _lookAtEntity = {};
  _possibleInteractionActions.clear();
  View().SetRaycastBlocker(false);
}

void ActionsList::Hide() {
  // SetVisible doesn't touch the bound actions, so they are cleared here, also when the list is
  // hidden already. In that case the look is kept on purpose of the comparison: an object for
  // which SetupView has failed isn't tried again until something about it changes.
  ClearButtons();
  if (IsVisible()) SetVisible(false);
}

// --- Object in view

bool ActionsList::TryShowInteractiveActionView(const ActionCallback& onActionCallback, bool isDisabled) {
  if (!_dataProvider) {
    if (IsVisible()) Hide();
    return false;
  }
  // In a fight, an enemy can stand behind the list. Gas and falls, which come from no direction, are no fight, and
  // right before a door the weapon is raised, however much the player aims.
  constexpr float kFightAlpha = 0.3f;
  constexpr uint32_t kFightTicks = 180;  // three seconds
  const auto isRecent = [this](uint32_t tick) {
    // A tick of 0 means that nothing has happened yet. For a shot at tick 1000, 1179 is still
    // recent and 1180 no longer is. Adding to the older tick avoids an unsigned difference, which
    // would wrap around if the predicted tick were the lower one.
    return tick != 0 && _dataProvider->GetPredictedTick() < tick + kFightTicks;
  };
  const bool isFighting =
      isRecent(_dataProvider->GetLastShotTick()) ||
      (isRecent(_dataProvider->GetLastDamageTick()) && _dataProvider->GetLastDamageDirection() != engine::Vec3());
  const bool isAiming = _dataProvider->IsAiming() && !_dataProvider->IsFireBlocked();
  // This is done before the early return below, because a fight can begin or end while the object
  // in view stays the same.
  _isDimmed = isAiming || isFighting;
  _group->SetAlpha(_isDimmed ? kFightAlpha : 1);
  bool isChanged = false;
  const bool isLooking = IsLookingAtObject(isChanged);
  // Nothing has to be rebuilt for the same object or for none, unless isDisabled has switched. In
  // that case the code goes on: with an object the buttons are made again in their new state,
  // without one the list is hidden.
  if (!isChanged || !isLooking) {
    if (!isLooking && IsVisible()) SetVisible(false);
    if (isDisabled == _isDisabled) return IsVisible();
  }
  // CreateActionButton registers the types of the usable buttons again, so those of the previous
  // object have to go first.
  _fingerHintManager->ClearInteractiveActionTypes();
  _isDisabled = isDisabled;
  _onActionCallback = onActionCallback;
  if (!isLooking || !SetupView()) {
    Hide();
    return false;
  }
  CreateActionButtons();
  if (!IsVisible()) SetVisible(true);
  return true;
}

bool ActionsList::IsLookingAtObject(bool& isChanged) {
  const engine::Entity object = _dataProvider->GetInteractiveEntity();
  const battle::IHudDataProvider::Actions actions = _dataProvider->GetActionsForInteractiveObjectInView();
  const ItemState itemState = GetItemState();
  // The target isn't part of the comparison. It is stored at each look, so that a click on buttons
  // made earlier still aims at the current player.
  _targetPlayerId = actions.TargetPlayerId;
  isChanged = object != _lookAtEntity || actions.Indexes != _possibleInteractionActions || itemState != _lastItemState;
  if (isChanged) {
    _lookAtEntity = object;
    _possibleInteractionActions = actions.Indexes;
    _lastItemState = itemState;
  }
  if (_lookAtEntity == engine::Entity()) return false;
  const auto ladder = _dataProvider->TryGetLadderInfo();
  // A ladder that can't be used from here counts as no object. Emptying the look makes the next
  // one count as changed, so the list appears as soon as the ladder becomes usable.
  if (ladder && !ladder->InteractionVisible) _lookAtEntity = {};
  return _lookAtEntity != engine::Entity();
}

// Gathers what can alter the panel while the entity and its actions stay the same. When a door is
// unlocked, for example, its IsLocked entry turns from true to false, and the comparison in
// IsLookingAtObject reports a change. The last entry does the same once a character's name becomes
// available.
ActionsList::ItemState ActionsList::GetItemState() const {
  const core::UniqueId itemId = _dataProvider->GetInteractiveObjectItemId();
  const items::Item* item = _itemsManager->Find(itemId);
  const auto* owner = item ? item->GetComponent<items::ProcessOwnerComponent>() : nullptr;
  const auto door = _dataProvider->TryGetDoorInfo();
  const auto body = _dataProvider->TryGetCharacterInfo();
  const items::Item* character = body ? _itemsManager->Find(*body) : nullptr;
  return {itemId, owner && owner->Process, door && door->IsLocked, door && door->CanUnlock,
          character && LocalizedReferenceUtils::GetName(*character)};
}

void ActionsList::OnItemChanged(const core::UniqueId& itemId) {
  // Changes in the player's own equipment count as well, since they decide what can be swapped or
  // picked up. If an item leaves a full backpack, for instance, a locked pick-up button may become
  // usable.
  const bool isOwn = _equipment && (_equipment->Id() == itemId || _equipment->ContainsItem(itemId));
  if (!isOwn && itemId != _dataProvider->GetInteractiveObjectItemId()) return;
  if (IsVisible() && SetupView()) CreateActionButtons();
}

// --- Panels and buttons by kind of object

bool ActionsList::SetupView() {
  // The branches below only add to the view and the infos, so leftovers of the previous object
  // would give its actions to the new one under the same indexes.
  View().ClearCountdown();
  _actionButtonInfos.clear();
  View().SetButtonsVisible(true);
  View().SetRaycastBlocker(false);  // no item selection is open any more
  SetupPointer();
  // The first kind that the data provider reports wins, and plain items come last. A result of
  // false means that there is nothing to show, whereupon TryShowInteractiveActionView hides the
  // list.
  if (const auto characterItemId = _dataProvider->TryGetCharacterInfo()) {
    SetCharacter(*characterItemId);
  } else if (const auto door = _dataProvider->TryGetDoorInfo()) {
    SetDoor(*door);
  } else if (const auto crafting = _dataProvider->TryGetStartCraftInfo()) {
    SetCrafting(*crafting);
  } else if (const auto placing = _dataProvider->TryGetPlaceItemInfo()) {
    SetPlaceItems(*placing);
  } else if (const auto ladder = _dataProvider->TryGetLadderInfo()) {
    if (!ladder->InteractionVisible) return false;
    AddButton(InteractionAction::kMain, {.Icon = _actionClimb, .ActionType = InteractiveActionType::UseLadder});
    View().SetObject(NameOfTemplate(_dataProvider->GetInteractiveObjectItemTemplateId()), ObjectState::Ladder);
  } else {
    const core::UniqueId itemId = _dataProvider->GetInteractiveObjectItemId();
    const auto object = _dataProvider->TryGetInteractItemInfo();
    if (object && !object->HasItem()) return false;
    const core::UniqueId templateId = _dataProvider->GetInteractiveObjectItemTemplateId();
    // If the item itself can't be found but its template is known, the panel shows at least the
    // template's name. No info is added then, so CreateActionButtons can offer only the default
    // main button. The other cases go to SetInteractiveItem, which has its own answer for an item
    // that isn't found.
    if (!object || _itemsManager->Find(itemId) || templateId.IsEmpty()) return SetInteractiveItem(itemId);
    View().SetObject(NameOfTemplate(templateId), ObjectState::Other);
  }
  return true;
}

void ActionsList::SetupPointer() const {
  // Both conditions have to hold for a world anchor. Otherwise the reset below keeps the pointer
  // from staying at the previous object.
  if (_dataProvider->IsSupportEasyInteraction(_lookAtEntity))
    if (battle::PositionProviderPtr anchor = _dataProvider->TryGetAnchorPointForInteractionMark(_lookAtEntity))
      return _objectPointerController->SetWorldAnchor(std::move(anchor));
  _objectPointerController->ResetWorldAnchor();
}

void ActionsList::SetCharacter(const core::UniqueId& characterItemId) {
  const items::Item* character = _itemsManager->Find(characterItemId);
  // If the item isn't found or has no name, the text for unknown characters is used. Looting is
  // offered in either case, dissecting only with the item at hand.
  const auto nickname = character ? LocalizedReferenceUtils::GetName(*character) : nullptr;
  engine::LocalizedString name = nickname ? _characterName : _unknownCharacterName;
  if (nickname) name.Variables().Set("character-name", nickname);
  AddButton(InteractionAction::kInspect, {.Icon = _actionLoot, .ActionType = InteractiveActionType::LootVictim});
  if (character) AddDissectVictimButton(*character);
  View().SetObject(name, ObjectState::LootBody);
}

void ActionsList::SetDoor(const battle::HudDoorInfo& door) {
  // There are three cases: an open door gets the push icon, a locked one that can be unlocked gets
  // the unlock icon, and a locked one without that gets the same icon on a locked button, whose
  // click names the missing key.
  const bool isUsable = !door.IsLocked || door.CanUnlock;
  ActionButtonInfo info{.Interactable = isUsable,
                        .Icon = door.IsLocked ? _actionUnlock : _actionPush,
                        .ActionType = InteractiveActionType::UseDoor};
  const items::ItemPtr key = _uiItemsManager->GetTemplateAsItem(door.KeyTemplateId);
  // The callback holds its own ItemPtr, because it runs long after this method has returned and
  // TellOfMissingKey takes just a raw pointer.
  if (!isUsable) info.OverrideCallback = [this, key] { TellOfMissingKey(key.get()); };
  AddButton(InteractionAction::kMain, std::move(info));
  View().SetObject(NameOfTemplate(_dataProvider->GetInteractiveObjectItemTemplateId()), ObjectState::Door,
                   door.IsLocked ? _doorIsLockedLabel : engine::LocalizedString());
  if (key && door.IsLocked) _photoStudioManager->SetItemIcon(key.get(), View().OverrideIcon(*key), true);
}

void ActionsList::TellOfMissingKey(const items::Item* key) {
  // The variables are set on a copy, so that the configured message stays unfilled for the next
  // door. Without a key item it is shown as it is.
  engine::LocalizedString message = _noKeyPopupMessage;
  if (const auto* base = key ? key->GetComponent<items::BaseComponent>() : nullptr) {
    const auto set = [&message](const char* variable, const core::LocalizedReference& text) {
      LocalizationHelper::ApplyOrAddValue(message, variable, core::LocalizationUtils::CreateLocalizedString(text));
    };
    set("item-name", base->LocalizedName());
    set("item-short-name", base->LocalizedShortName());
  }
  TryShowPopupMessage(message);
}

void ActionsList::SetCrafting(const battle::ProcessInteractionInfo& info) {
  // This adds the item's own buttons, such as the one for opening it. The result doesn't matter,
  // because the craft panel is set below anyway. The craft button has to follow, since AddButton
  // lets the later info win for an index.
  SetInteractiveItem(info.ItemForInteract->Id());
  const engine::LocalizedString reason = info.CantStartMessage.IsEmpty()
                                             ? _dontHaveRequiredItemMessage
                                             : core::LocalizationUtils::CreateLocalizedString(info.CantStartMessage);
  const bool isUsable = !info.PreselectedItems.empty();
  ActionButtonInfo button{
      .Interactable = isUsable, .Icon = _actionStartCraft, .ActionType = InteractiveActionType::StartProcess};
  if (info.IconSettings) button.Icon = {info.IconSettings->first, info.IconSettings->second};
  // Crafting takes two steps: the button only opens the selection, and the callback given to
  // SetCraftItems sends the main action. Without preselected items, the click gives the reason
  // instead.
  button.OverrideCallback = [this, isUsable, reason] {
    isUsable ? View().ShowPlaceItemsForCraftSelection() : TryShowPopupMessage(reason);
  };
  AddButton(InteractionAction::kMain, std::move(button));
  View().SetCraftItems(info, NameOfTemplate(info.ItemForInteract->TemplateId()),
                       [this] { OnActionClick(InteractionAction::kMain); });
}

void ActionsList::SetPlaceItems(const battle::HudPlaceItemsInfo& info) {
  ActionButtonInfo button{
      .Interactable = info.HasItems(), .Icon = _actionPlace, .ActionType = InteractiveActionType::PlaceItem};
  // Works in two steps like crafting. Whether there are items is fixed when the button is made;
  // OnItemChanged sets the panel up again when the equipment changes.
  button.OverrideCallback = [this, isUsable = info.HasItems()] {
    isUsable ? View().ShowPlaceItemsSelection() : TryShowPopupMessage(_dontHaveRequiredItemMessage);
  };
  AddButton(InteractionAction::kMain, std::move(button));
  View().SetPlaceItems(info, NameOfTemplate(_dataProvider->GetInteractiveObjectItemTemplateId()),
                       [this] { OnActionClick(InteractionAction::kMain); });
}

// --- Items

bool ActionsList::SetInteractiveItem(const core::UniqueId& itemId) {
  // AddSwapButtons uses the equipment without a check, so nothing may get past this line without
  // it.
  if (!_equipment || itemId.IsEmpty()) return false;
  items::Item* item = _itemsManager->Find(itemId);
  // An item that isn't known here is still an object in view, so the result is true and the main
  // action remains possible if the data provider lists it.
  if (!item) {
    View().SetObject(_unknownObjectName, ObjectState::Other);
    return true;
  }
  if (item->IsBroken()) return false;
  // While a process runs, the countdown takes the place of the item's own buttons, since none of
  // the steps below is reached.
  if (SetRunningProcess(*item)) return true;
  const bool isPickable = item->HasComponent<items::IsPickableComponent>();
  // Firearms are handled as plain items even if they count as containers. A container that can be
  // picked up passes through both parts: it keeps the button for opening from SetContainer, gets
  // the ones for swapping and picking up, and SetItem is called after SetObject.
  if (item->IsContainer() && !item->HasComponent<items::FirearmComponent>()) {
    SetContainer(*item);
    if (!isPickable) {
      AddDissectButton(*item);
      return true;
    }
  }
  AddSwapButtons(*item);
  AddInteractButton(*item);
  AddDissectButton(*item);
  if (isPickable) AddPickupButton(*item);
  _priceManager->ConfigureSellPrice(*item);
  ItemView& itemView = View().SetItem(*item);
  itemView.SetRotated(false);
  _photoStudioManager->SetItemIcon(item, itemView, true);
  return true;
}

bool ActionsList::SetRunningProcess(const items::Item& item) const {
  const auto* owner = item.GetComponent<items::ProcessOwnerComponent>();
  if (!owner || !owner->Process) return false;
  engine::LocalizedString label;
  if (const items::IProcessDescription* process = owner->GetProcessDescription(owner->Process->ProcessTypeIndex))
    label = core::LocalizationUtils::CreateLocalizedString(process->InProgressOverride());
  // A process without a description or without a text of its own passes null here, not an empty
  // label.
  View().SetCountdown(owner->Process->Duration, owner->Process->DurationLeft, label.IsEmpty() ? nullptr : &label);
  return true;
}

void ActionsList::SetContainer(items::Item& item) {
  const bool isInspected = items::ItemUtils::IsInspected(item, nullptr);
  ActionButtonInfo button{
      .Icon = isInspected ? _actionOpen : _actionInspect,
      .ActionType = isInspected ? InteractiveActionType::OpenContainer : InteractiveActionType::InspectContainer};
  if (item.HasComponent<items::ShopTemplateComponent>()) button.Name = {"Hud", "trade"};
  // A closed lock leaves the button in place but locked, so that a click can tell the player why.
  // The text is copied into the callback, which doesn't depend on the lock any more.
  if (const auto* lock = item.GetComponent<items::LockComponent>(); lock && lock->IsClose()) {
    button.Interactable = false;
    button.OverrideCallback = [this, message = lock->LocalizedLockedMessage()] {
      TryShowPopupMessage(core::LocalizationUtils::CreateLocalizedString(message));
    };
  }
  AddButton(InteractionAction::kInspect, std::move(button));
  engine::LocalizedString status;
  if (const auto* dissectable = item.GetComponent<items::DissectableComponent>())
    status = ItemViewVisualExtensions::GetLocalizedDissectionStatus(*dissectable);
  View().SetObject(
      core::LocalizationUtils::CreateLocalizedString(item.GetComponent<items::BaseComponent>()->LocalizedName()),
      isInspected ? ObjectState::Container : ObjectState::UninspectedContainer, status);
}

void ActionsList::AddSwapButtons(items::Item& item) {
  std::vector<const items::Item*> worn;
  // Each slot is tried on its own, and the item in it is collected if it could be exchanged for
  // the one in view. The output flags and the error are required by the call but not needed here.
  for (int32_t slot = 0; slot < _equipment->SlotsCount(); ++slot) {
    bool hasOperation = false, hasReverseOperation = false;
    items::ErrorInfo error;
    if (_interactionManager->CanInteract<items::SwapItemsOperation>(_equipment, slot, &item, hasOperation,
                                                                    hasReverseOperation, error))
      worn.push_back(_equipment->GetItemFromSlot(slot));
  }
  // The number that is left decides about the buttons: one item gives a single swap button, two
  // give a first and a second one, and any other number gives none.
  battle::DroppedItemUtils::KeepSwapChoices(worn);
  const auto add = [this](int32_t index, const SpriteConfiguration& icon, InteractiveActionType type,
                          const items::Item* given = nullptr) {
    ActionButtonInfo button{.Icon = icon, .ActionType = type, .IsSecondaryAction = true, .IsSpecialAction = true};
    if (given) {
      button.Name = {"Hud", "swap-for"};
      LocalizationHelper::ApplyOrAddValue(button.Name, "item-short-name",
                                          core::LocalizationUtils::CreateLocalizedString(
                                              given->GetComponent<items::BaseComponent>()->LocalizedShortName()));
    }
    AddButton(index, std::move(button));
  };
  if (worn.size() == 1) add(InteractionAction::kSwapFirst, _actionSwap, InteractiveActionType::SwapFirstItem);
  if (worn.size() != 2) return;
  // Two weapons of a kind are told apart by their places.
  const bool areAlike = worn[0]->TemplateId() == worn[1]->TemplateId();
  // For two different items, each button names the one that would be given away: worn[0] belongs
  // to kSwapFirst and worn[1] to kSwapSecond. The order of these calls has no effect on the
  // screen, because the infos are found by index and the buttons follow
  // _possibleInteractionActions.
  add(InteractionAction::kSwapSecond, _actionSwapSecond, InteractiveActionType::SwapSecondItem,
      areAlike ? nullptr : worn[1]);
  add(InteractionAction::kSwapFirst, _actionSwapFirst, InteractiveActionType::SwapFirstItem,
      areAlike ? nullptr : worn[0]);
}

void ActionsList::AddPickupButton(items::Item& item) {
  ActionButtonInfo button{.Interactable = _interactionManager->CanTake(_equipment, &item),
                          .Icon = _actionPickUp,
                          .ActionType = InteractiveActionType::PickupItem,
                          .IsSpecialAction = item.HasComponent<items::InteractableComponent>()};
  // Without room the button stays visible but locked, and its click explains why instead of
  // sending the action.
  if (!button.Interactable) button.OverrideCallback = [this] { TryShowPopupMessage(_noSpacePopupMessage); };
  AddButton(InteractionAction::kPickUp, std::move(button));
}

// --- Buttons

void ActionsList::AddButton(int32_t index, ActionButtonInfo info) {
  // This replaces any callback set before. On a disabled list, a locked door thus gives the
  // general message and not the one about the key.
  if (_isDisabled) info.OverrideCallback = [this] { TryShowPopupMessage(_disableMessage); };
  _actionButtonInfos[index] = std::move(info);
}

void ActionsList::ClearButtons() {
  // The handlers are removed while the view still has its buttons. If it used a button again, an
  // old handler would otherwise run along with the new one.
  for (const auto& [button, callback] : _boundActions)
    if (button) button->OnClick().Remove(this);
  _boundActions.clear();
  View().Clear();
}

void ActionsList::CreateActionButtons() {
  ClearButtons();
  // The data provider's list decides which buttons appear and in what order. An info without a
  // listed index is ignored, and a listed index without an info gets no button, except for the
  // main action. With kMain and kPickUp listed and an info for kPickUp alone, there are two
  // buttons, the first with the default icon.
  for (const int32_t index : _possibleInteractionActions) {
    const auto info = _actionButtonInfos.find(index);
    if (info != _actionButtonInfos.end()) {
      CreateActionButton(index, info->second);
    } else if (index == InteractionAction::kMain) {
      CreateActionButton(index, {});
    }
  }
}

void ActionsList::CreateActionButton(int32_t index, const ActionButtonInfo& info) {
  ButtonController& button = info.IsSpecialAction ? View().AddSpecialActionView(info.IsSecondaryAction)
                                                  : View().AddActionView(info.IsSecondaryAction);
  const SpriteConfiguration& icon = info.Icon.SpriteName.empty() ? _actionDefault : info.Icon;
  // Disabled goes before locked, so on a disabled list all buttons look alike, whether or not
  // their action would be possible.
  const ActionButtonState state = _isDisabled         ? ActionButtonState::Disabled
                                  : info.Interactable ? ActionButtonState::Normal
                                                      : ActionButtonState::Locked;
  if (state == ActionButtonState::Normal) _fingerHintManager->AddInteractiveActionType(info.ActionType);
  if (!icon.SpriteName.empty()) button.SetSprite(icon.SpriteName, icon.AtlasName);
  // The text is looked up by the number of the action type: a type with the value 7 reads
  // "action-7". Renumbering the enum would therefore mix up the names.
  const std::string actionName = "action-" + std::to_string(static_cast<int32_t>(info.ActionType));
  button.SetName(info.Name.IsEmpty() ? engine::LocalizedString("Hud", actionName) : info.Name);
  // The button isn't in _boundActions yet, so the size equals the index that it is about to get
  // and under which InvokeAction finds it. This call has to stay before emplace_back.
  SetKeyHint(button, _boundActions.size());
  button.SetStylePreset(_interactionButtonStyle.GetValue(state));
  button.SetDisableOverlayVisible(state == ActionButtonState::Disabled);

  std::function<void()> callback =
      info.OverrideCallback ? info.OverrideCallback : [this, index] { OnActionClick(index); };
  // A quest guideline may require another action first.
  const auto guideline = _questGuidelineManager->GetInteractionGuidelineNotification(info.ActionType);
  const bool isWanted = guideline && guideline->RequiredAction == info.ActionType;
  button.SetGuidelineVisible(isWanted && state == ActionButtonState::Normal, guideline.get());
  // If the guideline asks for a different action, the click shows its message instead of acting,
  // even where an info has its own callback. The guideline is captured by value, so it is still
  // there when the click comes.
  if (guideline && !isWanted)
    callback = [this, guideline] { _questGuidelineManager->ShowFollowGuidelineMessage(guideline.get()); };
  button.OnClick().Add(this, callback);
  // InvokeAction runs the same callback as a click, so the rules for disabled lists and guidelines
  // hold for both.
  _boundActions.emplace_back(&button, std::move(callback));
}

// Shows players with a keyboard the key that presses a button. Only the first three buttons have one.
void ActionsList::SetKeyHint(const ButtonController& button, size_t index) const {
  constexpr std::array kKeys{"E", "T", "Shift+T"};
  engine::SceneObject* hint = button.Object().FindChild("KeyHint");
  if (!hint) return;
  // The third button, with index 2, still has a key; from index 3 on the hint is switched off, as
  // it is for all buttons without the desktop scheme.
  const bool hasKey = _input->IsDesktopSchemeEnabled() && index < kKeys.size();
  hint->SetActive(hasKey);
  if (hasKey) hint->FindBelow<engine::Label>()->SetText(kKeys[index]);
}

// The index is the place in the row and not the action's index: with buttons for kMain and
// kPickUp, 1 picks up. Places without a button are ignored.
void ActionsList::InvokeAction(size_t index) {
  if (index >= _boundActions.size()) return;
  const auto callback = _boundActions[index].second;  // a copy: the call may recreate the buttons
  callback();
}

void ActionsList::OnActionClick(int32_t index) {
  if (_isDisabled) return TryShowPopupMessage(_disableMessage);
  // Cancel empties the member, so the callback is copied first. Cancelling before the call removes
  // the buttons, which keeps a second click from sending the action twice, and leaves the list
  // ready for whatever the callback changes.
  const ActionCallback callback = _onActionCallback;
  const int32_t targetPlayerId = _targetPlayerId;
  Cancel();
  if (callback) callback(index, targetPlayerId);
}

void ActionsList::TryShowPopupMessage(const engine::LocalizedString& message) {
  const double now = engine::FrameClock::Get().SinceSceneLoad();
  const uint32_t hash = message.Hash();
  // Repeated clicks don't repeat a message while it is still shown, but a different one passes at
  // once. With a duration of 3, a message from time 10 is held back at 12 and shown again at 13.
  // Only the last message is remembered, so another one in between lets the first through earlier.
  if (message.IsEmpty() || (hash == _lastPopupMessage && now < _nextPopupMessageTime)) return;
  _lastPopupMessage = hash;
  _nextPopupMessageTime = now + _popupMessageDuration;
  _npcMessageController->ShowMessage(message, _popupMessageDuration, NpcMessageController::kAnswer);
}

engine::LocalizedString ActionsList::NameOfTemplate(const core::UniqueId& templateId) const {
  // The pointer is kept in a variable because the component belongs to the item. An unknown
  // template gives an empty name.
  const items::ItemPtr item = _uiItemsManager->GetTemplateAsItem(templateId);
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  return base ? core::LocalizationUtils::CreateLocalizedString(base->LocalizedName()) : engine::LocalizedString();
}

}  // namespace ui
