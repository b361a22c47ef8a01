#include "core/events/NetworkProblems.h"

#include <utility>

#include "core/config/ConfigVarManager.h"
#include "engine/base/Clock.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

using Messages = NetworkProblemBox::Messages;

const engine::Logger kLog = engine::Logger::Get("CommonNetworkProblemEventArgsUtils");

ConfigVar* _updateLink;

engine::LocalTime ToLocal(engine::UtcTime time) {
  return engine::LocalTime::From(time, engine::CurrentClock().LocalOffset(time));
}

// Returns an action that opens the game's page in the store, and then exits.
std::function<void()> Update(std::function<void()> exit) {
  return [exit = std::move(exit)] {
    engine::OpenAddress(_updateLink->Value());
    if (exit) exit();
  };
}

}  // namespace

void Describe(engine::TypeBuilder<CommonNetworkProblemEventArgs::Types>& t) {
  using Types = CommonNetworkProblemEventArgs::Types;
  t.Value("Default", Types::Default);
  t.Value("NeedRelogin", Types::NeedRelogin);
  t.Value("NoProblem", Types::NoProblem);
  t.Value("UpdateAvailable", Types::UpdateAvailable);
  t.Value("ClientOutdated", Types::ClientOutdated);
  t.Value("ClosedBetaTestEnded", Types::ClosedBetaTestEnded);
  t.Value("Maintenance", Types::Maintenance);
  t.Value("ServicesUnavailable", Types::ServicesUnavailable);
  t.Value("NeedReconnect", Types::NeedReconnect);
  t.Value("ApplicationError", Types::ApplicationError);
}
void CommonNetworkProblemEventArgs::Describe(engine::TypeBuilder<CommonNetworkProblemEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void CommonNetworkProblemEventArgsUtils::RegisterConfigVars(ConfigVarManager& vars) {
  vars.RegisterConfigVar(_updateLink, {"game.update_link", "", "Link goes to application update page at market"});
}

void CommonNetworkProblemEventArgsUtils::ShowMessageBox(const CommonNetworkProblemEventArgs& args, const ShowBox& show,
                                                        std::function<void()> exitCallback,
                                                        std::function<void()> ignoreUpdateCallback) {
  using Types = CommonNetworkProblemEventArgs::Types;
  const std::optional<engine::UtcTime> time = args.DateTimeUtc;
  switch (args.Type) {
    case Types::Default:
      return show({Messages::CheckNetworkAndTryAgain});
    case Types::NeedRelogin:
      return show({Messages::CheckNetworkAndTryAgainLater, {}, exitCallback});
    case Types::NoProblem:
      if (time) show({Messages::MaintenanceSoon, ToLocal(*time)});
      return;
    case Types::UpdateAvailable: {
      const NetworkProblemBox offer{
          Messages::ClientUpdateAvailable, {}, Update(exitCallback), true, std::move(ignoreUpdateCallback)};
      if (!time) return show(offer);
      return show({Messages::MaintenanceSoon, ToLocal(*time), [show, offer] { show(offer); }});
    }
    case Types::ClientOutdated:
      return show({Messages::ClientIsOutdated, {}, Update(exitCallback)});
    case Types::ClosedBetaTestEnded:
      return show({Messages::ClosedBetaTestEnded, {}, exitCallback});
    case Types::Maintenance:
      if (!time) kLog.Error("Got maintenance status without MaintenanceWillBeDoneAtUtc");
      return show({Messages::MaintenanceInProcess, ToLocal(time.value_or(engine::UtcTime::Max())), exitCallback});
    case Types::ServicesUnavailable:
      return show({Messages::ServicesUnavailable, {}, exitCallback});
    case Types::NeedReconnect:
    case Types::ApplicationError:
      return;
  }
}

}  // namespace core
