/*
 * Connects the widgets of the buying screen to its view data and keeps the page buttons consistent
 * with the page number. PaginationViewData does its own arithmetic: a command changes CurrentPage,
 * whose subscription rewrites the texts and the visibility of the buttons. The same change reaches
 * BuyMarketController, which requests the offers. The views hold no logic; Initialize binds their
 * fields and Cleanup releases them, so a new binding needs a line in both.
 */
#include "ui/market/BuyMarketView.h"

#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

// --- PaginationView

PaginationViewData::PaginationViewData()
    : _changes{
          CurrentPage.Subscribe([this](int32_t page) {
            // Pages count from 0 but are shown from 1: page 3 gives the texts 3, 4 and 5. Texts
            // for neighbours that don't exist are written as well, and UpdateButtons hides those
            // buttons.
            PreviousPageText.OnNext(std::to_string(page));
            CurrentPageText.OnNext(std::to_string(page + 1));
            NextPageText.OnNext(std::to_string(page + 2));
            UpdateButtons();
          }),
          PagesCount.Subscribe([this](int32_t) { UpdateButtons(); }),
          FirstPageCommand.Subscribe([this](const Unit&) { CurrentPage.OnNext(0); }),
          LastPageCommand.Subscribe([this](const Unit&) { CurrentPage.OnNext(PagesCount.Value() - 1); }),
          PreviousPageCommand.Subscribe([this](const Unit&) { CurrentPage.OnNext(CurrentPage.Value() - 1); }),
          NextPageCommand.Subscribe([this](const Unit&) { CurrentPage.OnNext(CurrentPage.Value() + 1); }),
      } {}

// Runs after a change of the page or of the count, since either can move the limits. The commands
// add and subtract without checking the range, so hiding the buttons is what keeps the page within
// it.
void PaginationViewData::UpdateButtons() {
  const int32_t page = CurrentPage.Value();
  const int32_t count = PagesCount.Value();
  // The first page gets its own button from page 2 on; at page 1 the previous page is the first
  // one already.
  FirstPageVisible.OnNext(page > 1);
  PreviousPageVisible.OnNext(page > 0);
  // With 5 pages, page 2 shows both the next and the last button, page 3 just the next one, as
  // that is the last page, and page 4 neither. A count of 0 hides both.
  NextPageVisible.OnNext(page < count - 1);
  LastPageVisible.OnNext(page < count - 2);
  // The count doubles as the number shown for the last page: with 5 pages the text is 5, while
  // LastPageCommand goes to index 4.
  LastPageText.OnNext(std::to_string(count));
}

void PaginationView::Describe(engine::TypeBuilder<PaginationView>& t) {
  using Self = PaginationView;
  t.Base<BaseView>();
  t.Field("_previousPage", &Self::_previousPage);
  t.Field("_currentPage", &Self::_currentPage);
  t.Field("_nextPage", &Self::_nextPage);
  t.Field("_lastPage", &Self::_lastPage);
  t.Field("_showPreviousPage", &Self::_showPreviousPage);
  t.Field("_showNextPage", &Self::_showNextPage);
  t.Field("_showFirstPage", &Self::_showFirstPage);
  t.Field("_showLastPage", &Self::_showLastPage);
  t.Field("_switchToPreviousPageButton", &Self::_switchToPreviousPageButton);
  t.Field("_switchToNextPageButton", &Self::_switchToNextPageButton);
  t.Field("_switchToFirstPageButton", &Self::_switchToFirstPageButton);
  t.Field("_switchToLastPageButton", &Self::_switchToLastPageButton);
}

