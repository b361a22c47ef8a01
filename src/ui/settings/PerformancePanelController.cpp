/*
 * Writes performance figures to the debug overlay, with one class for raids and one for the
 * shelter. Each Tick looks up the overlay anew, does nothing unless it exists and is visible, and
 * replaces its whole text.
 */
#include "ui/settings/PerformancePanelController.h"

#include <algorithm>
#include <cmath>

#include "battle/client/photostudio/PhotoStudioManager.h"
#include "battle/client/services/PerformanceManager.h"
#include "engine/base/Numeric.h"
#include "engine/base/TextFormat.h"
#include "engine/entity/World.h"
#include "engine/replication/NetStats.h"
#include "ui/settings/DebugOverlay.h"

namespace ui {

void PerformancePanelController::Tick() {
  constexpr float kStateLimits[] = {100, 200, 300};  // milliseconds; longer round trips are in the worst state
  DebugOverlay* overlay = DebugOverlay::Instance();
  if (!overlay || !overlay->IsVisible()) return;
  const float roundTrip = _performanceManager.RttCounter.CurrentSampleValue();
  overlay->Clear();
  overlay->AppendText(engine::Format("RTT: {0}\nPL: {1} PH: {2}", roundTrip,
                                     _performanceManager.PredictionLoopCounter.CurrentSampleValue(),
                                     _performanceManager.FixedStepGroupUpdatesCounter.CurrentSampleValue()));
  // The index of the first limit above the round trip becomes the state: 99 gives 0, 100 gives 1,
  // 250 gives 2 and 300 gives 3. The limits must stay ascending, and the values of State must
  // follow this order.
  overlay->SetState(static_cast<DebugOverlay::State>(std::ranges::upper_bound(kStateLimits, roundTrip) - kStateLimits));
}

ShelterPerformancePanelController::ShelterPerformancePanelController(
    engine::World& world, const battle::PhotoStudioManager& photoStudioManager)
    : _world(world), _photoStudioManager(photoStudioManager) {}

void ShelterPerformancePanelController::Tick() {
  constexpr int kInterval = 10;
  DebugOverlay* overlay = DebugOverlay::Instance();
  // The counter is raised last in the condition, so frames with a hidden overlay don't count. Nine
  // visible frames are skipped and the tenth writes.
  if (!overlay || !overlay->IsVisible() || ++_frames < kInterval) return;
  _frames = 0;
  overlay->Clear();
  if (const auto* stats = _world.Single<engine::NetStats>())
    overlay->AppendText(engine::Format("RTT: {0}", engine::RoundHalfEven(stats->roundTrip)));
  overlay->AppendText(
      engine::Format("\nIcon: {0} MB", std::floor(_photoStudioManager.TextureMemory().AllocatedMBytes())));
}

}  // namespace ui
