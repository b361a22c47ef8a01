#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "core/random/Selectors.h"
#include "core/scripting/AbstractCompositeNode.h"

namespace core {

// Runs its children in order until one doesn't fail, and returns that child's result. Fails when all children fail.
class Selector final : public AbstractCompositeNode {
 public:
  ENGINE_TYPE(Selector)
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<Selector>()); }

 protected:
  void OnStart() override;
  NodeState OnUpdate() override;

 private:
  int32_t _current = 0;
};

// Runs its children in order until one doesn't succeed, and returns that child's result.
class Sequencer final : public AbstractCompositeNode {
 public:
  ENGINE_TYPE(Sequencer)
  std::unique_ptr<AbstractNode> Clone() const override { return CloneInto(std::make_unique<Sequencer>()); }

 protected:
  void OnStart() override;
  NodeState OnUpdate() override;

 private:
  int32_t _current = 0;
};

// Runs all children at the same time, and succeeds when all have ended, whatever their results. An error ends the node
// at once. If configured, a success or a failure does, too, and stops the running children.
class Parallel final : public AbstractCompositeNode {
 public:
  ENGINE_TYPE(Parallel)
  explicit Parallel(bool abortOnSuccess = false, bool abortOnFailure = false)
      : _abortOnSuccess(abortOnSuccess), _abortOnFailure(abortOnFailure) {}

  std::unique_ptr<AbstractNode> Clone() const override {
    return CloneInto(std::make_unique<Parallel>(_abortOnSuccess, _abortOnFailure));
  }

 protected:
  void OnStart() override;
  NodeState OnUpdate() override;

 private:
  void StopRunningChildren();

  bool _abortOnSuccess;
  bool _abortOnFailure;
  std::vector<NodeState> _childrenLeftToExecute;  // the states of the children; Running for those that aren't finished
};

struct RandomSelectorData {
  ENGINE_RECORD(RandomSelectorData)
  bool CustomizeProbability = false;  // false: all children are equally likely
  std::vector<float> Probabilities;   // a weight for each child
};

// Runs one random child, chosen anew at each start.
class RandomSelector final : public AbstractCompositeNode {
 public:
  ENGINE_TYPE(RandomSelector)
  using ReadonlyData = RandomSelectorData;
  RandomSelector() : RandomSelector(std::make_shared<const ReadonlyData>()) {}
  explicit RandomSelector(std::shared_ptr<const ReadonlyData> data) : _data(std::move(data)) {}

  // New children have the weight 0: only design data can set weights.
  void AddChild(std::unique_ptr<AbstractNode> node) override;
  std::unique_ptr<AbstractNode> Clone() const override;

  bool CustomizeProbability() const { return _data->CustomizeProbability; }
  const std::vector<float>& Probabilities() const { return _data->Probabilities; }

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  NodeState OnUpdate() override;

 private:
  int32_t DrawIndex();

  std::shared_ptr<const ReadonlyData> _data;
  std::optional<engine::Random> _random;
  IndexByWeightSelector _indexSelector;
  int32_t _current = -1;
};

}  // namespace core
