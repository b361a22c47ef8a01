#include "ui/screens/HintBoxManager.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/process/FrameClock.h"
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
      [this](const auto&) {
        _timeStartHandling = engine::FrameClock::Get().SinceStart();
        _isEnabled = true;
      },
      this);
}

HintBoxManager::~HintBoxManager() {
  _eventManager.UnsubscribeByKey(this);
}

void HintBoxManager::HandleQuestHintBoxEvent(const meta::ShowQuestHintBoxEventArgs& eventArgs) {
  if (eventArgs.DisableInBattleSession) return;
  const meta::QuestHintBoxConfiguration& configuration = eventArgs.Configuration;
  ShowHintBoxEventArgs hint;
  hint.Message = CreateLocalizedStringOrNullIfEmpty(eventArgs.Message).value_or(engine::LocalizedString());
  hint.Configuration = {.IsEmpty = configuration.IsEmpty,
                        .CloseAnimation = configuration.CloseAnimation,
                        .Duration = configuration.Duration,
                        .BackgroundOpacity = configuration.BackgroundOpacity,
                        .ShowButton = configuration.ShowButton,
                        .ButtonText = CreateLocalizedStringOrNullIfEmpty(configuration.ButtonText),
                        .Font = configuration.Font,
                        .CloseCallback = {}};
  _hintBoxQueue.push_back({std::move(hint), engine::FrameClock::Get().SinceStart(), eventArgs.DelayBeforeDisplay});
}

void HintBoxManager::Tick() {
  if (!_isEnabled || _hintBoxQueue.empty() || !_uiManager.IsAbleToDisplayMessage()) return;
  HintBoxToDisplay& next = _hintBoxQueue.front();
  const double waitingSince = std::max(_timeStartHandling, next.TimeHandled);
  if (engine::FrameClock::Get().SinceStart() - waitingSince <= double{next.DelayBeforeDisplay}) return;
  ShowHintBoxEventArgs hint = std::move(next.Hint);
  _hintBoxQueue.pop_front();
  hint.IsLast = _hintBoxQueue.empty();
  _eventManager.Publish(std::move(hint));
}

}  // namespace ui
