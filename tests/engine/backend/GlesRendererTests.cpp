/*
 * Draws small scenes with the real GLES renderer into an offscreen surface and checks single
 * pixels. The fixture's camera and the cubes from AddCube() are drawn by app.Step(), or by
 * camera.Render() for a disabled camera, and the pixels are then read back. Plain, unlit colors
 * make exact comparisons possible. The last test uses a surface of its own that can pretend to be
 * hidden.
 */
#include "engine/backend/gles/GlesRenderer.h"
#include "engine/backend/gles/OffscreenSurface.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasPicture.h"
#include "engine/render/Renderers.h"
#include "engine/scenetest/HeadlessApp.h"

namespace engine {
namespace {

constexpr Color32 kRed = {255, 0, 0, 255}, kGreen = {0, 255, 0, 255}, kBlue = {0, 0, 255, 255};

// Compares pictures pixel by pixel, on any OpenGL ES that the machine has.
class GlesRendererTest : public testing::Test {
 protected:
  static Color32 PixelOf(const std::vector<uint8_t>& pixels, int width, int x, int y) {
    // Pixels lie row by row with 4 bytes each: at a width of 64, the pixel (32, 32) starts at byte
    // (32 * 64 + 32) * 4 = 8320.
    const uint8_t* p = pixels.data() + static_cast<size_t>(y * width + x) * 4;
    return {p[0], p[1], p[2], p[3]};
  }
  Color32 OnScreen(int x, int y) const { return PixelOf(screen.ReadPixels(), screen.Width(), x, y); }

  MeshRenderer& AddCube(Vec3 position, const Color& color) {
    AssetHandle<Mesh> box = Load<Mesh>("Builtin/Box");
    box.Wait();
    auto& cube = CreateObject("Cube").AddComponent<MeshRenderer>();
    cube.SetMesh(box.Result());
    // Without light the cube shows exactly its material's color, so pixels can be compared for
    // equality.
    cube.GetMaterial().SetShader("Unlit");
    cube.GetMaterial().SetColor(PropertyId("_Color"), color);
    cube.GetTransform().SetPosition(position);
    return cube;
  }

