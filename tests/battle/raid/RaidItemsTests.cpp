/*
 * Runs a raid server and its clients in one process and checks that items end up the same on both
 * sides. A test creates items on the server, then publishes an event, executes an operation or
 * sends a message through a player's channel, runs a number of steps, and compares the server's
 * world and session with the client's. The server side is reached through raid, raidScope, events
 * and World(), the client side through ClientItems, clientEvents and the player's client world.
 * Nothing arrives at once, so each check on a client copy needs steps run before it. Several tests
 * make the same change twice, once for the watching client's own player and once for another,
 * because a client is expected to make its own changes itself.
 */
#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/SprintSettings.h"
#include "battle/rules/items/ContainerVersionManager.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/items/ItemUpdates.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/DropItemOperation.h"
#include "items/operations/moving/StackItemsOperation.h"
#include "items/operations/processing/ItemsOperationReceiver.h"
#include "meta/crafting/CraftProcesses.h"
#include "meta/session/SessionEvents.h"
#include "net/rpc/OperationChannel.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/world/InjectionExtensions.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

namespace {

// These are template ids, passed to Items().Create and compared with TemplateId(). Each created
// item also has its own Id(), and that is what the tests use to find the same item on the other
// side.
const UniqueId kCartridges = UniqueId::Parse("17e00000-0000-4000-8000-000000000003").value();
const UniqueId kMagazine = UniqueId::Parse("17e00000-0000-4000-8000-000000000004").value();
const UniqueId kWeapon = UniqueId::Parse("17e00000-0000-4000-8000-000000000005").value();
const UniqueId kSight = UniqueId::Parse("17e00000-0000-4000-8000-000000000170").value();
const UniqueId kBackpack = UniqueId::Parse("17e00000-0000-4000-8000-000000000009").value();

}  // namespace

class RaidItemsTest : public RunningRaidTest {
 protected:
  RaidItemsTest() : RunningRaidTest({.overUdp = true}) {}
  items::IItemsManager& Items() { return raid->BattleSession().ItemsManager(); }
  // Alternates one step of the raid with the client's event queue. A client event raised in one
  // round is handled before the next, so an answer it causes still has the remaining rounds to
  // travel. Tests that depend on client handlers use this rather than a plain Run(30).
  void RunClient() {
    for (int i = 0; i < 30; ++i) {
      Run(1);
      clientEvents.ProcessEvents(0);
    }
  }
  // Replaces the weapon in the player's hands.
  items::ItemPtr GiveWeapon(items::Equipment& equipment) {
    const items::ItemPtr weapon = Items().Create(kWeapon);
    // Takes the first slot in the equipment's order for this weapon, without a check for an empty
    // order, so the template must fit at least one slot. The slot is cleared before EquipItem, as
    // whatever the player joined with may occupy it.
    const int32_t slot = *equipment.GetSlotsOrderForItem(*weapon).begin();
    equipment.RemoveItemFromSlot(slot);
    EXPECT_TRUE(equipment.EquipItem(*weapon, slot));
    return weapon;
  }
};

// Follows one backpack through three stages: known but unsearched, searched and refreshed, and
// finally a changed quantity inside it.
TEST_F(RaidItemsTest, ClientsGetContentsOfSearchedBagsOnly) {
  Player& player = Join();
  ClientItems client(player, *repositories, clientEvents);
  const items::ItemPtr backpack = Items().Create(kBackpack);
  const items::ItemPtr cartridges = Items().Create(kCartridges);
  ASSERT_TRUE(backpack->Container()->AddItem(*cartridges));

  player.channel.Processor().Send(ItemUpdateRequest(backpack->Id()), nullptr);
  Run(30);
  // The pointer is kept on purpose: after the refresh, the cartridges' parent is compared with it,
  // so the refresh has to fill this same object and not put a new backpack in its place.
  const items::Item* copy = client.session.ItemsManager().Find(backpack->Id());
  ASSERT_TRUE(copy) << log.Text();
  EXPECT_FALSE(client.session.ItemsManager().Find(cartridges->Id())) << "the player hasn't searched the backpack";

  // The player searches the backpack, and asks for its changes from then on.
  raid->BattleSession().GetItemStatusProvider(player.playerIds[0])->SetIsInspected(backpack->Id(), true);
  // The change is announced and gets a step to be handled before the client asks for a refresh, so
  // the request meets a server that already knows of it.
  events.Publish(items::ContainerChangedEventArgs(backpack->Id()));
  Run(1);
  player.channel.Processor().Send(RefreshItemsContainerRequest(backpack->Id()), nullptr);
  Run(30);
  ASSERT_TRUE(client.session.ItemsManager().Find(cartridges->Id())) << log.Text();
  EXPECT_EQ(client.session.ItemsManager().Find(cartridges->Id())->Parent(), copy);

  cartridges->GetComponent<items::StackableComponent>()->Quantity = 7;
  // The second argument names the player whose client made the change. That client gets no update,
  // so its copy stays at 1 while the server has 7. The same event with an empty player further
  // down leaves nobody out, and the copy becomes 7.
  events.Publish(items::SendItemUpdateMessageEventArgs(cartridges->Id(), player.playerIds[0], false));
  Run(30);
  const auto quantity = [&] {
    return client.session.ItemsManager().Find(cartridges->Id())->GetComponent<items::StackableComponent>()->Quantity;
  };
  EXPECT_EQ(quantity(), 1) << "the player's own client has made the change";
  events.Publish(items::SendItemUpdateMessageEventArgs(cartridges->Id(), {}, false));
  Run(30);
  EXPECT_EQ(quantity(), 7);
}

