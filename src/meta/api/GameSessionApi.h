#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "meta/api/HttpContracts.h"
#include "meta/api/Routes.h"

// What a battle server reports of its session. All of it goes through IAuthServiceSender.
namespace meta {

struct AccountConnectedToSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kAccountConnectedToSession> {
    ENGINE_TYPE(Request)
    core::UniqueId AccountId;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    bool Success = false;
  };
};

// Asks to let an account in, and for all that the battle needs of it.
struct AccountStartedSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kAccountStartedSession> {
    ENGINE_TYPE(Request)
    core::UniqueId AccountId;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    items::EquipmentDto EquipmentDto;
    std::optional<std::vector<items::ItemDto>> SessionCurrencies;
  };
};

// How the raid ended for one account.
struct AccountFinishedSessionParameter {
  ENGINE_RECORD(AccountFinishedSessionParameter)
  core::UniqueId AccountId;
  std::optional<std::vector<items::ItemDto>> LastSeenItemsStates;
  items::EquipmentDto EquipmentBeforeSession;
  items::EquipmentDto EquipmentAfterSession;
  std::vector<core::UniqueId> RemovedNotifications;
  std::string SessionId;
  std::string MapName;
  std::optional<std::vector<items::ItemDto>> SessionCurrencies;
  std::optional<std::vector<core::UniqueId>> BoughtItemIds;
};

struct AccountFinishedSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kAccountFinishedSession> {
    ENGINE_TYPE(Request)
    AccountFinishedSessionParameter Parameter;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {};
};

// Whether the player has given up a session that the connection to him was lost in.
struct CheckAccountCanceledSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kCheckAccountCanceledSession> {
    ENGINE_TYPE(Request)
    core::UniqueId AccountId;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    bool IsCancelationRequested = false;
  };
};

// After the reports of all accounts.
struct SessionFinishedApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kSessionFinished> {
    ENGINE_TYPE(Request)
    items::SessionEquipmentDto SessionEquipmentDto;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {};
};

}  // namespace meta
