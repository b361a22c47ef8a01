/*
 * Turns a character's last hit into its death, once per character. OnUpdate picks those whose
 * handled damage left no health, settles in DamageLastHit who still counts as the killer, and only
 * then lets MakeDeadState and HandleDeath read that hit. HandleDeath runs the chip and experience
 * steps first, because the kill event and the message to all carry their results. At the end the
 * character gets IsDeadState, which takes it out of the query, so later ticks pass it by.
 */
#include "battle/rules/damage/DeathSystems.h"

#include <algorithm>

#include "battle/rules/bots/AIControllerSettings.h"
#include "battle/rules/damage/DeathMessages.h"
#include "battle/rules/ragdoll/RagdollUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "core/events/EventManager.h"
#include "core/values/MathUtils.h"
#include "engine/base/Random.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "meta/session/SessionEvents.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("HandleDeathServerSystem");

static meta::CharacterType GetCharacterType(const engine::World& world, Entity character) {
  return world.Has<CharacterBotOwner>(character) ? meta::CharacterType::Hoarder : meta::CharacterType::Talven;
}

void HandleDeathServerSystem::Describe(engine::TypeBuilder<HandleDeathServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void HandleDeathServerSystem::Place(engine::SystemPlace& p) {
  p.In("HandleDeathPhaseSystemGroup").On(engine::WorldKind::Server).NeedsServices();
  // OnUpdate and MakeDeadState read these two with Single and don't check for them.
  p.Requires<net::GlobalGameTime>().Requires<DamageSystemSettings>();
}

void HandleDeathServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _serverExperienceManager, _eventManager);
  _damageSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().DamageSetting;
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
    // Zero health alone isn't enough: the damage must have been handled too. Exactly 0 counts as
    // dead, and so does an overshoot such as -12.5, which is then set to 0.
    if (!lastHit.DamageHandled || health.Health > 0) return;
    health.Health = 0;
    health.DeathTick = tick;
    // The limit itself is already too late: with TrackableDamageLastTick 500, a death at tick 499
    // has a killer and one at tick 500 has none. Direction, ImpactType, ImpactPower and RandomSeed
    // stay, because MakeDeadState still needs them for the fall.
    if (tick >= lastHit.TrackableDamageLastTick) {  // the last hit was too long ago to count as a kill
      lastHit.Assaulter = {};
      lastHit.AssaultingItemId = lastHit.CartridgeTemplateId = {};
      lastHit.BodyPart = -1;
      lastHit.Distance = 0;
    }
    if (auto* state = world.Get<CharacterState>(character)) {
      state->ActiveItemTemplateId = {};
      state->SetAction(CharacterBase::Action::None, tick, 0);
      state->ResetInteractionState();
    }
    const IsDeadState deadState = MakeDeadState(character, lastHit, tick);
    // Without a player id there is no chip, experience, message or event. The character still
    // becomes dead below, so the error is logged once and not at each tick.
    if (const auto* playerId = world.Get<net::PlayerId>(character)) {
      HandleDeath(character, playerId->Value, lastHit, deadState);
    } else {
      kLog.Error("Can't find PlayerId component in entity {Entity}", character.index);
    }
    world.Add(character, deadState);
    world.Add(character, IsDeadTag());
  });
}

// --- Death animation and ragdoll

IsDeadState HandleDeathServerSystem::MakeDeadState(Entity character, const DamageLastHit& lastHit,
                                                   uint32_t tick) const {
  engine::World& world = GetWorld();
  const auto* settings = world.Get<CharacterSettings>(character);
  const auto* locomotion = world.Get<LocomotionState>(character);
  const engine::Pose pose = PoseOf(world, character);
  const auto animationsCount =
      static_cast<uint32_t>(world.Single<DamageSystemSettings>()->DeathAnimationRandomizerRange);
  // The seed comes from the hit, so the same seed and range give the same number again. Clients
  // get the number drawn here, in the message.
  IsDeadState state{.DeathPosition = pose.position,
                    .DeathRandomizer = static_cast<int32_t>(
                        engine::Xorshift32::FromSeed(lastHit.RandomSeed).NextIndex(animationsCount)),
                    .Tick = tick};
  // Without settings, the ragdoll fields keep their defaults, and the death goes on all the same.
  if (!settings) return state;
  state.RagdollEnabled = settings->Value.IsRagdollEnabled() && RagdollUtils::IsRagdollEnabled();
  state.EnableRagdollInstantly = settings->Value.IsRagdollActivateAfterAnimation() && locomotion &&
                                 CheckIfRagdollMustBeEnabledInstantly(settings->Value, *locomotion, lastHit);
  // This method itself sets neither ImpactSide nor DeathType, so with the ragdoll off the message
  // carries their defaults.
  if (state.RagdollEnabled)
    RagdollUtils::SetRagdollDeadState(-lastHit.Direction, pose.rotation, lastHit.ImpactType, state);
  return state;
}

