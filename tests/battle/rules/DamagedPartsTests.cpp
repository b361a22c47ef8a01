/*
 * Tests the visible damage of a figure: charred or burnt parts, and effects such as leaks, sparks
 * and smoke that are taken from a pool. Health and status of a part go into the controllers, which
 * start or end effects and switch visuals. The tests then count the effects found in the scenes or
 * look at the material. The parts controller needs its pool from Initialize before it can show
 * effects, and the effects must return to that pool when they end.
 */
#include <gtest/gtest.h>

#include "battle/rules/Register.h"
#include "battle/rules/damage/BodyPartVisualController.h"
#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/stage/Register.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "engine/bridge/Register.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scenes.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

using engine::SceneObject;
using Status = items::BodyPartStatus;

// The packaged figure. Part 1 is the left arm, part 5 the head.
class DamagedPartsTest : public testing::Test {
 protected:
  DamagedPartsTest() {
    engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
    RegisterStageTypes(engine::TypeRegistry::Shared());
    RegisterRulesTypes(engine::TypeRegistry::Shared());
    figure = Instantiate(app.LoadTemplate("Characters/Humanoid"));
    parts = figure->Find<DamagedPartsController>();
    parts->Initialize(pool);
  }
  // Counts by the start of the name, so an empty name counts the effects of every kind. Effects
  // that rest in the pool must not be found here, as the expected zeros show.
  static int CountActive(std::string_view name) {
    int count = 0;
    for (const auto* effect : engine::FindAllInScenes<PoolableObjectConfiguration>())
      count += effect->Object().Name().starts_with(name);
    return count;
  }

  engine::HeadlessApp app;
  // Declared after the app and therefore destroyed before it.
  ObjectsPool pool;
  SceneObject* figure = nullptr;
  DamagedPartsController* parts = nullptr;
};

TEST_F(DamagedPartsTest, LeaksUntilRepairedButStaysDestroyed) {
  const SceneObject& charred = *figure->FindChild("LowerArm_L")->FindChild("Charred");
  // The second update repeats the status with other health, and must not start a second leak.
  for (const int health : {40, 39}) parts->UpdatePartHealthAndStatus(1, health, Status::Damaged | Status::Leaking);
  EXPECT_EQ(CountActive("PartLeak"), 1);
  parts->UpdatePartHealthAndStatus(1, 39, Status::Damaged | Status::Leaking | Status::Jammed);
  EXPECT_EQ(CountActive("PartLeak"), 1);
  EXPECT_EQ(CountActive("PartSparks"), 1);
  // Without Leaking and Jammed in the status both effects end, although the part is still damaged
  // and its health has hardly changed.
  parts->UpdatePartHealthAndStatus(1, 40, Status::Damaged);
  EXPECT_EQ(CountActive("PartLeak") + CountActive("PartSparks"), 0);

  parts->UpdatePartHealthAndStatus(1, 1, Status::Disabled);
  EXPECT_FALSE(charred.IsActiveInHierarchy()) << "an arm with health left isn't charred";
  // The part is destroyed, repaired to 60 and destroyed again. It breaks visibly only the first
  // time, so there is one PartBreaks effect and not two.
  for (const int health : {0, 60, 0})
    parts->UpdatePartHealthAndStatus(1, health, health == 0 ? Status::Disabled : Status::Normal);
  EXPECT_TRUE(charred.IsActiveInHierarchy());
  EXPECT_EQ(CountActive("PartBreaks"), 1);
}

TEST_F(DamagedPartsTest, ExchangedPartsLookWhole) {
  app.Assets().AddFile("Burn", R"({"format": 1, "type": "MaterialAnimationAsset", "_floatShaderAnimatedProperties": [
      {"ShaderParamName": "_Burnt", "StartValue": 0, "EndValue": 1, "Duration": 1}]})");
  app.Assets().AddFile("Arm", R"({"format": 1, "objects": [{"id": "arm", "name": "Arm", "components": [
      {"type": "MeshRenderer"}, {"type": "BodyPartVisualController", "_parts": [{"Id": 1, "NormalVisual": [{"ref": "arm"}],
          "EnableDamagedVisualFromShader": true, "DamagedVisualMaterialAnimation": {"asset": "Burn"}}]}]}]})");
  SceneObject* arm = Instantiate(app.LoadTemplate("Arm"));
  auto* visual = arm->Find<BodyPartVisualController>();
  // Steps 2 s, longer than the animation of 1 s, so the value read is the final one.
  const auto burnt = [&] {
    app.Step(2);
    return arm->Find<engine::Renderer>()->GetMaterial().GetFloat(engine::PropertyId("_Burnt"));
  };
  // The second round shows that a renewed part can burn again, so RenewPart has to reset more than
  // the material.
  for (int i = 0; i < 2; ++i) {
    visual->UpdatePartHealthAndStatus(1, 0, Status::Disabled);
    EXPECT_EQ(burnt(), 1);
    visual->RenewPart(1);
    EXPECT_EQ(burnt(), 0);
  }
}

TEST_F(DamagedPartsTest, AllEffectsEndTenSecondsAfterDeath) {
  parts->UpdatePartHealthAndStatus(3, 20, Status::Leaking);
  parts->DismemberPart(1, BodyPartJointType::ToMemberConnection);
  parts->OnDeath(3);
  EXPECT_EQ(CountActive("HeadHit"), 0) << "a deadly hit on a leg doesn't show at the head";
  parts->OnDeath(5);
  EXPECT_EQ(CountActive("HeadHit"), 1);
  EXPECT_EQ(CountActive("PartTornOff"), 1) << "the arm is torn off at a single joint";
  // 39 steps of 0.25 s make 9.75 s, just before the end. Two more make 10.25 s, just after it. The
  // step is an exact binary fraction, so the sum doesn't drift.
  for (int i = 0; i < 39; ++i) app.Step(0.25);
  for (const char* effect : {"HeadHit", "DeadSmoke", "PartLeak", "PartTornOff"}) EXPECT_GE(CountActive(effect), 1);
  for (int i = 0; i < 2; ++i) app.Step(0.25);
  EXPECT_EQ(CountActive(""), 0);

  // Effects also end with their figure, and go back to the pool.
  parts->OnDeath(5);
  EXPECT_GT(CountActive(""), 0);
  engine::DestroyNow(figure);
  EXPECT_EQ(CountActive(""), 0);
  const SceneObject& effect = app.LoadTemplate("Effects/HeadHit").Root();
  // Each instance of the effect is free again, so none was destroyed together with the figure.
  EXPECT_EQ(pool.GetFreeInstancesCount(effect), pool.GetPoolSize(effect));
}

TEST_F(DamagedPartsTest, TheFigureMayOutliveItsEffects) {
  const engine::LogCapture log;
  {
    // This pool ends with the block, while the effects of the dead figure are still running.
    ObjectsPool ended;
    parts->Initialize(ended);
    parts->OnDeath(5);
    ASSERT_GT(CountActive("DeadSmoke"), 0);
  }
  // The figure is destroyed after its pool. Cleaning up its effects must not cause errors now that
  // there is nothing to give them back to.
  engine::Destroy(figure);
  app.Step();
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << log.Text();
}

}  // namespace battle
