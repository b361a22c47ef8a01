#pragma once

#include <functional>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "items/containers/ItemSlot.h"
#include "items/equipment/Equipment.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/views/equipment/EquipSlotView.h"
#include "ui/items/views/equipment/EquipmentView.h"

namespace battle {
class IPhotoStudio;
class IUiManager;
class PlaySoundEvent;
}  // namespace battle
namespace core {
class EventManager;
}
namespace items {
class EquipmentComponent;
}
namespace meta {
class IPriceManager;
}

namespace ui {

class DropItemViewAnimation;
class IItemsInteractionManager;
class ItemSelectionController;
class QuestGuidelineManager;

// Shows a character's equipment, and follows its changes. An item that the player drops on a slot, or holds while
// tapping a slot, is equipped, or put into the slot's item. If the rules refuse this, a message box tells the reason.
class EquipmentController final : public GenericController<EquipmentView>, public EquipSlotView::IEventHandler {
 public:
  ENGINE_TYPE(EquipmentController)

  void InjectFrom(engine::Scope& scope) override;
  // The equipment and the selection controller have to outlive the binding, which ends with Clear. With a character's
  // component (may be null), the slots with natural parts of its body are hidden.
  void InitializeFrom(items::Equipment& equipment, items::ItemSlotAccess equipmentSlotsAccess,
                      ItemSelectionController& itemSelectionController,
                      const items::EquipmentComponent* equipmentComponent = nullptr);
  void Clear();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // Updates all slots.
  void Refresh();
  // Marks the slots to which the guidelines of quests point. The owner is the screen with the slots.
  void UpdateGuidelines(const engine::RefTarget& owner) const;
  EquipSlotView* GetSlotView(int32_t slotIndex) const { return View().GetSlotView(slotIndex); }

  void PlayDropSound();  // templates call it

  void OnDropItemInSlot(engine::PointerEvent& e, EquipSlotView& slot, items::Item& item) override;
  void OnClickItemInSlot(engine::PointerEvent& e, EquipSlotView& slot) override;
  HighlightingView::Highlighting GetHighlighting(const EquipSlotView& slot, items::Item& item, bool& showLinkMark,
                                                 bool& showLockedView) override;

  void OnDestroy() override { Clear(); }

 private:
  using SlotTypes = std::vector<items::EquipmentSlotType>;

  bool IsVisibleType(items::EquipmentSlotType slotType) const;
  bool IsPickableType(items::EquipmentSlotType slotType) const;
  void AddSlotView(int32_t slotIndex);
  void UpdateSlotView(EquipSlotView& slot) const;
  void ShowItem(const EquipSlotView& slot, items::Item* item, bool isInteractive) const;
  // Shows a vest also in the slot for armor, while the vest serves as armor.
  void ShowShadowOf(items::Item& vest) const;

  void OnItemAdded(const core::UniqueId& containerItemId, const core::UniqueId& itemId) const;
  void OnContainerChanged(const core::UniqueId& containerItemId) const;
  void OnItemChanged(const core::UniqueId& itemId) const;

  // Tells whether an armored vest would fill the slot: it is worn in the slot for vests, and also serves as armor.
  bool IsPlaceOfArmoredVest(int32_t slotIndex, const items::Item& item) const;
  // Returns the slot in which an item is worn that the player drops on a slot.
  int32_t GetSlotFor(const items::Item& item, int32_t slotIndex) const;
  void DropItemInSlot(int32_t slotIndex, items::Item& item);
  // Called if the item can't be equipped: puts it into or onto the item in the slot, if that is possible.
  void InteractInstead(int32_t slotIndex, items::Item& item, items::ErrorCodes errorCode);
  void Interact(items::Item& item, items::Item& target);
  items::ItemOperationPtr MakeEquipOperation(int32_t slotIndex, const items::Item& item) const;
  // With `highlightCheck`, the item is only dragged over the slot, and isn't tried as second armor.
  bool CanEquipToSlot(const items::Item& item, int32_t slotIndex, bool highlightCheck,
                      items::ErrorCodes& errorCode) const;

  SlotTypes _equipSlotsOrder;  // the slot types that are tried first
  bool _overrideVisibleSlots = false;
  SlotTypes _overrideVisibleSlotList;
  bool _overridePickableSlots = false;
  SlotTypes _overridePickableSlotList;
  bool _disableDragAndDropInteraction = false;
  engine::Ref<battle::PlaySoundEvent> _dropSoundEvent;  // may be null
  engine::LocalizedString _placeTakenMessage;           // with {item-name}, the item that is worn

  items::Equipment* _equipment = nullptr;
  items::ItemSlotAccess _equipmentSlotAccess = items::ItemSlotAccess::ForNobody;
  ItemSelectionController* _itemSelectionController = nullptr;
  const items::EquipmentComponent* _equipmentComponent = nullptr;
  engine::Subscription _equipmentChanges;

  battle::IUiManager* _uiManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
  engine::Vec2 _dropPosition;  // the place on the screen where the last item was dropped
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  DropItemViewAnimation* _dropItemViewAnimation = nullptr;
  meta::IPriceManager* _priceManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
