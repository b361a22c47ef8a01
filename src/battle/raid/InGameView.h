#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace battle {

// The result of a raid. InGameUiController updates it.
class InGameView final : public engine::Component {
 public:
  ENGINE_TYPE(InGameView)

  void ShowResult(std::string header, std::string details) const;

  engine::Button* ContinueButton() const;  // may be null

 private:
  engine::Ref<engine::SceneObject> _result;
  engine::Ref<engine::Label> _resultHeader;
  engine::Ref<engine::Label> _resultDetails;
  engine::Ref<engine::Button> _continueButton;
};

}  // namespace battle
