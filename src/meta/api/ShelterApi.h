/*
 * Contracts for entering the shelter and for reading or building its modules. One request fetches
 * the data for the entry in a single answer; the others fetch a part: the shelter, the module at
 * one foundation or the inventory's pages. Starting to build a module also takes a foundation's id
 * and answers with the module. Requests and responses refer to each other through their template
 * arguments, so a sender can tell the answer's type from the request.
 */
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/mailbox/Mailbox.h"
#include "meta/account/AccountDto.h"
#include "meta/api/HttpContracts.h"
#include "meta/payments/PaymentServiceConfigurationData.h"
#include "meta/state/AccountNotifications.h"
#include "meta/state/AccountQuests.h"
#include "meta/state/CraftBench.h"
#include "meta/state/ShopDto.h"

namespace meta {

namespace Routes::Meta {
inline constexpr std::string_view kGetAllDataForShelter = "shelter/get-all-data-for-shelter";
inline constexpr std::string_view kGetShelterModules = "shelter/get-shelter-modules";
inline constexpr std::string_view kGetShelterModule = "shelter/get-shelter-module";
inline constexpr std::string_view kStartBuildShelterModule = "shelter/start-build-shelter-module";
inline constexpr std::string_view kGetInventoryConfigurationUpdate = "inventory/get-inventory-configuration-update";
}  // namespace Routes::Meta

// Requests all data that a client needs to enter the shelter.
struct GetAllDataForShelterApi {
  // Where a member has the name of its type, the type is written with its namespace, as in
  // meta::AccountDto; without it the name would change its meaning inside the struct.
  struct Result {
    ENGINE_RECORD(Result)
    meta::AccountDto AccountDto;
    items::ItemWithContainerDto ShelterDto;
    items::EquipmentDtoResult EquipmentDto;
    items::InventoryDto InventoryDto;
    // Optional, so no list can be told from an empty list; test it before use.
    std::optional<std::vector<core::UniqueId>> MoveItemsToInventoryAfterSessionIds;
    std::vector<ShopDto> Shops;
    std::optional<items::MailboxDto> MailboxDto;
    meta::AccountQuests AccountQuests;
    AccountNotifications Notifications;
    std::vector<CraftBenchDto> BenchesInProgress;
    std::vector<PaymentServiceConfigurationData> PaymentServiceConfigurations;
  };
  // Declared first, since Request needs the name as a template argument, while Response can be
  // defined only after Request.
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Meta::kGetAllDataForShelter> {};
  // Result is empty in an answer that was only created, for instance by CreateErrorResponse, so
  // check it before reading.
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    std::optional<GetAllDataForShelterApi::Result> Result;
  };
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
// Unlike the optional results, ShelterModuleDto exists even in an error answer, where nothing has
// filled it; only ErrorInfo tells the difference.
struct GetShelterModuleResponse : AbstractHttpResponse<GetShelterModuleRequest> {
  ENGINE_TYPE(GetShelterModuleResponse)
  items::ItemWithContainerDto ShelterModuleDto;
};

// The inventory's pages, some of which come with modules. The answer lacks what lies in them.
struct GetInventoryConfigurationUpdateRequest : AbstractHttpRequest<struct GetInventoryConfigurationUpdateResponse,
                                                                    Routes::Meta::kGetInventoryConfigurationUpdate> {};
struct GetInventoryConfigurationUpdateResponse : AbstractHttpResponse<GetInventoryConfigurationUpdateRequest> {
  ENGINE_TYPE(GetInventoryConfigurationUpdateResponse)
  items::InventoryDto Inventory;
};

struct StartBuildShelterModuleResultDto {
  ENGINE_RECORD(StartBuildShelterModuleResultDto)
  items::ItemWithContainerDto ShelterModuleDto;
};

struct StartBuildShelterModuleRequest
    : AbstractHttpRequest<struct StartBuildShelterModuleResponse, Routes::Meta::kStartBuildShelterModule> {
  ENGINE_TYPE(StartBuildShelterModuleRequest)
  core::UniqueId ShelterModuleFoundationId;
};
// The result is optional and stays empty in an error answer. Its type needs the prefix meta
// because the member has the same name.
struct StartBuildShelterModuleResponse : AbstractHttpResponse<StartBuildShelterModuleRequest> {
  ENGINE_TYPE(StartBuildShelterModuleResponse)
  std::optional<meta::StartBuildShelterModuleResultDto> StartBuildShelterModuleResultDto;
};

}  // namespace meta
