#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "core/values/UniqueId.h"

namespace battle {
class IHudDataProvider;
class IInteractionDataRepository;
struct InteractionData;
struct InteractionInfo;
}  // namespace battle

namespace ui {

class InGameHudController;
class InteractionProgressController;

// Follows the work that the character is doing, such as a search, a repair or a reload. Shows the progress in the
// button of the HUD that belongs to the work, or else in the middle of the screen.
class InteractionTracker {
 public:
  // The arguments have to outlive the tracker. `cancel` is called when the player wants to stop the work.
  InteractionTracker(InGameHudController& hud, InteractionProgressController& progress,
                     const battle::IInteractionDataRepository& interactionDataRepository, std::function<void()> cancel)
      : _hud(hud), _progress(progress), _interactions(interactionDataRepository), _cancel(std::move(cancel)) {}

  // Call it regularly. After each call for a character without work, everything is hidden.
  void Update(const battle::IHudDataProvider& dataProvider);
  // Call it when the character is gone.
  void Reset();

  bool IsStarted() const { return _isStarted; }  // there is work that the player may want to cancel
  // Cancels the work. Work for which the character still frees its hands is cancelled as soon as it begins, since it
  // can't be stopped earlier. Returns false if there is none.
  bool TryCancel(const battle::IHudDataProvider& dataProvider);
  bool IsStunned() const { return _isStunned; }
  // The rules for the current work; null without any.
  const battle::InteractionData* CurrentData() const { return _currentData; }
  // The item that the character has opened; empty for other work.
  const core::UniqueId& InspectedItemId() const { return _inspectedItemId; }
  uint32_t InspectionStartedTick() const { return _inspectionStartedTick; }

 private:
  bool HandleInteraction(const battle::IHudDataProvider& dataProvider);
  bool HandleReloading();
  void Start(const battle::InteractionInfo& info);
  void Finish();

  InGameHudController& _hud;
  InteractionProgressController& _progress;
  const battle::IInteractionDataRepository& _interactions;
  const std::function<void()> _cancel;
  const battle::InteractionData* _currentData = nullptr;
  core::UniqueId _inspectedItemId;
  uint32_t _inspectionStartedTick = 0;
  bool _isInteracting = false;  // at the last look, like the next two
  bool _isReloading = false;
  bool _isStunned = false;
  bool _isStarted = false;
  bool _isCancelWaiting = false;  // until the work has begun
};

}  // namespace ui
