/*
 * Runs the client's manager of shelter modules against a simulated meta side. The fixture keeps
 * two accounts whose shelter comes from the same data, one for the meta side and one for the
 * client. Time passes in frames, in which the manager ticks and then the events are delivered.
 * Item operations go through the client's processor, and the tests hand it the meta side's answers
 * or leave them out to see how pending changes are kept.
 */
#include <gtest/gtest.h>

#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/operations/ShelterModuleSwitchPowerGeneratorOperation.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shelter/SendItemsToModuleBuildOperation.h"
#include "meta/shelter/ShelterEvents.h"
#include "metatest/ShelterMetaSide.h"

namespace meta {

namespace {

using core::UniqueId;
using items::Item;
using items::ShelterModuleStatus;

// Stands for the one connection to the meta side. Any two are equal, and the constant hash fits
// that, since equal ids must have equal hashes.
struct MetaConnection final : core::IConnectionId {
  bool Equals(const IConnectionId&) const override { return true; }
  size_t GetHash() const override { return 0; }
};

// The order of the members matters: the client's context is built from the shelter of the meta
// side, and the manager comes after the things it is constructed from.
class ShelterModulesManagerTest : public testing::Test {
 protected:
  ShelterModulesManagerTest() {
    // The manager must take over the shelter item that the client's account already holds and not
    // create a second one.
    EXPECT_EQ(manager.InitializeFrom(account.Account, metaSide.Context->GetShelterDto()), account.ShelterItem);
    manager.SetAccountContext(context);
    events.Subscribe<ShelterModuleUpgradeEventArgs>([this](const auto& event) { upgrades.push_back(event.Level); },
                                                    this);
    events.Subscribe<ShelterModuleChangedEventArgs>(
        [this](const auto& event) { changed.push_back(event.ShelterModuleDtos.size()); }, this);
  }
  // Moves the time first, so the tick sees the new time, and delivers the events last, so those
  // published by the tick arrive in the same frame.
  void Frame(double seconds) {
    frames.Step(seconds);
    manager.Tick();
    events.ProcessEvents(0);
  }
  // Puts the same item on the meta side and on the client.
  const Item& Add(TestTemplate itemTemplate, int32_t quantity) {
    Item& item = *metaAccount.Items.Create(IdOf(itemTemplate));
    if (auto* stack = item.GetComponent<items::StackableComponent>()) stack->Quantity = quantity;
    EXPECT_TRUE(metaAccount.StashItem->Container()->AddItem(item));
    // The data is copied after the quantity has been set, so the client's item has the same id and
    // the same amount.
    return *account.Items.Create(items::ItemFactory::CreateDtoFrom(item));
  }
  const items::ShelterModuleComponent& Module() const { return *manager.TryGetShelterModuleComponent(kTestFoundation); }

