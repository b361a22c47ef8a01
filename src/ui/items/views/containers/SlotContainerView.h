#pragma once

#include "engine/assets/AssetService.h"
#include "engine/locale/LocalizedString.h"
#include "engine/scope/EntryPoints.h"
#include "engine/ui/PointerEvents.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/HighlightingView.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class Image;
class LocalizedText;
class Sprite;
}  // namespace engine
namespace items {
class Item;
}

namespace ui {

class DraggableItemController;
class IItemSelectionController;
class ItemView;

// The tile of a slot for a module: the slot's name and icon, or the module in the slot.
class SlotContainerView final : public BaseView, public engine::IPointerHandler, public engine::IInjectable {
 public:
  ENGINE_TYPE(SlotContainerView)
  using Highlighting = HighlightingView::Highlighting;

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual void ClickInSlot() = 0;
  };

  void InjectFrom(engine::Scope& scope) override;
  // The handler and the selection controller have to outlive the view.
  void InitializeFrom(IEventsHandler& eventsHandler, IItemSelectionController& itemSelectionController);

  void SetInfo(const engine::LocalizedString& slotName, const engine::AssetRef<engine::Sprite>& slotIcon) const;
  void SetItem(items::Item& item, bool enableInteraction) const;
  void ClearItemView() const;

  void SetOverlayHighlighting(Highlighting highlighting) const;
  void SetOutlineHighlighting(Highlighting highlighting) const;
  void SetLockedView(bool locked) const;
  void SetGuidelineVisible(bool visible) const;
  bool IsGuidelineVisible() const;

  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  void ShowItem(bool show) const;

  engine::Ref<engine::SceneObject> _emptyRoot;  // shown instead of the item's cell while the slot is empty
  engine::Ref<engine::Image> _iconImage;
  engine::Ref<engine::LocalizedText> _nameLabel;
  engine::Ref<ItemView> _itemView;
  engine::Ref<HighlightingView> _overlayHighlighting;  // for the tile under the pointer
  engine::Ref<HighlightingView> _outlineHighlighting;
  engine::Ref<BaseView> _lockedView;
  engine::Ref<BaseView> _guidelineView;
  bool _overrideNameInItemView = false;  // the item's cell shows the name of the slot

  IEventsHandler* _eventsHandler = nullptr;
  IItemSelectionController* _itemSelectionController = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
};

}  // namespace ui
