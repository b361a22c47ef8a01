// The buttons of the actions list for machines, and for items and bodies that can be dissected.
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/services/IUiManager.h"
#include "battle/rules/world/InteractionUtils.h"
#include "battle/rules/world/Interactions.h"
#include "core/locale/LocalizationUtils.h"
#include "items/components/DissectableComponent.h"
#include "items/components/LockComponent.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/Equipment.h"
#include "items/filters/ItemValueFilters.h"
#include "items/interactions/InteractionComponents.h"
#include "items/operations/dissect/AngleGrinderState.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/hud/InteractiveObjectActionsListController.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {

using ActionsList = InteractiveObjectActionsListController;
using battle::InteractionUtils::ContainsAllRequiredItems;
using items::InteractiveActionType;
namespace InteractionAction = battle::InteractionAction;

// Without a place component, the button gets a callback only to tell what is missing. With one, it
// gets a callback in both cases, which opens a message box, and the action is raised from the
// confirmation of that box.
void ActionsList::AddInteractButton(items::Item& item) {
  const auto* interactable = item.GetComponent<items::InteractableComponent>();
  const auto* place = item.GetComponent<items::PlaceItemInteractionComponent>();
  // An item without the component requires nothing. So hasRequired is false only when interactable
  // is set, and the branch below may dereference it.
  const bool hasRequired = !interactable || ContainsAllRequiredItems(*_equipment, *interactable);
  if (!place) {
    ActionButtonInfo button{.Interactable = hasRequired};
    // Only the first required item is looked up, and this happens now, not at the press. The
    // lookup gives null for a filter that is not a list of template ids, and then the general
    // message is shown.
    if (!hasRequired)
      button.OverrideCallback = [this, key = GetOnlyItem(interactable->RequiredItems().front().ItemFilter.get())] {
        key ? TellOfMissingKey(key.get()) : TryShowPopupMessage(_dontHaveRequiredItemMessage);
      };
    return AddButton(InteractionAction::kMain, std::move(button));
  }

  // The null test of RequiredItem has to stay before the call that dereferences it. Without a
  // required item the place is not usable.
  const bool isUsable =
      hasRequired && place->RequiredItem() &&
      battle::InteractionUtils::FindRequiredItem(*_equipment, *place->RequiredItem(), place->IgnoreCarryingItems(),
                                                 place->AllowEquippedItems());
  const auto& constants = *battle::LocalizationConstantsAsset::Instance();
  // A copy, because the message and the item are changed below while the constants are shared.
  battle::MessageBoxConfiguration box =
      isUsable ? constants.PlaceItemConfirmationMessage : constants.PlaceItemMissingMessage;
  // The text of the place replaces the confirmation only. The message about a missing item stays
  // the general one.
  if (isUsable && place->InteractionMessage())
    box.Message = core::LocalizationUtils::CreateLocalizedString(*place->InteractionMessage());
  // This has to follow the change of the message above, which would otherwise drop the item name
  // again.
  if (const items::ItemPtr placed = GetItemToPlace(*place)) {
    box.Item = placed;
    LocalizationHelper::ApplyOrAddValue(box.Message, "item-name", NameOfTemplate(placed->TemplateId()));
  }
  std::function<void()> confirm;
  // The target is captured by value, so the confirmation acts on the player for whom the button
  // was built, even if _targetPlayerId changes while the box is open. Without a usable item,
  // confirm stays empty.
  if (isUsable)
    confirm = [this, targetPlayerId = _targetPlayerId] {
      _onUiEvent({InGameUiEventArgs::EventType::PerformAction, InteractionAction::kMain, targetPlayerId});
    };
  AddButton(InteractionAction::kMain,
            {.Interactable = isUsable,
             .OverrideCallback = [this, box, confirm, isUsable] { _uiManager->ShowMessageBox(box, confirm, isUsable); },
             .Icon = _actionPlace,
             .ActionType = InteractiveActionType::PlaceItem});
}

// The icon's own generator goes first, and only the first item it yields is used. If there is
// none, or it yields nothing, the required item stands in. The result can still be null, so the
// caller tests it.
items::ItemPtr ActionsList::GetItemToPlace(const items::PlaceItemInteractionComponent& place) const {
  std::vector<items::ItemPtr> generated;
  if (place.ItemForIcon())
    place.ItemForIcon()->Generate({.Presets = *_presetDataRepository,
                                   .Templates = *_itemTemplatesRepository,
                                   .WeightModifiers = {},
                                   .ItemsManager = *_itemsManager,
                                   .WithoutRegistration = true},
                                  generated);
  return generated.empty() ? GetOnlyItem(place.RequiredItem()) : generated.front();
}

// Gives null unless the filter is a template id filter with at least one id. With several ids the
// first one represents them all: {7, 9} gives the item of template 7.
items::ItemPtr ActionsList::GetOnlyItem(const items::IItemsFilter* filter) const {
  const auto* templates = engine::As<items::ItemTemplateIdFilter>(filter);
  return templates && !templates->TemplateIds().empty()
             ? _uiItemsManager->GetTemplateAsItem(templates->TemplateIds().front())
             : nullptr;
}

// No equipment counts as no disk, so the dissect buttons are then added but disabled.
bool ActionsList::HasDisk() const {
  return _equipment && !items::AngleGrinderState::GetDisks(*_equipment).empty();
}

void ActionsList::AddDissectButton(const items::Item& item) {
  const auto* dissectable = item.GetComponent<items::DissectableComponent>();
  const auto* lock = item.GetComponent<items::LockComponent>();
  // A container whose lock is broken gets no dissect button.
  if (!dissectable || (item.IsContainer() && lock && lock->IsBroken())) return;
  const auto* interactable = item.GetComponent<items::InteractableComponent>();
  // An item that can be opened, picked up or interacted with has another use, so dissecting
  // becomes its special action. Otherwise it is an ordinary one.
  const bool isSecond = item.IsContainer() || item.HasComponent<items::IsPickableComponent>() ||
                        (interactable && interactable->IsInteractionPossible());
  // Both counts have to be positive. With 3 segments but 0 dissects left, the button is disabled
  // and its callback shows the message of the item.
  const bool canBeCut = dissectable->CurrentSegmentsCount() > 0 && dissectable->CurrentDissectsLeft() > 0;
  ActionButtonInfo button{.Interactable = canBeCut && HasDisk(),
                          .Icon = _actionDissect,
                          .ActionType = InteractiveActionType::DissectItem,
                          .IsSpecialAction = isSecond};
  // This covers only an item that can't be cut any more. If just the disk is missing, the button
  // is disabled without a callback of its own.
  if (!canBeCut)
    button.OverrideCallback = [this, message = dissectable->LocalizedNoDissectsLeftMessage()] {
      TryShowPopupMessage(core::LocalizationUtils::CreateLocalizedString(message));
    };
  AddButton(InteractionAction::kDissect, std::move(button));
}

// A body with no dissects left gets no button at all, while an item in that state keeps a disabled
// one. A missing disk only disables the button here, too.
void ActionsList::AddDissectVictimButton(const items::Item& character) {
  const auto* dissectable = character.GetComponent<items::DissectableComponent>();
  // Bodies that are only cut open are cut while they are searched.
  if (!dissectable || !dissectable->IsDismemberBodyPartsResult() || dissectable->CurrentDissectsLeft() < 1) return;
  AddButton(InteractionAction::kDissect, {.Interactable = HasDisk(),
                                          .Icon = _actionDissectVictim,
                                          .ActionType = InteractiveActionType::DissectVictim,
                                          .IsSpecialAction = true});
}

}  // namespace ui
