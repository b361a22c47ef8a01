#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that alarm a bot. The multipliers are variables.
namespace ai {

struct IncreaseAnxietyNodeData {
  ENGINE_RECORD(IncreaseAnxietyNodeData)
  core::UniqueId IncreaseAnxietyMultiplierPropertyId;
};

// By the hits of this turn, which it leaves for others. The multiplier is for bots with the older kind of anxiety only.
class IncreaseAnxietyFromImpactNode final : public AgentNode<IncreaseAnxietyFromImpactNode, IncreaseAnxietyNodeData> {
 public:
  ENGINE_TYPE(IncreaseAnxietyFromImpactNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  float GetImpactPower(const ImpactInfo& impact) const;

  const core::FloatProperty* _increaseMultiplier = nullptr;
};

// By whom it watches; the nearer, the more. Fails until it has seen him for long enough.
class IncreaseAnxietyFromSightNode final : public AgentNode<IncreaseAnxietyFromSightNode, IncreaseAnxietyNodeData> {
 public:
  ENGINE_TYPE(IncreaseAnxietyFromSightNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::FloatProperty* _increaseMultiplier = nullptr;
};

struct DecreaseAnxietyNodeData {
  ENGINE_RECORD(DecreaseAnxietyNodeData)
  core::UniqueId DecreaseAnxietyMultiplierPropertyId;
  core::UniqueId DecreaseAnxietyTimeoutMultiplierPropertyId;
};

// Calms a bot with the older kind of anxiety while it has no target, a while after something has last alarmed it.
class DecreaseAnxietyNode final : public AgentNode<DecreaseAnxietyNode, DecreaseAnxietyNodeData> {
 public:
  ENGINE_TYPE(DecreaseAnxietyNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::FloatProperty* _decreaseMultiplier = nullptr;
  const core::FloatProperty* _decreaseTimeoutMultiplier = nullptr;
};

struct SetAnxietyPowerLevelNodeData {
  ENGINE_RECORD(SetAnxietyPowerLevelNodeData)

  enum class ChangeValueType : int32_t { Undefined = 0, Minimum = 1, Maximum = 2, Change = 3, Set = 4 };
  friend void Describe(engine::TypeBuilder<ChangeValueType>& t);

  ChangeValueType ChangeType = ChangeValueType::Undefined;
  core::BlackboardPropertyParam<core::FloatProperty> ValueParam;  // for Change and Set

  bool IsValueRequired() const { return ChangeType == ChangeValueType::Change || ChangeType == ChangeValueType::Set; }
};

// Of the older kind, whichever the bot has.
class SetAnxietyPowerLevelNode final : public AgentNode<SetAnxietyPowerLevelNode, SetAnxietyPowerLevelNodeData> {
 public:
  ENGINE_TYPE(SetAnxietyPowerLevelNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::FloatProperty* _value = nullptr;
};

}  // namespace ai
