#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Types.h"
#include "items/data/AiGlobalSettings.h"

namespace ai {

// A requested path. It belongs to the caller until Release is called; don't use it afterwards.
struct NavmeshPath {
  enum class RequestState : int32_t { Queued = 0, Ready = 1, Error = 2 };
  struct QueryFilter {
    items::NavmeshLayers AreaMask = items::NavmeshLayers::AllAreas;
    int32_t AgentTypeId = 0;
  };

  std::vector<engine::Vec3> Corners;  // set when the path is ready; from source to target
  engine::Vec3 SourcePosition;
  engine::Vec3 TargetPosition;
  QueryFilter NavmeshFilter;
  bool IsBusy = false;  // a caller uses the path
  RequestState State = RequestState::Queued;
  int32_t FailedSearches = 0;

  bool IsCompleted() const { return State != RequestState::Queued; }
  bool IsValid() const { return Corners.size() > 1; }
  void Release() { IsBusy = false; }
  void SetState(RequestState state) { State = state; }
  void InitializeFrom(engine::Vec3 source, engine::Vec3 target, QueryFilter filter) {
    SourcePosition = source;
    TargetPosition = target;
    NavmeshFilter = filter;
    State = RequestState::Queued;
    FailedSearches = 0;
    IsBusy = true;
  }
};

}  // namespace ai
