#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include <gtest/gtest.h>

#include "app/GameEntry.h"
#include "app/Register.h"
#include "app/Types.h"
#include "app/client/ClientGameLoop.h"
#include "app/server/ServerGameLoop.h"
#include "engine/entity/Worlds.h"
#include "engine/io/UdpSocket.h"
#include "engine/scene/SceneFile.h"
#include "engine/scene/SceneHost.h"
#include "engine/scene/Scenes.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/hud/EndGame.h"
#include "ui/lobby/LobbyUiController.h"

namespace app {

// The program without a window: design data is read by real threads, everything else waits for the test.
class GameEntryTest : public testing::Test {
 protected:
  GameEntryTest() {
    RegisterTypes(engine::TypeRegistry::Shared());
    RegisterSystems(engine::SystemRegistry::Shared());
  }
  ~GameEntryTest() override {
    EXPECT_LE(mostMapsInMemory, 1) << "a phone has no room for two";
    entry.reset();
  }

  using Settings = std::vector<std::pair<const char*, const char*>>;
  void Start(std::vector<std::string> arguments, const char* firstScene = "Scenes/Logo.scene",
             const Settings& settings = {}) {
    entry.reset();
    engine::LoadScene(firstScene, engine::SceneMode::Single);
    for (int i = 0; i < 3; ++i) host.Step();
    const uint16_t freePort = engine::UdpSocket::Open(engine::IpFamily::V4)->Port();
    arguments.insert(arguments.end(), {"--port", std::to_string(freePort)});
    configuration.reset();
    configuration.emplace(arguments);
    configuration->ConfigVars().Get("game.skip_tutorial")->SetValue("true");  // few tests are about it
    for (const auto& [name, value] : settings) configuration->ConfigVars().Get(name)->SetValue(value);
    entry = std::make_unique<GameEntry>(*configuration, [this](int code) { exitCode = code; });
    entry->Initialize(*engine::FrameHost::Current());
  }
  template <class Test>
  bool StepUntil(Test test) {
    for (int i = 0; i < 3000 && !test(); ++i) {
      host.Step(0.05);
      mostMapsInMemory = std::max(mostMapsInMemory, MapsInMemory());
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return static_cast<bool>(test());
  }
  // Goes through the lobby as a player does.
  bool StepUntilHome() {
    return StepUntil([this] {
      if (const auto* messageBox = engine::FindInScenes<ui::MessageBox>()) messageBox->ConfirmButton().Click();
      if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->ManageShelterButton().Click();
      if (const auto* results = engine::FindInScenes<ui::EndGameEarnedExperienceView>())
        results->Object().FindBelow<ui::ButtonController>()->Click();
      return HasLogged("is at home");
    });
  }
  // What the message in front says; empty without one.
  static std::string Message() {
    const auto* box = engine::FindInScenes<ui::MessageBox>();
    return box ? box->Object().FindBelow<engine::Label>()->Text() : std::string();
  }
  // Waits for a message that begins so, and presses one of its buttons.
  void Answer(std::string_view message, bool confirm = true) {
    ASSERT_TRUE(StepUntil([&] { return Message().starts_with(message); })) << message << log.Text();
    const auto* box = engine::FindInScenes<ui::MessageBox>();
    (confirm ? box->ConfirmButton() : box->CancelButton()).Click();
    ASSERT_TRUE(StepUntil([&] { return !Message().starts_with(message); }));
  }
  ClientGameLoop& Client() const { return dynamic_cast<ClientGameLoop&>(*entry->GameLoops().front()); }
  ServerGameLoop* Server() const { return dynamic_cast<ServerGameLoop*>(entry->GameLoops().back().get()); }
  bool HasLogged(std::string_view text) const { return log.Text().find(text) != std::string::npos; }
  int MapsInMemory() {
    return static_cast<int>(std::ranges::count_if(
        std::array{"Lobby", "Shelter", "Yard", "Depot", "FirstRaid"}, [this](const std::string& name) {
          return host.Assets().IsLoaded("Scenes/" + name + ".scene", engine::SceneFile::StaticType());
        }));
  }
  static std::string WorldNames() {
    std::string names;
    for (const engine::World* world : engine::Worlds::All()) names += world->Name() + " ";
    return names;
  }

  const engine::TemporaryFolder folder;  // the player's own account is none of the tests' business
  engine::LogCapture log;
  engine::HeadlessApp host;
  const engine::Subscription worldUpdates = engine::Worlds::Attach(*engine::FrameHost::Current());
  int mostMapsInMemory = 0;
  std::optional<int> exitCode;
  std::optional<Configuration> configuration;
  std::unique_ptr<GameEntry> entry;
};

}  // namespace app
