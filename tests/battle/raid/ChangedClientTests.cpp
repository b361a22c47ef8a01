/*
 * Sends item requests straight into a client's operation channel and checks which of them the
 * running raid carries out. A request counts as done when a text describing the tracked items
 * differs before and after it. In the first test each forbidden request is paired with an honest
 * one that must succeed, so a refusal can't come from a broken setup or from a request that never
 * works. The second test follows one long operation, the loading of a magazine, and checks when it
 * ends after the player's command to stop.
 */
#include "battle/raid/RaidSession.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/UserCommands.h"
#include "battletest/RunningRaid.h"
#include "core/wire/OperationProcessor.h"
#include "engine/entity/Transforms.h"
#include "engine/replication/Connection.h"
#include "items/components/ConditionComponent.h"
#include "items/components/LockComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/LoadCartridgesOperation.h"
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/UnloadCartridgesRequest.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "items/operations/moving/UseLockItemOperation.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "items/operations/repair/RestoreConditionOperation.h"
#include "net/rpc/OperationChannel.h"

namespace battle {

using core::UniqueId;
using items::AddItemOperation;
using items::EquipmentSlotType;
using items::ItemOperationPtr;
using items::ItemPtr;

namespace {

// The last three digits of a template id. Make adds them to a fixed prefix, so a number needs
// exactly three digits to give a whole id.
const char* const kCrate = "034";
const char* const kRepairKit = "025";
const char* const kScrap = "002";

}  // namespace

// A player with a changed client, sending requests that the real client never would.
class ChangedClientTest : public RunningRaidTest {
 protected:
  // Members are initialized in the order of their declaration, so the player joins first and the
  // corpse second.
  ChangedClientTest() : player(Join()), corpse(Join()) {
    Session().SetPlayerIsDead(corpse.playerIds[0], true);
    // Both bags are emptied so that there is room in them and what turns up there was put there by
    // the test.
    Bag(player).Container()->RemoveAllItems();
    Bag(corpse).Container()->RemoveAllItems();
  }

  BattleSession& Session() { return raid->BattleSession(); }
  items::Equipment& Wears(const Player& who) { return *Session().GetPlayerEquipment(who.playerIds[0]); }
  items::Item& Bag(const Player& who) { return *Wears(who).GetItemFromSlot(EquipmentSlotType::Backpack); }

  // The count matters for stackable items and is ignored for others. Each item is added to the
  // tracked things, which keeps it alive and makes Describe notice its changes.
  ItemPtr Make(const std::string& number, int32_t count = 1) {
    const ItemPtr item =
        Session().ItemsManager().Create(*UniqueId::Parse("17e00000-0000-4000-8000-000000000" + number));
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->SetQuantity(count);
    return things.emplace_back(item);
  }
  ItemPtr PutInto(const items::Item& container, const std::string& number, int32_t count = 1) {
    const ItemPtr item = Make(number, count);
    // A failure is reported here, but the item is still returned, so the test goes on with an item
    // outside the container.
    EXPECT_TRUE(container.Container()->AddItem(*item));
    return item;
  }
  // Lays the item on the ground, that many metres before the player.
  engine::Entity Lay(const items::Item& item, float distance) {
    // The entity is returned so that a test can move the item later.
    return World().Create(engine::Position{{distance, 0, 0}}, engine::Rotation(), ItemId{item.Id()});
  }
  void SetSearched(const items::Item& container) {
    // Two records have to agree: the mark on the container itself and what this player knows about
    // it.
    container.Container()->SetInspected(true);
    Session().GetItemStatusProvider(player.playerIds[0])->SetIsInspected(container.Id(), true);
  }

  // The state of all items that the test has made.
  std::string Describe() {
    std::string text;
    for (const ItemPtr& item : things) {
      const items::Equipment* wearer = Session().FindEquipmentContainingItem(item->Id());
      // The id of the container comes first, or that of the wearer for an item worn directly, or
      // nothing for a loose one, so a move between containers shows up as a change.
      text += item->HasParent() ? item->Parent()->Id().ToString() : wearer ? wearer->Id().ToString() : "";
      text += " x" + std::to_string(items::ItemUtils::GetQuantity(*item));
      if (const auto* magazine = item->GetComponent<items::MagazineComponent>())
        text += " loaded " + std::to_string(magazine->CartridgesLeft());
      if (const auto* condition = item->GetComponent<items::ConditionComponent>())
        text += " condition " + std::to_string(condition->Value());
      if (items::LockComponent::IsClosedOn(*item)) text += " locked";
      if (Session().GetItemStatusProvider(player.playerIds[0])->IsInspected(item->Id())) text += " searched";
      text += '\n';
    }
    return text;
  }
  // True if the request changes an item within the time that honest work takes.
  bool Does(const ItemOperationPtr& request) {
    // The caller has built the request before this line, so preparations made while building it,
    // such as putting a cartridge into a magazine, are part of the starting state and aren't taken
    // for an effect.
    const std::string before = Describe();
    request->OperationId = ++operationId;
    if (const auto work = std::dynamic_pointer_cast<items::BaseContinuousOperation>(request))
      work->BlockTillPreparationFinished = true;
    player.channel.Processor().Send(*request, nullptr);
    // Waits up to 60 * 20 = 1200 ticks and stops at the first change. A refused request uses up
    // the whole time, so slow work can't be mistaken for a refusal.
    for (int i = 0; i < 60 && Describe() == before; ++i) Run(20);
    const bool isDone = Describe() != before;
    Run(60);  // until the player's hands are free again
    return isDone;
  }

