/*
 * Tests the account context, which moves crafting, power, daily counters and body operations
 * forward in time and keeps the player's notifications. Each test prepares the account, items or
 * benches through the TestAccount base, calls Tick with a chosen time step and clock time, and
 * then reads the context, the notifications or the event counters. The time step drives crafting,
 * while the clock time decides about days and the end of operations, so the two can be set
 * independently. Events are queued, and the fixture's Tick processes them before it returns. The
 * last tests cover the data that the context hands out for unlocking, sending and storing.
 */
#include <gtest/gtest.h>

#include "core/events/GameEvents.h"
#include "engine/testing/LogCapture.h"
#include "items/account/AccountComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "meta/account/AccountCountersResetNotification.h"
#include "meta/account/OfflineAccountContextSource.h"
#include "meta/attributes/AccountAttributesDataProvider.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

using engine::UtcTime;
using items::CounterType;

// A fixed time keeps the results independent of the real clock, and noon is far from the midnight
// at which daily counters begin anew.
const UtcTime kNoon = UtcTime::FromDate(2026, 12, 22, 12);

// TestAccount is a base class, so it is complete before the context member is made from it.
class AccountContextTest : public testing::Test, protected TestAccount {
 protected:
  AccountContextTest() {
    Count<core::ForceUpdateNotificationsEventArgs>(forcedUpdates);
    Count<core::OutOfFuelInGeneratorEventArgs>(timesOutOfFuel);
    Count<items::ItemChangedEventArgs>(changedItems);
  }
  template <class T>
  void Count(int& count) {
    // The handler keeps a reference to the counter, so the counter has to live as long as the
    // subscription. Here the counters are members of the fixture.
    Events.Subscribe<T>([&count](const T&) { ++count; }, this);
  }
  // Returns the context's own answer, which is true while a craft is running or a daily counter
  // has a value, and false when the tests leave neither.
  bool Tick(float deltaTime, UtcTime utcNow = kNoon) {
    const bool isRunning = context->Tick(deltaTime, utcNow);
    Events.ProcessEvents();
    return isRunning;
  }
  void Craft(size_t recipe, float duration) {
    // The bench takes the recipe's id as its own id too, which is why the notification expected
    // for a finished craft has the same value in both fields.
    context->UpdateCraftBench({.Id = TestRecipe(recipe),
                               .CraftRecipeDataId = TestRecipe(recipe),
                               .Status = CraftBenchStatus::Crafting,
                               .DurationLeft = duration});
  }
  std::vector<CraftBenchStatus> Statuses() const {
    std::vector<CraftBenchStatus> statuses;
    for (const CraftBenchDto& bench : context->CraftBenches()) statuses.push_back(bench.Status);
    return statuses;
  }

  const std::shared_ptr<AccountContext> context = MakeContext();
  int forcedUpdates = 0;
  int timesOutOfFuel = 0;
  int changedItems = 0;
};

}  // namespace

TEST_F(AccountContextTest, EachRecipeHasABenchThatCanBeLocked) {
  using enum CraftBenchStatus;
  const std::vector<CraftBenchData> stored = {
      {.Id = core::UniqueId::New(), .CraftRecipeDataId = core::UniqueId::New(), .Status = Done},  // unknown recipe
      {.Id = core::UniqueId::New(),
       .CraftRecipeDataId = TestRecipe(0),
       .Status = Crafting,
       .DurationLeft = 60,
       .Multiplier = 3}};
  context->InitializeCraftBenches(stored);
  // The stored bench with the unknown recipe is dropped, and the second known recipe, which has no
  // stored bench, gets a locked one.
  EXPECT_EQ(Statuses(), (std::vector{Crafting, Locked}));
  // The data to be stored leaves out the locked bench, so one entry remains of the two benches.
  ASSERT_EQ(context->GetCraftBenchesData().size(), 1u);
  EXPECT_EQ(context->GetCraftBenchesData()[0].Multiplier, 3);

  // Unlocked recipes are only checked again after a tick.
  Account.UpdateExperience({.Level = 3, .NextLevelExperienceGoal = 100});
  // The account has just reached level 3, but the earlier answer about the recipe is still in use.
  context->UpdateLockedStatusForAllBenches();
  EXPECT_EQ(Statuses(), (std::vector{Crafting, Locked}));
  // A step of 0 allows a new check without taking any time from the running craft.
  Tick(0);
  context->UpdateLockedStatusForAllBenches();
  EXPECT_EQ(Statuses(), (std::vector{Crafting, ReadyForCraft}));

  // A bench from the meta side replaces the bench with the same recipe.
  context->UpdateCraftBench({.Id = core::UniqueId::New(), .CraftRecipeDataId = TestRecipe(0), .Status = Done});
  EXPECT_EQ(Statuses(), (std::vector{Done, ReadyForCraft}));
  // Only the contents are replaced: the status is now Done, but the bench keeps the id it was
  // stored with.
  EXPECT_EQ(context->CraftBenches()[0].Id, stored[1].Id);
}

