#pragma once

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/HighlightingView.h"
#include "ui/framework/ItemTargets.h"

namespace ui {

// The button of one tab. Items can be dropped on it, too: its object has a graphic of its own below the button, since a
// drop looks for what it hits.
class TabSelectorController final : public GenericController<BaseView>,
                                    public battle::IQuestUiElementGuidelineController,
                                    public IDropItemHandler,
                                    public IHighlightingHandler {
 public:
  ENGINE_TYPE(TabSelectorController)

  enum class State { Default = 0, Selected = 1, Locked = 2, Alert = 3 };

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual bool CanDropItem(items::Item& item, int32_t tabIndex) = 0;
    virtual void DropItem(items::Item& item, int32_t tabIndex) = 0;
  };

  // Also registers it with those that show where a dragged item can go, where there are any.
  void InjectFrom(engine::Scope& scope) override;

  int32_t TabUiElementId = 0;  // by which design data and quests know the tab

  void SetIndex(int32_t index) { _index = index; }
  // For dropped items; null for none.
  void SetEventsHandler(IEventsHandler* handler) { _eventsHandler = handler; }
  // What a click does. Locked tabs can be clicked, too, so that they can tell why they are.
  void SetSelectedCallback(std::function<void()> callback) { _callback = std::move(callback); }

  // Selected wins over locked, and that over an alert.
  State GetState() const;
  void SetSelected(bool selected);
  void SetLocked(bool locked);
  void SetAlertVisible(bool visible);
  void SetName(const engine::LocalizedString& name) const { _button.Get()->SetName(name); }
  void SetNameVisible(bool visible) const { _button.Get()->SetNameVisible(visible); }
  void SetSprite(const std::string& spriteName, const std::string& atlasName) const {
    _button.Get()->SetSprite(spriteName, atlasName);
  }

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager* manager) override;
  engine::SceneObject* GetElementObject() override { return &_button.Get()->Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override {
    return GetElementObject();
  }
  // A selected tab has no mark.
  void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) override;

  void OnDropItem(engine::PointerEvent& e, items::Item& item) override;
  void UpdateOverlayHighlighters(const engine::PointerEvent& e, items::Item& item) override;
  void DisableOverlayHighlighters() override;
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOutlineHighlighters() override;

  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnButtonClicked() const;
  void UpdateView() const;
  void Highlight(const engine::Ref<HighlightingView>& view) const;

  engine::Ref<ButtonController> _button;
  engine::Ref<BaseView> _guidelineView;
  engine::Ref<HighlightingView> _outlineHighlighting;
  engine::Ref<HighlightingView> _overlayHighlighting;
  UiStyleConfig<State, ColorButtonStylePresetAsset> _uiStyleConfig;
  bool _useCallbackIfSelected = false;

  bool _selected = false;
  bool _locked = false;
  bool _alert = false;
  bool _canDropItem = false;  // the item that is being dragged
  int32_t _index = 0;
  std::function<void()> _callback;
  IEventsHandler* _eventsHandler = nullptr;
};
void Describe(engine::TypeBuilder<TabSelectorController::State>& t);

}  // namespace ui
