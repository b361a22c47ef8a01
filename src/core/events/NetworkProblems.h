#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "core/events/GameEventArgs.h"
#include "engine/base/Time.h"

namespace core {

class ConfigVarManager;

// The conversation with the meta server has shown something that the player must know.
class CommonNetworkProblemEventArgs : public GameEventArgs {
 public:
  ENGINE_TYPE(CommonNetworkProblemEventArgs)

  enum class Types : int32_t {
    Default,
    NeedRelogin,
    NoProblem,  // but maintenance is announced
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
  std::optional<engine::UtcTime> DateTimeUtc;  // when maintenance starts; of one under way, when it ends
};

// A message box about such a problem, to be shown by the screens, which have the texts under these names.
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
  std::function<void()> Confirm;          // these two may be empty
  bool ShowCancelButton = false;
  std::function<void()> Cancel;
};

namespace CommonNetworkProblemEventArgsUtils {

using ShowBox = std::function<void(const NetworkProblemBox&)>;

void RegisterConfigVars(ConfigVarManager& vars);

// Shows at most one box; a box's button may bring the next. `exitCallback` is the way out of where the player is,
// `ignoreUpdateCallback` carries on with this version of the client; both may be empty.
void ShowMessageBox(const CommonNetworkProblemEventArgs& args, const ShowBox& show, std::function<void()> exitCallback,
                    std::function<void()> ignoreUpdateCallback);

}  // namespace CommonNetworkProblemEventArgsUtils
}  // namespace core
