/*
 * Checks what would be drawn, without drawing it: a NullRenderer records cameras, passes and draws
 * as lines of text, indented by their depth. The tests place objects in front of or behind a
 * camera at the origin, step one frame through Draw and compare the lines. Visibility, renderer
 * groups, detail levels, camera stacks and render features are covered this way. The last part
 * needs no scene and checks how CanvasBatches joins the pieces of a canvas into few draws.
 */
#include "engine/render/Camera.h"
#include "engine/render/CanvasPicture.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Light.h"
#include "engine/render/Particles.h"
#include "engine/render/RenderFeature.h"
#include "engine/render/RendererGroup.h"
#include "engine/render/Renderers.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"

namespace engine {
namespace {

using Lines = std::vector<std::string>;

AssetRef<Material> MakeMaterial(std::string shader, bool isTransparent = false) {
  auto material = std::make_shared<Material>(std::move(shader));
  if (isTransparent) material->SetRenderType("Transparent");
  return AssetRef<Material>(material);
}

// Records the draws that a renderer would be given, frame by frame.
class PictureTest : public testing::Test {
 protected:
  // Without a material the renderer keeps its default one, which appears as Lit in the record.
  MeshRenderer& Add(std::string name, Vec3 position, AssetRef<Material> material = {}) {
    auto& renderer = CreateObject(std::move(name)).AddComponent<MeshRenderer>();
    AssetHandle<Mesh> box = Load<Mesh>("Builtin/Box");
    box.Wait();
    renderer.SetMesh(box.Result());
    if (material) renderer.SetSharedMaterial(std::move(material));
    renderer.GetTransform().SetPosition(position);
    return renderer;
  }
  // Steps one frame and returns its record without the closing Overlay line. That line is there
  // even when no camera draws, so an empty result means that no camera has drawn.
  Lines Draw() {
    app.Step();
    Lines lines = recorder.TakeRecord();
    EXPECT_EQ(lines.back(), "Overlay");
    lines.pop_back();
    return lines;
  }

