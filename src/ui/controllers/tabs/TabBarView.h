#pragma once

#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "ui/controllers/tabs/TabSelectorController.h"

namespace ui {

// A row of tabs, made from one template, and the place for the tabs' screens. TabBarController and PageBarController
// control it. Tabs are added with consecutive indexes, from 0.
class TabBarView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(TabBarView)

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual void OnTabSelected(int32_t index) = 0;
  };

  void InjectFrom(engine::Scope& scope) override { _container = &scope; }

  IEventsHandler* EventsHandler = nullptr;  // is told about clicks on tabs

  // Moves the view, if there is one, to the place for screens, if the bar has one. An empty name keeps the template's.
  TabSelectorController& AddTab(BaseView* view, int32_t index, int32_t tabUiElementId,
                                const engine::LocalizedString& name);
  TabSelectorController& AddTab(int32_t index, const engine::LocalizedString& name) {
    return AddTab(nullptr, index, 0, name);
  }
  // Removes the tabs at the end of the frame, so that a tab's own callback may call it.
  void RemoveTabs();
  int32_t TabSelectorCount() const { return static_cast<int32_t>(_tabSelectors.size()); }

  // The functions with an index log an index that no tab has, and change nothing.
  void SetSelected(int32_t index) const;
  TabSelectorController* TryGetTab(int32_t index) const;
  void SetTabLocked(int32_t index, bool locked) const;
  void SetTabVisible(int32_t index, bool visible) const;
  void SetGuidelineVisible(int32_t index, bool visible) const;
  void SetAlertVisible(int32_t index, bool visible) const;
  int32_t GetTabUiElementId(int32_t index) const;  // 0 if there is no such tab

  // The handler is told about items that are dropped on tabs, also on tabs that are added later.
  void SetEventsHandler(TabSelectorController::IEventsHandler* handler);

 private:
  void OnTabSelected(int32_t index) const;

  engine::AssetRef<engine::Template> _tabSelectorTemplate;
  engine::Ref<engine::SceneObject> _tabSelectorRoot;
  engine::Ref<engine::SceneObject> _nestedViewsRoot;
  std::vector<engine::Ref<TabSelectorController>> _tabSelectors;
  TabSelectorController::IEventsHandler* _tabEventsHandler = nullptr;
  engine::Scope* _container = nullptr;
};

}  // namespace ui
