/*
 * Checks what becomes of an account's equipment after a raid, when a loadout is generated or
 * shown, and while the body repairs itself. Raid tests change `session`, a separate copy of the
 * loadout, and then call Survive or Die, which hand it back as a DTO. The results show in Loadout,
 * in the stash at home and in the mailbox. Both calls end by comparing the items that can be
 * reached with the ids gathered from the events of the account's item manager. The repair tests
 * pass their times in, so they need no clock.
 */
#include <set>

#include <gtest/gtest.h>

#include "engine/testing/LogCapture.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/dto/DtoIds.h"
#include "items/dto/ItemIdCollisionResolver.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/mailbox/Mailbox.h"
#include "items/model/SessionItemsManager.h"
#include "items/operations/body/InstallBodyPartItemOperation.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

using items::Cell;
using items::EquipmentDto;
using items::EquipmentSlotType;
using items::Item;

const engine::UtcTime kNoon = engine::UtcTime::FromDate(2026, 5, 1, 12);

// An account that takes a backpack, a safe stash and its torso into a raid.
class EquipmentManagerTest : public testing::Test, protected TestAccount {
 protected:
  EquipmentManagerTest() {
    Equip(Backpack, EquipmentSlotType::Backpack);
    stashId = Equip(SafeStash, EquipmentSlotType::SafeStash).Id();
    torsoId = Equip(Torso, EquipmentSlotType::BodyPartTorso).Id();
    // Has to follow the Equip calls, as the copy is made from the loadout of this moment. Later
    // changes to the session reach the loadout only through Survive or Die.
    session = EquipmentManagerUtils::CreateTemporaryEquipment(items::EquipmentFactory::CreateDtoFrom(Loadout),
                                                              data.Templates, data.Equipments);
  }

  Item& Find(const items::Equipment& equipment, EquipmentSlotType slotType) const {
    return *equipment.GetItemFromSlot(slotType);
  }
  // Puts a piece of rubbish into the equipment that the battle server has.
  Item& PutInSession(EquipmentSlotType container, Cell position) {
    const items::ItemPtr item = sessionItems.Create(IdOf(Rubbish));
    EXPECT_TRUE(Find(*session, container).Container()->AddItem(*item, position));
    return *item;
  }
  // The new item gets an id of its own, so the session no longer holds the stash the account went
  // in with. The slot has to be emptied before it can take another item.
  void ReplaceStashInSession(TestTemplate itemTemplate) {
    const int32_t slotIndex = session->GetSlotTypeIndex(EquipmentSlotType::SafeStash);
    session->RemoveItemFromSlot(slotIndex);
    EXPECT_TRUE(session->EquipItem(*sessionItems.Create(IdOf(itemTemplate)), slotIndex));
  }
  void SetHealth(const items::Equipment& equipment, items::BodyPartState state) const {
    Find(equipment, EquipmentSlotType::BodyPartTorso).GetComponent<items::BodyPartComponent>()->Set(state);
  }
  items::BodyPartState GetHealth() const {
    return Find(Loadout, EquipmentSlotType::BodyPartTorso).GetComponent<items::BodyPartComponent>()->BodyPartState();
  }

  void Survive() {
    EquipmentManagerUtils::UpdateEquipmentAfterMatch(items::EquipmentFactory::CreateDtoFrom(*session), *context,
                                                     resolver, data);
    ExpectNothingLost();
  }
  void Die() {
    EquipmentManagerUtils::LoseEquipment(false, items::EquipmentFactory::CreateDtoFrom(*session), *context, data,
                                         data.DefaultEquipment, resolver, data.Equipments, data.Templates);
    ExpectNothingLost();
  }
  // Checks that each item of the account's manager is in exactly one place.
  void ExpectNothingLost() {
    // An item found in two places fails at the insertion, where `second` is false. An item that is
    // registered but can't be reached, or the reverse, fails when the two sets are compared.
    std::vector<Item*> gathered;
    context->GatherItems(gathered, true);
    std::set<core::UniqueId> found;
    for (const Item* item : gathered) EXPECT_TRUE(found.insert(item->Id()).second) << item->ToLogText();
    EXPECT_EQ(found, registeredIds);
  }