  HeadlessApp app;
  NullRenderer recorder{true};
  Camera& camera = CreateObject("Camera").AddComponent<Camera>();
};

TEST_F(PictureTest, DrawsVisibleObjectsInOrder) {
  Add("Near glass", {0, 0, 5}, MakeMaterial("NearGlass", true));
  Add("Far glass", {0, 0, 9}, MakeMaterial("FarGlass", true));
  Add("Solid", {0, 0, 20}, MakeMaterial("Solid"));
  Add("Behind", {0, 0, -5});
  Add("Other layer", {0, 0, 5}).Object().SetLayer(3);
  Add("Shadow only", {0, 0, 5}).SetShadows(ShadowMode::Only);
  Add("Of a server", {0, 0, 5}).Object().SetHeadless(true);
  Add("Disabled", {0, 0, 5}).SetEnabled(false);
  camera.SetCullingMask({~(1u << 3)});
  // Opaque draws come first. Transparent ones follow from far to near, so the glass at 9 comes
  // before the glass at 5, although it was added later.
  EXPECT_EQ(Draw(), Lines({"Camera", " Opaque", "  Builtin/Box Solid", " Transparent", "  Builtin/Box FarGlass",
                           "  Builtin/Box NearGlass"}));
  // The solid box at distance 20 is now too far for layer 0, so the Transparent line directly
  // follows the Opaque one. Both panes of glass are nearer than 10 and stay.
  camera.SetLayerDistances({10});
  EXPECT_EQ(Draw()[2], " Transparent");
}

TEST_F(PictureTest, RenderersKnowWhetherTheyWereVisible) {
  const MeshRenderer& ahead = Add("Ahead", {0, 0, 5});
  const MeshRenderer& behind = Add("Behind", {0, 0, -5});
  app.Step();
  EXPECT_TRUE(ahead.IsVisible());
  EXPECT_FALSE(behind.IsVisible());
  camera.SetEnabled(false);
  app.Step();
  app.Step();
  EXPECT_FALSE(ahead.IsVisible());
  // This renderer does not draw. While it is in charge nothing can be seen or missed, so even the
  // object behind the camera counts as visible.
  const NullRenderer server;
  EXPECT_TRUE(behind.IsVisible());
}

TEST_F(PictureTest, ShadowsCountAsSeen) {
  auto& sun = CreateObject("Sun").AddComponent<Light>();
  sun.SetCastsShadows(true);
  // The light shines down and towards +x. At z = 10 the picture reaches about 10 units to each
  // side, so both boxes are outside, but the shadow of the left one falls towards the picture and
  // that of the right one away from it.
  sun.GetTransform().SetRotation(Quat::Euler(45, 90, 0));
  const MeshRenderer& left = Add("Left of the picture", {-30, 0, 10});
  const MeshRenderer& right = Add("Right of the picture", {30, 0, 10});
  app.Step();
  EXPECT_TRUE(left.IsVisible());
  EXPECT_FALSE(right.IsVisible());
}

TEST_F(PictureTest, GroupsOutsideAreSkippedAsAWhole) {
  SceneObject& figure = CreateObject("Figure");
  figure.GetTransform().SetPosition({0, 0, -5});
  auto& group = figure.AddComponent<RendererGroup>();
  // The weapon itself is in view, so it is drawn unless its group is skipped.
  SceneObject& weapon = Add("Weapon", {0, 0, 5}).Object();
  // An empty picture has three lines, Camera, Opaque and Transparent, so a fourth means that the
  // weapon was drawn.
  const auto isDrawn = [&] { return Draw().size() > 3; };
  EXPECT_TRUE(isDrawn());
  // SetParent keeps the place in the world, so the weapon stays in view at z = 5. If it vanishes,
  // its group is the reason.
  weapon.SetParent(&figure);
  EXPECT_FALSE(isDrawn());
  EXPECT_FALSE(group.IsVisible());
  group.SetEnabled(false);
  EXPECT_TRUE(isDrawn());
  group.SetEnabled(true);
  EXPECT_FALSE(isDrawn());
  weapon.SetParent(nullptr);
  EXPECT_TRUE(isDrawn());
  weapon.SetParent(&figure);
  // The figure moves by 4.5 and takes the weapon along to z = 9.5. Its origin is still behind the
  // camera, but the group now reaches into view.
  figure.GetTransform().SetPosition({0, 0, -0.5f});
  EXPECT_TRUE(isDrawn());
  EXPECT_TRUE(group.IsVisible());
}

TEST_F(PictureTest, GroupsCanLieInGroups) {
  SceneObject& figure = CreateObject("Figure");
  SceneObject& hand = CreateObject("Hand");
  hand.SetParent(&figure);
  auto& inner = hand.AddComponent<RendererGroup>();
  auto& outer = figure.AddComponent<RendererGroup>();
  Add("Weapon", {0, 0, 5}).Object().SetParent(&hand);
  hand.GetTransform().SetPosition({0, 0, 5});
  Draw();
  EXPECT_TRUE(inner.IsVisible());
  EXPECT_TRUE(outer.IsVisible());
  // Only the outer group is left for the weapon, and its figure is far out of view.
  figure.GetTransform().SetPosition({0, 0, -50});
  // The hand went away with its parent and must be put back into view. Otherwise the weapon would
  // be missing because of its own place, and the test would show nothing about the outer group.
  hand.GetTransform().SetPosition({0, 0, 5});
  inner.SetEnabled(false);
  EXPECT_EQ(Draw().size(), 3u);
}

TEST_F(PictureTest, OverlayCamerasFollowTheirBase) {
  auto& overlay = CreateObject("Overlay camera").AddComponent<Camera>();
  overlay.SetKind(CameraKind::Overlay);
  // An overlay camera draws nothing on its own, even though it is enabled; it must be in the stack
  // of a base camera.
  EXPECT_EQ(Draw(), Lines({"Camera", " Opaque", " Transparent"}));
  camera.Stack().emplace_back(&overlay);
  EXPECT_EQ(Draw(), Lines({"Camera", " Opaque", " Transparent", "Overlay camera", " Opaque", " Transparent"}));
  // A disabled camera draws only when Render() is called.
  camera.SetEnabled(false);
  EXPECT_EQ(Draw(), Lines());
  overlay.SetEnabled(false);
  // A direct call produces no closing Overlay line, so the record is read here without Draw. The
  // disabled overlay camera is skipped, although it is still in the stack.
  camera.Render();
  EXPECT_EQ(recorder.TakeRecord(), Lines({"Camera", " Opaque", " Transparent"}));
}

TEST_F(PictureTest, DetailGroupsChooseBySize) {
  MeshRenderer& fine = Add("Fine", {}, MakeMaterial("Fine"));
  MeshRenderer& coarse = Add("Coarse", {}, MakeMaterial("Coarse"));
  SceneObject& tree = CreateObject("Tree");
  for (MeshRenderer* each : {&fine, &coarse}) each->Object().SetParent(&tree, false);
  auto& group = tree.AddComponent<DetailGroup>();
  // A level is shown from its share of the picture's height upwards. At distance 4 the share is
  // 0.217, enough for Fine; at 5 it is 0.173, which leaves Coarse; at 18 it is 0.048, below both
  // limits. A detail bias of 2 doubles the share at 5 to 0.346, so Fine returns.
  group.SetLevels({{0.2f, {&fine}}, {0.05f, {&coarse}}});
  const auto shown = [&](float distance) {
    tree.GetTransform().SetPosition({0, 0, distance});
    const Lines lines = Draw();
    // The line after Opaque is a draw if it is indented by two spaces. Otherwise it is already the
    // Transparent line, and nothing was shown.
    return lines[2].starts_with("  ") ? lines[2] : "none";
  };
  // An object 1 m high covers 0.866 / distance of the picture's height.
  EXPECT_EQ(shown(4), "  Builtin/Box Fine");
  EXPECT_EQ(shown(5), "  Builtin/Box Coarse");
  EXPECT_EQ(shown(18), "none");
  recorder.Quality().detailBias = 2;
  EXPECT_EQ(shown(5), "  Builtin/Box Fine");
  recorder.Quality().detailBias = 1;
  group.SetEnabled(false);
  // Without the group both levels are drawn at once, which adds two draws to the three lines of an
  // empty picture.
  EXPECT_EQ(Draw().size(), 5u);
}

TEST_F(PictureTest, FeaturesAddTheirPasses) {
  app.Assets().AddFile("Features", R"({ "format": 1, "objects": [ { "name": "Features", "children": [
      {"name": "Scope", "components": [ {"type": "LayerFeature", "layers": "AdsSniperScope", "order": 300} ]},
      {"name": "Outline", "components": [
          {"type": "OutlineFeature", "layers": "OutlineDefault", "order": 500, "enabled": false} ]} ] } ] })");
  Instantiate(app.LoadTemplate("Features"));
  // The camera itself sees layer 0 only. The reticle on layer 4 therefore appears just once,
  // through the Scope feature, whose order of 300 puts it between the opaque and the transparent
  // pass.
  camera.SetCullingMask({1});
  Add("Reticle", {0, 0, 5}).Object().SetLayer(4);
  EXPECT_EQ(Draw(), Lines({"Camera", " Opaque", " Scope", "  Builtin/Box Lit", " Transparent"}));

  MeshRenderer& door = Add("Door", {0, 0, 5});
  door.Object().AddComponent<ParticleEmitter>();  // smoke must get no outline
  door.Object().SetLayer(6);
  // A second gives the emitter time to release particles, which could then wrongly show up in the
  // outline. The record of this step is thrown away.
  app.Step(1);
  recorder.TakeRecord();
  FindFeature("Scope")->SetEnabled(false);
  FindFeature("Outline")->SetEnabled(true);
  // The outline takes two passes, and the door is drawn once in each. The particles on the same
  // object appear in neither.
  EXPECT_EQ(Draw(), Lines({"Camera", " Opaque", " Transparent", " Outline", "  Builtin/Box Outline", " Outline",
                           "  Builtin/Box Outline"}));
  LogCapture log;
  EXPECT_EQ(FindFeature("Fog"), nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't find reader feature with name Fog"), 1) << log.Text();
}

