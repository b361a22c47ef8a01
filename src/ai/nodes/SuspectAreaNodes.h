#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes about the places where a bot suspects an enemy (SuspectAreas.h).
namespace ai {

struct AddSuspectAreaNodeData {
  ENGINE_RECORD(AddSuspectAreaNodeData)
  core::UniqueId PositionPropertyId;  // of the centre
  SuspectAreaSettings Settings;
  float LifetimeDuration = 0;  // seconds
};

class AddSuspectAreaNode final : public AgentNode<AddSuspectAreaNode, AddSuspectAreaNodeData> {
 public:
  ENGINE_TYPE(AddSuspectAreaNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::Vector3Property* _position = nullptr;
};

class ClearSuspectAreasNode final : public AgentNode<ClearSuspectAreasNode> {
 public:
  ENGINE_TYPE(ClearSuspectAreasNode)

 protected:
  core::NodeState OnUpdate() override;
};

enum class AreaSelectionType : int32_t { Dangerous = 0, Latest = 1 };
void Describe(engine::TypeBuilder<AreaSelectionType>& t);

struct GetPointFromSuspectAreaNodeData {
  ENGINE_RECORD(GetPointFromSuspectAreaNodeData)
  core::UniqueId PointPropertyId;
  ai::AreaSelectionType AreaSelectionType = ai::AreaSelectionType::Dangerous;
};

// Somewhere in the area, and until the node starts anew always at the same place of it.
class GetPointFromSuspectAreaNode final
    : public AgentNode<GetPointFromSuspectAreaNode, GetPointFromSuspectAreaNodeData> {
 public:
  ENGINE_TYPE(GetPointFromSuspectAreaNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  core::Vector3Property* _point = nullptr;
  float _angleFactor = 0;
  float _distanceFactor = 0;
};

struct UpdateSuspectAreasNodeData {
  ENGINE_RECORD(UpdateSuspectAreasNodeData)
  core::BlackboardPropertyParam<core::BooleanProperty> CleanupSuspectAreaWhenInvestigatedOnlyParam;
};

// Forgets areas that were investigated, and unless it is told not to also old ones and those that the bot is in.
class UpdateSuspectAreasNode final : public AgentNode<UpdateSuspectAreasNode, UpdateSuspectAreasNodeData> {
 public:
  ENGINE_TYPE(UpdateSuspectAreasNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::BooleanProperty* _cleanupSuspectAreaWhenInvestigatedOnly = nullptr;
};

struct SetSuspectAreaInvestigatedNodeData {
  ENGINE_RECORD(SetSuspectAreaInvestigatedNodeData)

  enum class InvestigatedAreas : int32_t { ByPosition = 0, Dangerous = 1, Latest = 2 };
  friend void Describe(engine::TypeBuilder<InvestigatedAreas>& t);

  InvestigatedAreas SelectionType = InvestigatedAreas::ByPosition;
  // For ByPosition: all areas that a circle of that radius touches, seen from above.
  core::UniqueId PointPropertyId;
  core::BlackboardPropertyParam<core::FloatProperty> AffectRadiusParam;  // may be left out
};

class SetSuspectAreaInvestigatedNode final
    : public AgentNode<SetSuspectAreaInvestigatedNode, SetSuspectAreaInvestigatedNodeData> {
 public:
  ENGINE_TYPE(SetSuspectAreaInvestigatedNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void DisableAreasAt(engine::Vec3 point) const;

  const core::Vector3Property* _point = nullptr;
  const core::FloatProperty* _radius = nullptr;
};

}  // namespace ai
