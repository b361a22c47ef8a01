/*
 * Fills and binds the shop tabs. ShopTabMapper copies a merchant's portrait into TabViewData,
 * TabView links that data to its widgets, and ShopVendorsTabView shows both lists. Every binding
 * made in an Initialize is cleared in the matching Cleanup.
 */
#include "ui/shops/ShopTabBar.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "meta/npcs/NpcBioData.h"

namespace ui {

void ShopTabMapper::InitializeFrom(const ShopTab& shop, TabViewData& view) {
  // Npc must not be null here, so a shop needs its merchant's data before it gets a tab.
  view.Icon.OnNext({shop.Npc->AtlasName, shop.Npc->AvatarName});
}

// --- TabView

void TabView::Describe(engine::TypeBuilder<TabView>& t) {
  t.Base<BaseView>();
  t.Field("_spriteBinding", &TabView::_spriteBinding);
  t.Field("_select", &TabView::_select);
  t.Field("_selectedView", &TabView::_selectedView);
  t.Field("_alertView", &TabView::_alertView);
}

void TabView::Initialize(TabViewData& data) {
  // Publishes the scene object, so that code with only the tab's data can tell which element shows
  // it. Cleanup resets it.
  data.Object = &Object();
  _spriteBinding.Bind(data.Icon);
  _select.Bind(data.SelectCommand);
  _selectedView.Bind(data.Selected);
  _alertView.Bind(data.ShowAlert);
}

void TabView::Cleanup(TabViewData& data) {
  data.Object = nullptr;
  _spriteBinding.Clear();
  _select.Clear();
  _selectedView.Clear();
  _alertView.Clear();
}

// --- ShopVendorsTabView

void ShopVendorsTabView::Describe(engine::TypeBuilder<ShopVendorsTabView>& t) {
  t.Base<BaseView>();
  t.Field("_vendorsList", &ShopVendorsTabView::_vendorsList);
  t.Field("_iapVendorsList", &ShopVendorsTabView::_iapVendorsList);
}

void ShopVendorsTabView::Initialize(ShopTabBarViewData& data) {
  _vendorsList.Bind(data.Vendors.Map().AsIndexed());
  _iapVendorsList.Bind(data.InAppVendors.Map().AsIndexed());
}

void ShopVendorsTabView::Cleanup(ShopTabBarViewData&) {
  _vendorsList.Clear();
  _iapVendorsList.Clear();
}

}  // namespace ui