  HeadlessApp app;
  std::unique_ptr<OffscreenSurface> surface = std::make_unique<OffscreenSurface>(64, 64);
  // Taken before the renderer moves the pointer away: surface is empty afterwards, while this
  // reference stays good as long as the renderer owns the object. The order of these fields
  // therefore matters.
  const OffscreenSurface& screen = *surface;
  GlesRenderer renderer{std::move(surface)};
  Camera& camera = CreateObject("Camera").AddComponent<Camera>();
};

TEST_F(GlesRendererTest, DisabledCameraDrawsAnIcon) {
  AddCube({0, 0, 4}, {1, 0, 0, 1});
  const auto target = std::make_shared<RenderTexture>(512, 512);
  camera.SetTarget(AssetRef<RenderTexture>(target));
  camera.SetClearMode(CameraClear::Color);
  camera.SetClearColor({0, 0, 1, 1});
  // A disabled camera takes no part in the frames and draws only when Render() is called.
  camera.SetEnabled(false);
  camera.Render();
  Texture icon(496, 238);
  // The cut lies in the middle of the 512 by 512 target: 8 + 496 + 8 and 137 + 238 + 137 both give
  // 512. Its centre therefore shows the cube and its corner the clear color.
  CopyRect(*target, {8, 137, 496, 238}, icon);
  const std::vector<uint8_t> pixels = ReadPixels(icon);
  ASSERT_EQ(pixels.size(), 496u * 238 * 4);
  EXPECT_EQ(PixelOf(pixels, 496, 248, 119), kRed);
  EXPECT_EQ(PixelOf(pixels, 496, 0, 0), kBlue);
}

TEST_F(GlesRendererTest, NearerSurfacesCover) {
  AddCube({0, 0, 4}, {1, 0, 0, 1});
  // Added later, farther away and much wider, so it must show beside the red cube but not over it.
  AddCube({0, 0, 8}, {0, 1, 0, 1}).GetTransform().SetLocalScale({20, 2, 1});
  app.Step();
  EXPECT_EQ(OnScreen(32, 32), kRed);
  EXPECT_EQ(OnScreen(4, 32), kGreen);
  // The picture looks the same at half the resolution.
  renderer.Quality().renderScale = 0.5f;
  app.Step();
  EXPECT_EQ(OnScreen(32, 32), kRed);
  EXPECT_EQ(OnScreen(4, 32), kGreen);
}

TEST_F(GlesRendererTest, CanvasesShowColorsAsWritten) {
  // The texture has a red and a transparent black pixel, side by side.
  const auto texture = std::make_shared<Texture>(2, 1);
  // Without smoothing the two pixels don't blend into each other, so each half of the picture has
  // one pure color.
  texture->SetSmooth(false);
  texture->Write(0, 0, 2, 1, std::array<uint8_t, 8>{255, 0, 0, 255, 0, 0, 0, 0});
  const auto piece = std::make_shared<CanvasPiece>();
  // Uneven values in the three channels would show a change of brightness or a color conversion,
  // which pure red or blue could hide.
  const Color32 color = ToColor32(*Color::Parse("#C8473C"));
  piece->vertices = {
      {{0, 0, 0}, {}, color}, {{0, 32, 0}, {}, color}, {{32, 32, 0}, {}, color}, {{32, 0, 0}, {}, color}};
  // Two triangles that share the diagonal from corner 0 to corner 2.
  piece->indices = {0, 1, 2, 0, 2, 3};
  piece->isMasked = true;
  // Only the lower half of y, 0 to 16, is let through, so the square shows at y = 5 and not at y =
  // 20.
  piece->mask = {0, 0, 32, 16};
  // Copied before the changes, so the first piece keeps its own corners, color and mask.
  const auto picture = std::make_shared<CanvasPiece>(*piece);
  picture->texture = AssetRef<Texture>(texture);
  picture->isMasked = false;
  const Vec2 uvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  for (size_t i = 0; i < 4; ++i) {
    // Moves the copy to 32 to 64 on both axes, clear of the first square.
    picture->vertices[i].position += {32, 32, 0};
    picture->vertices[i].uv = uvs[i];
    picture->vertices[i].color = {};
  }
  CanvasPicture canvas;
  canvas.pieces = {piece, picture};
  camera.SetClearMode(CameraClear::Color);
  camera.SetClearColor({0, 0, 1, 1});
  app.Step();
  EXPECT_EQ(OnScreen(5, 5), color);
  EXPECT_EQ(OnScreen(5, 20), kBlue);  // the mask hides the picture here
  EXPECT_EQ(OnScreen(36, 40), kRed);
  // x = 60 falls in the second half of the texture, whose pixel is transparent, so the clear color
  // shows through. x = 36 falls in the red half.
  EXPECT_EQ(OnScreen(60, 40), kBlue);
}

// A minimized window.
class HiddenSurface final : public IGlesSurface {
 public:
  int Width() const override { return screen.Width(); }
  int Height() const override { return screen.Height(); }
  uint32_t Framebuffer() const override { return screen.Framebuffer(); }
  bool IsVisible() const override { return isVisible; }
  // Counts the finished frames that the renderer wants to present.
  void Show() override { ++frames; }
  void SetVerticalSync(bool) override {}
  void SetWindowMode(WindowMode) override {}

  OffscreenSurface screen{8, 8};
  bool isVisible = false;
  int frames = 0;
};

TEST(GlesRenderer, DrawsNothingWhileTheWindowIsMinimized) {
  HeadlessApp app;
  auto owned = std::make_unique<HiddenSurface>();
  // Taken before the move: the renderer owns the surface from then on, and the test still needs to
  // reach it.
  HiddenSurface& surface = *owned;
  const GlesRenderer renderer(std::move(owned));
  auto& camera = CreateObject("Camera").AddComponent<Camera>();
  camera.SetClearMode(CameraClear::Color);
  camera.SetClearColor({0, 0, 1, 1});
  const std::vector<uint8_t> before = surface.screen.ReadPixels();
  app.Step();
  EXPECT_EQ(surface.frames, 0);
  // Not presenting is not enough: the hidden surface must not have been drawn to either.
  EXPECT_EQ(surface.screen.ReadPixels(), before);
  surface.isVisible = true;
  app.Step();
  EXPECT_EQ(surface.frames, 1);
  EXPECT_NE(surface.screen.ReadPixels(), before);
}

}  // namespace
}  // namespace engine
