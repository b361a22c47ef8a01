/*
 * Registers the item services of a session in a scope, in three sets: raid server, shelter and
 * raid client. The small helpers hold what the sets share, and the flag `authoritative` tells the
 * break handler which side it is on. Only the raid server gets the flag as true, together with the
 * services that track container versions and send item updates.
 */
#include "battle/rules/items/ItemServices.h"

#include "battle/rules/items/ContainerVersionManager.h"
#include "battle/rules/items/ItemUpdates.h"
#include "battle/rules/items/SessionItemsConditionManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "core/events/EventManager.h"
#include "core/time/SparseUpdateManager.h"
#include "core/wire/OperationProcessor.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/operations/processing/ProcessRunner.h"
#include "items/operations/repair/ItemBreakHandler.h"

namespace battle {

static void AddBreakHandler(engine::ScopeBuilder& builder, bool authoritative) {
  builder
      .Make<items::ItemBreakHandler>([authoritative](engine::Scope& scope) {
        // Made by hand because the operation context comes out of the BattleSession and the flag
        // is no service. The flag is captured by value, since the factory can run after this
        // function has returned.
        return std::make_unique<items::ItemBreakHandler>(
            scope.Get<core::EventManager>(), scope.Get<BattleSession>().ItemsOperationContext(), authoritative);
      })
      .EntryPoint();
}

// Wear brings the break handler along, so a set that calls this must not call AddBreakHandler too.
static void AddWear(engine::ScopeBuilder& builder, bool authoritative) {
  builder.Single<SessionItemsConditionManager, IBattleSessionConfiguration, BattleSession, core::EventManager>()
      .As<IItemsConditionManager>();
  AddBreakHandler(builder, authoritative);
}

static void AddProcessRunner(engine::ScopeBuilder& builder) {
  builder
      .Make<items::ProcessRunner>([](engine::Scope& scope) {
        auto& session = scope.Get<BattleSession>();
        // The runner takes both the items and the operation processor from the same session, so
        // its processes act on that session's items.
        return std::make_unique<items::ProcessRunner>(session.ItemsManager(), session.ItemsOperationProcessor());
      })
      .As<core::ISparseTickable>();
}

void AddRaidItemServices(engine::ScopeBuilder& builder) {
  AddWear(builder, true);
  AddProcessRunner(builder);
  core::AddSparseUpdateManager(builder);
  builder.Single<ContainerVersionManager, BattleSession, core::EventManager, core::OperationProcessor>().EntryPoint();
  builder.Single<ItemUpdatedMessageSender, BattleSession, core::EventManager, core::OperationProcessor>().EntryPoint();
}

// In the shelter items wear out, but nothing falls into the world.
void AddShelterItemServices(engine::ScopeBuilder& builder) {
  AddWear(builder, false);
}

void AddClientRaidItemServices(engine::ScopeBuilder& builder) {
  // No SessionItemsConditionManager here, only the reaction to items that break.
  AddBreakHandler(builder, false);
  AddProcessRunner(builder);
}

}  // namespace battle
