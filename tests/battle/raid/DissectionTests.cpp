/*
 * Cuts up bodies, monsters and crates and checks where the pieces go, on the server and on
 * clients. Two paths lead to a cut: some tests execute an operation directly on the server, while
 * others start a continuous one through a client, its channel or an interaction and run ticks
 * until it has ended. The fixture marks the victim as dead in the server's session, so a real kill
 * is needed only where a ragdoll is wanted. Clients learn the result through ticks and events,
 * which have to be run before their state is checked.
 */
#include <algorithm>

#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/dissect/BodyDissection.h"
#include "battle/rules/dissect/DissectMonsterOperation.h"
#include "battle/rules/ragdoll/RagdollComponents.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/InteractionUtils.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/serial/TypeNames.h"
#include "items/components/DissectableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/interactions/DissectOperations.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/dissect/DissectItemContinuousOperation.h"
#include "items/operations/processing/ItemsOperationReceiver.h"
#include "items/spawn/ItemPresets.h"
#include "net/time/GameTime.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using items::EquipmentSlotType;

namespace {

// The fixed part ends in nine digits, so the number must have exactly three to fill the last group
// of twelve: "184" gives 000000000184.
UniqueId TemplateId(const std::string& number) {
  return *UniqueId::Parse("17e00000-0000-4000-8000-000000000" + number);
}

// A player with a grinder, and a body.
class DissectionTest : public RunningRaidTest {
 protected:
  // The base class is set up first, since both Join calls need a running raid. The victim is dead
  // only by the session's flag; its character has not been hit. The grinder gets its content
  // before it is equipped.
  DissectionTest() : RunningRaidTest({.overUdp = true}), cutter(Join()), victim(Join()) {
    raid->BattleSession().SetPlayerIsDead(victim.playerIds[0], true);
    const items::ItemPtr grinder = Items().Create(TemplateId("184"));
    EXPECT_TRUE(grinder->Container()->AddItem(*Items().Create(TemplateId("185"))));
    EXPECT_TRUE(EquipmentOf(cutter).EquipItem(*grinder));
  }
  items::IItemsManager& Items() { return raid->BattleSession().ItemsManager(); }
  items::Equipment& EquipmentOf(const Player& player) {
    return *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  }
  // Executes the operation on the server in the name of the cutter, past the network. The target
  // may be a single body part or the item of the whole character.
  void Cut(const UniqueId& targetId) {
    items::DissectBodyOperation operation(targetId);
    operation.ExecuteAuthoritative(raid->BattleSession().ItemsOperationContext(),
                                   raid->BattleSession().GetPlayerConnectionId(cutter.playerIds[0]));
  }
  // Like Run, but handles the clients' events after each tick. The loop ends at zero, so the count
  // must not be negative.
  void RunClient(int count) {
    while (count--) {
      Run(1);
      clientEvents.ProcessEvents(0);
    }
  }
  // Counts on the server, and counts whatever lies there: a crate as well as a body part.
  int LyingCount() { return World().NewQuery().All<DroppedItem>().operator engine::EntityQuery().Count(); }

  Player& cutter;
  Player& victim;
};

}  // namespace

