#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "battle/photostudio/IPhotoStudio.h"
#include "core/values/UniqueId.h"
#include "engine/locale/LocalizedString.h"
#include "engine/ui/PointerEvents.h"
#include "items/model/Cell.h"
#include "items/model/ItemStatusId.h"
#include "ui/framework/HighlightingView.h"

namespace engine {
class Label;
class LocalizedText;
}  // namespace engine

namespace ui {

// The cell of one item: in grids, slots and lists, and under the pointer that drags it. Controllers fill it and get its
// clicks and drags. A press that is held for a moment drags the item; one that moves at once scrolls what is around the
// cell. Elements that its template doesn't have are passed over.
class ItemView final : public BaseView, public battle::IIconListener, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(ItemView)
  using Highlighting = HighlightingView::Highlighting;

  // Whether the cell takes part in interactions is for the handlers to see to.
  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual void OnItemBeginDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) = 0;
    virtual void OnItemDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) = 0;
    virtual void OnItemEndDrag(engine::PointerEvent& e, ItemView& itemView) = 0;
    virtual void OnDisabled(ItemView& itemView) = 0;
  };
  class IClickEventsHandler {
   public:
    virtual ~IClickEventsHandler() = default;
    virtual void OnItemClick(engine::PointerEvent& e, ItemView& itemView, bool enableClickInteraction,
                             bool& playSound) = 0;
    // The press has become a drag.
    virtual void ResetClick(engine::PointerEvent& e, ItemView& itemView) = 0;
  };

  // Without one there are no drags, or no clicks.
  IEventsHandler* EventsHandler = nullptr;
  IClickEventsHandler* ClickEventsHandler = nullptr;

  // Shows the item as it is now, or an empty cell for null. Its icon comes from the photo studio.
  void InitializeFrom(const items::Item* item, bool setupSize, bool enableClickInteraction);
  // Forgets item and handlers.
  void Clear();

  const core::UniqueId& ItemId() const { return _itemId; }  // empty without an item
  const core::UniqueId& ItemTemplateId() const { return _itemTemplateId; }
  std::optional<items::ItemStatusId> Statuses() const { return _statuses; }
  bool AutoExpandInfo() const { return _autoExpandInfo; }

  void SetItemIcon(const engine::AssetRef<engine::Sprite>& sprite) override;
  void SetBusyIndicatorVisible(bool visible) override;

  // --- Size, in cells of a grid; cell and spacing in canvas units

  items::ItemSize Size() const { return _size; }
  bool SizeNotZero() const { return _size.Width >= 1 && _size.Height > 0; }
  float CellSize() const { return _defaultCellSize; }
  float CellSpacing() const { return _defaultSpacing; }
  void SetCellSize(float cellSize, float spacing);
  void SetSize(int32_t width, int32_t height) { SetSize(width, height, _defaultCellSize, _defaultSpacing); }
  void SetSize(int32_t width, int32_t height, float cellSize, float spacing);
  void SetSizeVisualGrid(bool sizeVisible);
  void SetRotated(bool rotated);  // a quarter turn of the icon

  // --- Texts

  void SetName(const engine::LocalizedString& name);
  void SetShortName(const engine::LocalizedString& name);
  void SetShortName(std::string name);
  void SetDescription(const engine::LocalizedString& description);
  void SetPrice(std::string price);
  void SetDissectionCost(int32_t cost);
  void SetQuantity(int32_t quantity, int32_t maxQuantity, bool markWithNotEnoughColor, bool showMaxQuantity);
  void SetQuantity(int32_t quantity, bool markWithNotEnoughColor);  // of a stack; negative: endless
  void SetAmmoQuantity(int32_t quantity, int32_t maxQuantity, std::optional<int32_t> availableQuantity = {});
  void SetDurabilityQuantity(int32_t quantity, int32_t maxQuantity, bool showMaxQuantity);
  void SetGoodsQuantity(int32_t quantity, std::string_view suffix);
  void SetQuantityVisible(bool visible);
  void SetGoodsQuantityVisible(bool visible);

  // --- Marks and covers

  void SetStatusMark(items::ItemStatusId statuses);
  void SetLevelArmor(const items::Item& item);
  void HideLevelArmor();
  void SetSelected(bool selected);
  bool IsSelected() const;
  void SetDimOverlay(bool visible);
  void SetDragHighlighting(bool visible);  // lies over the cell that is being dragged
  void SetGuidelineVisible(bool visible);
  void SetLockedView(bool visible);
  void SetNoSpaceMark(bool visible);  // only shows on containers
  void SetLinkMark(bool visible);
  void SetLinkMark(Highlighting highlighting);
  void SetIsInspected(bool inspected);
  void SetUnavailable(bool unavailable);

  void SetShoppingHighlighting(Highlighting highlighting);
  void SetOutlineHighlighting(Highlighting highlighting);
  void DisableOutlineHighlighting() { SetOutlineHighlighting(Highlighting::Normal); }
  void SetOverlayHighlighting(Highlighting highlighting);

  void SetInteractionUsing(bool enableClickInteraction) { _enableClickInteraction = enableClickInteraction; }

  void PlayClickSound() const;
  void PlayBeginDragSound() const;
  void PlayDropSound() const;

  engine::PointerKinds Handles() const override;
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnUpdate() override;
  void OnDisable() override;

 private:
  core::UniqueId _itemId;
  core::UniqueId _itemTemplateId;
  std::optional<items::ItemStatusId> _statuses;
  items::ItemSize _size;
  float _defaultCellSize = 100;
  float _defaultSpacing = 0;
  bool _autoExpandInfo = false;
  bool _enableClickInteraction = true;
};

}  // namespace ui
