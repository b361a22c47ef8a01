#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/values/UniqueId.h"
#include "engine/locale/LocalizedString.h"
#include "engine/scene/Template.h"
#include "engine/ui/PointerEvents.h"
#include "items/model/Cell.h"
#include "items/model/ItemStatusId.h"
#include "ui/framework/data/SelectionController.h"
#include "ui/framework/style/HighlightingView.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/items/views/item/ItemViewSettingsAsset.h"

namespace battle {
class PlaySoundEvent;
}
namespace core {
class ConfigVarManager;
}
namespace engine {
class Image;
class Label;
class LocalizedText;
}  // namespace engine
namespace items {
struct ContinuousOperationDto;
}

namespace ui {

class BusyIndicatorView;
class CountdownWithProgressController;
class ImageRotation;
class LevelArmorView;
class LevelCartridgeView;
class MultiSwitcher;
class VisualGridView;

// The cell of one item: in grids, slots and lists, and under the pointer while it is dragged. Controllers fill the
// cell, and handle its clicks and drags. Holding the cell for a moment starts a drag of the item; moving at once
// scrolls the list around the cell. Parts that the template doesn't have are ignored.
class ItemView final : public BaseView,
                       public ISelectableView,
                       public battle::IIconListener,
                       public engine::IPointerHandler {
 public:
  ENGINE_TYPE(ItemView)
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  enum class State { Normal = 0, Unusable = 1, NotInspected = 2 };
  using Highlighting = HighlightingView::Highlighting;

  // The handlers decide whether the cell takes part in interactions.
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
    // Called when a press has become a drag.
    virtual void ResetClick(engine::PointerEvent& e, ItemView& itemView) = 0;
  };

  // Without an EventsHandler, the cell has no drags; without a ClickEventsHandler, no clicks.
  IEventsHandler* EventsHandler = nullptr;
  IClickEventsHandler* ClickEventsHandler = nullptr;

  // Shows the item's current state, or an empty cell for null. The icon comes from the photo studio.
  void InitializeFrom(const items::Item* item, bool setupSize, bool enableClickInteraction);
  // Clears the item and the handlers.
  void Clear();

  const core::UniqueId& ItemId() const { return _itemId; }  // empty without an item
  const core::UniqueId& ItemTemplateId() const { return _itemTemplateId; }
  std::optional<items::ItemStatusId> Statuses() const { return _statuses; }
  bool AutoExpandInfo() const { return _autoExpandInfo; }

  void SetItemIcon(const engine::AssetRef<engine::Sprite>& sprite) override;
  void SetBusyIndicatorVisible(bool visible) override;

  // --- The size in cells of a grid. The size and spacing of a cell are in canvas units.

  items::ItemSize Size() const { return _size; }
  bool SizeNotZero() const { return _size.Width >= 1 && _size.Height > 0; }
  float CellSize() const { return _defaultCellSize; }
  float CellSpacing() const { return _defaultSpacing; }
  void SetCellSize(float cellSize, float spacing);
  void SetSize(int32_t width, int32_t height) { SetSize(width, height, _defaultCellSize, _defaultSpacing); }
  void SetSize(int32_t width, int32_t height, float cellSize, float spacing);
  void SetSizeVisualGrid(bool sizeVisible);
  void SetRotated(bool rotated);  // turns the icon by a quarter

  // --- Texts

  void SetName(const engine::LocalizedString& name);
  void SetShortName(const engine::LocalizedString& name);
  void SetShortName(std::string name);
  void SetDescription(const engine::LocalizedString& description);
  void SetPrice(std::string price);
  void SetDissectionCost(std::optional<int32_t> segments);  // nothing hides it
  void SetQuantity(int32_t quantity, int32_t maxQuantity, bool markWithNotEnoughColor, bool showMaxQuantity);
  void SetQuantity(int32_t quantity, bool markWithNotEnoughColor);  // the units of a stack; negative: unlimited
  void SetAmmoQuantity(int32_t quantity, int32_t maxQuantity, std::optional<int32_t> availableQuantity = {});
  void SetDurabilityQuantity(int32_t quantity, int32_t maxQuantity, bool showMaxQuantity);
  void SetGoodsQuantity(int32_t quantity, std::string_view suffix);
  void SetQuantityVisible(bool visible);
  void SetGoodsQuantityVisible(bool visible);

  // --- Marks and covers