  engine::LogCapture log;
  TestDesignData& data = TestDesignData::Get();
  // Declared before the two subscriptions, whose handlers write to it, and so destroyed after
  // them. As members are ready before the constructor's body runs, the pieces equipped there are
  // recorded, too.
  std::set<core::UniqueId> registeredIds;
  const engine::Subscription added =
      Items.ItemAdded().Subscribe([this](const Item& item) { registeredIds.insert(item.Id()); });
  const engine::Subscription removed =
      Items.ItemRemoved().Subscribe([this](const Item& item) { registeredIds.erase(item.Id()); });
  // Session items come from a manager of their own, so they don't count as items of the account
  // until the result of the raid is taken over. This also allows an id to exist on both sides.
  items::MetaItemsManager sessionItems{data.Templates};
  std::unique_ptr<items::Equipment> session;
  std::shared_ptr<AccountContext> context = MakeContext();
  items::IdProvider idProvider;
  items::ItemIdCollisionResolver resolver{Items, idProvider};
  core::UniqueId stashId, torsoId;
};

}  // namespace

// --- After a raid

TEST_F(EquipmentManagerTest, SurvivorsKeepTheirEquipment) {
  // The id is used again at home in the next line. One of the two items needs a new id when the
  // loot arrives, which is why the check below asks only whether something lies in the cell.
  const core::UniqueId loot = PutInSession(EquipmentSlotType::Backpack, {2, 2}).Id();
  StashItem->Container()->AddItem(*Items.Create(loot, IdOf(Rubbish)));  // an item at home already has this id
  SetHealth(*session, {5, 37.456f, items::BodyPartStatus::Leaking});
  Survive();
  EXPECT_EQ(Find(Loadout, EquipmentSlotType::SafeStash).Id(), stashId);
  EXPECT_NE(Find(Loadout, EquipmentSlotType::Backpack).Container()->GetItemAt({2, 2}), nullptr);
  // The health of 5 is filled up to the maximum and the status is reset. The maximum is cut to two
  // decimals, not rounded: 37.456 gives 37.45, where rounding would give 37.46.
  EXPECT_EQ(GetHealth(), items::BodyPartState::CreateDefault(37.45f));
  EXPECT_EQ(log.Text().find("Unexpected safe stash"), std::string::npos);
}

// Players could sell a kit that is full again each time they change a part of the body.
TEST_F(EquipmentManagerTest, RefillsItemsAfterRaidsOnly) {
  constexpr auto kSlot = EquipmentSlotType::PhantomItemsStorage;  // the test's settings refill it
  ASSERT_TRUE(session->EquipItem(*sessionItems.Create(IdOf(RepairKit)), session->GetSlotTypeIndex(kSlot)));
  Find(*session, kSlot).GetComponent<items::DurabilityComponent>()->SetDurability(0);
  Survive();
  // Can be fetched only after Survive, because until then the kit was in the session and not in
  // the loadout.
  auto& kit = *Find(Loadout, kSlot).GetComponent<items::DurabilityComponent>();
  EXPECT_EQ(kit.Durability(), 10);

  kit.SetDurability(3);
  EquipmentManagerUtils::UpdateEquipmentAndEnableAutoRepair(*context, data, kNoon);
  EXPECT_EQ(kit.Durability(), 3);
}

TEST_F(EquipmentManagerTest, KeepsTheSafeStashOfTheAccount) {
  // The stash comes back with a foreign id. The account keeps its own one and takes over just the
  // contents, in the same cells and with the same ids, and the log tells of the mismatch.
  ReplaceStashInSession(SafeStash);
  const core::UniqueId first = PutInSession(EquipmentSlotType::SafeStash, {1, 1}).Id();
  const core::UniqueId second = PutInSession(EquipmentSlotType::SafeStash, {0, 1}).Id();
  Survive();
  EXPECT_EQ(Find(Loadout, EquipmentSlotType::SafeStash).Id(), stashId);
  const items::IItemsContainer& stash = *Find(Loadout, EquipmentSlotType::SafeStash).Container();
  EXPECT_EQ(stash.GetItemAt({1, 1})->Id(), first);
  EXPECT_EQ(stash.GetItemAt({0, 1})->Id(), second);
  EXPECT_NE(log.Text().find("Unexpected safe stash"), std::string::npos);
}

