#pragma once

#include <string>

#include "ui/framework/style/UiStyleConfig.h"

namespace ui {

class ButtonController;

// A button that ends a wait at once, with its price.
class DoInstantlyView final : public BaseView {
 public:
  ENGINE_TYPE(DoInstantlyView)
  enum class State { Available = 0, Unavailable = 1 };

  ButtonController& DoInstantlyButton() const { return *_doInstantlyButton; }
  State CurrentState() const { return _currentState; }
  // Only changes the button's look.
  void SetState(State state);
  void SetPrice(std::string price) const;

 private:
  engine::Ref<engine::Label> _actionPrice;
  engine::Ref<ButtonController> _doInstantlyButton;
  UiStyleGroupConfig<State> _uiStyleGroupConfig;
  State _currentState = State::Available;
};
void Describe(engine::TypeBuilder<DoInstantlyView::State>& t);

}  // namespace ui
