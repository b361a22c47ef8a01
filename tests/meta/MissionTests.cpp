/*
 * Follows insurance missions from the loss of items in a raid to the letter that brings them back.
 * The fixture equips a player and keeps the loadout as it was before the raid; Lose compares it
 * with what is left and creates a mission, and Start pays for it. Time stands still until a test
 * moves the clock. Finished missions are turned into letters by GetMissions, so that call has to
 * come before a look into the mailbox.
 */
#include <gtest/gtest.h>

#include "engine/testing/ManualClock.h"
#include "items/components/BodyComponents.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/IItemsContainer.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "meta/missions/InsuranceMissionData.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shelter/ShelterModuleChecker.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

// The module checker gets this context while it is still being built. That works because the
// AccountContext base is complete before the members are created.
struct Context final : AccountContext {
  using AccountContext::AccountContext;
  items::UnlockRequirementChecker GetUnlockRequirementChecker(const engine::Logger*) const override {
    return {Account(), _quests, _modules};
  }

 private:
  const QuestManagerUtils::QuestChecker _quests{TestDesignData::Get().Quests, {}};
  const ShelterModuleChecker _modules{*this};
};

// The player enters a raid with a damaged torso and a backpack. In the backpack lie a ration, an heirloom, and a rifle
// with a loaded magazine.
class MissionTest : public testing::Test {
 protected:
  MissionTest() {
    // Allows one mission at a time and keeps the multipliers from changing anything, so the
    // expected numbers come straight from the design data.
    for (const items::AttributeId id :
         {items::AttributeId::InsuranceMissionMaxCount, items::AttributeId::InsuranceMissionDurationMultiplier,
          items::AttributeId::InsuranceMissionExpirationMultiplier,
          items::AttributeId::InsuranceMissionPriceMultiplier})
      account.Attributes.SetAttributeValue(id, {.FloatBaseValue = 1});
    // Nearly destroyed, so that InsuresOnlyLostItems can see whether the torso comes back healed.
    torso.GetComponent<items::BodyPartComponent>()->Set({.Health = 1, .MaxHealth = 100});
    // The order fixes the indexes that tests rely on: 0 is the ration, 1 the heirloom, 2 the
    // rifle.
    for (const TestTemplate itemTemplate : {Ration, Heirloom, Rifle})
      backpack.Container()->AddItem(*account.Items.Create(IdOf(itemTemplate)));
    const items::ItemPtr magazine = account.Items.Create(IdOf(Magazine));
    magazine->GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(10);
    EXPECT_TRUE(backpack.Container()->GetItemAtIndex(2)->Container()->AddItem(*magazine));
    // Has to come last, because the dto shows the loadout as it is now. A test that changes the
    // equipment before the raid must take it again.
    before = items::EquipmentFactory::CreateDtoFrom(account.Loadout);
  }

  // Ends a raid in which the player has lost everything but the torso.
  void Lose(const std::string& sessionId) {
    // May be called several times: the backpack is removed once, while `before` stays the same, so
    // each further raid loses the same items again.
    if (account.Loadout.ContainsItem(backpack.Id())) account.Loadout.RemoveItem(backpack);
    GlobalMapMissionManagerUtils::AddInsuranceMissions({"Depot", sessionId, 50}, {}, before, account.Loadout, *context);
  }
  // The newest mission. The list must not be empty, and the cast is unchecked, so the last entry
  // has to be an insurance mission.
  InsuranceMissionData& Mission() { return static_cast<InsuranceMissionData&>(*account.Missions.back()); }
  // The answer comes through a callback that writes to a local variable, so it has to be called
  // before StartMission returns. An empty result means that the mission didn't start.
  std::optional<MissionDto> Start(bool useAlternativePrice) {
    std::optional<MissionDto> answer;
    GlobalMapMissionManagerUtils::StartMission(Mission().Id, *context, *payments, useAlternativePrice,
                                               [&](std::optional<MissionDto> mission) { answer = std::move(mission); });
    return answer;
  }
  // Inside the class this name hides the template of the same name, hence TestTemplate::Coins
  // below.
  int32_t Coins() const {
    int32_t count = 0;
    for (const items::Item& item : account.StashItem->Container()->GetItems(true))
      if (item.TemplateId() == IdOf(TestTemplate::Coins))
        count += item.GetComponent<items::StackableComponent>()->Quantity;
    return count;
  }

  // The clock is set up before anything that may read the time. The backpack and the torso are put
  // on before the constructor's body fills them.
  engine::ManualClock clock;
  TestAccount account;
  std::shared_ptr<AccountContext> context = account.MakeContext<Context>();
  std::shared_ptr<IPaymentService> payments = MetaPaymentServiceFactory::Create(*context);
  items::Item& torso = account.Equip(Torso, items::EquipmentSlotType::BodyPartTorso);
  items::Item& backpack = account.Equip(Backpack, items::EquipmentSlotType::Backpack);
  items::EquipmentDto before;
};

}  // namespace

