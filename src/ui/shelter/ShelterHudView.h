#pragma once

#include "ui/framework/BaseView.h"
#include "ui/framework/Bindings.h"

namespace ui {

struct ShelterHudViewData {
  Property<std::string> Account;
  Property<std::string> Quests;
  Property<std::string> Message;  // below the button
  Property<engine::LocalizedString> PlayButtonName;
  Property<bool> IsPlayButtonBusy;
  Property<Unit> Play;
};

// What stands over the picture of the shelter.
class ShelterHudView final : public BoundView<ShelterHudViewData> {
 public:
  ENGINE_TYPE(ShelterHudView)

 private:
  void Initialize(ShelterHudViewData& viewData) override;
  void Cleanup(ShelterHudViewData& viewData) override;

  TextBinding _account;
  TextBinding _quests;
  TextBinding _message;
  ButtonNameBinding _playButtonName;
  OperationInProgressBinding _playButtonBusy;
  ButtonBinding _playButton;
};

}  // namespace ui
