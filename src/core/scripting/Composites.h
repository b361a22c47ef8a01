#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "core/random/Selectors.h"
#include "core/scripting/AbstractCompositeNode.h"

namespace core {

// Tries its children in order until one doesn't fail, and answers what that one does. Fails when all have.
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

// Runs its children in order as long as they succeed.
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

// Runs its children side by side and succeeds when all have ended, however they did. An error ends it at once; so does
// a success or a failure if it is told to, and then the children that still run are stopped.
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
  std::vector<NodeState> _childrenLeftToExecute;  // those that are Running
};

struct RandomSelectorData {
  ENGINE_RECORD(RandomSelectorData)
  bool CustomizeProbability = false;  // else all children are equally likely
  std::vector<float> Probabilities;   // a weight for each child
};

// Runs one of its children, drawn anew at each start.
class RandomSelector final : public AbstractCompositeNode {
 public:
  ENGINE_TYPE(RandomSelector)
  using ReadonlyData = RandomSelectorData;
  RandomSelector() : RandomSelector(std::make_shared<const ReadonlyData>()) {}
  explicit RandomSelector(std::shared_ptr<const ReadonlyData> data) : _data(std::move(data)) {}

  // Gives the child a weight, too, which is 0: only data can favour one.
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
