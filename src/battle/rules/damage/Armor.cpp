/*
 * Resolves hits on worn armor and keeps the armor of characters level with the items in their
 * equipment. DetectArmorHit notes in an event which armor covers the body part; on the server,
 * Reduce rolls for piercing, sets the damage that passes and wears the armor down. After the
 * prediction, ArmorSynchronizationSystem copies the wear to the items, ArmorShootOffSystem throws
 * off broken armor, and CharacterArmorUpdateSystem rebuilds the lists of characters whose
 * equipment has changed. That order matters: a rebuild reads durability from the items and would
 * lose wear that hasn't been copied yet.
 */
#include "battle/rules/damage/Armor.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "core/events/EventManager.h"
#include "engine/base/Numeric.h"
#include "engine/base/Random.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("DamageSystem");

constexpr int32_t kDefaultCartridgeType = 0;

// Returns the row of the cartridge type, or else the default row; null without either. Later rows replace earlier ones.
template <class Row>
const Row* FindRow(const std::vector<Row>& rows, int32_t cartridgeType) {
  const Row* found = nullptr;
  for (const Row& row : rows) {
    if (row.CartridgeType == cartridgeType) found = &row;
    // The default row counts only while no exact match is known. With rows for types 0, 3 and 0, a
    // search for 3 ends at the middle one. The result points into `rows`, so it is valid only as
    // long as the vector stays unchanged.
    if (row.CartridgeType == kDefaultCartridgeType && (!found || found->CartridgeType != cartridgeType)) found = &row;
  }
  return found;
}

}  // namespace

// Set MaxDurability first: it decides whether the argument counts at all. Infinite armor ignores
// it and stays at its maximum.
void ArmorState::SetDurability(float durability) {
  Durability = IsInfinite() ? MaxDurability : engine::Trim(durability, kQuantization);
}
bool ArmorState::IsInfinite() const {
  return MaxDurability == items::DurabilityComponent::kInfiniteDurability;
}
// A share rather than a number up to 100: 30 of 60 gives 0.5. DecreaseArmorClassThreshold is
// compared with it and has to use the same scale.
float ArmorState::DurabilityPercentage() const {
  return engine::Trim(Durability / MaxDurability, kQuantization);
}

void RegisterArmorLayouts(engine::LayoutRegistry& layouts) {
  // ItemDurability is left out of the layout: only the server uses it, to tell repairs from hits.
  layouts.List<WornArmor>("ArmorsList")
      .Field("Id", &WornArmor::Id)
      .Field("ArmorClass", &WornArmor::State, &ArmorState::ArmorClass)
      .Field("MaxDurability", &WornArmor::State, &ArmorState::MaxDurability)  // not rounded: it can be infinite
      .Field("Durability", &WornArmor::State, &ArmorState::Durability)
      .Field("DecreaseArmorClassThreshold", &WornArmor::State, &ArmorState::DecreaseArmorClassThreshold)
      .Field("TickDurabilityEnded", &WornArmor::TickDurabilityEnded)
      .Field("RemoveAtDurabilityEnded", &WornArmor::RemoveAtDurabilityEnded);
  layouts.List<ArmorLink>("ArmorLinks").Field("Index", &ArmorLink::Index).Field("BodyPartId", &ArmorLink::BodyPartId);
  layouts.Component<DamageMiracle>("DamageMiracle")
      .Field("MiracleTriggeredTick", &DamageMiracle::MiracleTriggeredTick)
      .Field("MiracleCooldownTimeout", &DamageMiracle::MiracleCooldownTimeout)
      .Field("MiracleArmorPiercedChanceThreshold", &DamageMiracle::MiracleArmorPiercedChanceThreshold)
      .SendTo(engine::Copies::Predicted)
      .KeepOn(engine::Copies::Predicted);
}

// --- ArmorUtils

int32_t ArmorUtils::CalculateArmorCurrentClass(int32_t initialArmorClass, float durabilityPercentage,
                                               float armorClassDecreaseDurabilityThreshold) {
  // A threshold of 0 means that wear never lowers the class, not even at durability 0. It also has
  // to be handled before the division below.
  if (armorClassDecreaseDurabilityThreshold == 0) return initialArmorClass;
  // Above the threshold the armor keeps its full class; below, the class falls in proportion.
  // Class 4 with a threshold of 0.5 and a durability of 0.3 gives a ratio of 0.6, then 2.4,
  // rounded up to 3. Rounding up keeps at least class 1 until the durability reaches 0.
  const float ratio = engine::MinFirst(1, durabilityPercentage / armorClassDecreaseDurabilityThreshold);
  return engine::TruncToInt32(std::ceil(ratio * static_cast<float>(initialArmorClass)));
}

