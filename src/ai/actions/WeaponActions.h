#pragma once

#include "ai/actions/AbstractAction.h"

// Actions that change the weapon in a bot's hands.
namespace ai {

// Presses the button of a slot and watches how the weapon changes; when the bot ends up without any, it tries again.
class AbstractWeaponAction : public AbstractAction {
 public:
  ENGINE_TYPE(AbstractWeaponAction)

  void Start(AIAgent& agent) override { SetStateAction(StateAction::None, agent.DataSource.Tick()); }
  void Finish(AIAgent& agent) override { agent.Controller.State = AIState::None; }
  bool Update(AIAgent& agent) override;

 protected:
  enum class StateAction { None, ChangeWeapon, Finished };

  // Each: whether the action goes on.
  virtual bool TakeWeapon(AIAgent& agent) = 0;
  virtual bool WaitForWeapon(AIAgent& agent) = 0;  // once the change should have begun
  void SetStateAction(StateAction action, uint32_t tickStarted);

 private:
  bool ChangeWeaponUpdate(AIAgent& agent);

  StateAction _action = StateAction::None;
  uint32_t _actionTickStarted = 0;
};

// Takes the weapon for the way in which the bot fights, when it holds none, another kind, or a firearm without any
// ammunition left. A bot without such a weapon goes on as it is.
class TakePreferredWeaponAction final : public core::ScriptNode<TakePreferredWeaponAction, void, AbstractWeaponAction> {
 public:
  ENGINE_TYPE(TakePreferredWeaponAction)

  bool CanStart(AIAgent& agent) override;
  // Whether the firearm in its hands can be fired, if need be after a reload.
  static bool CanReloadWeapon(const AIAgent& agent);

 protected:
  bool TakeWeapon(AIAgent& agent) override;
  bool WaitForWeapon(AIAgent&) override { return false; }

 private:
  static bool IsAnotherWeaponNeeded(const AIAgent& agent);
};

// Takes the firearm that TakeRangeWeaponConsideration has chosen.
class TakeRangeWeaponAction final : public core::ScriptNode<TakeRangeWeaponAction, void, AbstractWeaponAction> {
 public:
  ENGINE_TYPE(TakeRangeWeaponAction)

  bool CanStart(AIAgent& agent) override;

 protected:
  bool TakeWeapon(AIAgent& agent) override;
  bool WaitForWeapon(AIAgent& agent) override;
};

}  // namespace ai