// The server remembers which version of a container each player has. Becoming ready for battle
// must clear that memory, since a client that comes back starts without the containers.
TEST_F(RaidItemsTest, RejoiningPlayersReceiveAllContainersAgain) {
  const int32_t playerId = Join().playerIds[0];
  const items::ItemPtr backpack = Items().Create(kBackpack);
  auto& versions = raidScope->Get<ContainerVersionManager>();
  versions.UpdatePlayerContainerVersion(playerId, backpack->Id());
  // Checks the starting point: with the version just recorded, the container counts as unchanged,
  // so the later true can come from nothing but the ready event.
  EXPECT_FALSE(versions.IsContainerChanged(playerId, backpack->Id()));
  events.Publish(meta::ReadyForBattleEventArgs(playerId));
  Run(1);
  EXPECT_TRUE(versions.IsContainerChanged(playerId, backpack->Id()));
}

// Wear is collected and taken from the condition once it amounts to a whole segment; smaller
// remains wait until the final call.
TEST_F(RaidItemsTest, ItemsWearInWholeSegments) {
  items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(Join().playerIds[0]);
  const items::ItemPtr weapon = GiveWeapon(equipment);
  auto& condition = *weapon->GetComponent<items::ConditionComponent>();
  condition.SetValue(3);
  auto& wear = raidScope->Get<IItemsConditionManager>();
  wear.DecreaseCondition(weapon->Id(), items::ConditionDecreaseType::Meters, 5000);
  // 899 usages on top of the 5000 metres leave the condition at 3. Another 91 make 990 usages, and
  // the whole collected wear of 1.1 comes off at once, giving 1.9. The part above the full segment
  // is thus not held back.
  wear.DecreaseCondition(weapon->Id(), items::ConditionDecreaseType::Usages, 899);
  EXPECT_EQ(condition.Value(), 3);
  wear.DecreaseCondition(weapon->Id(), items::ConditionDecreaseType::Usages, 91);
  EXPECT_NEAR(condition.Value(), 1.9f, 0.001f);
  // Half a segment is not enough to show, so the value stays at 1.9.
  // ApplyFinalConditionForEquipment then takes off what is still waiting: 1.9 - 0.5 = 1.4.
  wear.DecreaseCondition(weapon->Id(), 0.5f);
  EXPECT_NEAR(condition.Value(), 1.9f, 0.001f);
  wear.ApplyFinalConditionForEquipment(equipment);
  EXPECT_NEAR(condition.Value(), 1.4f, 0.001f);
}

// A drop executed on the server must give an entity in its world, a copy in the client's world
// linked to the client's own item, and the removal of that copy when the server's entity goes.
TEST_F(RaidItemsTest, DroppedItemsLieInBothWorlds) {
  Player& player = Join();
  engine::World& clientWorld = player.client.GetWorld();
  ClientItems client(player, *repositories, clientEvents);
  client.EnterWorld(*scope);
  items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  const items::ItemPtr weapon = GiveWeapon(equipment);
  // The character is moved away from its spawn point, so that finding the weapon at exactly this
  // position shows it was dropped at the character's feet.
  World().Get<engine::Position>(CharacterOf(player))->value = {3, 0, 4};

  // The operation runs directly on the server's processor, so the connection has to be passed
  // along to tell whose item is being dropped.
  const core::ConnectionIdPtr connection = net::RpcConnectionId::Of(bench->ConnectionOf(player.client));
  auto drop = std::make_shared<items::DropItemOperation>();
  drop->ItemId = weapon->Id();
  ASSERT_TRUE(raid->BattleSession().ItemsOperationProcessor().Execute(drop, {}, connection)) << log.Text();
  RunClient();
  const Entity dropped = raid->BattleSession().SceneObjectManager().FindItemEntity(weapon->Id());
  ASSERT_TRUE(dropped) << log.Text();
  EXPECT_EQ(PoseOf(World(), dropped).position, (engine::Vec3{3, 0, 4}));
  EXPECT_TRUE(World().Has<Pickable>(dropped));

  const Entity copy = player.client.CopyOf(dropped);
  ASSERT_TRUE(copy) << log.Text();
  EXPECT_EQ(clientWorld.Get<DroppedItem>(copy)->Id, weapon->Id());
  // The client's position is compared with a tolerance, unlike the server's, because it has
  // travelled over the network.
  EXPECT_NEAR(PoseOf(clientWorld, copy).position.x, 3, 0.01f);
  // ASSERT and not EXPECT, as the next line reads through the link and would crash without it.
  ASSERT_TRUE(clientWorld.Has<ItemLink>(copy));
  EXPECT_EQ(clientWorld.Get<ItemLink>(copy)->Item->TemplateId(), kWeapon);
  EXPECT_TRUE(clientWorld.Has<Pickable>(copy)) << "the server has sent the details of the weapon";

  World().Destroy(dropped);
  RunClient();
  EXPECT_FALSE(clientWorld.Exists(copy));
}

