/*
 * Holds what the in-app store shows, as properties that the views bind to. The screen has a state
 * and a list of products, and each product has a list of its own for the items in it. Two
 * visibilities are derived from sprites, and the other properties are set from outside.
 */
#pragma once

#include <string>

#include "engine/locale/LocalizedString.h"
#include "engine/math/Color.h"
#include "meta/purchases/InAppPurchaseComponent.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/data/PropertyValues.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/screens/information/ItemViewData.h"

// The data of the store's screen. InAppEntryMapper fills the entries.
namespace ui {

struct InAppStoreEntryViewData {
  enum class VisualType : int32_t { Normal = 0, Offer = 1 };

  // Turns a sprite into a visibility for the derived properties below: a sprite with an empty Icon
  // counts as no image.
  static bool HasIcon(const SpriteData& sprite) { return !sprite.Icon.empty(); }

  Property<VisualType> Style;
  Property<std::string> Price;
  Property<std::string> OldPrice;
  Property<meta::PaymentType> Type;
  Property<engine::LocalizedString> Name;
  Property<engine::LocalizedString> Description;
  Property<bool> ShowDescription;
  Property<bool> Purchased;
  Property<bool> ShowPrice;
  Property<SpriteData> ImageInAtlas;
  // Built from ImageInAtlas, so it has to be declared after it: members are initialized in the
  // order of their declaration.
  Property<bool> ImageVisible{ImageInAtlas, &HasIcon};
  Property<engine::Color> Color;
  Property<engine::Color> HeaderColor;
  Property<bool> HeaderIsColored;
  Property<bool> StickerVisible;
  Property<SpriteData> CustomStickerImageInAtlas;
  Property<bool> CustomStickerVisible{CustomStickerImageInAtlas, &HasIcon};
  ListViewData<int32_t, items::ItemPtr, ItemViewData> Items;  // the items of the product
  // Unit carries no value; the property serves as a signal that a button was pressed.
  Property<Unit> Purchase;
  engine::Subscription Purchasing;  // the subscription of the controller that sells the product
};
void Describe(engine::TypeBuilder<InAppStoreEntryViewData::VisualType>& t);

struct InAppStoreViewData {
  enum class InAppStoreState : int32_t { Loading = 0, Empty = 1, Showing = 2 };

  ListViewData<int32_t, items::ItemPtr, InAppStoreEntryViewData> InAppItems;
  Property<InAppStoreState> State;
  Property<IItemSelectionController*> SelectionController;  // handles taps on the products' items
};

}  // namespace ui
