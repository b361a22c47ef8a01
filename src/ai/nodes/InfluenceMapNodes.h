#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that tell the influence map of a bot's threats, and ask it for good places (InfluenceMaps.h).
namespace ai {

void Describe(engine::TypeBuilder<InfluenceMapMarkerType>& t);
void Describe(engine::TypeBuilder<InfluenceMapPointType>& t);

struct CalculateInfluenceMapNodeData {
  ENGINE_RECORD(CalculateInfluenceMapNodeData)

  // A threat that only this question is about.
  struct AdditionalInfluenceMapMarkerData {
    ENGINE_RECORD(AdditionalInfluenceMapMarkerData)
    core::UniqueId PointPropertyId;  // on the ground
    InfluenceMapMarkerType MarkerType = InfluenceMapMarkerType::EnemyCharacter;
    float Height = 0;  // of its eyes above that
  };

  core::UniqueId InfluenceMapPositionPropertyId;  // around which the place is sought
  core::UniqueId InfluenceMapDirectionPropertyId;
  core::UniqueId InfluenceMapFocusPointPropertyId;  // empty: none
  // How high a cover has to be: that share of the height of the bot's eyes, or for 0 the parameter, or their height.
  float CoverHeightMultiplier = 0;
  core::BlackboardPropertyParam<core::FloatProperty> CoverMinHeightParam;
  InfluenceMapPointType PointType = InfluenceMapPointType::Undefined;
  bool AllowThroughDoor = false;
  bool IgnoreGuardArea = false;
  bool ApplyInfluenceMapPath = false;  // makes the answer the way that the bot walks
  std::vector<AdditionalInfluenceMapMarkerData> AdditionalInfluenceMapMarkers;
};

// Finds a way to the best place of a kind, which takes some turns. Fails when there is none.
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
  std::vector<const core::Vector3Property*> _additionalMarkers;  // as in the data
  std::shared_ptr<InfluenceMapRequest> _influenceMapRequest;
};

struct GetPointFromInfluenceMapNodeData {
  ENGINE_RECORD(GetPointFromInfluenceMapNodeData)

  enum class NavmeshPathPointType : int32_t { FirstPoint = 0, LastPoint = 1, NextPoint = 2 };
  friend void Describe(engine::TypeBuilder<NavmeshPathPointType>& t);

  core::UniqueId PointPropertyId;
  NavmeshPathPointType PointType = NavmeshPathPointType::FirstPoint;
};

// Of the way that was found.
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
  float ExpirationDuration = 0;  // seconds; an older one is none. 0: no limit
};

// Where a threat was when it was last noted.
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

// --- The threats

struct UpdateInfluenceMapInformationNodeData {
  ENGINE_RECORD(UpdateInfluenceMapInformationNodeData)
  float LifetimeDuration = 0;  // seconds that the map remembers a threat
};

// What the three have in common.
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

// Who hit the bot in this turn.
class UpdateInfluenceMapImpactsInformationNode final : public MarkerNode<UpdateInfluenceMapImpactsInformationNode> {
 public:
  ENGINE_TYPE(UpdateInfluenceMapImpactsInformationNode)

 protected:
  core::NodeState OnUpdate() override;
};

}  // namespace ai
