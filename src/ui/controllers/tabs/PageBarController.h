#pragma once

#include <functional>
#include <memory>
#include <string>

#include "ui/controllers/tabs/TabBarView.h"

namespace ui {

// Numbered tabs for the pages of something (I, II, III), and a tab for adding a page. A click selects no tab: the owner
// calls SetSelected once it shows the page.
class PageBarController final : public GenericController<TabBarView>, public TabBarView::IEventsHandler {
 public:
  ENGINE_TYPE(PageBarController)

  struct Callbacks {
    std::function<void(int32_t page)> pageSelectCallback;
    std::function<void()> pageCreateCallback;  // without this callback, there is no tab for adding a page
    std::function<bool()> pageCreateCheck;     // returns whether the tab for adding a page is marked
  };

  // Builds the tabs if anything has changed. Owners should keep their callbacks, and pass the same object each time.
  void InitializeFrom(int32_t pageCount, std::shared_ptr<const Callbacks> callbacks, int32_t selectedPage);
  int32_t SelectedPage = 0;
  // Logs an error if no page has the index.
  void SetSelected(int32_t index);
  // The handler is told about items that are dropped on pages.
  void SetEventsHandler(TabSelectorController::IEventsHandler* handler) const { View().SetEventsHandler(handler); }
  // Checks again whether a page can be added.
  void UpdateView() const;

  void OnTabSelected(int32_t index) override;

 private:
  void AddTab(int32_t index, std::string text, bool isLocked) const;

  std::string _addPageText = "<size=60>+";
  engine::LocalizedString _localizedString;  // contains {page-number}
  int32_t _pageCount = 0;
  int32_t _newPageIndex = 0;
  std::shared_ptr<const Callbacks> _callbacks;
};

}  // namespace ui
