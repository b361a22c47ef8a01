/*
 * Describes a tab bar of shops as data and the views that show it. Each ShopTab goes into one of
 * two lists, a mapper fills its TabViewData, and a TabView binds to that data. Both lists share
 * SelectedShopId, so one shop at most is selected across them.
 */
#pragma once

#include "core/values/UniqueId.h"
#include "ui/controllers/AlertMapper.h"
#include "ui/controllers/Bindings.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/lists/GenericListView.h"

namespace meta {
struct NpcBioData;
}

// The merchants as a row of portraits. Merchants with products of the store have their own list.
namespace ui {

struct ShopTab {
  core::UniqueId ShopId;
  // Not owned. The data must outlive the tab, and the defaulted comparison below compares the
  // address, not the contents.
  const meta::NpcBioData* Npc = nullptr;

  friend bool operator==(const ShopTab&, const ShopTab&) = default;
};

struct TabViewData final : ISelectableView, IAlertListener {
  Property<SpriteData> Icon;
  Property<bool> Selected;
  engine::Ref<engine::SceneObject> Object;  // the object that shows the merchant, while there is one

  void SetSelected(bool value) override { Selected.OnNext(value); }
};

struct ShopTabBarViewData {
  using List = ListViewData<core::UniqueId, ShopTab, TabViewData>;
  static core::UniqueId IdOf(const ShopTab& shop) { return shop.ShopId; }

  Property<std::optional<core::UniqueId>> SelectedShopId;  // the selected shop of either list
  List Vendors{&IdOf};
  List InAppVendors{&IdOf};

  // Looks through the ordinary merchants first, then the in-app ones. Returns null if the shop has
  // no tab in either list, so callers must check the result.
  TabViewData* FindTab(const core::UniqueId& shopId) const {
    TabViewData* tab = Vendors.Map().Get(shopId);
    return tab ? tab : InAppVendors.Map().Get(shopId);
  }
};

class ShopTabMapper final : public IController<ShopTab, TabViewData> {
 public:
  void InitializeFrom(const ShopTab& shop, TabViewData& view) override;
  // Resets only the portrait, which is the only property that InitializeFrom sets.
  void Clear(TabViewData& view) override { view.Icon.OnNext(); }
};

class TabView final : public BoundView<TabViewData> {
 public:
  ENGINE_TYPE(TabView)

 private:
  void Initialize(TabViewData& data) override;
  void Cleanup(TabViewData& data) override;

  SpriteBinding _spriteBinding;
  ButtonBinding _select;
  BaseViewBinding _selectedView;
  BaseViewBinding _alertView;
};

class ShopVendorsTabView final : public BoundView<ShopTabBarViewData> {
 public:
  ENGINE_TYPE(ShopVendorsTabView)

 private:
  void Initialize(ShopTabBarViewData& data) override;
  void Cleanup(ShopTabBarViewData& data) override;

  GenericListView _vendorsList;
  GenericListView _iapVendorsList;
};

}  // namespace ui
