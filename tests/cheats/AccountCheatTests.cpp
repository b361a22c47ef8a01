/*
 * Runs the account cheats against a test account and checks what they change in it. A request goes
 * through Execute, which lets the meta side carry it out and hands back the typed response, or
 * null for a refusal. Some tests call ExecuteLocally instead, as a client does to predict an
 * operation or to apply a response. The contexts refer to the account and the design data of the
 * fixture, so changes show up directly in the account, and the manual clock makes times exact.
 */
#include <gtest/gtest.h>

#include "cheats/AccountCheatOperations.h"
#include "engine/testing/ManualClock.h"
#include "engine/types/TypeRegistry.h"
#include "items/components/ShelterComponents.h"
#include "items/mailbox/ItemsReward.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/experience/LevelProgressSettingsData.h"
#include "meta/missions/InsuranceMissionData.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "metatest/TestAccountContext.h"

namespace cheats {

using core::UniqueId;
using engine::Duration;
using meta::CraftBenchStatus;
using meta::TestDesignData;

namespace {

// The design data of all test accounts, with levels up to 60.
struct DesignData final : core::ILoadableRepositoryManager {
  // The only repository owned here; Find takes the others from the shared test data.
  meta::LevelProgressSettingsDataRepository Levels;

  DesignData() {
    Levels.InitializeFrom(core::JsonAbstractionSerializer(TestDesignData::Get().TypeResolver,
                                                          core::JsonAbstractionSerializer::Form::DesignData));
    EXPECT_TRUE(Levels.Load(R"({"MaxLevel": 60})"));
  }
  // The constructor has loaded the levels already, so nothing is left to do.
  engine::Task<> LoadRepositories(bool) override { co_return; }
  std::optional<core::Progress> GetProgress() const override { return {}; }

 protected:
  // The caller's cast picks the repository: it returns null for each one that doesn't fit, and the
  // first other result is the answer. The type argument isn't needed for this. Null means that no
  // repository in the list fits.
  void* Find(const std::type_info&, void* (*cast)(core::ILoadableRepository&)) const override {
    TestDesignData& data = TestDesignData::Get();
    for (core::ILoadableRepository* repository : std::initializer_list<core::ILoadableRepository*>{
             const_cast<meta::LevelProgressSettingsDataRepository*>(&Levels), &data.Skills, &data.Foundations,
             &data.Parameters, &data.Shops, &data.Quests, &data.Constants, &data.Templates, &data.ItemPresets,
             &data.DynamicQuestsSettings, &data.DynamicQuestsPool})
      if (void* found = cast(*repository)) return found;
    return nullptr;
  }
};

// Counts the level-ups instead of carrying them out, so the account's level doesn't change through
// this method.
struct CountingContext final : meta::AccountContext {
  using AccountContext::AccountContext;
  int LevelUps = 0;
  meta::UpdateExperienceResult ApplyLevelUpCheat() override {
    ++LevelUps;
    return {};
  }
};

class AccountCheatTest : public testing::Test {
 protected:
  // Executes the cheat on the meta side. Returns null for a refusal.
  template <class Response = items::AbstractItemOperation>
  std::shared_ptr<Response> Execute(items::AbstractCheatOperation& operation) {
    // The number is arbitrary; it shows that the response, even a refusal, carries the id of its
    // request.
    operation.OperationId = 7;
    const items::ItemOperationPtr response = operation.ExecuteAuthoritative(*context, nullptr);
    EXPECT_EQ(response->OperationId, 7);
    // A response of another type than the one asked for gives null as well.
    return items::IsRefusal(response.get()) ? nullptr : std::dynamic_pointer_cast<Response>(response);
  }

