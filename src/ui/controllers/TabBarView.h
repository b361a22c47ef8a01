#pragma once

#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "ui/controllers/TabSelectorController.h"

namespace ui {

// A row of tabs, made from one template, and the place of what they open. It decides nothing: TabBarController and
// PageBarController do. Tabs are added with consecutive indexes, from 0.
class TabBarView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(TabBarView)

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual void OnTabSelected(int32_t index) = 0;
  };

  void InjectFrom(engine::Scope& scope) override { _container = &scope; }

  IEventsHandler* EventsHandler = nullptr;  // hears of clicks

  // Takes the view into the place for it, if there is both. An empty name leaves that of the template.
  TabSelectorController& AddTab(BaseView* view, int32_t index, int32_t tabUiElementId,
                                const engine::LocalizedString& name);
  TabSelectorController& AddTab(int32_t index, const engine::LocalizedString& name) {
    return AddTab(nullptr, index, 0, name);
  }
  // They go at the end of the frame, so one of them may ask for it.
  void RemoveTabs();
  int32_t TabSelectorCount() const { return static_cast<int32_t>(_tabSelectors.size()); }

  // All of these log an index that no tab has, and change nothing.
  void SetSelected(int32_t index) const;
  TabSelectorController* TryGetTab(int32_t index) const;
  void SetTabLocked(int32_t index, bool locked) const;
  void SetTabVisible(int32_t index, bool visible) const;
  void SetGuidelineVisible(int32_t index, bool visible) const;
  void SetAlertVisible(int32_t index, bool visible) const;
  int32_t GetTabUiElementId(int32_t index) const;  // 0 without such a tab

  // For items that are dropped on tabs, also on those to come.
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
