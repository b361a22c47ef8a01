#pragma once

#include <functional>

#include "ui/controllers/AbstractController.h"

namespace battle {
struct InteractionData;
}

namespace ui {

// Shows an interaction that takes its time, such as searching a body, and lets the player cancel it.
class InteractionProgressController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(InteractionProgressController)

  // Without a callback it can't be cancelled.
  void InitializeFrom(const battle::InteractionData& interactionData, std::function<void()> onCancelClicked = {});
  // Seconds.
  void StartInteraction(float duration, float timeLeft);
  void SetTimePassed(float timePassed);
  void SetCancelButtonVisible(bool visible) const;

 private:
  std::function<void()> _onCancelClicked;
};

}  // namespace ui