TEST_F(DissectionTest, CutOffArmGoesIntoTheBagOrToTheGround) {
  ClientItems client(cutter, *repositories, clientEvents);
  cutter.client.GetWorld().SetSingle(net::GlobalGameTime());
  client.EnterWorld(*scope);
  EquipmentOf(victim).ReworkMeUpdateEquipmentVersion();  // the client learns the equipment of the victim
  RunClient(30);
  client.session.SetPlayerEntity(victim.playerIds[0], cutter.client.CopyOf(CharacterOf(victim)));
  const Entity copy = cutter.client.CopyOf(CharacterOf(victim));
  // Prepares the client's copy and the server's body. The cut has to set IsDissected in the first
  // and remove the component added to the second.
  cutter.client.GetWorld().Add(copy, DissectState{victim.playerIds[0]});
  World().Add(CharacterOf(victim), Dissectable());

  items::Equipment& body = EquipmentOf(victim);
  // The ids are noted while the arms are still in their slots, as a cut empties the slot.
  const UniqueId left = body.GetItemFromSlot(EquipmentSlotType::BodyPartLeftArm)->Id();
  const UniqueId right = body.GetItemFromSlot(EquipmentSlotType::BodyPartRightArm)->Id();
  // Makes room, so that the first arm goes into the bag and LyingCount stays 0.
  EquipmentOf(cutter).GetItemFromSlot(EquipmentSlotType::Backpack)->Container()->RemoveAllItems();
  // The flag is lifted for one attempt. The same cut on the same arm must fail now and succeed
  // once the flag is back, which shows that the flag makes the difference.
  raid->BattleSession().SetPlayerIsDead(victim.playerIds[0], false);
  Cut(left);
  EXPECT_TRUE(body.ContainsItem(left)) << "living players keep their arms";
  raid->BattleSession().SetPlayerIsDead(victim.playerIds[0], true);
  // Asks anew with each call, because the cut in between changes the answer from yes to no.
  const auto isOffered = [&] {
    const auto actions =
        InteractionUtils::GetPossibleInteractionActions(World(), {}, &EquipmentOf(cutter), CharacterOf(victim));
    return std::ranges::find(actions, InteractionAction::kDissect) != actions.end();
  };
  EXPECT_TRUE(isOffered());
  Cut(left);
  RunClient(30);
  EXPECT_FALSE(isOffered()) << "the rest is cut off part by part";
  EXPECT_TRUE(EquipmentOf(cutter).ContainsItem(left)) << log.Text();
  EXPECT_FALSE(body.ContainsItem(left));
  EXPECT_EQ(LyingCount(), 0);
  EXPECT_FALSE(World().Has<Dissectable>(CharacterOf(victim)));
  EXPECT_TRUE(cutter.client.GetWorld().Get<DissectState>(copy)->IsDissected) << log.Text();

  // Takes away what could hold the second arm. It has to land on the ground then, and LyingCount
  // goes from 0 to 1.
  for (const auto& [slotIndex, item] : EquipmentOf(cutter).GetEquippedItems())
    if (item.IsContainer()) EquipmentOf(cutter).RemoveItemFromSlot(slotIndex);
  Cut(right);
  RunClient(30);
  EXPECT_FALSE(body.ContainsItem(right));
  EXPECT_EQ(LyingCount(), 1) << log.Text();
}

// The cut starts on the client and has to pass through the server, so three inventories must agree
// in the end: the cutter's on the server, the cutter's on the client and the victim's on the
// client.
TEST_F(DissectionTest, PlayersSeeTheArmInTheirBag) {
  BattleSession& session = raid->BattleSession();
  ClientItems client(cutter, *repositories, clientEvents);
  client.EnterWorld(*scope);
  client.Equip(EquipmentOf(cutter));
  items::ItemsOperationReceiver receiver(cutter.channel.Processor(), client.session.ItemsOperationProcessor());
  receiver.Subscribe();
  EquipmentOf(victim).ReworkMeUpdateEquipmentVersion();
  RunClient(30);
  for (const Player* player : {&cutter, &victim}) {  // the client knows both characters, as in a raid with figures
    const int32_t playerId = player->playerIds[0];
    const UniqueId characterId = session.GetCharacterItemId(playerId);
    // Ties together three ways to name a character on the client: player id, item id and entity.
    client.session.SetPlayerEntity(playerId, cutter.client.CopyOf(CharacterOf(*player)));
    client.session.EnsurePlayerExist(playerId).CharacterItemId = characterId;
    client.session.SceneObjectManager().SetItemEntity(characterId, cutter.client.CopyOf(CharacterOf(*player)));
  }
  // The fixture has set this flag only in the server's session.
  client.session.SetPlayerIsDead(victim.playerIds[0], true);
  const UniqueId arm = EquipmentOf(victim).GetItemFromSlot(EquipmentSlotType::BodyPartLeftArm)->Id();
  // The client must know the arm already, since the operation started below names it by id.
  ASSERT_TRUE(client.session.ItemsManager().Find(arm));
  // Both copies of the cutter's backpack are emptied. If only one had room, server and client
  // could disagree on where the arm goes.
  for (items::Equipment* equipment : {&EquipmentOf(cutter), client.equipment.get()})
    equipment->GetItemFromSlot(EquipmentSlotType::Backpack)->Container()->RemoveAllItems();
  const auto cut = std::make_shared<items::DissectItemContinuousOperation>(arm, false);
  ASSERT_TRUE(client.session.ItemsOperationProcessor().Execute(cut)) << static_cast<int>(cut->ErrorCode) << log.Text();
  // Each round stands for one second in both places: 60 ticks of the raid and 1 s for the client's
  // operations.
  for (int second = 0; second < 8; ++second) {
    RunClient(60);
    client.session.ItemsOperationProcessor().Update(1);
  }
  EXPECT_TRUE(EquipmentOf(cutter).ContainsItem(arm)) << log.Text();
  EXPECT_TRUE(client.equipment->ContainsItem(arm)) << log.Text();
  EXPECT_FALSE(client.session.GetPlayerEquipment(victim.playerIds[0])->ContainsItem(arm));
}

