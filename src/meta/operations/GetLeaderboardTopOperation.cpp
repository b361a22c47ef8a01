/*
 * Answers a player's request for the top of one leaderboard together with the player's own entry.
 * The work is a coroutine because the leaderboard manager is awaited, at most twice: for the top,
 * and for the player's rating if the top doesn't contain it.
 */
#include "meta/operations/GetLeaderboardTopOperation.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"

namespace meta {

using items::LeaderboardTopProjection;

static const engine::Logger kLog = engine::Logger::Get("GetLeaderboardTopOperationRequest");

void GetLeaderboardTopOperationRequest::Describe(engine::TypeBuilder<GetLeaderboardTopOperationRequest>& t) {
  t.TypeId("GetLeaderboardTopOperationRequest")
      .Base<AbstractItemOperation>()
      .Implements<items::IExecuteAuthoritativeAsync>()
      .Mark(core::kSentByClients);
  t.Field("Type", &GetLeaderboardTopOperationRequest::Type);
}

void GetLeaderboardTopOperationResponse::Describe(engine::TypeBuilder<GetLeaderboardTopOperationResponse>& t) {
  t.TypeId("GetLeaderboardTopOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("Top", &GetLeaderboardTopOperationResponse::Top);
  t.Field("MyRating", &GetLeaderboardTopOperationResponse::MyRating);
}

engine::Task<items::ItemOperationPtr> GetLeaderboardTopOperationRequest::ExecuteAuthoritativeAsync(
    items::ItemsOperationContext& context, core::ConnectionIdPtr sender) {
  const Account& account = context.GetAccountContext(sender)->Account();
  const auto response = std::make_shared<GetLeaderboardTopOperationResponse>();
  response->OperationId = OperationId;
  // Filled in first, so that every way out returns at least the player's identity, even without a
  // rating.
  response->MyRating = {.AccountId = account.GetId(), .Nickname = account.GetNickname(), .Type = Type};
  // The type comes from the client and may be outside the enum. With 3 entries numbered from 0, 3
  // is refused, and a negative value becomes a huge size_t and is refused too.
  if (engine::TypeOf<items::LeaderboardType>().Enum()->Entries().size() <= static_cast<size_t>(Type)) {
    kLog.Error("Cannot get top: unknown type (type={type})", Type);
    co_return response;
  }
  items::ILeaderboardManager& manager = context.LeaderboardManager();
  response->Top = co_await manager.GetTop(Type);
  // A player within the top already has a complete entry there, which saves the second wait.
  const auto mine = std::ranges::find(response->Top, account.GetId(), &LeaderboardTopProjection::AccountId);
  if (mine != response->Top.end()) {
    response->MyRating = *mine;
    co_return response;
  }
  // Without a rating, Value and RatingNumber keep their defaults.
  const std::optional<items::LeaderboardRating> rating = co_await manager.GetRating(Type, account.GetId());
  if (rating) {
    response->MyRating.Value = rating->RatingValue;
    response->MyRating.RatingNumber = rating->RatingNumber;
  }
  co_return response;
}

}  // namespace meta
