#pragma once

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/data/ItemTargets.h"
#include "ui/framework/style/HighlightingView.h"

namespace ui {

// The button of one tab. Items can be dropped on the tab, too: its object has its own graphic below the button, since a
// drop looks for the graphic that it hits.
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

  // Also registers the tab with the service that highlights targets for dragged items, if there is one.
  void InjectFrom(engine::Scope& scope) override;

  int32_t TabUiElementId = 0;  // the id of the tab in design data and quests

  void SetIndex(int32_t index) { _index = index; }
  // The handler is told about items that are dropped on the tab. May be null.
  void SetEventsHandler(IEventsHandler* handler) { _eventsHandler = handler; }
  // Called for each click. Locked tabs can be clicked, too, so that they can tell the reason.
  void SetSelectedCallback(std::function<void()> callback) { _callback = std::move(callback); }

  // A tab that is selected and locked counts as selected; one that is locked and has an alert counts as locked.
  State GetState() const;
  void SetSelected(bool selected);
  void SetLocked(bool locked);
  void SetAlertVisible(bool visible);
  void SetName(const engine::LocalizedString& name) const { _button->SetName(name); }
  void SetNameVisible(bool visible) const { _button->SetNameVisible(visible); }
  void SetSprite(const std::string& spriteName, const std::string& atlasName) const {
    _button->SetSprite(spriteName, atlasName);
  }

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager* manager) override;
  engine::SceneObject* GetElementObject() override { return &_button->Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override {
    return GetElementObject();
  }
  // A selected tab never shows the mark.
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
  bool _canDropItem = false;  // whether the dragged item can be dropped on the tab
  int32_t _index = 0;
  std::function<void()> _callback;
  IEventsHandler* _eventsHandler = nullptr;
};
void Describe(engine::TypeBuilder<TabSelectorController::State>& t);

}  // namespace ui
