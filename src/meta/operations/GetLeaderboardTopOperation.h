/*
 * Declares a read-only request that can be executed only asynchronously, and the response that
 * brings back its result. The server side has to reach it through IExecuteAuthoritativeAsync,
 * while the local steps succeed without doing anything.
 */
#pragma once

#include <vector>

#include "items/account/ILeaderboardManager.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace meta {

// Requests the best players of the week, and the player's own rank. Changes nothing.
class GetLeaderboardTopOperationRequest final : public items::AbstractItemOperation,
                                                public items::IExecuteAuthoritativeAsync {
 public:
  ENGINE_TYPE(GetLeaderboardTopOperationRequest)
  items::LeaderboardType Type = items::LeaderboardType::KilledEntities;

  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  // Nothing was changed locally, so there is nothing to undo.
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  // The base class demands this function, but the result needs a wait. ItemOperationManager::Run
  // looks for the asynchronous interface first and so doesn't get here.
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return ExecuteAuthoritativeNotImplemented();
  }
  // The context is held by reference across waits and must live until the task ends; the sender is
  // copied into the coroutine.
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext& context,
                                                                  core::ConnectionIdPtr sender) override;
};

class GetLeaderboardTopOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(GetLeaderboardTopOperationResponse)
  std::vector<items::LeaderboardTopProjection> Top;
  items::LeaderboardTopProjection MyRating;  // without a rank when the player isn't on the leaderboard

  // The client only reads the data, so no item changes here.
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

}  // namespace meta
