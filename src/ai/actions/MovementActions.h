#pragma once

#include "ai/actions/AbstractAction.h"

// Actions in which a bot walks to a better place.
namespace ai {

class NavmeshManager;

// Runs from a threat to the next cover, and stays there for a while or until the target sees the bot. The agent's
// blackboard has the threat, the duration, and the way of moving.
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

  NavmeshManager* _navmeshManager = nullptr;  // null: the bot can't walk
  StateAction _action = StateAction::None;
  uint32_t _actionStartedTick = 0;
  engine::Vec3 _coverLookPoint;
  int32_t _currentInfluenceMapPoint = 0;  // the index of the current point on the way to the cover
};

// Keeps the target at three quarters of the weapon's range, preferably at places from which it can be shot.
class KeepShootingDistanceAction final : public core::ScriptNode<KeepShootingDistanceAction, void, AbstractAction> {
 public:
  ENGINE_TYPE(KeepShootingDistanceAction)

  bool CanStart(AIAgent&) override { return true; }
  void Start(AIAgent& agent) override;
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
  int32_t _influenceMapPosition = 0;  // the index of the next point on the path
  uint32_t _influenceMapChangedTick = 0;
};

}  // namespace ai
