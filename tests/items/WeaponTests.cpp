/*
 * Checks loading, unloading and the stored contents of magazines, then module lookup, fire rate
 * and animation settings of weapons. The fixture offers two cartridge templates that differ only
 * in their id, and makes stacks and magazines from scratch for each test. Cartridges move from a
 * stack into a MagazineComponent, which records them as a column of runs with id, statuses, count
 * and mass. The tests read that column back directly, through the weight, through the composite
 * statuses or through a DTO.
 */
#include <gtest/gtest.h>

#include "MakeItem.h"
#include "engine/testing/LogCapture.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/dto/ItemFactory.h"
#include "items/model/ItemUtils.h"
#include "items/model/StatusesComponent.h"
#include "items/weapons/WeaponAnimationSettingsData.h"

namespace items {

namespace {

using engine::LogCapture;
using engine::LogLevel;
using Column = std::vector<MagazineComponent::Cartridge>;

const core::UniqueId kA = core::UniqueId::New(), kB = core::UniqueId::New();

class WeaponTest : public testing::Test {
 protected:
  WeaponTest() {
    // Both templates get the same mass, stack limit and caliber, so a magazine accepts either and
    // tests can tell their cartridges apart by id alone.
    for (Item* itemTemplate : {&_a, &_b}) {
      itemTemplate->AddComponent(std::make_unique<BaseComponent>(BaseComponentData{.Mass = 0.5f}));
      itemTemplate->AddComponent(std::make_unique<StatusesComponent>());
      itemTemplate->AddComponent(std::make_unique<StackableComponent>(StackableComponentData{60}));
      itemTemplate->AddComponent(std::make_unique<CartridgeComponent>(CartridgeComponentData{.CaliberType = 1}));
    }
  }
  ItemPtr MakeCartridges(const Item& itemTemplate, int32_t quantity, ItemStatusId statuses = ItemStatusId::None) {
    // The stack refers to its template by address. The templates are members of the fixture, so
    // they outlive the stacks that a test makes.
    auto stack = std::make_shared<Item>(core::UniqueId::New(), &itemTemplate);
    stack->GetComponent<StackableComponent>()->Quantity = quantity;
    stack->GetComponent<StatusesComponent>()->ReplaceStatuses(statuses);
    return stack;
  }
  static ItemPtr MakeMagazine(int32_t capacity, bool insideWeaponOnly = false) {
    // The leading 1 is the caliber and must equal the CaliberType of the templates, or nothing
    // could be loaded.
    return MakeItem({.Mass = 1}, MagazineComponent({1, capacity, insideWeaponOnly}));
  }
  static MagazineComponent& Magazine(const ItemPtr& item) { return *item->GetComponent<MagazineComponent>(); }

