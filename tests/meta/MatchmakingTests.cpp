/*
 * Checks that matchmaking rules are given the account as it will be in the coming raid, so the
 * session number is 5 when 4 is stored. The items are built once from the live context and once
 * from dtos, and both ways have to agree on the counter and the active quests.
 */
#include <gtest/gtest.h>

#include "items/account/AccountComponent.h"
#include "meta/account/AccountDto.h"
#include "meta/matchmaking/MatchmakingManagerUtils.h"
#include "metatest/TestAccountContext.h"

namespace meta {

using items::CounterType;

TEST(Matchmaking, RulesSeeTheRaidThatIsToCome) {
  TestAccount account;
  account.Account.Counters().SetValue(CounterType::SessionNumber, 4);
  account.Equip(Torso, items::EquipmentSlotType::BodyPartTorso);
  account.Quests.ActiveQuests.push_back({core::UniqueId::New(), core::UniqueId::New()});
  const auto context = account.MakeContext();

  const auto ofContext = MatchmakingManagerUtils::CreateAccountItems(*context);
  const auto ofDto = MatchmakingManagerUtils::CreateAccountItems(context->GetAccountDto(), account.Quests);
  EXPECT_EQ(ofContext.Items.size(), 2u) << "the account and the torso";
  // The dto of the account brings no equipment, so the torso is missing.
  EXPECT_EQ(ofDto.Items.size(), 1u);
  for (const auto& accountItems : {ofContext, ofDto}) {
    EXPECT_EQ(accountItems.BattleSessionsFinishedCount, 5);
    const auto* component = accountItems.Items.at(0)->GetComponent<items::AccountComponent>();
    ASSERT_TRUE(component);
    EXPECT_EQ(component->Counters.GetValue(CounterType::SessionNumber), 5);
    EXPECT_EQ(component->ActiveQuestIds, std::vector{account.Quests.ActiveQuests[0].DataId});
  }
  // The number was raised in a copy; the account itself still has 4.
  EXPECT_EQ(account.Account.GetCounters().GetValue(CounterType::SessionNumber), 4);
}

}  // namespace meta
