/*
 * Holds the outcome of a login: the result, if there is one, together with an account id.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"

namespace net {

// Numbered by position from 0 to 6, so a value put in the middle shifts those after it.
enum class LoginStatus : int32_t {
  Success,
  ClientOutdated,
  ClosedBetaTestEnded,
  Maintenance,
  SuccessUpdateAvailable,
  UnknownError,
  ContentUpdateRequired
};
void Describe(engine::TypeBuilder<LoginStatus>& t);

struct LoginResult {
  std::string Token;  // the client's only credential: never logged
  engine::UtcTime LoggedIdAtUtc;
  LoginStatus Status = LoginStatus::Success;
  std::optional<engine::UtcTime> MaintenanceWillBeStartedAtUtc;
  std::optional<engine::UtcTime> MaintenanceWillBeDoneAtUtc;

  // Status starts as Success, so this is true for an untouched result too.
  bool IsLoggedIn() const { return Status == LoginStatus::Success || Status == LoginStatus::SuccessUpdateAvailable; }
};

struct LoginResponse {
  std::optional<net::LoginResult> LoginResult;  // none when nobody answered
  core::UniqueId AccountId;
};

}  // namespace net