  engine::LogCapture log;
  engine::TestFrames frames;
  TestDesignData& data = TestDesignData::Get();
  core::EventManager events;
  TestAccount metaAccount;
  ShelterMetaSide metaSide{metaAccount};
  TestAccount account;
  // The shelter item has to be in the account before its context is made, so both steps run in one
  // initializer.
  const std::shared_ptr<AccountContext> context = [this] {
    account.ShelterItem =
        items::ItemFactory::CreateOrUpdateInstance(account.Items, metaSide.Context->GetShelterDto(), true);
    return account.MakeContext();
  }();
  const std::shared_ptr<items::ItemsOperationContext> operationContext =
      ItemsOperationContextFactory::Create(*context, data);
  items::NonAuthoritativeItemsOperationProcessor processor{*operationContext};
  const QuestManagerUtils::QuestChecker quests{data.Quests, account.Quests};
  ShelterModulesManager manager{{metaSide, data.Foundations, data.Blocks, account.Items, processor, events, quests}};
  std::vector<int32_t> upgrades;
  std::vector<size_t> changed;
};

}  // namespace

TEST_F(ShelterModulesManagerTest, BuildsAModuleFromItsItemsToItsNewLevel) {
  // Two more than the 10 cartridges the level needs, so picking must cut the amount.
  const Item& cartridges = Add(Cartridges, 12);
  EXPECT_FALSE(manager.CanSendAllResourcesToModule(kTestFoundation));
  const Item& rubbish = Add(Rubbish, 1);
  EXPECT_TRUE(manager.CanSendAllResourcesToModule(kTestFoundation));
  // Having the items in the stash isn't enough. They must be sent to the module before the build
  // can start.
  EXPECT_FALSE(manager.CanStartBuild(kTestFoundation));
  const std::vector offer = {cartridges.Id(), rubbish.Id()};
  const std::vector<core::CountedUniqueId> picked = manager.PickItemsToSendFromInventory(kTestFoundation, 2, offer);
  EXPECT_EQ(picked, (std::vector<core::CountedUniqueId>{{cartridges.Id(), 10}, {rubbish.Id(), 1}}));

  const UniqueId moduleId = manager.TryGetShelterModuleByFoundationId(kTestFoundation)->Id();
  const auto sending = manager.SendResourcesToModule(moduleId, offer);
  processor.Update(0);  // sends the operation
  const auto metaContext = ItemsOperationContextFactory::Create(*metaSide.Context, data);
  // The test plays the meta side itself. It executes the picked items on the meta context and
  // returns the answer under id 1, which belongs to the client's first operation.
  SendItemsToModuleBuildRequest request(moduleId, picked);
  request.OperationId = 1;
  processor.ReceiveOperation(request.ExecuteAuthoritative(*metaContext, nullptr), std::make_shared<MetaConnection>());
  processor.Update(0);
  // No time passes in this frame. It lets the manager notice the answer, after which the task is
  // finished.
  Frame(0);
  ASSERT_TRUE(sending.IsFinished());
  EXPECT_TRUE(engine::As<SendItemsToModuleBuildResponse>(sending.Result().Response.get())) << log.Text();
  EXPECT_TRUE(manager.CanStartBuild(kTestFoundation, 2));
  // A build can be started for the next level, 2, but not for a level beyond it.
  EXPECT_FALSE(manager.CanStartBuild(kTestFoundation, 3));

  const engine::Task<bool> start = manager.StartBuildShelterModule(kTestFoundation);
  Frame(0);
  EXPECT_EQ(Module().Status, ShelterModuleStatus::Building);
  EXPECT_FALSE(manager.CanSendAllResourcesToModule(kTestFoundation));
  const int requests = metaSide.Requests;
  // The 300 seconds of the build are over exactly in this frame, yet the request goes out no
  // earlier than the next one.
  Frame(300);
  EXPECT_EQ(metaSide.Requests, requests) << "the request waits for the frame after the module is done";
  Frame(1);
  Frame(1);
  EXPECT_EQ(metaSide.Requests, requests + 2) << "a request for the module, and a request for new inventory pages";
  EXPECT_EQ(Module().CurrentLevel, 2) << log.Text();
  // The finished module takes the place of the old one, so there are still four.
  EXPECT_EQ(manager.GetAllShelterModules().ToList().size(), 4u);
  EXPECT_TRUE(manager.IsMaxLevelReached(Module()));
  // Level 2 is reported twice, for the start and for the end of the build. Each change carried a
  // single module.
  EXPECT_EQ(upgrades, (std::vector{2, 2}));
  EXPECT_EQ(changed, (std::vector<size_t>{1, 1}));
  EXPECT_EQ(manager.GetAttributeModificationSource()->GetModifiers().size(), 1u);
  EXPECT_EQ(log.Count(engine::LogLevel::Warn) + log.Count(engine::LogLevel::Error), 0) << log.Text();

  // A level that newer design data no longer has is never done.
  items::ShelterModuleComponent& module = *manager.TryGetShelterModuleComponent(kTestFoundation);
  module.Status = ShelterModuleStatus::Building;
  // The earliest possible time is long past, so the missing level is the one thing that can hold
  // the request back.
  module.WillBeReadyAtUtc = engine::UtcTime::Min();
  Frame(1);
  EXPECT_EQ(metaSide.Requests, requests + 2);
}

TEST_F(ShelterModulesManagerTest, NewStatesOfModulesAgreeWithTheGenerator) {
  metaAccount.Build(Generator, UniqueId::New());  // has the same place as the client's generator
  const Item& generator = account.Build(Generator, UniqueId::New());
  const auto& sockets = *generator.GetComponent<items::PowerGeneratorComponent>();
  const UniqueId moduleId = manager.TryGetShelterModuleByFoundationId(kTestFoundation)->Id();
  // Passes a module's state from the meta side to the manager through an event that carries
  // updated modules. The event is queued, and the frame delivers it.
  const auto receive = [this](const Item& module) {
    ApplyBoostBuildingCheatEventArgs update;
    update.UpdatedShelterModules = {items::ItemFactory::CreateDtoWithContainerFrom(module)};
    events.Publish(update);
    Frame(0);
  };
  // The switch is done on the client and stays unanswered, so it is still pending when the older
  // state arrives.
  EXPECT_TRUE(processor.Execute(std::make_shared<ShelterModuleSwitchPowerGeneratorOperation>(moduleId)));
  receive(*metaAccount.Items.Find(moduleId));  // this state is from before the switch
  EXPECT_TRUE(Module().IsPowerGeneratorConnected);
  // The pending switch is applied on top of the older state without taking a second socket.
  EXPECT_EQ(sockets.ModulesCount(), 1);

  // Drops the pending switch, so nothing is left to reapply. The state without power now counts,
  // and the socket is given back.
  processor.Abort(nullptr);
  receive(metaAccount.Build(Storeroom));  // has no power
  EXPECT_FALSE(Module().IsPowerGeneratorConnected);
  EXPECT_EQ(sockets.ModulesCount(), 0) << log.Text();
}

TEST_F(ShelterModulesManagerTest, KnowsTheTabsOfModules) {
  // The tab depends on the foundation, so it is known even for a module that hasn't been built. A
  // foundation without a tab gives nothing.
  const UniqueId& unbuilt = data.Foundations.GetAllData()[1]->Id;
  EXPECT_EQ(manager.GetTabDataFromModuleId(kTestFoundation)->TabName, ShelterTabId::Workbench);
  EXPECT_EQ(manager.GetTabDataFromModuleId(unbuilt)->TabName, ShelterTabId::Craft);
  EXPECT_TRUE(manager.IsSpecialBlockType(unbuilt));
  EXPECT_FALSE(manager.GetTabDataFromModuleId(data.Foundations.GetAllData()[2]->Id));
  EXPECT_EQ(data.Blocks.TryGetFirstDataByTabName(ShelterTabId::Workbench)->ModulesData.size(), 1u);
}

}  // namespace meta
