#pragma once

#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"

// Nodes that find points in the session's world.
namespace battle {

class BattleSession;

struct GetPointFromEntityNodeData {
  ENGINE_RECORD(GetPointFromEntityNodeData)
  core::UniqueId PointPropertyId;
  core::UniqueId EntityPropertyId;
};

// Returns the position of an entity.
class GetPointFromEntityNode final : public core::ScriptNode<GetPointFromEntityNode, GetPointFromEntityNodeData> {
 public:
  ENGINE_TYPE(GetPointFromEntityNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const BattleSession* _battleSession = nullptr;
  core::Vector3Property* _point = nullptr;
  const core::EntityProperty* _entity = nullptr;
};

struct GetPointOnGroundNodeData {
  ENGINE_RECORD(GetPointOnGroundNodeData)
  core::UniqueId TargetPointPropertyId;
  core::UniqueId SourcePointPropertyId;
};

// Returns the ground below a point, at most 100 metres down; fails when there is none.
class GetPointOnGroundNode final : public core::ScriptNode<GetPointOnGroundNode, GetPointOnGroundNodeData> {
 public:
  ENGINE_TYPE(GetPointOnGroundNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const BattleSession* _battleSession = nullptr;
  core::Vector3Property* _target = nullptr;
  const core::Vector3Property* _source = nullptr;
};

}  // namespace battle