TEST_F(AccountContextTest, FinishedCraftsSendANotification) {
  Craft(0, 1);
  // The time left isn't cut off at 0: 1 - 3 * 0.4 = -0.2. There is still no notification before
  // the third tick, and the third still returns true; the fourth has nothing left to do.
  for (const float left : {0.6f, 0.2f, -0.2f}) {
    EXPECT_TRUE(Notifications.Notifications.empty());
    EXPECT_TRUE(Tick(0.4f));
    EXPECT_NEAR(context->CraftBenches()[0].DurationLeft, left, 1e-6f);
  }
  EXPECT_FALSE(Tick(0.4f));
  ASSERT_EQ(Notifications.Notifications.size(), 1u);
  CraftNotification finished;
  finished.Id = finished.CraftRecipeDataId = TestRecipe(0);
  finished.ModuleFoundationId = kTestFoundation;
  // The delivery time is the clock time passed to the tick.
  finished.DeliveryTimeUtc = kNoon;
  EXPECT_TRUE(finished.Equals(*Notifications.Notifications[0].Data));
  EXPECT_EQ(forcedUpdates, 1);

  // Two crafts that end in the same tick send a notification each, 1 + 2 = 3, but share one forced
  // update.
  Craft(0, 1);
  Craft(1, 1);
  Tick(1);
  EXPECT_EQ(Notifications.Notifications.size(), 3u);
  EXPECT_EQ(forcedUpdates, 2);

  // Clients get their notifications from the meta side, and request them when a craft is done.
  const std::shared_ptr<AccountContext> ofClient = MakeContext(false);
  ofClient->InitializeCraftBenches(std::vector<CraftBenchData>{
      {.CraftRecipeDataId = TestRecipe(0), .Status = CraftBenchStatus::Crafting, .DurationLeft = 1}});
  ofClient->Tick(1, kNoon);
  Events.ProcessEvents();
  // The count stays at 3 because this context adds no notification of its own; it only asks for an
  // update.
  EXPECT_EQ(Notifications.Notifications.size(), 3u);
  EXPECT_EQ(forcedUpdates, 3);
}

