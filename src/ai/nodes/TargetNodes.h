#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that choose whom a bot fights, among the enemies that it knows. Of equal ones the first that it got to know is
// taken.
namespace ai {

class AreaManager;
class NavmeshManager;

struct HasEnemyNodeData {
  ENGINE_RECORD(HasEnemyNodeData)
  bool ExcludeInvisibleTargets = false;
  bool ExcludeMeleeTargets = false;
};

// Whether any of them lives.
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
  core::BlackboardPropertyParam<core::EntityProperty> AreaEntityParam;  // only those in it; null or left out: all
  bool VisibleOnly = false;
};

// What the selectors have in common. Each keeps the target that there is as long as it is good enough.
class AbstractTargetSelector : public AbstractNodeWithAgent {
 public:
  ENGINE_TYPE(AbstractTargetSelector)

 protected:
  bool InitializeSelector(const SelectTargetNodeData& data);
  bool IsInsideArea(const AIEnemyInfo& enemy) const;        // its feet
  bool IsPartlyInsideArea(const AIEnemyInfo& enemy) const;  // or its eyes
  // Among those that the area and the rule allow. False when there is none; then the old target stays.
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

// Only in a melee, and only those that UpdateMeleeFightRatingNode holds for targets of one.
class SelectMeleeTargetNode final
    : public core::ScriptNode<SelectMeleeTargetNode, SelectTargetNodeData, AbstractTargetSelector> {
 public:
  ENGINE_TYPE(SelectMeleeTargetNode)

 protected:
  bool OnInitialize() override { return InitializeSelector(Data()); }
  core::NodeState OnUpdate() override;
};

// Who hurts the bot most. Changes the target only now and then, and only for somebody who is clearly worse.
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

// Tells for every enemy whether to fight it at close quarters: it has to stay near for a while, and within reach.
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
