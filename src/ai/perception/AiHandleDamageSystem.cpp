/*
 * Turns the damage events of the battle into data for bots. Each event with both a target and an
 * assaulter is used twice: ProcessHit credits a bot that dealt the damage, and ProcessDamageEvent
 * records it for a bot that took it. The two are independent, so a fight between bots can update
 * both sides.
 */
#include "ai/perception/AiHandleDamageSystem.h"

#include <algorithm>

#include "ai/agents/AIUtils.h"
#include "ai/agents/AiComponents.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "core/config/ConfigVar.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace ai {

using battle::CharacterBotOwner;
using battle::DamageEvent;

void AiHandleDamageSystem::Describe(engine::TypeBuilder<AiHandleDamageSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void AiHandleDamageSystem::Place(engine::SystemPlace& p) {
  p.In("AiHandleDamageSystemGroup").On(engine::WorldKind::Server);
}

void AiHandleDamageSystem::OnUpdate() {
  auto* damage = GetWorld().Find<battle::DamageEventSystem>();
  if (!damage || AIUtils::ImpactDisabled->BoolValue()) return;
  for (const DamageEvent& damageEvent : damage->GetDamageEvents()) {
    if (!damageEvent.Target || !damageEvent.Assaulter) continue;
    ProcessHit(damageEvent);
    ProcessDamageEvent(damageEvent);
  }
}

void AiHandleDamageSystem::ProcessHit(const DamageEvent& damageEvent) {
  engine::World& world = GetWorld();
  // The component is missing on characters that no bot controls, so shots by humans end here.
  const auto* assaulter = world.Get<CharacterBotOwner>(damageEvent.Assaulter);
  if (!assaulter || !world.Has<AICharacterInfo>(damageEvent.Target)) return;
  const auto* settings = world.Get<AIControllerSettings>(assaulter->Value);
  auto* controller = world.Get<AIControllerComponent>(assaulter->Value);
  // Without friendly fire, hits on other bots are not counted.
  if (settings && controller && (settings->EnableFriendlyFire || !world.Has<CharacterBotOwner>(damageEvent.Target)))
    ++controller->HitsDetected;
}

void AiHandleDamageSystem::ProcessDamageEvent(const DamageEvent& damageEvent) {
  engine::World& world = GetWorld();
  const auto* target = world.Get<CharacterBotOwner>(damageEvent.Target);
  auto* hits = target ? world.Get<AIDamageHitList>(target->Value) : nullptr;
  if (!hits || !world.Has<AIControllerSettings>(target->Value)) return;
  // The list holds one entry per assaulter: hits of 10 and 15 from the same one add up to 25.
  auto hit = std::ranges::find(*hits, damageEvent.Assaulter, &AIDamageHit::Assaulter);
  if (hit == hits->end()) hit = &hits->Add({.Assaulter = damageEvent.Assaulter});
  hit->HitDamageApplied += damageEvent.HitDamageApplied;
  hit->ArmorDamageApplied += damageEvent.ArmorDamageApplied;
  // Status flags are combined, so a later hit without a status does not erase an earlier one.
  hit->StatusApplied = hit->StatusApplied | damageEvent.StatusApplied;
}

}  // namespace ai
