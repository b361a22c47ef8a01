/*
 * The tests check how damage passes from a hit to body parts, worn armor, overall health,
 * statuses, death and messages to clients. The first three call the damage and armor rules
 * directly on plain values. The rest run a raid: they create a DamageEvent entity in the server's
 * world, step the simulation some ticks with Run, then read components, items, published events or
 * a client's copy of the world. Nothing takes effect before ticks are run, and what a client is to
 * see needs more of them. Many rules compare the ticks of hits, so the event's Tick and the ticks
 * run between two hits are part of what is tested.
 */
#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/bots/AIControllerSettings.h"
#include "battle/rules/character/SwappedItemsListeners.h"
#include "battle/rules/damage/Armor.h"
#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/damage/DamageRules.h"
#include "battle/rules/damage/DamageSystems.h"
#include "battle/rules/damage/DeathMessages.h"
#include "battle/rules/damage/HealthLocalState.h"
#include "battle/rules/damage/Repairs.h"
#include "battle/rules/damage/StatusDamage.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/replication/Connection.h"
#include "engine/scenetest/HeadlessApp.h"
#include "items/components/AttributeComponents.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/BodyComponents.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "meta/session/SessionEvents.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using items::OnDisabledEffect;

namespace {

// Both ids must exist as item templates: one is looked up in the template repository, the other is
// handed to the item manager to create a plate.
const core::UniqueId kCartridges = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000003");
const core::UniqueId kPlate = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000023");

// Torso, two arms and a head that stands apart.
std::vector<BodyPart> MakeBody(OnDisabledEffect armEffect = OnDisabledEffect::DamageSpread) {
  const auto part = [](int32_t id, float health, OnDisabledEffect effect, bool receives) {
    return BodyPart{.Id = id,
                    .State = items::BodyPartState::CreateDefault(health),
                    .SpreadDamageMultiplier = 0.5f,
                    .IsSpreadDamageReceiver = receives,
                    .OnDisabledEffect = effect};
  };
  // The three parts that count add up to 60 + 40 + 30 = 130. Part 2 differs from part 1 in that it
  // is no receiver of spread damage, so a test can tell damage passed on by a broken part, which
  // skips it, from a blast, which doesn't.
  return {part(0, 60, OnDisabledEffect::InstantDeath, true), part(1, 40, armEffect, true),
          part(2, 30, armEffect, false), part(BodyPart::kSeparateHeadId, 35, OnDisabledEffect::InstantDeath, true)};
}

// Fills in DamageReduced directly, the amount left after reductions, because these tests skip the
// steps that would work it out from DamageData.
DamageEvent MakeHit(int32_t bodyPartId, float damage, uint32_t tick = 1) {
  return {.Tick = tick, .BodyPartId = bodyPartId, .DamageReduced = damage};
}

// The healths are joined in list order with a space after each, the last one too, so expected
// texts must end with a space.
std::string HealthOf(const std::vector<BodyPart>& body) {
  std::string text;
  for (const BodyPart& part : body) text += engine::Format("{0} ", part.State.Health);
  return text;
}

}  // namespace

// Hits on a disabled part go on to the receivers in proportion to their health. With part 2 at 0,
// a hit of 20 is halved by the multiplier 0.5 to 10, which torso and arm share 60 to 40: 6 and 4,
// leaving 54 and 36. With DamageSpreadInstant a single hit of 40 on 30 health passes on its excess
// of 10 at once and unhalved, with the same result.
TEST(DamageRules, BodyPartsPassOnExcessDamage) {
  struct Case {
    std::string_view name;
    OnDisabledEffect armEffect;
    std::vector<DamageEvent> hits;
    std::string health;
    bool isDead;
  };
  // A blast of 65 is half of the overall 130, so the three counted parts lose half of their
  // health: 60, 40 and 30 become 30, 20 and 15. The separate head keeps its 35.
  DamageEvent blast = MakeHit(0, 65);
  blast.DamageData.IsSpreadDamage = true;
  // Although 500 is far more than the torso has, the hit stops at MinHealthAmount, which leaves 10
  // of the 60.
  DamageEvent mild = MakeHit(0, 500);
  mild.DamageData.IsNotLethal = true;
  mild.MinHealthAmount = 10;
  // The body has no part 9, so even InstantKill must neither change a health nor trigger death.
  DamageEvent nowhere = MakeHit(9, 500);
  nowhere.DamageData.InstantKill = true;
  // Emptying the torso doesn't kill by itself, and neither does a further hit with the same tick.
  // A hit with another tick does, whether that tick is greater or smaller, so hits that arrive out
  // of order still count.
  const Case cases[] = {
      {"a working part takes all", OnDisabledEffect::DamageSpread, {MakeHit(2, 20)}, "60 40 10 35 ", false},
      {"a disabled one half", OnDisabledEffect::DamageSpread, {MakeHit(2, 30), MakeHit(2, 20)}, "54 36 0 35 ", false},
      {"or what is left", OnDisabledEffect::DamageSpreadInstant, {MakeHit(2, 40)}, "54 36 0 35 ", false},
      {"the torso kills with the next hit",
       OnDisabledEffect::None,
       {MakeHit(0, 60), MakeHit(0, 1)},
       "0 40 30 35 ",
       false},
      {"of a later tick", OnDisabledEffect::None, {MakeHit(0, 60), MakeHit(0, 1, 2)}, "0 40 30 35 ", true},
      {"or of an earlier one that was heard of late",
       OnDisabledEffect::None,
       {MakeHit(0, 60, 2), MakeHit(0, 1)},
       "0 40 30 35 ",
       true},
      {"a blast takes a share of each", OnDisabledEffect::None, {blast}, "30 20 15 35 ", false},
      {"what isn't lethal leaves some", OnDisabledEffect::None, {mild}, "10 40 30 35 ", false},
      {"a miss is a miss", OnDisabledEffect::None, {nowhere}, "60 40 30 35 ", false}};
  // One context serves all hits of a case, since the outcome of a hit depends on those before it.
  // The body and context are built anew for the next case.
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    std::vector<BodyPart> body = MakeBody(c.armEffect);
    DamageRules::HandleDamageContext context{.OverallHealth =
                                                 DamageRules::CalculateOverallHealthForAllAliveParts(body)};
    EXPECT_EQ(context.OverallHealth, 130) << "the head doesn't count for the overall health";
    for (const DamageEvent& hit : c.hits) DamageRules::HandleDamageEvent(body, context, hit);
    EXPECT_EQ(HealthOf(body), c.health);
    EXPECT_EQ(context.DeathTriggered, c.isDead);
  }
}

