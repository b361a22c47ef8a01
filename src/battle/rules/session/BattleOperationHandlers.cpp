/*
 * Carries out two operations that clients send: one kills the sender's own character, the other
 * writes config variables. Each handler checks the sender first, and a sender that fails the check
 * leads to a log entry and no change. The kill isn't done here: the handler marks the player as
 * leaving and puts a DamageEvent into the world. Config variables are filtered by flag before they
 * are loaded.
 */
#include "battle/rules/session/BattleOperationHandlers.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DamageEvent.h"
#include "core/config/ConfigVarManager.h"
#include "core/random/RandomUtils.h"
#include "engine/base/Random.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "net/time/GameTime.h"

namespace battle {

namespace {

const engine::Logger kSelfKillLog = engine::Logger::Get("ApplySelfKillHandler");
const engine::Logger kConfigVarsLog = engine::Logger::Get("UpdateConfigVarsMessageHandler");

// Null until RegisterConfigVars has run. IsEnabled dereferences it, so registration has to come
// first.
core::ConfigVar* _processConfigVarsFromClients;

}  // namespace

void ApplySelfKillHandler::HandleOperation(const ApplySelfKill&, const core::ConnectionIdPtr& sender) {
  const std::optional<int32_t> playerId = _battleSession.FindPlayerIdByConnectionId(sender);
  if (!playerId) return kSelfKillLog.Error("Operation sender is not recognized");
  const engine::Entity character = _battleSession.GetPlayerEntity(*playerId);
  if (!character) return;
  // The mark is set before the damage exists, so code that reacts to the death can already ask
  // IsPlayerLeaveSession. A player without a character has returned above and isn't marked.
  _battleSession.SetPlayerLeaveSessionWithSelfKill(*playerId);

  DamageEvent damage{
      .Target = character,
      .Assaulter = character,
      .RandomSeed = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks()).NextUInt(),
      .Tick = net::GlobalGameTimeProvider(_world).GetGameTime().Tick};
  damage.DamageData.InstantKill = true;
  damage.DamageData.IsMeleeDamage = true;
  damage.DamageData.IgnoreArmor = true;
  damage.DamageData.Damage = 1;
  _world.Create(std::move(damage));
}

void UpdateConfigVarsMessageHandler::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_processConfigVarsFromClients,
                         {"game.process_cvar_from_clients", "false", "Process cvar received from clients"});
}

bool UpdateConfigVarsMessageHandler::IsEnabled() {
  return _processConfigVarsFromClients->BoolValue();
}

void UpdateConfigVarsMessageHandler::HandleOperation(const UpdateConfigVarsMessage& operation,
                                                     const core::ConnectionIdPtr& sender) {
  if (!_isAllowed(sender)) return kConfigVarsLog.Error("Config variables from somebody who isn't in the session");
  core::ConfigVarManager::Pairs allowed;
  for (const auto& [name, value] : operation.ConfigVars) {
    const core::ConfigVar* configVar = _configVarManager.Get(name);
    // A variable that is known here without SendToServer is left out, and the rest of the message
    // still applies.
    if (!configVar || configVar->Has(core::ConfigVar::Flag::SendToServer)) allowed.Set(name, value);
  }
  _configVarManager.Load(allowed);
}

}  // namespace battle