// Works in a client world alone: the entity is created by hand with the components a dropped item
// has, and the asset is picked from the spawn options. DontUseDroppedVisual selects the ordinary
// model, the other two cases the dropped one.
TEST_F(RaidItemsTest, DroppedItemsHaveTheRequestedLook) {
  engine::World& world = Join().client.GetWorld();
  const items::ItemPtr weapon = Items().Create(kWeapon);
  using Options = items::ItemSpawnOptions;
  for (const auto& [options, address] : {std::pair(Options::None, "Items/PatrolRifleDropped"),
                                         {Options::UseReusableVisual, "Items/PatrolRifleDropped"},
                                         {Options::DontUseDroppedVisual, "Items/PatrolRifle"}}) {
    const Entity dropped = world.Create(DroppedItem{.Id = weapon->Id(), .SpawnOptions = options}, ItemLink{weapon},
                                        DroppedItemReuseVisual());
    Run(2);
    ASSERT_TRUE(world.Has<HybridCompanionAssetTemplate>(dropped));
    EXPECT_EQ(world.Get<HybridCompanionAssetTemplate>(dropped)->AssetAddress, address);
    // The reusable visual is keyed by the item's id in all three cases, also when the options
    // don't ask for reuse.
    EXPECT_EQ(world.Get<HybridCompanionReusable>(dropped)->ReusableVisualId, weapon->Id());
  }
}

// A personal item lies in the server's world like others, but carries a list of the players it is
// available for.
TEST_F(RaidItemsTest, PersonalItemsAreForOnePlayerAlone) {
  const int32_t owner = Join().playerIds[0], other = Join().playerIds[0];
  const items::ItemPtr backpack = Items().Create(kBackpack);
  items::SpawnItemEventArgs spawn;
  spawn.ItemId = backpack->Id();
  spawn.SpawnSourceId = raid->BattleSession().GetCharacterItemId(owner);
  spawn.SpawnOptions = items::ItemSpawnOptions::Personal;
  spawn.PersonalForPlayerId = owner;
  events.Publish(spawn);
  Run(5);
  // A negative distance means the item is out of reach for that player. The owner gets 0 or more,
  // the other player a value below 0, although both ask about the same backpack.
  EXPECT_GE(raid->BattleSession().CalculateDistanceToItem(owner, backpack->Id()), 0) << log.Text();
  EXPECT_LT(raid->BattleSession().CalculateDistanceToItem(other, backpack->Id()), 0);
  const Entity dropped = raid->BattleSession().SceneObjectManager().FindItemEntity(backpack->Id());
  const auto* players = World().Get<engine::DynamicList<AvailableFor>>(dropped);
  ASSERT_TRUE(players);  // keeps other players from using the backpack
  // An index of -1 means the player isn't in the list.
  EXPECT_EQ(AvailableFor::GetIndexOfPlayer(*players, other), -1);
}

// Plays a whole search on both sides: the contents must appear on the client at the moment the
// container counts as inspected, neither before nor after.
TEST_F(RaidItemsTest, PlayersSearchContainersBeforeSeeingItems) {
  Player& player = Join();
  engine::World& clientWorld = player.client.GetWorld();
  ClientItems client(player, *repositories, clientEvents);
  client.EnterWorld(*scope);
  const items::ItemPtr backpack = Items().Create(kBackpack);
  const items::ItemPtr cartridges = Items().Create(kCartridges);
  ASSERT_TRUE(backpack->Container()->AddItem(*cartridges));
  items::SpawnItemEventArgs spawn;
  spawn.ItemId = backpack->Id();
  spawn.SpawnSourceId = raid->BattleSession().GetCharacterItemId(player.playerIds[0]);
  events.Publish(spawn);
  RunClient();
  const Entity copy = player.client.CopyOf(raid->BattleSession().SceneObjectManager().FindItemEntity(backpack->Id()));
  ASSERT_TRUE(clientWorld.Has<Inspectable>(copy)) << log.Text();
  // The client session's player gets its attributes by hand here, reading them from the same
  // session. They have to be in place before the interaction begins.
  client.session.EnsurePlayerExist(player.playerIds[0]).Attributes =
      std::make_unique<CharacterAttributesDataProvider>(client.session, player.playerIds[0]);
  // Connects the player's channel with the client's operation processor, so that operations
  // arriving from the server are carried out on the client's items. It has to be subscribed before
  // the interaction starts.
  items::ItemsOperationReceiver receiver(player.channel.Processor(), client.session.ItemsOperationProcessor());
  receiver.Subscribe();

  const Entity character = player.client.CopyOf(CharacterOf(player));
  // The same interaction is added in both worlds, each with its own entities for the backpack and
  // the character, as entity handles of one world mean nothing in the other.
  const auto interact = [&](engine::World& world, Entity with, Entity who) {
    world.Add(
        with,
        Interaction{.CharacterEntity = who, .PlayerId = player.playerIds[0], .Action = InteractionAction::kInspect});
  };
  interact(World(), raid->BattleSession().SceneObjectManager().FindItemEntity(backpack->Id()), CharacterOf(player));
  interact(clientWorld, copy, character);
  const auto isInspected = [&] { return clientWorld.Get<ItemLink>(copy)->Item->Container()->IsInspected(); };
  for (int frame = 0; frame < 60; ++frame) {
    RunClient();
    client.session.ItemsOperationProcessor().Update(0.5f);
    // Compared after every frame, so that a frame in which the cartridges are known but the
    // container isn't inspected, or the reverse, fails the test.
    EXPECT_EQ(static_cast<bool>(client.session.ItemsManager().Find(cartridges->Id())), isInspected());
  }
  // Without this check the loop would also pass if the search never finished, since both sides of
  // its comparison would stay false.
  EXPECT_TRUE(isInspected()) << log.Text();
  EXPECT_EQ(clientWorld.Get<CharacterPredictedState>(character)->InteractableId, backpack->Id());
}

