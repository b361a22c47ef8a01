#pragma once

namespace engine {
class ScopeBuilder;
}

namespace battle {

// Add the service that runs a session's scripts to a scope. The scope needs the BattleSession, the core::EventManager
// and the repositories.

// For battle servers and the shelter, where the session is decided.
void AddServerScripting(engine::ScopeBuilder& builder);
// For clients, which run no scripts.
void AddClientScripting(engine::ScopeBuilder& builder);

}  // namespace battle
