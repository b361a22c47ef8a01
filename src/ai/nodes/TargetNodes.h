#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that choose a bot's target among its known enemies. Of equally good enemies, the one that the bot has known for
// the longest time is chosen.
namespace ai {

class AreaManager;
class NavmeshManager;

struct HasEnemyNodeData {
  ENGINE_RECORD(HasEnemyNodeData)
  bool ExcludeInvisibleTargets = false;
  bool ExcludeMeleeTargets = false;
};

// Whether any known enemy lives.
class HasEnemyNode final : public AgentNode<HasEnemyNode, HasEnemyNodeData> {
 public:
  ENGINE_TYPE(HasEnemyNode)

 protected:
  core::NodeState OnUpdate() override;
};

class LostEnemyTargetNode final : public AgentNode<LostEnemyTargetNode> {
 public:
  ENGINE_TYPE(LostEnemyTargetNode)

 protected:
  core::NodeState OnUpdate() override;
};

struct SelectTargetNodeData {
  ENGINE_RECORD(SelectTargetNodeData)
  core::BlackboardPropertyParam<core::EntityProperty> AreaEntityParam;  // only in this area; null or missing: anywhere
  bool VisibleOnly = false;
};

// The base of the nodes that select a target. Each keeps the current target while it is good enough.
class AbstractTargetSelector : public AbstractNodeWithAgent {
 public:
  ENGINE_TYPE(AbstractTargetSelector)

 protected:
  bool InitializeSelector(const SelectTargetNodeData& data);
  bool IsInsideArea(const AIEnemyInfo& enemy) const;        // checks the enemy's feet
  bool IsPartlyInsideArea(const AIEnemyInfo& enemy) const;  // checks the enemy's feet and eyes
  // Selects among the enemies in the area that match the arguments. False when there is none; then the target stays.
  bool SelectNearest(bool visibleOnly, bool meleeOnly);

 private:
  const AreaManager* _areaManager = nullptr;
  const core::EntityProperty* _areaEntity = nullptr;
};

class SelectNearestTargetNode final
    : public core::ScriptNode<SelectNearestTargetNode, SelectTargetNodeData, AbstractTargetSelector> {
 public:
  ENGINE_TYPE(SelectNearestTargetNode)

 protected:
  bool OnInitialize() override { return InitializeSelector(Data()); }
  core::NodeState OnUpdate() override;
};

// Only selects in close combat, among the enemies that UpdateMeleeFightRatingNode has marked for it.
class SelectMeleeTargetNode final
    : public core::ScriptNode<SelectMeleeTargetNode, SelectTargetNodeData, AbstractTargetSelector> {
 public:
  ENGINE_TYPE(SelectMeleeTargetNode)

 protected:
  bool OnInitialize() override { return InitializeSelector(Data()); }
  core::NodeState OnUpdate() override;
};

// Selects the enemy who hurts the bot most. Changes the target rarely, and only for a clearly more dangerous enemy.
class SelectDangerousTargetNode final
    : public core::ScriptNode<SelectDangerousTargetNode, SelectTargetNodeData, AbstractTargetSelector> {
 public:
  ENGINE_TYPE(SelectDangerousTargetNode)

 protected:
  bool OnInitialize() override { return InitializeSelector(Data()); }
  core::NodeState OnUpdate() override;

 private:
  std::shared_ptr<AIEnemyInfo> FindMostDangerous() const;
  bool IsReplacedBy(const AIEnemyInfo& other) const;
};

struct UpdateMeleeFightRatingNodeData {
  ENGINE_RECORD(UpdateMeleeFightRatingNodeData)
  float ReachableUpdateTimeout = 0;            // seconds
  float ReachablePositionChangeThreshold = 0;  // metres
  bool ResetMeleeRatingOnRangeModeSwitch = false;
};

// Decides for every enemy whether to fight it in close combat: it has to stay near for a while, and be reachable.
class UpdateMeleeFightRatingNode final : public AgentNode<UpdateMeleeFightRatingNode, UpdateMeleeFightRatingNodeData> {
 public:
  ENGINE_TYPE(UpdateMeleeFightRatingNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  struct ReachableInfo {
    bool IsReachable = false;
    uint32_t LastUpdateTick = 0;
    engine::Vec3 LastPosition;
  };

  void UpdateRating(AIEnemyInfo& enemy);
  void IncreaseRating(AIEnemyInfo& enemy);
  void DecreaseRating(AIEnemyInfo& enemy);
  bool IsReachable(const AIEnemyInfo& enemy);
  bool CanAttack(engine::Vec3 enemyPosition) const;

  NavmeshManager* _navmeshManager = nullptr;
  engine::OrderedMap<engine::Entity, ReachableInfo> _reachableInfos;
  AiFightMode _lastFightMode = AiFightMode::Range;
  float _attackMaxDistance = 0;
  float _attackMaxHeightDifference = 0;
};

}  // namespace ai