// Adds figures, and a player watching the dissection.
class FigureDissectionTest : public DissectionTest {
 protected:
  // The watcher joins third, after the cutter and the victim. The order in worlds matters, as
  // PartsOn and the tests index by it: 0 is the cutter's, 1 the watcher's, and the server's comes
  // last.
  FigureDissectionTest() : watcher(Join()) {
    for (Player* player : {&cutter, &watcher}) {
      engine::World& world = player->client.GetWorld();
      world.SetSingle(net::GlobalGameTime());
      clients.emplace_back(std::make_unique<ClientItems>(*player, *repositories, clientEvents))->EnterWorld(*scope);
      worlds.push_back(&world);
    }
    worlds.push_back(&World());
    for (engine::World* world : worlds) {
      world->Initialization().Append(world->GetOrCreate<HybridCompanionSystem>());
      // A floor for the falling body. The box is 1 high with its centre at -0.5, so its top lies
      // at 0.
      world->Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                    engine::Collider::Box({.size = {80, 1, 80}}, {.belongsTo = 1}));
    }
    EquipmentOf(victim).ReworkMeUpdateEquipmentVersion();
    Wait(60);
  }
  // The clients use the players' worlds, so they go first, while everything else still exists.
  ~FigureDissectionTest() override { clients.clear(); }

  // Steps the app along with the ticks, one frame of 1/60 s for each. RunClient alone doesn't step
  // it, so tests that look at figures need this method.
  void Wait(int frames) {
    for (int i = 0; i < frames; ++i) {
      RunClient(1);
      app.Step(1 / 60.0);
    }
  }
  // The parts that still hang on the body.
  std::string PartsOn(engine::World& world) {
    // Each world has its own entity for the victim. A world that is neither the server's nor the
    // first client's is taken for the watcher's, so the method can't be used for players who join
    // later.
    const Entity body = &world == &World()    ? CharacterOf(victim)
                        : &world == worlds[0] ? cutter.client.CopyOf(CharacterOf(victim))
                                              : watcher.client.CopyOf(CharacterOf(victim));
    const auto* ragdoll = world.Get<RagdollInstanceLink>(body);
    if (!ragdoll) return "no ragdoll";
    // The set sorts the ids and keeps each once, so the text doesn't depend on the order of the
    // joints.
    std::set<int32_t> parts;
    // A group whose joint is gone, or whose body has no link, is passed over. That is how a
    // cut-off part drops out of the text.
    for (const RagdollJointGroup& group : *world.Get<engine::DynamicList<RagdollJointGroup>>(ragdoll->Entity)) {
      const auto* joint = world.Get<engine::Joint>(group.Value);
      const auto* link = joint ? world.Get<RagdollJointLink>(joint->bodyA) : nullptr;
      if (link && link->JointType == BodyPartJointType::ToBodyConnection) parts.insert(link->BodyPartId);
    }
    std::string text;
    for (const int32_t part : parts) text += std::to_string(part) + " ";
    return text;
  }

  engine::HeadlessApp app;
  Player& watcher;
  std::vector<std::unique_ptr<ClientItems>> clients;
  std::vector<engine::World*> worlds;
};

