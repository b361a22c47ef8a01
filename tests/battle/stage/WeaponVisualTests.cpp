/*
 * Checks where a figure carries its weapons and how modules change a weapon's points and looks.
 * The templates are written as JSON, and the fixture creates the figure from them, while
 * MakeWeapon adds a rifle model to it and puts it away. SetWeaponActive then moves weapons between
 * the hand and the places on the body, either at once or when the animation events arrive. PlaceOf
 * reads the result from the scene, as a weapon becomes a child of the point it hangs on.
 */
#include <gtest/gtest.h>

#include "battle/stage/Register.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "battle/stage/visuals/WeaponVisual.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

namespace {

using engine::SceneObject;
using engine::Vec3;

// Rifles (type 2) have two places on the back, pistols (type 3) have a place at the hip, which a weapon on the left
// side of the back covers.
constexpr const char* kFigure = R"({"format": 1, "objects": [{"name": "Figure", "components": [
  {"type": "WeaponAttachController", "_defaultActiveAttachPoint": {"ref": "hand"}, "_defaultInactiveAttachPoint": {"ref": "any"},
   "_inactiveAttachPoints": [{"Type": 2, "AttachPoint": {"ref": "right"}}, {"Type": 2, "InactiveSide": "Left", "AttachPoint": {"ref": "left"}},
     {"Type": 3, "AttachPoint": {"ref": "hip"}, "AttachBlockingPoints": [{"ref": "left"}]}]}],
  "children": [{"name": "Hand", "id": "hand", "transform": {"position": [0, 1, 0]}}, {"name": "Any", "id": "any"},
    {"name": "Right", "id": "right"}, {"name": "Left", "id": "left"}, {"name": "Hip", "id": "hip"}]}]})";

// An object under InvisibleObjects is hidden while its override is in force, and one under
// VisibleObjects is shown only then. The bead therefore starts visible and the hole hidden.
constexpr const char* kRifle = R"({"format": 1, "objects": [{"name": "Rifle", "components": [
  {"type": "WeaponVisual", "_visualModeGroups": [
    {"VisualOverrideMask": "FrontSightOverride", "InvisibleObjects": [{"ref": "bead"}]},
    {"VisualOverrideMask": "AdsOverride", "VisibleObjects": [{"ref": "hole"}]}]},
  {"type": "WeaponAttachPoints", "WeaponHoldingPoint": {"ref": "grip"}, "BulletSpawnPoint": {"ref": "muzzle"}}],
  "children": [{"name": "Grip", "id": "grip", "transform": {"position": [0, 0, 0.2]}},
    {"name": "Muzzle", "id": "muzzle", "transform": {"position": [0, 0, 0.7]}},
    {"name": "Bead", "id": "bead"}, {"name": "Hole", "id": "hole"}]}]})";

// The module names no holding point, so the rifle's own grip stays the origin for its points. The
// object "end" serves both as the muzzle and as the look of the sight while aiming.
constexpr const char* kModule = R"({"format": 1, "objects": [{"name": "Module", "components": [
  {"type": "WeaponAttachPoints", "BulletSpawnPoint": {"ref": "end"}, "SightCameraPoint": {"ref": "eye"}},
  {"type": "SightVisual", "_normalVisual": {"ref": "eye"}, "_adsVisual": {"ref": "end"}},
  {"type": "WeaponModuleVisualRepresentation", "_visualModeAddon": "FrontSightOverride"}],
  "children": [{"name": "End", "id": "end", "transform": {"position": [0, 0, 0.9]}},
    {"name": "Eye", "id": "eye", "transform": {"position": [0, 0.1, 0]}}]}]})";