  void SetStatusMark(items::ItemStatusId statuses);
  void SetLevelArmor(const items::Item& item);
  void HideLevelArmor();
  void SetLevelCartridge(const items::Item& item);
  void SetSelected(bool selected) override;
  bool IsSelected() const;
  void SetDimOverlay(bool visible);
  void SetDragHighlighting(bool visible);  // covers the cell while the player drags the item
  void SetGuidelineVisible(bool visible);
  void SetLockedView(bool visible);
  void SetNoSpaceMark(bool visible);  // only visible on containers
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
  static void RegisterInputConfigVars(core::ConfigVarManager& vars);

  using Texts = engine::Ref<engine::LocalizedText>;
  using Element = engine::Ref<engine::SceneObject>;
  using Sound = engine::Ref<battle::PlaySoundEvent>;

  void ShowItem(const items::Item& item, bool setupSize);
  void SetDescription(const items::Item& item);
  void SetMass(const items::Item& item, bool isVisible);
  void SetQuantityFromItem(const items::Item& item);
  void SetCaliberType(const items::Item& item);
  void SetDissectable(const items::Item& item);
  void SetCategory(const items::Item& item);
  void SetCondition(const items::Item* item);
  void SetOffer(const items::Item& item);
  void SetUsable(const items::Item& item);
  void SetContinuousOperationInProgress(const items::Item* item);
  void HideSpecialInformation(const items::Item& item);
  void UpdateDim();

  void EndHolding();
  void BeginItemDrag();
  void PassUp(engine::PointerKind kind, engine::PointerEvent& e) const;

  core::UniqueId _itemId;
  core::UniqueId _itemTemplateId;
  std::optional<items::ItemStatusId> _statuses;
  items::ItemSize _size;
  bool _unavailable = false;
  bool _isBrokenOrNotReady = false;
  bool _inspected = true;
  bool _busy = false;
  bool _showNoSpaceMark = false;
  bool _enableClickInteraction = true;

  // The current press and its start. When it has lasted long enough, it becomes a drag.
  engine::PointerEvent* _pressEventData = nullptr;
  double _pressTime = 0;
  bool _isDragging = false;

  // --- From the template

  engine::AssetRef<ItemViewSettingsAsset> _itemViewSettings;
  bool _sizeOverride = false;     // keeps the size of the cell's rectangle
  bool _anchorsOverride = false;  // keeps the anchors of the cell's rectangle
  float _defaultCellSize = 100;
  float _defaultSpacing = 0;
  UiStyleGroupConfig<State> _style;
  UiStyleGroupConfig<int32_t> _rarityStyle;  // for usable items
  UiStyleConfig<battle::ItemAttributeViewState, TextStylePresetAsset> _categoryStyleController;
  engine::Color _dimTint = {0.5f, 0.5f, 0.5f, 1};
  engine::Color _normalTint;

  Texts _nameLabel, _shortNameLabel, _descriptionLabel, _caliberLabel, _categoryLabel;
  engine::Ref<engine::Label> _quantityLabel, _goodsQuantityLabel, _priceLabel, _massLabel;
  engine::Ref<engine::Label> _dissectsCountLabel, _dissectionCostLabel;
  Element _massInfoRoot;
  bool _hideSpecialInformation = false;
  bool _autoExpandInfo = false;
  bool _showDurabilityForBodyPart = false;
  bool _hideDurability = false;
  bool _hideMaxDurability = false;
  bool _hideAmmoQuantity = false;
  bool _hideMaxAmmoQuantity = false;
  bool _hideStackableQuantity = false;
  bool _showQuantityIfOne = true;

  engine::Ref<VisualGridView> _sizeVisualGrid;
  engine::Ref<engine::Label> _sizeText;
  int32_t _showSizeAsTextAfterSize = 7;

  engine::Ref<engine::Image> _itemIcon;
  engine::Ref<ImageRotation> _itemIconRotation;
  engine::Ref<BusyIndicatorView> _busyIndicator;
  engine::Ref<engine::Image> _mintMark;
  engine::Ref<LevelArmorView> _levelArmorView;
  engine::Ref<LevelCartridgeView> _levelCartridgeView;
  std::vector<engine::Ref<engine::Image>> _conditions;  // pips, from the left
  engine::Ref<MultiSwitcher> _conditionBackgroundSwitcher;

  Element _selectedOverlay, _dimDragOverlay, _dimOverlay, _noSpaceMark, _linkMark;
  Element _guidelineView, _notInspectedOverlay, _lockedView, _continuousOperationInProgressView;
  engine::Ref<CountdownWithProgressController> _continuousOperationCountdownController;
  engine::Ref<HighlightingView> _shoppingHighlighting, _outlineHighlightingView, _overlayHighlightingView;

  Sound _clickSoundEvent, _beginDragSoundEvent, _dropSoundEvent;
};
void Describe(engine::TypeBuilder<ItemView::State>& t);

}  // namespace ui