int32_t ArmorUtils::CalculateArmorCurrentClass(const ArmorState& state) {
  return CalculateArmorCurrentClass(state.ArmorClass, state.DurabilityPercentage(), state.DecreaseArmorClassThreshold);
}

float ArmorUtils::CalculateArmorPiercingResistance(int32_t currentArmorClass, int32_t armorPiercingClass,
                                                   std::span<const float> penetrationChances) {
  // The table is indexed by how far the armor's class exceeds the piercing class, and its last
  // entry serves all greater differences. With chances of 0.9, 0.6 and 0.3, class 4 against
  // piercing class 2 reads 0.3 and gives a resistance of 0.7. A stronger cartridge or an empty
  // table makes the index negative, which means no resistance.
  const int32_t index =
      std::min(currentArmorClass - armorPiercingClass, static_cast<int32_t>(penetrationChances.size()) - 1);
  return index < 0 ? 0 : 1 - penetrationChances[static_cast<size_t>(index)];
}

float ArmorUtils::CalculatePenetratedDamageReduction(float incomingDamage, int32_t currentArmorClass,
                                                     std::span<const float> reductions) {
  // The table holds the share of the damage that gets through, by armor class. A class outside the
  // table lets the damage through unchanged. With a share of 0.75, 45 damage becomes 33.75,
  // rounded down to 33.
  if (currentArmorClass < 0 || currentArmorClass >= static_cast<int32_t>(reductions.size())) return incomingDamage;
  return std::floor(reductions[static_cast<size_t>(currentArmorClass)] * incomingDamage);
}

void ArmorUtils::DetectArmorHit(DamageEvent& event, const ArmorLinks* links, const ArmorsList* armors) {
  // Returning early leaves the event as it was, so its armor fields must already hold values that
  // mean no armor.
  if (!links || !armors || event.DamageData.IgnoreArmor || event.BodyPartId == -1) return;
  const auto link = std::ranges::find(*links, event.BodyPartId, &ArmorLink::BodyPartId);
  if (link == links->end()) return;
  event.ArmorIndex = link->Index;
  // The index is checked first, so that the list is never read past its end. A link to an armor
  // that isn't in the list still counts as a hit here; Reduce turns it down later. Armor worn down
  // to class 0 gets its index noted, but no hit.
  event.ArmorHit = link->Index >= armors->Count() || CalculateArmorCurrentClass((*armors)[link->Index].State) >= 1;
}

// --- DamageReductionUpdateSystem

