#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/anim/Animator.h"
#include "engine/anim/StateBehaviour.h"
#include "engine/tasks/Task.h"

// Behaviours of animator states that change more than the animator's pose.
namespace battle {

// Blends the weight of an IK goal. The animator's object needs an IKWeightAnimator.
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

// Blends the weight of a layer, also of another one than the state's. Goes on when the state is left.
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

// Knows the tags of all current states of the animator. Belongs to any one of the animator's states.
class TagsContainer final : public engine::StateBehaviour {
 public:
  ENGINE_TYPE(TagsContainer)

  void EnterStateWithTags(int32_t stateHash, std::vector<int32_t> tagHashes);
  void ExitStateWithTags(int32_t stateHash);
  bool ContainsTag(int32_t tagHash) const;

 private:
  std::unordered_map<int32_t, std::vector<int32_t>> _tags;  // by the path of the state
};

// Gives the state tags, by which code finds out what the animator is doing.
class Tags final : public engine::StateBehaviour {
 public:
  ENGINE_TYPE(Tags)

  void OnStateEnter(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;
  void OnStateExit(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;

 private:
  std::vector<std::string> _tags;
  std::vector<int32_t> _hashedTags;  // filled when the state is first entered
};

}  // namespace battle
