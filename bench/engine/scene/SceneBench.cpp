/*
 * Measures scene objects against plainer ways to do the same amount of work. Copies of a prototype
 * stand against parsing its text and against bare allocations, world matrices against products in
 * an array, and a frame of ticking components against the same frame with silent ones added. House
 * registers the component types and serves the text of the prototype; Forest builds the trees of
 * transforms. CreateObject is not told of an app, so each benchmark has its HeadlessApp in place
 * before it creates objects.
 */
#include <benchmark/benchmark.h>

#include "engine/math/Matrix.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

namespace {

class Door final : public Component {
 public:
  ENGINE_TYPE(Door)
  void OnUpdate() override { ++updates; }

  Ref<Transform> hinge;
  std::string sound = "door";
  Vec3 axis = Vec3::Up();
  float speed = 1;
  float limit = 90;
  // Not described below, so the text of a scene cannot set it.
  int updates = 0;
};
// The mark enters Door for the update step. The names with an underscore are the keys that
// HouseText writes, so both must change together.
void Door::Describe(TypeBuilder<Door>& t) {
  t.Base<Component>().Mark(Steps::kUpdate);
  t.Field("_hinge", &Door::hinge);
  t.Field("_sound", &Door::sound);
  t.Field("_axis", &Door::axis);
  t.Field("_speed", &Door::speed);
  t.Field("_limit", &Door::limit);
}

// A part of the scene that takes part in no step.
class Decal final : public Component {
 public:
  ENGINE_TYPE(Decal)
  int kind = 0;
};
// There is no Mark here, which is what makes a Decal silent in the Frame benchmark.
void Decal::Describe(TypeBuilder<Decal>& t) {
  t.Base<Component>();
  t.Field("_kind", &Decal::kind);
}

// --- Copying a prototype of 50 objects with 3 components each, against reading its text each time, and against bare
// components.

constexpr int kObjects = 50;
constexpr int kComponents = 3;

// Builds one House with the children d0 to d49, whose components each refer to their own object
// through "_hinge". The values differ from Door's defaults, so that reading them has something to
// change.
std::string HouseText() {
  std::string text = R"({"format": 1, "objects": [{"name": "House", "children": [)";
  for (int i = 0; i < kObjects; ++i) {
    // The comma goes before each entry but the first, as JSON allows none at the end.
    text += i ? ", " : "";
    text += R"({"name": "Door", "id": "d)" + std::to_string(i) + R"(", "components": [)";
    for (int k = 0; k < kComponents; ++k)
      text += std::string(k ? ", " : "") + R"({"type": "Door", "_hinge": {"ref": "d)" + std::to_string(i) +
              R"("}, "_sound": "creak", "_axis": [0, 0, 1], "_speed": 2, "_limit": 80})";
    text += "]}";
  }
  return text + "]}]}";
}

struct House {
  House() {
    // The types have to be known before the text is parsed, since it names "Door".
    TypeRegistry::Shared().Add<Door, Decal>();
    app.Assets().AddFile("House", HouseText());
  }
  HeadlessApp app;
};

void CopyPrototype(benchmark::State& state) {
  House house;
  const Template& prototype = house.app.LoadTemplate("House");
  SceneObject& street = CreateObject("Street");
  for (auto _ : state) {
    SceneObject* copy = Instantiate(prototype, &street);
    // Destroying is left out of the time, but must happen in each round: otherwise the street
    // would gain 50 more doors a round and later copies would meet a larger parent.
    state.PauseTiming();
    DestroyNow(copy);
    state.ResumeTiming();
  }
}
BENCHMARK(CopyPrototype);

void ParseEachTime(benchmark::State& state) {
  House house;
  for (auto _ : state) {
    // The step that releases the template is part of the time, as the next round could otherwise
    // find it still loaded and parse nothing.
    Load<Template>("House").Wait();
    house.app.Step();  // lets go of it
  }
}
BENCHMARK(ParseEachTime);

void BareComponents(benchmark::State& state) {
  std::vector<std::unique_ptr<Door>> doors;
  for (auto _ : state) {
    // Makes 50 * 3 = 150 components, as many as one copy of the house. The vector keeps its
    // capacity when cleared, so later rounds pay for the components alone.
    for (int i = 0; i < kObjects * kComponents; ++i) doors.push_back(std::make_unique<Door>());
    state.PauseTiming();
    doors.clear();
    state.ResumeTiming();
  }
}
BENCHMARK(BareComponents);

// --- World matrices of 100,000 transforms in trees of depth 10, against as many products of matrices in an array.

constexpr int kTransforms = 100'000;
constexpr int kDepth = 10;

// Builds 10,000 chains in which each node is the child of the one before; a null parent starts a
// new chain.
struct Forest {
  Forest() {
    for (int i = 0; i < kTransforms / kDepth; ++i) {
      SceneObject* object = nullptr;
      for (int depth = 0; depth < kDepth; ++depth) {
        object = &CreateObject("Node", object);
        object->GetTransform().SetLocalPose({0, 1, 0}, Quat::Euler(1, 2, 3));
        if (depth == 0) roots.push_back(&object->GetTransform());
        all.push_back(&object->GetTransform());
      }
    }
  }
  // The list holds parents before their children, so a node's parent has been read by the time its
  // own turn comes.
  void ReadAll() const {
    for (const Transform* transform : all) benchmark::DoNotOptimize(&transform->WorldMatrix());
  }

  HeadlessApp app;
  // These pointers own nothing; the scene's objects do.
  std::vector<Transform*> roots, all;
};

void DirtyMatrices(benchmark::State& state) {
  const Forest forest;
  for (auto _ : state) {
    // Moving 10,000 roots changes the world matrices of all 100,000 transforms, since the rest
    // hang below them.
    for (Transform* root : forest.roots) root->SetLocalPosition({1, 2, 3});
    forest.ReadAll();
  }
}
BENCHMARK(DirtyMatrices)->Unit(benchmark::kMicrosecond);

// Nothing moves between the rounds, so this shows the price of reading matrices that are up to
// date.
void CleanMatrices(benchmark::State& state) {
  const Forest forest;
  for (auto _ : state) forest.ReadAll();
}
BENCHMARK(CleanMatrices)->Unit(benchmark::kMicrosecond);

void PlainProducts(benchmark::State& state) {
  const std::vector<Mat4> a(kTransforms, ToMatrix({0, 1, 0}, Quat::Euler(1, 2, 3))), b = a;
  std::vector<Mat4> products(kTransforms);
  for (auto _ : state) {
    for (size_t i = 0; i < products.size(); ++i) products[i] = a[i] * b[i];
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainProducts)->Unit(benchmark::kMicrosecond);

// --- A frame of 100 ticking components, alone and among silent ones.

void Frame(benchmark::State& state) {
  HeadlessApp app;
  for (int i = 0; i < 100; ++i) CreateObject("Door").AddComponent<Door>();
  for (int i = 0; i < state.range(0); ++i) CreateObject("Decal").AddComponent<Decal>();
  // The first step takes in the new components outside the time.
  app.Step();
  for (auto _ : state) app.Step();
}
// The difference between the two arguments is what 20,000 silent components add to a frame.
BENCHMARK(Frame)->Arg(0)->Arg(20'000);

}  // namespace
}  // namespace engine
