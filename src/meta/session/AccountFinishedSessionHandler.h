#pragma once

#include <memory>
#include <optional>

#include "engine/tasks/Task.h"
#include "meta/api/GameSessionApi.h"

namespace items {
class ILeaderboardManager;
}

namespace meta {

class AccountContext;

// Applies the result of a raid to an account, when the battle server has reported it.
namespace AccountFinishedSessionHandler {

// Closes the session, counts it, and updates the account's equipment and experience. Returns nothing, with a message in
// the log, when the account isn't in that raid; the account is unchanged then.
engine::Task<std::optional<UpdateExperienceResult>> Handle(
    std::shared_ptr<AccountContext> accountContext, std::shared_ptr<const AccountFinishedSessionParameter> parameter,
    items::ILeaderboardManager& leaderboardManager);

// Reports what the account has achieved this week, if it takes part in the leaderboards. Handle does it, too.
engine::Task<> ReportToLeaderboards(std::shared_ptr<AccountContext> accountContext,
                                    items::ILeaderboardManager& leaderboardManager);

}  // namespace AccountFinishedSessionHandler
}  // namespace meta
