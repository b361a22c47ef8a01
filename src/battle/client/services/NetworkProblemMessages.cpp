/*
 * Translates a network problem of the core library into a message box with localized texts. The
 * core helper chooses the box and its button functions from the event and the two callbacks; the
 * function passed to it looks up the configuration, fills in a time if there is one, and hands
 * everything to the UI manager.
 */
#include "battle/client/services/NetworkProblemMessages.h"

#include <utility>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/services/IUiManager.h"
#include "core/events/NetworkProblems.h"
#include "engine/base/Culture.h"
#include "engine/base/Error.h"
#include "engine/base/TextFormat.h"

namespace battle {

// Returns a reference into the shared constants, not a copy. The asset's instance has to exist
// before the first call, since it is used without a check.
static const MessageBoxConfiguration& ConfigurationOf(core::NetworkProblemBox::Messages message) {
  const LocalizationConstantsAsset& constants = *LocalizationConstantsAsset::Instance();
  switch (message) {
    using enum core::NetworkProblemBox::Messages;
    case CheckNetworkAndTryAgain:
      return constants.CheckNetworkAndTryAgain;
    case CheckNetworkAndTryAgainLater:
      return constants.CheckNetworkAndTryAgainLater;
    case MaintenanceSoon:
      return constants.MaintenanceSoon;
    case ClientUpdateAvailable:
      return constants.ClientUpdateAvailable;
    case ClientIsOutdated:
      return constants.ClientIsOutdated;
    case ClosedBetaTestEnded:
      return constants.ClosedBetaTestEnded;
    case MaintenanceInProcess:
      return constants.MaintenanceInProcess;
    case ServicesUnavailable:
      return constants.ServicesUnavailable;
  }
  // Reached only with a value that none of the cases names, such as a new message that has no text
  // here yet.
  throw engine::OutOfRange("message");
}

void ShowNetworkProblem(const core::CommonNetworkProblemEventArgs& args, IUiManager& uiManager,
                        std::function<void()> exitCallback, std::function<void()> ignoreUpdateCallback) {
  const auto show = [&uiManager](const core::NetworkProblemBox& box) {
    // This has to be a copy: setting the arguments on the shared configuration would leave the
    // time of one problem in the asset for later boxes.
    MessageBoxConfiguration configuration = ConfigurationOf(box.Message);
    if (box.Time) configuration.Message.SetArguments({FormatDateAndTime(*box.Time, engine::Culture::Current())});
    uiManager.ShowMessageBox(configuration, box.Confirm, box.ShowCancelButton, box.Cancel);
  };
  core::CommonNetworkProblemEventArgsUtils::ShowMessageBox(args, show, std::move(exitCallback),
                                                           std::move(ignoreUpdateCallback));
}

}  // namespace battle