TEST_F(PictureTest, OwnMaterialsLeaveTheSharedOneAlone) {
  const int32_t color = PropertyId("_Color");
  const AssetRef<Material> shared = MakeMaterial("Lit");
  MeshRenderer& a = Add("A", {}, shared);
  // GetMaterial gives the renderer its own copy of the shared material, so the colour does not
  // reach other users of the shared one.
  a.GetMaterial().SetColor(color, {1, 0, 0, 1});
  EXPECT_FALSE(shared->Has(color));
  // A copy starts with the look of the original. Changing the copy leaves the original as it is.
  auto* b = Instantiate(a);
  b->GetMaterial().SetColor(color, {0, 1, 0, 1});
  EXPECT_EQ(a.GetMaterial().GetColor(color), (Color{1, 0, 0, 1}));
  // The own copy has also taken the place of the shared material in the renderer's list.
  EXPECT_EQ(&a.GetMaterial(), a.SharedMaterials()[0].Get());
}

TEST_F(PictureTest, EffectsStartAnewWithTheirObject) {
  app.Assets().AddFile("Effect", R"({ "format": 1, "objects": [ { "name": "Effect", "components": [
      {"type": "ParticleEmitter", "rate": 0, "bursts": [ {"count": 8} ], "isLooping": false, "duration": 0.1,
       "lifetime": [0.5, 0.5]},
      {"type": "TrailRenderer"} ] } ] })");
  SceneObject* effect = Instantiate(app.LoadTemplate("Effect"));
  const auto* particles = effect->Find<ParticleEmitter>();
  const auto* trail = effect->Find<TrailRenderer>();
  app.Step(0.02);
  effect->GetTransform().SetPosition({9, 0, 0});
  app.Step(0.2);
  EXPECT_EQ(particles->Count(), 8u);
  EXPECT_GE(trail->WorldBounds().Size().x, 9);
  effect->SetActive(false);
  effect->SetActive(true);
  // Activating the object again clears particles and trail at once, before the next step. The
  // emitter still counts as alive, because its burst is yet to come.
  EXPECT_EQ(particles->Count(), 0u);
  EXPECT_TRUE(particles->IsAlive());
  EXPECT_LT(trail->WorldBounds().Size().x, 1);
  app.Step(0.2);
  EXPECT_EQ(particles->Count(), 8u);
  app.Step(0.6);
  // After 0.8 s both the duration of 0.1 s and the lifetime of 0.5 s are over, and the emitter
  // does not loop, so nothing more can come.
  EXPECT_FALSE(particles->IsAlive());
}

