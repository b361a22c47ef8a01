/*
 * Builds a row of tabs numbered in Roman numerals and passes clicks on them to the owner's
 * callbacks. InitializeFrom gives the tabs indices from 0, and the tab for adding a page, if there
 * is one, follows the last page. A click goes from the view to OnTabSelected and on to a callback.
 */
#include "ui/controllers/tabs/PageBarController.h"

#include <algorithm>
#include <utility>

#include "core/locale/RomanNumeralConverter.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("PageBarController");

void PageBarController::Describe(engine::TypeBuilder<PageBarController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &PageBarController::_view);
  t.Field("_addPageText", &PageBarController::_addPageText);
  t.Field("_localizedString", &PageBarController::_localizedString);
}

void PageBarController::InitializeFrom(int32_t pageCount, std::shared_ptr<const Callbacks> callbacks,
                                       int32_t selectedPage) {
  selectedPage = std::max(selectedPage, 0);
  // The callbacks are compared by pointer, so a new object with the same functions still rebuilds
  // the tabs.
  if (pageCount != _pageCount || callbacks != _callbacks || selectedPage != SelectedPage) {
    View().RemoveTabs();
    View().EventsHandler = this;
    _callbacks = std::move(callbacks);
    // The index after the last page belongs to the tab for adding a page: with 3 pages, I, II and
    // III have 0 to 2, and that tab has 3.
    _newPageIndex = _pageCount = pageCount;
    for (int32_t i = 0; i < pageCount; ++i) AddTab(i, core::RomanNumeralConverter::ToRomanNumeral(i + 1), false);
    if (_callbacks->pageCreateCallback) AddTab(_newPageIndex, _addPageText, true);
    if (selectedPage < pageCount) View().SetSelected(selectedPage);
  }
  // Runs even if no tab was rebuilt, since the answer of pageCreateCheck can change on its own.
  UpdateView();
}

void PageBarController::AddTab(int32_t index, std::string text, bool isLocked) const {
  engine::LocalizedString name(_localizedString.Table(), _localizedString.Entry());
  name.Variables().Set("page-number", std::make_shared<engine::StringVariable>(std::move(text)));
  View().AddTab(index, name).SetLocked(isLocked);
}

void PageBarController::SetSelected(int32_t index) {
  // This also refuses the tab for adding a page, as its index equals _pageCount.
  if (index < 0 || index >= _pageCount)
    return kLog.Error("Index {Index} should be less than {ActualSize}. {Stack}", index, _pageCount,
                      engine::CurrentStackText());
  SelectedPage = index;
  View().SetSelected(index);
}

void PageBarController::UpdateView() const {
  if (_callbacks && _callbacks->pageCreateCallback)
    View().SetAlertVisible(_newPageIndex, _callbacks->pageCreateCheck && _callbacks->pageCreateCheck());
}

void PageBarController::OnTabSelected(int32_t index) {
  const std::shared_ptr<const Callbacks> callbacks = _callbacks;  // a copy: the call may set others
  if (index == _newPageIndex) return callbacks->pageCreateCallback();
  if (callbacks->pageSelectCallback) callbacks->pageSelectCallback(index);
}

}  // namespace ui
