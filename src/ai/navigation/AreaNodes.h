/*
 * Declares two script nodes, one that tests a point against an area and one that draws a point
 * from an area. The data records hold the ids of script variables; the nodes turn them into
 * pointers in OnInitialize and use those in OnUpdate.
 */
#pragma once

#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"

// Nodes for queries about the areas of the map.
namespace ai {

class AreaManager;

struct CheckPointInsideAreaNodeData {
  ENGINE_RECORD(CheckPointInsideAreaNodeData)
  core::UniqueId PointPropertyId;
  core::UniqueId AreaEntityPropertyId;
  // Decides the result when the area variable holds no entity: true gives Success, false gives
  // Failure.
  bool SuccessOnEntityNotExists = false;
};

class CheckPointInsideAreaNode final : public core::ScriptNode<CheckPointInsideAreaNode, CheckPointInsideAreaNodeData> {
 public:
  ENGINE_TYPE(CheckPointInsideAreaNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const AreaManager* _areaManager = nullptr;
  const core::Vector3Property* _point = nullptr;
  const core::EntityProperty* _areaEntity = nullptr;
};

struct GetRandomPointFromAreaNodeData {
  ENGINE_RECORD(GetRandomPointFromAreaNodeData)
  core::UniqueId PointPropertyId;  // the variable for the result
  core::UniqueId AreaEntityPropertyId;
};

class GetRandomPointFromAreaNode final
    : public core::ScriptNode<GetRandomPointFromAreaNode, GetRandomPointFromAreaNodeData> {
 public:
  ENGINE_TYPE(GetRandomPointFromAreaNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  // Not const, because drawing a point advances the manager's random generator.
  AreaManager* _areaManager = nullptr;
  core::Vector3Property* _point = nullptr;
  const core::EntityProperty* _areaEntity = nullptr;
};

}  // namespace ai
