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

// Updates the client's content, loads the game, and shows the progress of both on the logo screen.
class IClientContentUpdater {
 public:
  virtual ~IClientContentUpdater() = default;
  // Done when the game is loaded. Fails if it can't be loaded.
  virtual engine::Task<> CheckAndUpdate() = 0;
};

namespace ClientContentUpdaterFactory {

void RegisterConfigVars(core::ConfigVarManager& vars);
// The downloaded content of the process; null if the process only uses the packaged content. Call it before any content
// is loaded: content that was downloaded earlier counts from then on.
std::unique_ptr<engine::RemoteContent> MakeRemoteContent();
// Creates the updater that fits the client's meta server.
std::unique_ptr<IClientContentUpdater> Create(ClientGameLoop& owner, ui::LogoScreenController& logoScreen);

}  // namespace ClientContentUpdaterFactory
}  // namespace app
