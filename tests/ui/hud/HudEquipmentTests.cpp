/*
 * Checks the weapon strip of the HUD: the counts on the slots, the warning below the crosshair,
 * the disk of the grinder and the grenades. The fixture puts real items into real equipment, while
 * the state of the character comes from a test double. A test builds a strip on these, changes an
 * item or a field of the double, and calls the strip to make it look again. The results are then
 * read from the view's objects, as a player would see them.
 */
#include <array>

#include "TestHudData.h"
#include "engine/ui/Label.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/RepairComponents.h"
#include "items/components/StackableComponent.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/Equipment.h"
#include "tests/ui/items/ItemsUiFixture.h"
#include "ui/hud/HudEquipment.h"
#include "ui/hud/InGameHudView.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

using items::EquipmentSlotType;

namespace {

// Wear finds a slot by its type, so the tests don't rely on this order. The view numbers its slots
// differently: the revolver is second here, but its count appears in view slot 2, counted from
// zero.
items::EquipmentSettingsData Slots() {
  items::EquipmentSettingsData settings;
  for (const auto slotType :
       {EquipmentSlotType::PrimaryWeapon, EquipmentSlotType::Handgun, EquipmentSlotType::MeleeWeapon,
        EquipmentSlotType::AssaultVest, EquipmentSlotType::AngleGrinder})
    settings.ItemSlots.emplace_back(static_cast<int32_t>(slotType));
  return settings;
}

}  // namespace

// Tests the HUD of a player with a rifle, a revolver, a knife and a vest.
struct HudEquipmentTest : ItemsUiTest {
  HudEquipmentTest() {
    services->Inject(view);
    rifle.Container()->AddItem(magazine);
    // The Board template is turned into a weapon here. The revolver is its own magazine of 6,
    // while the rifle's rounds sit in a separate item inside its container. The two kinds are
    // counted differently: 20/30 for the rifle, 3+12 for the revolver.
    revolver.AddComponent(std::make_unique<items::FirearmComponent>(
        items::FirearmComponentData{.CaliberType = 1, .ReloadType = items::ReloadType::WithCartridge}));
    revolver.AddComponent(
        std::make_unique<items::MagazineComponent>(items::MagazineComponentData{.CaliberType = 1, .Capacity = 6}));
    vest.AddComponent(std::make_unique<items::SupportWeaponReloadComponent>());
    vest.Container()->SetInspected(true);
    // The rifle is in hand at first, so warnings and reload hints concern its magazine until a
    // test changes the active item.
    character.activeEquipmentId = rifle.Id();
  }

  // The vector keeps the item alive for the whole test. When it grows, the pointers move but the
  // items stay, so references handed out earlier remain valid.
  items::Item& Make(meta::TestTemplate itemTemplate) {
    made.push_back(account.Items.Create(meta::IdOf(itemTemplate)));
    return *made.back();
  }
  items::Item& Wear(EquipmentSlotType slotType, meta::TestTemplate itemTemplate) {
    items::Item& item = Make(itemTemplate);
    // EXPECT rather than ASSERT, because ASSERT can't be used in a function that returns a value.
    EXPECT_TRUE(equipment.EquipItem(item, equipment.GetSlotTypeIndex(slotType)));
    return item;
  }
  items::Item& MakeCartridges(int32_t count) {
    items::Item& stack = Make(meta::Cartridges);
    stack.GetComponent<items::StackableComponent>()->Quantity = count;
    return stack;
  }
  // Each call makes a new stack, and the count must be one that the magazine accepts.
  void Load(items::Item& item, int32_t count) {
    EXPECT_TRUE(item.GetComponent<items::MagazineComponent>()->Load(MakeCartridges(count)));
  }
  // A grenade is a stack of cartridges made throwable, so a single item can stand for several
  // grenades.
  items::Item& MakeGrenades(int32_t count) {
    items::Item& grenade = MakeCartridges(count);
    grenade.AddComponent(std::make_unique<items::ThrowableComponent>());
    return grenade;
  }

  // An empty result means a hidden item, a disabled label or an empty text. The label is looked up
  // before visibility is checked, so it has to exist even on a hidden item.
  static std::string CountOn(const ItemView& itemView) {
    const auto* label = itemView.Object().FindChild("Quantity")->Find<engine::Label>();
    return itemView.IsVisible() && label->IsEnabled() ? label->Text() : "";
  }
  // An empty slot still leaves its |, so the position of a count tells which slot it belongs to.
  std::string Counts() const {
    std::string counts;
    for (int32_t slot = 0; slot < 5; ++slot) counts += CountOn(view.GetEquipmentSlotItemView(slot)) + "|";
    return counts;
  }
  // The key of the text below the crosshair; empty without a text.
  std::string Warning() const {
    const engine::SceneObject& message = *view.Object().FindChild("Message");
    return message.IsActiveSelf() ? message.FindBelow<engine::LocalizedText>()->GetString().Entry().key : "";
  }

  // The order of these members matters, as they are initialised from top to bottom: equipment
  // needs settings, Make needs made, and Wear needs both equipment and made.
  const items::EquipmentSettingsData settings = Slots();
  items::Equipment equipment{core::UniqueId::New(), settings};
  std::vector<items::ItemPtr> made;
  items::Item& magazine = Make(meta::Magazine);
  items::Item& rifle = Wear(EquipmentSlotType::PrimaryWeapon, meta::Rifle);
  items::Item& revolver = Wear(EquipmentSlotType::Handgun, meta::Board);
  items::Item& knife = Wear(EquipmentSlotType::MeleeWeapon, meta::Rubbish);
  items::Item& vest = Wear(EquipmentSlotType::AssaultVest, meta::Backpack);
  InGameHudView& view = *engine::Instantiate(app.LoadTemplate("UI/Hud/Hud"), &uiManager.BaseCanvas().Object())
                             ->FindBelow<InGameHudView>();
  TestHudData character;
};

