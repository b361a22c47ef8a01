#pragma once

#include <cstdint>
#include <memory>

#include "core/scripting/AbstractDecoratorNode.h"

// A child that has ended and is ticked again starts anew: that is how the repeating ones repeat. None of them stops a
// child that still runs when they end. What isn't said is answered as the child does.
namespace core {

// Fails where the child succeeds.
class AlwaysFailed final : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(AlwaysFailed)
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<AlwaysFailed>()); }

 protected:
  NodeState OnUpdate() override;
};

// Succeeds where the child fails.
class AlwaysSucceed final : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(AlwaysSucceed)
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<AlwaysSucceed>()); }

 protected:
  NodeState OnUpdate() override;
};

// Both of these.
class Inverse final : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(Inverse)
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<Inverse>()); }

 protected:
  NodeState OnUpdate() override;
};

// Repeats the child for ever after the results that it is told to repeat.
class AlwaysRunning final : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(AlwaysRunning)
  explicit AlwaysRunning(bool restartOnSuccess = false, bool restartOnFailure = false)
      : _restartOnSuccess(restartOnSuccess), _restartOnFailure(restartOnFailure) {}
  std::unique_ptr<AbstractNode> Clone() const override {
    return CloneInto(std::make_unique<AlwaysRunning>(_restartOnSuccess, _restartOnFailure));
  }

 protected:
  NodeState OnUpdate() override;

 private:
  bool _restartOnSuccess;
  bool _restartOnFailure;
};

// Succeeds when the child has done so that many times, once a tick at most.
class Repeat final : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(Repeat)
  explicit Repeat(int32_t repeatsCount = 0) : _repeatsCount(repeatsCount) {}
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<Repeat>(_repeatsCount)); }

 protected:
  void OnStart() override { _repeatsLeft = _repeatsCount; }
  NodeState OnUpdate() override;

 private:
  int32_t _repeatsCount;
  int32_t _repeatsLeft = 0;
};

// What the two decorators with a time limit share: both succeed once more than `duration` seconds have passed.
class AbstractTimeoutNode : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(AbstractTimeoutNode)
  explicit AbstractTimeoutNode(float duration) : _duration(duration) {}

 protected:
  void OnStart() override { _startTime = Context().GetTimeSinceStartup(); }
  bool IsTimeOver() const { return Context().GetTimeSinceStartup() - _startTime > _duration; }

  float _duration;

 private:
  float _startTime = 0;
};

// Repeats the child while it succeeds.
class RepeatTimeout final : public AbstractTimeoutNode {
 public:
  ENGINE_TYPE(RepeatTimeout)
  explicit RepeatTimeout(float duration = 0) : AbstractTimeoutNode(duration) {}
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<RepeatTimeout>(_duration)); }

 protected:
  NodeState OnUpdate() override;
};

class Timeout final : public AbstractTimeoutNode {
 public:
  ENGINE_TYPE(Timeout)
  explicit Timeout(float duration = 0) : AbstractTimeoutNode(duration) {}
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<Timeout>(_duration)); }

 protected:
  NodeState OnUpdate() override;
};

// Repeats the child, whatever it answers, until the condition, ticked after it, succeeds. The end of it is a failure.
class RepeatUntil final : public AbstractConditionNode {
 public:
  ENGINE_TYPE(RepeatUntil)
  using AbstractConditionNode::AbstractConditionNode;
  std::unique_ptr<AbstractNode> Clone() const override {
    return CloneInto(std::make_unique<RepeatUntil>(CloneCondition()));
  }

 protected:
  NodeState OnUpdate() override;
};

// Repeats the child, whatever it answers, until the condition, ticked after it, fails. The end of it is a success.
class RepeatWhile final : public AbstractConditionNode {
 public:
  ENGINE_TYPE(RepeatWhile)
  using AbstractConditionNode::AbstractConditionNode;
  std::unique_ptr<AbstractNode> Clone() const override {
    return CloneInto(std::make_unique<RepeatWhile>(CloneCondition()));
  }

 protected:
  NodeState OnUpdate() override;
};

// Ticks the child only in ticks in which the condition succeeds; in others it answers as the condition does.
class StartWhen final : public AbstractConditionNode {
 public:
  ENGINE_TYPE(StartWhen)
  using AbstractConditionNode::AbstractConditionNode;
  std::unique_ptr<AbstractNode> Clone() const override {
    return CloneInto(std::make_unique<StartWhen>(CloneCondition()));
  }

 protected:
  NodeState OnUpdate() override;
};

// Succeeds as soon as the condition does, without ticking the child.
class StopWhen final : public AbstractConditionNode {
 public:
  ENGINE_TYPE(StopWhen)
  using AbstractConditionNode::AbstractConditionNode;
  std::unique_ptr<AbstractNode> Clone() const override {
    return CloneInto(std::make_unique<StopWhen>(CloneCondition()));
  }

 protected:
  NodeState OnUpdate() override;
};

}  // namespace core