TEST_F(MissionTest, BringsBackItemsStillInTheRaid) {
  Lose("raid");
  ASSERT_EQ(account.Missions.size(), 1u);
  std::vector<core::UniqueId> insured;
  std::vector<items::ItemDto> left;
  for (const auto& item : Mission().InsuredItems) insured.push_back(item.Item.TemplateId), left.push_back(item.Item);
  // The heirloom was lost too but isn't insured. Things from the backpack have entries of their
  // own, while the magazine stays inside the rifle's entry.
  EXPECT_EQ(insured, (std::vector{IdOf(Ration), IdOf(Rifle), IdOf(Backpack)}));
  EXPECT_EQ(Mission().InsuredItems.at(1).Container->Items->at(0).TemplateId, IdOf(Magazine));
  EXPECT_EQ(Mission().InsuredItemsPrice.Items.at(0).Count, 5);

  // Another player has taken the rifle.
  left.erase(left.begin() + 1);
  // The session doesn't match, so the mission gets no reward from this update.
  GlobalMapMissionManagerUtils::UpdateInsuranceMissions("another", left, *context);
  EXPECT_TRUE(Mission().Reward.empty());
  // Of the three insured items the ration and the backpack are left.
  GlobalMapMissionManagerUtils::UpdateInsuranceMissions("raid", left, *context);
  EXPECT_EQ(Mission().Reward.size(), 2u);

  // A mission costs coins or an advertisement.
  EXPECT_FALSE(Start(false));
  std::vector<core::UniqueId> purses;
  // Together 8 coins. The stack of 2 is used up, 3 more come from the stack of 6, and 3 remain, so
  // just one item is reported as changed.
  for (const int32_t quantity : {2, 6}) {
    const items::ItemPtr coins = account.Items.Create(IdOf(TestTemplate::Coins));
    coins->GetComponent<items::StackableComponent>()->Quantity = quantity;
    account.StashItem->Container()->AddItem(*coins);
    purses.push_back(coins->Id());
  }
  const auto started = Start(false);
  ASSERT_TRUE(started);
  EXPECT_EQ(Coins(), 3);
  EXPECT_EQ(started->ChangedItemDtos->size(), 1u);
  EXPECT_FALSE(account.Items.Has(purses[0])) << "a stack that is spent whole is gone";
  EXPECT_EQ((*started->WillBeDoneAtUtc - *started->StartedAtUtc).Seconds(), 250);
  EXPECT_FALSE(Start(false)) << "a mission can't start twice";

  // Has no effect on a mission that has started: it is still in the list below.
  GlobalMapMissionManagerUtils::DeleteMission(Mission().Id, *context);
  // The mission takes 250 seconds. After 249 it still runs; at exactly 250 it is done and leaves
  // the list.
  clock.Advance(engine::Duration::FromSeconds(249));
  EXPECT_EQ(GlobalMapMissionManagerUtils::GetMissions(*context).Missions.size(), 1u);
  clock.Advance(engine::Duration::FromSeconds(1));
  EXPECT_TRUE(GlobalMapMissionManagerUtils::GetMissions(*context).Missions.empty());
  ASSERT_EQ(account.Mailbox.Count(), 1u);
  EXPECT_EQ(account.Mailbox.begin()->GetReward<items::ItemsReward>()->Items.size(), 2u);
}

TEST_F(MissionTest, KeepsTheNewestMissionsForAWhile) {
  for (const char* raid : {"first", "second"}) {
    Lose(raid);
    clock.Advance(engine::Duration::FromSeconds(10));
  }
  const auto list = [&] { return GlobalMapMissionManagerUtils::GetMissions(*context).Missions; };
  // There is room for one mission, so the second raid has pushed out the first, which wasn't
  // started.
  ASSERT_EQ(list().size(), 1u);
  EXPECT_EQ(Mission().SessionId, "second");
  // Starts without a single coin, because the alternative price is used.
  EXPECT_TRUE(Start(true));
  EXPECT_EQ(account.Account.GetCounters().GetValue(items::CounterType::InsuranceDailyReturnStreak), 1);
  EXPECT_EQ(Coins(), 0);

  Lose("third");
  EXPECT_EQ(list().size(), 1u) << "the started mission takes the only place";
  account.Attributes.SetAttributeValue(items::AttributeId::InsuranceMissionMaxCount, {.FloatBaseValue = 2});
  // With two places the started mission and the new one fit side by side.
  Lose("fourth");
  EXPECT_EQ(list().size(), 2u);
  // By now the started mission is done and the waiting one has expired.
  clock.Advance(engine::Duration::FromSeconds(3700));
  EXPECT_TRUE(list().empty());
}

