#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that change the alert level of a bot. Multipliers are script variables.
namespace ai {

struct IncreaseAnxietyNodeData {
  ENGINE_RECORD(IncreaseAnxietyNodeData)
  core::UniqueId IncreaseAnxietyMultiplierPropertyId;
};

// Reacts to the hits of this turn. The multiplier only applies to bots with the older alert calculation.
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

// Reacts to the character that the bot watches: more when it is near. Fails until the bot has seen it for long enough.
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

// Calms a bot with the older alert calculation, when it has no target and nothing has alarmed it for a while.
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

// Changes the older alert level, which has no effect on bots with the new one.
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
