#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes about the places where a bot suspects an enemy (SuspectAreas.h).
namespace ai {

struct AddSuspectAreaNodeData {
  ENGINE_RECORD(AddSuspectAreaNodeData)
  core::UniqueId PositionPropertyId;  // the centre of the area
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

// Returns a random point in the area. It stays at the same place of the area until the node restarts.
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

// Removes investigated areas, and unless disabled also expired areas and those where the bot is.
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
  // For ByPosition: selects all areas that a circle with that radius touches, ignoring the height.
  core::UniqueId PointPropertyId;
  core::BlackboardPropertyParam<core::FloatProperty> AffectRadiusParam;  // optional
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
