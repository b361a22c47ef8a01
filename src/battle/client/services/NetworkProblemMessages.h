#pragma once

#include <functional>

namespace core {
class CommonNetworkProblemEventArgs;
}

namespace battle {

class IUiManager;

// Tells the player what the conversation with the meta server has shown, in the message boxes of the game. The
// callbacks are those of core::CommonNetworkProblemEventArgsUtils.
void ShowNetworkProblem(const core::CommonNetworkProblemEventArgs& args, IUiManager& uiManager,
                        std::function<void()> exitCallback, std::function<void()> ignoreUpdateCallback = {});

}  // namespace battle