// With SpawnOnClientSide, the client creates its own entity for the item and must not get a second
// one from the server. Other players still see the server's entity.
TEST_F(RaidItemsTest, ClientsMakeSomeItemsThemselves) {
  Player& player = Join();
  engine::World& clientWorld = player.client.GetWorld();
  ClientItems client(player, *repositories, clientEvents);
  client.EnterWorld(*scope);
  // Turns the client's spawn event into an entity. The handler holds references to locals of this
  // test, so it is registered under the key &client and removed at the end, before those locals
  // are gone.
  clientEvents.Subscribe<items::SpawnItemEventArgs>(
      [&](const items::SpawnItemEventArgs& eventArgs) {
        DroppedItemUtils::RequestDroppedItemSpawn(clientWorld.Commands(engine::Point::EndSimulation), client.session,
                                                  eventArgs);
      },
      &client);
  const items::ItemPtr cartridges = Items().Create(kCartridges);
  RequestSpawnItemMessage message;
  message.Item = items::ItemFactory::CreateDtoFrom(*cartridges);
  message.SpawnOptions = items::ItemSpawnOptions::SpawnOnClientSide | items::ItemSpawnOptions::PredictedPickupOnly;
  channel->Processor().Send(message, net::RpcConnectionId::Of(bench->ConnectionOf(player.client)));
  items::SpawnItemEventArgs spawn;  // the server spawns the same item
  spawn.ItemId = cartridges->Id();
  spawn.SpawnSourceId = raid->BattleSession().GetCharacterItemId(player.playerIds[0]);
  spawn.SpawnOptions = message.SpawnOptions;
  events.Publish(spawn);
  RunClient();
  // The query is kept and counted again after the server's entity is destroyed: 1 first, then 0.
  const engine::EntityQuery copies = clientWorld.NewQuery().All<DroppedItem>();
  ASSERT_EQ(copies.Count(), 1) << "the client has its own item, and none from the server\n" << log.Text();
  EXPECT_EQ(clientWorld.Get<DroppedItem>(copies.First())->Id, cartridges->Id());

  const Entity dropped = raid->BattleSession().SceneObjectManager().FindItemEntity(cartridges->Id());
  EXPECT_TRUE(Join().client.CopyOf(dropped)) << "players who join later see the server's item";

  // Destroying the server's entity must also remove the one the client made for itself, for
  // instance after somebody else has picked the item up.
  World().Destroy(dropped);
  RunClient();
  EXPECT_EQ(copies.Count(), 0);
  clientEvents.UnsubscribeByKey(&client);
}

// A dynamic item falls as a physics body, can't be used by clients while it moves, and loses the
// body once it lies still.
TEST_F(RaidItemsTest, FallingItemsComeToRest) {
  // The floor is a box 1 high with its centre at -0.5, so its top is at y = 0. The item comes to
  // rest with its centre about 0.1 above that.
  World().Create(engine::Position{{0, -0.5f, 0}}, engine::Collider::Box({.size = {20, 1, 20}}), engine::InPhysics());
  const int32_t playerId = Join().playerIds[0];
  const items::ItemPtr cartridges = Items().Create(kCartridges);
  // The item starts from the character that is its spawn source, so raising the character to 2
  // gives it a height to fall from.
  World().Get<engine::Position>(raid->BattleSession().GetPlayerEntity(playerId))->value = {0, 2, 0};
  items::SpawnItemEventArgs spawn;
  spawn.ItemId = cartridges->Id();
  spawn.SpawnSourceId = raid->BattleSession().GetCharacterItemId(playerId);
  spawn.IsDynamic = true;
  spawn.Mass = 0.5f;
  events.Publish(spawn);
  // 20 steps are enough for the entity to exist and to have begun falling, but not for it to
  // settle. The 300 further down give it time to come to rest.
  Run(20);
  const Entity dropped = raid->BattleSession().SceneObjectManager().FindItemEntity(cartridges->Id());
  ASSERT_TRUE(dropped) << log.Text();
  EXPECT_LT(PoseOf(World(), dropped).position.y, 2);
  EXPECT_FALSE(World().Get<InteractiveObject>(dropped)->InteractableOnClient);
  Run(300);
  EXPECT_NEAR(PoseOf(World(), dropped).position.y, 0.1f, 0.02f);
  EXPECT_FALSE(World().Has<DroppedItemDynamicBody>(dropped));
  EXPECT_TRUE(World().Get<InteractiveObject>(dropped)->InteractableOnClient);
}

// The client here belongs to the other player, who takes no part in the change and learns of it
// from the server.
TEST_F(RaidItemsTest, OtherPlayersSeeChangedEquipment) {
  Player& player = Join();
  Player& other = Join();
  ClientItems client(other, *repositories, clientEvents);
  items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  const items::ItemPtr weapon = GiveWeapon(equipment);
  Run(30);
  // The same pointer is read again after the weapon is taken off, so the update has to change this
  // equipment in place.
  const items::Equipment* seen = client.session.GetPlayerEquipment(player.playerIds[0]);
  ASSERT_TRUE(seen) << log.Text();
  EXPECT_TRUE(seen->IsEquipped(weapon->Id()));
  equipment.RemoveItem(*weapon);
  Run(30);
  EXPECT_FALSE(seen->IsEquipped(weapon->Id()));
}

