#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"
#include "engine/scope/EntryPoints.h"

namespace battle {
class BattleSession;
}

// Nodes that attack. What they remember of the last shots outlives the fight.
namespace ai {

// Pulls the trigger in the rhythm of the weapon's settings. Fails while it has to pause.
class OpenFireNode final : public AgentNode<OpenFireNode> {
 public:
  ENGINE_TYPE(OpenFireNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  core::NodeState FireSingle(const AiFiringSettingsData& settings);
  core::NodeState FireBurst(const AiFiringSettingsData& settings);

  uint32_t _lastShotTick = 0;
  float _shotDelay = 0;   // seconds
  float _burstDelay = 0;  // seconds; 0: a burst goes on
  int32_t _burstCounter = 0;
  int32_t _burstLength = 0;  // 0: still to be drawn
};

struct ReloadFirearmNodeData {
  ENGINE_RECORD(ReloadFirearmNodeData)
  float AmmoInMagazinePercentage = 0;  // 0 to 1: fails when there is more
};

class ReloadFirearmNode final : public AgentNode<ReloadFirearmNode, ReloadFirearmNodeData>, public engine::IInjectable {
 public:
  ENGINE_TYPE(ReloadFirearmNode)
  void InjectFrom(engine::Scope& scope) override;

 protected:
  core::NodeState OnUpdate() override;

 private:
  bool TryFillMagazine() const;

  battle::BattleSession* _battleSession = nullptr;
  uint32_t _doReloadLastTick = 0;
};

class MakeStrikeNode final : public AgentNode<MakeStrikeNode> {
 public:
  ENGINE_TYPE(MakeStrikeNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  float _attackDelay = 0;  // seconds, besides those of the weapon
};

struct KnockBackEnemyNodeData {
  ENGINE_RECORD(KnockBackEnemyNodeData)
  core::UniqueId KnockBackDirectionPropertyId;
};

// Hurts the target wherever it is: scripts see to distance and time.
class KnockBackEnemyNode final : public AgentNode<KnockBackEnemyNode, KnockBackEnemyNodeData> {
 public:
  ENGINE_TYPE(KnockBackEnemyNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::Vector3Property* _knockBackDirection = nullptr;
};

void Describe(engine::TypeBuilder<AiFightMode>& t);

struct SetFightModeNodeData {
  ENGINE_RECORD(SetFightModeNodeData)
  AiFightMode FightMode = AiFightMode::Range;
};

class SetFightModeNode final : public AgentNode<SetFightModeNode, SetFightModeNodeData> {
 public:
  ENGINE_TYPE(SetFightModeNode)

 protected:
  core::NodeState OnUpdate() override;
};

}  // namespace ai
