/*
 * Kills a character on the server and follows what the server and the clients make of it: death
 * messages, ragdoll state, searching, looting, dropped weapons and the removal of the body. A
 * typical test creates damage, runs ticks while client events are processed, and then compares the
 * server's world with a client's copy of the same character. The worlds have their own entities,
 * so CopyOf translates from the server's to a client's, while items are matched by their ids.
 */
#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/damage/DeathCleanUp.h"
#include "battle/rules/damage/DeathMessages.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/zones/DamageZones.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/processing/ItemsOperationReceiver.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"
#include "net/world/InjectionExtensions.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

namespace {

const UniqueId kPistol = *UniqueId::Parse("17e00000-0000-4000-8000-000000000020");
constexpr items::EquipmentSlotType kRifleSlot = items::EquipmentSlotType::PrimaryWeapon;

}  // namespace

// A killer and a victim, both players, and the killer's client.
class DeathTest : public RunningRaidTest {
 protected:
  DeathTest() : RunningRaidTest({.overUdp = true}) {
    victim = &Join();
    killer = &Join();
    body = CharacterOf(*victim);
  }
  // Gives the server's equipment. What a client knows has to be read from its own session, and the
  // two can differ until messages have been handled.
  items::Equipment& EquipmentOf(const Player& player) {
    return *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  }
  void EnterWorld(ClientItems& client) {
    client.session.EntityManager().SetSingle(net::GlobalGameTime());
    client.EnterWorld(*scope);
  }
  // There are no ragdolls without scenes.
  static void DieByAnimation(engine::World& world, Entity character) {
    world.Get<CharacterSettings>(character)->Value.DeathAnimation =
        items::CharacterSettingsData::DeathAnimationType::AnimationOnly;
  }
  // Alternates one tick with one round of client events, so that clients handle messages between
  // ticks instead of in one heap at the end.
  void RunBoth(int count = 30) {
    for (int i = 0; i < count; ++i) {
      Run(1);
      clientEvents.ProcessEvents(0);
    }
  }
  // Only creates the event. The character dies in the ticks that follow, so a caller has to run
  // the raid before checking anything.
  void Kill(const items::DamageEffectData& effect = {}, int32_t bodyPartId = 0) {
    World().Create(DamageEvent{.Target = body,
                               .Assaulter = CharacterOf(*killer),
                               .RandomSeed = 1,
                               .Tick = World().Tick() - 10,  // the killer's client reports an earlier hit
                               .BodyPartId = bodyPartId,
                               .Direction = {0, 0, 1},
                               .DamageData = {.InstantKill = true,
                                              .IsMeleeDamage = true,
                                              .Damage = 500,
                                              .ImpactType = items::DamageImpactType::Projectile},
                               .DamageEffectData = effect});
  }

  Player* victim = nullptr;
  Player* killer = nullptr;
  Entity body;
};