// When a sight is taken off a rifle on the ground, watching clients are told, except the one whose
// player took it.
TEST_F(RaidItemsTest, OtherPlayersSeeModulesLeaveALyingWeapon) {
  Player& player = Join();
  Player& other = Join();
  ClientItems client(other, *repositories, clientEvents);
  const items::ItemPtr rifle = Items().Create(kWeapon), sight = Items().Create(kSight);
  ASSERT_TRUE(rifle->Container()->AddItem(*sight));
  // The rifle is placed in the world by hand, as an entity with its item id, instead of through a
  // spawn event.
  World().Create(engine::Position{{1, 0, 0}}, engine::Rotation(), ItemId{rifle->Id()});
  other.channel.Processor().Send(ItemUpdateRequest(rifle->Id()), nullptr);
  Run(30);
  const items::Item* seen = client.session.ItemsManager().Find(rifle->Id());
  ASSERT_TRUE(seen && seen->Container()->ContainsItem(sight->Id())) << log.Text();
  // Moves the sight from the rifle into the taker's backpack, announces the removal, and puts the
  // sight back on the server afterwards. The event doesn't name the taker; what differs between
  // the two calls is whose bag holds the sight while the event is handled. The sight therefore
  // stays there until the steps have run.
  const auto takeSight = [&](const Player& taker) {
    rifle->Container()->RemoveItem(*sight);
    items::IItemsContainer& bag = *raid->BattleSession()
                                       .GetPlayerEquipment(taker.playerIds[0])
                                       ->GetItemFromSlot(items::EquipmentSlotType::Backpack)
                                       ->Container();
    // Makes room, so that the sight is certain to fit whatever the player joined with.
    bag.RemoveAllItems();
    EXPECT_TRUE(bag.AddItem(*sight));
    items::ItemRemovedEventArgs removed;
    removed.ContainerItemId = rifle->Id();
    removed.ItemId = sight->Id();
    events.Publish(removed);
    Run(30);
    bag.RemoveItem(*sight);
    EXPECT_TRUE(rifle->Container()->AddItem(*sight));
  };
  // The order of the two calls matters: after the second, the client's copy has lost the sight, so
  // the case in which it must keep it comes first.
  takeSight(other);
  EXPECT_TRUE(seen->Container()->ContainsItem(sight->Id())) << "the player's own client makes the change";
  takeSight(player);
  EXPECT_FALSE(seen->Container()->ContainsItem(sight->Id())) << log.Text();
}

// Two players have searched the same crate. One takes things out by moving, dropping and stacking
// and finally puts one back, while the client of the other must follow each step.
TEST_F(RaidItemsTest, LootingPlayerSeesItemsTakenByOthers) {
  Player& taker = Join();
  Player& other = Join();
  BattleSession& session = raid->BattleSession();
  ClientItems client(other, *repositories, clientEvents);
  client.EnterWorld(*scope);
  items::ItemsOperationReceiver receiver(other.channel.Processor(), client.session.ItemsOperationProcessor());
  receiver.Subscribe();
  items::IItemsContainer& bag =
      *session.GetPlayerEquipment(taker.playerIds[0])->GetItemFromSlot(items::EquipmentSlotType::Backpack)->Container();
  bag.RemoveAllItems();
  const items::ItemPtr crate = Items().Create(kBackpack), sight = Items().Create(kSight);
  const items::ItemPtr cartridges = Items().Create(kCartridges), more = Items().Create(kCartridges);
  const items::ItemPtr dropped = Items().Create(kSight);
  for (const items::ItemPtr& item : {sight, cartridges, dropped}) ASSERT_TRUE(crate->Container()->AddItem(*item));
  ASSERT_TRUE(bag.AddItem(*more));
  // Both need the inspected mark: the taker to work with the contents, and the other so that the
  // client receives them.
  for (const Player* player : {&taker, &other})
    session.GetItemStatusProvider(player->playerIds[0])->SetIsInspected(crate->Id(), true);
  items::SpawnItemEventArgs spawn;  // the crate appears before the taker
  spawn.ItemId = crate->Id();
  spawn.SpawnSourceId = session.GetCharacterItemId(taker.playerIds[0]);
  events.Publish(spawn);
  RunClient();
  other.channel.Processor().Send(ItemUpdateRequest(crate->Id()), nullptr);
  RunClient();
  const items::Item* seen = client.session.ItemsManager().Find(crate->Id());
  ASSERT_TRUE(seen && seen->Container()->ItemsCount() == 3) << log.Text();
  int changes = 0;
  clientEvents.Subscribe<items::ItemRemovedEventArgs>([&](const auto&) { ++changes; }, this);
  // Executes an operation on the server under the taker's connection, then gives it time to reach
  // the watching client. Each round runs a step, updates the client's operations and handles its
  // events, in that order, so the removal counter is up to date when this returns.
  const auto take = [&](const items::ItemOperationPtr& operation) {
    session.ItemsOperationProcessor().Execute(
        operation, {}, net::RpcConnectionId::Of(session.GetPlayerConnection(taker.playerIds[0])));
    for (int i = 0; i < 30; ++i) {
      Run(1);
      client.session.ItemsOperationProcessor().Update(0.1f);
      clientEvents.ProcessEvents(0);
    }
  };
  take(std::make_shared<items::AddItemOperation>(sight->Id(), bag.OwnerId()));
  ASSERT_TRUE(bag.ContainsItem(sight->Id())) << log.Text();
  EXPECT_FALSE(seen->Container()->ContainsItem(sight->Id()));
  take(std::make_shared<items::DropItemOperation>(dropped->Id()));
  EXPECT_FALSE(seen->Container()->ContainsItem(dropped->Id())) << "a dropped item is gone from the crate" << log.Text();
  auto& stack = *more->GetComponent<items::StackableComponent>();
  const items::Item& rest = *client.session.ItemsManager().Find(cartridges->Id());
  cartridges->GetComponent<items::StackableComponent>()->SetQuantity(20);
  // Leaves room for exactly 5. Of the 20 cartridges in the crate 5 move over and 15 remain, which
  // is the quantity the other client must show.
  stack.SetQuantity(stack.StackCapacity() - 5);
  take(std::make_shared<items::StackItemsOperation>(cartridges->Id(), more->Id()));
  EXPECT_EQ(rest.GetComponent<items::StackableComponent>()->Quantity, 15)
      << "other players see the new rest of a stack";
  // Now the stack has room for all 15, so the crate's stack disappears instead of shrinking.
  stack.SetQuantity(1);
  take(std::make_shared<items::StackItemsOperation>(cartridges->Id(), more->Id()));
  EXPECT_EQ(seen->Container()->ItemsCount(), 0) << "a stack that joins another is gone from the crate" << log.Text();
  // The three are the sight moved, the sight dropped and the stack used up. The partial stacking
  // before removes no item and must not be counted.
  EXPECT_EQ(changes, 3) << "the screens are told of each change";
  bool isTold = false;
  clientEvents.Subscribe<items::ContainerChangedEventArgs>(
      [&](const auto& changed) { isTold |= changed.ContainerItemId == crate->Id(); }, this);
  crate->Container()->SetInspected(true);
  take(std::make_shared<items::AddItemOperation>(sight->Id(), crate->Id()));
  EXPECT_TRUE(seen->Container()->ContainsItem(sight->Id())) << log.Text();
  EXPECT_TRUE(isTold) << "also when something is put in";
  // Removes both handlers at once, as they share the key. They refer to locals of this test and
  // must not outlive it.
  clientEvents.UnsubscribeByKey(this);
}