  Item _a{kA}, _b{kB};
};

}  // namespace

TEST_F(WeaponTest, MagazinesTakeCartridgesOffAStack) {
  const ItemPtr magazine = MakeMagazine(30), stack = MakeCartridges(_a, 45);
  auto& column = Magazine(magazine);
  const int32_t hash = column.CartridgesHash();
  EXPECT_TRUE(column.Load(*stack, 10));
  EXPECT_EQ(column.CartridgesLeft(), 10);
  EXPECT_NE(column.CartridgesHash(), hash);
  // Without a count, Load takes as many as fit. After 10 of 45 are gone, 20 more fill the magazine
  // and leave 15 on the stack.
  EXPECT_TRUE(column.Load(*stack));
  EXPECT_TRUE(column.IsFull());
  EXPECT_EQ(ItemUtils::GetQuantity(*stack), 15);
  EXPECT_FLOAT_EQ(ItemUtils::CalculateWeight(*magazine), 1 + 30 * 0.5f);
  EXPECT_FALSE(column.Load(*stack));

  // Positions count from 0, so with 20 cartridges left position 20 is the first empty one. Counts
  // outside the range are clamped: 1000 refills to the capacity of 30, and -3 empties the
  // magazine.
  column.SetCartridgesCountLeft(20);
  EXPECT_TRUE(column.GetCartridgeTemplateIdAt(20).IsEmpty());
  column.SetCartridgesCountLeft(1000);
  EXPECT_EQ(column.GetCartridgesData(), (Column{{kA, ItemStatusId::None, 30, 0.5f}}));
  column.SetCartridgesCountLeft(-3);
  EXPECT_TRUE(column.IsEmpty());

  // The magazine is empty here, so these refusals come from what is offered: an empty stack,
  // nothing, an item that is no cartridge, and then a magazine of another caliber.
  const ItemPtr empty = MakeCartridges(_a, 0);
  EXPECT_FALSE(column.CanLoad(empty.get()));
  EXPECT_FALSE(column.CanLoad(nullptr));
  EXPECT_FALSE(column.CanLoad(magazine.get()));
  EXPECT_FALSE(Magazine(MakeItem({}, MagazineComponent({2, 30}))).CanLoad(stack.get()));
  // Fills all 30 places from a stack of 15 and leaves the stack as it is.
  EXPECT_TRUE(column.FullLoadWithoutReducingCartridgeQuantity(*stack));
  EXPECT_TRUE(column.IsFull());
  EXPECT_EQ(ItemUtils::GetQuantity(*stack), 15);
}

TEST_F(WeaponTest, MagazinesKeepTheOrderOfTheirCartridges) {
  LogCapture log;
  const ItemPtr magazine = MakeMagazine(30), copy = MakeMagazine(30);
  auto& column = Magazine(magazine);
  column.Load(*MakeCartridges(_a, 10));
  column.Load(*MakeCartridges(_b, 5));
  const MagazineComponent::Cartridge a{kA, ItemStatusId::None, 10, 0.5f}, b{kB, ItemStatusId::None, 5, 0.5f};
  EXPECT_EQ(column.GetCartridgesData(), (Column{a, b}));
  EXPECT_EQ(column.GetTopCartridgeDataIdAndCount(), b);
  // Cartridges leave from the top, which is the last run loaded. Going from 15 to 10 therefore
  // removes the 5 of b and uncovers a.
  column.SetCartridgesCountLeft(10);
  EXPECT_EQ(column.GetTopCartridgeDataIdAndCount(), a);
  ItemFactory::ApplyDtoWithoutRegistration(*copy, ItemFactory::CreateDtoFrom(*magazine));
  EXPECT_EQ(Magazine(copy).GetCartridgesData(), Column{a});
  EXPECT_EQ(log.Count(LogLevel::Warn), 0);

  // Of the 60 cartridges given, 30 fit: 20 of the first run and 10 of the second. The third run is
  // dropped, and the whole overflow logs one warning.
  column.UpdateCartridgesDataWith({{kA, {}, 20, 0}, {kB, {}, 20, 0}, {kA, {}, 20, 0}});
  EXPECT_EQ(column.GetCartridgesData(), (Column{{kA, {}, 20, 0}, {kB, {}, 10, 0}}));
  EXPECT_EQ(log.Count(LogLevel::Warn, "Can't apply entire cartridge"), 1) << log.Text();
  column.UpdateCartridgesDataWith({{kA, {}, -5, 0}});
  EXPECT_TRUE(column.IsEmpty());
}

TEST_F(WeaponTest, AMagazineIsMintWhileAllItsCartridgesAre) {
  const ItemPtr magazine = MakeMagazine(30);
  auto& statuses = *magazine->GetComponent<StatusesComponent>();
  statuses.ReplaceStatuses(ItemStatusId::Mint);
  Magazine(magazine).Load(*MakeCartridges(_a, 10, ItemStatusId::Mint));
  // The composite combines the magazine's own status with those of its cartridges. Five plain
  // cartridges on top take Mint away, and removing just those five brings it back, so the own
  // status must stay stored unchanged.
  EXPECT_EQ(statuses.CompositeStatuses(), ItemStatusId::Mint);
  Magazine(magazine).Load(*MakeCartridges(_a, 5));
  EXPECT_EQ(statuses.CompositeStatuses(), ItemStatusId::None);
  Magazine(magazine).SetCartridgesCountLeft(10);
  EXPECT_EQ(statuses.CompositeStatuses(), ItemStatusId::Mint);
  // Recursion reaches the cartridges in the column too, although they aren't items of their own.
  ItemUtils::SetStatusRecursively(*magazine, ItemStatusId::Free, StatusMode::Replace);
  EXPECT_EQ(Magazine(magazine).GetTopCartridgeDataIdAndCount().Statuses, ItemStatusId::Free);
}

TEST_F(WeaponTest, MagazinesInWeaponsAreUnloadedByTheirRules) {
  struct {
    // An ordinary magazine in a weapon can be unloaded in battle only if its slot is required. One
    // that works only inside a weapon can't be unloaded outside it, but inside it can be at any
    // time, even in a slot that isn't required.
    bool insideWeaponOnly, inWeapon, isRequired, canUnload, canUnloadInBattle;
  } const cases[] = {{false, false, false, true, true},
                     {false, true, false, true, false},
                     {false, true, true, true, true},
                     {true, false, false, false, false},
                     {true, true, false, true, true}};
  for (const auto& test : cases) {
    const ItemPtr magazine = MakeMagazine(30, test.insideWeaponOnly), bag = MakeBag(2, 2);
    FirearmComponentData data;
    data.ModificationSlots = {{.Type = WeaponSlotType::Magazine, .IsRequiredToEquip = test.isRequired}};
    const ItemPtr weapon = MakeItem({}, FirearmComponent(data));
    EXPECT_FALSE(Magazine(magazine).CanUnload(false));
    // Forced, because the magazine is still loose here and CanLoad refuses a loose one that is for
    // use inside weapons only. Without cartridges CanUnload would be false in each case.
    Magazine(magazine).ForceLoadCartridge(*MakeCartridges(_a, 3));
    ASSERT_TRUE((test.inWeapon ? weapon : bag)->Container()->AddItem(*magazine));
    EXPECT_EQ(Magazine(magazine).CanUnload(false), test.canUnload);
    EXPECT_EQ(Magazine(magazine).CanUnload(true), test.canUnloadInBattle);
    EXPECT_EQ(Magazine(magazine).CanLoad(MakeCartridges(_a, 1).get()), !test.insideWeaponOnly || test.inWeapon);
  }
}

TEST(FirearmComponent, FindsModulesOnItsMounts) {
  const std::vector<WeaponModuleSlot> sightSlot = {{.Type = WeaponSlotType::Sight}};
  FirearmComponentData data;
  data.ModificationSlots = {{.Type = WeaponSlotType::Mount}};
  const ItemPtr rifle = MakeItem({}, FirearmComponent(data)), mount = MakeItem({}, WeaponModuleComponent({sightSlot}));
  const ItemPtr sight = MakeItem({}, SightComponent());
  ASSERT_TRUE(rifle->Container()->AddItem(*mount));
  ASSERT_TRUE(mount->Container()->AddItem(*sight));
  // The rifle has no sight slot of its own, so the search must go on into the slots of the mount.
  EXPECT_EQ(rifle->GetComponent<FirearmComponent>()->GetItemInSlot(WeaponSlotType::Sight), sight.get());
  EXPECT_TRUE(rifle->Container()->IsInspected());

  data.ModificationSlots.push_back(sightSlot[0]);
  const ItemPtr other = MakeItem({}, FirearmComponent(data));
  rifle->Container()->RemoveItem(*mount);
  ASSERT_TRUE(other->Container()->AddItem(*mount, Cell{0, 0}));
  // This weapon has a sight slot itself. That slot settles the answer even while it is empty, so
  // the sight on the mount isn't returned.
  EXPECT_EQ(other->GetComponent<FirearmComponent>()->GetItemInSlot(WeaponSlotType::Sight), nullptr);
}

TEST(FirearmComponent, CountsShotsPerMinute) {
  const std::vector<std::tuple<float, float, int32_t>> rates = {
      {0.1f, 0, 600}, {0.08f, 0, 750}, {0, 0, 1}, {0.5f, 0.7f, 50}};
  for (const auto& [shot, charge, rate] : rates) {
    FirearmComponentData data;
    data.ShotDuration = shot;
    data.ChargeDuration = charge;
    EXPECT_EQ(FirearmComponent(data).FireRate(), rate);
  }
}

TEST(WeaponAnimationSettingsData, UnlistedReloadsUseTheDefault) {
  WeaponAnimationSettingsData settings;
  settings.DefaultReloadAnimationType = 4;
  settings.ReloadAnimationList = {{.ReloadAnimationType = 3}, {.ReloadAnimationType = 4}};
  EXPECT_EQ(settings.GetReloadAnimationDurations(3).ReloadAnimationType, 3);
  // Type 9 isn't in the list, so the entry of the default type 4 is returned. That entry has to be
  // listed itself.
  EXPECT_EQ(settings.GetReloadAnimationDurations(9).ReloadAnimationType, 4);
  EXPECT_THROW(settings.GetChangeAnimationDuration(1), engine::Error);
}

}  // namespace items