// Goes through a whole robbery: the death, a look at what the victim wears, a search that reveals
// the pockets, and the move of the rifle to the killer.
TEST_F(DeathTest, TheDeadAreSearchedAndRobbed) {
  items::Equipment& equipment = EquipmentOf(*victim);
  // Both pointers come from the server before the death. Their ids serve to find the items on the
  // client, and the rifle's pointer shows at the end that the same object has moved.
  const items::Item* rifle = equipment.GetItemFromSlot(kRifleSlot);
  const items::Item* magazine =
      equipment.GetItemFromSlot(items::EquipmentSlotType::AssaultVest)->Container()->GetItemAtIndex(0);
  ASSERT_TRUE(rifle && magazine);
  // The killer's rifle slot has to be free, as the victim's rifle is equipped into it at the end.
  EquipmentOf(*killer).RemoveItemFromSlot(EquipmentOf(*killer).GetSlotTypeIndex(kRifleSlot));

  ClientItems client(*killer, *repositories, clientEvents);
  EnterWorld(client);
  client.session.EnsurePlayerExist(killer->playerIds[0]).Attributes =
      std::make_unique<CharacterAttributesDataProvider>(client.session, killer->playerIds[0]);
  client.session.SetPlayerItemProvider(killer->playerIds[0],
                                       std::make_unique<items::SessionItemStatusForAccount>(false), nullptr);
  // Connects the killer's channel with the operations of the client session. This has to be in
  // place before the search starts.
  items::ItemsOperationReceiver receiver(killer->channel.Processor(), client.session.ItemsOperationProcessor());
  receiver.Subscribe();
  RunBoth();
  const Entity copy = killer->client.CopyOf(body);
  engine::World& clientWorld = killer->client.GetWorld();
  EXPECT_FALSE(World().Has<Inspectable>(body) || clientWorld.Has<Inspectable>(copy))
      << "living players can't be searched";

  World().Get<CharacterState>(body)->ActiveEquipmentId = {};  // otherwise the rifle flies out of the hands
  DieByAnimation(World(), body);
  DieByAnimation(clientWorld, copy);
  Kill();
  RunBoth(120);
  for (const auto& [world, character] : {std::pair(&World(), body), {&clientWorld, copy}}) {
    SCOPED_TRACE(world->Name());
    EXPECT_TRUE(world->Has<IsDeadState>(character) && world->Has<Inspectable>(character)) << log.Text();
    EXPECT_FALSE(world->Has<engine::InPhysics>(character)) << "players don't run into a dead body";
  }
  // The item of the victim's character as the client knows it. Worn things are in its container
  // from the start, the content of pockets is added by the search, so the magazine must still be
  // missing here.
  const items::Item* seen = clientWorld.Get<ItemLink>(copy)->Item.get();
  ASSERT_TRUE(seen->IsContainer()) << log.Text();
  EXPECT_TRUE(seen->Container()->GetItem(rifle->Id())) << "the killer sees the rifle that the victim wears";
  EXPECT_FALSE(client.session.ItemsManager().Find(magazine->Id()))
      << "the killer doesn't see the items in the victim's pockets";

  clientWorld.Add(copy, Interaction{.CharacterEntity = killer->client.CopyOf(CharacterOf(*killer)),
                                    .PlayerId = killer->playerIds[0],
                                    .Action = InteractionAction::kInspect});
  // Each round runs 30 ticks and advances the client's operations by 0.5 s, the same span at 60
  // ticks per second. The 40 rounds give the search 20 s.
  for (int i = 0; i < 40; ++i) {
    RunBoth();
    client.session.ItemsOperationProcessor().Update(0.5f);
  }
  EXPECT_TRUE(seen->Container()->IsInspected()) << log.Text();
  EXPECT_TRUE(seen->Container()->GetItem(magazine->Id())) << log.Text();

  const items::Equipment& own = EquipmentOf(*killer);
  // The request names the items by id and the server does the move. The checks below cover three
  // places: the killer's slot, the victim's equipment and the client's view of the body.
  killer->channel.Processor().Send(items::EquipItemOperation(rifle->Id(), own.Id(), own.GetSlotTypeIndex(kRifleSlot)),
                                   nullptr);
  RunBoth(60);
  EXPECT_EQ(own.GetItemFromSlot(kRifleSlot), rifle) << log.Text();
  EXPECT_FALSE(equipment.IsEquipped(rifle->Id()));
  EXPECT_FALSE(seen->Container()->GetItem(rifle->Id())) << "other players see that the rifle is gone";
}

TEST_F(DeathTest, WithoutRagdollsBodiesAreSearchedAndRemovedInTime) {
  items::CharacterSettingsData& settings = World().Get<CharacterSettings>(body)->Value;
  // If ragdolls were off from the start, the first check below would not test a body that may
  // still fall.
  ASSERT_TRUE(settings.IsRagdollEnabled());
  Kill();
  Run(120);
  EXPECT_FALSE(World().Has<Inspectable>(body)) << "a body can't be searched while its ragdoll may still fall";
  World().Get<IsDeadState>(body)->RagdollEnabled = false;
  Run(5);
  EXPECT_TRUE(World().Has<Inspectable>(body)) << log.Text();
  World().Add(body, OptimizeDeadBodyTag());
  // The body has been dead for about 125 ticks, some 2 s at 60 per second, so a delay of 1 has
  // already run out and 5 more ticks are enough.
  World().Get<CharacterSettings>(body)->Value.DespawnAfterDeathDelay = 1;
  Run(5);
  EXPECT_FALSE(World().Exists(body));
}

TEST_F(DeathTest, SettingAllowsSearchingLivingPlayers) {
  const BattleSession& session = raid->BattleSession();
  EXPECT_FALSE(session.CanPlayerLootVictim(killer->playerIds[0], victim->playerIds[0]));
  configVars.Get("character.loot_alive_characters")->SetValue("true");
  EXPECT_TRUE(session.CanPlayerLootVictim(killer->playerIds[0], victim->playerIds[0]));
  // This player joins after the setting has changed. The test says nothing about the components of
  // characters that were in the raid before.
  const Entity other = CharacterOf(Join());
  EXPECT_TRUE(World().Has<InteractiveObject>(other) && World().Has<Inspectable>(other)) << log.Text();
}