// If a character could get into a bag that it wears, the server would search the bag for ever.
TEST_F(RaidItemsTest, CharactersCantBePutIntoBags) {
  Player& player = Join();
  BattleSession& session = raid->BattleSession();
  items::Item& bag =
      *session.GetPlayerEquipment(player.playerIds[0])->GetItemFromSlot(items::EquipmentSlotType::Backpack);
  // Emptied first, so that a count of 0 at the end shows that the character was refused, and a
  // full bag can't be the reason.
  bag.Container()->RemoveAllItems();
  const UniqueId character = session.GetCharacterItemId(player.playerIds[0]);
  player.channel.Processor().Send(items::AddItemOperation(character, bag.Id()), nullptr);
  Run(30);
  // Shows that the operation really reached the server. Otherwise a lost message would leave the
  // bag empty too, and the test would pass for the wrong reason.
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "Receive operation: AddItemOperation"), 1);
  EXPECT_EQ(bag.Container()->ItemsCount(), 0) << log.Text();
}

// Equipment whose condition is used up is taken off by the server and left in the world, and the
// owner's client follows.
TEST_F(RaidItemsTest, BrokenEquipmentFallsOff) {
  Player& player = Join();
  ClientItems client(player, *repositories, clientEvents);
  client.EnterWorld(*scope);
  engine::ScopeBuilder builder(&*client.scope);
  AddClientRaidItemServices(builder);
  // The scope with the client's raid services is kept in a variable until the end of the test, as
  // it is destroyed together with this pointer.
  const std::unique_ptr<engine::Scope> clientScope = builder.Build();
  items::ItemsOperationReceiver receiver(player.channel.Processor(), client.session.ItemsOperationProcessor());
  receiver.Subscribe();
  items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  const items::ItemPtr weapon = GiveWeapon(equipment);
  // The client takes over the equipment after the weapon is in it. The assertion that follows
  // makes sure that the later check sees a change.
  client.Equip(equipment);
  ASSERT_TRUE(client.equipment->IsEquipped(weapon->Id())) << log.Text();
  raidScope->Get<IItemsConditionManager>().DecreaseCondition(weapon->Id(), 6);
  // The first run carries the news to the client, the update with no time passed lets its
  // processor act on it, and the second run lets the results arrive and settle.
  RunClient();
  client.session.ItemsOperationProcessor().Update(0);
  RunClient();
  EXPECT_FALSE(equipment.IsEquipped(*weapon));
  EXPECT_FALSE(client.equipment->IsEquipped(weapon->Id())) << "the player's client takes the weapon off, too";
  EXPECT_TRUE(raid->BattleSession().SceneObjectManager().FindItemEntity(weapon->Id())) << log.Text();
}

