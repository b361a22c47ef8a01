/*
 * Exercises the life of shelter modules on the meta side: a shelter is created or repaired from
 * stored data, a module collects resources, is built for a set time and is then replaced by the
 * item of its next level. The fixture holds one account with a manual clock and a log capture, and
 * the tests change the module state directly to reach the step they need. Events are queued, so a
 * test has to process them before it reads what its subscribers recorded. Further tests cover the
 * data sent to clients and the filters and checks that ask for a module's level.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/ManualClock.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/ShelterComponents.h"
#include "items/components/StackableComponent.h"
#include "meta/calendars/EventCalendarManager.h"
#include "meta/handlers/GetAllDataForShelterHandler.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shelter/InventoryManagerUtils.h"
#include "meta/shelter/SendItemsToModuleBuildOperation.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shelter/ShelterModuleBuildManagerUtils.h"
#include "meta/shelter/ShelterModuleChecker.h"
#include "meta/shelter/ShelterModuleManagerUtils.h"
#include "meta/shelter/ShelterModuleUtils.h"
#include "metatest/ShelterMetaSide.h"

namespace meta {

namespace {

using core::UniqueId;
using engine::Duration;
using items::Item;
using items::ShelterModuleComponent;
using items::ShelterModuleStatus;

// Gives each test a fresh account and records the upgrade events of its modules. Foundations and
// templates come from the shared design data, which these tests only read.
class ShelterModuleTest : public testing::Test {
 protected:
  ShelterModuleTest() {
    account.Events.Subscribe<ShelterModuleUpgradeEventArgs>(
        [this](const auto& upgrade) { upgrades.emplace_back(upgrade.Level, upgrade.Status); }, this);
  }
  // The item must be a shelter module, because the component is dereferenced without a check.
  static ShelterModuleComponent& State(Item& module) { return *module.GetComponent<ShelterModuleComponent>(); }
  static const UniqueId& Foundation(size_t index) { return TestDesignData::Get().Foundations.GetAllData()[index]->Id; }
  // Creates a shelter if nothing is stored, or else restores the stored one. The events are
  // processed before the return, so the caller can compare the recorded upgrades at once.
  items::ItemPtr Initialize(const std::optional<items::ItemWithContainerDto>& stored, bool force = false) {
    const items::ItemPtr shelter = ShelterModuleManagerUtils::Initialize(
        account.Account.GetId(), stored, TestDesignData::Get(), account.Events, account.Items, force);
    account.Events.ProcessEvents();
    return shelter;
  }
  // Lists the current levels in the order in which the container holds the modules, so the
  // expected vectors also fix that order.
  static std::vector<int32_t> Levels(const Item& shelter) {
    std::vector<int32_t> levels;
    for (Item& module : shelter.Container()->GetItems(false)) levels.push_back(State(module).CurrentLevel);
    return levels;
  }
  // Creates an item and puts it into the stash. The quantity counts for stackable templates and is
  // ignored for others.
  Item& Add(TestTemplate itemTemplate, int32_t quantity) {
    Item& item = *account.Items.Create(IdOf(itemTemplate));
    if (auto* stack = item.GetComponent<items::StackableComponent>()) stack->Quantity = quantity;
    EXPECT_TRUE(account.StashItem->Container()->AddItem(item));
    return item;
  }
  static int32_t Quantity(const Item& item) { return item.GetComponent<items::StackableComponent>()->Quantity; }

  // The clock and the log come before the account, so they are in place while it is constructed
  // and are destroyed after it.
  engine::ManualClock clock;
  engine::LogCapture log;
  TestAccount account;
  const std::shared_ptr<AccountContext> accountContext = account.MakeContext<CheckedAccountContext>();
  // Level and status of each upgrade event, in order of delivery. The list grows over the whole
  // test and isn't cleared between steps.
  std::vector<std::pair<int32_t, ShelterModuleStatus>> upgrades;
};

}  // namespace

TEST_F(ShelterModuleTest, NewSheltersBuildFreeModules) {
  EXPECT_EQ(Levels(*Initialize({})), (std::vector{1, 0, 0, 0}));
  // Of the four modules just the one that reached level 1 raised an event. The check stands before
  // the forced call because the list keeps growing.
  EXPECT_EQ(upgrades, (decltype(upgrades){{1, ShelterModuleStatus::Ready}}));
  EXPECT_EQ(Levels(*Initialize({}, true)), (std::vector{1, 1, 0, 0}));
}

TEST_F(ShelterModuleTest, StoredSheltersLoseDuplicatesAndGainNewModules) {
  // Four stored modules for one foundation, which differ in level, status and resources, so the
  // repair has to merge them into one.
  struct {
    int32_t Level;
    ShelterModuleStatus Status;
    int32_t Cartridges;
  } const modules[] = {{0, ShelterModuleStatus::Building, 0},
                       {1, ShelterModuleStatus::Ready, 7},
                       {1, ShelterModuleStatus::Ready, 6},
                       {0, ShelterModuleStatus::Ready, 9}};
  for (const auto& module : modules) {
    ShelterModuleComponent& state = State(account.Build(Module));
    state.CurrentLevel = module.Level;
    state.Status = module.Status;
    state.StoreResource(IdOf(Cartridges), module.Cartridges);
  }
  const UniqueId obsolete = UniqueId::New();  // design data has no such foundation
  State(account.Build(Module, obsolete)).Status = ShelterModuleStatus::Building;

  const items::ItemPtr shelter = Initialize(accountContext->GetShelterDto());
  // The design data has four foundations with one module each, and the obsolete module is kept as
  // well, which makes five. The merged module has level 1, the highest of the four duplicates.
  EXPECT_EQ(Levels(*shelter), (std::vector{1, 0, 0, 0, 0}));
  // With more cartridges than the 10 needed, the module couldn't be built.
  EXPECT_EQ(State(*accountContext->GetShelterModule(kTestFoundation)).GetSentResourceCount(IdOf(Cartridges)), 10);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Fixing"), 3) << log.Text();
  // A module without design data can still be fetched, even though its status says that it is
  // being built.
  EXPECT_TRUE(ShelterModuleManagerUtils::GetShelterModule(obsolete, *accountContext));
}

TEST_F(ShelterModuleTest, TakesMissingResourcesOfTheNextLevelOnly) {
  Item& module = account.Build(Module);
  State(module).CurrentLevel = 1;
  // The next level needs 10 cartridges and 1 rubbish, so with these 4 there are 6 cartridges
  // missing.
  State(module).StoreResource(IdOf(Cartridges), 4);
  Item& few = Add(Cartridges, 2);
  Item& many = Add(Cartridges, 8);
  // The test keeps the id and no reference, because the item is gone once it has been delivered.
  const UniqueId rubbishId = Add(Rubbish, 1).Id();
  Item& coins = Add(Coins, 5);
  const auto context = ItemsOperationContextFactory::Create(*accountContext, TestDesignData::Get());
  std::vector<std::pair<int32_t, bool>> sent;
  account.Events.Subscribe<ShelterModuleItemsSentEventArgs>(
      [&](const auto& event) { sent.emplace_back(event.Level, event.AllItemsSent); }, this);

  const auto send = [&](const Item& target, std::vector<core::CountedUniqueId> offer) {
    return SendItemsToModuleBuildRequest(target.Id(), std::move(offer)).ExecuteAuthoritative(*context, nullptr);
  };
  // Three offers are refused: an empty one, one with nothing that the level needs, and one for a
  // module on another foundation. They must leave the items alone, since the quantities checked at
  // the end assume full stacks.
  EXPECT_TRUE(items::IsRefusal(send(module, {}).get()));
  EXPECT_TRUE(items::IsRefusal(send(module, {{coins.Id(), 5}}).get()));
  EXPECT_TRUE(items::IsRefusal(send(account.Build(Module, Foundation(2)), {{rubbishId, 1}}).get()));
  const items::ItemOperationPtr response =
      send(module, {{rubbishId, 1}, {few.Id(), 2}, {coins.Id(), 5}, {many.Id(), 8}});
  const auto* taken = engine::As<SendItemsToModuleBuildResponse>(response.get());
  ASSERT_TRUE(taken) << log.Text();
  // The 6 missing cartridges all come from the stack of 8, although the stack of 2 was offered
  // earlier. So 2 are left in both stacks. The coins are passed over without spoiling the rest of
  // the offer.
  EXPECT_EQ(taken->TakenItemIds, (std::vector<core::CountedUniqueId>{{many.Id(), 6}, {rubbishId, 1}}));
  EXPECT_EQ(std::tuple(Quantity(few), Quantity(many), context->FindItem(rubbishId)), std::tuple(2, 2, nullptr));
  EXPECT_EQ(State(module).GetSentResourceCount(IdOf(Cartridges)), 10);
  account.Events.ProcessEvents();
  // The level in the event is the one the resources are for, 2, and not the current level 1. One
  // entry also shows that the refused offers published nothing.
  EXPECT_EQ(sent, (decltype(sent){{2, true}}));
}

TEST_F(ShelterModuleTest, ClientRepeatsTheDeliveryOfResources) {
  Item& module = account.Build(Module);
  Item& cartridges = Add(Cartridges, 8);
  const auto context = ItemsOperationContextFactory::Create(*accountContext, TestDesignData::Get());
  SendItemsToModuleBuildRequest refused(module.Id(), {{cartridges.Id(), 6}});
  // Both calls report success, and the full stack of 8 shows that the pair leaves no trace on the
  // client.
  EXPECT_TRUE(refused.ExecuteLocally(*context, nullptr) && refused.RevertLocally(*context, nullptr));
  EXPECT_EQ(Quantity(cartridges), 8);

  // The response is written by hand, to show that the client follows the list of taken items
  // instead of working out its own. The first id belongs to no item here.
  SendItemsToModuleBuildResponse response;
  response.ModuleId = module.Id();
  response.TakenItemIds = {{UniqueId::New(), 1}, {cartridges.Id(), 6}};
  EXPECT_FALSE(response.ExecuteLocally(*context, nullptr));  // despite an unknown item, the cartridges are taken
  EXPECT_EQ(State(module).GetSentResourceCount(IdOf(Cartridges)), 6);
  EXPECT_EQ(Quantity(cartridges), 2);
}

TEST_F(ShelterModuleTest, BuildsInTimeAndKeepsConnectionContentsAndBonuses) {
  // This has to be subscribed before the build ends, since the finished level is what brings the
  // new page into the stash.
  InventoryManagerUtils::SubscribeToEvents(account.Events, *accountContext);
  Item& module = account.Build(Module);
  ShelterModuleComponent& state = State(module);
  state.CurrentLevel = 1;
  state.IsPowerGeneratorConnected = true;
  const auto start = [&](const UniqueId& foundationId) {
    return ShelterModuleBuildManagerUtils::StartBuildShelterModule(foundationId, *accountContext).has_value();
  };
  state.StoreResource(IdOf(Cartridges), 10);
  // The 10 cartridges alone don't suffice, as the level also needs 1 rubbish.
  EXPECT_FALSE(start(kTestFoundation));
  state.StoreResource(IdOf(Rubbish), 1);
  account.Build(Module, Foundation(1));
  EXPECT_FALSE(start(Foundation(1)));  // needs a higher level of the account
  EXPECT_TRUE(start(kTestFoundation)) << log.Text();
  // A module that is already being built can't be started again.
  EXPECT_FALSE(start(kTestFoundation));
  EXPECT_EQ(state.WillBeReadyAtUtc, clock.UtcNow() + Duration::FromSeconds(300));  // half of the usual 600 s
  // The resources are used up at the start of the build and not at its end.
  EXPECT_TRUE(state.StoredResources.empty());
  ASSERT_EQ(account.Notifications.Notifications.size(), 1u);

  // This is more than a lookup: once the time has come, the call itself completes the level and
  // puts the new item in place of the old one.
  const auto get = [&] { return ShelterModuleManagerUtils::GetShelterModule(kTestFoundation, *accountContext); };
  // After 299 of 300 seconds the old module is returned. One second later the time is exactly
  // reached, and that is enough.
  clock.Advance(Duration::FromSeconds(299));
  EXPECT_EQ(get()->Item.Id, module.Id());
  clock.Advance(Duration::FromSeconds(1));
  const std::optional<items::ItemWithContainerDto> built = get();
  account.Events.ProcessEvents();
  EXPECT_EQ(built->Item.TemplateId, IdOf(Storeroom));
  // The module is fetched again because the foundation now holds another item, and the old
  // references no longer stand for it.
  Item& storeroom = *accountContext->GetShelterModule(kTestFoundation);
  EXPECT_EQ(storeroom.Id(), built->Item.Id);
  EXPECT_TRUE(State(storeroom).IsPowerGeneratorConnected);
  // Both events carry level 2, the level being built, even the first one, which is raised while
  // the module still has level 1.
  EXPECT_EQ(upgrades, (decltype(upgrades){{2, ShelterModuleStatus::Building}, {2, ShelterModuleStatus::Ready}}));
  ASSERT_EQ(account.StashItem->Container()->ItemsCount(), 1);
  EXPECT_TRUE(account.StashItem->Container()->GetItemAtIndex(0)->Container()->IsInspected());
  // The attributes are recomputed before the bonus of the new storeroom is read.
  accountContext->RefreshAttributeHost();
  EXPECT_EQ(account.Attributes.TryGetFloatValue(items::AttributeId::CarryingWeightLimit), 15);
}

TEST_F(ShelterModuleTest, FullContainersLoseNoItems) {
  std::vector<UniqueId> stored;
  // Two storerooms on the same foundation hold 3 and 4 items. The repair keeps one of them, which
  // must end up with all 7.
  for (const int32_t count : {3, 4}) {
    Item& storeroom = account.Build(Storeroom);
    for (int32_t i = 0; i < count; ++i) {
      Item& item = *account.Items.Create(IdOf(Rubbish));
      ASSERT_TRUE(storeroom.Container()->AddItem(item));
      stored.push_back(item.Id());
    }
  }
  const items::ItemPtr shelter = Initialize(accountContext->GetShelterDto());
  // It isn't enough that an item still exists. It also needs a parent, or it would belong to the
  // account without lying anywhere.
  for (const UniqueId& id : stored)
    EXPECT_TRUE(account.Items.Find(id) && account.Items.Find(id)->Parent()) << id.ToString();
  EXPECT_EQ(accountContext->GetShelterModule(kTestFoundation)->Container()->ItemsCount(), 7);

  // Fills the stash until it takes no more rubbish. Each turn creates one item as a probe, which
  // is never stored, and a second one that is. The page added afterwards must still get in, so a
  // full stash costs the player nothing.
  items::IItemsContainer& stash = *account.StashItem->Container();
  while (stash.AddItemCheck(*account.Items.Create(IdOf(Rubbish)))) Add(Rubbish, 1);
  const int32_t count = stash.ItemsCount();
  const UniqueId page = IdOf(Backpack);
  InventoryManagerUtils::AddPagesToInventory(*accountContext, {&page, 1});
  EXPECT_EQ(stash.ItemsCount(), count + 1);
}

TEST_F(ShelterModuleTest, BuildingNeitherFillsTheTankNorKeepsASocket) {
  // Builds one level at once. The requirements are indexed by the current level, so a module at
  // level 0 needs a list of one entry and a module at level 1 a list of two. The ready time is
  // now, so the update finds the level complete, and the second call swaps the items in the
  // shelter.
  const auto build = [&](Item& module, TestTemplate nextLevel) -> Item& {
    ShelterModuleFoundationData foundation;
    foundation.Id = State(module).ShelterModuleFoundationId;
    foundation.BuildPerLevelRequirements.resize(static_cast<size_t>(State(module).CurrentLevel) + 1);
    foundation.BuildPerLevelRequirements.back().ItemTemplateId = IdOf(nextLevel);
    State(module).Status = ShelterModuleStatus::Building;
    State(module).WillBeReadyAtUtc = clock.UtcNow();
    const items::ItemPtr built = ShelterModuleUtils::TryUpdateModuleInformation(
        module, account.Account.GetId(), account.Events, account.Items, foundation, IdOf(Module));
    ShelterModuleUtils::UpdateShelterModule(module.Id(), *built, *account.ShelterItem);
    return *built;
  };
  Item& oldGenerator = account.Build(Generator, Foundation(1));
  // A value below the full tank, so that a generator which was refilled by the build would be
  // noticed.
  oldGenerator.GetComponent<items::DurabilityComponent>()->SetDurability(4);
  Item& module = account.Build(Module);
  // Takes a socket and sets the flag of the module together, because the number of used sockets
  // has to agree with the connected modules.
  State(module).IsPowerGeneratorConnected = oldGenerator.GetComponent<items::PowerGeneratorComponent>()->TryIncrease();

  const Item& generator = build(oldGenerator, Generator);
  EXPECT_EQ(generator.GetComponent<items::DurabilityComponent>()->Durability(), 4);
  // This reference stays valid to the end, as the later builds replace the other module and not
  // this generator.
  const auto& sockets = *generator.GetComponent<items::PowerGeneratorComponent>();
  EXPECT_EQ(sockets.ModulesCount(), 1);
  Item& storeroom = build(module, Storeroom);
  EXPECT_EQ(sockets.ModulesCount(), 1);
  // The storeroom kept the connection until here. When it becomes a generator itself, it loses the
  // flag and its socket is freed, so the count falls from 1 to 0.
  EXPECT_FALSE(State(build(storeroom, Generator)).IsPowerGeneratorConnected) << "generators can't be connected";
  EXPECT_EQ(sockets.ModulesCount(), 0);
}

TEST_F(ShelterModuleTest, ClientsGetAllShelterDataExceptBeforeAWipe) {
  account.Build(Module);
  Add(Coins, 5);
  const EventCalendarTemplateRepository noCalendars;
  const EventCalendarManager calendars(noCalendars);
  const GetAllDataForShelterApi::Result all = GetAllDataForShelterHandler::Handle(*accountContext, calendars);
  EXPECT_EQ(all.ShelterDto.Container->Items->size(), 1u);
  EXPECT_EQ(all.InventoryDto.ItemsContainerDto.Items->size(), 1u);
  EXPECT_FALSE(all.Shops.empty());
  EXPECT_EQ(all.PaymentServiceConfigurations.size(), TestDesignData::Get().Payments.GetAllData().size());

  // With a wipe requested, the handler leaves out shops, mailbox and shelter. The account data
  // still carries the request, so the client can tell why the rest is absent.
  accountContext->PartialWipeRequested.emplace();
  const GetAllDataForShelterApi::Result beforeWipe = GetAllDataForShelterHandler::Handle(*accountContext, calendars);
  EXPECT_TRUE(beforeWipe.AccountDto.PartialWipeRequested);
  EXPECT_TRUE(beforeWipe.Shops.empty() && !beforeWipe.MailboxDto && !beforeWipe.ShelterDto.Container);
}

TEST_F(ShelterModuleTest, FiltersAndRequirementsAskForLevels) {
  const core::JsonAbstractionSerializer serializer(TestDesignData::Get().TypeResolver,
                                                   core::JsonAbstractionSerializer::Form::DesignData);
  Item& module = account.Build(Module);
  // Sets the level of the module and asks a filter for levels 2 to 3 on one foundation. The policy
  // is inserted as a bare JSON number.
  const auto passes = [&](int32_t level, std::string_view policy) {
    State(module).CurrentLevel = level;
    const std::string filter = engine::WithTypeIds(
        R"({"$type": @ShelterModuleFoundationFilter, "_minModuleLevel": 2, "_maxModuleLevel": 3,
            "_shelterModuleFoundationId": "00000000-0000-0000-0002-000000000001", "_filterPolicy": )" +
        std::string(policy) + "}");
    return serializer.DeserializeObject<items::ItemsFilterPtr>(filter)->IsCompatible(module);
  };
  // Both limits are inclusive: 2 and 3 pass, 1 and 4 don't. The second policy gives the opposite
  // answer for each level.
  for (const auto& [level, isWithin] : {std::pair(1, false), {2, true}, {3, true}, {4, false}}) {
    EXPECT_EQ(passes(level, "0"), isWithin) << level;
    EXPECT_EQ(passes(level, "2"), !isWithin) << level;
  }
  State(module).ShelterModuleFoundationId = Foundation(1);
  // On the right foundation, level 1 passes with this policy. So the policy inverts the level
  // range but not the foundation, which has to match in either case.
  EXPECT_FALSE(passes(1, "2"));

  const ShelterModuleChecker checker(*accountContext);
  // Asks for level 3. A module at level 2 counts as level 3 being built once its status says so,
  // but it doesn't count as a built level 3.
  const items::BuiltLeveledShelterModule third{Foundation(1), 3};
  State(module).CurrentLevel = 2;
  EXPECT_FALSE(checker.IsShelterModuleBuilt(third, ShelterModuleStatus::Building));
  State(module).Status = ShelterModuleStatus::Building;
  EXPECT_TRUE(checker.IsShelterModuleBuilt(third, ShelterModuleStatus::Building));
  EXPECT_FALSE(checker.IsShelterModuleBuilt(third));
}

}  // namespace meta
