/*
 * Moves a guideline between two alerts, one for the item to take and one for its destination. The
 * factory accepts suitable guideline data and builds a processor, whose constructor adds both
 * states, subscribes to the item events and then enters the first state. Selection and drag events
 * all end in one handler that picks the next state, and the enter and exit handlers of the states
 * switch the alerts.
 */
#include "ui/guidance/QuestGuidelineProcessors.h"

#include "core/events/EventManager.h"
#include "engine/types/TypeBuilder.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/screens/UiEvents.h"

namespace ui {

void Describe(engine::TypeBuilder<TapAndTapItemInteractionGuidelineProcessor::State>& t) {
  using enum TapAndTapItemInteractionGuidelineProcessor::State;
  t.Value("WaitForItemSelection", WaitForItemSelection);
  t.Value("WaitForDestinationSelection", WaitForDestinationSelection);
}

std::unique_ptr<IQuestGuidelineProcessor> QuestGuidelineProcessorFactory::Create(
    const std::shared_ptr<const meta::AbstractQuestGuideline>& guideline, const meta::QuestGuidelineInfo& info) const {
  auto tapAndTap = engine::As<meta::QuestTapAndTapItemInteractionGuidelineData>(guideline);
  // The item part is required because the constructor and OnItemTouched read it without a check.
  // The destination part may be null, and its state then activates no alert.
  if (!tapAndTap || !tapAndTap->ItemGuidelineData) return nullptr;
  return std::make_unique<TapAndTapItemInteractionGuidelineProcessor>(_eventManager, _alertNotificationManager,
                                                                      std::move(tapAndTap), info);
}

TapAndTapItemInteractionGuidelineProcessor::TapAndTapItemInteractionGuidelineProcessor(
    core::EventManager& eventManager, meta::IAlertNotificationManager& alertNotificationManager,
    std::shared_ptr<const meta::QuestTapAndTapItemInteractionGuidelineData> questGuidelineData,
    const meta::QuestGuidelineInfo& questGuidelineInfo)
    : _eventManager(eventManager),
      _alertNotificationManager(alertNotificationManager),
      _questGuidelineData(std::move(questGuidelineData)),
      _questGuidelineInfo(questGuidelineInfo) {
  // Reads the member, as the parameter of the same data has been moved from by now.
  AddState(State::WaitForItemSelection, _questGuidelineData->ItemGuidelineData.get());
  AddState(State::WaitForDestinationSelection, _questGuidelineData->DestinationGuidelineData.get());
  _eventManager.Subscribe<ItemSelectedEventArgs>(
      [this](const auto& eventArgs) { OnItemTouched(eventArgs.SelectedItem); }, this);
  _eventManager.Subscribe<ItemDragStartedEventArgs>(
      [this](const auto& eventArgs) { OnItemTouched(eventArgs.DraggableItem); }, this);
  _eventManager.Subscribe<ItemDragFinishedEventArgs>(
      [this](const auto& eventArgs) { OnItemTouched(eventArgs.DraggableItem); }, this);
  _stateMachine.SwitchTo(State::WaitForItemSelection);
}

TapAndTapItemInteractionGuidelineProcessor::~TapAndTapItemInteractionGuidelineProcessor() {
  // The handlers capture this, so they have to go before the object does. The key is the one given
  // to Subscribe.
  _eventManager.UnsubscribeByKey(this);
  _stateMachine.Shutdown();
}

void TapAndTapItemInteractionGuidelineProcessor::AddState(State state, const meta::AbstractQuestGuideline* guideline) {
  // Created once for each state and captured by both handlers, so leaving a state takes down the
  // same alert that entering it put up.
  const auto alert = guideline ? guideline->CreateNotificationData(_questGuidelineInfo) : nullptr;
  _stateMachine.Add(
      state,
      [this, alert] {
        if (alert) _alertNotificationManager.ActivateAlert(alert);
      },
      {}, [this, alert] { _alertNotificationManager.DeactivateAlert(alert); });
}

void TapAndTapItemInteractionGuidelineProcessor::OnItemTouched(const items::ItemPtr& item) {
  // Goes on only from the first state and with a matching item. When a matching item's drag
  // starts, the destination is shown, and the next touch, such as the end of that drag, leads
  // back. A null item also leads back.
  const bool isTaken = _stateMachine.CurrentStateIs(State::WaitForItemSelection) && item &&
                       IsNullOrCompatible(_questGuidelineData->ItemGuidelineData->ItemsFilter, *item);
  const State next = isTaken ? State::WaitForDestinationSelection : State::WaitForItemSelection;
  // A wrong item touched in the first state changes nothing, so its alert isn't restarted.
  if (!_stateMachine.CurrentStateIs(next)) _stateMachine.SwitchTo(next);
}

}  // namespace ui