TEST(DamageRules, DamageFallsWithTheDistance) {
  const items::DamageData data{
      .Damage = 50, .MinDamage = 10, .DecreaseDamageStartDistance = 20, .DecreaseDamageEndDistance = 40};
  // Damage is full up to the start distance, falls in a straight line to the end distance and
  // stays at the minimum beyond it. Distance 30 lies halfway from 20 to 40, so it gives 30,
  // halfway from 50 to 10.
  for (const auto& [distance, damage] : {std::pair(20.0f, 50.0f), {30, 30}, {40, 10}, {90, 10}}) {
    DamageEvent hit{.Distance = distance, .DamageData = data};
    DamageRules::ReduceDamageFromDistance(hit);
    EXPECT_FLOAT_EQ(hit.DamageData.Damage, damage) << distance;
  }
  DamageEvent radiation{.DamageData = {.ImpactType = items::DamageImpactType::Radiation}, .DamageReduced = 1};
  // Read as a percentage, this resistance would let 0.00005 of the 1 through, but the result must
  // be exactly 0.
  DamageRules::ReduceDamageFromAttributes(radiation, 99.995f);
  EXPECT_EQ(radiation.DamageReduced, 0) << "damage that is too small to feel is dropped";
}

TEST(ArmorRules, WornArmorProtectsLess) {
  // armor class when new, durability, threshold, armor class now
  for (const auto& [armorClass, durability, threshold, now] :
       {std::tuple(4, 1.0f, 0.5f, 4), {4, 0.3f, 0.5f, 3}, {4, 0.1f, 0.5f, 1}, {4, 0.0f, 0.5f, 0}, {4, 0.0f, 0.0f, 4}})
    EXPECT_EQ(ArmorUtils::CalculateArmorCurrentClass(armorClass, durability, threshold), now) << durability;
  // The table is read from its end: equal class and piercing give the last chance, 0.25, and an
  // armor class 2 higher gives the first, 0.75. A greater lead, such as 6 against 2, stays at the
  // first entry, while piercing above the class leaves no resistance.
  const float chances[] = {0.75f, 0.5f, 0.25f};
  for (const auto& [armorClass, piercing, resistance] :
       {std::tuple(3, 3, 0.25f), {4, 2, 0.75f}, {6, 2, 0.75f}, {3, 5, 0.0f}})
    EXPECT_FLOAT_EQ(ArmorUtils::CalculateArmorPiercingResistance(armorClass, piercing, chances), resistance)
        << piercing;
}

// Adds a staged landing to the raid fixture, for tests that need fall damage without simulating
// the fall.
class DamageTest : public RunningRaidTest {
 protected:
  // Ends a fall from this height.
  void Land(Entity character, float height) {
    // The character isn't moved. Its recorded fall starts the given height above where it stands
    // now, and the last phase is set to InAir, so that the change to OnGround below is seen as a
    // landing when the ticks run.
    const float y = World().Get<engine::Position>(character)->value.y;
    *World().Get<DamageByFallingState>(character) = {
        .LastLocomotionPhase = LocomotionPhase::InAir, .FallingOriginY = y + height, .IsFalling = true};
    World().Get<LocomotionState>(character)->Phase = LocomotionPhase::OnGround;
    Run(3);
  }
};

TEST_F(DamageTest, ArmorAbsorbsDamageAndFallsOffWhenWornOut) {
  Player& victim = Join();
  Player& shooter = Join();
  const Entity character = CharacterOf(victim);
  const items::ItemPtr plate = raid->BattleSession().ItemsManager().Create(kPlate);
  ASSERT_TRUE(raid->BattleSession().GetPlayerEquipment(victim.playerIds[0])->EquipItem(*plate));
  Run(5);
  const auto torso = [&] { return FindBodyPart(*World().Get<BodyPartsList>(character), 0)->State.Health; };
  const float healthy = torso(), fresh = plate->GetComponent<items::DurabilityComponent>()->Durability();
  // Returns the health lost since the start of the test, not that of this shot alone. Two results
  // of 16 therefore mean that the second shot took nothing from the torso.
  const auto shoot = [&](float wear = 5) {
    World().Create(DamageEvent{.Target = character,
                               .Assaulter = CharacterOf(shooter),
                               .RandomSeed = 1,  // draws almost 0, with which a shot always pierces the armor
                               .Tick = World().Tick(),
                               .BodyPartId = 0,
                               .DamageData = {.Damage = 20, .ArmorDamage = wear, .ArmorPenetratedDamage = 1}});
    Run(5);
    return healthy - torso();
  };
  EXPECT_EQ(shoot(), 16) << "the plate absorbs a part of the damage";
  EXPECT_EQ(shoot(), 16) << "a second shot in a row doesn't pierce the plate";
  // The pierced plate loses ArmorPenetratedDamage, 1, and the plate that stops the shot loses
  // ArmorDamage, 5, which makes 6 for the two shots.
  EXPECT_FLOAT_EQ(plate->GetComponent<items::DurabilityComponent>()->Durability(), fresh - 6);

  // The wear equals the durability of the new plate, more than the fresh - 6 that is left, so a
  // single stopped shot wears it out.
  shoot(fresh);
  // The plate has to leave the equipment and turn up as a dropped entity under the same item id,
  // so both sides are checked.
  const Entity dropped = raid->BattleSession().SceneObjectManager().FindItemEntity(plate->Id());
  EXPECT_TRUE(World().Has<DroppedItem>(dropped)) << "worn-out armor falls off";
  EXPECT_FALSE(raid->BattleSession().GetPlayerEquipment(victim.playerIds[0])->FindItem(plate->Id()));
}

