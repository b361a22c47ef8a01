/*
 * Checks switching between scenes: through a loading scene or directly, with additional scenes,
 * and after failures. The scenes are empty JSON files described by one container asset, which has
 * to be loaded before any switch. Time is stepped by hand and loads can be held back, so the tests
 * can measure how long a switch takes and what is shown meanwhile.
 */
#include <gtest/gtest.h>

#include "battle/client/Register.h"
#include "battle/client/loading/SceneManager.h"
#include "engine/base/Error.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

namespace {

class SceneManagerTest : public testing::Test {
 protected:
  SceneManagerTest() {
    RegisterClientTypes(engine::TypeRegistry::Shared());
    // "Broken" is missing here but described below, so it is a known scene whose file can't be
    // loaded.
    for (const char* name : {"Waiting", "Plain", "Rich", "Extra", "Server"})
      app.Assets().AddFile(std::string("Scenes/") + name + ".scene", R"({"format": 1, "objects": [{"name": "Root"}]})");
    app.Assets().AddFile("Scenes", R"({"format": 1, "type": "SceneDescriptionsContainer", "_descriptions": [
        {"Id": 1, "Name": "Waiting", "Type": "Loading", "MainScene": {"Name": "Scenes/Waiting.scene"}},
        {"Id": 2, "Name": "Plain", "Type": "Lobby", "MainScene": {"Name": "Scenes/Plain.scene"}},
        {"Id": 3, "Name": "Broken", "Type": "Map", "MainScene": {"Name": "Scenes/Broken.scene"}},
        {"Id": 4, "Name": "Rich", "Type": "Map", "MainScene": {"Name": "Scenes/Rich.scene"}, "AdditionalScenes": [
            {"Name": "Scenes/Extra.scene"},
            {"Name": "Scenes/Server.scene", "LoadingMode": "Additive", "IsServerOnly": true}]}]})");
    const engine::Task<> loaded = scenes.InitAsync("Scenes");
    for (int i = 0; i < 10 && !loaded.IsFinished(); ++i) app.Step();
    // Throws if the descriptions failed to load, which fails the test before it starts.
    loaded.Result();
  }

  static std::string Loaded() {
    std::string names;
    for (const engine::Scene* scene : engine::LoadedScenes()) names += scene->Name() + " ";
    return names;
  }
  // Seconds until the scene is loaded, at most 10.
  double TimeToLoad(std::string_view name) {
    double time = 0;
    // A scene that never loads gives about 10, which fails the upper limits of the tests.
    for (; time < 10 && !scenes.IsSceneLoaded(name); time += 0.1) app.Step(0.1);
    return time;
  }

  engine::HeadlessApp app;
  SceneManager scenes;
};

}  // namespace

TEST_F(SceneManagerTest, SwitchesThroughTheLoadingSceneTakeAWhile) {
  struct Case {
    const char* name;
    double readyAfter;
    const char* shownMeanwhile;
    double least, most;
  };
  // Plain is ready after about 1.3 seconds, yet the switch takes at least 3. When loading takes
  // 4.5 seconds, that minimum has already passed and little is added. For Rich only the additional
  // scene is held, so its main scene is already shown.
  for (const Case& c :
       {Case{"Plain", 1.2, "Waiting ", 3, 4}, {"Rich", 1.2, "Rich ", 3, 4}, {"Plain", 4.5, "Waiting ", 4.5, 5.2}}) {
    // Comparing with a std::string compares the text, not the two pointers.
    const std::string lastScene =
        std::string("Scenes/") + (c.name == std::string("Rich") ? "Extra" : c.name) + ".scene";
    app.Assets().Hold(lastScene);
    scenes.LoadScene(c.name, false, true);
    EXPECT_FALSE(scenes.IsSceneLoaded(c.name));
    double time = 0;
    for (; time < c.readyAfter; time += 0.1) app.Step(0.1);
    app.Assets().FinishLoad(lastScene);
    time += 0.1;
    app.Step(0.1);
    EXPECT_EQ(Loaded(), c.shownMeanwhile) << c.name;
    time += TimeToLoad(c.name);
    EXPECT_GE(time, c.least) << c.name;
    EXPECT_LE(time, c.most) << c.name;
  }
}

TEST_F(SceneManagerTest, OnlyServersLoadTheirScenes) {
  for (const auto& [isServer, names] : {std::pair(false, "Rich Extra "), std::pair(true, "Rich Extra Server ")}) {
    // Going back to Plain makes each round start without the scenes of Rich.
    scenes.LoadScene("Plain", isServer, false);
    TimeToLoad("Plain");
    bool isTold = false;
    scenes.LoadScene("Rich", isServer, false, [&] { isTold = true; });
    TimeToLoad("Rich");
    // A few more frames, so that additional scenes and the callback are done before they are
    // checked.
    for (int i = 0; i < 3; ++i) app.Step(0.1);
    EXPECT_EQ(Loaded(), names);
    EXPECT_TRUE(isTold);
    EXPECT_EQ(scenes.GetSceneType(*scenes.CurrentScene()), SceneType::Map);
  }
}

TEST_F(SceneManagerTest, FailedSceneSwitchDoesntBlockTheNext) {
  // Gives the error's text, or an empty string for a switch that succeeded, waiting at most 20
  // steps of 0.1 seconds.
  const auto failureOf = [this](std::string_view name) -> std::string {
    const engine::Task<> load = scenes.LoadScene(name, false, false);
    for (int i = 0; i < 20 && !load.IsFinished(); ++i) app.Step(0.1);
    try {
      load.Result();
    } catch (const engine::Error& error) {
      return error.what();
    }
    return "";
  };
  EXPECT_EQ(failureOf("Nowhere"), "Can't find scene Nowhere");
  EXPECT_TRUE(scenes.CurrentScene()) << "the current scene stays after a failed switch";

  const engine::Task<> load = scenes.LoadScene("Plain", false, true);
  // A second switch during a running one is refused, and the first goes on to its end undisturbed.
  EXPECT_EQ(failureOf("Rich"), "Not implemented");
  TimeToLoad("Plain");
  EXPECT_EQ(Loaded(), "Plain ");
  EXPECT_EQ(load.State(), engine::TaskState::Done);

  EXPECT_EQ(failureOf("Broken"), "Failed to load Scenes/Broken.scene");
  // Unlike an unknown name, which is refused while the old scene stays, a failed load leaves no
  // current scene. The next switch has to work from there.
  EXPECT_EQ(scenes.CurrentScene(), nullptr);
  EXPECT_EQ(failureOf("Rich"), "");
  EXPECT_TRUE(scenes.IsSceneLoaded("Rich"));
}

}  // namespace battle
