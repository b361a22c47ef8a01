#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "engine/anim/AnimatedComponent.h"
#include "engine/anim/AnimatorController.h"
#include "engine/anim/Seen.h"
#include "engine/base/OrderedMap.h"

namespace engine {

class AnimatorMachine;

enum class AnimatorCulling : uint8_t {
  AlwaysAnimate,         // while invisible, only goals are left out
  CullUpdateTransforms,  // doesn't move objects while invisible
  CullCompletely         // stops completely while invisible
};
void Describe(TypeBuilder<AnimatorCulling>& t);

// The limbs that inverse kinematics can move to a point. Each consists of the named object and its two parents, which
// bend: "Foot_L", "Foot_R", "Hand_L", "Hand_R".
enum class IkGoal : uint8_t { LeftFoot, RightFoot, LeftHand, RightHand };
void Describe(TypeBuilder<IkGoal>& t);

// Animates its object and the objects below, by the states of a controller. Code sets the controller's parameters by
// the hashes of their names (AnimHash):
//
//   animator.SetBool(AnimHash("IsArmed"), true);
//   animator.SetTrigger(AnimHash("Reload"));
//
// An animator also works without graphics: the hit boxes of a server follow the same bones. Once a frame, after the
// entity worlds, it runs transitions with their callbacks, fires the events of clips, poses the bones, applies goals
// and moves its object. Deactivating the object resets all layers; parameters keep their values.
//
// Everything that any clip of the controller can move belongs to the animator: an object that the current states don't
// move returns to the pose that it had at the first step.
class Animator final : public AnimatedComponent {
 public:
  ENGINE_TYPE(Animator)
  Animator();
  ~Animator() override;

  const AssetRef<AnimatorController>& Controller() const { return _controller; }
  void SetController(AssetRef<AnimatorController> controller);

  // --- Parameters. Setting an unknown parameter, or one of another type, does nothing; reading it returns 0.

  void SetFloat(int32_t id, float value);
  void SetInt(int32_t id, int32_t value);
  void SetBool(int32_t id, bool value);
  void SetTrigger(int32_t id);  // the trigger stays set until a transition uses it
  void ResetTrigger(int32_t id);
  float GetFloat(int32_t id) const;
  int32_t GetInt(int32_t id) const;
  bool GetBool(int32_t id) const;

  // --- Layers

  int LayerCount() const;
  int LayerIndex(std::string_view name) const;  // -1 for an unknown layer
  float LayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);
  // The whole duration of the current transition in seconds; 0 without a transition.
  float TransitionDuration(int layer) const;
  // During a transition, returns the state that the layer is leaving.
  AnimatorStateInfo CurrentState(int layer) const;

  // --- The whole animator

  // Runs one step at once, even if the animator is disabled. A long step passes through all states in that time. Don't
  // call it from callbacks of this animator.
  void Evaluate(float seconds);
  // Resets all layers, and the objects to their initial pose.
  void Rebind();
  // Replaces clips of the controller, by name. The current states continue. An empty map restores the original clips.
  void SetClipOverrides(OrderedMap<std::string, AssetRef<Clip>> clips);

  AnimatorCulling CullingMode() const { return _cullingMode; }
  void SetCullingMode(AnimatorCulling mode) { _cullingMode = mode; }

  // The first behaviour of that class, in the order of the file; null when there is none.
  template <class T>
  T* GetBehaviour() const {
    return static_cast<T*>(FindBehaviour(T::StaticType()));
  }

  // --- Goals in world space. Set them in OnIkPass, which is called on components of the object for each layer with
  // "ik"; they stay until they are changed. A weight of 0 means the pose of the clips, 1 the goal.

  void SetIkPosition(IkGoal goal, Vec3 position) { Goal(goal).position = position; }
  void SetIkRotation(IkGoal goal, const Quat& rotation) { Goal(goal).rotation = rotation; }
  void SetIkPositionWeight(IkGoal goal, float weight) { Goal(goal).positionWeight = weight; }
  void SetIkRotationWeight(IkGoal goal, float weight) { Goal(goal).rotationWeight = weight; }

  // --- Root motion: the movement that clips have for the animator's own object in this step, in the object's space. It
  // moves the object, unless one of the object's components handles it in OnRootMotion.

  Vec3 DeltaPosition() const { return _rootMotion.position; }
  const Quat& DeltaRotation() const { return _rootMotion.rotation; }

  void OnDisable() override;

 private:
  struct LimbGoal {
    Vec3 position;
    Quat rotation;
    float positionWeight = 0;
    float rotationWeight = 0;
  };

  void Advance(float seconds) override;
  void Step(float seconds, bool poses, bool reaches);
  bool HasIk() const;
  void ReachGoals();
  void MoveObject();
  bool IsSeen() const;
  // Makes the machine at the first call, perhaps before the object is active. Null without a controller.
  AnimatorMachine* Machine() const;
  void Set(int32_t id, AnimatorParameter::Kind kind, double value);
  double Get(int32_t id, AnimatorParameter::Kind kind) const;
  void* FindBehaviour(const TypeInfo& type) const;
  LimbGoal& Goal(IkGoal goal) { return _goals.at(static_cast<size_t>(goal)); }

  AssetRef<AnimatorController> _controller;
  AnimatorCulling _cullingMode = AnimatorCulling::AlwaysAnimate;
  std::array<LimbGoal, 4> _goals;
  Pose _rootMotion;
  bool _isStepping = false;
  mutable std::shared_ptr<AnimatorMachine> _machine;
};

}  // namespace engine
