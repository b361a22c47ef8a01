#pragma once

#include <functional>
#include <optional>
#include <string>

#include "battle/client/modes/BattleResults.h"
#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskOwner.h"

namespace battle {

class InGameView;

// Offers an action with the object in view, and shows the result of a raid. The screen appears as soon as its template
// is loaded, and is removed with this object.
class InGameUiController final : public engine::TaskOwner {
 public:
  // `exitFromSession` is called when the player closes the result.
  InGameUiController(engine::SceneObject& parent, std::function<void()> exitFromSession);
  ~InGameUiController();

  // Describes the action that the player can do now; empty for none.
  void ShowAction(const std::string& text);
  engine::Event<> ActionClicked;
  // Call it first without the result data, and again when the data has arrived.
  void ShowEndGameView(const BattleResults& battleResults);

 private:
  void Initialize(engine::SceneObject& object);
  void Show() const;

  const std::function<void()> _exitFromSession;
  engine::Ref<engine::SceneObject> _object;
  engine::Ref<const InGameView> _view;
  std::string _action;
  std::optional<BattleResults> _battleResults;
};

}  // namespace battle