void DamageReductionUpdateSystem::Describe(engine::TypeBuilder<DamageReductionUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DamageReductionUpdateSystem::Place(engine::SystemPlace& p) {
  // The game time is required because the piercing roll reads it without checking that it exists.
  p.In("PrepareDamageSystemGroup").On(engine::WorldKind::Server).NeedsServices().Requires<net::GlobalGameTime>();
}

void DamageReductionUpdateSystem::InjectFrom(engine::Scope& scope) {
  // Keeps a pointer into the repository's data rather than a copy, so that data has to stay in
  // place while the system runs.
  _damageSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().DamageSetting;
}

void DamageReductionUpdateSystem::OnUpdate() {
  // ArmorHit is only provisional until here. Where Reduce finds no armor that can act, both flags
  // are cleared, and later readers can take a set ArmorHit to mean that the armor really took
  // part.
  for (DamageEvent& event : GetWorld().GetOrCreate<DamageEventSystem>().GetDamageEvents())
    if (!Reduce(event)) event.IsResistedByArmor = event.ArmorHit = false;
}

// Returns false before changing anything if the armor doesn't count. Otherwise it fills in the
// event's result and wears the armor down, so it must run once per event: a second call would wear
// the armor again.
bool DamageReductionUpdateSystem::Reduce(DamageEvent& event) {
  engine::World& world = GetWorld();
  auto* armors = world.Get<ArmorsList>(event.Target);
  auto* miracle = world.Get<DamageMiracle>(event.Assaulter);
  // The piercing roll needs the assaulter's DamageMiracle, so the target's armor has no effect on
  // an assaulter without one.
  if (!event.ArmorHit || event.ArmorIndex == -1 || !armors || !miracle || event.ArmorIndex >= armors->Count())
    return false;
  WornArmor& armor = (*armors)[event.ArmorIndex];
  const int32_t currentClass = ArmorUtils::CalculateArmorCurrentClass(armor.State);
  if (currentClass <= 0) return false;

  const items::DamageData& data = event.DamageData;
  // Without a row for the cartridge or a default row, the resistance is 0 and the piercing chance
  // 1. The miracle cooldown can still refuse a low roll.
  const auto* chances = FindRow(_damageSettings->ArmorPenetrationChanceForCartridgeTypes, event.CartridgeType);
  const float resistance = chances ? ArmorUtils::CalculateArmorPiercingResistance(currentClass, data.ArmorPiercingClass,
                                                                                  chances->PenetrationChance)
                                   : 0;
  const bool isPierced = IsArmorPierced(event, resistance, *miracle);
  // A hit that is stopped passes no damage at all. A hit that pierces passes all of it, unless a
  // row lowers it for the armor's class.
  float passed = 0;
  if (isPierced) {
    passed = data.Damage;
    const auto* kept = FindRow(_damageSettings->PenetratedDamageReductionForCartridgeTypes, event.CartridgeType);
    if (kept)
      passed =
          ArmorUtils::CalculatePenetratedDamageReduction(data.Damage, currentClass, kept->PenetratedDamageReduction);
  }
  // Piercing and stopped hits wear the armor by different amounts, and infinite armor isn't worn.
  const float wear = armor.State.IsInfinite() ? 0 : isPierced ? data.ArmorPenetratedDamage : data.ArmorDamage;
  const ArmorState before = armor.State;
  armor.State.SetDurability(engine::MaxFirst(0, before.Durability - wear));
  // A tick other than 0 marks the armor as broken, which ArmorShootOffSystem looks for. Armor at
  // 10 that takes 12 wear stops at 0 and is marked. With a class threshold of 0 it goes on
  // resisting at durability 0, and further hits renew the tick.
  armor.TickDurabilityEnded = armor.State.Durability == 0 ? event.Tick : 0;
  event.IsResistedByArmor = !isPierced;
  // This is the damage that is left after the armor, not the amount taken away: 0 for a stopped
  // hit.
  event.DamageReduced = passed;
  event.ArmorDamageApplied = wear;

  if (DamageEventSystem::IsDamageDebugEnabled()) {
    kLog.Info(
        "[DamageEvent] World: {0}, Tick: {1}, incoming damage reduced by armor: {2} -> {3}, durability damage: {4} by "
        "playerId: {5}, projectileId: {6}",
        world.Name(), event.Tick, data.Damage, passed, wear, GetPlayerIdOrNone(world, event.Assaulter),
        event.ProjectileId);
    kLog.Info(
        "[DamageEvent] World: {0}, Tick: {1}, armor current class: {2}, piercing chance: {3}, durability percentage: "
        "{4}, durability: {5} -> {6}, max durability: {7} for target playerId: {8}, projectileId: {9}",
        world.Name(), event.Tick, currentClass, 1 - resistance, before.DurabilityPercentage(), before.Durability,
        armor.State.Durability, before.MaxDurability, GetPlayerIdOrNone(world, event.Target), event.ProjectileId);
  }
  return true;
}

// Rolls whether the hit pierces the armor. Lucky rolls, below the shooter's miracle threshold, count only once per
// cooldown.
bool DamageReductionUpdateSystem::IsArmorPierced(const DamageEvent& event, float resistance, DamageMiracle& miracle) {
  // Melee hits pierce without a roll, so they neither meet the miracle cooldown nor start it.
  if (event.DamageData.IsMeleeDamage) return true;
  engine::World& world = GetWorld();
  const net::GameTime& gameTime = world.Single<net::GlobalGameTime>()->Time;
  // The roll depends only on the event's seed, so the same event gives the same value again.
  const float value = engine::Xorshift32::FromSeed(event.RandomSeed).NextFloat();
  const float chance = 1 - resistance;
  const bool isLogging = DamageEventSystem::IsDamageDebugEnabled();
  const int32_t playerId = isLogging ? GetPlayerIdOrNone(world, event.Assaulter) : -1;
  // A resistance of 0.7 leaves a chance of 0.3: a roll of 0.25 goes on, 0.5 is stopped. This comes
  // before the miracle check, so that a failed roll can't use up the miracle.
  if (value >= chance) return false;
  if (value < miracle.MiracleArmorPiercedChanceThreshold) {
    const float cooldown = GetMiracleCooldown(miracle, gameTime);
    // With a threshold of 0.05, a roll of 0.03 is lucky and is turned into a stopped hit during
    // the cooldown, while 0.25 pierces regardless of it. A refused roll leaves the triggered tick
    // alone and so doesn't prolong the cooldown.
    if (cooldown > 0) {
      if (isLogging)
        kLog.Info(
            "[DamageEvent] World: {0}, Tick: {1}, miracle dropped value: {2} of ArmorPiercing refused cause of "
            "cooldown: {3} with miracle threshold: {4} by playerId: {5}",
            world.Name(), gameTime.Tick, value, cooldown, miracle.MiracleArmorPiercedChanceThreshold, playerId);
      return false;
    }
    miracle.MiracleTriggeredTick = gameTime.Tick;
    if (isLogging)
      kLog.Info(
          "[DamageEvent] World: {0}, Tick: {1}, miracle dropped value: {2} of ArmorPiercing triggered successfully "
          "with "
          "miracle threshold: {3} by playerId: {4}",
          world.Name(), gameTime.Tick, value, miracle.MiracleArmorPiercedChanceThreshold, playerId);
  }
  if (isLogging)
    kLog.Info(
        "[DamageEvent] World: {0}, Tick: {1}, ArmorPiercing applied with dropped value: {2}, piercing chance: {3} by "
        "playerId: {4}",
        world.Name(), gameTime.Tick, value, chance, playerId);
  return true;
}

// --- Worn armor

void CharacterArmorUpdateSystem::Describe(engine::TypeBuilder<CharacterArmorUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterArmorUpdateSystem::Place(engine::SystemPlace& p) {
  // Runs after broken armor has been thrown off, so that equipment changed by that can be picked
  // up in the same update.
  p.In("AfterPredictionSystemGroup").After("ArmorShootOffSystem").Before("EquipmentSynchronizationSystem");
  p.On(engine::WorldKind::Server).NeedsServices();
}

void CharacterArmorUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}
void CharacterArmorUpdateSystem::OnCreate() {
  _characters = NewQuery().All<EquipmentAccess, ArmorsList, ArmorLinks>();
}

void CharacterArmorUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](Entity character) {
    const auto& access = *world.Get<EquipmentAccess>(character);
    const items::Equipment* equipment = _battleSession->FindEquipment(access.EquipmentId);
    // An unchanged version means that the lists still fit. The system only reads
    // EquipmentAccess::Version; until that is brought level with the equipment, each update
    // rebuilds the lists.
    if (!equipment || access.Version == equipment->Version()) return;
    ArmorsList& armors = *world.Get<ArmorsList>(character);
    ArmorLinks& links = *world.Get<ArmorLinks>(character);
    // Both lists are rebuilt together, because links refer to armors by position. Indices taken
    // before this point may mean another armor afterwards, and marks such as TickDurabilityEnded
    // go with the old entries.
    armors.Clear();
    links.Clear();
    for (const auto& [slotIndex, item] : equipment->GetEquippedItems()) {
      const auto* component = item.GetComponent<items::ArmorComponent>();
      if (!component) continue;
      WornArmor armor{.Id = item.Id(),
                      .State = {.ArmorClass = component->ArmorClass(),
                                .DecreaseArmorClassThreshold = component->DecreaseArmorClassThreshold()},
                      .RemoveAtDurabilityEnded = component->RemoveAtDurabilityEnded()};
      if (const auto* durability = item.GetComponent<items::DurabilityComponent>()) {
        // The maximum has to be set before SetDurability, which checks it for infinity.
        // ItemDurability remembers the item's value as the base from which AddRepairs measures
        // later repairs.
        armor.State.MaxDurability = durability->MaxDurability();
        armor.State.SetDurability(durability->Durability());
        armor.ItemDurability = durability->Durability();
      }
      // The links come before the armor is added, while Count() is still the index it will get: a
      // second armor covering parts 1 and 2 adds the links {1, 1} and {1, 2}. Index and body part
      // are stored in 8 bits, so neither may exceed 255.
      for (const int32_t bodyPartId : component->CoveredBodyParts())
        links.Add({static_cast<uint8_t>(armors.Count()), static_cast<uint8_t>(bodyPartId)});
      armors.Add(armor);
    }
  });
}

