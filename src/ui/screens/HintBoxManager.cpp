#include "ui/screens/HintBoxManager.h"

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
  _eventManager.UnsubscribeByKey(this);
}

void HintBoxManager::HandleQuestHintBoxEvent(const meta::ShowQuestHintBoxEventArgs& eventArgs) {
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
  _hintBoxQueue.Add(std::move(hint), eventArgs.DelayBeforeDisplay, eventArgs.DisableInBattleSession);
}

void HintBoxManager::Tick() {
  if (!_hintBoxQueue.IsNextDue() || !_uiManager.IsAbleToDisplayMessage()) return;
  ShowHintBoxEventArgs hint = _hintBoxQueue.TakeNext();
  hint.IsLast = _hintBoxQueue.IsEmpty();
  _eventManager.Publish(std::move(hint));
}

}  // namespace ui
