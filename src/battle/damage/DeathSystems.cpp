/*
 * Turns a character whose health has run out into a dead one, once. The server picks those that
 * were hit in this update and have no health left, settles who is to blame, fills in the victim's
 * authenticator chip, hands out experience and publishes the kill. It depends on the DamageHandled
 * flag and the health that HandleDamageEventSystem leaves behind. Clients decide nothing: they
 * wait for DeathTick to arrive with HealthState. On both sides IsDeadState ends the matter, since
 * the queries leave out whoever has it.
 */
#include "battle/damage/DeathSystems.h"

#include "battle/bots/AIControllerSettings.h"
#include "battle/character/CharacterState.h"
#include "battle/damage/Health.h"
#include "battle/experience/IServerExperienceManager.h"
#include "battle/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "meta/session/SessionEvents.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

static const engine::Logger _logger = engine::Logger::Get("HandleDeathServerSystem");

// CharacterBotOwner alone makes the difference; whatever lacks it counts as Talven.
static meta::CharacterType GetCharacterType(const engine::World& world, Entity character) {
  return world.Has<CharacterBotOwner>(character) ? meta::CharacterType::Hoarder : meta::CharacterType::Talven;
}

void HandleDeathServerSystem::Describe(engine::TypeBuilder<HandleDeathServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void HandleDeathServerSystem::Place(engine::SystemPlace& p) {
  p.In("HandleDeathPhaseSystemGroup").On(engine::WorldKind::Server).NeedsServices();
  p.Requires<net::GlobalGameTime>();
}

void HandleDeathServerSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<BattleSession>();
  _serverExperienceManager = &scope.Get<IServerExperienceManager>();
  _eventManager = &scope.Get<core::EventManager>();
}

void HandleDeathServerSystem::OnCreate() {
  _characters = NewQuery().All<HealthState, DamageLastHit>().None<IsDeadState>();
}

void HandleDeathServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](Entity character) {
    HealthState& health = *world.Get<HealthState>(character);
    DamageLastHit& lastHit = *world.Get<DamageLastHit>(character);
    // No health is not enough: without a hit handled in this update the character is passed over.
    if (!lastHit.DamageHandled || health.Health > 0) return;
    health.Health = 0;
    // Clients take any value but 0 as the sign of death, see HandleDeathClientSystem.
    health.DeathTick = tick;
    // Cleared in the component before HandleDeath reads it, so that the chip, the experience and
    // the kill event agree that there is no assaulter.
    if (tick >= lastHit.TrackableDamageLastTick) {  // too long ago to be anybody's doing
      lastHit.Assaulter = {};
      lastHit.AssaultingItemId = lastHit.CartridgeTemplateId = {};
      lastHit.BodyPart = -1;
      lastHit.Distance = 0;
    }
    // A dead character must not go on with an action or interaction, nor keep an active item.
    if (auto* state = world.Get<CharacterState>(character)) {
      state->ActiveItemTemplateId = {};
      state->SetAction(CharacterBase::Action::None, tick, 0);
      state->ResetInteractionState();
    }
    // Without a player id there is nobody to report, so only the consequences for the session are
    // skipped; the character still dies.
    if (const auto* playerId = world.Get<net::PlayerId>(character)) {
      HandleDeath(character, playerId->Value, lastHit);
    } else {
      _logger.Error("Can't find PlayerId component in entity {Entity}", character.index);
    }
    // Takes the character out of this query and that of HandleDamageEventSystem, so it neither
    // dies twice nor takes further hits.
    world.Add(character, IsDeadState());
  });
}

// Carries a death into the session. The killer is looked up through the assaulter's entity, and
// without a PlayerId there its id is -1.
void HandleDeathServerSystem::HandleDeath(Entity character, int32_t victimPlayerId, const DamageLastHit& lastHit) {
  const engine::World& world = GetWorld();
  const auto* killer = world.Get<net::PlayerId>(lastHit.Assaulter);
  const int32_t killerPlayerId = killer ? killer->Value : -1;
  // Comes before the kill event, which carries the chip's id, or nothing if there is no usable
  // chip.
  const std::optional<UniqueId> chipId =
      ProcessVictimAndGetAuthenticatorChipId(victimPlayerId, killerPlayerId, lastHit);
  _battleSession->SetPlayerIsDead(victimPlayerId, true);
  // Killing oneself, as by a fall, earns nothing. A killer id of -1 differs from the victim's and
  // is passed on to the experience manager.
  if (killerPlayerId != victimPlayerId) HandleExperience(character, victimPlayerId, killerPlayerId);

  const meta::CharacterType victimType = GetCharacterType(world, character);
  const meta::CharacterType killerType = GetCharacterType(world, lastHit.Assaulter);
  _logger.Info(
      "Character has died (victimType={victimType};victimPlayerId={victimPlayerId};"
      "victimBodyPart={victimBodyPart};victimDistance={victimDistance};AssaultingItemId={AssaultingItemId};"
      "killerType={killerType};killerPlayerId={killerPlayerId})",
      victimType, victimPlayerId, lastHit.BodyPart, lastHit.Distance, lastHit.AssaultingItemId, killerType,
      killerPlayerId);
  _eventManager->Publish(meta::KillEventArgs(killerPlayerId, killerType, victimPlayerId, victimType, chipId,
                                             lastHit.AssaultingItemId, lastHit.Distance, lastHit.BodyPart));
}