TEST_F(DamageTest, WornArmorIsRepairedUnderFire) {
  Player& victim = Join();
  const Entity character = CharacterOf(victim);
  const items::ItemPtr plate = raid->BattleSession().ItemsManager().Create(kPlate);
  auto& durability = *plate->GetComponent<items::DurabilityComponent>();
  durability.SetDurability(10);
  ASSERT_TRUE(raid->BattleSession().GetPlayerEquipment(victim.playerIds[0])->EquipItem(*plate));
  Run(5);
  // Marks the plate as part of a running operation, so that the hit comes in the middle of a
  // repair.
  plate->GetComponent<items::BaseComponent>()->SetParticipateInContinuousOperation(items::ContinuousOperationDto());
  // Both kinds of wear are 3, so the plate loses the same whether or not the shot pierces it, and
  // no seed is needed.
  World().Create(DamageEvent{.Target = character,
                             .Assaulter = character,
                             .Tick = World().Tick(),
                             .BodyPartId = 0,
                             .DamageData = {.Damage = 1, .ArmorDamage = 3, .ArmorPenetratedDamage = 3}});
  Run(5);
  // The repair changes the item, while combat keeps a state of its own in ArmorsList. The two must
  // be merged: if one simply overwrote the other, either the wear of 3 or the repair of 20 would
  // be lost. Both must end at 10 - 3 + 20 = 27.
  durability.Repair(20);
  Run(5);
  EXPECT_FLOAT_EQ(durability.Durability(), 10 - 3 + 20);
  EXPECT_FLOAT_EQ((*World().Get<ArmorsList>(character))[0].State.Durability, 10 - 3 + 20);
}

TEST_F(DamageTest, ShotOffArmorStartsAtItsBodyPart) {
  Player& victim = Join();
  const Entity character = CharacterOf(victim);
  const items::ItemPtr plate = raid->BattleSession().ItemsManager().Create(kPlate);
  ASSERT_TRUE(raid->BattleSession().GetPlayerEquipment(victim.playerIds[0])->EquipItem(*plate));
  Run(5);
  engine::HeadlessApp app;
  engine::SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
  // Links the character to a figure that has bones. No tick runs after this, so the height of 5
  // set below isn't replaced by the position of the entity.
  LinkCompanion(character, figure, TransformationCopyType::EntityToSceneObject, World());
  figure.GetTransform().SetPosition({0, 5, 0});
  engine::CommandBuffer commands(World());
  DroppedItemUtils::ShootOff(commands, raid->BattleSession(), victim.playerIds[0], *plate, {});
  // The request is only recorded until the buffer is played, so the query below has to come after
  // this.
  commands.Play();
  engine::Vec3 start;
  Each(engine::EntityQuery(World().NewQuery().All<DroppedItemSpawnRequest>()),
       [&](Entity request) { start = World().Get<DroppedItemSpawnRequest>(request)->Position; });
  // The figure stands at height 5, so the plate starts about 1.28 above its feet rather than at
  // the origin of the character.
  EXPECT_NEAR(start.y, 6.28f, 0.1f) << "the plate falls from the chest";
}

TEST_F(DamageTest, InfiniteArmorStopsHitAfterHit) {
  Player& victim = Join();
  const Entity character = CharacterOf(victim);
  Run(5);
  // The vest is written straight into the components, with no item behind it. SetDurability comes
  // after the initializer because it reads MaxDurability from it.
  WornArmor vest{.State = {.ArmorClass = 4,
                           .MaxDurability = items::DurabilityComponent::kInfiniteDurability,
                           .DecreaseArmorClassThreshold = 0.5f}};
  vest.State.SetDurability(vest.State.MaxDurability);
  World().Get<ArmorsList>(character)->Add(vest);
  // The link joins the first armor in the list to body part 0, the part that is hit below. The
  // character must wear no other armor, or the vest wouldn't have index 0.
  World().Get<ArmorLinks>(character)->Add({0, 0});
  for (int i = 0; i < 3; ++i) {
    World().Create(DamageEvent{.Target = character,
                               .Assaulter = character,
                               .RandomSeed = 1,
                               .Tick = World().Tick(),
                               .BodyPartId = 0,
                               .DamageData = {.Damage = 1, .ArmorDamage = 1e9f, .ArmorPenetratedDamage = 1e9f}});
    Run(5);
  }
  // The copy in the player's client is checked too, as the infinite value has to survive
  // replication unchanged.
  for (const ArmorsList* armors : {World().Get<ArmorsList>(character),
                                   victim.client.GetWorld().Get<ArmorsList>(victim.client.CopyOf(character))}) {
    ASSERT_EQ(armors->Count(), 1);
    EXPECT_EQ(ArmorUtils::CalculateArmorCurrentClass((*armors)[0].State), 4);
    EXPECT_EQ((*armors)[0].State.Durability, items::DurabilityComponent::kInfiniteDurability);
  }
}

