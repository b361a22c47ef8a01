#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace battle {

// The offered action and the result of a raid. InGameUiController updates it.
class InGameView final : public engine::Component {
 public:
  ENGINE_TYPE(InGameView)

  // Shows the button for an action; an empty text hides the button.
  void SetAction(std::string text) const;
  void ShowResult(std::string header, std::string details) const;

  // These buttons may be null.
  engine::Button* ContinueButton() const;
  engine::Button* ActionButton() const;

 private:
  engine::Ref<engine::Button> _actionButton;
  engine::Ref<engine::Label> _actionText;
  engine::Ref<engine::SceneObject> _result;
  engine::Ref<engine::Label> _resultHeader;
  engine::Ref<engine::Label> _resultDetails;
  engine::Ref<engine::Button> _continueButton;
};

}  // namespace battle