// Runs the same recipe twice in a row and counts every product, whether it is in the machine or,
// for lack of room, lying in the world.
TEST_F(RaidItemsTest, MachinesCanBeStartedAgainAndLoseNothing) {
  Player& player = Join();
  ClientItems client(player, *repositories, clientEvents);
  client.EnterWorld(*scope);
  items::ItemsOperationReceiver receiver(player.channel.Processor(), client.session.ItemsOperationProcessor());
  receiver.Subscribe();
  const auto recipe = std::make_shared<meta::CraftProcessDescription>();
  recipe->CraftDuration = 2;
  recipe->Outputs = {{kWeapon, 9}};
  const auto makeMachine = [&](items::Item& item) -> items::ProcessOwnerComponent& {
    item.AddComponent(std::make_unique<items::ProcessOwnerComponent>(
        items::ProcessOwnerComponentData{.ProcessDescriptions = {recipe}}));
    return *item.GetComponent<items::ProcessOwnerComponent>();
  };
  const items::ItemPtr machine = Items().Create(kBackpack);
  makeMachine(*machine);
  Items().ItemAdded().Raise(*machine);  // as if the template had made the item a machine
  World().Create(engine::Position{{3, 0, 0}}, engine::Rotation(), ItemId{machine->Id()});
  const items::ItemPtr copy = client.session.ItemsManager().Create(items::ItemFactory::CreateDtoFrom(*machine));
  // The client's copy gets its own component with the same recipe. The test reads from it whether
  // a process is running as the client sees it.
  const items::ProcessOwnerComponent& seen = makeMachine(*copy);

  // One pass stands for half a second of the client's processor. wait(2) is 1 second, so a recipe
  // of 2 seconds is still running; wait(10) adds 5 more, and it is finished.
  const auto wait = [&](int halfSeconds) {
    while (halfSeconds--) {
      RunClient();
      client.session.ItemsOperationProcessor().Update(0.5f);
    }
  };
  // The expected number is the total over both passes, 9 and then 18, because the products of the
  // first stay where they are.
  for (const int made : {9, 18}) {
    const auto start = std::make_shared<meta::StartCraftProcessRequest>();
    start->OwnerItemId = machine->Id();
    ASSERT_TRUE(client.session.ItemsOperationProcessor().Execute(start)) << log.Text();
    wait(2);
    EXPECT_TRUE(seen.Process) << log.Text();
    wait(10);
    EXPECT_FALSE(seen.Process) << log.Text();
    const int inside = machine->Container()->ItemsCount();
    // Calling a member doesn't apply a conversion by itself, so the builder is turned into an
    // EntityQuery explicitly before Count.
    const int outside = World().NewQuery().All<DroppedItem>().operator engine::EntityQuery().Count();
    EXPECT_GT(inside, 0);
    EXPECT_EQ(inside + outside, made) << log.Text();
  }

  Player& late = Join();
  ClientItems lateClient(late, *repositories, clientEvents);
  late.channel.Processor().Send(ItemUpdateRequest(machine->Id()), nullptr);
  Run(30);
  const items::Item* found = lateClient.session.ItemsManager().Find(machine->Id());
  ASSERT_TRUE(found) << log.Text();
  EXPECT_EQ(found->Container()->ItemsCount(), machine->Container()->ItemsCount())
      << "players joining later see the products in the machine";
}

// Two settings travel from a player's preferences and toggle events to that player's character on
// the client and on the server, and must leave the other player's character as it was.
TEST_F(RaidItemsTest, SettingsReachTheCharacterOfTheirPlayerAlone) {
  Player& player = Join();
  Player& other = Join();
  ClientItems client(player, *repositories, clientEvents);
  client.EnterWorld(*scope);
  engine::World& clientWorld = player.client.GetWorld();
  clientWorld.SetSingle(net::LocalPlayerId{player.playerIds[0]});
  // This entity exists in the client's world alone and has just the two settings. The local player
  // id set above tells the world which player it belongs to.
  const Entity ownCharacter = clientWorld.Create(SprintSettings(), AutoShootActiveSetting());
  // The preference is set before the ready event, which is what sends it out. Changed afterwards,
  // it would need a toggle event, as used further down.
  client.preferences.GameplaySettings.SprintStopsAiming.Value = true;
  clientEvents.Publish(meta::ReadyForBattleEventArgs(player.playerIds[0]));
  clientEvents.ProcessEvents(0);
  Run(30);
  EXPECT_TRUE(clientWorld.Get<SprintSettings>(ownCharacter)->SprintStopsAiming)
      << "the player's own setting reaches the character";
  EXPECT_TRUE(World().Get<SprintSettings>(CharacterOf(player))->SprintStopsAiming);
  // Off and then on again in the same batch: the end result must be on, so the changes have to be
  // applied in the order they were published.
  clientEvents.Publish(SprintStopsAimingToggleEventArgs(false));
  clientEvents.Publish(SprintStopsAimingToggleEventArgs(true));
  clientEvents.Publish(AutoShootToggleEventArgs(true, true));
  clientEvents.ProcessEvents(0);
  AddPlayer().channel.Processor().Send(SprintSettingsChangeOperation(true), nullptr);  // this player isn't in the raid
  Run(30);
  EXPECT_TRUE(clientWorld.Get<SprintSettings>(ownCharacter)->SprintStopsAiming);
  EXPECT_TRUE(clientWorld.Get<AutoShootActiveSetting>(ownCharacter)->AutoShootActive);
  for (const Player* each : {&player, &other}) {
    // One comparison covers both players: true is expected for the player who changed the
    // settings, false for the other.
    const bool isSet = each == &player;
    EXPECT_EQ(World().Get<SprintSettings>(CharacterOf(*each))->SprintStopsAiming, isSet);
    EXPECT_EQ(World().Get<AutoShootActiveSetting>(CharacterOf(*each))->AutoShootActive, isSet);
    EXPECT_EQ(World().Get<AutoShootActiveSetting>(CharacterOf(*each))->LimitHipFireRange, isSet);
  }
}

