#pragma once

#include <vector>

#include "meta/shelter/ShelterTabId.h"
#include "ui/framework/BaseView.h"
#include "ui/framework/UiStyleConfig.h"
#include "ui/guidance/QuestGuidelineManager.h"

namespace ui {

class ButtonController;

// What stands over the picture of the shelter.
class ShelterHudView final : public BaseView {
 public:
  ENGINE_TYPE(ShelterHudView)

  enum class TabState { Normal = 0, Locked = 1, Alert = 2 };

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual bool HasTab(meta::ShelterTabId tabId) const = 0;  // else there is no button for it
    virtual bool IsAvailable(meta::ShelterTabId tabId) const = 0;
    virtual bool HasAlert(meta::ShelterTabId tabId) const = 0;
    virtual void OnTabClick(meta::ShelterTabId tabName) = 0;
    virtual void OnSettingsClick() = 0;
    virtual void OnDeployClick() = 0;
  };
  // A button that leads to another screen.
  struct ButtonSetting {
    ENGINE_RECORD(ButtonSetting)
    meta::ShelterTabId TabId = meta::ShelterTabId::NullTab;
    engine::Ref<ButtonController> Button;
    engine::Ref<BaseView> Lock;
    bool IgnoreStyleChange = false;  // it always looks as its template says
  };

  void InitializeFrom(IEventsHandler& eventsHandler);
  void Shutdown();
  // Which screens can be entered, and where something new waits for the player.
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
