#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/anim/Animator.h"
#include "engine/anim/StateBehaviour.h"
#include "engine/tasks/Task.h"

// What the states of animators do to more than their own poses.
namespace battle {

// Blends the weight of a limb's goal. The animator's object needs an IKWeightAnimator.
class SetIKWeight final : public engine::OnceBehaviour {
 public:
  ENGINE_TYPE(SetIKWeight)

 protected:
  engine::StateEvent TriggerEvent() const override { return _event; }
  engine::Vec2 StartDelay() const override { return _startDelay; }
  void UpdateLogic(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;

 private:
  engine::StateEvent _event = engine::StateEvent::Enter;
  engine::Vec2 _startDelay;
  engine::IkGoal _ikGoal = engine::IkGoal::LeftFoot;
  float _positionWeight = 0;
  float _rotationWeight = 0;
  float _duration = 0;
};

// Blends the weight of a layer, which may be another one. Leaving the state doesn't stop it.
class SetLayerWeight final : public engine::OnceBehaviour, public engine::TaskOwner {
 public:
  ENGINE_TYPE(SetLayerWeight)
  ~SetLayerWeight() override { EndTasks(); }

 protected:
  engine::StateEvent TriggerEvent() const override { return _event; }
  engine::Vec2 StartDelay() const override { return _startDelay; }
  void UpdateLogic(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;

 private:
  engine::Task<> ChangeLayerWeight(engine::Ref<engine::Animator> animator, int layer);

  engine::StateEvent _event = engine::StateEvent::Enter;
  engine::Vec2 _startDelay;
  std::string _layerName;
  float _weight = 0;
  float _duration = 0;
  engine::Task<> _changeLayerWeightRoutine;
};

// Knows the tags of all states that the animator is in. One of its states has it, whichever.
class TagsContainer final : public engine::StateBehaviour {
 public:
  ENGINE_TYPE(TagsContainer)

  void EnterStateWithTags(int32_t stateHash, std::vector<int32_t> tagHashes);
  void ExitStateWithTags(int32_t stateHash);
  bool ContainsTag(int32_t tagHash) const;

 private:
  std::unordered_map<int32_t, std::vector<int32_t>> _tags;  // by the path of their state
};

// Tells code what kind of state this is.
class Tags final : public engine::StateBehaviour {
 public:
  ENGINE_TYPE(Tags)

  void OnStateEnter(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;
  void OnStateExit(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;

 private:
  std::vector<std::string> _tags;
  std::vector<int32_t> _hashedTags;  // once the state was entered
};

}  // namespace battle
