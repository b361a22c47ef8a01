/*
 * Keeps track of the elements on screen to which a finger may point, and finds the one that a hint
 * means. Each anchor reports to the manager above it when it is enabled, disabled or destroyed,
 * and the manager keeps a list of the visible ones. A search asks these anchors in turn through
 * IsCompatible, which compares the element's surroundings with the wanted anchor.
 */
#include "ui/fingers/FingerHintAnchors.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "ui/items/views/equipment/EquipSlotView.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/screens/UiElements.h"

namespace ui {

// --- FingerHintAnchorComponent

void FingerHintAnchorComponent::Describe(engine::TypeBuilder<FingerHintAnchorComponent>& t) {
  t.Base<engine::Component>();
  t.Field("_anchorId", &FingerHintAnchorComponent::_anchorId);
}

// Each of these can be missing, so their users check for null. An anchor without a manager is
// never found.
void FingerHintAnchorComponent::OnCreate() {
  const engine::SceneObject& object = Object();
  _manager = object.FindAbove<FingerHintAnchorsManager>();
  _slotView = object.FindAbove<EquipSlotView>();
  _itemView = object.FindAbove<ItemView>();
  _uiElement = object.FindAbove<UiElementComponent>();
}

void FingerHintAnchorComponent::OnDestroy() {
  // The manager holds plain pointers, so a destroyed anchor must not stay in its list.
  if (_manager) _manager->SetVisible(*this, false);
}

void FingerHintAnchorComponent::Report() {
  if (_manager) _manager->SetVisible(*this, Object().IsActiveInHierarchy());
}

// The id has to match for every kind of anchor; the kind then decides what else is compared. A
// kind that none of the casts recognizes doesn't match.
bool FingerHintAnchorComponent::IsCompatible(const meta::AbstractFingerHintAnchor& anchor,
                                             const IFingerHintDataProvider& dataProvider) const {
  if (anchor.AnchorId != _anchorId) return false;
  if (dynamic_cast<const meta::FingerHintIdAnchor*>(&anchor)) return true;
  if (const auto* interaction = dynamic_cast<const meta::FingerHintInteractionAnchor*>(&anchor))
    return interaction->ActionType != items::InteractiveActionType::Undefined &&
           dataProvider.HasInteractiveActionType(interaction->ActionType);
  if (const auto* slot = dynamic_cast<const meta::FingerHintEquipmentSlotAnchor*>(&anchor)) {
    const items::IAccountItemsProvider* account = dataProvider.GetAccountItemsProvider();
    const items::Equipment* equipment = account ? account->Equipment() : nullptr;
    // The wanted slot type becomes an index through the account's equipment, so without an account
    // no slot matches.
    return _slotView && equipment && _slotView->SlotIndex == equipment->GetSlotTypeIndex(slot->SlotType);
  }
  if (const auto* filtered = dynamic_cast<const meta::FingerHintItemAnchor*>(&anchor)) {
    // Looks up the item on each call, so a cell is judged by the item id that it has now.
    const items::Item* item = _itemView && filtered->Filter ? dataProvider.FindItem(_itemView->ItemId()) : nullptr;
    return item && filtered->Filter->IsCompatible(*item);
  }
  const auto* element = dynamic_cast<const meta::FingerHintUiElementAnchor*>(&anchor);
  return element && _uiElement && _uiElement->Id() == element->UiElementId;
}

// --- FingerHintAnchorsManager

void FingerHintAnchorsManager::Describe(engine::TypeBuilder<FingerHintAnchorsManager>& t) {
  t.Base<engine::Component>();
}

void FingerHintAnchorsManager::SetVisible(const FingerHintAnchorComponent& anchor, bool visible) {
  // Set on every report, even if the list stays the same.
  _hasChanges = true;
  const auto known = std::ranges::find(_visibleAnchors, &anchor);
  // Returns if the anchor is already in the wanted state. This prevents duplicates and ensures
  // that the erase below gets a valid position.
  if (visible == (known != _visibleAnchors.end())) return;
  visible ? _visibleAnchors.push_back(&anchor) : void(_visibleAnchors.erase(known));
}

const FingerHintAnchorComponent* FingerHintAnchorsManager::TryGetVisibleFingerHintAnchor(
    const meta::AbstractFingerHintAnchor& anchor, const IFingerHintDataProvider& dataProvider) const {
  // Anchors are in the order in which they became visible, so of several matches the one shown
  // longest wins.
  const auto found = std::ranges::find_if(
      _visibleAnchors, [&](const FingerHintAnchorComponent* each) { return each->IsCompatible(anchor, dataProvider); });
  return found == _visibleAnchors.end() ? nullptr : *found;
}

}  // namespace ui
