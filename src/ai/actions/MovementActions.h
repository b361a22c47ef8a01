#pragma once

#include "ai/actions/AbstractAction.h"

// Actions for which a bot walks to a better place.
namespace ai {

class NavmeshManager;

// Runs from the threat to the next cover, and stays there for a while or until the target sees the bot. The agent's
// blackboard says from what, for how long, and how.
class TakeCoverAction final : public core::ScriptNode<TakeCoverAction, void, AbstractAction> {
 public:
  ENGINE_TYPE(TakeCoverAction)

  bool CanStart(AIAgent&) override { return true; }
  void Start(AIAgent& agent) override;
  void Finish(AIAgent& agent) override;
  bool Update(AIAgent& agent) override;

 protected:
  bool OnInitialize() override;

 private:
  enum class StateAction { None, MoveToPosition, Cover };

  bool FindCoverPosition(AIAgent& agent);
  bool UpdateMoveToPosition(AIAgent& agent);
  bool UpdateCoverPosition(AIAgent& agent) const;
  void SetAction(const AIAgent& agent, StateAction action);

  NavmeshManager* _navmeshManager = nullptr;  // null: it can't walk anywhere
  StateAction _action = StateAction::None;
  uint32_t _actionStartedTick = 0;
  engine::Vec3 _coverLookPoint;
  int32_t _currentInfluenceMapPoint = 0;  // on the way to the cover
};

// Keeps the target at three quarters of the weapon's range, from places where it can be shot as far as there are any.
class KeepShootingDistanceAction final : public core::ScriptNode<KeepShootingDistanceAction, void, AbstractAction> {
 public:
  ENGINE_TYPE(KeepShootingDistanceAction)

  bool CanStart(AIAgent&) override { return true; }
  void Start(AIAgent&) override { _influenceMapChangedTick = 0; }
  void Finish(AIAgent&) override {}
  bool Update(AIAgent& agent) override;

 protected:
  bool OnInitialize() override;

 private:
  void UpdateInfluenceMap(AIAgent& agent);
  bool UpdateMovement(AIAgent& agent);
  bool UpdateShootingRangeAdvanced(AIAgent& agent);
  bool UpdateShootingRangeBasic(AIAgent& agent) const;

  NavmeshManager* _navmeshManager = nullptr;
  int32_t _influenceMapPosition = 0;  // of the point that it walks to next
  uint32_t _influenceMapChangedTick = 0;
};

}  // namespace ai
