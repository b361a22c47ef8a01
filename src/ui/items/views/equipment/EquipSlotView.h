#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scope/EntryPoints.h"
#include "engine/ui/PointerEvents.h"
#include "items/model/EquipmentSlotType.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/HighlightingView.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"

namespace engine {
class Image;
class LocalizedText;
class Sprite;
}  // namespace engine
namespace items {
struct ContinuousOperationDto;
}

namespace ui {

class CountdownWithProgressController;
class ItemView;

// One slot of a loadout: its name and icon, and the cell of the item in the slot. The view receives drops and taps, and
// highlights whether a dragged item fits. Its handler makes all decisions.
class EquipSlotView final : public BaseView,
                            public DraggableItemController::IDropItemHandler,
                            public IHighlightingHandler,
                            public engine::IPointerHandler,
                            public engine::IInjectable {
 public:
  ENGINE_TYPE(EquipSlotView)

  class IEventHandler {
   public:
    virtual ~IEventHandler() = default;
    virtual void OnDropItemInSlot(engine::PointerEvent& e, EquipSlotView& slot, items::Item& item) = 0;
    virtual void OnClickItemInSlot(engine::PointerEvent& e, EquipSlotView& slot) = 0;
    virtual HighlightingView::Highlighting GetHighlighting(const EquipSlotView& slot, items::Item& item,
                                                           bool& showLinkMark, bool& showLockedView) = 0;
  };

  struct SlotCategoryIcon {
    ENGINE_RECORD(SlotCategoryIcon)
    items::EquipmentSlotType Id = items::EquipmentSlotType::None;
    engine::AssetRef<engine::Sprite> Icon;
  };

  void InjectFrom(engine::Scope& scope) override;

  int32_t SlotIndex = -1;  // the index of the slot in the equipment
  IEventHandler* EventHandler = nullptr;

  items::EquipmentSlotType SlotType() const { return _slotType; }
  void SetSlotType(items::EquipmentSlotType slotType);
  ui::ItemView& ItemView() const { return *_itemView; }
  bool ShowItemAsRotated() const { return _showItemAsRotated; }

  // An empty slot shows its icon instead of the item's cell.
  void SetHasItem(bool hasItem);
  // Whether the player may take the item out.
  bool Pickable() const { return _pickable; }
  void SetPickable(bool pickable) { _pickable = pickable; }
  // The lock is only shown on an empty slot: the character still uses an item that was there before.
  bool Locked() const { return _locked; }
  void SetLocked(bool locked);
  void SetGuidelineVisible(bool visible) const;
  // The look for items that can't be taken out, or that also fill another slot.
  void SetShadowSlotVisible(bool visible) const;
  void SetAvailabilityHighlighting(HighlightingView::Highlighting highlighting) const;
  // Shows the operation that is running on the item, with the time that is left.
  void SetContinuousOperation(const std::optional<items::ContinuousOperationDto>& operation) const;

  // The place below the slot for the content of its item. A slot that becomes expandable begins collapsed.
  engine::SceneObject* ExpandableContentRoot() const { return _expandableContentRoot.Get(); }
  void SetExpandable(bool expandable);
  bool Expanded() const { return _expanded; }
  void SetExpanded(bool expanded);

  void OnDropItem(engine::PointerEvent& e, items::Item& item) override;
  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void UpdateOverlayHighlighters(const engine::PointerEvent& e, items::Item& item) override;
  void DisableOverlayHighlighters() override;
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOutlineHighlighters() override;

 private:
  HighlightingView::Highlighting HighlightingFor(items::Item& item, bool& showLinkMark, bool& showLockedView) const;

  items::EquipmentSlotType _slotType = items::EquipmentSlotType::None;
  engine::Ref<ui::ItemView> _itemView;
  bool _showItemAsRotated = false;
  bool _pickable = false;
  bool _locked = false;
  bool _hasItem = false;

  engine::Ref<engine::LocalizedText> _slotTypeText;
  std::string _slotTypeTable;
  std::string _slotTypeStringIdPrefix;  // the text before the number of the slot type
  std::vector<SlotCategoryIcon> _slotCategoryIcons;
  engine::Ref<engine::Image> _slotCategoryImage;

  bool _canBeExpanded = true;
  bool _expanded = false;
  engine::Ref<BaseView> _expandRoot;  // shows that the slot can be expanded
  engine::Ref<BaseView> _collapsedIcon;
  engine::Ref<BaseView> _expandedIcon;
  engine::Ref<engine::SceneObject> _expandableContentRoot;

  engine::Ref<HighlightingView> _highlightingView;  // for the slot under the pointer
  engine::Ref<HighlightingView> _outlineHighlightingView;
  engine::Ref<HighlightingView> _availabilityHighlightingView;
  engine::Ref<BaseView> _guidelineView;
  engine::Ref<BaseView> _shadowSlotView;
  engine::Ref<BaseView> _slotLockedView;

  bool _showContinuousOperationProgress = false;
  engine::Ref<BaseView> _continuousOperationProgressRoot;
  engine::Ref<BaseView> _continuousOperationProgressOverlay;
  engine::Ref<CountdownWithProgressController> _continuousOperationProgress;
};

}  // namespace ui
