/*
 * Tests the account itself: its money, experience, skill points and saved form. The account hears
 * of inventory changes through handler methods that the tests call directly, and it reports its
 * own changes through an event manager that queues them until ProcessEvents. Updates of experience
 * and skills answer with a bool, and a refused update of experience leaves the old values in
 * place.
 */
#include <gtest/gtest.h>

#include "core/events/GameEvents.h"
#include "core/events/MetaEventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"
#include "items/components/ContainerComponents.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/equipment/MetaAccountItemsProvider.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/MetaItemsManager.h"
#include "meta/account/Account.h"
#include "meta/account/AccountDto.h"
#include "meta/account/AccountEvents.h"

namespace meta {

namespace {

using items::Item;
using items::ItemPtr;

// Made without a template, so the container component is all that the test gives it.
ItemPtr MakeBag() {
  const ItemPtr bag = Item::CreateDefault();
  bag->AddComponent(
      std::make_unique<items::SimpleContainerComponent>(items::SimpleContainerComponentData{.Size = {3, 3}}));
  return bag;
}

// The balance counts the quantity of the stack, so one item stands for the whole amount.
ItemPtr MakeMoney(int32_t amount) {
  const ItemPtr money = Item::CreateDefault();
  money->AddComponent(std::make_unique<items::CurrencyComponent>());
  money->AddComponent(std::make_unique<items::StackableComponent>());
  money->GetComponent<items::StackableComponent>()->Quantity = amount;
  return money;
}

}  // namespace

TEST(Account, CountsItsMoneyAnewWhenTheInventoryChanges) {
  const ItemPtr stash = MakeBag(), wallet = MakeBag(), elsewhere = MakeBag();
  // The wallet lies inside the stash and so belongs to the inventory. The third bag stays outside,
  // for the event that must be ignored.
  ASSERT_TRUE(stash->Container()->AddItem(*wallet));
  const items::ItemTemplatesRepository templates;
  const items::MetaItemsManager itemsManager(templates);
  items::MetaAccountItemStatusProvider statuses(itemsManager);
  items::MetaAccountItemsProvider items(statuses, nullptr, stash->Container());

  core::MetaEventManager events;
  int notices = 0;  // for the screens
  events.Subscribe<core::AccountBalanceChangedEventArgs>([&](const auto&) { ++notices; }, &events);
  Account account;
  account.SetEventPublished(&events);
  account.EnableCurrenciesCache(true);
  // Reads the first entry with at, which throws if there is none, so a balance of 0 must still
  // come with an entry.
  const auto balance = [&] { return account.GetCurrenciesAsPriceDto().Items.at(0).Count; };
  EXPECT_EQ(balance(), 0);
  account.InitializeFrom({}, {}, items, nullptr);
  EXPECT_EQ(account.GetInventoryId(), stash->Id());
  EXPECT_EQ(balance(), 0);

  ASSERT_TRUE(wallet->Container()->AddItem(*MakeMoney(30)));
  // The money is already in the wallet, but the event names a container outside the inventory, so
  // the cached 0 stays and no notice goes out.
  account.HandleContainerChanged(items::ContainerChangedEventArgs(elsewhere->Id()));
  EXPECT_EQ(balance(), 0);
  events.ProcessEvents();
  EXPECT_EQ(notices, 0);
  // The event names a container nested in the stash, which is enough to count the money anew.
  account.HandleContainerChanged(items::ContainerChangedEventArgs(wallet->Id()));
  EXPECT_EQ(balance(), 30);
  events.ProcessEvents();
  EXPECT_EQ(notices, 1);
  ASSERT_TRUE(stash->Container()->AddItem(*MakeMoney(20)));
  // A change of balance reported without naming a container also leads to a new count: 30 + 20 =
  // 50.
  account.HandleAccountBalanceChanged({});
  EXPECT_EQ(balance(), 50);
  wallet->Container()->RemoveAllItems();  // without an event the balance isn't counted anew
  EXPECT_EQ(balance(), 50);

  // Without the cache the money is counted on request: the wallet is empty now, so only the 20 in
  // the stash remain.
  account.EnableCurrenciesCache(false);
  EXPECT_EQ(balance(), 20);
}

TEST(Account, RefusesExperienceThatCannotBe) {
  engine::LogCapture log;
  core::MetaEventManager events;
  int changes = 0;
  events.Subscribe<AccountExperienceChangedEventArgs>([&](const auto&) { ++changes; }, &log);
  Account account;
  account.SetEventPublished(&events);
  // The cases build on each other: the fourth is refused only because the third raised the level
  // to 3. The values are the level, the points and the points that the level takes; as many points
  // as the level takes are still allowed.
  for (const auto& [experience, isAccepted] : {std::pair{ExperienceDto{2, 50, 100}, true},
                                               {{2, 10, 100}, true},    // fewer points at the same level are possible
                                               {{3, 200, 200}, true},   // the last level
                                               {{2, 50, 100}, false},   // levels are never lost
                                               {{4, 101, 100}, false},  // more points than the level takes
                                               {{4, -1, 100}, false}}) {
    // A copy taken before the update, to show that a refusal changes nothing.
    const ExperienceDto before = account.GetExperience();
    EXPECT_EQ(account.UpdateExperience(experience), isAccepted) << experience.ToLogText();
    EXPECT_EQ(account.GetExperience(), isAccepted ? experience : before);
  }
  // One error for each of the three refused updates.
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 3);
  events.ProcessEvents();
  // One event for each of the three accepted updates; they aren't merged although they are
  // processed together.
  EXPECT_EQ(changes, 3);
}

