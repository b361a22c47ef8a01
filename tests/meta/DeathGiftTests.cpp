/*
 * Loads two gift definitions, connects their handler to an account's events and checks the mailbox
 * after each kind of event. Letters stay in the mailbox for the whole test, so an expectation also
 * includes the letters of earlier steps, and an unchanged list means that no gift was sent. The
 * steps depend on their order, since the level, the stash and the insurance change on the way.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "items/components/StackableComponent.h"
#include "items/events/ItemEvents.h"
#include "items/mailbox/ItemsReward.h"
#include "meta/mailbox/DeathGiftEventHandler.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

// After a lost raid, players of levels 3 to 5 without a magazine get 100 cartridges and a full magazine. Players who
// drop an item get two pieces of rubbish.
constexpr std::string_view kGifts = R"([
  {"Id": "00000000-0000-0000-0008-000000000001",
    "GiftPool": [{"Items": [{"ItemTemplateId": "00000000-0000-0000-0000-000000000016", "Count": 100},
                            {"ItemTemplateId": "00000000-0000-0000-0000-000000000015", "Count": 1}]}],
    "EventFilters": [
      {"Data": {"$type": @SoldItemsGiftEventArgs}, "MinLevel": 50},
      {"MinLevel": 3, "MaxLevel": 5, "Data": {"$type": @PlayerFinishedMatchGiftEventArgs, "BattleResultType": 2,
        "AbsentShelterItemsFilter":
          {"$type": @ItemComponentFilter, "_componentTypeNames": ["MagazineComponent"]}}}]},
  {"Id": "00000000-0000-0000-0008-000000000002",
    "GiftPool": [{"Items": [{"ItemTemplateId": "00000000-0000-0000-0000-000000000009", "Count": 2}]}],
    "EventFilters": [{"Data": {"$type": @DroppedItemGiftEventArgs}}]}
])";

}  // namespace

TEST(DeathGiftEventHandler, SendsGiftsToPlayersWithoutGear) {
  TestAccount account;
  const auto context = account.MakeContext();
  DeathGiftDataRepository gifts;
  gifts.InitializeFrom(core::JsonAbstractionSerializer(TestDesignData::Get().TypeResolver,
                                                       core::JsonAbstractionSerializer::Form::DesignData));
  ASSERT_TRUE(gifts.Load(engine::WithTypeIds(std::string(kGifts))));
  DeathGiftEventHandler handler(*context, gifts, TestDesignData::Get().Templates);
  handler.SubscribeToEvents(account.Events);

  // The number of items in each letter that the event brings.
  const auto lettersAfter = [&](const auto& eventArgs) {
    // Publishing only queues the event. The handler sees it during ProcessEvents, so the mailbox
    // must be read after that.
    account.Events.Publish(eventArgs);
    account.Events.ProcessEvents();
    std::vector<int32_t> letters;
    for (const items::Letter& letter : account.Mailbox) letters.push_back(letter.InitialRewardsCount);
    return letters;
  };
  using Letters = std::vector<int32_t>;
  const PlayerFinishedMatchGiftEventArgs died(BattleResultType::Died);
  EXPECT_EQ(lettersAfter(died), Letters()) << "the player's level is too low";
  // Level 5 is the upper end of the range 3 to 5 and still belongs to it. It is far below the 50
  // that the filter for sold items asks for.
  account.Account.UpdateExperience({5, 0, 100});
  EXPECT_EQ(lettersAfter(PlayerFinishedMatchGiftEventArgs(BattleResultType::EscapedSuccessfully)), Letters());
  EXPECT_EQ(lettersAfter(SoldItemsGiftEventArgs()), Letters());
  // The letter counts stacks, not units: 100 cartridges become three stacks, and the magazine is
  // the fourth item.
  EXPECT_EQ(lettersAfter(died), Letters{4});
  // The filter names a gift event, but the test publishes the plain drop event, so the handler has
  // to connect the two. The rubbish comes as two separate items.
  EXPECT_EQ(lettersAfter(items::DropItemEventArgs()), (Letters{4, 2}));

  const auto& given = account.Mailbox.begin()->GetReward<items::ItemsReward>()->Items;
  std::vector<int32_t> quantities;
  // Stops before the fourth item, the magazine, because only the cartridges are expected to have a
  // stack quantity.
  for (size_t i = 0; i < 3; ++i)
    quantities.push_back(account.Items.Create(given[i].Item)->GetComponent<items::StackableComponent>()->Quantity);
  EXPECT_EQ(quantities, (std::vector<int32_t>{40, 40, 20}));

  const items::ItemPtr backpack = account.Items.Create(IdOf(Backpack));
  account.StashItem->Container()->AddItem(*backpack);
  // The magazine lies inside a backpack in the stash. The search has to look into containers, or
  // the player would count as having none.
  backpack->Container()->AddItem(*account.Items.Create(IdOf(Magazine)));
  EXPECT_EQ(lettersAfter(died), (Letters{4, 2}));

  // Half a mission is already enough to count as insured, so the value must not be rounded down to
  // 0 first.
  account.Attributes.SetAttributeValue(items::AttributeId::InsuranceMissionMaxCount, {.FloatBaseValue = 0.5f});
  EXPECT_EQ(lettersAfter(items::DropItemEventArgs()), (Letters{4, 2})) << "insured players get no gift";
}

}  // namespace meta
