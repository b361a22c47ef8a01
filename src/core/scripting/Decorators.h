#pragma once

#include <cstdint>
#include <memory>

#include "core/scripting/AbstractDecoratorNode.h"

// Nodes that change the result of their child, or repeat it: an ended child starts anew at its next update. A decorator
// that ends doesn't stop a running child. Unless a comment says otherwise, the child's result is returned.
namespace core {

// Returns Failure when the child succeeds.
class AlwaysFailed final : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(AlwaysFailed)
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<AlwaysFailed>()); }

 protected:
  NodeState OnUpdate() override;
};

// Returns Success when the child fails.
class AlwaysSucceed final : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(AlwaysSucceed)
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<AlwaysSucceed>()); }

 protected:
  NodeState OnUpdate() override;
};

// Exchanges Success and Failure.
class Inverse final : public AbstractDecoratorNode {
 public:
  ENGINE_TYPE(Inverse)
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<Inverse>()); }

 protected:
  NodeState OnUpdate() override;
};

// Repeats the child forever after the configured results.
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

// Succeeds when the child has succeeded that many times. Updates the child once in a tick.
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

// The base of decorators with a time limit: they succeed after `duration` seconds.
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

// Repeats the child while it succeeds, until the time limit.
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

// Repeats the child, whatever its result, until the condition succeeds after an update of the child. Then fails.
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

// Repeats the child, whatever its result, until the condition fails after an update of the child. Then succeeds.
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

// Updates the child only in ticks in which the condition succeeds; otherwise returns the condition's result.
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

// Succeeds as soon as the condition succeeds, without updating the child.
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