TEST_F(MissionTest, BringsRandomItems) {
  auto mission = std::make_shared<InsuranceMissionData>();
  mission->TemplateId = *core::UniqueId::Parse("00000000-0000-0000-0009-000000000002");
  // Already due at the present moment, so the first call of GetMissions delivers it. No items were
  // insured; the reward comes from the mission's template.
  mission->WillBeDoneAtUtc = engine::UtcNow();
  account.Missions.push_back(mission);
  EXPECT_TRUE(GlobalMapMissionManagerUtils::GetMissions(*context).Missions.empty());
  ASSERT_EQ(account.Mailbox.Count(), 1u);
  const auto& items = account.Mailbox.begin()->GetReward<items::ItemsReward>()->Items;
  ASSERT_EQ(items.size(), 2u);
  EXPECT_EQ(items[0].Item.TemplateId, IdOf(Heirloom));
}

TEST_F(MissionTest, UsedUpItemsAreNotLost) {
  items::Item& rifle = *backpack.Container()->GetItemAtIndex(2);
  items::Item& ration = *backpack.Container()->GetItemAtIndex(0);
  ration.GetComponent<items::StackableComponent>()->Quantity = 4;
  // Recorded with 4 rations. One is eaten afterwards, so the record and the last seen state
  // differ.
  before = items::EquipmentFactory::CreateDtoFrom(account.Loadout);
  ration.GetComponent<items::StackableComponent>()->Quantity = 3;
  // The rifle's magazine doesn't exist anymore.
  std::vector<items::ItemDto> lastSeen;
  // The magazine isn't in this list, although the account still has it. The list therefore decides
  // what the rifle is insured with.
  for (const items::Item* item : {&torso, &backpack, &ration, &rifle})
    lastSeen.push_back(items::ItemFactory::CreateDtoFrom(*item));
  account.Loadout.RemoveItem(backpack);
  GlobalMapMissionManagerUtils::AddInsuranceMissions({"Depot", "raid", 50}, lastSeen, before, account.Loadout,
                                                     *context);
  const auto& insured = Mission().InsuredItems;
  ASSERT_EQ(insured.size(), 3u);
  const items::ItemPtr left = account.Items.CreateWithoutRegistration(insured[0].Item);
  // The last seen quantity counts, not the 4 from before the raid.
  EXPECT_EQ(left->GetComponent<items::StackableComponent>()->Quantity, 3);
  EXPECT_FALSE(insured[1].Container);
}

// In the raid, the magazine of the safe pocket and that of the rifle have changed places.
TEST_F(MissionTest, BringsBackWhatHasLeftTheSafePocket) {
  items::Item& pocket = account.Equip(Backpack, items::EquipmentSlotType::SafeStash);
  const items::ItemPtr spare = account.Items.Create(IdOf(Magazine));
  pocket.Container()->AddItem(*spare);
  // Taken again, because the safe pocket wasn't equipped when the constructor did it.
  before = items::EquipmentFactory::CreateDtoFrom(account.Loadout);
  items::Item& rifle = *backpack.Container()->GetItemAtIndex(2);
  items::Item& own = *rifle.Container()->GetItemAtIndex(0);
  // Both magazines are taken out before either is put in, so that both places are free.
  pocket.Container()->RemoveItem(*spare);
  rifle.Container()->RemoveItem(own);
  ASSERT_TRUE(rifle.Container()->AddItem(*spare) && pocket.Container()->AddItem(own));
  Lose("raid");
  std::vector<core::UniqueId> insured;
  for (const auto& item : Mission().InsuredItems) {
    insured.push_back(item.Item.Id);
    EXPECT_FALSE(item.Container) << "the rifle's own magazine has come home";
  }
  // The spare magazine was in the safe pocket before the raid, but was lost with the rifle. It has
  // an entry of its own, since it wasn't inside the rifle at the start.
  EXPECT_EQ(std::ranges::count(insured, spare->Id()), 1);
  EXPECT_EQ(std::ranges::count(insured, rifle.Id()), 1);
  // The ration, the rifle, the backpack and the spare magazine.
  EXPECT_EQ(insured.size(), 4u);
}

TEST_F(MissionTest, InsuresOnlyLostItems) {
  GlobalMapMissionManagerUtils::AddInsuranceMissions({"Depot", "raid", 50}, {}, before, account.Loadout, *context);
  // If nothing is lost, no mission is created, not even an empty one.
  EXPECT_TRUE(account.Missions.empty());
  account.Loadout.RemoveItem(torso);
  GlobalMapMissionManagerUtils::AddInsuranceMissions({"Depot", "raid", 50}, {}, before, account.Loadout, *context);
  ASSERT_EQ(Mission().InsuredItems.size(), 1u);
  const items::ItemPtr returned = account.Items.CreateWithoutRegistration(Mission().InsuredItems[0].Item);
  // The torso went into the raid with a health of 1 and is returned with its full 100.
  EXPECT_EQ(returned->GetComponent<items::BodyPartComponent>()->BodyPartState().Health, 100);
}

}  // namespace meta
