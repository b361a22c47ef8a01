/*
 * Runs a raid with joined players and checks how item and settings messages travel between the
 * server's session and the clients. The server side is changed directly or through events, the
 * clients speak through their operation channels, and Run lets the frames pass that carry the
 * messages. What a client knows lives in a BattleSession of its own, so the item test compares two
 * sets of items with the same ids. Characters are reached through their player's id or connection.
 */
#include "RunningRaid.h"
#include "battle/character/CharacterState.h"
#include "battle/character/ContinuousOperationState.h"
#include "battle/input/SprintSettings.h"
#include "battle/items/ClientItemHandlers.h"
#include "battle/items/ItemUpdates.h"
#include "battle/weapons/AutoShoot.h"
#include "items/components/StackableComponent.h"
#include "items/containers/IItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

namespace {

const UniqueId kCartridges = UniqueId::Parse("17e00000-0000-4000-8000-000000000003").value();
const UniqueId kWeapon = UniqueId::Parse("17e00000-0000-4000-8000-000000000005").value();
const UniqueId kBackpack = UniqueId::Parse("17e00000-0000-4000-8000-000000000009").value();

// What the client of a player knows of the raid's items.
struct ClientItems {
  // The player must have joined, since at(0) throws without an id. The handlers put what the
  // channel brings into this session, so the object has to live as long as a test expects updates.
  ClientItems(Player& player, const ProgramRepositories& repositories)
      : session(false, player.client.GetWorld(), *repositories.GetRepository<items::IItemTemplatesRepository>(),
                player.channel.Processor(), events, net::RpcConnectionId::Empty()),
        handlers(session, *repositories.GetRepository<items::IEquipmentSettingsRepository>(), events,
                 player.channel.Processor()) {
    session.SetLocalPlayerId(player.playerIds.at(0));
  }

  // Declared in the order of use: the session takes the events, the handlers take both.
  core::EventManager events;
  BattleSession session;
  ClientItemHandlers handlers;
};

}  // namespace

class RaidItemsTest : public RunningRaidTest {
 protected:
  RaidItemsTest() : RunningRaidTest({.overUdp = true}) {}
  items::IItemsManager& Items() { return raid->BattleSession().ItemsManager(); }
};

TEST_F(RaidItemsTest, ClientsLearnWhatTheyMayKnowOfItems) {
  Player& player = Join();
  ClientItems client(player, *repositories);
  const items::ItemPtr backpack = Items().Create(kBackpack);
  const items::ItemPtr cartridges = Items().Create(kCartridges);
  ASSERT_TRUE(backpack->Container()->AddItem(*cartridges));

  // The client asks for the backpack and gets it without its contents.
  player.channel.Processor().Send(ItemUpdateRequest(backpack->Id()), nullptr);
  Run(30);
  const items::Item* copy = client.session.ItemsManager().Find(backpack->Id());
  ASSERT_TRUE(copy) << log.Text();
  EXPECT_FALSE(client.session.ItemsManager().Find(cartridges->Id())) << "the player hasn't searched it";

  // He does; from then on he asks for changes.
  raid->BattleSession().GetItemStatusProvider(player.playerIds[0])->SetIsInspected(backpack->Id(), true);
  // The event gets a frame of its own before the client asks for the refresh.
  events.Publish(items::ContainerChangedEventArgs(backpack->Id()));
  Run(1);
  player.channel.Processor().Send(RefreshItemsContainerRequest(backpack->Id()), nullptr);
  Run(30);
  ASSERT_TRUE(client.session.ItemsManager().Find(cartridges->Id())) << log.Text();
  // The backpack's copy is the same object as before; the refresh has added to it instead of
  // replacing it.
  EXPECT_EQ(client.session.ItemsManager().Find(cartridges->Id())->Parent(), copy);

  cartridges->GetComponent<items::StackableComponent>()->Quantity = 7;
  // The second argument names a player to leave out: his client stays at 1, and with an empty
  // value, as below, it learns of the 7.
  events.Publish(items::SendItemUpdateMessageEventArgs(cartridges->Id(), player.playerIds[0], false));
  Run(30);
  const auto quantity = [&] {
    return client.session.ItemsManager().Find(cartridges->Id())->GetComponent<items::StackableComponent>()->Quantity;
  };
  EXPECT_EQ(quantity(), 1) << "his own client has made the change";
  events.Publish(items::SendItemUpdateMessageEventArgs(cartridges->Id(), {}, false));
  Run(30);
  EXPECT_EQ(quantity(), 7);
}