TEST_F(DeathTest, ClientsLearnHowACharacterDied) {
  ClientItems client(*killer, *repositories, clientEvents);
  EnterWorld(client);
  RunBoth();
  engine::World& clientWorld = killer->client.GetWorld();
  const engine::EntityQuery deaths = clientWorld.NewQuery().All<IsDeadEvent>();
  // A weak hit on another body part comes first. If the death were described by this one instead
  // of the deadly hit, the check for the head shot would fail.
  World().Create(DamageEvent{.Target = body,
                             .Assaulter = CharacterOf(*killer),
                             .Tick = World().Tick(),
                             .BodyPartId = 2,
                             .DamageData = {.IsMeleeDamage = true, .Damage = 1}});
  RunBoth(5);
  // With both chances at 1 the head comes off for certain, so the result doesn't hang on a random
  // number.
  Kill({.EnableKillFromDismemberEffect = true, .KillFromDismemberChance = 1, .DismemberChance = 1}, BodyPart::kHeadId);
  std::vector<IsDeadEvent> seen;
  for (int i = 0; i < 60; ++i) {
    RunBoth(1);
    // Events are copied as they are seen, tick by tick. One death that stays for three ticks gives
    // three entries, so the size of the list measures how long it is announced.
    Each(deaths, [&](Entity entity) { seen.push_back(*clientWorld.Get<IsDeadEvent>(entity)); });
  }
  ASSERT_FALSE(seen.empty()) << log.Text();
  EXPECT_LE(seen.size(), 4u) << "a death is announced only for a few ticks";
  const Entity copy = killer->client.CopyOf(body);
  EXPECT_EQ(seen[0].Dead, copy);
  EXPECT_EQ(seen[0].KilledBy, killer->client.CopyOf(CharacterOf(*killer)));
  EXPECT_TRUE(seen[0].IsHeadShot() && seen[0].DiedFromDismember) << "the deadly hit counts, not the hit before";
  EXPECT_TRUE(FindBodyPart(*clientWorld.Get<BodyPartsList>(copy), BodyPart::kHeadId)->IsDismembered());
  EXPECT_TRUE(client.session.IsPlayerIsDead(victim->playerIds[0]));
  // Both worlds must hold the same random value. A client that drew its own would differ from the
  // server.
  EXPECT_EQ(clientWorld.Get<IsDeadState>(copy)->DeathRandomizer, World().Get<IsDeadState>(body)->DeathRandomizer);
  EXPECT_EQ(clientWorld.Get<IsDeadState>(copy)->ImpactSide, IsDeadState::AnimationSide::FromBack)
      << "a bullet that flies where the victim looks comes from behind";

  // Players joining later find the body.
  AnswerFinished();
  Player& late = Join();
  ClientItems lateClient(late, *repositories, clientEvents);
  EnterWorld(lateClient);
  RunBoth();
  const auto* state = late.client.GetWorld().Get<IsDeadState>(late.client.CopyOf(body));
  ASSERT_TRUE(state) << log.Text();
  // The late client must know that the body was dead on arrival, unlike the killer's client, which
  // saw the death happen.
  EXPECT_TRUE(state->IsSpawnedDead);
  RunBoth();
  EXPECT_TRUE(lateClient.session.GetPlayerEquipment(victim->playerIds[0]))
      << "the late client is told the equipment of the body";

  // A client that joined in the moment of the death has missed the message.
  engine::World& lateWorld = late.client.GetWorld();
  // State and tag are taken away together to imitate the missed message. Nobody is killed again,
  // so the state has to return within 150 ticks without a new death.
  lateWorld.Remove<IsDeadState>(late.client.CopyOf(body));
  lateWorld.Remove<IsDeadTag>(late.client.CopyOf(body));
  RunBoth(150);
  EXPECT_TRUE(lateWorld.Has<IsDeadState>(late.client.CopyOf(body)));
}

TEST(DeathMessageUtils, AShotgunPushesTheBodyWithAllItsPellets) {
  PhysicsImpacts impacts;
  // Eight pellets hitting two body parts make 16 impacts with an impulse of 1 each, all in the
  // tick that is asked for. Only 12 fit, yet the sum must stay 16, so the impulses of the other
  // four have to be added to entries that are kept.
  for (uint64_t pellet = 1; pellet <= 8; ++pellet)
    for (const int32_t bodyPart : {0, 3})
      impacts.Add({.ProjectileId = pellet, .BodyPartId = bodyPart, .ImpactImpulse = {0, 0, 1}, .Tick = 7});
  IsDeadMessage message;
  DeathMessageUtils::WriteImpactData(impacts, 7, message);
  EXPECT_EQ(message.OnDeathImpacts.Count(), 12) << "the message has no room for more";
  float push = 0;
  for (const auto& impact : message.OnDeathImpacts) push += impact.Impulse.z;
  EXPECT_EQ(push, 16);
}

