#pragma once

#include <memory>

#include "engine/tasks/Task.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class RemoteContent;
}
namespace ui {
class LogoScreenController;
}

namespace app {

class ClientGameLoop;

// Brings the client's content up to date, loads the game, and shows both on the logo screen.
class IClientContentUpdater {
 public:
  virtual ~IClientContentUpdater() = default;
  // Done when the player can go on. Fails when the game can't be loaded.
  virtual engine::Task<> CheckAndUpdate() = 0;
};

namespace ClientContentUpdaterFactory {

void RegisterConfigVars(core::ConfigVarManager& vars);
// What the process has besides the packaged content; null when that is all that it shall have. Made before anything is
// loaded: what was downloaded before counts from then on.
std::unique_ptr<engine::RemoteContent> MakeRemoteContent();
// The one for the meta server that the client talks to.
std::unique_ptr<IClientContentUpdater> Create(ClientGameLoop& owner, ui::LogoScreenController& logoScreen);

}  // namespace ClientContentUpdaterFactory
}  // namespace app
