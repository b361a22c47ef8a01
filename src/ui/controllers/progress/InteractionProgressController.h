#pragma once

#include <functional>

#include "ui/controllers/AbstractController.h"

namespace battle {
struct InteractionData;
}
namespace engine {
class LocalizedText;
}

namespace ui {

class ButtonController;
class CountdownWithProgressController;
class MultiSwitcher;

// Shows the progress of an interaction, such as searching a body, and lets the player cancel it.
class InteractionProgressController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(InteractionProgressController)

  // Without a callback, the interaction can't be cancelled.
  void InitializeFrom(const battle::InteractionData& interactionData, std::function<void()> onCancelClicked = {});
  // Times are in seconds.
  void StartInteraction(float duration, float timeLeft) const;
  void SetTimePassed(float timePassed) const;
  void SetCancelButtonVisible(bool visible) const;

  void OnCreate() override;

 private:
  engine::Ref<ButtonController> _cancelButton;
  engine::Ref<engine::SceneObject> _cancelButtonRoot;  // only shown while the interaction can be cancelled
  engine::Ref<CountdownWithProgressController> _countdownWithProgressBar;
  engine::Ref<engine::LocalizedText> _interactionName;
  engine::Ref<MultiSwitcher> _iconSwitcher;  // selects the icon by the interaction's id
  std::function<void()> _onCancelClicked;
};

}  // namespace ui
