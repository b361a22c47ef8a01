/*
 * Plays through the use of machines, lockers and crates on a running raid and counts what they
 * give and take. A test places an object in the server's world, attaches an interaction to it and
 * lets ticks pass, since nothing happens before the server runs. Results are read from the dropped
 * items in the world, the player's equipment and a counter fed by events. The last test skips the
 * running and asks directly which actions objects offer.
 */
#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/InteractionUtils.h"
#include "battle/rules/world/Interactions.h"
#include "core/time/SparseUpdateManager.h"
#include "items/components/DissectableComponent.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/components/StackableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "meta/session/SessionEvents.h"
#include "net/time/GameTime.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using Actions = std::vector<int32_t>;

namespace {

// The number must have three digits, which complete the twelve of the last group: "180" gives an
// id ending in 000000000180.
UniqueId TemplateId(const std::string& number) {
  return *UniqueId::Parse("17e00000-0000-4000-8000-000000000" + number);
}

// A player at the machines of the depot.
class ItemUseTest : public RunningRaidTest {
 protected:
  ItemUseTest() : RunningRaidTest({.overUdp = true}), player(Join()) {
    events.Subscribe<meta::InteractWithItemEventArgs>([this](const auto&) { ++usesCount; }, this);
  }
  // The handler captures this object, so it has to be removed before the object goes.
  ~ItemUseTest() override { events.UnsubscribeByKey(this); }

  items::IItemsManager& Items() { return raid->BattleSession().ItemsManager(); }
  // The spawn is only a request, and the ten ticks let the server carry it out before the entity
  // is looked up. The placed object is itself a dropped item, which is the one that LootCount
  // subtracts; a second placed object would be counted as loot.
  Entity Place(const std::string& templateNumber) {
    const items::ItemPtr item = Items().Create(TemplateId(templateNumber));
    World().Create(DroppedItemSpawnRequest{.ItemId = item->Id(), .Position = {7, 0, 0}});
    Run(10);
    return raid->BattleSession().SceneObjectManager().FindItemEntity(item->Id());
  }
  // The count matters for stackable items only; for others it is ignored.
  items::Item& Carry(const std::string& templateNumber, int32_t count = 1) {
    const items::ItemPtr item = Items().Create(TemplateId(templateNumber));
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->SetQuantity(count);
    EXPECT_TRUE(Equipment().GetItemFromSlot(items::EquipmentSlotType::Backpack)->Container()->AddItem(*item));
    return *item;
  }
  items::Equipment& Equipment() { return *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]); }
  // Only attaches the request, stamped with the server's current tick. Callers must run some ticks
  // to see an effect.
  void Use(Entity object) {
    World().Add(object, Interaction{.CharacterEntity = CharacterOf(player),
                                    .PlayerId = player.playerIds[0],
                                    .Tick = World().Single<net::GlobalGameTime>()->Time.Tick});
  }
  // The number of items that the machine has thrown out.
  int LootCount() { return World().NewQuery().All<DroppedItem>().operator engine::EntityQuery().Count() - 1; }

  Player& player;
  // Counts the events of uses that took effect, not the calls of Use.
  int usesCount = 0;
};

}  // namespace

TEST_F(ItemUseTest, HeldLeverGivesThreeItemsThreeTimes) {
  const Entity sorter = Place("180");
  Use(sorter);
  Run(60);
  // The player lets go of the lever.
  World().Get<CharacterState>(CharacterOf(player))->SetAction(CharacterBase::Action::None, 0, 0);
  // Together with the 60 ticks before, this is 150, longer than the 126 after which a held lever
  // gives its first item below. Loot at this point would mean that letting go was ignored.
  Run(90);
  EXPECT_EQ(LootCount(), 0);
  for (int use = 1; use <= 4; ++use) {
    Use(sorter);
    Run(126);
    // After 126 ticks the first item of a round is out, so the counts are 1, 4 and 7; 30 ticks
    // later the round is complete with 3, 6 and 9. The fourth use adds nothing and stays at 9.
    EXPECT_EQ(LootCount(), use < 4 ? 3 * use - 2 : 9) << "the items come out in turn";
    Run(30);
    EXPECT_EQ(LootCount(), 3 * std::min(use, 3)) << log.Text();
  }
  // Of five uses, neither the one that was let go nor the one after the last round counts.
  EXPECT_EQ(usesCount, 3);
}

TEST_F(ItemUseTest, ALockerNeedsAKeyAndLeavesIt) {
  const Entity locker = Place("181");
  Use(locker);
  Run(30);
  EXPECT_EQ(LootCount(), 0);
  const UniqueId keyId = Carry("017").Id();
  // The second round expects the same two items, so an opened locker must not give its contents
  // again.
  for (int use = 0; use < 2; ++use) {
    Use(locker);
    Run(30);
    EXPECT_EQ(LootCount(), 2) << log.Text();
  }
  EXPECT_TRUE(Equipment().ContainsItem(keyId));
}

