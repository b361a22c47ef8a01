/*
 * Checks the models that stand for weapons, their modules and used items in a running raid. Wait
 * alternates a raid tick with a step of the headless app, so that models which load in the
 * background get time to appear. A test changes items or character state, waits, then looks where
 * a model hangs: the names of the parent objects are the places on the figure.
 */
#include "battle/raid/RaidSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"

namespace battle {

// A raid with models for figures and weapons, which load later than their characters.
class WeaponModelTest : public RunningRaidTest {
 protected:
  // The character joins before the system for companions is added, and Wait then gives its models
  // time to load.
  WeaponModelTest() {
    character = CharacterOf(Join());
    World().Initialization().Append(World().GetOrCreate<HybridCompanionSystem>());
    Wait();
  }
  // Forty rounds are about 0.67 s for the app.
  void Wait(int frames = 40) {
    for (int i = 0; i < frames; ++i) {
      Run(1);
      app.Step(1 / 60.0);
    }
  }
  items::Item& ItemIn(items::EquipmentSlotType slot) {
    // Join was called once, by the constructor, so the player has id 1.
    return *raid->BattleSession().GetPlayerEquipment(1)->GetItemFromSlot(slot);
  }
  // Goes from the item's id to the weapon's entity in the character's list, then to the model
  // linked with that entity. Callers have to expect null while there is no model.
  engine::SceneObject* ModelOf(const items::Item& item) {
    return FindCompanion(World(), FindWeapon(*World().Get<WeaponsList>(character), item.Id()).Entity);
  }
  std::string PlaceOf(const items::Item& item) {
    const engine::SceneObject* model = ModelOf(item);
    // A missing model gives an empty name, so a comparison fails instead of crashing.
    return model && model->Parent() ? model->Parent()->Name() : "";
  }

  engine::HeadlessApp app;
  engine::Entity character;
};

TEST_F(WeaponModelTest, WeaponsAreSeenWithTheirModulesAndShootFromTheirMuzzles) {
  items::Item& rifle = ItemIn(items::EquipmentSlotType::PrimaryWeapon);
  const items::Item& pistol = ItemIn(items::EquipmentSlotType::Handgun);
  ASSERT_EQ(PlaceOf(rifle), "Weapon in hands") << log.Text();
  EXPECT_EQ(PlaceOf(pistol), "Weapon at hip, right");
  const engine::Entity weapon = World().Get<WeaponLink>(character)->Value;
  // Read anew at each call, as modules move the muzzle.
  const auto muzzle = [&] { return World().Get<WeaponCharacteristics>(weapon)->BarrelShootPoint.z; };
  EXPECT_NEAR(muzzle(), 0.625f, 0.001f);

  const auto attach = [&](const char* templateId) {
    const items::ItemPtr module =
        raid->BattleSession().ItemsManager().Create(core::UniqueId::Parse(templateId).value());
    // ASSERT_TRUE can't be used in a lambda that returns a value.
    EXPECT_TRUE(rifle.Container()->AddItem(*module));
    // The container was changed directly, so the test announces the change itself.
    events.Publish(items::ContainerChangedEventArgs(rifle.Id()));
    Wait();
    return module;
  };
  const items::ItemPtr scope = attach("17e00000-0000-4000-8000-000000000170");
  EXPECT_TRUE(ModelOf(rifle)->FindChild("Scope")) << log.Text();
  EXPECT_EQ(World().Get<WeaponAimingSettings>(weapon)->Magnification, 4);
  EXPECT_GT(World().Get<WeaponAimingSettings>(weapon)->SightPoint.y, 0.15f);
  // The silencer moves the muzzle 0.18 further forward, from 0.625 to 0.805.
  attach("17e00000-0000-4000-8000-000000000171");
  EXPECT_NEAR(muzzle(), 0.805f, 0.001f) << "shots leave the muzzle of the silencer";
  rifle.Container()->RemoveItem(*scope);
  events.Publish(items::ContainerChangedEventArgs(rifle.Id()));
  Wait();
  EXPECT_FALSE(ModelOf(rifle)->FindChild("Scope"));
}

TEST_F(WeaponModelTest, WeaponIsPutAwayOnTheFreeSide) {
  const items::Item& rifle = ItemIn(items::EquipmentSlotType::PrimaryWeapon);
  // Starts an operation of 0.1 s that makes the character put the rifle away, and returns the side
  // chosen for it.
  const auto work = [&] {
    *World().Get<ContinuousOperationState>(character) = {
        .StartTick = World().Tick(), .OverallDuration = 0.1f, .IsActive = true};
    Run(1);
    EXPECT_EQ(World().Get<CharacterState>(character)->Action, CharacterBase::Action::RemoveEquipment) << log.Text();
    return World()
        .Get<UsableItemState>(FindWeapon(*World().Get<WeaponsList>(character), rifle.Id()).Entity)
        ->InactiveSide;
  };
  EXPECT_EQ(work(), WeaponSide::Right);
  // Far longer than the operation, so it is over before the next one begins.
  Wait(240);
  // Just the model moves and the pistol keeps its slot, so the side is chosen by what hangs on the
  // figure.
  ModelOf(ItemIn(items::EquipmentSlotType::Handgun))
      ->SetParent(FindCompanion(World(), character)->FindChild("Weapon on back, right"), false);
  EXPECT_EQ(work(), WeaponSide::Left) << "the right side is taken";
}

TEST_F(WeaponModelTest, AnItemIsInTheHandAndCanBeHeardWhileItIsUsed) {
  struct Case {
    const char* item;
    const char* hand;
    const char* model;
    bool isHeard = true;
  };
  CharacterState& state = *World().Get<CharacterState>(character);
  for (const auto& [item, hand, model, isHeard] :
       {Case{"17e00000-0000-4000-8000-000000000025", "Item in right hand", "CareKit"},
        Case{"17e00000-0000-4000-8000-000000000008", "Item in right hand", "RepairKit"},
        Case{"17e00000-0000-4000-8000-000000000004", "Item in left hand", "RifleMagazine"},
        Case{"17e00000-0000-4000-8000-000000000021", "Item in left hand", "PistolMagazine"},
        Case{"17e00000-0000-4000-8000-000000000023", "Item in left hand", "ArmorPlate", false},
        Case{"17e00000-0000-4000-8000-000000000024", "Item in left hand", "ArmoredVest", false},
        Case{"17e00000-0000-4000-8000-000000000140", "Item in left hand", "Helmet", false}}) {
    const engine::SceneObject& place = *FindCompanion(World(), character)->FindChild(hand);
    // The template id alone brings the model into the hand; no operation has to be started.
    state.ActiveItemTemplateId = core::UniqueId::Parse(item).value();
    Wait();
    // Stops here if the hand is empty, since Child(0) is read next.
    ASSERT_EQ(place.ChildCount(), 1u) << model << log.Text();
    EXPECT_EQ(place.Child(0).Name(), model);
    EXPECT_TRUE(place.Child(0).IsActiveInHierarchy());
    EXPECT_EQ(place.Child(0).Find<SoundFxController>() != nullptr, isHeard) << model;
    // The hand must be empty before the next case, which may use the same one. Taking the model
    // away gets three frames, loading it forty.
    state.ActiveItemTemplateId = {};
    Wait(3);
    EXPECT_EQ(place.ChildCount(), 0u);
  }
}

}  // namespace battle