TEST(Account, SkillPointsAreEarnedOrSpent) {
  Account account;
  // Starts from the account's own skills, so that the number of points is the only difference.
  SkillsDto skills = account.GetSkills();
  skills.SkillPointsCount = 5;
  EXPECT_FALSE(account.UpdateSkills({9, {}}));
  EXPECT_TRUE(account.UpdateSkills(skills));
  // An update with an unchanged number of points is accepted, while an upgrade has to cost
  // something: from 5 to 5 is refused.
  EXPECT_TRUE(account.UpdateSkills(skills));
  EXPECT_FALSE(account.UpgradeSkill(skills));
  skills.SkillPointsCount = 4;
  // Going from 5 to 4 is refused as an update but accepted as an upgrade, so points can't get lost
  // through the wrong method.
  EXPECT_FALSE(account.UpdateSkills(skills));
  EXPECT_TRUE(account.UpgradeSkill(skills));
  EXPECT_EQ(account.GetSkillPointsCount(), 4);
}

TEST(Account, IsSavedWithItsCountersAndAWipeThatWaits) {
  // The type of the counters is registered before the resolver is made that the serializer works
  // with.
  engine::TypeRegistry::Shared().Add<items::DefaultAccountCounters>();
  const core::TypeResolver types;
  const core::JsonAbstractionSerializer json(types);
  AccountDto dto{.ExperienceDto = {2, 50, 200}, .SkillsDto = Account().GetSkills(), .Nickname = "Ann"};
  dto.Counters.SetValue(items::CounterType::SessionNumber, 7);
  const auto plain = json.DeserializeObject<AccountDto>(json.SerializeObject(dto));
  EXPECT_EQ(plain.ExperienceDto, dto.ExperienceDto);
  EXPECT_EQ(plain.SkillsDto, dto.SkillsDto);
  EXPECT_EQ(plain.Counters.GetValue(items::CounterType::SessionNumber), 7);
  // Optional parts that were never set must come back empty and not as default objects.
  EXPECT_FALSE(plain.PartialWipeRequested || plain.SessionServerAccountId);

  dto.PartialWipeRequested.emplace().EquipmentIgnoresPartialWipe = true;
  // Once a wipe is requested, the request and its flag must survive being saved. The call to value
  // throws if the request got lost.
  EXPECT_TRUE(json.DeserializeObject<AccountDto>(json.SerializeObject(dto))
                  .PartialWipeRequested.value()
                  .EquipmentIgnoresPartialWipe);
}

}  // namespace meta
