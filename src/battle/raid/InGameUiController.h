#pragma once

#include <functional>
#include <optional>

#include "battle/client/modes/BattleResults.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskOwner.h"

namespace battle {

class InGameView;

// Shows the result of a raid. The screen appears as soon as its template is loaded, and is removed with this object.
class InGameUiController final : public engine::TaskOwner {
 public:
  // `exitFromSession` is called when the player closes the result.
  InGameUiController(engine::SceneObject& parent, std::function<void()> exitFromSession);
  ~InGameUiController();

  // Call it first without the result data, and again when the data has arrived.
  void ShowEndGameView(const BattleResults& battleResults);

 private:
  void Initialize(engine::SceneObject& object);
  void Show() const;

  const std::function<void()> _exitFromSession;
  engine::Ref<engine::SceneObject> _object;
  engine::Ref<const InGameView> _view;
  std::optional<BattleResults> _battleResults;
};

}  // namespace battle