TEST_F(DamageTest, HitsApplyTheirEffects) {
  const Entity character = CharacterOf(Join());
  // Sends one hit with the given effect to the leg, part 3, and returns a copy of that part as it
  // is 3 ticks later. The fixed seed makes the chance draws the same on every run.
  const auto hit = [&](const items::DamageEffectData& effect) {
    World().Create(DamageEvent{.Target = character,
                               .Assaulter = character,
                               .RandomSeed = 1,
                               .Tick = World().Tick(),
                               .BodyPartId = 3,
                               .Direction = {0, 0, 1},
                               .DamageData = {.Damage = 1, .MinDamage = 1},
                               .DamageEffectData = effect});
    Run(3);
    return *FindBodyPart(*World().Get<BodyPartsList>(character), 3);
  };
  EXPECT_TRUE(hit({.EnableLeakageEffect = true, .LeakageChance = 100}).Has(items::BodyPartStatus::Leaking));
  EXPECT_TRUE(hit({.EnableJammedEffect = true, .JammedChance = 100}).Has(items::BodyPartStatus::Jammed));
  hit({.EnableStunEffect = true, .StunEffectSettings = {.DurationRange = {5, 5}}});
  EXPECT_EQ(World().Get<CharacterState>(character)->Action, CharacterBase::Action::StunPerforming);
  hit({.EnableKnockBackEffect = true,
       .KnockBackEffectSettings = {.VelocityRange = {3, 3}, .DurationRange = {1, 1}, .StopDurationRange = {1, 1}}});
  // The impact velocity has two axes on the ground, so a push along z in the world shows up as y
  // here.
  EXPECT_NEAR(World().Get<LocomotionImpactState>(character)->ImpactLocalVelocity.y, 3, 0.01);

  // This comes last because it leaves the character dead.
  const BodyPart leg = hit({.EnableKillFromDismemberEffect = true, .KillFromDismemberChance = 1, .DismemberChance = 1});
  EXPECT_TRUE(leg.IsDismembered());
  EXPECT_EQ(World().Get<HealthState>(character)->Health, 0) << "the loss of a leg can kill";
}

// Two explosions hit five parts each, and all ten events are waiting when the first tick runs.
// Hits with the same ProjectileId push once, so the speed is 2 * 3 = 6 and not 10 * 3 = 30. A push
// must also add to the one before instead of replacing it.
TEST_F(DamageTest, EachExplosionPushesABodyOnce) {
  const Entity character = CharacterOf(Join());
  for (const uint64_t explosion : {1, 2})
    for (const int32_t part : {0, 1, 2, 3, 4})
      World().Create(DamageEvent{
          .Target = character,
          .Tick = World().Tick(),
          .BodyPartId = part,
          .ProjectileId = explosion,
          .Direction = {0, 0, 1},
          .DamageData = {.Damage = 0.1f, .MinDamage = 0.1f},
          .DamageEffectData = {.EnableKnockBackEffect = true,
                               .KnockBackEffectSettings = {
                                   .VelocityRange = {3, 3}, .DurationRange = {1, 1}, .StopDurationRange = {1, 1}}}});
  Run(3);
  EXPECT_NEAR(World().Get<LocomotionImpactState>(character)->ImpactLocalVelocity.y, 6, 0.01);
}

TEST_F(DamageTest, LateHitsStillHurt) {
  const Entity character = CharacterOf(Join());
  const auto health = [&] { return World().Get<HealthState>(character)->Health; };
  const float healthy = health();
  // The tick is unsigned, so the world must have run at least 9 ticks, or the subtraction would
  // wrap round to a huge number.
  const auto hit = [&](uint32_t age) {
    World().Create(DamageEvent{.Target = character,
                               .Tick = World().Tick() - age,
                               .BodyPartId = 3,
                               .DamageData = {.IsMeleeDamage = true, .Damage = 2}});
  };
  // The hit of age 3 is older than the first one already handled, and the one of age 9 older
  // still. All must count, for 3 * 2 = 6.
  for (const uint32_t age : {0, 9, 3}) {
    hit(age);
    Run(1);
  }
  EXPECT_EQ(healthy - health(), 6);
  World().Remove<BodyPartsList>(character);
  // No tick runs between these hits, so both of age 0 carry the same tick and count as one. With
  // the one of age 9 that makes 2 * 2 = 4 on top of the earlier 6.
  for (const uint32_t age : {0, 0, 9}) hit(age);
  Run(1);
  EXPECT_EQ(healthy - health(), 6 + 4) << "a character without body parts is hurt once for each tick";
}

