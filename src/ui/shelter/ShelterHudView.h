#pragma once

#include <vector>

#include "meta/shelter/ShelterTabId.h"
#include "ui/framework/BaseView.h"
#include "ui/framework/Bindings.h"

namespace ui {

struct ShelterHudViewData {
  Property<std::string> Account;
  Property<std::string> Quests;
  Property<Unit> Play;
};

// What stands over the picture of the shelter.
class ShelterHudView final : public BoundView<ShelterHudViewData> {
 public:
  ENGINE_TYPE(ShelterHudView)

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual bool IsAvailable(meta::ShelterTabId tabId) const = 0;
    virtual bool HasAlert(meta::ShelterTabId tabId) const = 0;
    virtual void OnTabClick(meta::ShelterTabId tabName) = 0;
  };
  // A button that leads to another screen.
  struct ButtonSetting {
    ENGINE_RECORD(ButtonSetting)
    meta::ShelterTabId TabId = meta::ShelterTabId::NullTab;
    engine::Ref<ButtonController> Button;
  };

  void InitializeFrom(IEventsHandler& eventsHandler);
  void Shutdown();
  // Which screens can be entered, and where something new waits for the player.
  void UpdateButtonStates();

 private:
  void Initialize(ShelterHudViewData& viewData) override;
  void Cleanup(ShelterHudViewData& viewData) override;

  std::vector<ButtonSetting> _tabs;
  IEventsHandler* _eventsHandler = nullptr;

  TextBinding _account;
  TextBinding _quests;
  ButtonBinding _playButton;
};

}  // namespace ui
