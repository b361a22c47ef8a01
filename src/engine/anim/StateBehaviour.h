#pragma once

#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"

namespace engine {

class Animator;

// What an animator tells about a state. The hashes are those of AnimHash.
struct AnimatorStateInfo {
  int32_t path = 0;           // of "Layer.State"
  int32_t tag = 0;            // 0 without one
  double normalizedTime = 0;  // rounds of its clip: 2.5 is the middle of the third
};

// Something that a state of an animator does besides posing. Controllers list behaviours with their described fields:
//
//   { "name": "Reload", "clip": "Clips/Reload", "behaviours": [ {"type": "SetLayerWeight", "_weight": 1} ] }
//
// Every animator has its own. While one state blends into another, both count as entered.
class StateBehaviour {
 public:
  ENGINE_TYPE(StateBehaviour)
  virtual ~StateBehaviour() = default;

  virtual void OnStateEnter(Animator&, const AnimatorStateInfo&, int) {}
  // With the seconds that passed.
  virtual void OnStateUpdate(Animator&, const AnimatorStateInfo&, int, float) {}
  virtual void OnStateExit(Animator&, const AnimatorStateInfo&, int) {}
};

enum class StateEvent : uint8_t { Enter, Exit };
void Describe(TypeBuilder<StateEvent>& t);

// Does one thing per visit of its state at most: on leaving, or a while after entering, and then not at all when the
// state is left before. Derived classes supply the two settings from their fields.
class OnceBehaviour : public StateBehaviour {
 public:
  ENGINE_TYPE(OnceBehaviour)

  void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override;
  void OnStateUpdate(Animator& animator, const AnimatorStateInfo& state, int layer, float seconds) override;
  void OnStateExit(Animator& animator, const AnimatorStateInfo& state, int layer) override;

 protected:
  virtual StateEvent TriggerEvent() const = 0;
  virtual Vec2 StartDelay() const { return {}; }  // bounds in seconds; drawn anew each time, up to 0.01 s: at once
  virtual void UpdateLogic(Animator& animator, const AnimatorStateInfo& state, int layer) = 0;

 private:
  bool _isWaiting = false;
  float _delay = 0;
};

}  // namespace engine
