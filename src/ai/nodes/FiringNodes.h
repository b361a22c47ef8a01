#pragma once

#include "ai/actions/MakeAShot.h"
#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

namespace battle {
class BattleSession;
}

// Nodes that attack. They remember the last shots even after the fight.
namespace ai {

// Shoots in the rhythm of the weapon's settings. Fails during pauses.
class OpenFireNode final : public AgentNode<OpenFireNode> {
 public:
  ENGINE_TYPE(OpenFireNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  FiringRhythm _rhythm;
};

struct ReloadFirearmNodeData {
  ENGINE_RECORD(ReloadFirearmNodeData)
  float AmmoInMagazinePercentage = 0;  // 0 to 1: doesn't reload a magazine that is fuller
};

// Reloads until the magazine is full. Bots with endless ammunition get their used ammunition back; without a rig for
// ammunition, their magazine refills itself.
class ReloadFirearmNode final : public AgentNode<ReloadFirearmNode, ReloadFirearmNodeData> {
 public:
  ENGINE_TYPE(ReloadFirearmNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  // Whether a reload would load more than the weapon holds now: with a magazine, or with loose cartridges.
  bool WouldLoadMore() const;
  bool FillMagazine();

  battle::BattleSession* _battleSession = nullptr;
  uint32_t _doReloadLastTick = 0;
};

class MakeStrikeNode final : public AgentNode<MakeStrikeNode> {
 public:
  ENGINE_TYPE(MakeStrikeNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  float _attackDelay = 0;  // seconds, added to the weapon's own delay
};

struct KnockBackEnemyNodeData {
  ENGINE_RECORD(KnockBackEnemyNodeData)
  core::UniqueId KnockBackDirectionPropertyId;
};

// Damages the target at any distance: scripts have to check distance and time.
class KnockBackEnemyNode final : public AgentNode<KnockBackEnemyNode, KnockBackEnemyNodeData> {
 public:
  ENGINE_TYPE(KnockBackEnemyNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::Vector3Property* _knockBackDirection = nullptr;
};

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
