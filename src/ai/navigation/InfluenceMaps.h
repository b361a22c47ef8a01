#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "battle/rules/bots/IAIAgentsManager.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

// Requests of bots for a good position near them: for shooting, hiding or walking.
namespace ai {

class AIAgent;

enum class InfluenceMapMarkerType : int32_t { EnemyCharacter = 0, GrenadeThreat = 1 };

// A threat that a bot knows of.
struct InfluenceMapMarker {
  InfluenceMapMarkerType MarkerType = InfluenceMapMarkerType::EnemyCharacter;
  engine::Entity MarkerEntity;  // null for markers of scripts
  engine::Vec3 GroundPosition;  // the threat's position on the ground
  engine::Vec3 UpperPosition;   // the threat's eyes
  uint32_t TickCreated = 0;
  uint32_t TickExpired = 0;
};

enum class InfluenceMapPointType : int32_t {
  Undefined = 0,
  ShootingPosition = 1,
  AmbushPosition = 2,
  CoverForFightPosition = 3,
  RandomPosition = 4,
  CoverForFleePosition = 5,
  CoverForSniperPosition = 6,
  HideoutPosition = 7
};

// The path to the best point. Each bot has one.
class InfluenceMapPath {
 public:
  int32_t PointsCount() const { return static_cast<int32_t>(_pointList.size()); }
  bool IsValid() const { return !_pointList.empty(); }
  void Add(engine::Vec3 point) { _pointList.push_back(point); }
  void Insert(int32_t index, engine::Vec3 point) { _pointList.insert(_pointList.begin() + index, point); }
  void Clear() { _pointList.clear(); }
  engine::Vec3 GetPointAt(int32_t index) const { return _pointList.at(static_cast<size_t>(index)); }
  // Appends all points.
  void GetPath(std::vector<engine::Vec3>& destination) const {
    destination.insert(destination.end(), _pointList.begin(), _pointList.end());
  }

 private:
  std::vector<engine::Vec3> _pointList;
};

struct InfluenceMapRequest {
  enum class RequestState : int32_t { Queued = 0, Ready = 1, Error = 2, Aborted = 3 };

  ai::AIAgent* AiAgent = nullptr;
  ai::InfluenceMapPath* InfluenceMapPath = nullptr;  // gets the result
  std::vector<InfluenceMapMarker> AdditionalMarkers;
  InfluenceMapPointType PointType = InfluenceMapPointType::Undefined;
  engine::Vec3 Position;
  engine::Vec3 LookDirection;
  float CoverMinHeight = 0;
  bool AllowDoorOpening = false;
  bool IgnoreGuardArea = false;
  engine::Vec3 FocusPoint;
  uint32_t TickRequested = 0;
  RequestState State = RequestState::Queued;

  bool IsCompleted() const { return State != RequestState::Queued; }
  void SetState(RequestState state) { State = state; }
};

class IInfluenceMapManager : public battle::IInfluenceMapManager {
 public:
  // Returns the running request if the path still waits for one.
  virtual std::shared_ptr<InfluenceMapRequest> CalculateInfluenceMap(
      AIAgent& aiAgent, InfluenceMapPath& influenceMapPath, std::vector<InfluenceMapMarker> additionalMarkers,
      InfluenceMapPointType pointType, engine::Vec3 position, engine::Vec3 lookDirection, float coverMinHeight,
      bool allowDoorOpening, bool ignoreGuardArea, engine::Vec3 focusPoint) = 0;
  virtual void AbortCalculation(const InfluenceMapPath& influenceMapPath) = 0;
  // Call it once a tick, after the bots: handles one request at most.
  virtual void Update() = 0;
  virtual void RemoveInfluenceMapForEntity(engine::Entity entity) = 0;
};

}  // namespace ai