  engine::ManualClock clock;
  DesignData data;
  meta::TestAccount account;
  // The initializers use the fields above them, and the contexts keep working on those objects, so
  // the order of the fields matters.
  std::shared_ptr<CountingContext> accountContext = account.MakeContext<CountingContext>();
  std::shared_ptr<items::ItemsOperationContext> context =
      meta::ItemsOperationContextFactory::Create(*accountContext, data);
};

}  // namespace

TEST_F(AccountCheatTest, BenchesAndMissionsEndSooner) {
  const auto bench = [](size_t recipe, CraftBenchStatus status) {
    return meta::CraftBenchDto{.CraftRecipeDataId = meta::TestRecipe(recipe), .Status = status, .DurationLeft = 900};
  };
  accountContext->SetCraftBenches({bench(0, CraftBenchStatus::Crafting), bench(1, CraftBenchStatus::Crafting),
                                   bench(1, CraftBenchStatus::Done), bench(1, CraftBenchStatus::ReadyForCraft)});
  BoostCraftingCheatOperationRequest crafting;
  // Only the first bench crafts this recipe, so the second must keep its 900 s.
  crafting.SelectedCraftRecipeDataIds = {meta::TestRecipe(0)};
  const auto response = Execute<BoostCraftingCheatOperationResponse>(crafting);
  ASSERT_TRUE(response);
  // The bench that is ReadyForCraft has nothing in progress, which leaves three of the four.
  EXPECT_EQ(response->BenchesInProgress.size(), 3u);
  EXPECT_EQ(accountContext->CraftBenches()[0].Status, CraftBenchStatus::Done);
  EXPECT_EQ(accountContext->CraftBenches()[1].DurationLeft, 900);
  // Without a list of recipes the cheat applies to each bench that is crafting. A duration above
  // zero shortens the work but doesn't finish it.
  crafting.SelectedCraftRecipeDataIds.reset();
  crafting.DurationLeft = 30;
  EXPECT_TRUE(Execute(crafting));
  EXPECT_EQ(accountContext->CraftBenches()[1].Status, CraftBenchStatus::Crafting);
  EXPECT_EQ(accountContext->CraftBenches()[1].DurationLeft, 30);

  const engine::UtcTime now = clock.UtcNow();
  const engine::UtcTime start = now - Duration::FromSeconds(50);
  for (const bool isFinished : {false, true}) {
    auto mission = std::make_shared<meta::InsuranceMissionData>();
    mission->StartedAtUtc = start;
    mission->WillBeDoneAtUtc = now + Duration::FromSeconds(5000);
    mission->SessionDuration = 100;
    mission->SessionFinished = isFinished;
    account.Missions.push_back(mission);
  }
  BoostStartedMissionsCheatOperationRequest missions;
  missions.DurationLeft = 10;
  EXPECT_TRUE(Execute(missions));
  // An unfinished session still has to run its course: it ends 100 s after the start, and the 10 s
  // come on top, which is 60 s from now. With a finished session the 10 s count from now.
  EXPECT_EQ(account.Missions[0]->WillBeDoneAtUtc, start + Duration::FromSeconds(110));
  EXPECT_EQ(account.Missions[1]->WillBeDoneAtUtc, now + Duration::FromSeconds(10));
}

TEST_F(AccountCheatTest, LevelUpAddsOneLevelMoreThanAskedFor) {
  LevelUpAccountCheatOperationRequest request;
  // A negative count is treated like 0, and one more level is added in each case, so -1 gives 1
  // and 3 gives 4.
  for (const auto& [count, levelUps] : {std::pair(-1, 1), {0, 1}, {3, 4}}) {
    accountContext->LevelUps = 0;
    request.AddLevelsCount = count;
    EXPECT_TRUE(Execute(request));
    EXPECT_EQ(accountContext->LevelUps, levelUps) << count;
  }
}

TEST_F(AccountCheatTest, EverythingReachesItsHighestLevel) {
  const auto foundationId = *core::UniqueId::Parse("00000000-0000-0000-0002-000000000002");
  account.Build(meta::Module, foundationId);  // the only module that is built, at level 0
  MaxEverythingCheatOperationRequest request;
  const auto response = Execute<MaxEverythingCheatOperationResponse>(request);
  ASSERT_TRUE(response);
  // The counting context swallows ApplyLevelUpCheat, so this level must have been reached in
  // another way.
  EXPECT_EQ(account.Account.GetLevel(), 60);
  EXPECT_EQ(account.Account.GetSkills().Skills.at(0).Level, 20);
  // Only one module was built before, so the cheat has also built one that was absent.
  EXPECT_EQ(response->UpdatedShelterModules.size(), 2u) << "disabled modules are left out";
  const items::Item* module = accountContext->GetShelterModule(foundationId);
  ASSERT_TRUE(module);
  // The module is found under its old id but has the template of another item, so reaching level 2
  // replaces the template and keeps the item.
  EXPECT_EQ(module->GetComponent<items::ShelterModuleComponent>()->CurrentLevel, 2);
  EXPECT_EQ(module->TemplateId(), meta::IdOf(meta::Storeroom));

  // A second account plays the client: applying the response alone must bring it to the same
  // level.
  meta::TestAccount client;
  const auto clientAccount = client.MakeContext();
  const auto clientContext = meta::ItemsOperationContextFactory::Create(*clientAccount, data);
  EXPECT_TRUE(response->ExecuteLocally(*clientContext, nullptr));
  EXPECT_EQ(client.Account.GetLevel(), 60);
}

TEST_F(AccountCheatTest, RefusedCountersAreAsBefore) {
  items::AccountCounters& counters = account.Account.Counters();
  counters.SetValue(items::CounterType::SessionNumber, 5);
  counters.SetValue(items::CounterType::SessionSurvivedCount, 3);
  SetBattleSessionsFinishedCountCheatOperation sessions;
  sessions.SessionsFinishedCount = sessions.SessionsSurvivedCount = 100;
  // The counter's type is left at its default, which the checks below show to be SessionNumber.
  SetCounterValueCheatOperation counter;
  counter.CounterValue = 200;
  EXPECT_TRUE(sessions.ExecuteLocally(*context, nullptr));
  EXPECT_TRUE(counter.ExecuteLocally(*context, nullptr));
  EXPECT_EQ(counters.GetValue(items::CounterType::SessionNumber), 200);
  // Each operation restores the value it found, so they are reverted in the opposite order: 200
  // goes back to 100, and then 100 to 5.
  EXPECT_TRUE(counter.RevertLocally(*context, nullptr));
  EXPECT_EQ(counters.GetValue(items::CounterType::SessionNumber), 100);
  EXPECT_TRUE(sessions.RevertLocally(*context, nullptr));
  EXPECT_EQ(counters.GetValue(items::CounterType::SessionNumber), 5);
  EXPECT_EQ(counters.GetValue(items::CounterType::SessionSurvivedCount), 3);
}

TEST_F(AccountCheatTest, ShopsWithoutTemplateAreSkipped) {
  account.Shops.resize(2);
  // A fresh id matches no template. This shop is passed over, and the request succeeds for the
  // other one all the same.
  account.Shops[0].ShopTemplateId = UniqueId::New();
  account.Shops[1].ShopTemplateId = TestDesignData::Get().Shops.GetAllData()[0]->Id;
  ForceUpdateShopsCheatOperationRequest request;
  EXPECT_TRUE(Execute(request));
  EXPECT_FALSE(account.Shops[0].UpdatePriceListOnNextRequest);
  EXPECT_TRUE(account.Shops[1].UpdatePriceListOnNextRequest);
  EXPECT_EQ(account.Shops[1].Balance[meta::IdOf(meta::Coins)], 30);
}

TEST_F(AccountCheatTest, LettersBringTheChosenItems) {
  SendItemToMailboxCheatOperationRequest request;
  request.Count = 2;
  EXPECT_FALSE(Execute(request)) << "a letter needs an item";
  EXPECT_EQ(account.Mailbox.Count(), 0u);
  request.ItemTemplateId = meta::IdOf(meta::Rifle);
  // No preset has this fresh id, and the letter still brings plain items of the template.
  request.ItemPresetId = UniqueId::New();
  EXPECT_TRUE(Execute(request));
  ASSERT_EQ(account.Mailbox.Count(), 1u);
  const auto* reward = account.Mailbox.begin()->GetReward<items::ItemsReward>();
  ASSERT_TRUE(reward);
  // The count sets the number of items in one letter, not the number of letters.
  ASSERT_EQ(reward->Items.size(), 2u);
  for (const auto& sent : reward->Items) EXPECT_EQ(sent.Item.TemplateId, meta::IdOf(meta::Rifle));
  // The letter lasts a day of 86400 s: it is still there after 86399 s and expired after 86401 s.
  clock.Advance(Duration::FromSeconds(86399));
  EXPECT_FALSE(account.Mailbox.DeleteExpiredLetters(clock.UtcNow()));
  clock.Advance(Duration::FromSeconds(2));
  EXPECT_TRUE(account.Mailbox.DeleteExpiredLetters(clock.UtcNow()));
}

}  // namespace cheats