TEST_F(DamageTest, RepairsReachTheCharacterAndItsPartItems) {
  BodyPartsRepairManager manager(raid->BattleSession(), events);
  // The manager must be listening before the repair event is published below.
  manager.Start();
  Player& player = Join();
  const Entity character = CharacterOf(player);
  const auto health = [&] { return World().Get<HealthState>(character)->Health; };
  const float healthy = health();
  World().Create(DamageEvent{.Target = character,
                             .Tick = World().Tick(),
                             .BodyPartId = 3,
                             .DamageData = {.IsMeleeDamage = true, .Damage = 15}});
  Run(3);
  const items::IHealthDataProvider& provider = *raid->BattleSession().FindPlayer(player.playerIds[0])->CharacterHealth;
  EXPECT_EQ(health(), healthy - 15);
  EXPECT_FALSE(provider.IsFullHealth());
  items::RepairBodyPartEventArgs repair;
  repair.PlayerId = player.playerIds[0];
  repair.RepairTask = {.BodyPartId = 3, .Health = 10};
  events.Publish(repair);
  Run(3);
  EXPECT_EQ(health(), healthy - 5);
  const BodyPart& leg = *FindBodyPart(*World().Get<BodyPartsList>(character), 3);
  const items::Item* item = raid->BattleSession().ItemsManager().Find(leg.ItemId);
  // The body part item holds its own copy of the state. It must follow both the damage and the
  // repair, or the item would show another health than the character.
  EXPECT_EQ(item->GetComponent<items::BodyPartComponent>()->BodyPartState(), leg.State);
}

TEST_F(DamageTest, BrokenPartsGoOnHurting) {
  const Entity character = CharacterOf(Join());
  // Looks the part up anew at each call and returns a reference, so that the test can also write
  // its status.
  const auto part = [&](int32_t id) -> BodyPart& { return *FindBodyPart(*World().Get<BodyPartsList>(character), id); };
  const auto hit = [&](int32_t id, float damage) {
    World().Create(DamageEvent{.Target = character,
                               .Tick = World().Tick(),
                               .BodyPartId = id,
                               .DamageData = {.IsMeleeDamage = true, .Damage = damage}});
    Run(3);
  };
  part(1).State.Status = items::BodyPartStatus::Leaking;
  hit(1, 1);
  // Taken after the hit, so that what is lost later can only come from the leak. The torso is
  // recorded to show that a leak stays in its own part.
  const float arm = part(1).State.Health, torso = part(0).State.Health;
  Run(120);
  EXPECT_LT(part(1).State.Health, arm) << "a leaking arm loses health";
  EXPECT_EQ(part(0).State.Health, torso);
  // Once the part is healed its entry must go from the effects as well, not just stop hurting.
  part(1).State.Status = items::BodyPartStatus::Normal;
  Run(3);
  EXPECT_TRUE(World().Get<BodyPartStatusEffects>(character)->IsEmpty());

  hit(3, 500);
  // Taken once the leg is broken and any excess damage has been spread, so the comparison covers
  // only what happens afterwards.
  const float health = World().Get<HealthState>(character)->Health;
  Run(120);
  EXPECT_EQ(World().Get<HealthState>(character)->Health, health)
      << "a broken leg doesn't hurt while the character stands still";
  // Taking the first entry relies on the broken leg having added one. Clearing IsJumped and
  // setting the Jump phase makes the system see a new jump, which is a use of the leg.
  World().Get<BodyPartStatusEffects>(character)->begin()->Use.IsJumped = false;
  World().Get<LocomotionState>(character)->Phase = LocomotionPhase::Jump;
  Run(4);
  EXPECT_LT(World().Get<HealthState>(character)->Health, health);
}

TEST_F(DamageTest, KnifeStrikesAreSentToOtherPlayersOnly) {
  const Player &attacker = Join(), &target = Join(), &watcher = Join();
  const Entity victim = CharacterOf(target);
  // Runs the ticks one by one and writes down the strikes each client receives as text. A message
  // is destroyed once it is read, so it isn't counted again in the next tick; the list is a copy,
  // which allows that during the loop.
  const auto countSeen = [&](const DamageEvent& blow) {
    World().Create(DamageEvent(blow));
    std::string seen;
    for (int i = 0; i < 30; ++i) {
      Run(1);
      for (const Player* player : {&attacker, &target, &watcher}) {
        const engine::EntityQuery hits = player->client.GetWorld().NewQuery().All<HitEventMessage>();
        for (const Entity hit : hits.ToList()) {
          const auto& message = *player->client.GetWorld().Get<HitEventMessage>(hit);
          seen +=
              engine::Format("{0}: {1} at {2}, ", player->playerIds[0], message.EffectDataId, message.HitPosition.y);
          player->client.GetWorld().Destroy(hit);
        }
      }
    }
    return seen;
  };
  DamageEvent blow{.Target = victim,
                   .Assaulter = CharacterOf(attacker),
                   .EffectDataId = 3,
                   .RandomSeed = 7,
                   .Tick = World().Tick(),
                   .BodyPartId = 1,
                   .HitBoxEntity = victim,
                   .HitPosition = {0, 1.25f, 0},
                   .DamageData = {.IsMeleeDamage = true, .Damage = 1}};
  // The attacker is missing from the text. Within a tick the clients are read in the order in
  // which they joined, so the target comes before the watcher.
  EXPECT_EQ(countSeen(blow),
            engine::Format("{0}: 3 at 1.25, {1}: 3 at 1.25, ", target.playerIds[0], watcher.playerIds[0]));
  // The second call sends the same blow except for the hit box, so its absence alone decides that
  // no message goes out.
  blow.HitBoxEntity = {};
  EXPECT_EQ(countSeen(blow), "") << "a wound that goes on hurting isn't sent as a strike";
}

