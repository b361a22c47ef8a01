/*
 * Declares the views of the in-app store: one for the screen with its list of products, and one
 * for a single product. Both consist of bindings alone and keep no state of their own; Initialize
 * ties the bindings to the view data and Cleanup releases them.
 */
#pragma once

#include "ui/controllers/Bindings.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/shops/InAppStoreViewData.h"

namespace ui {

class InAppStoreView final : public BoundView<InAppStoreViewData> {
 public:
  ENGINE_TYPE(InAppStoreView)

 private:
  void Initialize(InAppStoreViewData& viewData) override;
  void Cleanup(InAppStoreViewData& viewData) override;

  GenericListView _iapsList;
  // Shows one of the states Loading, Empty and Showing.
  SwitcherBinding<InAppStoreViewData::InAppStoreState> _shopState;
};

// A product in the store.
class InAppEntryView final : public BoundView<InAppStoreEntryViewData> {
 public:
  ENGINE_TYPE(InAppEntryView)

 private:
  void Initialize(InAppStoreEntryViewData& entry) override;
  void Cleanup(InAppStoreEntryViewData& entry) override;

  UiStyleBinding<InAppStoreEntryViewData::VisualType> _visualStyle;
  // Follows the same property as _visualStyle, so that both change together.
  SwitcherBinding<InAppStoreEntryViewData::VisualType> _visualStyleSwitcher;
  SwitcherBinding<> _coloredHeader;
  ColorBinding _headerColorBinding;
  LocalizedTextBinding _name;
  LocalizedTextBinding _description;
  TextBinding _price;
  TextBinding _oldPrice;
  SwitcherBinding<> _purchasedOverlay;
  ButtonBinding _purchase;
  ButtonBinding _purchased;  // the button of products that are bought already
  SwitcherBinding<meta::PaymentType> _paymentType;
  GenericListView _packItems;
  SpriteBinding _image;
  // Controls only whether the image is shown; the sprite itself comes through _image.
  BaseViewBinding _imageVisibility;
  BaseViewBinding _descriptionVisibility;
  ColorBinding _panelColorBinding;
  SwitcherBinding<> _showPriceWhenPurchased;
  SwitcherBinding<> _stickerOverlay;
  // Independent of _stickerOverlay: this one follows the presence of a custom sticker's icon, the
  // other a flag of its own.
  SwitcherBinding<> _customStickerOverlay;
  SpriteBinding _customStickerImage;
};

}  // namespace ui
