#pragma once

#include <string>

#include "core/events/GameEventArgs.h"
#include "core/prefs/AccountPreferences.h"

// Events about a client's login.
namespace meta {

// The client was logged out: the current screens are replaced by a new login.
class RequestReloginEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestReloginEventArgs)
};

// The player wants to link the account to that login provider.
class ConnectExternalLoginProviderClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ConnectExternalLoginProviderClickedEventArgs)
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;
};

// The account was linked to a login provider for the first time. The client reports that to the meta server.
class FirstLinkToExternalLoginProviderOnClientEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(FirstLinkToExternalLoginProviderOnClientEventArgs)
  std::string EntityToken;  // from the login with that provider
};

// The player wants to start the account anew, and has confirmed it.
class ResetAccountClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ResetAccountClickedEventArgs)
};

}  // namespace meta
