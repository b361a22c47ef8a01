/*
 * Gives script tests a context with a clock set by hand and a Script that clones a tree, binds it
 * to a blackboard and ticks it. With puts the tree together beforehand.
 */
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "core/events/EventManager.h"
#include "core/scripting/BehaviorTree.h"
#include "core/scripting/ScriptNode.h"
#include "engine/base/Random.h"

// Runs behaviour trees for tests.
namespace core {

inline constexpr NodeState F = NodeState::Failure, R = NodeState::Running, S = NodeState::Success, E = NodeState::Error,
                           I = NodeState::Inactive;

class TestContext final : public IBehaviorTreeContext {
 public:
  float time = 0;
  EventManager events;

  float GetTickRate() const override { return 30; }
  float GetTimeSinceStartup() const override { return time; }
  engine::Random& GetRandomizer() override { return _random; }
  void InitializeDependencies(AbstractNode&) override {}

 protected:
  // Knows only the event manager; other types get null. The cast is needed because this function
  // is const while callers publish through the manager.
  void* FindInstance(const std::type_info& type) const override {
    return type == typeid(EventManager) ? const_cast<EventManager*>(&events) : nullptr;
  }

 private:
  // The fixed seed repeats the same draws in every test run.
  engine::Random _random{1};
};

using Node = std::unique_ptr<AbstractNode>;

// Takes ownership of all nodes and adds the children from left to right.
template <class... Children>
Node With(Node parent, Children... children) {
  (parent->AddChild(std::move(children)), ...);
  return parent;
}

// A running clone of a tree.
struct Script {
  // Declared before the tree, so it is destroyed after it.
  TestContext context;
  BehaviorTree tree;

  explicit Script(const Node& root, std::shared_ptr<Blackboard> blackboard = std::make_shared<Blackboard>())
      : tree(root->Clone(), "test") {
    tree.InitializeFrom(context, std::move(blackboard));
  }
  // Results of the next ticks, which are half a second apart.
  std::vector<NodeState> Ticks(size_t count) {
    std::vector<NodeState> results;
    // Time moves after each update: a new Script ticks first at 0, and a later call goes on where
    // this one stopped.
    for (; results.size() < count; context.time += 0.5f) results.push_back(tree.Update());
    return results;
  }
};

}  // namespace core