TEST_F(AccountContextTest, CraftsFasterWhileTheModuleHasPower) {
  items::Item& generator = Build(Generator, core::UniqueId::New());
  auto& fuel = *generator.GetComponent<items::DurabilityComponent>();
  auto& module = *Build(Module).GetComponent<items::ShelterModuleComponent>();
  auto boost = std::make_shared<items::AttributeAbsoluteModifier>();
  boost->AttributeId = items::AttributeId::PowerGenerator_BoostCoeficient;
  boost->AbsoluteChange = 2;
  Attributes.AddAttributeModificationSource(
      std::make_shared<items::AttributeModificationsSource>(std::vector<items::AttributeModifierPtr>{boost}));
  // Long enough to outlast the test: the steps below use up 2 + 6 + 0 + 10 + 4 + 4 + 6 = 32 of the
  // 100 seconds.
  Craft(0, 100);
  const auto craftFor = [&](float seconds) {
    const float before = context->CraftBenches()[0].DurationLeft;
    Tick(seconds);
    return before - context->CraftBenches()[0].DurationLeft;
  };
  // The generator exists but isn't connected yet, so crafting runs at normal speed and burns no
  // fuel.
  EXPECT_EQ(craftFor(2), 2);
  EXPECT_EQ(fuel.Durability(), 10);
  module.IsPowerGeneratorConnected = generator.GetComponent<items::PowerGeneratorComponent>()->TryIncrease();
  // With power the speed is 1 plus the boost of 2, so 2 seconds count as 6.
  EXPECT_EQ(craftFor(2), 6);
  EXPECT_EQ(craftFor(0), 0);
  // The 2 seconds with power burned 4 of the 10 units of fuel, which is 2 per second. The step of
  // 0 burned nothing.
  EXPECT_EQ(fuel.Durability(), 6);
  // The remaining 6 units last 3 seconds: 3 * 3 with power and 1 * 1 without make 10.
  EXPECT_EQ(craftFor(4), 10);  // fuel for 3 of the 4 seconds
  EXPECT_EQ(craftFor(4), 4);
  // Running dry is reported once, not again in the following tick without fuel.
  EXPECT_EQ(timesOutOfFuel, 1);

  // A new generator with a full tank replaces the old generator.
  ShelterItem->Container()->RemoveItem(generator.Id());
  EXPECT_EQ(craftFor(4), 4);
  // The module's connection flag isn't set again; switching on the new generator is enough.
  Build(Generator, core::UniqueId::New()).GetComponent<items::PowerGeneratorComponent>()->TryIncrease();
  EXPECT_EQ(craftFor(2), 6);
}

TEST_F(AccountContextTest, BeginsDailyCountersAnewEachDay) {
  const UtcTime midnight = UtcTime::FromDate(2026, 12, 23);
  const auto count = [&] { Account.Counters().SetValue(CounterType::CraftDailyBoostStreak, 2); };
  const auto isReset = [&] { return Account.Counters().GetValue(CounterType::CraftDailyBoostStreak) == 0; };

  EXPECT_FALSE(Tick(1, midnight + 0.5));  // no counter has a value yet
  EXPECT_EQ(Notifications.Notifications.size(), 0u);
  count();
  // The new day began before the counter got its value, so the value stays.
  EXPECT_TRUE(Tick(1, midnight + 1.5));
  EXPECT_FALSE(isReset());
  Account.Counters().SetValue(CounterType::SessionNumber, 7);
  // Exactly midnight already belongs to the new day. Only the daily counter is cleared, while the
  // session number keeps its 7.
  Tick(1, midnight + engine::Duration::FromDays(1));
  EXPECT_TRUE(isReset());
  EXPECT_EQ(Account.Counters().GetValue(CounterType::SessionNumber), 7);
  EXPECT_EQ(Notifications.Notifications.size(), 1u);
  EXPECT_EQ(forcedUpdates, 1);

  // An account that wasn't loaded at midnight.
  const std::shared_ptr<AccountContext> later = MakeContext();
  // The time of the last check is carried over, so this context can tell that midnights have
  // passed since then.
  later->DailyCountersCheckedAtUtc = context->DailyCountersCheckedAtUtc;
  count();
  // The time step is 0, so the reset depends on the stored time of the last check and not on the
  // time that the context itself has run.
  later->Tick(0, midnight + engine::Duration::FromDays(3.5));
  EXPECT_TRUE(isReset());
}

TEST_F(AccountContextTest, LeavesTheBodyAloneInARaid) {
  items::Item& torso = Equip(Torso, items::EquipmentSlotType::BodyPartTorso);
  auto& base = *torso.GetComponent<items::BaseComponent>();
  base.SetParticipateInContinuousOperation(
      items::ContinuousOperationDto{.OperationDuration = 10, .StartDateTime = kNoon});
  // The operation ends 10 seconds after noon. At 20 seconds it is long over, but the running
  // session keeps it in place.
  context->CurrentSession.emplace().State = SessionState::ConnectedAfterStarted;
  Tick(1, kNoon + 20.0);
  EXPECT_TRUE(base.IsParticipatingInContinuousOperation());
  context->CurrentSession->State = SessionState::Finished;
  // The clock goes back from 20 to 9 seconds, which works because the end is judged by the time
  // passed in. It comes exactly at 10, not later.
  Tick(1, kNoon + 9.0);
  EXPECT_TRUE(base.IsParticipatingInContinuousOperation());
  Tick(1, kNoon + 10.0);
  EXPECT_FALSE(base.IsParticipatingInContinuousOperation());
  EXPECT_GE(changedItems, 1);
}

