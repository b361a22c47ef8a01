/*
 * Pairs each route with a request and its response, so that code holding a request type can find
 * the type of the answer through Response. Templates and missions come back in responses, while
 * starting and deleting send only an id and, for a start, the choice of price. A refusal arrives
 * as ErrorInfo in the response.
 */
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "meta/api/HttpContracts.h"
#include "meta/missions/MissionDto.h"
#include "meta/missions/MissionTemplateData.h"

// Requests for the missions of the global map.
namespace meta {

namespace Routes::Meta {
// AbstractHttpRequest takes a route by reference, so each one has to be a named constant with
// static storage; a string literal in its place wouldn't compile.
inline constexpr std::string_view kGetInitialInformation = "global-map/get-initial-information";
inline constexpr std::string_view kGetMissions = "global-map/get-missions";
inline constexpr std::string_view kStartMission = "global-map/start-mission";
inline constexpr std::string_view kDeleteMission = "global-map/delete-mission";
}  // namespace Routes::Meta

struct GetInitialInformationRequest
    : AbstractHttpRequest<struct GetInitialInformationResponse, Routes::Meta::kGetInitialInformation> {};
struct GetInitialInformationResponse : AbstractHttpResponse<GetInitialInformationRequest> {
  ENGINE_TYPE(GetInitialInformationResponse)
  std::vector<MissionTemplateData> MissionTemplates;
  std::vector<items::EquipmentDto> BotEquipments;
};

struct GetMissionsRequest : AbstractHttpRequest<struct GetMissionsResponse, Routes::Meta::kGetMissions> {};
struct GetMissionsResponse : AbstractHttpResponse<GetMissionsRequest> {
  ENGINE_TYPE(GetMissionsResponse)
  GetMissionsResultDto Missions;
};

struct StartMissionRequest : AbstractHttpRequest<struct StartMissionResponse, Routes::Meta::kStartMission> {
  ENGINE_TYPE(StartMissionRequest)
  core::UniqueId MissionId;
  bool UseAlternativePrice = false;
};
// StartedMission can be empty, so after ErrorInfo the optional needs its own check before it is
// read.
struct StartMissionResponse : AbstractHttpResponse<StartMissionRequest> {
  ENGINE_TYPE(StartMissionResponse)
  std::optional<MissionDto> StartedMission;
};

struct DeleteMissionRequest : AbstractHttpRequest<struct DeleteMissionResponse, Routes::Meta::kDeleteMission> {
  ENGINE_TYPE(DeleteMissionRequest)
  core::UniqueId MissionId;
};
// Has no fields beyond ErrorInfo, so the absence of an error is the only sign that the deletion
// succeeded.
struct DeleteMissionResponse : AbstractHttpResponse<DeleteMissionRequest> {};

}  // namespace meta
