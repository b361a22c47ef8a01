#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "engine/locale/LocalizedString.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/market/LotViewData.h"

// The data of the screen that sells the offers of the players' market.
namespace ui {

// The buttons that lead from page to page. Pages count from 0, their labels from 1. Each write of the current page
// shows that page anew.
struct PaginationViewData {
  Property<int32_t> PagesCount;
  Property<bool> FirstPageVisible;
  Property<Unit> FirstPageCommand;
  Property<bool> LastPageVisible;
  Property<Unit> LastPageCommand;
  Property<std::string> LastPageText;
  Property<bool> PreviousPageVisible;
  Property<std::string> PreviousPageText;
  Property<Unit> PreviousPageCommand;
  Property<int32_t> CurrentPage;
  Property<std::string> CurrentPageText;
  Property<bool> NextPageVisible;
  Property<std::string> NextPageText;
  Property<Unit> NextPageCommand;

  PaginationViewData();

 private:
  void UpdateButtons();

  std::array<engine::Subscription, 6> _changes;
};

struct BuyMarketViewData {
  Property<std::optional<int32_t>> SelectedLotIndex;
  Property<engine::LocalizedString> CategoryName;
  Property<items::ItemPtr> SelectedCategory;           // the shown category, or the thing whose offers are shown
  Property<std::optional<int32_t>> SelectedItemIndex;  // the entry that was just tapped
  PaginationViewData Pages;
  Property<bool> ShowItems;         // offers are shown; otherwise the entries of a category
  Property<float> RefreshCooldown;  // seconds until the player can refresh the page again
  Property<bool> RefreshAvailable;
  Property<bool> Loading;
  ListViewData<int32_t, items::ItemPtr, ItemViewData> Items;  // the entries of the category
  ListViewData<int32_t, items::ItemPtr, LotViewData> Lots;    // the offers on the page
  Property<Unit> CloseClaimItems;
  Property<Unit> RefreshPage;
  Property<bool> PaginationVisible;
  Property<bool> NoItemsOnSale;
};

}  // namespace ui
