#pragma once

#include "ai/actions/AbstractAction.h"

// Actions that change the weapon in a bot's hands.
namespace ai {

// Selects a weapon slot and waits until the weapon has changed. Tries again when the bot ends up without a weapon.
class AbstractWeaponAction : public AbstractAction {
 public:
  ENGINE_TYPE(AbstractWeaponAction)

  void Start(AIAgent& agent) override { SetStateAction(StateAction::None, agent.DataSource.Tick()); }
  void Finish(AIAgent& agent) override { agent.Controller.State = AIState::None; }
  bool Update(AIAgent& agent) override;

 protected:
  enum class StateAction { None, ChangeWeapon, Finished };

  // Both return whether the action continues.
  virtual bool TakeWeapon(AIAgent& agent) = 0;
  virtual bool WaitForWeapon(AIAgent& agent) = 0;  // called when the change should have begun
  void SetStateAction(StateAction action, uint32_t tickStarted);

 private:
  bool ChangeWeaponUpdate(AIAgent& agent);

  StateAction _action = StateAction::None;
  uint32_t _actionTickStarted = 0;
};

// Takes the preferred weapon for the bot's way of fighting, when it holds none, another type, or a firearm without
// ammunition. A bot without such a weapon keeps its current one.
class TakePreferredWeaponAction final : public core::ScriptNode<TakePreferredWeaponAction, void, AbstractWeaponAction> {
 public:
  ENGINE_TYPE(TakePreferredWeaponAction)

  bool CanStart(AIAgent& agent) override;
  // Whether the firearm in the bot's hands can shoot, perhaps after reloading.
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
