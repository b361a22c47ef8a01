/*
 * Registers the fields of the shelter messages with the type system, each under the name of its
 * member. Responses name BaseHttpResponse as their base first, whereas requests and the two result
 * records register only their own fields. Requests without fields, such as
 * GetShelterModulesRequest, have no Describe.
 */
#include "meta/api/ShelterApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// A member added to Result needs its own line here, since fields are registered one by one.
void GetAllDataForShelterApi::Result::Describe(engine::TypeBuilder<Result>& t) {
  t.Field("AccountDto", &Result::AccountDto);
  t.Field("ShelterDto", &Result::ShelterDto);
  t.Field("EquipmentDto", &Result::EquipmentDto);
  t.Field("InventoryDto", &Result::InventoryDto);
  t.Field("MoveItemsToInventoryAfterSessionIds", &Result::MoveItemsToInventoryAfterSessionIds);
  t.Field("Shops", &Result::Shops);
  t.Field("MailboxDto", &Result::MailboxDto);
  t.Field("AccountQuests", &Result::AccountQuests);
  t.Field("Notifications", &Result::Notifications);
  t.Field("BenchesInProgress", &Result::BenchesInProgress);
  t.Field("PaymentServiceConfigurations", &Result::PaymentServiceConfigurations);
}

void GetAllDataForShelterApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  // Within Response this name means the optional member, not the struct Result that is described
  // above.
  t.Field("Result", &Response::Result);
}

void GetShelterModulesResponse::Describe(engine::TypeBuilder<GetShelterModulesResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("ShelterDto", &GetShelterModulesResponse::ShelterDto);
}

void GetShelterModuleRequest::Describe(engine::TypeBuilder<GetShelterModuleRequest>& t) {
  t.Field("ShelterModuleFoundationId", &GetShelterModuleRequest::ShelterModuleFoundationId);
}

void GetShelterModuleResponse::Describe(engine::TypeBuilder<GetShelterModuleResponse>& t) {
  t.Base<BaseHttpResponse>();
  // The name is ShelterModuleDto here but ShelterDto in GetShelterModulesResponse, though both
  // hold an ItemWithContainerDto.
  t.Field("ShelterModuleDto", &GetShelterModuleResponse::ShelterModuleDto);
}

void GetInventoryConfigurationUpdateResponse::Describe(
    engine::TypeBuilder<GetInventoryConfigurationUpdateResponse>& t) {
  t.Base<BaseHttpResponse>();
  // The field is called Inventory, not InventoryDto as in the data for the shelter, though the
  // type is the same.
  t.Field("Inventory", &GetInventoryConfigurationUpdateResponse::Inventory);
}

void StartBuildShelterModuleRequest::Describe(engine::TypeBuilder<StartBuildShelterModuleRequest>& t) {
  t.Field("ShelterModuleFoundationId", &StartBuildShelterModuleRequest::ShelterModuleFoundationId);
}

void StartBuildShelterModuleResultDto::Describe(engine::TypeBuilder<StartBuildShelterModuleResultDto>& t) {
  t.Field("ShelterModuleDto", &StartBuildShelterModuleResultDto::ShelterModuleDto);
}

void StartBuildShelterModuleResponse::Describe(engine::TypeBuilder<StartBuildShelterModuleResponse>& t) {
  t.Base<BaseHttpResponse>();
  // The result is nested: the module lies in this field, under ShelterModuleDto.
  t.Field("StartBuildShelterModuleResultDto", &StartBuildShelterModuleResponse::StartBuildShelterModuleResultDto);
}

}  // namespace meta
