/*
 * Converts the hint events of quests and queues them with their delays. Tick publishes at most one
 * hint per call, once it is due and UiManager can display a message. ReadyForBattleEventArgs
 * starts the queue through AllowMessagesShowing.
 */
#include "ui/screens/HintBoxManager.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/types/TypeBuilder.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/session/SessionEvents.h"
#include "ui/screens/UiManager.h"

namespace ui {

using core::LocalizationUtils::CreateLocalizedStringOrNullIfEmpty;

void ShowHintBoxEventArgs::Describe(engine::TypeBuilder<ShowHintBoxEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

HintBoxManager::HintBoxManager(core::EventManager& eventManager, const UiManager& uiManager)
    : _eventManager(eventManager), _uiManager(uiManager) {
  _eventManager.Subscribe<meta::ShowQuestHintBoxEventArgs>(
      [this](const auto& eventArgs) { HandleQuestHintBoxEvent(eventArgs); }, this);
  _eventManager.Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const auto& eventArgs) { AllowMessagesShowing(eventArgs.ShelterMode); }, this);
}

HintBoxManager::~HintBoxManager() {
  // The handlers capture this object, which is also their key, so both subscriptions have to end
  // with it.
  _eventManager.UnsubscribeByKey(this);
}

void HintBoxManager::HandleQuestHintBoxEvent(const meta::ShowQuestHintBoxEventArgs& eventArgs) {
  const meta::QuestHintBoxConfiguration& configuration = eventArgs.Configuration;
  // The lower limit for the duration. A duration of 0 becomes 0.1 and turns the button on, while 3
  // stays 3 and leaves the button as configured.
  constexpr float kShortestTime = 0.1f;  // seconds
  ShowHintBoxEventArgs hint;
  hint.Message = CreateLocalizedStringOrNullIfEmpty(eventArgs.Message).value_or(engine::LocalizedString());
  // A hint without a time always has a button, and an empty one ends at once: nothing else closes them.
  hint.Configuration = {.IsEmpty = configuration.IsEmpty,
                        .CloseAnimation = configuration.CloseAnimation,
                        .Duration = std::max(configuration.Duration, kShortestTime),
                        .BackgroundOpacity = configuration.BackgroundOpacity,
                        .ShowButton = configuration.ShowButton || configuration.Duration <= 0,
                        .ButtonText = CreateLocalizedStringOrNullIfEmpty(configuration.ButtonText),
                        .Font = configuration.Font,
                        .CloseCallback = {}};
  _hintBoxQueue.Add(std::move(hint), eventArgs.DelayBeforeDisplay, eventArgs.DisableInBattleSession);
}

void HintBoxManager::Tick() {
  // A due hint stays in the queue while the UI can't display it, and the next tick tries again.
  if (!_hintBoxQueue.IsNextDue() || !_uiManager.IsAbleToDisplayMessage()) return;
  ShowHintBoxEventArgs hint = _hintBoxQueue.TakeNext();
  // Asked after taking the hint, so that it doesn't count itself: of two waiting hints, the first
  // gets false and the second true.
  hint.IsLast = _hintBoxQueue.IsEmpty();
  _eventManager.Publish(std::move(hint));
}

}  // namespace ui
