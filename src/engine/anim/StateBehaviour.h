#pragma once

#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"

namespace engine {

class Animator;

// The state of an animator, for callbacks. The hashes are those of AnimHash.
struct AnimatorStateInfo {
  int32_t path = 0;           // the hash of "Layer.State"
  int32_t tag = 0;            // 0 without a tag
  double normalizedTime = 0;  // in rounds of the clip: 2.5 is the middle of the third round
};

// An action of an animator's state besides posing. Controllers list behaviours with their described fields:
//
//   { "name": "Reload", "clip": "Clips/Reload", "behaviours": [ {"type": "SetLayerWeight", "_weight": 1} ] }
//
// Every animator has its own copies. During a transition, both states count as entered.
class StateBehaviour {
 public:
  ENGINE_TYPE(StateBehaviour)
  virtual ~StateBehaviour() = default;

  virtual void OnStateEnter(Animator&, const AnimatorStateInfo&, int) {}
  // Gets the seconds since the last update.
  virtual void OnStateUpdate(Animator&, const AnimatorStateInfo&, int, float) {}
  virtual void OnStateExit(Animator&, const AnimatorStateInfo&, int) {}
};

enum class StateEvent : uint8_t { Enter, Exit };
void Describe(TypeBuilder<StateEvent>& t);

// Acts once per visit of its state at most: when the state is left, or some time after it was entered. If the state is
// left before that time, it doesn't act. Derived classes return the two settings from their fields.
class OnceBehaviour : public StateBehaviour {
 public:
  ENGINE_TYPE(OnceBehaviour)

  void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override;
  void OnStateUpdate(Animator& animator, const AnimatorStateInfo& state, int layer, float seconds) override;
  void OnStateExit(Animator& animator, const AnimatorStateInfo& state, int layer) override;

 protected:
  virtual StateEvent TriggerEvent() const = 0;
  virtual Vec2 StartDelay() const { return {}; }  // min and max in seconds, random for each visit; up to 0.01: at once
  virtual void UpdateLogic(Animator& animator, const AnimatorStateInfo& state, int layer) = 0;

 private:
  bool _isWaiting = false;
  float _delay = 0;
};

}  // namespace engine
