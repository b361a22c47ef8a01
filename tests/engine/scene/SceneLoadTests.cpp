/*
 * Checks how scenes replace each other: a held load, an additive one beside it, objects kept
 * across loads, and a load that fails. The tests step the app and compare the names of all root
 * objects, in their order.
 */
#include "engine/scene/Scenes.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"

namespace engine {
namespace {

struct SceneLoadTest : testing::Test {
  SceneLoadTest() {
    // Each scene has a root with its own name and one named "Sun", so Names shows whose roots are
    // there.
    for (std::string name : {"Harbour", "Lobby", "Lights"})
      app.Assets().AddFile("Maps/" + name + ".scene",
                           R"({"format": 1, "objects": [{"name": ")" + name + R"("}, {"name": "Sun"}]})");
  }

  std::string Names() {
    std::string names;
    for (const SceneObject* root : AllRoots()) names.append(names.empty() ? "" : " ") += root->Name();
    return names;
  }

  HeadlessApp app;
};

TEST_F(SceneLoadTest, HeldLoadWaitsAtNineTenths) {
  LoadScene("Maps/Lobby.scene", SceneMode::Single);
  app.Step();
  SceneObject& music = CreateObject("Music");
  KeepAcrossLoads(music);
  // The last argument holds the load back before activation, and a hundred steps don't get it past
  // 0.9. The additive load started after it still finishes.
  SceneLoad load = LoadScene("Maps/Harbour.scene", SceneMode::Single, true);
  const SceneLoad lights = LoadScene("Maps/Lights.scene", SceneMode::Additive);
  for (int i = 0; i < 100; ++i) app.Step();
  EXPECT_EQ(load.Progress(), 0.9f);
  EXPECT_TRUE(lights.IsDone());
  EXPECT_EQ(Names(), "Lobby Sun Lights Sun Music");
  EXPECT_EQ(ActiveScene().Name(), "Lobby");

  // This only gives permission. The scenes are swapped in the next step.
  load.AllowActivation();
  EXPECT_EQ(Names(), "Lobby Sun Lights Sun Music");
  app.Step();
  // A single load removes the additive scene as well, and only the kept object survives.
  EXPECT_EQ(Names(), "Harbour Sun Music");
  EXPECT_EQ(load.Progress(), 1);
  EXPECT_EQ(ActiveScene().Path(), "Maps/Harbour.scene");
  EXPECT_EQ(FrameClock::Get().SinceSceneLoad(), 0);
}

TEST_F(SceneLoadTest, MissingSceneUnloadsNothing) {
  CreateObject("Old");
  LogCapture log;
  const SceneLoad load = LoadScene("Maps/Nowhere.scene", SceneMode::Single);
  app.Step();
  EXPECT_TRUE(load.HasFailed());
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
  EXPECT_EQ(Names(), "Old");
}

}  // namespace
}  // namespace engine