// --- Canvases

std::shared_ptr<CanvasPiece> MakePiece(const Rect& rect, const AssetRef<Texture>& texture) {
  auto piece = std::make_shared<CanvasPiece>();
  // The corners go round the rectangle, starting at its minimum. The indices below split it into
  // two triangles along the diagonal from corner 0 to corner 2.
  for (const Vec2 corner :
       {rect.Min(), Vec2{rect.x, rect.y + rect.height}, rect.Max(), Vec2{rect.x + rect.width, rect.y}})
    piece->vertices.push_back({{corner.x, corner.y, 0}, {}, {}});
  piece->indices = {0, 1, 2, 0, 2, 3};
  piece->texture = texture;
  return piece;
}

TEST(CanvasBatches, EqualCellsShareTheirDraws) {
  const AssetRef<Texture> frame(std::make_shared<Texture>(1, 1)), icon(std::make_shared<Texture>(1, 1)),
      text(std::make_shared<Texture>(1, 1, TextureFormat::Alpha));
  CanvasPicture canvas;
  for (int i = 0; i < 100; ++i) {
    // The cells form a grid of ten by ten without overlap; cell 37 begins at x = 700, y = 300.
    // That is why equal pieces of different cells can be drawn together without changing the
    // picture.
    const float x = static_cast<float>(i % 10) * 100, y = static_cast<float>(i / 10) * 100;
    canvas.pieces.push_back(MakePiece({x, y, 100, 100}, frame));
    canvas.pieces.push_back(MakePiece({x + 10, y + 10, 80, 80}, icon));
    canvas.pieces.push_back(MakePiece({x + 20, y, 60, 20}, text));
  }
  CanvasBatches batches;
  batches.Add(canvas);
  ASSERT_EQ(batches.draws.size(), 3u);
  // A hundred frames with six indices each. Icons and texts form the other two draws.
  EXPECT_EQ(batches.draws[0].indexCount, 600u);
  EXPECT_EQ(batches.draws[2].Shader(), "Text");

  // The window covers all cells.
  canvas.pieces.push_back(MakePiece({0, 0, 1000, 1000}, frame));
  canvas.pieces.push_back(MakePiece({10, 10, 80, 80}, icon));
  batches.Clear();
  batches.Add(canvas);
  // The window's frame has the same texture as the first draw, but joining it would put it beneath
  // the icons and texts that it must cover. So the frame and its icon become two new draws after
  // the first three.
  ASSERT_EQ(batches.draws.size(), 5u);
  EXPECT_EQ(batches.draws[3].texture, frame.Get());
  EXPECT_EQ(batches.draws[3].indexCount, 6u);
}

}  // namespace
}  // namespace engine