  Player& player;
  Player& corpse;
  std::vector<ItemPtr> things;
  int32_t operationId = 0;
};

TEST_F(ChangedClientTest, ForbiddenRequestsAreRefused) {
  items::Item& bag = Bag(player);
  // What is in the stall serves as goods that haven't been paid for; the locked box is the one
  // that the keys are tried on.
  const ItemPtr crate = Make(kCrate), otherCrate = Make(kCrate), thirdCrate = Make(kCrate), farCrate = Make(kCrate),
                lockedBox = Make("016"), stall = Make("195");
  items::Item* const safeStash = Wears(corpse).GetItemFromSlot(EquipmentSlotType::SafeStash);
  ASSERT_TRUE(safeStash);
  for (const ItemPtr& box : {crate, otherCrate, thirdCrate, lockedBox, stall}) Lay(*box, 1);
  // Far out of reach. The entity is kept because the last case brings this crate close.
  const engine::Entity farAway = Lay(*farCrate, 56);
  // These are marked as searched so that a refusal has to come from the rule under test and not
  // from an unsearched container. The other crates and the locked box stay unsearched on purpose.
  for (const ItemPtr& box : {crate, farCrate, stall}) SetSearched(*box);
  for (const items::Item* worn : {safeStash, &Bag(corpse)}) SetSearched(*worn);
  const ItemPtr inCrate = PutInto(*crate, kScrap), unknown = PutInto(*otherCrate, kScrap),
                far = PutInto(*farCrate, kScrap), locked = PutInto(*lockedBox, kScrap),
                saved = PutInto(*safeStash, kScrap), key = PutInto(*farCrate, "017");
  const ItemPtr own = PutInto(bag, kScrap), cartridges = PutInto(*crate, "003"), magazine = PutInto(*crate, "004"),
                rifle = PutInto(*crate, "005"), kit = PutInto(*crate, kRepairKit),
                unpaidKit = PutInto(*stall, kRepairKit), unpaidMagazine = PutInto(*stall, "004"),
                unpaidKey = PutInto(*stall, "017");
  // The arm is worn by the corpse, not made by the test, so it is added to the tracked things by
  // hand; otherwise Describe would miss its move.
  const ItemPtr arm =
      things.emplace_back(Wears(corpse).GetItemFromSlot(EquipmentSlotType::BodyPartLeftArm)->shared_from_this());
  // A worn rifle and an empty magazine leave something for the repair and the loading to change.
  rifle->GetComponent<items::ConditionComponent>()->SetValue(1);
  magazine->GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(0);

  const auto move = [](const ItemPtr& item, const items::Item& to) {
    return std::make_shared<AddItemOperation>(item->Id(), to.Id());
  };
  const auto search = [](const ItemPtr& box) {
    return std::make_shared<items::InspectItemsContainerContinuousOperation>(box->Id());
  };
  const auto unload = [](const ItemPtr& from) {
    // Puts one cartridge in first, since unloading an empty magazine would change nothing and look
    // like a refusal.
    from->GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(1);
    return std::make_shared<items::UnloadCartridgesContinuousOperation>(from->Id());
  };
  const auto unlock = [&](const ItemPtr& with) {
    using enum items::LockComponent::LockState;
    // An earlier case may have opened the box, so it is closed again each time; opening an open
    // box wouldn't show as a change.
    lockedBox->GetComponent<items::LockComponent>()->RevertState(Close);
    return std::make_shared<items::UseLockItemOperation>(lockedBox->Id(), with->Id(), Open);
  };
  const auto repair = [&](const ItemPtr& with) {
    return std::make_shared<items::RestoreConditionContinuousOperation>(rifle->Id(), with->Id());
  };
  // The requests are functions because building them also changes the world, for example who is
  // dead or where a key lies. That has to happen when the case has its turn, not when the table is
  // filled.
  const struct {
    const char* attack;
    std::function<ItemOperationPtr()> request;
    std::function<ItemOperationPtr()> fairRequest;
  } cases[] = {
      {"loads at once",
       [&] { return std::make_shared<items::LoadCartridgesOperation>(cartridges->Id(), magazine->Id()); },
       [&] { return std::make_shared<items::LoadCartridgesContinuousOperation>(cartridges->Id(), magazine->Id()); }},
      {"unloads at once", [&] { return std::make_shared<items::UnloadCartridgesRequest>(magazine->Id()); },
       [&] { return unload(magazine); }},
      {"repairs at once", [&] { return std::make_shared<items::RestoreConditionOperation>(rifle->Id(), kit->Id()); },
       [&] { return repair(kit); }},
      {"repairs with what isn't paid", [&] { return repair(unpaidKit); }, [&] { return repair(kit); }},
      {"unloads what isn't paid", [&] { return unload(unpaidMagazine); }, [&] { return unload(magazine); }},
      {"takes what nobody has found", [&] { return move(unknown, bag); }, [&] { return move(inCrate, bag); }},
      {"searches at once", [&] { return std::make_shared<items::InspectItemsContainerRequest>(otherCrate->Id()); },
       [&] { return search(otherCrate); }},
      {"carries a crate away", [&] { return move(crate, bag); }, [&] { return move(unknown, bag); }},
      {"acts when dead",
       [&] {
         // The rule under test is the player's death alone: the honest request makes the same move
         // after the player has been brought back. Later cases need a living player, so it must be
         // undone here.
         Session().SetPlayerIsDead(player.playerIds[0], true);
         return move(own, *crate);
       },
       [&] {
         Session().SetPlayerIsDead(player.playerIds[0], false);
         return move(own, *crate);
       }},
      {"robs the safe stash of the dead", [&] { return move(saved, bag); },
       [&] { return move(PutInto(Bag(corpse), kScrap), bag); }},
      {"takes an arm off the dead without a tool", [&] { return move(arm, bag); },
       [&] {
         // The arm is moved from the body into the corpse's bag. From there it is an ordinary item
         // in a searched container and may be taken.
         Wears(corpse).RemoveItem(*arm);
         Bag(corpse).Container()->AddItem(*arm);
         return move(arm, bag);
       }},
      {"searches a locked box", [&] { return search(lockedBox); }, [&] { return search(thirdCrate); }},
      {"takes out of a locked box",
       [&] {
         // Marked as searched, so that the lock is what keeps the item in.
         SetSearched(*lockedBox);
         return move(locked, bag);
       },
       [&] { return move(PutInto(*crate, kScrap), bag); }},
      {"uses a key that isn't paid", [&] { return unlock(unpaidKey); }, [&] { return unlock(PutInto(bag, "017")); }},
      {"uses a key that is far away", [&] { return unlock(key); },
       [&] {
         // The same key is used both times; once it is in the player's own bag, its distance no
         // longer stands in the way.
         farCrate->Container()->RemoveItem(*key);
         bag.Container()->AddItem(*key);
         return unlock(key);
       }},
      {"takes what is far away", [&] { return move(far, bag); },
       [&] {
         // Brings the crate within reach for the same request. This comes last, because the case
         // before it needs the key to be far away.
         World().Get<engine::Position>(farAway)->value.x = 1;
         return move(far, bag);
       }}};
  // The order of the cases matters, since they share their items. The honest loading fills the
  // magazine that the next case tries to empty at once, and the honest search of the second crate
  // is what later allows an item to be taken from it.
  for (const auto& [attack, request, fairRequest] : cases) {
    EXPECT_FALSE(Does(request())) << attack;
    EXPECT_TRUE(Does(fairRequest())) << "the honest request works, instead of: " << attack << "\n" << log.Text();
  }
}

TEST_F(ChangedClientTest, WorkEndsWhenTheHandsAreFree) {
  // Lets the client's commands act on its copy of the player's character; the stop below is sent
  // as such a command.
  player.client.GetWorld().Add(player.client.Connection(),
                               engine::CommandTarget{player.client.CopyOf(CharacterOf(player))});
  // Starts to load 25 cartridges into an empty magazine, waits until the given count is in, lets
  // some more ticks pass and then tells the server that the action is finished. Returns how many
  // cartridges are loaded in the end.
  const auto stopAfter = [&](int32_t count, int ticks) {
    const ItemPtr cartridges = PutInto(Bag(player), "003", 25), magazine = PutInto(Bag(player), "004");
    magazine->GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(0);
    const auto loaded = [&] { return magazine->GetComponent<items::MagazineComponent>()->CartridgesLeft(); };
    // Starts from a command without buttons, so that the stop sent by an earlier call is no longer
    // the latest one.
    player.client.Command(UserCommands());
    items::LoadCartridgesContinuousOperation load(cartridges->Id(), magazine->Id());
    load.OperationId = ++operationId;
    load.BlockTillPreparationFinished = true;
    player.channel.Processor().Send(load, nullptr);
    // One tick at a time, so that the wait ends on the very tick when the count is reached. The
    // limit keeps the test from hanging if loading stalls.
    for (int i = 0; i < 3000 && loaded() < count; ++i) Run(1);
    Run(ticks);
    UserCommands stop;
    stop.Buttons.SetAll(Buttons::ActionFinished);
    player.client.Command(stop);
    // Long enough for loading to go on if the stop had no effect, which the returned count would
    // show.
    Run(600);
    return loaded();
  };
  // The stop goes out right after the first cartridge. The limit of 5 leaves room for some that
  // are loaded while the command is under way, but the full 25 would fail.
  EXPECT_LT(stopAfter(1, 0), 5) << "the client doesn't ask for the end of the work";
  // At 24 loaded, ten more ticks pass before the stop. The last cartridge is already under way
  // then and must still go in; ending the work at once would leave 24.
  EXPECT_EQ(stopAfter(24, 10), 25) << "the client has already loaded the last cartridge, and the player walks on";
}

}  // namespace battle
