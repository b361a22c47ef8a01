/*
 * Connects the widgets of the in-app store to its view data. The view of the screen binds a list
 * of products and a switcher for the store's state, and the view of a product binds its texts,
 * colors, images, switches and buttons to the properties of one entry. Initialize makes the links
 * and Cleanup clears each of them. Nothing is computed here, so what a widget shows is settled by
 * whoever fills the view data.
 */
#include "ui/shops/InAppStoreView.h"

#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

// Gives the reflection a name for each value of the enum. A value that is added to VisualType
// needs a name here too.
void Describe(engine::TypeBuilder<InAppStoreEntryViewData::VisualType>& t) {
  using VisualType = InAppStoreEntryViewData::VisualType;
  t.Value("Normal", VisualType::Normal).Value("Offer", VisualType::Offer);
}

// --- InAppStoreView

void InAppStoreView::Describe(engine::TypeBuilder<InAppStoreView>& t) {
  t.Base<BaseView>();
  t.Field("_iapsList", &InAppStoreView::_iapsList);
  t.Field("_shopState", &InAppStoreView::_shopState);
}

void InAppStoreView::Initialize(InAppStoreViewData& viewData) {
  _iapsList.Bind(viewData.InAppItems.Map().AsIndexed());
  _shopState.Bind(viewData.State);
}

// The view data isn't needed for this, since each binding is cleared on its own.
void InAppStoreView::Cleanup(InAppStoreViewData&) {
  _iapsList.Clear();
  _shopState.Clear();
}

// --- InAppEntryView

void InAppEntryView::Describe(engine::TypeBuilder<InAppEntryView>& t) {
  using Self = InAppEntryView;
  // A binding has to appear in three places: here, in Initialize and in Cleanup. One that is
  // missing from Initialize gets no data, and one that is missing from Cleanup stays tied to the
  // old entry.
  t.Base<BaseView>();
  t.Field("_visualStyle", &Self::_visualStyle);
  t.Field("_visualStyleSwitcher", &Self::_visualStyleSwitcher);
  t.Field("_coloredHeader", &Self::_coloredHeader);
  t.Field("_headerColorBinding", &Self::_headerColorBinding);
  t.Field("_name", &Self::_name);
  t.Field("_description", &Self::_description);
  t.Field("_price", &Self::_price);
  t.Field("_oldPrice", &Self::_oldPrice);
  t.Field("_purchasedOverlay", &Self::_purchasedOverlay);
  t.Field("_purchase", &Self::_purchase);
  t.Field("_purchased", &Self::_purchased);
  t.Field("_paymentType", &Self::_paymentType);
  t.Field("_packItems", &Self::_packItems);
  t.Field("_image", &Self::_image);
  t.Field("_imageVisibility", &Self::_imageVisibility);
  t.Field("_descriptionVisibility", &Self::_descriptionVisibility);
  t.Field("_panelColorBinding", &Self::_panelColorBinding);
  t.Field("_showPriceWhenPurchased", &Self::_showPriceWhenPurchased);
  t.Field("_stickerOverlay", &Self::_stickerOverlay);
  t.Field("_customStickerOverlay", &Self::_customStickerOverlay);
  t.Field("_customStickerImage", &Self::_customStickerImage);
}

void InAppEntryView::Initialize(InAppStoreEntryViewData& entry) {
  // The same property feeds a style and a switcher, so a change from Normal to Offer reaches both.
  _visualStyle.Bind(entry.Style);
  _visualStyleSwitcher.Bind(entry.Style);
  _coloredHeader.Bind(entry.HeaderIsColored);
  _headerColorBinding.Bind(entry.HeaderColor);
  _name.Bind(entry.Name);
  _description.Bind(entry.Description);
  _price.Bind(entry.Price);
  _oldPrice.Bind(entry.OldPrice);
  _purchasedOverlay.Bind(entry.Purchased);
  _purchase.Bind(entry.Purchase);
  // Both buttons share the command of the entry, so its subscriber can't tell from the property
  // which of the two was tapped.
  _purchased.Bind(entry.Purchase);
  _paymentType.Bind(entry.Type);
  _packItems.Bind(entry.Items.Map().AsIndexed());
  _image.Bind(entry.ImageInAtlas);
  // This value isn't set by hand: the entry derives it from ImageInAtlas. The same goes for
  // CustomStickerVisible below.
  _imageVisibility.Bind(entry.ImageVisible);
  _descriptionVisibility.Bind(entry.ShowDescription);
  _panelColorBinding.Bind(entry.Color);
  _showPriceWhenPurchased.Bind(entry.ShowPrice);
  _stickerOverlay.Bind(entry.StickerVisible);
  _customStickerOverlay.Bind(entry.CustomStickerVisible);
  _customStickerImage.Bind(entry.CustomStickerImageInAtlas);
}

void InAppEntryView::Cleanup(InAppStoreEntryViewData&) {
  _visualStyle.Clear();
  _visualStyleSwitcher.Clear();
  _coloredHeader.Clear();
  _headerColorBinding.Clear();
  _name.Clear();
  _description.Clear();
  _price.Clear();
  _oldPrice.Clear();
  _purchasedOverlay.Clear();
  _purchase.Clear();
  _purchased.Clear();
  _paymentType.Clear();
  _packItems.Clear();
  _image.Clear();
  _imageVisibility.Clear();
  _descriptionVisibility.Clear();
  _panelColorBinding.Clear();
  _showPriceWhenPurchased.Clear();
  _stickerOverlay.Clear();
  _customStickerOverlay.Clear();
  _customStickerImage.Clear();
}

}  // namespace ui
