/*
 * Checks what an account keeps after a partial wipe: items, stash pages, counters and letters. The
 * fixture fills the stash and the loadout, then passes their DTOs to PartialWipeUtils together
 * with a fresh items manager. Survivors come back as a list of rewards, apart from the safe stash,
 * which is returned separately, and the pages, which are announced by an event.
 */
#include <gtest/gtest.h>

#include "engine/testing/LogCapture.h"
#include "items/components/OriginComponents.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentFactory.h"
#include "meta/account/PartialWipeUtils.h"
#include "meta/shelter/InventoryManagerUtils.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

// An account with a page in its stash. Tests mark items as bought.
class PartialWipeTest : public testing::Test, protected TestAccount {
 protected:
  // Returns the new item, so calls can be nested to fill a container inside a container. The
  // target must have a container.
  items::Item& Put(TestTemplate itemTemplate, items::Item& into) {
    items::Item& item = *Items.Create(IdOf(itemTemplate));
    EXPECT_TRUE(into.Container()->AddItem(item));
    return item;
  }
  static items::Item& Buy(items::Item& item) {
    // The old component goes first, so that the item ends up with just the one that marks it as
    // bought.
    item.TryRemoveComponent<items::TrackingComponent>();
    item.AddComponent(
        std::make_unique<items::TrackingComponent>(items::TrackingType::InAppPurchase, core::UniqueId::New()));
    return item;
  }
  // Wipes the account as the next login does, with newly loaded items. Returns the templates of the items that survive.
  std::vector<core::UniqueId> Wipe(bool equipmentIgnoresPartialWipe) {
    const std::shared_ptr<AccountContext> context = MakeContext();
    const items::EquipmentDto equipment = items::EquipmentFactory::CreateDtoFrom(Loadout);
    // Survivors are made in this separate manager and the account stays as it was, so a test can
    // wipe it several times.
    items::MetaItemsManager loaded(TestDesignData::Get().Templates);
    const PartialWipeUtils::NotWipeableItems survivors =
        PartialWipeUtils::ProcessNotWipeableItems(context->GetInventoryDto(), equipment, {}, loaded, Events,
                                                  TestDesignData::Get().Equipments, equipmentIgnoresPartialWipe);
    // Delivers the event with the pages before the test compares them.
    Events.ProcessEvents();
    specialSafeStash = survivors.SpecialSafeStash;
    std::vector<core::UniqueId> templates;
    for (const items::ItemWithContainerDto& reward : survivors.Rewards) {
      templates.push_back(reward.Item.TemplateId);
      // What was inside a surviving container must come back as a reward of its own; if it also
      // stayed inside, it would be returned twice.
      EXPECT_TRUE(!reward.Container || reward.Container->Items->empty());
    }
    return templates;
  }

  // The initializer needs StashItem, which exists by then because the base class TestAccount is
  // built before the members.
  items::Item& page = Put(Page, *StashItem);
  items::ItemPtr specialSafeStash;
};

}  // namespace

TEST_F(PartialWipeTest, ReturnsBoughtAndPermanentItems) {
  std::vector<core::UniqueId> pages;
  Events.Subscribe<InventoryPagesUpgradeEventArgs>(
      [&](const InventoryPagesUpgradeEventArgs& eventArgs) { pages = eventArgs.InventoryPagesTemplates; }, this);
  Put(Rubbish, page);
  Put(Backpack, page);  // wasn't bought
  // Read from the inside out: a bought backpack goes into the page, and an heirloom that wasn't
  // bought goes into the backpack.
  Put(Heirloom, Buy(Put(Backpack, page))).GetComponent<items::StackableComponent>()->SetQuantity(20);
  items::Item& safeStash = Buy(Equip(SafeStash, items::EquipmentSlotType::SafeStash));
  Put(Heirloom, safeStash);

  // The backpack, the heirloom from it and the heirloom from the safe stash survive. The rubbish
  // and the other backpack are lost.
  EXPECT_EQ(Wipe(false), (std::vector{IdOf(Backpack), IdOf(Heirloom), IdOf(Heirloom)}));
  ASSERT_TRUE(specialSafeStash);
  EXPECT_EQ(specialSafeStash->Id(), safeStash.Id());
  EXPECT_EQ(pages, std::vector{IdOf(Page)});
  // Now the loadout is left out, so the safe stash and the heirloom in it are missing from the
  // result.
  EXPECT_EQ(Wipe(true), (std::vector{IdOf(Backpack), IdOf(Heirloom)}));
  EXPECT_FALSE(specialSafeStash);
}

TEST(PartialWipe, KeepsPermanentCountersAndMarkedLetters) {
  using items::CounterType;
  items::AccountCounters before;
  before.SetValue(CounterType::PartialWipesCount, 2);
  before.SetValue(CounterType::FoundersPackLevel, 1);
  before.SetValue(CounterType::SessionNumber, 40);
  // The wipe counts itself, 2 + 1 = 3, and keeps the founders level, while the session number
  // falls from 40 back to 0.
  const items::AccountCounters after = PartialWipeUtils::ProcessCounters(before);
  EXPECT_EQ(after.GetValue(CounterType::PartialWipesCount), 3);
  EXPECT_EQ(after.GetValue(CounterType::FoundersPackLevel), 1);
  EXPECT_EQ(after.GetValue(CounterType::SessionNumber), 0);

  items::LetterDescription kept;
  kept.IgnoresPartialWipe = true;
  // No description, a description without the mark, and one with it: only the last letter may
  // survive.
  const items::Letter letters[] = {{.Id = core::UniqueId::New()},
                                   {.Id = core::UniqueId::New(), .LetterDescription = items::LetterDescription()},
                                   {.Id = core::UniqueId::New(), .LetterDescription = kept}};
  const auto survivors = PartialWipeUtils::ProcessLetters(
      items::Mailbox({core::UniqueId::New(), {std::begin(letters), std::end(letters)}}));
  ASSERT_EQ(survivors.size(), 1u);
  EXPECT_EQ(survivors[0].Id, letters[2].Id);
}

}  // namespace meta
