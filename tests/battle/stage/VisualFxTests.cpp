/*
 * Checks how a limited number of pooled instances is shared out among more effects than can be
 * shown. Effects are spawned under handles, and a handle may have no instance for a while.
 * SparseTick hands the instances out again by the distance to the target, and Shown tells which
 * handles have one by listing their places.
 */
#include "battle/stage/Register.h"
#include "battle/stage/effects/VisualFxManager.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"

namespace battle {
namespace {

class VisualFxTest : public testing::Test {
 protected:
  VisualFxTest() {
    RegisterStageTypes(engine::TypeRegistry::Shared());
    AddEffect("Glow", R"({"type": "PoolableObjectConfiguration", "_poolSize": 2},
      {"type": "VisualFxObjectConfiguration", "_enableDrawNearest": true, "_priorityForObjectsInFront": true})");
    AddEffect("Flash", R"({"type": "PoolableObjectConfiguration", "_poolSize": 1})");
    manager.SetTarget(std::make_shared<SceneObjectPositionProvider>(target));
  }
  void AddEffect(const std::string& name, const std::string& components) {
    app.Assets().AddFile(name, R"({"format": 1, "objects": [{"name": "Effect", "components": [)" + components + "]}]}");
    // The preparation is a task that goes on while the app steps, so the effect is spawned only
    // after it has finished.
    const engine::Task<bool> preparation = manager.Prepare(name, {});
    while (!preparation.IsFinished()) app.Step();
  }
  // The places of the visible effects.
  std::string Shown(const std::vector<core::Handle>& effects) {
    std::string places;
    // The order is that of the handles, not of the distance, and handles without an instance are
    // left out.
    for (const core::Handle handle : effects)
      if (const engine::SceneObject* instance = manager.FindInstance(handle))
        places += std::to_string(static_cast<int>(instance->Position().z)) + " ";
    return places;
  }

  engine::HeadlessApp app;
  engine::SceneObject& target = engine::CreateObject("Player");
  ObjectsPool pool;
  // The manager uses the pool, so it is declared after it and destroyed before it.
  VisualFxManager manager{pool};
};

}  // namespace

TEST_F(VisualFxTest, TheNearestEffectsAreShown) {
  engine::SceneObject& cart = engine::CreateObject("Cart");
  cart.GetTransform().SetPosition({0, 0, 2});
  std::vector<core::Handle> effects;
  for (const float z : {9, 7, 5, -3}) effects.push_back(manager.Spawn("Glow", {{0, 0, z}, {}}));
  // The pose is relative to the cart, so this effect is at 2 + 4 = 6.
  effects.push_back(manager.Spawn("Glow", cart, {{0, 0, 4}, {}}));
  EXPECT_EQ(Shown(effects), "9 7 ");
  // The effect at -3 is only 3 away but behind the player, so 5 and 6 win the two instances.
  manager.SparseTick(0);
  EXPECT_EQ(Shown(effects), "5 6 ") << "effects behind the player come last";
  // From -4 the effect at -3 is in front and 1 away, the one at 5 is 9 away and the cart's is 10
  // away, so the cart's loses its instance.
  target.GetTransform().SetPosition({0, 0, -4});
  manager.SparseTick(0);
  EXPECT_EQ(Shown(effects), "5 -3 ");
  manager.Destroy(effects[3]);
  manager.SparseTick(0);
  EXPECT_EQ(Shown(effects), "5 ") << "free instances are kept for new effects";
  // The new effect is 24 away and the cart's is 10 away, so after the tick the cart's is the one
  // that is shown.
  effects.push_back(manager.Spawn("Glow", {{0, 0, 20}, {}}));
  manager.SparseTick(0);
  EXPECT_EQ(Shown(effects), "5 6 ");
}

TEST_F(VisualFxTest, InstancesBelongToOneEffect) {
  const core::Handle first = manager.Spawn("Flash", {{0, 0, 1}, {}});
  const core::Handle second = manager.Spawn("Flash", {{0, 0, 2}, {}});
  // The single instance shows the second effect, and the end of the first must not take it away.
  manager.Destroy(first);
  EXPECT_EQ(Shown({first, second}), "2 ");
  ObjectsPool::DestroyObject(*manager.FindInstance(second));  // as when an effect ends by itself
  const core::Handle third = manager.Spawn("Flash", {{0, 0, 3}, {}});
  // The second effect has already lost its instance, so its old handle must not end the third.
  manager.Destroy(second);
  EXPECT_EQ(Shown({second, third}), "3 ");
  EXPECT_EQ(manager.Spawn("Unknown", engine::Pose()), core::Handle::Null);
}

}  // namespace battle