TEST_F(FigureDissectionTest, CutOffArmVanishesOnEveryClient) {
  // The fixture's flag alone makes no ragdoll, so here the victim is really killed. The long wait
  // leaves time for the body to fall.
  World().Create(DamageEvent{.Target = CharacterOf(victim),
                             .Assaulter = CharacterOf(cutter),
                             .RandomSeed = 1,
                             .Tick = World().Tick(),
                             .Direction = {0, 0, 1},
                             .DamageData = {.InstantKill = true, .IsMeleeDamage = true, .Damage = 500}});
  Wait(400);
  std::vector<std::string> before;
  for (engine::World* world : worlds) before.push_back(PartsOn(*world));
  // One text for each world: cutter, watcher, server. The cut takes part 1 out of "1 2 3 4 5 " in
  // all three.
  EXPECT_EQ(before, std::vector<std::string>(3, "1 2 3 4 5 ")) << log.Text();
  Cut(EquipmentOf(victim).GetItemFromSlot(EquipmentSlotType::BodyPartLeftArm)->Id());
  Wait(60);
  std::vector<std::string> after;
  for (engine::World* world : worlds) after.push_back(PartsOn(*world));
  EXPECT_EQ(after, std::vector<std::string>(3, "2 3 4 5 ")) << log.Text();
  // Looks at the client of the watcher, who did not cut. The left arm of the figure is hidden by
  // scaling it to 0, the right one must keep its size.
  const engine::SceneObject* figure = FindCompanion(*worlds[1], watcher.client.CopyOf(CharacterOf(victim)));
  EXPECT_EQ(figure->FindChild("UpperArm_L")->GetTransform().LocalScale().x, 0);
  EXPECT_EQ(figure->FindChild("UpperArm_R")->GetTransform().LocalScale().x, 1);
}

// The cutter, a player who watches, and one who comes later see the hole in the crate.
TEST_F(FigureDissectionTest, CutCratesLookOpenToEverybody) {
  const items::ItemPtr crate = Items().Create(TemplateId("186"));
  // Spawned where the cutter stands, so that it is in reach.
  World().Create(
      DroppedItemSpawnRequest{.ItemId = crate->Id(), .Position = PoseOf(World(), CharacterOf(cutter)).position});
  Wait(30);
  const Entity lying = raid->BattleSession().SceneObjectManager().FindItemEntity(crate->Id());
  // Looks the figure up anew at each call. A missing plate is reported as a failure of its own,
  // because the false returned for it would satisfy the checks for a closed crate.
  const auto isOpen = [&](const Player& player) {
    const engine::SceneObject* visual = FindCompanion(player.client.GetWorld(), player.client.CopyOf(lying));
    const engine::SceneObject* plate = visual ? visual->FindChild("Plate") : nullptr;
    if (!plate) ADD_FAILURE() << log.Text();
    return plate && plate->GetTransform().LocalRotation().x < -0.5f;
  };
  EXPECT_FALSE(isOpen(cutter));
  EXPECT_FALSE(isOpen(watcher));

  // Only the cutter's client takes part in the operation. The watcher gets no receiver and has to
  // learn of the hole without one.
  items::ItemsOperationReceiver receiver(cutter.channel.Processor(), clients[0]->session.ItemsOperationProcessor());
  receiver.Subscribe();
  clients[0]->Equip(EquipmentOf(cutter));
  clients[0]->session.ItemsOperationProcessor().Execute(
      std::make_shared<items::DissectItemContinuousOperation>(crate->Id(), false));
  // These rounds don't step the app, so the figures are brought up to date by the Wait that
  // follows.
  for (int second = 0; second < 12; ++second) {
    RunClient(60);
    clients[0]->session.ItemsOperationProcessor().Update(1);
  }
  Wait(30);
  EXPECT_TRUE(isOpen(cutter));
  EXPECT_TRUE(isOpen(watcher));

  Player& late = Join();
  // This world is set up by hand, since the fixture's constructor handled only the cutter, the
  // watcher and the server. The crate was cut before this player joined, so the open plate must
  // follow from the state the client receives.
  engine::World& world = late.client.GetWorld();
  world.SetSingle(net::GlobalGameTime());
  clients.emplace_back(std::make_unique<ClientItems>(late, *repositories, clientEvents))->EnterWorld(*scope);
  world.Initialization().Append(world.GetOrCreate<HybridCompanionSystem>());
  Wait(30);
  EXPECT_TRUE(isOpen(late));
}

