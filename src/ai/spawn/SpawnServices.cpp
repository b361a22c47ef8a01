/*
 * Registers the bot name factory and the spawn point manager with a scope builder, the latter
 * through a factory function that gathers its many dependencies.
 */
#include "ai/spawn/SpawnServices.h"

#include "ai/spawn/BotNameFactory.h"
#include "ai/spawn/BotSpawnPointManager.h"
#include "battle/rules/session/BattleSession.h"
#include "engine/scope/ScopeBuilder.h"

namespace ai {

void AddBotSpawning(engine::ScopeBuilder& builder) {
  builder.Single<BotNameFactory>();
  // Everything is resolved from the scope handed to the function, so the repositories and the
  // session must be obtainable there. The items manager is taken from the session, and the weight
  // modifiers are derived from the random criteria settings.
  builder.Make<BotSpawnPointManager>([](engine::Scope& scope) {
    return std::make_unique<BotSpawnPointManager>(
        scope.Get<IBotSpawnPointDataRepository>(), scope.Get<IBotPresetDataRepository>(),
        BotEquipmentSources{
            .EquipmentPresets = scope.Get<IBotEquipmentPresetDataRepository>(),
            .ItemPresets = scope.Get<items::IItemPresetDataRepository>(),
            .ItemTemplates = scope.Get<items::IItemTemplatesRepository>(),
            .Parameters = scope.Get<items::IUnclassifiedGameParametersDataRepository>(),
            .EquipmentSettings = scope.Get<items::IEquipmentSettingsRepository>(),
            .ItemsManager = scope.Get<battle::BattleSession>().ItemsManager(),
            .WeightModifiers = items::GetWeightModifiers(scope.Get<IBotRandomByCriteriaSettingsDataRepository>())},
        scope.Get<IAISettingsDataRepository>(), scope.Get<items::IGameplayConstantsDataRepository>());
  });
}

}  // namespace ai
