#pragma once

namespace engine {
class ScopeBuilder;
}

namespace battle {

// Add the services that handle a session's items to the scope of the server that decides about them. The scope has the
// BattleSession, the core::EventManager, the core::OperationProcessor and the IBattleSessionConfiguration.
void AddRaidItemServices(engine::ScopeBuilder& builder);
void AddShelterItemServices(engine::ScopeBuilder& builder);

// For the clients of a raid: removes items that break, without dropping them into the world, and counts down the
// processes of items. The results of both come from the server. The scope has the BattleSession and the
// core::EventManager.
void AddClientRaidItemServices(engine::ScopeBuilder& builder);

}  // namespace battle
