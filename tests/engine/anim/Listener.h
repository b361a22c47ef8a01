/*
 * Test components that turn engine callbacks into text, counters and flags that a test can check.
 * Listener gathers calls in one string in the order they arrive, and the two state behaviours
 * append to that same string through the animator they are handed. The order of the words thus
 * shows how clip events, state changes and IK passes follow one another. Some fields work the
 * other way: set beforehand, they steer what the callbacks do or answer.
 */
#pragma once

#include <string>

#include "engine/anim/Animator.h"
#include "engine/math/Color.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// Records the calls of clips and animators, and has fields for clips to move.
class Listener final : public Component {
 public:
  ENGINE_TYPE(Listener)

  void OnStep(int foot) { heard += "step" + std::to_string(foot) + ' '; }
  void OnSound(const std::string& name) { heard += name + ' '; }
  void OnBlink() {
    heard += "blink ";
    // When a clip's event leads here, the rebind happens in the middle of the animator's own work
    // and not between two frames.
    if (auto* animator = Find<Animator>()) animator->Rebind();
  }
  void OnAnimated() override { ++animated; }
  void OnIkPass(int layer) override {
    heard += "ik" + std::to_string(layer) + ' ';
    // At a goalWeight of 0 the pass is still recorded, but no goal is touched. Above 0 the
    // position uses goalWeight, while the rotation is applied with a fixed weight of 1.
    if (auto* animator = Find<Animator>(); animator && goalWeight > 0) {
      animator->SetIkPosition(IkGoal::LeftHand, goal);
      animator->SetIkPositionWeight(IkGoal::LeftHand, goalWeight);
      animator->SetIkRotation(IkGoal::LeftHand, Quat::Euler(0, 90, 0));
      animator->SetIkRotationWeight(IkGoal::LeftHand, 1);
    }
  }
  bool OnRootMotion() override { return takesMotion; }

  std::string heard;
  int animated = 0;
  Vec3 goal;
  float goalWeight = 0;
  bool takesMotion = false;

  float glow = 0;
  Color color;
  bool isOn = false;
};

// A state behaviour that records its calls in the listener of its animator.
class Note final : public StateBehaviour {
 public:
  ENGINE_TYPE(Note)
  void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override { Write(animator, '+'); }
  void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override { Write(animator, '-'); }

 private:
  // The animator's object must have a Listener, as the result of Find isn't checked. With the text
  // "Run", entering adds "+Run " and leaving adds "-Run ".
  void Write(const Animator& animator, char sign) { animator.Find<Listener>()->heard += sign + text + ' '; }
  std::string text;
};

class LateNote final : public OnceBehaviour {
 public:
  ENGINE_TYPE(LateNote)

 protected:
  StateEvent TriggerEvent() const override { return event; }
  Vec2 StartDelay() const override { return {delay, delay}; }
  void UpdateLogic(Animator& animator, const AnimatorStateInfo&, int) override {
    animator.Find<Listener>()->heard += "late ";
  }

 private:
  StateEvent event = StateEvent::Enter;
  float delay = 0;
};

// A component that knows whether a camera has seen it.
class Shape final : public Component, public ISeen {
 public:
  ENGINE_TYPE(Shape)
  bool IsVisible() const override { return isSeen; }
  bool isSeen = false;
};

void RegisterTestTypes();

}  // namespace engine
