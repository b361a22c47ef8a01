/*
 * Hands the quest hub a set of callbacks and runs the player's actions as coroutines: each takes
 * an input lock, sends its request through GetAnswer, waits, and shows an error if the answer is
 * missing or negative. GetAnswer turns exceptions into an empty optional, so the handlers have a
 * single path for failures. InjectFrom has to run before InitializeFrom, which uses the injected
 * managers at once. Quest events go from the event manager straight to the hub until Shutdown.
 * Taking items has a second step, in which OpenItemsLetter waits for a letter.
 */
#include "ui/quests/LobbyQuestHubController.h"

#include "battle/client/home/ClientMetaQuestManager.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/tween/Tween.h"
#include "engine/types/TypeBuilder.h"
#include "meta/api/AccountApi.h"
#include "net/account/AccountManager.h"
#include "ui/quests/QuestHubController.h"
#include "ui/quests/QuestLetters.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"

namespace ui {

using core::UniqueId;
using engine::Task;

static const engine::Logger kLog = engine::Logger::Get("LobbyQuestHubController");

void LobbyQuestHubController::Describe(engine::TypeBuilder<LobbyQuestHubController>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>().Implements<IShelterScreen>();
  t.Field("_questHubController", &LobbyQuestHubController::_questHubController);
  t.Field("_claimItemsController", &LobbyQuestHubController::_claimItemsController);
  t.Field("_acceptQuestError", &LobbyQuestHubController::_acceptQuestError);
  t.Field("_giveItemError", &LobbyQuestHubController::_giveItemError);
  t.Field("_takeQuestRewardError", &LobbyQuestHubController::_takeQuestRewardError);
  t.Field("_refreshQuestError", &LobbyQuestHubController::_refreshQuestError);
}

void LobbyQuestHubController::InjectFrom(engine::Scope& scope) {
  scope.Get(_uiManager, _clientMetaQuestManager, _eventManager, _accountManager, _mailboxManager);
}

void LobbyQuestHubController::InitializeFrom(const ShelterScreenContext& context) {
  // The quest info and the refresh price are fetched anew at each call of their getters, while
  // Account is read just once, here. The callbacks capture this, so the hub must not call them
  // after this controller is gone.
  QuestHub().InitializeFrom(
      {.QuestInfoGetter = [this]() -> const meta::QuestInfo& { return _clientMetaQuestManager->GetQuestInfo(); },
       .Account = _accountManager->GetAccount(),
       .ClaimAllController = _claimItemsController.Get(),
       .AcceptQuest = [this](const UniqueId& questDataId) { return HandleAcceptQuest(questDataId); },
       .TakeQuestRewards = [this](const UniqueId& questId) { return HandleTakeQuestRewards(questId); },
       .GiveQuestItems =
           [this](const UniqueId& questId, int32_t stageIndex, int32_t objectiveIndex, const auto& items) {
             return HandleGiveQuestItemsToNpc(questId, stageIndex, objectiveIndex, items);
           },
       .TakeItems = [this](const UniqueId& questId, int32_t stageIndex,
                           int32_t objectiveIndex) { return HandleTakeItems(questId, stageIndex, objectiveIndex); },
       .RefreshQuest = [this](const UniqueId& questId,
                              int32_t priceIndex) { return HandleRefreshQuest(questId, priceIndex); },
       .RefreshPriceGetter = [this] { return _clientMetaQuestManager->GetRefreshPrice(); },
       .SetCloseButtonVisible = context.SetTabBarCloseButtonVisible});
  // Passing this as the key of both subscriptions lets Shutdown remove them with one call.
  _eventManager->Subscribe<meta::QuestCompletedEventArgs>(
      [this](const auto& eventArgs) { QuestHub().HandleQuestCompleted(eventArgs, *_mailboxManager); }, this);
  _eventManager->Subscribe<meta::QuestInfoChangedEventArgs>(
      [this](const auto&) { QuestHub().HandleQuestInfoChanged(); }, this);
}

void LobbyQuestHubController::Shutdown() {
  // Without an event manager InjectFrom hasn't run, so there is nothing to undo.
  if (!_eventManager) return;
  QuestHub().Shutdown();
  _eventManager->UnsubscribeByKey(this);
  // A wait for a letter may still be open, and its handler uses this.
  _awaitedItems.End();
}

// Returns the answer, or nothing when the request has failed or was dropped.
template <class T>
static Task<std::optional<T>> GetAnswer(Task<T> request) {
  try {
    T answer = co_await request;
    co_return answer;
  } catch (const engine::TaskCancelled&) {
    kLog.Warn("A request was dropped");
  } catch (const std::exception& e) {
    kLog.Error("A request has failed: {Message}", e.what());
  }
  co_return std::nullopt;
}

void LobbyQuestHubController::ShowError(const engine::LocalizedString& message) const {
  _uiManager->ShowMessageBox(message, {}, false, {}, false, 0, 0);
}

Task<> LobbyQuestHubController::HandleAcceptQuest(UniqueId questDataId) {
  // The lock is a local of the coroutine, so it lasts across the co_await and is released on
  // whichever path the handler ends.
  const InputLock lock(_uiManager);
  const auto accepting = GetAnswer(_clientMetaQuestManager->AcceptQuest(questDataId));
  const auto response = co_await accepting;
  // An answer can arrive and still carry ErrorInfo, so both cases count as a failure.
  if (!response || response->ErrorInfo) ShowError(_acceptQuestError);
}

Task<> LobbyQuestHubController::HandleRefreshQuest(UniqueId questId, int32_t priceIndexToUse) {
  const InputLock lock(_uiManager);
  const auto refresh = GetAnswer(_clientMetaQuestManager->RefreshDynamicQuest(questId, priceIndexToUse));
  const auto response = co_await refresh;
  // The outer optional is empty if the request failed, and the answer inside it can be empty, too.
  // Both are checked before NewQuest is read.
  if (!response || !*response) {
    ShowError(_refreshQuestError);
    co_return;
  }
  // The new quest is selected first, so that the update on the next line already works with the
  // new selection.
  QuestHub().SetSelectedQuest((*response)->NewQuest.Id);
  QuestHub().HandleQuestInfoChanged();
  // The next change may cost money, and a double click isn't meant to pay for it.
  co_await engine::Seconds(0.5);
}

Task<> LobbyQuestHubController::HandleGiveQuestItemsToNpc(UniqueId questId, int32_t stageIndex, int32_t objectiveIndex,
                                                          std::vector<UniqueId> items) {
  const InputLock lock(_uiManager);
  const auto sending =
      GetAnswer(_clientMetaQuestManager->SendItemsToQuest(questId, stageIndex, objectiveIndex, std::move(items)));
  const std::optional<bool> areTaken = co_await sending;
  // A failed request gives an empty optional, which value_or turns into false, so a refusal and a
  // failure show the same message.
  if (!areTaken.value_or(false)) ShowError(_giveItemError);
}

Task<> LobbyQuestHubController::HandleTakeQuestRewards(UniqueId questId) {
  const InputLock lock(_uiManager);
  const auto taking = GetAnswer(_clientMetaQuestManager->TakeQuestRewards(questId));
  const std::optional<bool> isDone = co_await taking;
  if (!isDone.value_or(false)) ShowError(_takeQuestRewardError);
}

Task<> LobbyQuestHubController::HandleTakeItems(UniqueId questId, int32_t stageIndex, int32_t objectiveIndex) {
  const InputLock lock(_uiManager);
  const auto taking = GetAnswer(_clientMetaQuestManager->TakeObjectiveItems(questId, stageIndex, objectiveIndex));
  const std::optional<UniqueId> questDataId = co_await taking;
  // An empty id counts as a failure as well: there would be no origin by which to find the letter.
  if (!questDataId || questDataId->IsEmpty()) {
    ShowError(_takeQuestRewardError);
    co_return;
  }
  const Task<> arrival = OpenItemsLetter(*questDataId);
  co_await arrival;
}

Task<> LobbyQuestHubController::OpenItemsLetter(const UniqueId& questDataId) {
  using Origin = items::QuestItemsOrigin;
  engine::TaskSource<> arrived;
  // The letter may have come before the answer to the request. Without this check its event would
  // be missed, and the player would sit out the whole wait.
  if (HasLetterToClaim<Origin>(*_mailboxManager, questDataId, _claimItemsController.Get())) {
    QuestHub().QuestItemsArrived(questDataId);
    arrived.Set();
    return arrived.GetTask();
  }
  _awaitedItems =
      _mailboxManager->OnNewLetterReceived.Subscribe([this, questDataId, arrived](const items::Letter& letter) mutable {
        // Letters from other origins are skipped, and the subscription stays for the next one.
        if (!items::MailboxUtils::LetterHasRewardFromOrigin<Origin>(letter, questDataId)) return;
        QuestHub().QuestItemsArrived(questDataId);
        // TrySet, because the timer below may have completed the task already.
        arrived.TrySet();
        _awaitedItems.End();
      });
  // The timer completes the task but leaves the subscription in place. A letter that comes after
  // 12 seconds, say, finds the input unlocked at 10 and is still passed to the hub.
  const auto stopWaiting = [arrived]() mutable { arrived.TrySet(); };
  engine::After(kItemsWait, stopWaiting, this);
  return arrived.GetTask();
}

}  // namespace ui