class WeaponVisualTest : public testing::Test {
 protected:
  WeaponVisualTest() {
    RegisterStageTypes(engine::TypeRegistry::Shared());
    app.Assets().AddFile("Figure", kFigure);
    app.Assets().AddFile("Rifle", kRifle);
    app.Assets().AddFile("Module", kModule);
    figure = Instantiate(app.LoadTemplate("Figure"));
    hands = figure->Find<WeaponAttachController>();
  }
  // The place is the type number from the figure, 2 for a rifle and 3 for a pistol. A pistol is
  // made from the rifle template too, so only this number sets them apart.
  SceneObject& MakeWeapon(int32_t place) {
    SceneObject& weapon = *Instantiate(app.LoadTemplate("Rifle"));
    hands->AddWeapon(weapon, place, true);
    // Neither flag asks for a movement, so the weapon hangs at its place as soon as this returns.
    hands->SetWeaponActive(weapon, false, false, false);
    return weapon;
  }
  static std::string PlaceOf(const SceneObject& weapon) { return weapon.Parent() ? weapon.Parent()->Name() : ""; }

  engine::LogCapture log;
  engine::HeadlessApp app;
  SceneObject* figure = nullptr;
  WeaponAttachController* hands = nullptr;
};

}  // namespace

TEST_F(WeaponVisualTest, WeaponsHangWhereThereIsRoomForTheirKind) {
  SceneObject& first = MakeWeapon(2);
  SceneObject& pistol = MakeWeapon(3);
  // The pistol got the hip while the left side was still empty. This rifle takes the left side and
  // covers the hip, but the pistol stays where it is. The third rifle finds both sides taken and
  // goes to the default place.
  SceneObject& second = MakeWeapon(2);
  SceneObject& third = MakeWeapon(2);
  EXPECT_EQ(PlaceOf(first) + PlaceOf(pistol) + PlaceOf(second) + PlaceOf(third), "RightHipLeftAny");
  EXPECT_EQ(hands->GetInactiveAttachPointSide(second, 2), WeaponSide::Left);

  hands->SetWeaponActive(first, true, false, false);
  EXPECT_EQ(PlaceOf(first), "Hand");
  // The grip is 0.2 along z in the weapon, so the weapon is moved back by 0.2 to bring the grip to
  // the hand.
  EXPECT_EQ(first.GetTransform().LocalPosition(), Vec3(0, 0, -0.2f)) << "the hand holds the weapon by its grip";
  hands->SetWeaponActive(second, false, false, false);
  EXPECT_EQ(PlaceOf(second), "Left") << "the second rifle keeps its side though the right side is free";
  // The pistol has to leave the hip and come back, since the covered hip is noticed only when a
  // place is chosen anew.
  hands->SetWeaponActive(pistol, true, false, false);
  hands->SetWeaponActive(pistol, false, false, false);
  EXPECT_EQ(PlaceOf(pistol), "Any") << "the second rifle covers the hip";
}

