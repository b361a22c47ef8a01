#pragma once

#include "meta/account/AccountContext.h"
#include "net/PlayType.h"

namespace engine {
class Scope;
class ScopeBuilder;
}  // namespace engine

namespace app {

// Adds the meta server for offline play, which all game loops of the process share. Does nothing in online play.
void RegisterOfflineMetaServer(engine::ScopeBuilder& b, net::PlayType playType);

// Connects the scope of a game loop to the meta services: over the network, or to the meta server in this process, as
// the configuration says.
void RegisterMetaServerApi(engine::ScopeBuilder& b, bool isSessionServer);

// False if online play isn't set up: the login service and the auth service both need an address in the configuration
// to which secrets can be sent.
bool CanLogIn();

// For battle servers. Throws if online play isn't set up: a key is missing in the configuration.
void CheckServerKeys();

// Adds the other meta services of clients: for the login, for the delay to each region, and for matchmaking.
void RegisterClientMetaServices(engine::ScopeBuilder& b);

// The design data that account contexts need.
meta::AccountContext::Repositories GetAccountRepositories(engine::Scope& scope);

}  // namespace app
