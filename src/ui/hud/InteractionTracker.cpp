/*
 * Compares the character's state with the last look in each Update and starts, refreshes or ends
 * the display of its work. Interactions and reloads share _isStarted, _currentData and Finish, so
 * each of the two handlers steps back while the other kind is running. A cancel request goes out
 * through _cancel, at once or from a later Update.
 */
#include "ui/hud/InteractionTracker.h"

#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/rules/world/InteractionData.h"
#include "ui/controllers/progress/InteractionProgressController.h"
#include "ui/hud/InGameHudController.h"

namespace ui {

using items::InteractionId;
using Action = battle::CharacterBase::Action;

// Whether the character works on items, or still frees its hands for that.
static bool IsWorking(const battle::IHudDataProvider& dataProvider) {
  const auto action = dataProvider.TryGetCharacterAction();
  return dataProvider.IsInteracting() &&
         (action == Action::RemoveEquipment || action == Action::BeforeContinuousOperation ||
          action == Action::PerformingContinuousOperation);
}

void InteractionTracker::Update(const battle::IHudDataProvider& dataProvider) {
  // The order matters: HandleReloading reads the fresh _isInteracting, while HandleInteraction
  // sees _isReloading from the previous Update. An interaction that follows a reload is therefore
  // picked up one Update after the reload has ended.
  _isInteracting = HandleInteraction(dataProvider);
  _isReloading = HandleReloading();
  const auto action = dataProvider.TryGetCharacterAction();
  // HandleInteraction sets no data for a ladder, and Finish clears it in an Update without work,
  // so a climb gets its rules here.
  if (action == Action::ClimbLadder && !_currentData)
    _currentData = &_interactions.GetDataOrDefault(InteractionId::ClimbLadder);
  _isStunned = action == Action::StunPerforming;
  // A waiting request ends in one of two ways: the work starts and is cancelled, or the character
  // stops working and the request lapses.
  if (_isCancelWaiting && (_isStarted || !IsWorking(dataProvider))) {
    _isCancelWaiting = false;
    if (_isStarted) _cancel();
  }
}

bool InteractionTracker::TryCancel(const battle::IHudDataProvider& dataProvider) {
  if (dataProvider.TryGetCharacterAction() == Action::ClimbLadder) return false;  // one gets off at its ends
  if (_isStarted)
    _cancel();
  else
    _isCancelWaiting = IsWorking(dataProvider);
  return _isStarted || _isCancelWaiting;
}

void InteractionTracker::Reset() {
  Finish();
  _isInteracting = _isReloading = _isStunned = _isCancelWaiting = false;
}

// Follows the character's interaction and returns whether there is one. A reload that is already shown goes first.
bool InteractionTracker::HandleInteraction(const battle::IHudDataProvider& dataProvider) {
  if (_isReloading) return false;
  const auto info = dataProvider.TryGetInteractionInfo();
  if (!info) {
    Finish();
    return false;
  }
  const auto id = static_cast<InteractionId>(info->InteractionDataId);
  if (id == InteractionId::InspectDroppedItem) {
    _currentData = &_interactions.GetDataOrDefault(id);
    _inspectedItemId = info->InteractableId;
    _inspectionStartedTick = info->StartedTick;
  } else if (id != InteractionId::ClimbLadder) {
    if (_isStarted) {
      _progress.SetTimePassed(info->PassedTime);
    } else {
      Start(*info);
    }
  }
  _isStarted = true;
  return true;
}

void InteractionTracker::Start(const battle::InteractionInfo& info) {
  const auto id = static_cast<InteractionId>(info.InteractionDataId);
  _currentData = &_interactions.GetDataOrDefault(id);
  if (_hud.TrySetInteraction(id, info.FullDuration, info.CanBeStopped)) return;
  _progress.InitializeFrom(*_currentData, info.CanBeStopped ? _cancel : std::function<void()>());
  _progress.StartInteraction(info.FullDuration, info.FullDuration);
  _progress.SetVisible(true);
}

bool InteractionTracker::HandleReloading() {
  if (_isInteracting) return false;
  if (!_hud.IsReloading()) {
    Finish();
    return false;
  }
  if (_isStarted) return true;
  const battle::ReloadingInfo& info = _hud.ReloadingInfo();
  const InteractionId id =
      info.IsLoadMagazineWithCartridges ? InteractionId::ReloadingMagazine : InteractionId::Reloading;
  _currentData = &_interactions.GetDataOrDefault(id);
  // The result is ignored: a reload that no button takes isn't shown in the middle of the screen
  // either.
  _hud.TrySetInteraction(id, info.ExpectedDuration, false);
  _isStarted = true;
  return true;
}

void InteractionTracker::Finish() {
  _inspectedItemId = {};
  _currentData = nullptr;
  // Idle Updates come here repeatedly, and the exchange lets only the first one after some work
  // touch the views. The data above is cleared regardless, because a climb can set it without
  // _isStarted.
  if (!std::exchange(_isStarted, false)) return;
  _progress.SetVisible(false);
  _hud.SetCancelDisabled();  // an interrupted interaction ends before its countdown
}

}  // namespace ui
