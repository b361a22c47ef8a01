#pragma once

namespace engine {
class ScopeBuilder;
}

namespace battle {

// Have a scope run the scripts of a session, for as long as it lasts. It needs the BattleSession, the
// core::EventManager and the repositories.

// Where the session is decided: on a battle server and in the shelter.
void AddServerScripting(engine::ScopeBuilder& builder);
// On clients, which only see the blackboards.
void AddClientScripting(engine::ScopeBuilder& builder);

}  // namespace battle