TEST_F(AccountContextTest, TellsHowLongTheRepairTakes) {
  // Without repair data there is no countdown, and the repair counts as complete.
  EXPECT_FALSE(context->GetAutoRepairCountdown(kNoon));
  EXPECT_TRUE(context->IsCompleteAutoRepair(kNoon));
  AutoRepairData = {kNoon, kNoon, kNoon + 30.0, kNoon + 20.0};
  const auto countdown = context->GetAutoRepairCountdown(kNoon + 35.0);
  ASSERT_TRUE(countdown);
  // The duration runs from noon to the fourth time, noon + 20. The time left is measured to the
  // third, noon + 30, and goes below 0 when that has passed: 30 - 35 = -5.
  EXPECT_EQ(countdown->Duration, 20);
  EXPECT_EQ(countdown->TimeLeft, -5);
  // At the very end the repair isn't complete yet; it has to be later than that.
  EXPECT_FALSE(context->IsCompleteAutoRepair(kNoon + 30.0));
  EXPECT_TRUE(context->IsCompleteAutoRepair(kNoon + 30.1));
}

TEST_F(AccountContextTest, MergesNotificationsOfTheMetaSide) {
  const auto make = [](bool sendOnly) {
    return Notification::Create(std::make_shared<AccountCountersResetNotification>(), sendOnly);
  };
  context->AddNotifications(std::vector{make(false), make(true), make(false)});
  // The second notification is only to be sent, so it isn't kept.
  ASSERT_EQ(Notifications.Notifications.size(), 2u);
  const Notification changed{Notifications.Notifications[0].Id, std::make_shared<CraftNotification>()};
  const Notification added = make(false);
  const Notification addedAndRead = make(false);
  // The first entry has a known id and replaces the data in place. The last is new but also in the
  // list of read ids, so it is left out: 2 + 1 = 3.
  context->UpdateNotifications({{changed, added, addedAndRead}}, std::vector{addedAndRead.Id});
  ASSERT_EQ(Notifications.Notifications.size(), 3u);
  EXPECT_EQ(Notifications.Notifications[0].Data, changed.Data);
  EXPECT_EQ(Notifications.Notifications[2].Id, added.Id);
}

TEST_F(AccountContextTest, GathersAccountItemsForUnlockRequirements) {
  Build(Module);
  const items::Item& bag = Equip(Backpack, items::EquipmentSlotType::Backpack);
  items::Item& rubbish = *Items.Create(IdOf(Rubbish));
  bag.Container()->AddItem(rubbish);
  Quests.ActiveQuests = {{core::UniqueId::New(), TestRecipe(0)}};
  const AccountContext::UnlockItems unlockItems = context->GetAccountItemsForUnlockRequirementsCheck();
  ASSERT_EQ(unlockItems.Items.size(), 4u);
  // The first item carries the account's own state, here the ids of the active quests.
  EXPECT_EQ(unlockItems.Items[0]->GetComponent<items::AccountComponent>()->ActiveQuestIds, std::vector{TestRecipe(0)});
  // The rubbish was put into the backpack, so the contents of equipment are gathered as well.
  EXPECT_EQ(unlockItems.Items[3], &rubbish);
}

