/*
 * Writes a clip, a controller and a figure as JSON, loads 32 figures in a headless app and times
 * one Evaluate of each per iteration. The assets refer to each other by name: the figure to
 * Controller, its layers to Clip, and the clip's targets to the bones, Bone0 to Bone59, so a
 * change of name must be made on both sides. BareInterpolation is the yardstick, with one pose per
 * figure, bone and layer.
 */
#include <benchmark/benchmark.h>

#include "engine/anim/Animator.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scenetest/HeadlessApp.h"

namespace engine {

namespace {

// 32 figures of 60 bones, which three layers pose, against interpolating as many poses in a bare loop.

constexpr int kFigures = 32;
// Must be a multiple of six: FigureText closes its brackets only at every sixth bone.
constexpr int kBones = 60;
constexpr int kLayers = 3;
constexpr int kKeys = 16;

// Gives each bone a position and a rotation track. Key 3, for example, is at 3 / 16 = 0.1875 with
// a height of 0.13 and a turn of 15 about x.
std::string ClipText() {
  std::string text = R"({"format": 1, "type": "Clip", "wrap": "Loop", "poses": [)";
  for (int bone = 0; bone < kBones; ++bone) {
    std::string positions, rotations;
    for (int key = 0; key < kKeys; ++key) {
      // Leaves its bracket open; each track adds its own value and closes it.
      const std::string start = std::string(key ? ", " : "") + "[" + std::to_string(key / 16.0);
      positions += start + ", [0, " + std::to_string(0.1 + key * 0.01) + ", 0]]";
      rotations += start + ", [" + std::to_string(key * 5) + ", 0, 10]]";
    }
    text += std::string(bone ? ", " : "") + R"({"target": "Bone)" + std::to_string(bone) + R"(", "position": [)" +
            positions + R"(], "rotation": [)" + rotations + "]}";
  }
  return text + "]}";
}

// Bones nest in chains of six. Bone0 to Bone4 each open an object and its children; Bone5 opens
// only an object, then closes itself and the five above it. A comma follows each tip but the last.
std::string FigureText() {
  std::string bones, ends;
  for (int bone = 0; bone < kBones; ++bone) {
    bones += R"({"name": "Bone)" + std::to_string(bone) + '"';
    const bool isTip = bone % 6 == 5;  // ten limbs
    if (!isTip) bones += R"(, "children": [)";
    if (isTip) bones += "}]}]}]}]}]}" + std::string(bone + 1 < kBones ? ", " : "");
  }
  return R"({"format": 1, "objects": [{"components": [{"type": "Animator", "controller": {"asset": "Controller"}}],
    "children": [)" +
         bones + "]}]}";
}

void Animators(benchmark::State& state) {
  HeadlessApp app;
  app.Assets().AddFile("Clip", ClipText());
  std::string layers;
  for (int layer = 0; layer < kLayers; ++layer)
    layers += std::string(layer ? ", " : "") + R"({"weight": 0.7, "states": [{"name": "A", "clip": "Clip"}]})";
  app.Assets().AddFile("Controller", R"({"format": 1, "type": "AnimatorController", "layers": [)" + layers + "]}");
  app.Assets().AddFile("Figure", FigureText());
  std::vector<Animator*> animators;
  for (int i = 0; i < kFigures; ++i) animators.push_back(Instantiate(app.LoadTemplate("Figure"))->Find<Animator>());
  for (auto _ : state)
    for (Animator* animator : animators) animator->Evaluate(0.016f);
}
BENCHMARK(Animators)->Unit(benchmark::kMicrosecond);

void BareInterpolation(benchmark::State& state) {
  // 32 * 60 * 3 = 5,760 poses.
  constexpr int kPoses = kFigures * kBones * kLayers;
  const std::vector<Pose> from(kPoses, Pose{{0, 1, 0}, Quat::Euler(5, 0, 10)});
  const std::vector<Pose> to(kPoses, Pose{{0, 2, 0}, Quat::Euler(10, 0, 10)});
  std::vector<Pose> between(kPoses);
  for (auto _ : state) {
    for (size_t i = 0; i < kPoses; ++i)
      between[i] = {Lerp(from[i].position, to[i].position, 0.3f), Slerp(from[i].rotation, to[i].rotation, 0.3f)};
    benchmark::ClobberMemory();
  }
}
BENCHMARK(BareInterpolation)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