TEST_F(EquipmentManagerTest, DeadPlayersKeepTheSafeStashAndBodyOnly) {
  const core::UniqueId backpackId = Find(Loadout, EquipmentSlotType::Backpack).Id();
  PutInSession(EquipmentSlotType::Backpack, {0, 0});
  ReplaceStashInSession(Backpack);  // a safe stash larger than the account's
  // Five items come back, but the account's stash has room for four. Cells 3,3 and 2,3 show that
  // an item whose cell doesn't exist there may move to a free one before anything is sent home.
  for (const Cell position : {Cell{1, 1}, {0, 1}, {1, 0}, {3, 3}, {2, 3}})
    PutInSession(EquipmentSlotType::SafeStash, position);
  SetHealth(*session, {.Health = 80, .MaxHealth = 100, .IsDismembered = true});
  Find(*session, EquipmentSlotType::BodyPartTorso).SetBroken(true);
  Die();
  EXPECT_EQ(Find(Loadout, EquipmentSlotType::SafeStash).Id(), stashId);
  EXPECT_EQ(Find(Loadout, EquipmentSlotType::SafeStash).Container()->ItemsCount(), 4);
  // A count of one also shows that the rubbish in the backpack is lost and doesn't come home.
  EXPECT_EQ(StashItem->Container()->ItemsCount(), 1);  // the item that the safe stash had no room for
  EXPECT_EQ(Find(Loadout, EquipmentSlotType::BodyPartTorso).Id(), torsoId);
  // The torso is the same item as before, yet death leaves no trace on it: health is full and the
  // broken and dismembered marks are gone. DeathShowsOnBrokenParts has the exception.
  EXPECT_EQ(GetHealth().Health, 100);
  EXPECT_FALSE(GetHealth().IsDismembered || Find(Loadout, EquipmentSlotType::BodyPartTorso).IsBroken());
  EXPECT_NE(Find(Loadout, EquipmentSlotType::Backpack).Id(), backpackId);
  // The backpack of a new account comes with an item.
  EXPECT_NE(Find(Loadout, EquipmentSlotType::Backpack).Container()->GetItemAt({2, 1}), nullptr);
}

TEST_F(EquipmentManagerTest, ItemsWithoutRoomComeByLetter) {
  // Fills the stash at home, one piece per cell, so that nothing can be put there and a letter is
  // the only way left.
  for (int32_t i = 0; i < StashItem->Container()->CellsCount(); ++i)
    ASSERT_TRUE(StashItem->Container()->AddItem(*Items.Create(IdOf(Rubbish))));
  for (const bool survives : {true, false}) {
    ReplaceStashInSession(Backpack);  // a safe stash larger than the account's
    // The pieces lie in two rows of three. Four fit into the account's stash, so two go by letter.
    // The second round begins with the four of the first still in the stash and expects two again,
    // so the contents from the raid replace the old ones rather than join them.
    for (int32_t i = 0; i < 6; ++i) PutInSession(EquipmentSlotType::SafeStash, {i % 3, i / 3});
    const size_t letters = context->Mailbox().Count();
    survives ? Survive() : Die();
    ASSERT_EQ(context->Mailbox().Count(), letters + 1);
    const items::Letter& letter = *std::prev(context->Mailbox().end());
    EXPECT_EQ(letter.InitialRewardsCount, 2);
    EXPECT_FALSE(letter.IsRewardsExpires());
  }
}

TEST_F(EquipmentManagerTest, DeathShowsOnBrokenParts) {
  SetHealth(*session, {80, 100});
  // With a condition of 0 the torso isn't healed by death. It ends at 20 of 100 and damaged, where
  // the torso of the earlier test got its full 100 back.
  Find(*session, EquipmentSlotType::BodyPartTorso).GetComponent<items::ConditionComponent>()->SetValue(0);
  Die();
  EXPECT_EQ(GetHealth(), (items::BodyPartState{20, 100, items::BodyPartStatus::Damaged}));
  EXPECT_FALSE(AutoRepairData.AutoRepairStartedAtUtc);  // a broken part doesn't repair itself
}

// --- Loadouts

TEST_F(EquipmentManagerTest, NewLoadoutsHaveIdsOfTheirOwn) {
  std::vector<core::UniqueId> ids;
  for (int i = 0; i < 2; ++i) {
    const EquipmentDto dto = EquipmentManagerUtils::GenerateDefaultEquipmentDto(data.DefaultEquipment, *context);
    const std::vector<core::UniqueId> itemIds = items::EquipmentDtoUtils::GetItemIds(dto);
    ASSERT_EQ(itemIds.size(), 3u);
    // New ids have to be put in wherever an item is referred to: in the slot that holds it and in
    // the parent link of the item inside it.
    EXPECT_EQ((*dto.SlotsInfo)[0].ItemId, itemIds[0]);
    EXPECT_EQ((*dto.Items)[1].ParentId, itemIds[0]);
    ids.push_back(dto.Id);
    ids.insert(ids.end(), itemIds.begin(), itemIds.end());
  }
  // Adds the ids written in the design data, so the final comparison fails if two generated
  // loadouts share an id or if one of them takes over an id from its template.
  for (const auto& collection : data.DefaultEquipment.GetAllData())
    for (const items::EquipmentData& equipment : collection->Equipments)
      for (const items::ItemDto& item : equipment.Items) ids.push_back(item.Id);
  EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), ids.size());
}