// Returns whether the ragdoll starts at once, without a death animation. So it does for characters in the air, and
// after hard hits.
bool HandleDeathServerSystem::CheckIfRagdollMustBeEnabledInstantly(const items::CharacterSettingsData& settings,
                                                                   const LocomotionState& locomotion,
                                                                   const DamageLastHit& lastHit) const {
  const auto isAmong = [&](const std::vector<items::DamageImpactType>& types) {
    return std::ranges::find(types, lastHit.ImpactType) != types.end();
  };
  // The order decides: a type in the force list gets its animation even in the air and whatever
  // the power. Next, a type in the disable list, or being off the ground, skips the animation.
  // Only what is left is judged by power.
  if (isAmong(_damageSettings->ForceDeathAnimationImpactTypes)) return false;
  if (isAmong(_damageSettings->DisableDeathAnimationImpactTypes) || !locomotion.IsOnGround()) return true;
  // The character's own threshold wins if it is switched on, even when it is 0. The comparison
  // below includes the limit: at a threshold of 50, a power of 50 starts the ragdoll at once and
  // 49.9 doesn't.
  const float threshold = settings.SpecifyDisableAnimationImpactPower
                              ? settings.DisableAnimationImpactPower
                              : _damageSettings->DisableDeathAnimationImpactPower;
  if (DamageEventSystem::IsDamageDebugEnabled())
    kLog.Info("[DamageEvent] Impact power on death: {0}, threshold: {1}, hitBoxType: {2}", lastHit.ImpactPower,
              threshold, lastHit.HitBoxType);
  return lastHit.ImpactPower >= threshold;
}

// --- Messages, experience and authenticator chips

void HandleDeathServerSystem::HandleDeath(Entity character, int32_t victimPlayerId, const DamageLastHit& lastHit,
                                          const IsDeadState& state) {
  engine::World& world = GetWorld();
  const int32_t killerPlayerId = GetPlayerIdOrNone(world, lastHit.Assaulter);
  // Comes before the event, which needs the chip's id. The result is empty when the victim has no
  // usable chip; the message and the event go out even then.
  const std::optional<UniqueId> chipId =
      ProcessVictimAndGetAuthenticatorChipId(victimPlayerId, killerPlayerId, lastHit);
  // Players who kill themselves earn nothing: victim 7 and killer 7 give 0, while victim 7 and
  // killer 3 go on to HandleExperience.
  const int32_t experience =
      killerPlayerId == victimPlayerId ? 0 : HandleExperience(character, victimPlayerId, killerPlayerId);

  // ExperienceEarned has 16 bits, so the amount is limited to what fits: 70000 is sent as 65535,
  // where a plain cast would give 4464.
  IsDeadMessage message{.PlayerId = victimPlayerId,
                        .KilledByPlayerId = killerPlayerId,
                        .AnimationDirection = state.ImpactSide,
                        .AnimationType = state.DeathType,
                        .DeathRandomizer = state.DeathRandomizer,
                        .EnableRagdollInstantly = state.EnableRagdollInstantly,
                        .ExperienceEarned = core::MathUtils::Saturate<uint16_t>(experience)};
  if (const auto* parts = world.Get<BodyPartsList>(character)) DeathMessageUtils::WriteDismemberData(*parts, message);
  if (const auto* impacts = world.Get<PhysicsImpacts>(character))
    DeathMessageUtils::WriteImpactData(*impacts, state.Tick, message);
  // The message is moved away here, so the log and the event below take their values from locals
  // and lastHit.
  engine::Call(world, std::move(message), engine::ToAll());

  const meta::CharacterType victimType = GetCharacterType(world, character);
  const meta::CharacterType killerType = GetCharacterType(world, lastHit.Assaulter);
  kLog.Info(
      "IsDeadMessage sent to victim (victimType={victimType};victimPlayerId={victimPlayerId};"
      "victimBodyPart={victimBodyPart};victimDistance={victimDistance};AssaultingItemId={AssaultingItemId};"
      "killerType={killerType};killerPlayerId={killerPlayerId})",
      victimType, victimPlayerId, lastHit.BodyPart, lastHit.Distance, lastHit.AssaultingItemId, killerType,
      killerPlayerId);
  _eventManager->Publish(meta::KillEventArgs(killerPlayerId, killerType, victimPlayerId, victimType, chipId,
                                             lastHit.AssaultingItemId, lastHit.Distance, lastHit.BodyPart));
}