TEST_F(DissectionTest, AWholeBodyFallsApart) {
  // The target is the item of the character itself, not one of its parts, and so all six parts
  // come off at once.
  Cut(raid->BattleSession().GetCharacterItemId(victim.playerIds[0]));
  Run(10);
  EXPECT_EQ(LyingCount(), 6) << log.Text();
  const engine::EntityQuery lying = World().NewQuery().All<DroppedItem, ItemLink>();
  Each(lying, [&](Entity entity) {
    const items::Item& item = *World().Get<ItemLink>(entity)->Item;
    EXPECT_EQ(World().Has<InteractiveObject>(entity), !item.IsBroken()) << "only parts that aren't broken can be taken";
    const items::BodyPartState& state = item.GetComponent<items::BodyPartComponent>()->BodyPartState();
    EXPECT_LT(state.Health, state.MaxHealth) << "the part keeps the damage of the cut";
    EXPECT_FALSE(state.IsDismembered) << "a cut-off part can be used again";
  });
  // The character's list marks the parts as dismembered, while the items on the ground must not
  // be: the body has lost them, but the flag doesn't go with them.
  for (const BodyPart& part : *World().Get<BodyPartsList>(CharacterOf(victim))) EXPECT_TRUE(part.IsDismembered());
}

TEST_F(DissectionTest, AMonsterBecomesLoot) {
  // Becomes a JSON list of four entries, with a comma before each but the first.
  std::string generators;
  for (const char* number : {"028", "029", "030", "002"})  // both arms, a leg, and scrap
    generators += (generators.empty() ? "" : ",") +
                  std::string(R"({"$type": @ItemByTemplateId, "ItemItemplateId": ")") + TemplateId(number).ToString() +
                  "\"}";
  const UniqueId presetId = UniqueId::New();
  ASSERT_TRUE(repositories->GetRepository<items::ItemPresetDataRepository>()->Load(
      engine::WithTypeIds(R"([{"Id": ")" + presetId.ToString() + R"(", "ItemsAtSpawnPoint": [)" + generators + "]}]")));
  items::Equipment& monster = EquipmentOf(victim);
  auto& leg = *monster.GetItemFromSlot(EquipmentSlotType::BodyPartLeftLeg)->GetComponent<items::BodyPartComponent>();
  // This is a copy, so the change takes effect only through Set.
  items::BodyPartState state = leg.BodyPartState();
  state.IsDismembered = true;
  leg.Set(state);

  DissectMonsterOperation operation(raid->BattleSession().GetCharacterItemId(victim.playerIds[0]), cutter.playerIds[0],
                                    {.DropChances = {{1, 1}}, .ItemsPresetId = presetId, .SpawnDelay = 0.1f});
  operation.ExecuteAuthoritative(raid->BattleSession().ItemsOperationContext(), {});
  // 30 ticks are half a second, enough for the spawn delay of 0.1 s.
  Run(30);
  // Counts the lying body parts by status. Scrap has no such component and is left out, so the
  // counts add up to 2 while three items lie there.
  std::map<items::BodyPartStatus, int> parts;
  const engine::EntityQuery lying = World().NewQuery().All<DroppedItem, ItemLink>();
  Each(lying, [&](Entity entity) {
    if (const auto* part = World().Get<ItemLink>(entity)->Item->GetComponent<items::BodyPartComponent>())
      ++parts[part->BodyPartState().Status];
  });
  EXPECT_EQ(lying.Count(), 3) << log.Text();  // without the leg, which the monster had lost before
  EXPECT_EQ(parts, (std::map<items::BodyPartStatus, int>{{items::BodyPartStatus::Damaged, 1},
                                                         {items::BodyPartStatus::Destroyed, 1}}));
  EXPECT_FALSE(monster.GetItemFromSlot(EquipmentSlotType::BodyPartLeftArm));
  EXPECT_FALSE(monster.GetItemFromSlot(EquipmentSlotType::BodyPartRightArm));
}

TEST_F(DissectionTest, PlayersCutCratesOpen) {
  ClientItems client(cutter, *repositories, clientEvents);
  client.EnterWorld(*scope);
  client.Equip(EquipmentOf(cutter));
  items::ItemsOperationReceiver receiver(cutter.channel.Processor(), client.session.ItemsOperationProcessor());
  receiver.Subscribe();
  const items::ItemPtr crate = Items().Create(TemplateId("186"));
  World().Create(
      DroppedItemSpawnRequest{.ItemId = crate->Id(), .Position = PoseOf(World(), CharacterOf(cutter)).position});
  RunClient(30);
  const Entity onServer = raid->BattleSession().SceneObjectManager().FindItemEntity(crate->Id());
  const Entity copy = cutter.client.CopyOf(onServer);
  ASSERT_TRUE(cutter.client.GetWorld().Has<Dissectable>(copy)) << log.Text();
  // Starts the cut by an interaction on the object, in the server's world and in the client's.
  // Each call needs the entities of its own world for both object and character.
  const auto interact = [&](engine::World& world, Entity object, Entity character) {
    world.Add(object, Interaction{.CharacterEntity = character,
                                  .PlayerId = cutter.playerIds[0],
                                  .Action = InteractionAction::kDissect});
  };
  interact(World(), onServer, CharacterOf(cutter));
  interact(cutter.client.GetWorld(), copy, cutter.client.CopyOf(CharacterOf(cutter)));
  for (int second = 0; second < 16; ++second) {
    RunClient(60);
    client.session.ItemsOperationProcessor().Update(1);
  }
  EXPECT_EQ(crate->GetComponent<items::DissectableComponent>()->CurrentDissectNumber(), 1) << log.Text();
  EXPECT_EQ(LyingCount(), 4) << "the crate lies there with its content";
}