TEST_F(EquipmentManagerTest, ShownEquipmentAlwaysHasABody) {
  // Emptying each slot leaves nothing to show, so the two items in the DTO must have been filled
  // in for display.
  for (int32_t slotIndex = 0; slotIndex < Loadout.SlotsCount(); ++slotIndex) Loadout.RemoveItemFromSlot(slotIndex);
  const EquipmentDto shown = context->GetEquipmentDto(false);
  ASSERT_EQ(shown.Items->size(), 2u);
  EXPECT_EQ((*shown.Items)[0].TemplateId, IdOf(SafeStash));  // players can't fill the slot for the safe stash
  EXPECT_EQ((*shown.Items)[1].TemplateId, IdOf(Torso));
}

TEST_F(EquipmentManagerTest, PartsAreRepairedWhenTheyAreInstalled) {
  // Installing the part only raises an event. The repair is done by the handler subscribed here,
  // once ProcessEvents runs, so the health must not be checked before that.
  EquipmentManagerUtils::SubscribeToEvents(Events, *context, data);
  const items::ItemPtr torso = Items.Create(IdOf(Torso));
  torso->GetComponent<items::BodyPartComponent>()->Set({64, 100, items::BodyPartStatus::Damaged});
  ASSERT_TRUE(StashItem->Container()->AddItem(*torso));
  const int32_t slotIndex = Loadout.GetSlotTypeIndex(EquipmentSlotType::BodyPartTorso);
  Loadout.RemoveItemFromSlot(slotIndex);
  items::InstallBodyPartItemOperation install(torso->Id(), Loadout.Id(), slotIndex);
  const auto operations = ItemsOperationContextFactory::Create(*context, data);
  ASSERT_FALSE(items::IsRefusal(install.ExecuteAuthoritative(*operations, nullptr).get())) << log.Text();
  Events.ProcessEvents();
  EXPECT_EQ(GetHealth(), items::BodyPartState::CreateDefault(100));
}

// --- Automatic repair of the body, 10 points in 5 s

TEST_F(EquipmentManagerTest, GoesOnWithTheRepairUnderWay) {
  SetHealth(Loadout, {60, 100, items::BodyPartStatus::Damaged});
  // The 40 missing points take four steps of 5 s, hence the end after 20 s. The update at 9.9 s is
  // 2.4 s after the last one and just short of the 2.5 s that complete the step, so no points are
  // added.
  AutoRepairData = {kNoon, kNoon + 7.5, kNoon + 20.0, kNoon + 20.0};  // half of the second repair step is done
  EquipmentManagerUtils::UpdateAutoRepair(*context, data, kNoon + 9.9);
  EXPECT_EQ(GetHealth().Health, 60);
  // Sets the last update back, so that the next call measures from the same half step: 2.6 s
  // complete it and health rises to 70.
  AutoRepairData.AutoRepairLastUpdatedAtUtc = kNoon + 7.5;
  EquipmentManagerUtils::UpdateAutoRepair(*context, data, kNoon + 10.1);
  EXPECT_EQ(GetHealth().Health, 70);
  EXPECT_EQ(AutoRepairData.AutoRepairLastUpdatedAtUtc, kNoon + 10.1);
  // Three steps are left after the one that was completed at 10 s, and 10 + 15 makes 25. The
  // initial estimate is kept apart and stays at 20.
  EXPECT_NEAR((*AutoRepairData.AutoRepairWillBeDoneAtUtc - kNoon).Seconds(), 25, 0.01);
  EXPECT_EQ(AutoRepairData.AutoRepairInitialWillBeDoneAtUtc, kNoon + 20.0);
  // A minute is far more than the 15 s still needed. Health stops at the maximum, and the repair
  // clears its start and end times.
  context->Tick(60, kNoon + 70.0);
  EXPECT_EQ(GetHealth().Health, 100);
  EXPECT_FALSE(AutoRepairData.AutoRepairStartedAtUtc || AutoRepairData.AutoRepairWillBeDoneAtUtc);
}

}  // namespace meta
