#include "meta/api/ShelterApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetShelterModulesResponse::Describe(engine::TypeBuilder<GetShelterModulesResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("ShelterDto", &GetShelterModulesResponse::ShelterDto);
}

void GetShelterModuleRequest::Describe(engine::TypeBuilder<GetShelterModuleRequest>& t) {
  t.Field("ShelterModuleFoundationId", &GetShelterModuleRequest::ShelterModuleFoundationId);
}

void GetShelterModuleResponse::Describe(engine::TypeBuilder<GetShelterModuleResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("ShelterModuleDto", &GetShelterModuleResponse::ShelterModuleDto);
}

void StartBuildShelterModuleRequest::Describe(engine::TypeBuilder<StartBuildShelterModuleRequest>& t) {
  t.Field("ShelterModuleFoundationId", &StartBuildShelterModuleRequest::ShelterModuleFoundationId);
}

}  // namespace meta
