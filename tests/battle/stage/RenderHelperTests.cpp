/*
 * Checks the stage's rendering helpers by what they cause to be drawn or switched. A test writes
 * its components as JSON, has the fixture build an object from them, and steps the app with a
 * recording renderer that lists passes and draws as lines of text. Fog, materials, animated
 * properties, entity meshes and child objects are covered this way. Where the result isn't a draw,
 * the test reads the material, the environment or the active flags directly.
 */
#include "battle/stage/Register.h"
#include "battle/stage/effects/Blit.h"
#include "battle/stage/effects/FogDisabler.h"
#include "battle/stage/effects/MaterialAnimationAsset.h"
#include "battle/stage/effects/SimpleLitRenderersRoot.h"
#include "battle/stage/effects/SimpleMeshRenderer.h"
#include "engine/bridge/Conversion.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Worlds.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Register.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"

namespace battle {
namespace {

using Lines = std::vector<std::string>;

class RenderHelperTest : public testing::Test {
 protected:
  RenderHelperTest() {
    engine::RegisterRenderTypes(engine::TypeRegistry::Shared());
    RegisterStageTypes(engine::TypeRegistry::Shared());
    app.Assets().AddFile("Red", R"({"format": 1, "shader": "Tint", "values": {"_Strength": 0.5}})");
  }
  // The name serves as both file name and object name. Every object gets the children "a" and "b",
  // so that components can refer to them by id.
  engine::SceneObject& Make(const std::string& name, const std::string& components) {
    app.Assets().AddFile(name, R"({"format": 1, "objects": [{"name": ")" + name + R"(", "components": [)" + components +
                                   R"(], "children": [{"id": "a", "name": "A"}, {"id": "b", "name": "B"}]}]})");
    return *engine::Instantiate(app.LoadTemplate(name));
  }
  // One step draws one frame, and taking the record leaves nothing of it for the next call, so
  // each result describes a single frame.
  Lines Draw() {
    app.Step();
    return recorder.TakeRecord();
  }

  engine::HeadlessApp app;
  engine::NullRenderer recorder{true};
  engine::LogCapture log;
  // Members are built in the order of their declaration, so the app already exists when this
  // object is created, and the camera reference goes away before the app does.
  engine::Camera& camera = engine::CreateObject("Camera").AddComponent<engine::Camera>();
};

}  // namespace

TEST_F(RenderHelperTest, BlitsRunThePictureThroughTheirMaterial) {
  Make("Damage", R"({"type": "Blit", "Settings": {"BlitMaterial": {"asset": "Red"}}})");
  auto& second = *Make("Haze", R"({"type": "Blit", "Settings": {"BlitMaterial": {"asset": "Red"}}})").Find<Blit>();
  // Both blits run between the opaque and the transparent pass, in the order in which their
  // objects were made.
  EXPECT_EQ(Draw(), Lines({"Camera", " Opaque", " Damage", " Haze", " Transparent", "Overlay"}));

  const engine::AssetRef<engine::Material> shared = second.Settings.BlitMaterial;
  const int32_t strength = engine::PropertyId("_Strength");
  // Red has a strength of 0.5. Writing 1 through OwnMaterial changes a copy that belongs to this
  // blit, so Damage, which uses the same asset, isn't affected.
  second.OwnMaterial()->SetFloat(strength, 1);
  EXPECT_EQ(second.OwnMaterial()->GetFloat(strength), 1);
  EXPECT_EQ(shared->GetFloat(strength), 0.5f) << "the shared material stays as it was";

  // A blit without a material drops out of the frame and leaves a warning, while the other blit
  // goes on.
  second.Settings.BlitMaterial = {};
  EXPECT_EQ(Draw(), Lines({"Camera", " Opaque", " Damage", " Transparent", "Overlay"}));
  EXPECT_EQ(log.Count(engine::LogLevel::Warn, "Missing Blit Material. Blit blit pass will not execute"), 1);
}

TEST_F(RenderHelperTest, FogIsOffForOneCamera) {
  engine::Environment::Get().hasFog = true;
  engine::SceneObject& studio = Make("Studio", R"({"id": "camera", "type": "Camera"},
      {"type": "FogDisabler", "_targetCamera": {"ref": "camera"}})");
  std::string seen;
  // The listener runs before each camera and notes the global fog flag at that moment, "+" for on
  // and "-" for off.
  engine::BeforeCamera().Add(&camera, [&](const engine::Camera& drawn) {
    seen += drawn.Object().Name() + (engine::Environment::Get().hasFog ? "+ " : "- ");
  });
  Draw();
  // Exchange empties the text, so that the second draw is compared on its own.
  EXPECT_EQ(std::exchange(seen, {}), "Camera+ Studio- ");
  studio.Find<FogDisabler>()->SetEnabled(false);
  Draw();
  EXPECT_EQ(seen, "Camera+ Studio+ ");
  // The environment is shared by the whole process, so it is put back to its defaults for the
  // tests that follow.
  engine::Environment::Get() = {};
}

TEST_F(RenderHelperTest, MaterialsChangeAsTheirAnimationSays) {
  app.Assets().AddFile("Burn", R"({"format": 1, "type": "MaterialAnimationAsset",
      "_floatShaderAnimatedProperties": [
        {"ShaderParamName": "_Strength", "StartValue": 1, "EndValue": 3, "Duration": 1}],
      "_colorHdrShaderAnimatedProperties": [
        {"ShaderParamName": "_Glow", "StartValue": [4, 0, 0, 1], "EndValue": [0, 0, 0, 1], "Duration": 2}]})");
  engine::AssetHandle<MaterialAnimationAsset> burn = engine::Load<MaterialAnimationAsset>("Burn");
  burn.Wait();
  engine::Material material;
  engine::Sequence sequence = burn.Result()->CreateSequence(material, camera);
  const int32_t strength = engine::PropertyId("_Strength"), glow = engine::PropertyId("_Glow");
  app.Step(1);
  // Creating the sequence already writes the start values, 1 and 4, and time that passes before
  // Play doesn't count.
  EXPECT_EQ(material.GetFloat(strength), 1) << "the sequence isn't played yet";
  EXPECT_EQ(material.GetColor(glow).r, 4);
  sequence.Play();
  app.Step(1);
  EXPECT_EQ(material.GetFloat(strength), 3);
  EXPECT_GT(material.GetColor(glow).r, 0) << "both animations begin together";
  app.Step(1);
  // Two seconds after Play the glow has ended. Run one after the other, the animations would need
  // 1 + 2 = 3 seconds, and the glow wouldn't be 0 yet.
  EXPECT_EQ(material.GetColor(glow).r, 0);
}

