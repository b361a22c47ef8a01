#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that add threats to a bot's influence map, and request good positions (InfluenceMaps.h).
namespace ai {

void Describe(engine::TypeBuilder<InfluenceMapMarkerType>& t);
void Describe(engine::TypeBuilder<InfluenceMapPointType>& t);

struct CalculateInfluenceMapNodeData {
  ENGINE_RECORD(CalculateInfluenceMapNodeData)

  // A threat that is only used for this request.
  struct AdditionalInfluenceMapMarkerData {
    ENGINE_RECORD(AdditionalInfluenceMapMarkerData)
    core::UniqueId PointPropertyId;  // the threat's position on the ground
    InfluenceMapMarkerType MarkerType = InfluenceMapMarkerType::EnemyCharacter;
    float Height = 0;  // the height of the threat's eyes above the ground
  };

  core::UniqueId InfluenceMapPositionPropertyId;  // the centre of the search
  core::UniqueId InfluenceMapDirectionPropertyId;
  core::UniqueId InfluenceMapFocusPointPropertyId;  // empty: none
  // The minimum height of a cover, as a multiple of the bot's eye height. 0: CoverMinHeightParam, or the eye height.
  float CoverHeightMultiplier = 0;
  core::BlackboardPropertyParam<core::FloatProperty> CoverMinHeightParam;
  InfluenceMapPointType PointType = InfluenceMapPointType::Undefined;
  bool AllowThroughDoor = false;
  bool IgnoreGuardArea = false;
  bool ApplyInfluenceMapPath = false;  // makes the result the path on which the bot moves
  std::vector<AdditionalInfluenceMapMarkerData> AdditionalInfluenceMapMarkers;
};

// Finds a path to the best position of that type, which takes some turns. Fails when there is none.
class CalculateInfluenceMapNode final : public AgentNode<CalculateInfluenceMapNode, CalculateInfluenceMapNodeData> {
 public:
  ENGINE_TYPE(CalculateInfluenceMapNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  std::vector<InfluenceMapMarker> GetAdditionalMarkers() const;
  float GetCoverMinHeight() const;

  const core::Vector3Property* _position = nullptr;
  const core::Vector3Property* _direction = nullptr;
  const core::Vector3Property* _focusPoint = nullptr;
  const core::FloatProperty* _coverMinHeight = nullptr;
  std::vector<const core::Vector3Property*> _additionalMarkers;  // in the order of the data
  std::shared_ptr<InfluenceMapRequest> _influenceMapRequest;
};

struct GetPointFromInfluenceMapNodeData {
  ENGINE_RECORD(GetPointFromInfluenceMapNodeData)

  enum class NavmeshPathPointType : int32_t { FirstPoint = 0, LastPoint = 1, NextPoint = 2 };
  friend void Describe(engine::TypeBuilder<NavmeshPathPointType>& t);

  core::UniqueId PointPropertyId;
  NavmeshPathPointType PointType = NavmeshPathPointType::FirstPoint;
};

// Returns a point of the path that CalculateInfluenceMapNode has found.
class GetPointFromInfluenceMapNode final
    : public AgentNode<GetPointFromInfluenceMapNode, GetPointFromInfluenceMapNodeData> {
 public:
  ENGINE_TYPE(GetPointFromInfluenceMapNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::Vector3Property* _point = nullptr;
};

struct GetPointFromInfluenceMarkerNodeData {
  ENGINE_RECORD(GetPointFromInfluenceMarkerNodeData)

  enum class InfluenceMarkerType : int32_t { Latest = 0, Oldest = 1 };
  friend void Describe(engine::TypeBuilder<InfluenceMarkerType>& t);
  enum class InfluenceMarkerPositionType : int32_t { Ground = 0, Upper = 1 };
  friend void Describe(engine::TypeBuilder<InfluenceMarkerPositionType>& t);

  core::UniqueId PointPropertyId;
  InfluenceMarkerType MarkerType = InfluenceMarkerType::Latest;
  InfluenceMarkerPositionType MarkerPositionType = InfluenceMarkerPositionType::Ground;
  float ExpirationDuration = 0;  // the maximum age of the marker in seconds. 0: no limit
};

// The last known position of a threat.
class GetPointFromInfluenceMarkerNode final
    : public AgentNode<GetPointFromInfluenceMarkerNode, GetPointFromInfluenceMarkerNodeData> {
 public:
  ENGINE_TYPE(GetPointFromInfluenceMarkerNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::Vector3Property* _point = nullptr;
};

// --- Nodes that add threats

struct UpdateInfluenceMapInformationNodeData {
  ENGINE_RECORD(UpdateInfluenceMapInformationNodeData)
  float LifetimeDuration = 0;  // seconds until the map forgets a threat
};

// The base of the nodes that add threats.
class AbstractMarkerNode : public AbstractNodeWithAgent {
 public:
  ENGINE_TYPE(AbstractMarkerNode)

 protected:
  void SetMarker(engine::Entity entity, InfluenceMapMarkerType type, engine::Vec3 ground, engine::Vec3 upper,
                 float lifetime);
};

template <class Derived>
using MarkerNode = core::ScriptNode<Derived, UpdateInfluenceMapInformationNodeData, AbstractMarkerNode>;

class UpdateInfluenceMapEnemiesInformationNode final : public MarkerNode<UpdateInfluenceMapEnemiesInformationNode> {
 public:
  ENGINE_TYPE(UpdateInfluenceMapEnemiesInformationNode)

 protected:
  core::NodeState OnUpdate() override;
};

class UpdateInfluenceMapGrenadesInformationNode final : public MarkerNode<UpdateInfluenceMapGrenadesInformationNode> {
 public:
  ENGINE_TYPE(UpdateInfluenceMapGrenadesInformationNode)

 protected:
  core::NodeState OnUpdate() override;
};

// Adds the characters who have hit the bot in this turn.
class UpdateInfluenceMapImpactsInformationNode final : public MarkerNode<UpdateInfluenceMapImpactsInformationNode> {
 public:
  ENGINE_TYPE(UpdateInfluenceMapImpactsInformationNode)

 protected:
  core::NodeState OnUpdate() override;
};

}  // namespace ai
