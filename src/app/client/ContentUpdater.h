#pragma once

#include <memory>
#include <string>

#include "battle/logo/LogoScreenController.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class RemoteContent;
class Scope;
}  // namespace engine

namespace app {

class ClientGameLoop;

// Brings the client's content up to date, loads the game, and shows both on the logo screen.
class IClientContentUpdater {
 public:
  virtual ~IClientContentUpdater() = default;
  // Done when the player can go on. Fails when the game can't be loaded.
  virtual engine::Task<> CheckAndUpdate() = 0;
};

class BaseContentUpdater : public IClientContentUpdater, public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // Whether there is anything but the content that came with the program.
  static bool IsEnabled();

  BaseContentUpdater(ClientGameLoop& owner, battle::LogoScreenController& logoScreen)
      : _owner(owner), _logoScreen(&logoScreen) {}

  engine::Task<> CheckAndUpdate() override;

 protected:
  using UpdatingState = battle::LogoScreenController::UpdatingState;

  // True when there is new content, which is there then.
  virtual engine::Task<bool> Update() = 0;

  ClientGameLoop& _owner;
  const engine::Ref<battle::LogoScreenController> _logoScreen;
};

// From the server that the meta side names.
class ClientContentUpdater final : public BaseContentUpdater {
 public:
  using BaseContentUpdater::BaseContentUpdater;
  ~ClientContentUpdater() override { EndTasks(); }

  // What the process has of it. Made before anything is loaded: what was downloaded before counts from then on.
  static std::unique_ptr<engine::RemoteContent> MakeRemoteContent();
  // Catalogs name all places below a placeholder, which stands for the content version in use. Without one, they are
  // those of the packaged content.
  static std::string CustomInternalIdTransform(const std::string& location);

 private:
  engine::Task<bool> Update() override;
};

// Behaves as if there were a server, with delays.
class OfflineClientContentUpdater final : public BaseContentUpdater {
 public:
  using BaseContentUpdater::BaseContentUpdater;
  ~OfflineClientContentUpdater() override { EndTasks(); }

 private:
  engine::Task<bool> Update() override;
};

namespace ClientContentUpdaterFactory {

// The one for the meta server that the client talks to.
std::unique_ptr<IClientContentUpdater> Create(ClientGameLoop& owner, battle::LogoScreenController& logoScreen);

}  // namespace ClientContentUpdaterFactory

}  // namespace app
