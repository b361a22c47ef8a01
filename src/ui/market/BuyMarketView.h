/*
 * Declares two views that tie the widgets of the buying tab to their view data. BuyMarketView
 * holds the bindings for the lists, the loading sign and the buttons, and nests the page buttons
 * through _paginationView. The page buttons therefore work on PaginationViewData alone and have no
 * access to the lists.
 */
#pragma once

#include "ui/controllers/Bindings.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/market/BuyMarketViewData.h"

namespace ui {

class PaginationView final : public BoundView<PaginationViewData> {
 public:
  ENGINE_TYPE(PaginationView)

 private:
  void Initialize(PaginationViewData& pages) override;
  void Cleanup(PaginationViewData& pages) override;

  TextBinding _previousPage;
  TextBinding _currentPage;
  TextBinding _nextPage;
  TextBinding _lastPage;
  // Visibility is bound apart from the button itself, so a page button can be hidden while its
  // command stays bound.
  BaseViewBinding _showPreviousPage;
  BaseViewBinding _showNextPage;
  BaseViewBinding _showFirstPage;
  BaseViewBinding _showLastPage;
  ButtonBinding _switchToPreviousPageButton;
  ButtonBinding _switchToNextPageButton;
  ButtonBinding _switchToFirstPageButton;
  ButtonBinding _switchToLastPageButton;
};

class BuyMarketView final : public BoundView<BuyMarketViewData> {
 public:
  ENGINE_TYPE(BuyMarketView)

 private:
  void Initialize(BuyMarketViewData& viewData) override;
  void Cleanup(BuyMarketViewData& viewData) override;

  BaseViewBinding _loading;
  GenericListView _categories;
  LocalizedTextBinding _selectedCategoryName;
  GenericListView _lots;
  SwitcherBinding<> _showCategories;  // the normal state shows the offers
  NestedViewBinding<PaginationViewData> _paginationView;
  BaseViewBinding _paginationVisible;
  BaseViewBinding _noItemsOnSale;
  ButtonBinding _refreshButtonBinding;
  UiStyleBinding<bool> _refreshAvailable;
  ButtonBinding _closeButtonBinding;
  ResetScrollBinding<int32_t> _autoScroll;  // each page begins at its top
};

}  // namespace ui
