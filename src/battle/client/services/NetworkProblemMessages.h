#pragma once

#include <functional>

namespace core {
class CommonNetworkProblemEventArgs;
}

namespace battle {

class IUiManager;

// Shows a problem with the connection to the meta server in a message box. For the callbacks see
// core::CommonNetworkProblemEventArgsUtils.
void ShowNetworkProblem(const core::CommonNetworkProblemEventArgs& args, IUiManager& uiManager,
                        std::function<void()> exitCallback, std::function<void()> ignoreUpdateCallback = {});

}  // namespace battle