TEST_F(DeathTest, DespawnedCharactersLeaveLootableBodies) {
  ClientItems client(*killer, *repositories, clientEvents);
  EnterWorld(client);
  RunBoth();
  engine::World& clientWorld = killer->client.GetWorld();
  const Entity copy = killer->client.CopyOf(body);
  // Server and client get the same settings before the death, so that both play an animation and
  // remove the body without a long delay.
  for (const auto& [world, character] : {std::pair(&World(), body), {&clientWorld, copy}}) {
    DieByAnimation(*world, character);
    world->Get<CharacterSettings>(character)->Value.OptimizeDeadBodyState = true;
    world->Get<CharacterSettings>(character)->Value.DespawnAfterDeathDelay = 0;
  }
  // Read while the character still exists. Its entity goes away later, and the id is what leads to
  // the lootable body left in its place.
  const UniqueId itemId = World().Get<ItemId>(body)->Value;
  const Entity flames = World().Create(DamageZone());
  // The link ties the flames to the body. They must be gone after 30 ticks, while the body itself
  // is still there.
  engine::AddLinked(World(), body, flames);
  Kill();
  RunBoth();
  EXPECT_TRUE(World().Exists(body)) << "the body stays for a moment";
  EXPECT_FALSE(World().Exists(flames));
  RunBoth(90);
  EXPECT_FALSE(World().Exists(body) || clientWorld.Exists(copy));
  // The same id is looked up on the server and on the client, since each has its own entity for
  // it.
  for (const BattleSession* session : {&raid->BattleSession(), &client.session}) {
    const Entity left = session->SceneObjectManager().FindItemEntity(itemId);
    ASSERT_TRUE(left) << log.Text();
    EXPECT_TRUE(session->EntityManager().Has<Inspectable>(left)) << log.Text();
    EXPECT_TRUE(session->EntityManager().Has<InteractiveObject>(left));
  }
  // A real distance is never negative. The equipment needs a place in the world even after the
  // victim's character has been removed.
  EXPECT_GE(raid->BattleSession().CalculateDistanceToItem(killer->playerIds[0], EquipmentOf(*victim).Id()), 0);

  AnswerFinished();
  Player& late = Join();
  ClientItems lateClient(late, *repositories, clientEvents);
  EnterWorld(lateClient);
  RunBoth();
  // A late client has to manage two things: find the body by its id, and know the equipment that
  // the body points to.
  const auto* access =
      late.client.GetWorld().Get<EquipmentAccess>(lateClient.session.SceneObjectManager().FindItemEntity(itemId));
  ASSERT_TRUE(access) << log.Text();
  EXPECT_TRUE(lateClient.session.FindEquipment(access->EquipmentId)) << "players who join later see a naked body";
}

TEST_F(DeathTest, DeadPlayersDropTheWeaponInHand) {
  items::Equipment& equipment = EquipmentOf(*victim);
  const items::ItemPtr pistol = raid->BattleSession().ItemsManager().Create(kPistol);
  // Makes room, as the new pistol goes into this very slot.
  equipment.RemoveItemFromSlot(equipment.GetSlotTypeIndex(items::EquipmentSlotType::Handgun));
  ASSERT_TRUE(equipment.EquipItem(*pistol, equipment.GetSlotTypeIndex(items::EquipmentSlotType::Handgun)));
  Run(5);
  // This id decides what falls. It points to the pistol, so the rifle has to stay in its slot
  // although it is a weapon too.
  World().Get<CharacterState>(body)->ActiveEquipmentId = pistol->Id();
  Kill();
  Run(60);
  EXPECT_FALSE(equipment.IsEquipped(*pistol));
  EXPECT_TRUE(raid->BattleSession().SceneObjectManager().FindItemEntity(pistol->Id())) << log.Text();
  EXPECT_TRUE(equipment.GetItemFromSlot(kRifleSlot)) << "only the weapon in hand drops";
}

// Each client makes the falling weapon by itself. Only clients that join later get the server's weapon.
TEST_F(DeathTest, DroppedWeaponOfADeadPlayerIsSeenOnce) {
  ClientItems client(*killer, *repositories, clientEvents);
  EnterWorld(client);
  RunBoth();
  // Taken before the death, while the weapon is still in the hand.
  const UniqueId weapon = World().Get<CharacterState>(body)->ActiveEquipmentId;
  Kill();
  RunBoth();
  AnswerFinished();
  Player& late = Join();
  ClientItems lateClient(late, *repositories, clientEvents);
  EnterWorld(lateClient);
  RunBoth(60);
  for (engine::World* world : {&World(), &killer->client.GetWorld(), &late.client.GetWorld()}) {
    int count = 0;
    const engine::EntityQuery items = world->NewQuery().All<DroppedItem>();
    // Each match adds 1 and other dropped items add 0. A client with both its own weapon and the
    // server's would count 2, a late client without one would count 0.
    Each(items, [&](Entity item) { count += world->Get<DroppedItem>(item)->Id == weapon; });
    EXPECT_EQ(count, 1) << world->Name() << log.Text();
  }
}

}  // namespace battle
