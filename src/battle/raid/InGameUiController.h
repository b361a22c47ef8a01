#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskOwner.h"

namespace battle {

class InGameView;

// Offers an action with the object in view. The button appears as soon as its template is loaded, and is removed with
// this object.
class InGameUiController final : public engine::TaskOwner {
 public:
  explicit InGameUiController(engine::SceneObject& parent);
  ~InGameUiController();

  // Describes the action that the player can do now; empty for none.
  void ShowAction(const std::string& text);
  engine::Event<> ActionClicked;

 private:
  void Initialize(engine::SceneObject& object);

  engine::Ref<engine::SceneObject> _object;
  engine::Ref<const InGameView> _view;
  std::string _action;
};

}  // namespace battle
