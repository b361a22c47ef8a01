#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "core/events/GameEventArgs.h"
#include "engine/base/Time.h"

namespace core {

class ConfigVarManager;

// A problem with the meta server that the player has to know.
class CommonNetworkProblemEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(CommonNetworkProblemEventArgs)

  enum class Types : int32_t {
    Default,
    NeedRelogin,
    NoProblem,  // no problem yet, but maintenance is announced
    UpdateAvailable,
    ClientOutdated,
    ClosedBetaTestEnded,
    Maintenance,
    ServicesUnavailable,
    NeedReconnect,
    ApplicationError
  };
  friend void Describe(engine::TypeBuilder<Types>& t);

  explicit CommonNetworkProblemEventArgs(Types type = Types::Default, std::optional<engine::UtcTime> dateTimeUtc = {})
      : Type(type), DateTimeUtc(dateTimeUtc) {}

  Types Type;
  std::optional<engine::UtcTime> DateTimeUtc;  // the start of announced maintenance, or the end of running maintenance
};

// A message box about a network problem. The screens show it; they have texts for these names.
struct NetworkProblemBox {
  enum class Messages : uint8_t {
    CheckNetworkAndTryAgain,
    CheckNetworkAndTryAgainLater,
    MaintenanceSoon,
    ClientUpdateAvailable,
    ClientIsOutdated,
    ClosedBetaTestEnded,
    MaintenanceInProcess,
    ServicesUnavailable
  };

  Messages Message;
  std::optional<engine::LocalTime> Time;  // replaces the arguments of the text
  std::function<void()> Confirm;          // Confirm and Cancel may be empty
  bool ShowCancelButton = false;
  std::function<void()> Cancel;
};

namespace CommonNetworkProblemEventArgsUtils {

using ShowBox = std::function<void(const NetworkProblemBox&)>;

void RegisterConfigVars(ConfigVarManager& vars);

// Shows one message box at most; its buttons may open the next. `exitCallback` leaves the game's current state,
// `ignoreUpdateCallback` continues with this version of the client; both may be empty.
void ShowMessageBox(const CommonNetworkProblemEventArgs& args, const ShowBox& show, std::function<void()> exitCallback,
                    std::function<void()> ignoreUpdateCallback);

}  // namespace CommonNetworkProblemEventArgsUtils
}  // namespace core
