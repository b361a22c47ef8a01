#pragma once

#include <functional>
#include <memory>
#include <string>

#include "ui/controllers/TabBarView.h"

namespace ui {

// Numbered tabs for the pages of one thing (I, II, III), and one for adding a page. It selects nothing by itself: its
// owner does, once the page is shown.
class PageBarController final : public GenericController<TabBarView>, public TabBarView::IEventsHandler {
 public:
  ENGINE_TYPE(PageBarController)

  struct Callbacks {
    std::function<void(int32_t page)> pageSelectCallback;
    std::function<void()> pageCreateCallback;  // without it there is no tab for adding one
    std::function<bool()> pageCreateCheck;     // marks that tab
  };

  // Builds the tabs if anything has changed. Owners keep their callbacks and give the same ones each time.
  void InitializeFrom(int32_t pageCount, std::shared_ptr<const Callbacks> callbacks, int32_t selectedPage);
  int32_t SelectedPage = 0;
  // An index that no page has is an error in the log.
  void SetSelected(int32_t index);
  // For items that are dropped on pages.
  void SetEventsHandler(TabSelectorController::IEventsHandler* handler) const { View().SetEventsHandler(handler); }
  // Asks again whether a page can be added.
  void UpdateView() const;

  void OnTabSelected(int32_t index) override;

 private:
  void AddTab(int32_t index, std::string text, bool isLocked) const;

  std::string _addPageText = "<size=60>+";
  engine::LocalizedString _localizedString;  // has {page-number}
  int32_t _pageCount = 0;
  int32_t _newPageIndex = 0;
  std::shared_ptr<const Callbacks> _callbacks;
};

}  // namespace ui
