/*
 * Answers requests about the caller's own account by running the shared rules on its context.
 * Handlers registered with AddForAccount get the context as an argument; the two session requests
 * are coroutines that look it up themselves and give the rules a platform object, which says
 * whether a session is active. Some effects go beyond the account: a new nickname is also passed
 * to the leaderboard and the market, and reading the account can end the use of its context.
 */
#include "net/offline/handlers/OfflineCharacterStateHandler.h"

#include "core/data/LoadableRepositoryManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Text.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/account/AccountManagerUtils.h"
#include "meta/api/ShelterApi.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/session/GameSessionManagerUtils.h"
#include "net/offline/OfflineAccount.h"

namespace net {

namespace {

// Answers for every session with the one value fixed at construction, whatever strings are passed,
// so the session rules can run without asking a real platform.
class OfflineSessionServerPlatformManager final : public meta::ISessionServerPlatformManager {
 public:
  explicit OfflineSessionServerPlatformManager(bool isActive) : _isActive(isActive) {}
  engine::Task<bool> IsSessionActive(std::string, std::string) override { co_return _isActive; }

 private:
  const bool _isActive;
};

// Shared by both equipment requests, so that they fill in the same times. Takes the result by
// value to move the equipment into the response.
void SetEquipment(meta::EquipmentResponse& response, items::EquipmentDtoResult equipment) {
  response.Equipment = std::move(equipment.EquipmentDto);
  response.AutoRepairStartedAtUtc = equipment.AutoRepairStartedAtUtc;
  response.AutoRepairLastUpdatedAtUtc = equipment.AutoRepairLastUpdatedAtUtc;
  response.AutoRepairWillBeDoneAtUtc = equipment.AutoRepairWillBeDoneAtUtc;
  response.AutoRepairInitialWillBeDoneAtUtc = equipment.AutoRepairInitialWillBeDoneAtUtc;
}

core::ILoadableRepositoryManager& RepositoriesOf(const OfflineAccountContext& context) {
  return context.GetRepositories().LoadableRepositoryManager;
}

// Checks the waiting time, then the length, then the characters, and reports only the first
// violation. It changes nothing: the caller applies the name when the status is Success. An empty
// name can pass only if the minimum length isn't positive, since the loop over the characters then
// has nothing to check.
meta::SetAccountNicknameResult CheckNickname(std::string_view nickname, const meta::Account& account,
                                             const items::NicknameSettingsData& settings) {
  using enum meta::SetAccountNicknameStatus;
  const engine::UtcTime nextPossibleChange = account.GetNextPossibleNicknameChangeAtUtc();
  // A change at exactly the stored time is allowed.
  if (core::DateTimeUtils::UtcNow() < nextPossibleChange)
    return {.Status = RateLimitExceeded, .NextPossibleNicknameChange = nextPossibleChange};
  // The limit in the answer tells whether the name is too short or too long.
  const auto length = static_cast<int32_t>(engine::CountCharacters(nickname));
  // With limits of 3 and 16, for example, a length of 2 returns only the minimum, 3, and a length
  // of 17 only the maximum, 16.
  if (length < settings.MinNicknameLength)
    return {.Status = LengthLimitsViolated, .MinNicknameLength = settings.MinNicknameLength};
  if (length > settings.MaxNicknameLength)
    return {.Status = LengthLimitsViolated, .MaxNicknameLength = settings.MaxNicknameLength};
  // TakeCharacter has to remove the character from the view, or the loop wouldn't end. The
  // character is then encoded on its own and searched for as a string, because it may take up more
  // than one byte.
  while (!nickname.empty()) {
    std::string character;
    engine::AppendCharacter(character, engine::TakeCharacter(nickname));
    if (settings.ValidNicknameCharacters.find(character) == std::string::npos) return {.Status = InvalidCharset};
  }
  return {.Status = Success};
}

}  // namespace

void OfflineCharacterStateHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetInventoryRequest>([](auto& context, const auto&, auto& response) {
    response.Inventory = context.GetInventoryDto();
    response.MoveItemsToInventoryAfterSessionIds = context.GetMoveItemsToInventoryAfterSessionIds();
  });
  registration.AddForAccount<meta::GetInventoryConfigurationUpdateRequest>(
      [](auto& context, const auto&, auto& response) {
        response.Inventory = context.GetInventoryConfigurationUpdateDto();
      });
  registration.AddForAccount<meta::GetEquipmentRequest>([](auto& context, const auto&, auto& response) {
    SetEquipment(response, meta::EquipmentManagerUtils::GetEquipmentDto(context, RepositoriesOf(context)));
  });
  registration.AddForAccount<meta::GetEquipmentSlotsOnlyRequest>([](auto& context, const auto&, auto& response) {
    SetEquipment(response, meta::EquipmentManagerUtils::GetEquipmentSlotsOnlyDto(context, RepositoriesOf(context)));
  });
  registration.AddForAccount<meta::SkillLevelIncreaseRequest>([](auto& context, const auto& request, auto& response) {
    response.Skills = meta::AccountManagerUtils::SkillLevelIncrease(
        request.SkillLevelIncreaseList, context.Account(),
        *RepositoriesOf(context).template GetRepository<meta::ISkillDataRepository>());
    // The rule returns an empty result when it refuses; nothing else tells the client why.
    if (!response.Skills) HandlerRegistration::SetError(response, "Can't increase skill level");
  });
  registration.AddForAccount<meta::GetAccountInfoRequest>([this](auto& context, const auto&, auto& response) {
    response.AccountDto = context.GetAccountDto();
    // Comes after the DTO is taken, because the context may no longer be in use after this call.
    // Nothing may be read from it below.
    if (context.PartialWipeRequested) _metaServer.SaveAndDeleteContext(context.GetAccountId());
  });
  registration.AddForAccount<meta::SetAccountNicknameRequest>(
      [this](auto& context, const auto& request, auto& response) {
        const auto& settings = context.GetRepositories().GameplayConstants.GetData().NicknameSettings;
        meta::Account& account = context.Account();
        // Placed in the response before the check, so a refusal reaches the client as a status
        // with its limits and not as a request error.
        meta::SetAccountNicknameResult& result = response.Result.emplace();
        result = CheckNickname(request.Nickname, account, settings);
        if (result.Status != meta::SetAccountNicknameStatus::Success) return;
        account.SetNickname(request.Nickname);
        // The waiting time counts from this change: with a cooldown of 86400 seconds, the next one
        // is possible a day later. A refused attempt returns above and doesn't extend it.
        account.SetNextPossibleNicknameChangeAtUtc(core::DateTimeUtils::UtcNow() +
                                                   static_cast<double>(settings.NicknameChangeCooldownSeconds));
        result.NextPossibleNicknameChange = account.GetNextPossibleNicknameChangeAtUtc();
        // The leaderboard and the market are told only after the account has taken the name, so a
        // refused name never reaches them.
        _metaServer.LeaderboardManager().UpdateNickname(context.GetAccountId(), request.Nickname);
        _metaServer.Market().Traders().UpdateNickname(context.GetAccountId(), request.Nickname);
      });
  // The session requests use Add because they answer with a task. They get only the account id and
  // must handle a missing context themselves.
  registration.Add<meta::CancelLastSessionRequest>(
      [this](const auto&, const OfflineCaller& caller) { return CancelLastSession(caller.AccountId); });
  registration.Add<meta::GetSessionForReconnectHttpRequest>(
      [this](const auto&, const OfflineCaller& caller) { return GetSessionForReconnect(caller.AccountId); });
}