TEST_F(ItemUseTest, AMachineTakesACoinEachTimeItStarts) {
  ClientItems client(player, *repositories, clientEvents);
  client.EnterWorld(*scope);
  engine::ScopeBuilder builder(&*client.scope);
  AddClientRaidItemServices(builder);
  core::AddSparseUpdateManager(builder);
  // Not used by name afterwards, but it has to be held so that the client's services live as long
  // as the test.
  const std::unique_ptr<engine::Scope> clientScope = builder.Build();
  // Handles the client's events after each tick, so that its services follow the server step by
  // step and not in one burst at the end.
  const auto wait = [&](int ticks) {
    while (ticks--) {
      Run(1);
      clientEvents.ProcessEvents(0);
    }
  };

  const Entity machine = Place("182");
  wait(30);
  // Can be looked up only after the machine has had time to reach the client.
  const Entity copy = player.client.CopyOf(machine);
  // Asks in the client's world and passes no equipment, so the answer depends on what the client
  // knows of the machine and not on the coins carried.
  const auto offered = [&] {
    return InteractionUtils::GetPossibleInteractionActions(player.client.GetWorld(), {}, nullptr, copy);
  };
  Use(machine);
  wait(10);
  EXPECT_EQ(usesCount, 0) << "the machine doesn't start without a coin";
  EXPECT_EQ(offered(), Actions{InteractionAction::kMain});

  const items::Item& coins = Carry("001", 5);
  const auto& stack = *coins.GetComponent<items::StackableComponent>();
  for (int use = 1; use <= 2; ++use) {
    Use(machine);
    wait(30);
    EXPECT_EQ(offered(), Actions()) << log.Text();
    Use(machine);  // ignored while the machine runs
    wait(30);
    // The second press must not cost another coin: after 60 ticks of the first round 4 are left
    // and nothing has come out, and 240 ticks later there is one product.
    EXPECT_EQ(stack.Quantity, 5 - use);
    EXPECT_EQ(LootCount(), use - 1);
    wait(240);
    EXPECT_EQ(LootCount(), use) << log.Text();
    EXPECT_EQ(offered(), Actions{InteractionAction::kMain});
  }
  // Five presses were made: one without a coin, two that started the machine and two while it ran.
  EXPECT_EQ(usesCount, 2);
}

TEST_F(ItemUseTest, PlayersPayAlsoWhenTheirConnectionIsLostMeanwhile) {
  const Entity machine = Place("182");
  World().Add(machine, ContinuouslyInteractive{1});
  World().Add(machine, engine::DynamicList<ContinuouslyInteractionState>());
  const items::Item& coins = Carry("001", 5);
  Use(machine);
  // The use must have begun before the connection is cut, or the test would only show that an
  // absent player can't start anything.
  Run(10);
  World().Net().Disconnect(raid->BattleSession().GetPlayerConnection(player.playerIds[0]));
  Run(240);
  EXPECT_EQ(LootCount(), 1) << log.Text();
  // The stack is read after the player has gone, so his items must outlast the connection. One
  // coin of five is paid for the one product.
  EXPECT_EQ(coins.GetComponent<items::StackableComponent>()->Quantity, 4);
}

TEST_F(ItemUseTest, ObjectsOfferTheirPossibleActions) {
  const items::ItemPtr closed = Items().Create(TemplateId("009")), open = Items().Create(TemplateId("009"));
  open->Container()->SetInspected(true);
  const items::ItemPtr press = Items().Create(TemplateId("183")), full = Items().Create(TemplateId("183"));
  // Stops the test on failure, because without a product this press would be no different from the
  // empty one.
  ASSERT_TRUE(full->Container()->AddItem(*Items().Create(TemplateId("002"))));
  const items::ItemPtr welded = Items().Create(TemplateId("186")), cutUp = Items().Create(TemplateId("186"));
  cutUp->GetComponent<items::DissectableComponent>()->SetDissectNumber(2);
  engine::World& world = World();
  // The actions are compared as lists, so their order counts too. The pairs differ in one
  // condition: a closed bag offers only 1, and once inspected also 5 and 4; a press changes from 0
  // to 1 when it holds something.
  const std::tuple<const char*, Entity, Actions> cases[] = {
      {"anything", world.Create(ItemId()), {0}},
      {"a lever", world.Create(Interactable()), {0}},
      {"a small thing", world.Create(Pickable()), {2, 5, 4}},
      {"a closed bag", world.Create(Pickable(), Inspectable(), ItemLink{closed}), {1}},
      {"an open bag", world.Create(Pickable(), Inspectable(), ItemLink{open}), {1, 5, 4}},
      {"a machine", world.Create(Inspectable(), ItemLink{press}), {0}},
      {"a machine with its product", world.Create(Inspectable(), ItemLink{full}), {1}},
      {"a welded crate, without a grinder", world.Create(ItemLink{welded}), {3}},
      {"a crate that was cut up", world.Create(ItemLink{cutUp}), {}}};
  for (const auto& [name, object, expected] : cases)
    EXPECT_EQ(InteractionUtils::GetPossibleInteractionActions(world, CharacterOf(player), &Equipment(), object),
              expected)
        << name;
}

}  // namespace battle