TEST_F(AccountContextTest, AttributesDependOnSkillsAndLoad) {
  Account.MetaForceUpdateSkills({.Skills = {{.Id = static_cast<int32_t>(SkillId::Backpacking), .Level = 2}}});
  Equip(Torso, items::EquipmentSlotType::BodyPartTorso);  // 30 kg
  const TestDesignData& data = TestDesignData::Get();
  AccountAttributesDataProvider provider(Items, {data.Modifications, data.Skills, data.Constants}, Attributes, Account,
                                         nullptr, [this]() -> const AccountQuests& { return Quests; });
  EXPECT_EQ(provider.GetCarryingWeightLimit(), 20);
  EXPECT_EQ(provider.GetCarryingWeight(), 30);
  // The load of 30 kg is above the limit of 20, which gives level 1 at this skill level.
  EXPECT_EQ(provider.GetOverweightLevel(), 1);
  EXPECT_EQ(Attributes.TryGetFloatValue(items::AttributeId::Sprint_MoveSpeed), 75);

  // The meta side gets the same attributes, however often it computes them.
  context->RefreshAttributeHost();
  // Computing the attributes again must not apply the changes a second time, so the speed stays at
  // 75.
  EXPECT_EQ(Attributes.TryGetFloatValue(items::AttributeId::Sprint_MoveSpeed), 75);
  Account.MetaForceUpdateSkills({.Skills = {{.Id = static_cast<int32_t>(SkillId::Backpacking), .Level = 1}}});
  provider.RefreshAttributes();
  // One skill level less turns the same load into level 3, once the provider has refreshed its
  // attributes.
  EXPECT_EQ(provider.GetOverweightLevel(), 3);
}

TEST_F(AccountContextTest, HandsOutTheEquipmentWithoutOperationsThatAreOver) {
  items::Item& torso = Equip(Torso, items::EquipmentSlotType::BodyPartTorso);
  auto& base = *torso.GetComponent<items::BaseComponent>();
  // At noon the operation duration of 1e9 seconds is far from over, but the action duration of 1
  // second has long passed.
  base.SetParticipateInContinuousOperation(
      items::ContinuousOperationDto{.OperationDuration = 1e9f, .ActionDuration = 1, .StartDateTime = kNoon - 1e6});
  EXPECT_EQ(context->GetEquipmentDto(false).Items->size(), 2u);  // the torso, and the safe stash that every player has
  // Asking for the equipment also ended the operation on the item itself, without any tick.
  EXPECT_FALSE(base.IsParticipatingInContinuousOperation());
}

TEST_F(AccountContextTest, IsStoredAndSent) {
  Account.SetNickname("Ada");
  context->PartialWipeRequested.emplace().EquipmentIgnoresPartialWipe = true;
  context->SetMoveItemsToInventoryAfterSessionIds(std::vector<core::UniqueId>());
  // An empty list counts as no list at all.
  EXPECT_FALSE(context->GetMoveItemsToInventoryAfterSessionIds());
  Craft(0, 5);
  Build(Module);
  OfflineAccountContextSource source;
  source.AccountDto = context->GetAccountDto();
  source.InventoryDto = context->GetInventoryDto();
  source.ShelterItemDto = context->GetShelterDto();
  source.CraftBenchDataList = context->GetCraftBenchesData();
  source.DailyCountersCheckedAtUtc = kNoon;
  const core::JsonAbstractionSerializer json(TestDesignData::Get().TypeResolver);
  // The source goes through JSON text and back, so what follows checks what a reader of the stored
  // text gets.
  const auto read = json.DeserializeObject<OfflineAccountContextSource>(json.SerializeObject(source));
  EXPECT_EQ(read.AccountDto.Nickname, "Ada");
  ASSERT_TRUE(read.AccountDto.PartialWipeRequested);
  EXPECT_TRUE(read.AccountDto.PartialWipeRequested->EquipmentIgnoresPartialWipe);
  EXPECT_EQ(read.InventoryDto.ItemDto.Id, StashItem->Id());
  // The one item in the shelter is the module built above.
  EXPECT_EQ(read.ShelterItemDto->Container->Items->size(), 1u);
  EXPECT_EQ(read.CraftBenchDataList[0].DurationLeft, 5);
  EXPECT_EQ(read.DailyCountersCheckedAtUtc, kNoon);
}

}  // namespace meta