engine::Task<meta::CancelLastSessionResponse> OfflineCharacterStateHandler::CancelLastSession(
    core::UniqueId accountId) {
  meta::CancelLastSessionResponse response;
  // The coroutine's frame holds this shared pointer, so the context stays alive during the wait
  // below even if the server lets go of it meanwhile.
  const auto context = _metaServer.GetAccountContext(accountId);
  if (!context) {
    HandlerRegistration::SetError(response, "No context");
    co_return response;
  }
  // The battle state is read once, here; a change while the rule is running isn't noticed.
  const auto platform = std::make_shared<OfflineSessionServerPlatformManager>(_metaServer.IsServerBattleState());
  response.State = co_await meta::GameSessionManagerUtils::CancelLastSession(context, platform);
  co_return response;
}

engine::Task<meta::GetSessionForReconnectHttpResponse> OfflineCharacterStateHandler::GetSessionForReconnect(
    core::UniqueId accountId) {
  meta::GetSessionForReconnectHttpResponse response;
  const auto context = _metaServer.GetAccountContext(accountId);
  if (!context) {
    HandlerRegistration::SetError(response, "No context");
    co_return response;
  }
  // Treats every session as active: the battle server itself refuses players who can't return.
  const auto platform = std::make_shared<OfflineSessionServerPlatformManager>(true);
  response.SessionServerInformation = co_await meta::GameSessionManagerUtils::GetSessionForReconnect(context, platform);
  co_return response;
}

}  // namespace net
