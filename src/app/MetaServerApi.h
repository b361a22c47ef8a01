#pragma once

#include "meta/account/AccountContext.h"
#include "net/PlayType.h"

namespace engine {
class Scope;
class ScopeBuilder;
}  // namespace engine

namespace app {

// Adds the meta server of play without a network, which all game loops of the process share. Nothing in online play.
void RegisterOfflineMetaServer(engine::ScopeBuilder& b, net::PlayType playType);

// Gives the scope of a game loop its way to the meta services: over the network, or to the meta server in this process,
// as the configuration wants it.
void RegisterMetaServerApi(engine::ScopeBuilder& b, bool isSessionServer);

// What clients need beside it: who the player is, how far the regions are, and where there is a raid.
void RegisterClientMetaServices(engine::ScopeBuilder& b);

// The design data that account contexts need.
meta::AccountContext::Repositories GetAccountRepositories(engine::Scope& scope);

}  // namespace app