// What a kill is worth depends on the victim: for a bot it is set in the AIControllerSettings of
// the entity that owns it, for a human it follows from the account's level. If neither can be
// found, an error is logged and no experience is given.
void HandleDeathServerSystem::HandleExperience(Entity character, int32_t victimPlayerId, int32_t killerPlayerId) {
  if (const auto* bot = GetWorld().Get<CharacterBotOwner>(character)) {
    if (const auto* settings = GetWorld().Get<AIControllerSettings>(bot->Value)) {
      _serverExperienceManager->HandleAIPlayerKilled(killerPlayerId, settings->ExperienceForKill);
      _logger.Info("Handle AI player killed {PlayerId}, Experience for kill {Experience}", victimPlayerId,
                   settings->ExperienceForKill);
    } else {
      _logger.Error("Can't find settings for AI player {PlayerId}", victimPlayerId);
    }
  } else if (const meta::Account* victim = _battleSession->GetPlayerAccount(victimPlayerId)) {
    _serverExperienceManager->HandleHumanPlayerKilled(killerPlayerId, victim->GetLevel());
    _logger.Info("Handle human player killed with level {Level}", victim->GetLevel());
  } else {
    _logger.Error("Can't find account for human player {PlayerId}", victimPlayerId);
  }
}

// Writes the victim, the body part hit and, if known, the killer onto the chip in the victim's
// equipment, and returns that chip's id. A missing chip is made on the spot.
std::optional<UniqueId> HandleDeathServerSystem::ProcessVictimAndGetAuthenticatorChipId(int32_t victimPlayerId,
                                                                                        int32_t killerPlayerId,
                                                                                        const DamageLastHit& lastHit) {
  const meta::Account* account = _battleSession->GetPlayerAccount(victimPlayerId);
  items::Equipment* equipment = _battleSession->GetPlayerEquipment(victimPlayerId);
  // Not logged as an error, unlike a chip that can't be made: a victim without account or
  // equipment simply has no chip.
  if (!account || !equipment) return std::nullopt;
  items::Item* chip = equipment->GetItemFromSlot(items::EquipmentSlotType::AuthenticatorChip);
  if (!chip) {
    const items::ItemPtr made = _battleSession->ItemsManager().Create(account->GetAuthChipTemplateId());
    // The plain pointer outlives made, so it is taken only once the equipment has accepted the
    // item.
    if (made && equipment->EquipItem(*made)) chip = made.get();
  }
  // Null for three reasons: the chip couldn't be created, it couldn't be equipped, or the item has
  // no such component.
  auto* component = chip ? chip->GetComponent<items::AuthenticatorChipComponent>() : nullptr;
  if (!component) {
    _logger.Error("Can't create correct authenticator chip (TemplateId={TemplateId})",
                  account->GetAuthChipTemplateId());
    return std::nullopt;
  }
  component->AccountId = account->GetId();
  component->AccountLevel = account->GetLevel();
  component->Nickname = _battleSession->FindPlayer(victimPlayerId)->NicknameData;
  component->BodyPart = lastHit.BodyPart;
  // A killer without an account leaves no killer data here. The weapon is stored by its template,
  // not by its item id, and as UniqueId::Empty if it isn't found among the killer's items.
  if (const meta::Account* killer = _battleSession->GetPlayerAccount(killerPlayerId)) {
    const items::Item* weapon = killer->GetItemsProvider().FindItem(lastHit.AssaultingItemId, true, false);
    component->SetKillerData(killer->GetId(), weapon ? weapon->TemplateId() : UniqueId::Empty);
  }
  return chip->Id();
}

void HandleDeathClientSystem::Describe(engine::TypeBuilder<HandleDeathClientSystem>& t) {
  t.Base<engine::System>();
}
void HandleDeathClientSystem::Place(engine::SystemPlace& p) {
  p.In("HandleDeathPhaseSystemGroup").On(engine::WorldKind::Client);
}

void HandleDeathClientSystem::OnCreate() {
  _characters = NewQuery().All<HealthState>().None<IsDeadState>();
}

void HandleDeathClientSystem::OnUpdate() {
  Each(_characters, [this](Entity character) {
    // Goes by DeathTick and not by Health; 0 means that the server has not declared the character
    // dead.
    if (GetWorld().Get<HealthState>(character)->DeathTick != 0) GetWorld().Add(character, IsDeadState());
  });
}

}  // namespace battle