// Damage statuses are set in the server's world, and their effects are counted in the player's own
// world through HealthLocalState. Both entities stand for the same character, but they belong to
// different worlds and can't be exchanged.
TEST_F(DamageTest, HurtPartsCauseAnEffectOnceAPeriod) {
  Player& player = Join();
  engine::World& own = player.client.GetWorld();
  // These singletons and the client items must be in place before the ticks below, after which the
  // local state is expected to exist.
  own.SetSingle(net::LocalPlayerId{player.playerIds[0]});
  own.SetSingle(net::GlobalGameTime());
  ClientItems client(player, *repositories, clientEvents);
  client.EnterWorld(*scope);
  client.Equip(*raid->BattleSession().GetPlayerEquipment(player.playerIds[0]));
  Run(30);
  const Entity character = player.client.CopyOf(CharacterOf(player));
  ASSERT_TRUE(own.Has<HealthLocalState>(character)) << log.Text();
  const auto part = [&](int32_t id) -> BodyPart& {
    return *FindBodyPart(*World().Get<BodyPartsList>(CharacterOf(player)), id);
  };
  // Counts in how many of 300 ticks the DamageTick changed. Running one tick at a time is needed,
  // since several changes in a longer run would look like one.
  const auto countTimes = [&] {
    int count = 0;
    for (int i = 0; i < 300; ++i) {
      const uint32_t before = own.Get<HealthLocalState>(character)->DamageTick;
      Run(1);
      count += own.Get<HealthLocalState>(character)->DamageTick != before;
    }
    return count;
  };
  EXPECT_EQ(countTimes(), 0);
  part(3).State.Status = items::BodyPartStatus::Jammed;
  EXPECT_EQ(countTimes(), 0) << "a jammed leg has no effect while it isn't used";
  // The box is 1 high and centred at -0.5, so its top lies at height 0. The server's world and the
  // player's each get one, so that the sprint has the same ground in both.
  for (engine::World* world : {&World(), &own})
    world->Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                  engine::Collider::Box({.size = {200, 1, 200}}, {.belongsTo = 1}));
  own.Add(player.client.Connection(), engine::CommandTarget{character});
  UserCommands sprint{.Velocity = {0, 0, 1}};
  sprint.Buttons.SetAll(Buttons::Sprint);
  player.client.Command(sprint);
  // One second at 60 ticks lets the sprint get going before counting starts. The same wait after
  // the empty command lets it end, or a last effect could spoil the count of 0.
  Run(60);
  // 300 ticks are 5 seconds, and an effect every 2 seconds gives 2 in whole numbers. The tolerance
  // of 1 allows for where in the period the count begins.
  EXPECT_NEAR(countTimes(), 300 / 60 / 2, 1) << "a jammed leg has an effect while the character sprints";
  player.client.Command(UserCommands());
  Run(60);
  EXPECT_EQ(countTimes(), 0);
  part(3).State.Status = items::BodyPartStatus::Normal;
  part(1).State.Status = items::BodyPartStatus::Leaking;
  EXPECT_NEAR(countTimes(), 300 / 60 / 2, 1);
  // A leak comes from no side, so no direction is left for the effect.
  EXPECT_EQ(own.Get<HealthLocalState>(character)->DamageDirection, engine::Vec3());
}

TEST_F(DamageTest, AShotArmBleedsUntilItIsRepaired) {
  BodyPartsRepairManager manager(raid->BattleSession(), events);
  manager.Start();
  Player& player = Join();
  const Entity character = CharacterOf(player);
  const auto arm = [&]() -> const BodyPart& { return *FindBodyPart(*World().Get<BodyPartsList>(character), 1); };
  // The effect chances come from the real cartridge template, so the test also covers its data and
  // not just the rule.
  const auto& cartridge = *repositories->GetRepository<items::IItemTemplatesRepository>()
                               ->GetData(kCartridges)
                               .GetComponent<items::CartridgeComponent>();
  // Together the hits do at most 400 * 0.01 = 4 damage, so the arm should leak long before it
  // could be broken.
  for (int i = 0; i < 400; ++i)  // far more hits than it takes to make the arm leak
    World().Create(DamageEvent{.Target = character,
                               .Tick = World().Tick(),
                               .BodyPartId = 1,
                               .DamageData = {.Damage = 0.01f, .MinDamage = 0.01f},
                               .DamageEffectData = cartridge.DamageEffectData()});
  Run(3);
  ASSERT_TRUE(arm().Has(items::BodyPartStatus::Leaking)) << log.Text();
  const float shot = arm().State.Health;
  Run(120);
  const float bled = arm().State.Health;
  EXPECT_LT(bled, shot);
  items::RepairBodyPartEventArgs repair;
  repair.PlayerId = player.playerIds[0];
  // Only a status is named and no health, so the leak must end while the health stays at exactly
  // what it was when the repair was asked for.
  repair.RepairTask = {.BodyPartId = 1, .Status = items::BodyPartStatus::Leaking};
  events.Publish(repair);
  Run(120);
  EXPECT_FALSE(arm().Has(items::BodyPartStatus::Leaking));
  EXPECT_EQ(arm().State.Health, bled);
}

