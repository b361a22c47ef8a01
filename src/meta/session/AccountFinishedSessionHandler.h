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

// What a raid does to an account, once the battle server has reported it.
namespace AccountFinishedSessionHandler {

// Closes the session, counts it, and gives the account what it brought home and what it has earned. Nothing, and the
// account unchanged, when it isn't the raid that the account is in; the log tells.
engine::Task<std::optional<UpdateExperienceResult>> Handle(
    std::shared_ptr<AccountContext> accountContext, std::shared_ptr<const AccountFinishedSessionParameter> parameter,
    items::ILeaderboardManager& leaderboardManager);

}  // namespace AccountFinishedSessionHandler
}  // namespace meta