TEST_F(DissectionTest, CutsThatTakeNoTimeEnd) {
  const items::ItemPtr crate = Items().Create(TemplateId("186"));
  // The new component gives only the two counts, each 1, and leaves all other data at its default.
  // The old one is removed first, so that the item doesn't hold two.
  crate->TryRemoveComponent<items::DissectableComponent>();
  crate->AddComponent(std::make_unique<items::DissectableComponent>(
      items::DissectableComponentData{.MaxDissectsCount = 1, .MaxSegmentsCount = 1}));
  World().Create(
      DroppedItemSpawnRequest{.ItemId = crate->Id(), .Position = PoseOf(World(), CharacterOf(cutter)).position});
  Run(30);
  // Sent past any client session, so the server has to end the operation without one. A cut that
  // hung would not bring the number to 1.
  cutter.channel.Processor().Send(items::DissectItemContinuousOperation(crate->Id(), true), nullptr);
  Run(300);
  EXPECT_EQ(crate->GetComponent<items::DissectableComponent>()->CurrentDissectNumber(), 1) << log.Text();
}

TEST_F(DissectionTest, CutsFollowAThrow) {
  const items::ItemPtr crate = Items().Create(TemplateId("186"));
  World().Create(
      DroppedItemSpawnRequest{.ItemId = crate->Id(), .Position = PoseOf(World(), CharacterOf(cutter)).position});
  Run(30);
  UserCommands commands;
  // Holds the button for 5 ticks and releases it. The check below makes sure that the throw is
  // under way when the cut is asked for, otherwise the test would show nothing.
  commands.Buttons.SetAll(Buttons::FastThrow);
  cutter.client.Command(commands);
  Run(5);
  cutter.client.Command(UserCommands());
  EXPECT_EQ(World().Get<CharacterState>(CharacterOf(cutter))->Action, CharacterBase::Action::ThrowTake);
  cutter.channel.Processor().Send(items::DissectItemContinuousOperation(crate->Id(), true), nullptr);
  // Long enough for the rest of the throw and then the cut: 15 s at 60 ticks per second.
  Run(900);
  EXPECT_EQ(crate->GetComponent<items::DissectableComponent>()->CurrentDissectNumber(), 1) << log.Text();
}

TEST(DissectBodyMessage, TravelsAsPairs) {
  engine::LayoutRegistry layouts;
  RegisterDissectLayouts(layouts);
  // Takes the layout registered last, so the test relies on this message being the last call that
  // RegisterDissectLayouts adds.
  const engine::CallLayout& layout = layouts.Calls().back();
  DissectBodyMessage message{.PlayerId = 7};
  for (const uint8_t part : {3, 5}) message.DissectedParts.Add({part, BodyPartJointType::ToBodyConnection});
  engine::BitWriter writer;
  layout.write(writer, &message);
  // Nine bytes: the player id 7 as four bytes with the lowest first, the count 2, then a part and
  // its joint type for each pair, (3, 1) and (5, 1).
  const std::vector<uint8_t> expected = {7, 0, 0, 0, 2, 3, 1, 5, 1};
  EXPECT_EQ(std::vector<uint8_t>(writer.Data().begin(), writer.Data().end()), expected);

  // Announces 31 pairs and brings none. The reader has to report a failure instead of going on
  // with data that isn't there.
  const std::vector<uint8_t> tooMany = {7, 0, 0, 0, 31};
  engine::BitReader reader(tooMany);
  layout.read(reader, &message);
  EXPECT_TRUE(reader.Failed());
}

}  // namespace battle