void ArmorSynchronizationSystem::Describe(engine::TypeBuilder<ArmorSynchronizationSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ArmorSynchronizationSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("AttributesUpdateSystemGroup");
  p.On(engine::WorldKind::Client, engine::WorldKind::Server).NeedsServices();
}

void ArmorSynchronizationSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
}
void ArmorSynchronizationSystem::OnCreate() {
  _characters = NewQuery().All<ArmorsList, CharacterBase, engine::Predicted>();
}

// Hits that the armor has taken since the last copy still count.
static void AddRepairs(WornArmor& armor, const items::DurabilityComponent& durability) {
  // Only the change of the item since the last copy is added. If the item stood at 50 and was
  // repaired to 70 while hits took the armor from 50 to 40, the armor gets 20 and ends at 60.
  const float repaired = durability.Durability() - armor.ItemDurability;
  armor.State.MaxDurability = durability.MaxDurability();
  armor.State.SetDurability(std::clamp(armor.State.Durability + repaired, 0.0f, armor.State.MaxDurability));
  // The new base is the armor's value, since OnUpdate brings the item to it next. Keeping the
  // item's old value would make the copied wear look like a negative repair in the next update.
  armor.ItemDurability = armor.State.Durability;
}

void ArmorSynchronizationSystem::OnUpdate() {
  Each(_characters, [&](Entity character) {
    for (WornArmor& armor : *GetWorld().Get<ArmorsList>(character)) {
      items::Item* item = _battleSession->ItemsManager().Find(armor.Id);
      if (!item) return;
      auto* durability = item->GetComponent<items::DurabilityComponent>();
      if (!durability) continue;
      // Repairs must be taken over before the item is written below, or the armor's older value
      // would overwrite them.
      if (GetWorld().IsServer()) AddRepairs(armor, *durability);
      // On clients, the item is ahead of the character while it is being repaired.
      const bool isAhead = !GetWorld().IsServer() && item->IsLocked();
      // Skipping nearly equal values also avoids publishing an event in every update.
      if (isAhead || engine::NearlyEqual(durability->Durability(), armor.State.Durability)) continue;
      items::ItemConditionChangedEventArgs change;
      change.ItemId = armor.Id;
      // Needs the item's old durability, so it comes before SetDurability. Wear gives a negative
      // amount: from 50 to 40 is -10. The event goes out last, when the item already has its new
      // value.
      change.ChangeAmount = armor.State.Durability - durability->Durability();
      durability->SetDurability(armor.State.Durability);
      _eventManager->Publish(change);
    }
  });
}

