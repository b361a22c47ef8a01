/*
 * Lets players damage their own character in a battle session. ServerCheatManager registers a
 * handler for ApplySelfDamage if cheats are enabled at Start, and the handler turns each message
 * into damage events in the session's world.
 */
#include "cheats/ServerCheatManager.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DamageEvent.h"
#include "cheats/CheatingManager.h"
#include "core/random/RandomUtils.h"
#include "core/wire/OperationProcessor.h"
#include "engine/base/Random.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace cheats {

static const engine::Logger kLog = engine::Logger::Get("SelfHarmRequestHandler");

void ApplySelfDamage::Describe(engine::TypeBuilder<ApplySelfDamage>& t) {
  t.TypeId("ApplySelfDamage").Base<AbstractOperation>().Mark(core::kSentByClients);
  // The keys 0 to 3 number the fields for serialization, so they must stay unique within the type.
  t.Field("BodyPartId", &ApplySelfDamage::BodyPartId).Key(0);
  t.Field("DamageAmount", &ApplySelfDamage::DamageAmount).Key(1);
  t.Field("DurabilityDamage", &ApplySelfDamage::DurabilityDamage).Key(2);
  t.Field("DurabilityPenetratedDamage", &ApplySelfDamage::DurabilityPenetratedDamage).Key(3);
}

using Settings = BattleSessionCheatsSettingsData;

void Settings::Describe(engine::TypeBuilder<Settings>& t) {
  t.Field("SelfHarmCheatSettings", &Settings::SelfHarmCheatSettings);
}
void Settings::LocalDirection::Describe(engine::TypeBuilder<LocalDirection>& t) {
  t.Field("Forward", &LocalDirection::Forward);
  t.Field("Right", &LocalDirection::Right);
}
void Settings::SelfHarmCheatSettingsData::Describe(engine::TypeBuilder<SelfHarmCheatSettingsData>& t) {
  t.Field("TargetBodyPartIds", &SelfHarmCheatSettingsData::TargetBodyPartIds);
  t.Field("Distance", &SelfHarmCheatSettingsData::Distance);
  t.Field("DamageSettings", &SelfHarmCheatSettingsData::DamageSettings);
  t.Field("DamageEffectSettings", &SelfHarmCheatSettingsData::DamageEffectSettings);
  t.Field("Direction", &SelfHarmCheatSettingsData::Direction);
}

// The message is unnamed because none of its fields are read: body parts and damage come from the
// settings alone.
void SelfHarmRequestHandler::HandleOperation(const ApplySelfDamage&, const core::ConnectionIdPtr& sender) {
  const std::optional<int32_t> playerId = _battleSession.FindPlayerIdByConnectionId(sender);
  if (!playerId) return kLog.Error("Operation sender is not recognized");
  const engine::Entity character = _battleSession.GetPlayerEntity(*playerId);
  if (!character) return;

  engine::World& world = _battleSession.EntityManager();
  auto random = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
  const engine::Pose pose = engine::PoseOf(world, character);
  // Right goes to x and Forward to z, so the direction is level. Forward 1 and Right 1 become
  // about (0.71, 0, 0.71), which is then turned by the character's rotation. A zero direction
  // stays zero.
  const engine::Vec3 direction(_settings.Direction.Right, 0, _settings.Direction.Forward);
  battle::DamageEvent damage{.Target = character,
                             .Assaulter = character,
                             .Tick = net::GlobalGameTimeProvider(world).GetGameTime().Tick,
                             .Distance = _settings.Distance,
                             .Direction = engine::Rotate(pose.rotation, engine::NormalizeOrZero(direction)),
                             .HitPosition = pose.position,
                             .DamageData = _settings.DamageSettings,
                             .DamageEffectData = _settings.DamageEffectSettings,
                             .ImpactPowerLeftPercentage = 1};
  // `damage` serves as a template, copied for each body part with its own id and random seed.
  // Three configured parts give three events with the same tick, and an empty list gives none.
  for (const int32_t bodyPartId : _settings.TargetBodyPartIds) {
    damage.BodyPartId = bodyPartId;
    damage.RandomSeed = random.NextUInt();
    world.Create(battle::DamageEvent(damage));
  }
}

void ServerCheatManager::Start() {
  if (!CheatingManager::IsEnabled()) return;
  // The handler must exist before it is registered, since the processor is given the object
  // itself. With cheats disabled it stays empty.
  _selfHarm.emplace(_settings, _battleSession);
  _operationProcessor.RegisterOperationHandler(*_selfHarm);
}

// Runs before the members are destroyed, so the handler is unregistered while it still exists. An
// empty one was never registered.
ServerCheatManager::~ServerCheatManager() {
  if (_selfHarm) _operationProcessor.UnregisterOperationHandler(*_selfHarm);
}

}  // namespace cheats