int32_t HandleDeathServerSystem::HandleExperience(Entity character, int32_t victimPlayerId, int32_t killerPlayerId) {
  // A bot is worth a fixed amount from its settings, a human an amount that depends on the level.
  // A bot without settings logs an error and gives 0; it isn't looked up as a human.
  if (const auto* bot = GetWorld().Get<CharacterBotOwner>(character)) {
    if (const auto* settings = GetWorld().Get<AIControllerSettings>(bot->Value)) {
      kLog.Info("Handle AI player killed {PlayerId}, Experience for kill {Experience}", victimPlayerId,
                settings->ExperienceForKill);
      return _serverExperienceManager->HandleAIPlayerKilled(killerPlayerId, settings->ExperienceForKill);
    }
    kLog.Error("Can't find settings for AI player {PlayerId}", victimPlayerId);
  } else if (const meta::Account* victim = _battleSession->GetPlayerAccount(victimPlayerId)) {
    kLog.Info("Handle human player killed with level {Level}", victim->GetLevel());
    return _serverExperienceManager->HandleHumanPlayerKilled(killerPlayerId, victim->GetLevel());
  } else {
    kLog.Error("Can't find account for human player {PlayerId}", victimPlayerId);
  }
  return 0;
}

std::optional<UniqueId> HandleDeathServerSystem::ProcessVictimAndGetAuthenticatorChipId(int32_t victimPlayerId,
                                                                                        int32_t killerPlayerId,
                                                                                        const DamageLastHit& lastHit) {
  const meta::Account* account = _battleSession->GetPlayerAccount(victimPlayerId);
  items::Equipment* equipment = _battleSession->GetPlayerEquipment(victimPlayerId);
  if (!account || !equipment) return std::nullopt;
  items::Item* chip = equipment->GetItemFromSlot(items::EquipmentSlotType::AuthenticatorChip);
  // A worn chip that lacks the component is left as it is: its slot is taken, so no new chip is
  // made.
  if (chip && !chip->HasComponent<items::AuthenticatorChipComponent>()) {
    kLog.Error("Chip without component (victimAccountId={victimAccountId};authChipTemplateId={authChipTemplateId})",
               account->GetId(), chip->TemplateId());
    return std::nullopt;
  }
  if (!chip) {
    const items::ItemPtr made = _battleSession->ItemsManager().Create(account->GetAuthChipTemplateId());
    // The raw pointer is used after made is gone, so it is taken only once the equipment has
    // accepted the item. If creating or equipping fails, chip stays null and the error below
    // reports it.
    if (made && equipment->EquipItem(*made)) chip = made.get();
  }
  auto* component = chip ? chip->GetComponent<items::AuthenticatorChipComponent>() : nullptr;
  if (!component) {
    kLog.Error("Can't create correct authenticator chip (TemplateId={TemplateId})", account->GetAuthChipTemplateId());
    return std::nullopt;
  }
  component->AccountId = account->GetId();
  component->AccountLevel = account->GetLevel();
  component->Nickname = _battleSession->FindPlayer(victimPlayerId)->NicknameData;
  component->BodyPart = lastHit.BodyPart;
  // Without an account for the killer, no killer data is written. If the item isn't found among
  // the killer's items, the killer is still recorded, with an empty weapon id.
  if (const meta::Account* killer = _battleSession->GetPlayerAccount(killerPlayerId)) {
    const items::Item* weapon = killer->GetItemsProvider().FindItem(lastHit.AssaultingItemId, true, false);
    component->SetKillerData(killer->GetId(), weapon ? weapon->TemplateId() : UniqueId::Empty);
  }
  return chip->Id();
}

}  // namespace battle
