#pragma once

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "meta/api/HttpContracts.h"
#include "meta/api/Routes.h"

namespace meta {

struct GetAllDataForShelterApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Meta::kGetAllDataForShelter> {};
  struct Response : AbstractHttpResponse<Request> {};
};

struct GetShelterModulesRequest
    : AbstractHttpRequest<struct GetShelterModulesResponse, Routes::Meta::kGetShelterModules> {};
struct GetShelterModulesResponse : AbstractHttpResponse<GetShelterModulesRequest> {
  ENGINE_TYPE(GetShelterModulesResponse)
  items::ItemWithContainerDto ShelterDto;
};

struct GetShelterModuleRequest : AbstractHttpRequest<struct GetShelterModuleResponse, Routes::Meta::kGetShelterModule> {
  ENGINE_TYPE(GetShelterModuleRequest)
  core::UniqueId ShelterModuleFoundationId;
};
struct GetShelterModuleResponse : AbstractHttpResponse<GetShelterModuleRequest> {
  ENGINE_TYPE(GetShelterModuleResponse)
  items::ItemWithContainerDto ShelterModuleDto;
};

struct StartBuildShelterModuleRequest
    : AbstractHttpRequest<struct StartBuildShelterModuleResponse, Routes::Meta::kStartBuildShelterModule> {
  ENGINE_TYPE(StartBuildShelterModuleRequest)
  core::UniqueId ShelterModuleFoundationId;
};
struct StartBuildShelterModuleResponse : AbstractHttpResponse<StartBuildShelterModuleRequest> {};

}  // namespace meta