void PaginationView::Initialize(PaginationViewData& pages) {
  _previousPage.Bind(pages.PreviousPageText);
  _currentPage.Bind(pages.CurrentPageText);
  _nextPage.Bind(pages.NextPageText);
  _lastPage.Bind(pages.LastPageText);
  _showPreviousPage.Bind(pages.PreviousPageVisible);
  _showNextPage.Bind(pages.NextPageVisible);
  _showFirstPage.Bind(pages.FirstPageVisible);
  _showLastPage.Bind(pages.LastPageVisible);
  // From here on the direction turns: the buttons feed the commands, and the subscriptions in
  // PaginationViewData react to them.
  _switchToPreviousPageButton.Bind(pages.PreviousPageCommand);
  _switchToNextPageButton.Bind(pages.NextPageCommand);
  _switchToFirstPageButton.Bind(pages.FirstPageCommand);
  _switchToLastPageButton.Bind(pages.LastPageCommand);
}

// Releasing the bindings doesn't need the data, so the parameter stays unnamed.
void PaginationView::Cleanup(PaginationViewData&) {
  _previousPage.Clear();
  _currentPage.Clear();
  _nextPage.Clear();
  _lastPage.Clear();
  _showPreviousPage.Clear();
  _showNextPage.Clear();
  _showFirstPage.Clear();
  _showLastPage.Clear();
  _switchToPreviousPageButton.Clear();
  _switchToNextPageButton.Clear();
  _switchToFirstPageButton.Clear();
  _switchToLastPageButton.Clear();
}

// --- BuyMarketView

void BuyMarketView::Describe(engine::TypeBuilder<BuyMarketView>& t) {
  using Self = BuyMarketView;
  t.Base<BaseView>();
  t.Field("_loading", &Self::_loading);
  t.Field("_categories", &Self::_categories);
  t.Field("_selectedCategoryName", &Self::_selectedCategoryName);
  t.Field("_lots", &Self::_lots);
  t.Field("_showCategories", &Self::_showCategories);
  t.Field("_paginationView", &Self::_paginationView);
  t.Field("_paginationVisible", &Self::_paginationVisible);
  t.Field("_noItemsOnSale", &Self::_noItemsOnSale);
  t.Field("_refreshButtonBinding", &Self::_refreshButtonBinding);
  t.Field("_refreshAvailable", &Self::_refreshAvailable);
  t.Field("_closeButtonBinding", &Self::_closeButtonBinding);
  t.Field("_autoScroll", &Self::_autoScroll);
}

void BuyMarketView::Initialize(BuyMarketViewData& viewData) {
  _loading.Bind(viewData.Loading);
  // Both lists are bound the whole time, whichever of them is in use.
  _categories.Bind(viewData.Items.Map().AsIndexed());
  _selectedCategoryName.Bind(viewData.CategoryName);
  _lots.Bind(viewData.Lots.Map().AsIndexed());
  // One property decides between the two lists: ShowItems is true for offers and false for
  // categories.
  _showCategories.Bind(viewData.ShowItems);
  // Hands the nested data on to PaginationView, which binds the texts and buttons itself.
  _paginationView.Bind(viewData.Pages);
  _paginationVisible.Bind(viewData.PaginationVisible);
  _noItemsOnSale.Bind(viewData.NoItemsOnSale);
  _refreshButtonBinding.Bind(viewData.RefreshPage);
  _refreshAvailable.Bind(viewData.RefreshAvailable);
  _closeButtonBinding.Bind(viewData.CloseClaimItems);
  // Tied to the page number and not to the offers, which arrive later.
  _autoScroll.Bind(viewData.Pages.CurrentPage);
}

// Mirrors Initialize, including the nested PaginationView.
void BuyMarketView::Cleanup(BuyMarketViewData&) {
  _loading.Clear();
  _categories.Clear();
  _selectedCategoryName.Clear();
  _lots.Clear();
  _showCategories.Clear();
  _paginationView.Clear();
  _paginationVisible.Clear();
  _noItemsOnSale.Clear();
  _refreshButtonBinding.Clear();
  _refreshAvailable.Clear();
  _closeButtonBinding.Clear();
  _autoScroll.Clear();
}

}  // namespace ui