TEST_F(DamageTest, ReplacedPartsGetNewStatusAndModifiers) {
  BodyPartReplacementListener listener(events, raid->BattleSession());
  listener.Start();
  Player& player = Join();
  const Entity character = CharacterOf(player);
  BodyPartsList& parts = *World().Get<BodyPartsList>(character);
  BodyPart& arm = *FindBodyPart(parts, 1);
  arm.State.Status = items::BodyPartStatus::Leaking;
  arm.State.Health = 10;
  // Lets the changed arm settle before the swap, so that its old status and health are known to
  // the systems.
  Run(3);
  const auto tight = std::make_shared<items::AttributeRelativeModifier>();
  tight->AttributeId = items::AttributeId::LeakageDamageMultiplier;
  // A relative change of -0.5 halves the multiplier, which is why part 2 is compared with 0.5
  // times that of part 1 after the swap.
  tight->RelativeChange = -0.5f;
  const items::AttributeModifierComponentData modifier{
      {{.ActivationType = items::AttributeModifierComponent::ActivationType::Equipped,
        .AttributeModificationSource =
            std::make_shared<items::AttributeModificationsSource>(std::vector<items::AttributeModifierPtr>{tight})}}};
  items::Item* const other = raid->BattleSession().ItemsManager().Find(FindBodyPart(parts, 2)->ItemId);
  ASSERT_TRUE(other->AddComponent(std::make_unique<items::AttributeModifierComponent>(modifier)));
  const items::Item& leg = *raid->BattleSession().ItemsManager().Find(FindBodyPart(parts, 3)->ItemId);
  ASSERT_TRUE(raid->BattleSession().GetPlayerEquipment(player.playerIds[0])->RemoveItem(leg));
  const auto hitTorso = [&] {
    World().Create(DamageEvent{.Target = character,
                               .Tick = World().Tick(),
                               .BodyPartId = 0,
                               .DamageData = {.IsMeleeDamage = true, .Damage = 500}});
    Run(3);
  };
  // This empties the torso without killing, as death needs a further hit of another tick. The swap
  // thus happens while the character is close to death.
  hitTorso();
  ASSERT_FALSE(World().Has<IsDeadState>(character));
  events.Publish(items::ItemsSwapEvent(1, arm.ItemId, other->Id()));
  Run(3);
  EXPECT_EQ(FindBodyPart(parts, 2)->LeakageDamageMultiplier, 0.5f * FindBodyPart(parts, 1)->LeakageDamageMultiplier);
  const BodyPart& replaced = *FindBodyPart(*World().Get<BodyPartsList>(character), 1);
  // The leak doesn't carry over to the new state, though the health of 10 does.
  EXPECT_EQ(replaced.State.Status, items::BodyPartStatus::Damaged);
  EXPECT_EQ(replaced.State.Health, 10);
  // The leg was taken off the equipment, yet its part stays in the list, marked immortal, so
  // lookups by id still find it.
  const BodyPart* lost = FindBodyPart(*World().Get<BodyPartsList>(character), 3);
  EXPECT_TRUE(lost && lost->IsImmortal);
  // The hit comes ticks after the one that emptied the torso, so it kills, provided the swap
  // didn't reset the torso.
  hitTorso();
  EXPECT_TRUE(World().Has<IsDeadState>(character)) << "a new arm doesn't save a character with a broken torso";
}

TEST_F(DamageTest, AttackersAreToldOfTheirHits) {
  const Entity target = CharacterOf(Join());
  Player& shooter = Join();
  engine::World& client = shooter.client.GetWorld();
  client.SetSingle(net::GlobalGameTime());
  World().Create(DamageEvent{.Target = target,
                             .Assaulter = CharacterOf(shooter),
                             .Tick = World().Tick(),
                             .BodyPartId = 5,
                             .HitPosition = {1.23456f, -2.5f, 0},
                             .DamageData = {.IsMeleeDamage = true, .Damage = 5}});
  Run(20);
  std::vector<RemoteDamageEventMessage> messages;
  Each(client.NewQuery().All<RemoteDamageEventMessage>(),
       [&](Entity entity) { messages.push_back(*client.Get<RemoteDamageEventMessage>(entity)); });
  ASSERT_EQ(messages.size(), 1u);
  EXPECT_EQ(messages[0].AssaulterPlayerId, shooter.playerIds[0]);
  // The rest below a millimetre is cut off, not rounded: 1.23456 becomes 1.234, where rounding
  // would give 1.235.
  EXPECT_EQ(messages[0].HitPosition, (engine::Vec3{1.234f, -2.5f, 0})) << "the position is sent in millimetres";
  EXPECT_EQ(messages[0].Damage, 5);
}

TEST_F(DamageTest, GasIsFeltOnlyWithoutAMask) {
  Player& player = Join();
  engine::World& client = player.client.GetWorld();
  client.SetSingle(net::GlobalGameTime());
  const auto isFelt = [&](float radiationResistance) {
    World().Get<CharacterAttributesState>(CharacterOf(player))->RadiationResistance = radiationResistance;
    World().Create(DamageEvent{.Target = CharacterOf(player),
                               .Tick = World().Tick(),
                               .DamageData = {.Damage = 1, .ImpactType = items::DamageImpactType::Radiation}});
    Run(20);
    return engine::EntityQuery(client.NewQuery().All<RemoteDamageEventMessage>()).Count() > 0;
  };
  // The resistant case must come first. Messages stay in the client's world, so one from an
  // earlier call would make a later one count as felt.
  EXPECT_FALSE(isFelt(100));
  EXPECT_TRUE(isFelt(0));
}

