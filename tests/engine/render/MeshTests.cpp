/*
 * Checks meshes and sprites as they come out of the asset loader: the winding of built-in shapes,
 * the mesh file format, the bounds of skinned meshes and the parts of an atlas. A mesh file keeps
 * its bounds and bones when nothing draws, but its vertices are loaded only while a drawing
 * renderer exists. Tests that need a file write it into the app's assets first and load it with
 * LoadNow.
 */
#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/render/Renderers.h"
#include "engine/render/Sprite.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/serial/Bytes.h"

namespace engine {
namespace {

// Blocks until the asset is loaded. The result is empty if loading failed, which the tests of
// broken files and missing sprites rely on.
template <class T>
AssetRef<T> LoadNow(std::string_view address) {
  AssetHandle<T> handle = Load<T>(address);
  handle.Wait();
  return handle.Result();
}

std::string TextOf(const ByteWriter& w) {
  return std::string(w.Bytes().begin(), w.Bytes().end());
}

TEST(Mesh, BuiltInShapesFaceOutwards) {
  const HeadlessApp app;
  const std::pair<const char*, Vec3> shapes[] = {{"Builtin/Box", {1, 1, 1}},
                                                 {"Builtin/Sphere", {1, 1, 1}},
                                                 {"Builtin/Capsule", {1, 2, 1}},
                                                 {"Builtin/Cylinder", {1, 2, 1}},
                                                 {"Builtin/Plane", {10, 0, 10}}};
  for (const auto& [address, size] : shapes) {
    SCOPED_TRACE(address);
    const AssetRef<Mesh> mesh = LoadNow<Mesh>(address);
    ASSERT_TRUE(mesh);
    EXPECT_LT(Distance(mesh->Bounds().Size(), size), 0.001f);
    const auto& vertices = mesh->Vertices();
    for (size_t i = 0; i < mesh->Indices().size(); i += 3) {
      const MeshVertex &a = vertices[mesh->Indices()[i]], &b = vertices[mesh->Indices()[i + 1]],
                       &c = vertices[mesh->Indices()[i + 2]];
      // The cross product of two edges points to the side from which the corners run in the
      // expected order. It must agree with the vertex normal, or the face would be turned inwards.
      const Vec3 side = Cross(b.position - a.position, c.position - a.position);
      if (Length(side) < 1e-5f) continue;  // triangles at the poles of a sphere have no area
      EXPECT_GT(Dot(side, a.normal), 0);
    }
  }
}

// A bar with two bones, the upper bone 1 m above the lower.
Mesh& MakeBar(Mesh& mesh) {
  const auto vertex = [](float x, float y, uint8_t bone) {
    return MeshVertex{.position = {x, y, 0}, .bones = {bone}, .weights = {255}};
  };
  mesh.Set({vertex(0, 0, 0), vertex(0, 1, 0), vertex(1, 1, 1), vertex(1, 2, 1)}, {0, 1, 2, 2, 1, 3});
  // A bone has a name, a matrix from mesh space to its own space, and a box in its own space. The
  // matrix of High moves points down by 1, so its vertices at y = 1 and y = 2 lie at 0 and 1 in
  // its box.
  mesh.SetBones({{"Low", {}, {{0, 0, 0}, {0, 1, 0}}}, {"High", ToMatrix({0, -1, 0}, {}), {{1, 0, 0}, {1, 1, 0}}}});
  return mesh;
}

TEST(Mesh, FilesTellBoundsAndBonesWithoutPicture) {
  HeadlessApp app;
  Mesh bar;
  ByteWriter w;
  MakeBar(bar).Write(w);
  app.Assets().AddFile("Bar.mesh", TextOf(w));
  const AssetRef<Mesh> headless = LoadNow<Mesh>("Bar.mesh");
  EXPECT_EQ(headless->Bounds(), bar.Bounds());
  EXPECT_EQ(headless->Bones()[1].name, "High");
  EXPECT_TRUE(headless->Vertices().empty());

  // From here on a drawing renderer exists, so the same bytes under a new address yield their four
  // vertices.
  const NullRenderer drawing(true);
  app.Assets().AddFile("Seen.mesh", TextOf(w));
  EXPECT_EQ(LoadNow<Mesh>("Seen.mesh")->Vertices().size(), 4u);
  // Loading must refuse a file that is cut off, and a file with an index out of range.
  std::string broken = TextOf(w);
  app.Assets().AddFile("Cut.mesh", broken.substr(0, broken.size() - 1));
  // The bar has four vertices, so an index of 99 points beyond them. The file that is cut off was
  // taken from the text before this change.
  broken[broken.size() - 4] = 99;
  app.Assets().AddFile("Wild.mesh", broken);
  EXPECT_FALSE(LoadNow<Mesh>("Cut.mesh"));
  EXPECT_FALSE(LoadNow<Mesh>("Wild.mesh"));
}

TEST(Mesh, SkinnedBoundsFollowTheBones) {
  const HeadlessApp app;
  const auto mesh = std::make_shared<Mesh>();
  MakeBar(*mesh);
  SceneObject& figure = CreateObject("Figure");
  // The objects bear the names of the mesh's bones. The test sets no other link between them and
  // the skin.
  SceneObject& low = CreateObject("Low", &figure);
  SceneObject& high = CreateObject("High", &low);
  high.GetTransform().SetLocalPosition({0, 1, 0});
  auto& skin = CreateObject("Skin", &figure).AddComponent<SkinnedMeshRenderer>();
  skin.SetMesh(AssetRef<Mesh>(mesh));
  figure.GetTransform().SetPosition({10, 0, 0});
  EXPECT_EQ(skin.WorldBounds(), (Aabb{{10, 0, 0}, {11, 2, 0}}));
  high.GetTransform().SetLocalPosition({0, 6, 0});
  // By default the bounds are those of the mesh, moved along with the figure, so a bone that moves
  // does not change them.
  EXPECT_EQ(skin.WorldBounds(), (Aabb{{10, 0, 0}, {11, 2, 0}}));
  skin.SetUpdateWhenOffScreen(true);
  // Now the boxes of the bones count: High stands at y = 6 and its box is 1 high, which gives 7 at
  // the top.
  EXPECT_EQ(skin.WorldBounds(), (Aabb{{10, 0, 0}, {11, 7, 0}}));
}

// Servers load no vertices for drawing, but need the right size.
TEST(Mesh, PackagedFigureHasBoundsWithoutPicture) {
  HeadlessApp app;
  SceneObject* figure = Instantiate(app.LoadTemplate("Characters/Humanoid"));
  auto* skin = figure->FindBelow<SkinnedMeshRenderer>();
  EXPECT_TRUE(skin->GetMesh()->Vertices().empty());
  // There are no vertices to measure here, so the size must come from the bones and their boxes.
  skin->SetUpdateWhenOffScreen(true);
  EXPECT_NEAR(skin->WorldBounds().Size().y, 1.755f, 0.01f);
  EXPECT_FALSE(IRenderer::IsAnyDrawing());
}

TEST(Sprite, NamesAPartOfAnAtlas) {
  HeadlessApp app;
  app.Assets().AddFile("Icons", R"({ "format": 1, "type": "SpriteAtlas", "texture": {"asset": "Target"},
      "sprites": [ {"name": "Ammo", "rect": [64, 0, 32, 16]} ] })");
  app.Assets().AddFile("Target", R"({"format": 1, "width": 128, "height": 64})");
  const AssetRef<Sprite> ammo = LoadNow<Sprite>("Icons[Ammo]");
  ASSERT_TRUE(ammo);
  // The rectangle in pixels is divided by the texture's size: 64 / 128 = 0.5, 32 / 128 = 0.25 and
  // 16 / 64 = 0.25.
  EXPECT_EQ(ammo->TextureRect(), (Rect{0.5f, 0, 0.25f, 0.25f}));
  // A texture can be loaded as a sprite without an atlas, and then covers the whole picture.
  EXPECT_EQ(LoadNow<Sprite>("Target")->PixelRect(), (Rect{0, 0, 128, 64}));
  EXPECT_FALSE(LoadNow<Sprite>("Icons[Gun]"));
}

}  // namespace
}  // namespace engine
