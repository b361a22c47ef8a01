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
  AlwaysAnimate,
  CullUpdateTransforms,  // moves nothing while unseen
  CullCompletely         // stands still while unseen
};
void Describe(TypeBuilder<AnimatorCulling>& t);

// The limbs that inverse kinematics can lead to a place. Each is the object of that name and the two above it, which
// bend: "Foot_L", "Foot_R", "Hand_L", "Hand_R".
enum class IkGoal : uint8_t { LeftFoot, RightFoot, LeftHand, RightHand };
void Describe(TypeBuilder<IkGoal>& t);

// Moves the objects below its own as the states of a controller say. Code sets parameters, by the numbers that AnimHash
// gives their names:
//
//   animator.SetBool(AnimHash("IsArmed"), true);
//   animator.SetTrigger(AnimHash("Reload"));
//
// It needs no picture: the hit boxes of a server hang on the same bones. Once a frame, after the entity worlds, it runs
// transitions and their callbacks, fires the events of clips, poses the bones, asks for goals and moves its object.
// Deactivating the object sets all layers back to their start; parameters stay.
//
// Whatever any clip of the controller can move belongs to the animator: while no state moves it, it is put back to
// where it was at the first step.
class Animator final : public AnimatedComponent {
 public:
  ENGINE_TYPE(Animator)
  Animator();
  ~Animator() override;

  const AssetRef<AnimatorController>& Controller() const { return _controller; }
  void SetController(AssetRef<AnimatorController> controller);

  // --- Parameters: one that the controller doesn't have, or has as another kind, is ignored and reads 0.

  void SetFloat(int32_t id, float value);
  void SetInt(int32_t id, int32_t value);
  void SetBool(int32_t id, bool value);
  void SetTrigger(int32_t id);  // stays set until a transition uses it
  void ResetTrigger(int32_t id);
  float GetFloat(int32_t id) const;
  int32_t GetInt(int32_t id) const;
  bool GetBool(int32_t id) const;

  // --- Layers

  int LayerCount() const;
  int LayerIndex(std::string_view name) const;  // -1 when there is none
  float LayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);
  // Seconds that the present transition takes in all, 0 when there is none.
  float TransitionDuration(int layer) const;
  // During a transition, the state that is being left.
  AnimatorStateInfo CurrentState(int layer) const;

  // --- The whole

  // One step at once, enabled or not, however long: it passes through all states that fit into it. Not for callbacks of
  // this animator.
  void Evaluate(float seconds);
  // Back to the start of all layers, and to the pose that the objects had when it began.
  void Rebind();
  // Plays other clips instead of the controller's, which are given by name; its states go on. An empty map undoes it.
  void SetClipOverrides(OrderedMap<std::string, AssetRef<Clip>> clips);

  AnimatorCulling CullingMode() const { return _cullingMode; }
  void SetCullingMode(AnimatorCulling mode) { _cullingMode = mode; }

  // The first in file order, null when there is none.
  template <class T>
  T* GetBehaviour() const {
    return static_cast<T*>(FindBehaviour(T::StaticType()));
  }

  // --- Goals, in the world's space. Set in OnIkPass, which components of the object get once for each layer with "ik";
  // they persist until changed. Weights go from 0, the pose of the clips, to 1.

  void SetIkPosition(IkGoal goal, Vec3 position) { Goal(goal).position = position; }
  void SetIkRotation(IkGoal goal, const Quat& rotation) { Goal(goal).rotation = rotation; }
  void SetIkPositionWeight(IkGoal goal, float weight) { Goal(goal).positionWeight = weight; }
  void SetIkRotationWeight(IkGoal goal, float weight) { Goal(goal).rotationWeight = weight; }

  // --- Root motion: what pose tracks without target, so those of the animator's own object, changed in this step, in
  // the object's own space. The object moves by it, unless one of its components takes that over in OnRootMotion.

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
  void Step(float seconds, bool poses);
  void ReachGoals();
  void MoveObject();
  bool IsSeen() const;
  // Made when first needed, which may be before the object is active. Null without controller.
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