TEST_F(DamageTest, TheDeadTellOfTheirKillers) {
  Player& victim = Join();
  Player& killer = Join();
  const Entity character = CharacterOf(victim);
  const int32_t victimId = victim.playerIds[0], killerId = killer.playerIds[0];
  std::vector<meta::KillEventArgs> kills;
  // The handler writes to a local list, so it is removed by the same key at the end of the test.
  events.Subscribe<meta::KillEventArgs>([&](const meta::KillEventArgs& kill) { kills.push_back(kill); }, this);

  const float health = World().Get<HealthState>(character)->Health;
  const auto hit = [&](float damage) {
    World().Create(DamageEvent{.Target = character,
                               .Assaulter = CharacterOf(killer),
                               .Tick = World().Tick(),
                               .BodyPartId = 5,
                               .Distance = 12,
                               .DamageData = {.IsMeleeDamage = true, .Damage = damage}});
    Run(10);
  };
  hit(5);
  EXPECT_EQ(World().Get<HealthState>(character)->Health, health - 5);
  EXPECT_TRUE(kills.empty());
  hit(500);
  hit(1);
  // Checked after both hits, so it doesn't matter which of them kills, as long as a hit on the
  // dead doesn't report a second kill.
  ASSERT_EQ(kills.size(), 1u) << log.Text();
  EXPECT_EQ(kills[0].AssaulterPlayerId, killerId);
  EXPECT_EQ(kills[0].VictimPlayerId, victimId);
  EXPECT_EQ(kills[0].BodyPart, 5);
  const BattleSession& session = raid->BattleSession();
  EXPECT_TRUE(session.IsPlayerDead(victimId));

  // The event carries only the id of the chip. The chip item itself must still be found after the
  // death and name both victim and killer by account, not by player id.
  ASSERT_TRUE(kills[0].VictimAuthenticatorChipId);
  const items::Item* chip = session.ItemsManager().Find(*kills[0].VictimAuthenticatorChipId);
  ASSERT_TRUE(chip);
  const auto& story = *chip->GetComponent<items::AuthenticatorChipComponent>();
  EXPECT_EQ(story.AccountId, session.GetPlayerAccount(victimId)->GetId());
  ASSERT_TRUE(story.Killer);
  EXPECT_EQ(story.Killer->AccountId, session.GetPlayerAccount(killerId)->GetId());

  engine::World& client = killer.client.GetWorld();
  const engine::EntityQuery messages = client.NewQuery().All<IsDeadMessage>();
  ASSERT_EQ(messages.Count(), 1) << "the other players are told of the death";
  EXPECT_EQ(client.Get<IsDeadMessage>(messages.First())->KilledByPlayerId, killerId);
  events.UnsubscribeByKey(this);
}

TEST_F(DamageTest, KilledBotGivesTheExperienceOfItsKind) {
  const Entity character = CharacterOf(Join());
  const Entity killer = CharacterOf(Join());
  // Turns a joined player into a bot by linking it to settings, from which the experience for the
  // kill is read.
  World().Add(character, CharacterBotOwner{World().Create(AIControllerSettings{.ExperienceForKill = 30})});
  for (int i = 0; i < 2; ++i) {  // the first hit destroys the head, the second spreads to the body
    World().Create(DamageEvent{.Target = character,
                               .Assaulter = killer,
                               .Tick = World().Tick(),
                               .BodyPartId = 5,
                               .DamageData = {.IsMeleeDamage = true, .Damage = 500}});
    Run(10);
  }
  // Exactly one entry is expected, so a kill must not be rewarded again by hits that come later.
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Experience for kill 30"), 1) << log.Text();
}

TEST_F(DamageTest, DeepFallsHurt) {
  const Entity character = CharacterOf(Join());
  auto& state = *World().Get<DamageByFallingState>(character);
  const float healthy = World().Get<HealthState>(character)->Health;
  const auto land = [&](float height) {
    Land(character, height);
    return World().Get<HealthState>(character)->Health;
  };
  // At -30 the fall must take its origin from the current height. Were it left at the 0 of the
  // reset state, merely appearing in the air would count as a fall of 30.
  World().Get<engine::Position>(character)->value.y = -30;
  state = {};
  World().Get<LocomotionState>(character)->Phase = LocomotionPhase::InAir;  // the character is first seen in the air
  Run(1);
  EXPECT_LT(state.FallingOriginY, -20);
  EXPECT_EQ(land(3), healthy);
  const float hurt = land(6);
  EXPECT_LT(hurt, healthy - 20);
  EXPECT_GT(hurt, 0);
  // The tick is one ahead, so that the hit coincides with the landing staged by the next call. The
  // fall must not be dropped as a repeated hit of that tick.
  World().Create(DamageEvent{.Target = character,
                             .Tick = World().Tick() + 1,
                             .BodyPartId = 1,
                             .DamageData = {.IsMeleeDamage = true, .Damage = 1}});
  EXPECT_EQ(land(30), 0) << "a fall also hurts a character that is hit while it lands";
}

TEST_F(DamageTest, WhoWoundsHimselfStaysTheVictimOfHisAttacker) {
  const Entity attacker = CharacterOf(Join());
  std::vector<int32_t> killers;
  events.Subscribe<meta::KillEventArgs>(
      [&](const meta::KillEventArgs& kill) { killers.push_back(kill.AssaulterPlayerId); }, this);
  const Entity wounded = CharacterOf(Join()), recovered = CharacterOf(Join()), healthy = CharacterOf(Join());
  const auto hit = [&](Entity victim, Entity assaulter) {
    World().Create(DamageEvent{.Target = victim,
                               .Assaulter = assaulter,
                               .Tick = World().Tick(),
                               .BodyPartId = 1,
                               .DamageData = {.IsMeleeDamage = true, .Damage = 1}});
  };
  hit(recovered, attacker);
  // The first victim is hit 1902 ticks before the landings begin, almost 32 seconds at 60 ticks,
  // and the second only 202 before. The attacker must be forgotten for the first and remembered
  // for the second.
  Run(1700);
  hit(wounded, attacker);
  Run(2);
  hit(wounded, wounded);  // with his own grenade
  Run(200);
  // The landings follow one another, so the kills arrive in this order. A fall with no remembered
  // attacker is put down to the victim itself, which gives the last two ids.
  for (const Entity victim : {wounded, recovered, healthy}) Land(victim, 30);
  const auto idOf = [&](Entity character) { return World().Get<net::PlayerId>(character)->Value; };
  EXPECT_EQ(killers, (std::vector{idOf(attacker), idOf(recovered), idOf(healthy)}));
  events.UnsubscribeByKey(this);
}

}  // namespace battle
