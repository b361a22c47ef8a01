// preview FILE [OUT.png] [--size WxH] [--at SECONDS] [--above X,Z,WIDTH,DEPTH]: draws a scene, template or screen of
// the content without a window, as it looks after that time; without OUT.png shows it in a window until that is closed.
// Files without a camera are shown whole, from in front. --above draws that part of the ground as a map, with north up.

#include <cmath>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <numbers>
#include <string>

#include <stb/stb_image_write.h>

#include "app/Stage.h"
#include "app/Types.h"
#include "engine/assets/AssetService.h"
#include "engine/backend/Backend.h"
#include "engine/backend/gles/GlesRenderer.h"
#include "engine/backend/gles/OffscreenSurface.h"
#include "engine/files/Files.h"
#include "engine/input/Devices.h"
#include "engine/math/Vector.h"
#include "engine/process/Process.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/NullRenderer.h"
#include "engine/render/RenderLists.h"
#include "engine/render/Renderer.h"
#include "engine/types/TypeRegistry.h"

namespace {

using namespace engine;

struct Options {
  std::string file;
  std::string out;
  int width = 1280;
  int height = 720;
  double at = 0;
  // Its y and height run along z on the ground.
  Rect above;  // in metres; empty for the usual view
};

// Names and options may come in any order. False means that the usage should be shown.
bool Read(int argc, char** argv, Options& options) {
  std::vector<std::string> names;
  for (int i = 1; i < argc; ++i) {
    const std::string word = argv[i];
    // An option at the very end gets an empty value, which sscanf can't read, so it is refused
    // like a wrong one.
    const char* value = i + 1 < argc ? argv[i + 1] : "";
    if (word == "--size") {
      if (std::sscanf(value, "%dx%d", &options.width, &options.height) != 2) return false;
      ++i;
    } else if (word == "--at") {
      if (std::sscanf(value, "%lf", &options.at) != 1) return false;
      ++i;
    } else if (word == "--above") {
      Rect& area = options.above;
      if (std::sscanf(value, "%f,%f,%f,%f", &area.x, &area.y, &area.width, &area.height) != 4) return false;
      ++i;
    } else {
      names.push_back(word);
    }
  }
  if (names.empty() || names.size() > 2 || options.width < 1 || options.height < 1 || options.at < 0) return false;
  options.file = names[0];
  if (names.size() == 2) options.out = names[1];
  return true;
}

// The address of a file: its path within the content.
std::string AddressOf(const std::string& file) {
  // Content/Menus/Main.json becomes Menus/Main.json if Content is the packaged folder. What
  // doesn't exist on disk or lies outside that folder is passed on as it was typed, so an address
  // works too.
  const std::filesystem::path path = std::filesystem::relative(file, PackagedFolder());
  return std::filesystem::exists(file) && *path.begin() != ".." ? path.generic_string() : file;
}

void AddCamera() {
  constexpr Vec3 kFrom = {-0.45f, 0.35f, 1};
  Aabb bounds;
  bool isEmpty = true;
  for (const Renderer* renderer : RenderLists::Get().Renderers()) {
    const Aabb part = renderer->WorldBounds();
    // The first renderer starts the box, so that the empty one at the origin isn't joined to it.
    bounds = isEmpty ? part : Aabb{Min(bounds.min, part.min), Max(bounds.max, part.max)};
    isEmpty = false;
  }
  SceneObject& object = CreateObject("Preview camera");
  object.SetTag("MainCamera");
  auto& camera = object.AddComponent<Camera>();
  // The diagonal of everything, so the camera stands further away from larger things: a size of
  // (3, 4, 0) gives 5 metres and a near plane at 0.05. The least distance keeps both above zero
  // when there is nothing to measure.
  const float distance = std::max(Length(bounds.Size()), 0.1f);
  object.GetTransform().SetPose(bounds.Center() + Normalize(kFrom) * distance, Quat::LookRotation(-kFrom));
  camera.SetNear(distance / 100);
  // A file with lights of its own keeps its look.
  if (!RenderLists::Get().lights.empty()) return;
  SceneObject& light = CreateObject("Preview light");
  light.GetTransform().SetRotation(Quat::Euler(50, 190, 0));
  light.AddComponent<Light>().SetCastsShadows(true);
}

// So far up that walls don't hide the ground behind them.
void LookFromAbove(const Rect& area) {
  constexpr float kHeight = 1000;
  // A copy, so that the loop doesn't depend on whether switching a camera off changes the list.
  const std::vector<Camera*> others = RenderLists::Get().cameras;
  for (Camera* camera : others) camera->SetEnabled(false);
  // From this height, fog would cover the ground.
  Environment::Get().hasFog = false;
  SceneObject& object = CreateObject("Map camera");
  object.SetTag("MainCamera");
  object.GetTransform().SetPose({area.Center().x, kHeight, area.Center().y}, Quat::Euler(90, 0, 0));
  auto& camera = object.AddComponent<Camera>();
  // The ground at height 0 lies between the planes, at 1000 of 500 to 2000 metres. What rises
  // above 500 metres is cut off.
  camera.SetNear(kHeight / 2);
  camera.SetFar(kHeight * 2);
  // The angle that takes in the depth of the area from this height: 100 metres give 2 * atan(50 /
  // 1000), about 5.7 degrees. The visible width follows from the shape of the picture, so the
  // area's own width only helps to find the middle.
  camera.SetFieldOfView(2 * std::atan(area.height / 2 / kHeight) * 180 / std::numbers::pi_v<float>);
}

// Lets the time until the first picture pass, without drawing.
void PassTime(FrameHost& frames, const Options& options) {
  NullRenderer none;
  none.SetScreenSize(options.width, options.height);
  constexpr double kFrame = 1.0 / 60;
  // The last step is cut short to end exactly at the wanted time: 0.02 seconds are one step of
  // 0.0167 and one of 0.0033.
  for (double time = 0; time < options.at; time += kFrame) frames.Step(std::min(kFrame, options.at - time));
}

// False when there is nothing to be seen.
bool Load(FrameHost& frames, const std::string& file) {
  // Loading goes on within the frames. They last no time, so that --at counts from the finished
  // scene.
  const SceneLoad load = LoadScene(AddressOf(file), SceneMode::Single);
  while (!load.IsDone()) frames.Step(0);
  if (load.HasFailed()) return false;
  if (RenderLists::Get().cameras.empty()) AddCamera();
  return true;
}

// Size, time and map area have no effect here. The asset kinds must be known before Load asks for
// the file.
int ShowInWindow(const Options& options) {
  FrameHost frames;
  const std::unique_ptr<Backend> backend = Backend::Start(frames, options.file);
  if (!backend->HasWindow()) return 1;
  AssetService assets(Catalog::OfFolder(PackagedFolder()));
  app::AddAssetKinds(assets);
  const app::Stage stage(frames);
  if (!Load(frames, options.file)) return 1;
  frames.Run(Process::IsQuitting);
  return 0;
}

int Draw(const Options& options) {
  FrameHost frames;
  auto surface = std::make_unique<OffscreenSurface>(options.width, options.height);
  // The renderer takes over the surface, but its pixels are needed later. This reference holds as
  // long as the renderer lives.
  const OffscreenSurface& screen = *surface;
  GlesRenderer renderer(std::move(surface));
  renderer.SetLevel(renderer.QualityLevels().size() - 1);
  AssetService assets(Catalog::OfFolder(PackagedFolder()));
  app::AddAssetKinds(assets);
  const InputDevices devices(frames);
  const app::Stage stage(frames);
  if (!Load(frames, options.file)) return 1;
  PassTime(frames, options);
  // After the time has passed, so that cameras which appeared meanwhile are switched off too.
  if (options.above.height > 0) LookFromAbove(options.above);
  // Draws the picture without letting more time pass.
  frames.Step(0);

  std::vector<uint8_t> pixels = screen.ReadPixels();
  for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;  // a screen has no opacity
  // The pixels start with the lowest row, a PNG with the upper one.
  stbi_flip_vertically_on_write(1);
  if (stbi_write_png(options.out.c_str(), options.width, options.height, 4, pixels.data(), options.width * 4)) return 0;
  std::fprintf(stderr, "Can't write %s\n", options.out.c_str());
  return 1;
}

}  // namespace

// Returns 2 for a wrong command line, 1 when loading or writing fails, and 0 otherwise.
int main(int argc, char** argv) {
  Options options;
  if (!Read(argc, argv, options)) {
    std::fputs("preview FILE [OUT.png] [--size WxH] [--at SECONDS] [--above X,Z,WIDTH,DEPTH]\n", stderr);
    return 2;
  }
  try {
    // Must come before anything is loaded, since files name their types.
    app::RegisterTypes(TypeRegistry::Shared());
    return options.out.empty() ? ShowInWindow(options) : Draw(options);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