void ArmorShootOffSystem::Describe(engine::TypeBuilder<ArmorShootOffSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ArmorShootOffSystem::Place(engine::SystemPlace& p) {
  // Comes after the synchronization, so that the item already carries its worn-out durability when
  // it leaves the character.
  p.In("AfterPredictionSystemGroup").After("ArmorSynchronizationSystem").Before("CharacterEquipmentUpdateSystem");
  p.On(engine::WorldKind::Server).NeedsServices();
}

void ArmorShootOffSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}
void ArmorShootOffSystem::OnCreate() {
  // ShootOff reads the player's id and the last hit without checking for null, and relies on this
  // query to guarantee both.
  _characters = NewQuery().All<ArmorsList, DamageLastHit, net::PlayerId, CharacterBase, EquipmentAccess>();
}

void ArmorShootOffSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](Entity character) {
    for (const WornArmor& armor : *world.Get<ArmorsList>(character)) {
      // The tick isn't cleared here; it goes when CharacterArmorUpdateSystem rebuilds the list
      // after a change of equipment.
      if (armor.TickDurabilityEnded == 0 || !armor.RemoveAtDurabilityEnded) continue;
      items::Item* item = _battleSession->ItemsManager().Find(armor.Id);
      if (!item) return;
      if (item->HasComponent<items::DurabilityComponent>()) ShootOff(character, *item);
    }
  });
}

void ArmorShootOffSystem::ShootOff(Entity character, items::Item& item) {
  const engine::World& world = GetWorld();
  const auto* component = item.GetComponent<items::ShootOffComponent>();
  // Armor without a ShootOffComponent stays where it is. Otherwise the item flies off along the
  // direction of the character's last hit, with the component's multiplier as its strength.
  if (component)
    DroppedItemUtils::ShootOff(
        Commands(), *_battleSession, world.Get<net::PlayerId>(character)->Value, item,
        world.Get<DamageLastHit>(character)->Direction * component->ProjectileImpulseMultiplier());
}

}  // namespace battle
