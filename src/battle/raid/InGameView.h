#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace battle {

// The offered action. InGameUiController updates it.
class InGameView final : public engine::Component {
 public:
  ENGINE_TYPE(InGameView)

  // Shows the button for an action; an empty text hides the button.
  void SetAction(std::string text) const;
  engine::Button* ActionButton() const;  // may be null

 private:
  engine::Ref<engine::Button> _actionButton;
  engine::Ref<engine::Label> _actionText;
};

}  // namespace battle
