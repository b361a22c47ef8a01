/*
 * Registers the JSON fields of the mission contracts, with one Describe for each request or
 * response that has fields of its own.
 */
#include "meta/api/GlobalMapApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetInitialInformationResponse::Describe(engine::TypeBuilder<GetInitialInformationResponse>& t) {
  // AbstractHttpResponse has no description of its own, so BaseHttpResponse is named directly.
  // Without this line ErrorInfo wouldn't be among the described fields.
  t.Base<BaseHttpResponse>();
  t.Field("MissionTemplates", &GetInitialInformationResponse::MissionTemplates);
  t.Field("BotEquipments", &GetInitialInformationResponse::BotEquipments);
}

void GetMissionsResponse::Describe(engine::TypeBuilder<GetMissionsResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Missions", &GetMissionsResponse::Missions);
}

void StartMissionRequest::Describe(engine::TypeBuilder<StartMissionRequest>& t) {
  t.Field("MissionId", &StartMissionRequest::MissionId);
  t.Field("UseAlternativePrice", &StartMissionRequest::UseAlternativePrice);
}

void StartMissionResponse::Describe(engine::TypeBuilder<StartMissionResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("StartedMission", &StartMissionResponse::StartedMission);
}

void DeleteMissionRequest::Describe(engine::TypeBuilder<DeleteMissionRequest>& t) {
  t.Field("MissionId", &DeleteMissionRequest::MissionId);
}

}  // namespace meta