TEST_F(RenderHelperTest, EntitiesShowMeshesWithoutAnObject) {
  engine::SystemRegistry systems;
  engine::RegisterBridgeSystems(systems);
  systems.Add<SimpleMeshRendererSystem>();
  engine::World& world = engine::Worlds::Create("Raid", engine::WorldKind::Client, systems);
  engine::SceneObject& sign = Make("Sign", R"({"type": "SimpleMeshRendererAuthoring", "_mesh": {"asset": "Builtin/Box"},
      "_material": {"asset": "Red"}})");
  sign.GetTransform().SetPosition({0, 0, 5});
  // The scene object is dropped after conversion, so the mesh line below comes from the entity.
  engine::Conversion::Ask(sign, world, engine::AfterConversion::Drop);
  // The second frame shows that the mesh is drawn again in every frame, and once per frame, not
  // added up.
  for (int frame = 0; frame < 2; ++frame) {
    world.Update(0.02f);
    EXPECT_EQ(Draw(), Lines({"Camera", " Opaque", "  Builtin/Box Tint", " Transparent", "Overlay"}));
  }
  world.Dispose();
}

TEST_F(RenderHelperTest, ComparisonStageSwitchesItsObjects) {
  engine::SceneObject& stage = Make("Stage", R"({"type": "SimpleLitRenderersRoot",
      "_renderersDescriptions": [{"State": "NoSpecular", "Root": {"ref": "a"}}, {"State": "Specular", "Root": {"ref": "b"}}],
      "_lightDescriptions": [{"LightState": "Directional", "Root": {"ref": "a"}}]})");
  auto& root = *stage.Find<SimpleLitRenderersRoot>();
  root.SetState(SimpleLitRenderersRoot::State::Specular);
  EXPECT_FALSE(stage.Child(0).IsActiveSelf());
  EXPECT_TRUE(stage.Child(1).IsActiveSelf());
  root.SetLightState(SimpleLitRenderersRoot::LightState::Directional);
  // Child "a" is listed for NoSpecular and for Directional. The first call switched it off, and
  // the light state switches it on again, so the last call decides for a shared object.
  EXPECT_TRUE(stage.Child(0).IsActiveSelf());
}

}  // namespace battle