// Loading cartridges into a magazine takes time: first the player gets ready, then the count
// rises.
TEST_F(RaidItemsTest, PlayersLoadTheirMagazines) {
  Player& player = Join();
  const items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  items::Item* magazine = nullptr;  // in the vest, not in the weapon
  for (items::Item& item :
       equipment.GetItemFromSlot(items::EquipmentSlotType::AssaultVest)->Container()->GetItems(false))
    if (item.TemplateId() == kMagazine) magazine = &item;
  const items::Item* cartridges = items::EquipmentUtils::FindItemWithTemplateId(equipment, kCartridges);
  ASSERT_TRUE(magazine && cartridges);
  // Leaves the magazine with a known count, and the test relies on 10 being below its capacity. If
  // it were full, nothing could be loaded and the last check would fail.
  magazine->GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(10);
  const auto loaded = [&] { return magazine->GetComponent<items::MagazineComponent>()->CartridgesLeft(); };
  items::LoadCartridgesContinuousOperation load(cartridges->Id(), magazine->Id());
  load.OperationId = 5;
  // Holds back the loading until the preparation is over. That is why the count is still 10 after
  // 5 steps and has risen after 300 more.
  load.BlockTillPreparationFinished = true;
  player.channel.Processor().Send(load, nullptr);
  Run(5);
  EXPECT_EQ(loaded(), 10) << "the player has to get ready first";
  Run(300);
  EXPECT_GT(loaded(), 10) << log.Text();
}

// Puts a character straight into the state that follows an operation and checks that it returns to
// normal with its weapon in hand. The first pass works on the held weapon itself; in the second it
// has been put away and must be drawn again.
TEST_F(RaidItemsTest, PlayerHoldsTheWeaponAgainAfterWorkingOnIt) {
  Player& player = Join();
  const Entity character = CharacterOf(player);
  const UniqueId held = World().Get<CharacterState>(character)->ActiveEquipmentId;
  ASSERT_FALSE(held.IsEmpty());
  for (const bool isPutAway : {false, true}) {
    *World().Get<ContinuousOperationState>(character) = {
        .StartTick = World().Tick(),
        .InteractionVisualItemTemplateId = isPutAway ? UniqueId() : Items().Find(held)->TemplateId(),
        .IsFinished = true,
        .IsActive = true};
    World().Get<CharacterState>(character)->SetAction(CharacterBase::Action::AfterContinuousOperation, World().Tick(),
                                                      0);
    if (isPutAway) {
      // With the hands empty, the next id is what tells the character which weapon to take up
      // again.
      World().Get<CharacterState>(character)->NextActiveEquipmentId = held;
      World().Get<CharacterState>(character)->ActiveEquipmentId = {};
    }
    Run(120);
    EXPECT_EQ(World().Get<CharacterState>(character)->ActiveEquipmentId, held) << isPutAway;
    EXPECT_EQ(World().Get<CharacterState>(character)->Action, CharacterBase::Action::None);
  }
}

// Takes one operation through its life on the character: announced, begun once the player is
// ready, an ending that belongs to another operation, and the loss of the connection.
TEST_F(RaidItemsTest, CharactersShowTheOperationsOfTheirPlayers) {
  Player& player = Join();
  const Entity character = CharacterOf(player);
  // Both references are read again after many later steps, so the character has to keep these
  // components in place throughout the test.
  auto& state = *World().Get<CharacterState>(character);
  auto& operation = *World().Get<ContinuousOperationState>(character);
  // The look direction needs a step to reach the character before the operation begins, since the
  // yaw is locked at the value it has then, here 40.
  World().Get<CharacterCommands>(character)->CurrentCommands.LookYaw = 40;
  Run(1);
  const core::ConnectionIdPtr connection = net::RpcConnectionId::Of(bench->ConnectionOf(player.client));

  items::ContinuousOperationStartedEventArgs started;
  started.ConnectionId = connection;
  started.OperationId = 3;
  started.InteractionId = items::InteractionId::Repair;
  started.OperationDuration = 9;
  events.Publish(started);
  Run(2);
  EXPECT_TRUE(operation.IsActive) << log.Text();
  EXPECT_EQ(operation.OperationId, 3);
  EXPECT_EQ(operation.LockedYaw, 40);
  EXPECT_NE(operation.InteractionAnimation, 0);
  EXPECT_FALSE(raid->BattleSession().HasStartedContinuousOperation(connection, 3))
      << "the operation waits until the player is ready";
  Run(60);
  EXPECT_TRUE(raid->BattleSession().HasStartedContinuousOperation(connection, 3));
  EXPECT_FALSE(World().Get<CharacterPredictedState>(character)->IsRotationAllowed);

  items::ContinuousOperationFinishedEventArgs finished;
  finished.ConnectionId = connection;
  // Operation 3 is running, so an ending for 4 must change nothing and is logged as one error.
  finished.OperationId = 4;
  events.Publish(finished);
  Run(2);
  EXPECT_FALSE(operation.IsFinished);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Incorrect continuous operation id"), 1);

  // The player's connection is lost during the operation.
  engine::Net& net = player.client.GetNet();
  // Nobody is left to send an ending for the operation, so the server has to finish it by itself
  // and free the character. The single warning at the end shows that it was aborted and didn't
  // simply run its time.
  net.Disconnect(player.client.Connection());
  Run(60);
  EXPECT_TRUE(operation.IsFinished);
  EXPECT_EQ(state.Action, CharacterBase::Action::None);
  EXPECT_FALSE(operation.IsActive);
  EXPECT_TRUE(World().Get<CharacterPredictedState>(character)->IsRotationAllowed);
  EXPECT_EQ(log.Count(engine::LogLevel::Warn, "Continuous operation was aborted!"), 1);
}

}  // namespace battle