TEST_F(WeaponVisualTest, WeaponsChangePlacesInTheMiddleOfTheMovement) {
  SceneObject& rifle = MakeWeapon(2);
  SceneObject& pistol = MakeWeapon(3);
  hands->SetWeaponActive(rifle, true, false, false);

  // The third argument asks for an animated change: the weapon stops being the active one at once,
  // but its parent changes only with an animation event.
  hands->SetWeaponActive(rifle, false, true, false);
  EXPECT_EQ(PlaceOf(rifle), "Hand");
  EXPECT_FALSE(hands->CurrentActiveWeapon());
  hands->SetWeaponActive(pistol, true, true, false);
  EXPECT_TRUE(hands->ActiveWeaponIsNotTaken());
  // This one event finishes both halves of the change, putting the rifle away and bringing the
  // pistol to the hand.
  hands->OnTakeEquipmentAnimationEvent();
  EXPECT_EQ(PlaceOf(rifle) + PlaceOf(pistol), "RightHand");
  EXPECT_EQ(hands->CurrentActiveWeapon(), &pistol);
  EXPECT_NEAR(pistol.Position().y, 0, 0.01f) << "the pistol glides from its place at the hip";
  // The hand is at height 1 and the hip at 0. Half the height after 0.05 s means a glide of about
  // 0.1 s, so the next step, which ends at 0.11 s, is past its end.
  app.Step(0.05);
  EXPECT_NEAR(pistol.Position().y, 0.5f, 0.01f);
  app.Step(0.06);
  EXPECT_EQ(pistol.GetTransform().LocalPosition(), Vec3(0, 0, -0.2f));

  // A movement that is broken off leaves no weapon behind in the hands.
  hands->SetWeaponActive(pistol, false, true, false);
  // A change without a movement settles the pending one first, so the pistol is at the hip
  // although no event has come for it.
  hands->SetWeaponActive(rifle, true, false, false);
  EXPECT_EQ(PlaceOf(rifle) + PlaceOf(pistol), "HandHip");
  // The rifle is taken again before it was put away.
  hands->SetWeaponActive(rifle, false, true, false);
  hands->SetWeaponActive(rifle, true, true, false);
  // The rifle was wanted back before this event, so the late removal must not pull it out of the
  // hand.
  hands->OnRemoveEquipmentAnimationEvent();
  hands->OnTakeEquipmentAnimationEvent();
  EXPECT_EQ(PlaceOf(rifle), "Hand");
  // Hidden weapons change places without a movement.
  hands->SetWeaponsVisible(false);
  // A movement is asked for, but no animation event follows here, so the rifle must reach its
  // place during the call.
  hands->SetWeaponActive(rifle, false, true, false);
  EXPECT_EQ(PlaceOf(rifle), "Right");
}

TEST_F(WeaponVisualTest, ModulesReplaceBuiltInPartsOfTheWeapon) {
  SceneObject& rifle = MakeWeapon(2);
  auto& visual = *rifle.Find<WeaponVisual>();
  // Points are measured from the grip: the muzzle at 0.7 less the grip at 0.2 gives 0.5. Without a
  // sight the sight point is zero.
  EXPECT_EQ(visual.GetBulletSpawnLocalPoint(), Vec3(0, 0, 0.5f));
  EXPECT_EQ(visual.GetSightAttachLocalPoint(), Vec3());
  // Reads the object's own flag, so a parent that is switched off doesn't count.
  const auto isShown = [&](const char* name) { return rifle.FindChild(name)->IsActiveSelf(); };
  EXPECT_TRUE(isShown("Bead") && !isShown("Hole"));

  SceneObject& module = *Instantiate(app.LoadTemplate("Module"), &rifle);
  // Nothing loads assets here, so the event is raised by hand to make the weapon take notice of
  // its new module.
  visual.OnAssetsLoaded.Raise();
  // The module's muzzle at 0.9 less the grip at 0.2 gives 0.7, and its eye gets the same shift of
  // -0.2 along z.
  EXPECT_LT(Distance(visual.GetBulletSpawnLocalPoint(), Vec3(0, 0, 0.7f)), 0.001f);
  EXPECT_LT(Distance(visual.GetSightAttachLocalPoint(), Vec3(0, 0.1f, -0.2f)), 0.001f);
  EXPECT_FALSE(isShown("Bead"));

  // Without EnableSightVisualChange, aiming through the sight doesn't change the weapon's look.
  EXPECT_TRUE(visual.SetGripMode(WeaponGripMode::AimDownSight));
  EXPECT_TRUE(isShown("Eye") && !isShown("Hole"));
  visual.EnableSightVisualChange = true;
  // The flag has an effect only at a change of mode, so the weapon goes back to Normal before it
  // aims again. Setting the mode it already has changes nothing and returns false.
  visual.SetGripMode(WeaponGripMode::Normal);
  visual.SetGripMode(WeaponGripMode::AimDownSight);
  EXPECT_FALSE(visual.SetGripMode(WeaponGripMode::AimDownSight));
  EXPECT_TRUE(!isShown("Eye") && isShown("End") && isShown("Hole"));

  // A module that is switched off loses its override at once, without another OnAssetsLoaded.
  module.SetActive(false);
  EXPECT_TRUE(isShown("Bead"));
}

}  // namespace battle
