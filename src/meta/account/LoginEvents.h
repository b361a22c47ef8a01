#pragma once

#include <string>

#include "core/events/GameEventArgs.h"
#include "core/prefs/AccountPreferences.h"

// What happens around a client's login.
namespace meta {

// The client has been logged out: whatever it shows makes way for a new login.
class RequestReloginEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestReloginEventArgs)
};

// The player wants this account to be linked.
class ConnectExternalLoginProviderClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ConnectExternalLoginProviderClickedEventArgs)
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;
};

// It is linked for the first time, which the meta server has to be told.
class FirstLinkToExternalLoginProviderOnClientEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(FirstLinkToExternalLoginProviderOnClientEventArgs)
  std::string EntityToken;  // of the login with the new identity
};

// The player wants to begin anew, and has confirmed it.
class ResetAccountClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ResetAccountClickedEventArgs)
};

}  // namespace meta
