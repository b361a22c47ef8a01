/*
 * Builds a row of tab selectors from a template and keeps them in a vector, where the position
 * serves as the tab's index. A click on a selector comes back through OnTabSelected to the bar's
 * EventsHandler, while item drops go from the selector straight to the handler kept in
 * _tabEventsHandler. A click by itself changes no selection here; that takes a call to
 * SetSelected. The functions with an index find their tab through TryGetTab.
 */
#include "ui/controllers/tabs/TabBarView.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "ui/framework/data/WidgetPooledFactory.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("TabBarView");

void TabBarView::Describe(engine::TypeBuilder<TabBarView>& t) {
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_tabSelectorTemplate", &TabBarView::_tabSelectorTemplate);
  t.Field("_tabSelectorRoot", &TabBarView::_tabSelectorRoot);
  t.Field("_nestedViewsRoot", &TabBarView::_nestedViewsRoot);
}

TabSelectorController& TabBarView::AddTab(BaseView* view, int32_t index, int32_t tabUiElementId,
                                          const engine::LocalizedString& name) {
  engine::SceneObject& object = *engine::Instantiate(*_tabSelectorTemplate, _tabSelectorRoot.Get());
  // The container is null until InjectFrom has run; a tab that is added earlier is made without
  // injection.
  if (_container) InjectScreen(*_container, object);
  object.SetSiblingIndex(static_cast<size_t>(index));

  TabSelectorController& tab = *object.Find<TabSelectorController>();
  // The index is captured by value and reported on a click, while TryGetTab looks up by position,
  // so both must mean the same tab.
  tab.SetSelectedCallback([this, index] { OnTabSelected(index); });
  tab.TabUiElementId = tabUiElementId;
  tab.SetEventsHandler(_tabEventsHandler);
  tab.SetIndex(index);
  tab.SetName(name);
  _tabSelectors.emplace_back(&tab);

  if (view && _nestedViewsRoot) view->Object().SetParent(_nestedViewsRoot.Get(), false);
  return tab;
}

void TabBarView::RemoveTabs() {
  for (const auto& tab : _tabSelectors)
    if (tab) engine::Destroy(&tab->Object());
  // The list is emptied at once, so new tabs can start from index 0 while the old objects still
  // wait to be destroyed.
  _tabSelectors.clear();
}

TabSelectorController* TabBarView::TryGetTab(int32_t index) const {
  // With three tabs, 0 to 2 are accepted, while -1 and 3 are logged with the call stack.
  if (index >= 0 && index < TabSelectorCount()) return _tabSelectors[static_cast<size_t>(index)].Get();
  kLog.Error("Index should be less than ActualSize (Index={Index};ActualSize={ActualSize};Stack={Stack}", index,
             TabSelectorCount(), engine::CurrentStackText());
  return nullptr;
}

void TabBarView::SetSelected(int32_t index) const {
  const TabSelectorController* selected = TryGetTab(index);
  if (!selected) return;
  // Each tab gets the result of comparing its pointer with the chosen one, so a single pass
  // selects one tab and deselects the others.
  for (const auto& tab : _tabSelectors) tab->SetSelected(tab.Get() == selected);
}

void TabBarView::SetTabLocked(int32_t index, bool locked) const {
  if (TabSelectorController* tab = TryGetTab(index)) tab->SetLocked(locked);
}

void TabBarView::SetTabVisible(int32_t index, bool visible) const {
  if (TabSelectorController* tab = TryGetTab(index)) tab->SetVisible(visible);
}

void TabBarView::SetGuidelineVisible(int32_t index, bool visible) const {
  if (TabSelectorController* tab = TryGetTab(index)) tab->SetGuidelineVisible(visible, nullptr);
}

void TabBarView::SetAlertVisible(int32_t index, bool visible) const {
  if (TabSelectorController* tab = TryGetTab(index)) tab->SetAlertVisible(visible);
}

int32_t TabBarView::GetTabUiElementId(int32_t index) const {
  const TabSelectorController* tab = TryGetTab(index);
  return tab ? tab->TabUiElementId : 0;
}

void TabBarView::SetEventsHandler(TabSelectorController::IEventsHandler* handler) {
  _tabEventsHandler = handler;
  for (const auto& tab : _tabSelectors) tab->SetEventsHandler(handler);
}

void TabBarView::OnTabSelected(int32_t index) const {
  if (EventsHandler) EventsHandler->OnTabSelected(index);
}

}  // namespace ui
