#pragma once

namespace engine {
class ScopeBuilder;
}

namespace battle {

// What keeps the items of a session going, in the scope of the server that decides about them. The scope has the
// BattleSession, the core::EventManager, the core::OperationProcessor and the IBattleSessionConfiguration.
void AddRaidItemServices(engine::ScopeBuilder& builder);
void AddShelterItemServices(engine::ScopeBuilder& builder);

// Takes off what breaks, without letting it fall into the world. For the clients of a raid, whose scope has the
// BattleSession and the core::EventManager.
void AddClientRaidItemServices(engine::ScopeBuilder& builder);

}  // namespace battle