TEST_F(HudEquipmentTest, PlayersSeeTheirRoundsAndWhenTheyRunOut) {
  Load(magazine, 20);
  Load(revolver, 3);
  character.looseCartridges = 12;
  // The strip draws its slots while it is built: the counts below are read without an update. The
  // rounds and the spare cartridges therefore have to be set first.
  HudWeaponStrip strip({.View = view,
                        .PhotoStudio = photoStudio,
                        .DataProvider = character,
                        .Equipment = equipment,
                        .ReloadRequired = {"Hud", "reload-required"},
                        .NoAmmo = {"Hud", "no-ammo"}});
  EXPECT_EQ(Counts(), "20/30||3+12|||") << "the revolver's second number counts the spare rounds";
  EXPECT_EQ(Warning(), "");
  const auto isReloadRecommended = [&] {
    return view.Object().FindChild("ReloadPlace")->FindChild("Reload")->FindChild("Recommended")->IsActiveSelf();
  };
  EXPECT_FALSE(isReloadRecommended());
  // The tint is an image whose alpha is zero while the weapon can be used.
  const auto isSlotTinted = [&] {
    return view.Object().FindChild("Primary")->FindChild("Availability")->Find<engine::Image>()->Alpha() > 0;
  };
  EXPECT_FALSE(isSlotTinted());

  magazine.GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(0);
  // The id is that of the magazine, not of the rifle, so a change to an item inside the weapon
  // must reach the weapon's display.
  strip.UpdateItemView(magazine.Id(), true);
  EXPECT_EQ(Warning(), "reload-required");
  EXPECT_TRUE(isReloadRecommended());
  EXPECT_TRUE(isSlotTinted()) << "an empty weapon can't be used";
  // With an empty magazine the spare ammunition decides: with some, the player is told to reload
  // and the hint lights up; with none, the text says so and the hint goes out. A reload under way
  // brings the first text back even though no spare is left.
  character.hasSpareAmmo = false;
  strip.UpdateItemView(magazine.Id(), true);
  EXPECT_EQ(Warning(), "no-ammo");
  EXPECT_FALSE(isReloadRecommended());
  character.isReloading = true;
  strip.UpdateItemView(magazine.Id(), true);
  EXPECT_EQ(Warning(), "reload-required") << "the last cartridge is on its way into the weapon";

  // The magazine is still empty, so the warning can only go because another item is active.
  strip.SetActiveEquipment(knife.Id(), false);
  EXPECT_EQ(Warning(), "") << "a knife needs no cartridges";
}

TEST_F(HudEquipmentTest, TheGrinderShowsTheDiskThatCutsNext) {
  // The return type is spelled out because a lambda would otherwise deduce items::Item and return
  // it by value.
  const auto makeDisk = [&](meta::TestTemplate itemTemplate, float durability) -> items::Item& {
    items::Item& disk = Make(itemTemplate);
    disk.AddComponent(std::make_unique<items::AngleGrinderDiskComponent>());
    disk.AddComponent(
        std::make_unique<items::DurabilityComponent>(items::DurabilityComponentData{.MaxDurability = 10}));
    disk.GetComponent<items::DurabilityComponent>()->SetDurability(durability);
    return disk;
  };
  items::Item& grinder = Wear(EquipmentSlotType::AngleGrinder, meta::Backpack);
  // The disks have different durabilities, 5 in the grinder and 9 in the vest, so the count tells
  // which of them is shown.
  items::Item& worn = makeDisk(meta::Rubbish, 5);
  grinder.Container()->AddItem(worn);
  vest.Container()->AddItem(makeDisk(meta::Rubbish, 9));
  HudWeaponStrip strip({.View = view, .PhotoStudio = photoStudio, .DataProvider = character, .Equipment = equipment});
  // The selector is set up again before each reading, so that the count follows what the
  // containers hold now.
  const auto shown = [&] {
    strip.SetupEquipmentSelector();
    return CountOn(view.GetEquipmentSlotItemView(4));
  };
  EXPECT_EQ(shown(), "5/10");
  grinder.Container()->RemoveItem(worn);
  EXPECT_EQ(shown(), "9/10") << "the spare disk is taken next";
}

TEST_F(HudEquipmentTest, AGrenadeThatIsTakenUpAgainIsBackInItsSlot) {
  // Two separate stacks of 2 and 1: the expected 3 is their sum, not the quantity of the active
  // one.
  const std::array grenades = {&MakeGrenades(2), &MakeGrenades(1)};
  for (items::Item* grenade : grenades) vest.Container()->AddItem(*grenade);
  character.activeThrowableId = grenades[0]->Id();
  HudWeaponStrip strip({.View = view, .PhotoStudio = photoStudio, .DataProvider = character, .Equipment = equipment});
  const HudEquipSlotView& slot = *view.GetThrowableSlotView();
  const auto shown = [&] {
    strip.UpdateThrowableSlot();
    return slot.IsVisible() ? CountOn(slot.ItemView()) : "nothing";
  };
  EXPECT_EQ(shown(), "3");
  // The other grenade stays in the vest, yet the slot must be empty, because no throwable is
  // active any more.
  vest.Container()->RemoveItem(*grenades[0]);
  character.activeThrowableId = {};
  EXPECT_EQ(shown(), "nothing");
  // The very same item comes back with the same id, so the slot must not treat it as already shown
  // or gone for good.
  vest.Container()->AddItem(*grenades[0]);
  character.activeThrowableId = grenades[0]->Id();
  EXPECT_EQ(shown(), "3");
}

}  // namespace ui