TEST_F(RaidItemsTest, ThingsWearInWholeSegments) {
  const items::ItemPtr weapon = Items().Create(kWeapon);
  auto& condition = *weapon->GetComponent<items::ConditionComponent>();
  condition.SetValue(3);
  auto& wear = raidScope->Get<IItemsConditionManager>();
  // 5000 metres and 899 usages don't show in the value. With 91 more usages, 990 in all, it drops
  // by 1.1 at once, from 3 to 1.9.
  wear.DecreaseCondition(weapon->Id(), items::ConditionDecreaseType::Meters, 5000);
  wear.DecreaseCondition(weapon->Id(), items::ConditionDecreaseType::Usages, 899);
  EXPECT_EQ(condition.Value(), 3);
  wear.DecreaseCondition(weapon->Id(), items::ConditionDecreaseType::Usages, 91);
  EXPECT_NEAR(condition.Value(), 1.9f, 0.001f);

  items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(Join().playerIds[0]);
  const int32_t slot = equipment.GetSlotsOrderForItem(*weapon).begin()[0];
  // Makes room first, whatever the new player came with in that slot.
  equipment.RemoveItemFromSlot(slot);
  ASSERT_TRUE(equipment.EquipItem(*weapon, slot));
  // A direct loss of 0.5 is held back as well. It is settled through the equipment the weapon was
  // put in: 1.9 - 0.5 = 1.4.
  wear.DecreaseCondition(weapon->Id(), 0.5f);
  EXPECT_NEAR(condition.Value(), 1.9f, 0.001f);
  wear.ApplyFinalConditionForEquipment(equipment);
  EXPECT_NEAR(condition.Value(), 1.4f, 0.001f);
}

TEST_F(RaidItemsTest, SettingsReachTheCharacterOfTheirPlayerAlone) {
  Player& player = Join();
  Player& other = Join();
  player.channel.Processor().Send(SprintSettingsChangeOperation(true), nullptr);
  player.channel.Processor().Send(AutoShootToggleOperation(true, true), nullptr);
  // No character belongs to this one, so his request mustn't change anybody else's.
  AddPlayer().channel.Processor().Send(SprintSettingsChangeOperation(true), nullptr);  // who isn't in the raid
  Run(30);
  for (const Player* each : {&player, &other}) {
    const bool isSet = each == &player;
    EXPECT_EQ(World().Get<SprintSettings>(CharacterOf(*each))->SprintStopsAiming, isSet);
    EXPECT_EQ(World().Get<AutoShootActiveSetting>(CharacterOf(*each))->AutoShootActive, isSet);
    EXPECT_EQ(World().Get<AutoShootActiveSetting>(CharacterOf(*each))->LimitHipFireRange, isSet);
  }
}

TEST_F(RaidItemsTest, CharactersShowWhatTheirPlayersAreBusyWith) {
  Player& player = Join();
  const Entity character = CharacterOf(player);
  auto& state = *World().Get<CharacterState>(character);
  auto& operation = *World().Get<ContinuousOperationState>(character);
  // The view at the start of the operation is what LockedYaw has to keep.
  World().Get<AimingState>(character)->ViewYaw = 40;
  const core::ConnectionIdPtr connection = net::RpcConnectionId::Of(bench->ConnectionOf(player.client));

  items::ContinuousOperationStartedEventArgs started;
  started.ConnectionId = connection;
  started.OperationId = 3;
  started.InteractionId = items::InteractionId::Repair;
  started.OperationDuration = 9;
  events.Publish(started);
  state.SetAction(CharacterBase::Action::BeforeContinuousOperation, 0, 1);
  Run(2);
  EXPECT_TRUE(operation.IsActive) << log.Text();
  EXPECT_EQ(operation.OperationId, 3);
  EXPECT_EQ(operation.LockedYaw, 40);
  EXPECT_NE(operation.InteractionAnimation, 0);

  items::ContinuousOperationFinishedEventArgs finished;
  finished.ConnectionId = connection;
  // Operation 3 is running, so the end of operation 4 is logged as an error and ignored.
  finished.OperationId = 4;
  events.Publish(finished);
  Run(2);
  EXPECT_FALSE(operation.IsFinished);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Incorrect continuous operation id"), 1);

  // The player's connection is lost while he is at it.
  engine::Net& net = player.client.GetNet();
  net.Disconnect(player.client.Connection());
  // Losing the connection ends the operation without a matching finished event: the action moves
  // on to AfterContinuousOperation.
  Run(60);
  EXPECT_TRUE(operation.IsFinished);
  EXPECT_EQ(state.Action, CharacterBase::Action::AfterContinuousOperation);
  EXPECT_EQ(state.ActionDuration, 0);

  // With its hands free again it is released: nothing runs for it any more.
  state.SetAction(CharacterBase::Action::None, 0, 0);
  Run(2);
  EXPECT_FALSE(operation.IsActive);
}

}  // namespace battle
