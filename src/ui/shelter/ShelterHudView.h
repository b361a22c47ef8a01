#pragma once

#include <vector>

#include "meta/state/ShelterTabId.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/guidance/QuestGuidelineManager.h"

namespace ui {

class ButtonController;

// The view over the picture of the shelter.
class ShelterHudView final : public BaseView {
 public:
  ENGINE_TYPE(ShelterHudView)

  enum class TabState { Normal = 0, Locked = 1, Alert = 2 };

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual bool HasTab(meta::ShelterTabId tabId) const = 0;  // tabs without a screen have no button
    virtual bool IsAvailable(meta::ShelterTabId tabId) const = 0;
    virtual bool HasAlert(meta::ShelterTabId tabId) const = 0;
    virtual void OnTabClick(meta::ShelterTabId tabName) = 0;
    virtual void OnSettingsClick() = 0;
    virtual void OnDeployClick() = 0;
  };
  // A button that opens another screen.
  struct ButtonSetting {
    ENGINE_RECORD(ButtonSetting)
    meta::ShelterTabId TabId = meta::ShelterTabId::NullTab;
    engine::Ref<ButtonController> Button;
    engine::Ref<BaseView> Lock;
    bool IgnoreStyleChange = false;  // keeps the look from its template
  };

  void InitializeFrom(IEventsHandler& eventsHandler);
  void Shutdown();
  // Shows on the buttons which screens are available, and which have an alert.
  void UpdateButtonStates() const;
  const std::vector<QuestUiElementGuideline>& QuestGuidelineUiElements() const { return _questGuidelineUiElements; }

 private:
  void SetButtonAlertState(const ButtonSetting& tab, TabState state) const;

  std::vector<ButtonSetting> _tabs;
  engine::Ref<ButtonController> _playButton;
  engine::Ref<ButtonController> _settingsButton;
  UiStyleConfig<TabState, ColorButtonStylePresetAsset> _buttonStylePreset;
  std::vector<QuestUiElementGuideline> _questGuidelineUiElements;
  IEventsHandler* _eventsHandler = nullptr;
};
void Describe(engine::TypeBuilder<ShelterHudView::TabState>& t);

}  // namespace ui
