#include "meta/api/GlobalMapApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetInitialInformationResponse::Describe(engine::TypeBuilder<GetInitialInformationResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("BotEquipments", &GetInitialInformationResponse::BotEquipments);
}

void StartMissionRequest::Describe(engine::TypeBuilder<StartMissionRequest>& t) {
  t.Field("MissionId", &StartMissionRequest::MissionId);
  t.Field("UseAlternativePrice", &StartMissionRequest::UseAlternativePrice);
}

void DeleteMissionRequest::Describe(engine::TypeBuilder<DeleteMissionRequest>& t) {
  t.Field("MissionId", &DeleteMissionRequest::MissionId);
}

}  // namespace meta
