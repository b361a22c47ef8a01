#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "app/Configuration.h"
#include "app/GameEntry.h"
#include "app/Register.h"
#include "app/Types.h"
#include "app/client/ClientGameLoop.h"
#include "engine/entity/Worlds.h"
#include "engine/io/UdpSocket.h"
#include "engine/scene/SceneFile.h"
#include "engine/scene/SceneHost.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/TemporaryFolder.h"

namespace app {

// Runs the program without a window. Real threads read the design data, everything else waits for the caller's steps.
class RunningProgram {
 public:
  RunningProgram() {
    RegisterTypes(engine::TypeRegistry::Shared());
    RegisterSystems(engine::SystemRegistry::Shared());
  }

  using Settings = std::vector<std::pair<const char*, const char*>>;
  void Start(std::vector<std::string> arguments, const char* firstScene = "Scenes/Logo.scene",
             const Settings& settings = {}) {
    entry.reset();
    engine::LoadScene(firstScene, engine::SceneMode::Single);
    for (int i = 0; i < 3; ++i) host.Step();
    // The server's port follows from one that this process holds: no other test program can take it before the server.
    _heldPort = engine::UdpSocket::Open(engine::IpFamily::V4);
    const int port = 1024 + _heldPort->Port() % 30000;  // below the ports that the system gives out by itself
    arguments.insert(arguments.end(), {"--port", std::to_string(port)});
    configuration.reset();
    configuration.emplace(arguments);
    configuration->ConfigVars().Get("game.skip_tutorial")->SetValue("true");  // few tests need the tutorial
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
  ClientGameLoop& Client() const { return dynamic_cast<ClientGameLoop&>(*entry->GameLoops().front()); }
  int MapsInMemory() {
    return static_cast<int>(std::ranges::count_if(
        std::array{"Lobby", "Shelter", "Yard", "Depot", "FirstRaid"}, [this](const std::string& name) {
          return host.Assets().IsLoaded("Scenes/" + name + ".scene", engine::SceneFile::StaticType());
        }));
  }

  const engine::TemporaryFolder folder;  // keeps the tests away from the player's own account
  engine::HeadlessApp host;
  const engine::Subscription worldUpdates = engine::Worlds::Attach(*engine::FrameHost::Current());
  int mostMapsInMemory = 0;
  std::optional<int> exitCode;
  std::optional<Configuration> configuration;
  std::unique_ptr<GameEntry> entry;

 private:
  std::optional<engine::UdpSocket> _heldPort;
};

}  // namespace app
