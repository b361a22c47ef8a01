/*
 * Keeps the weight display in step with the character's attributes. InitializeFrom subscribes to
 * their changes but draws nothing itself; the numbers reach the view with the next change or when
 * the controller is shown.
 */
#include "ui/items/screens/character/OverallWeightController.h"

#include <utility>

#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "meta/attributes/LobbyAttributeManager.h"

namespace ui {

void OverallWeightController::Describe(engine::TypeBuilder<OverallWeightController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &OverallWeightController::_view);
}

void OverallWeightController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager);
}

void OverallWeightController::InitializeFrom(const items::IAttributesDataProvider& attributesDataProvider) {
  // Ends an earlier subscription first, so that a repeated call doesn't leave two of them.
  Shutdown();
  _attributesDataProvider = &attributesDataProvider;
  _eventManager->Subscribe<meta::AttributesChangedEventArgs>([this](const auto&) { Refresh(); }, this);
}

void OverallWeightController::Shutdown() {
  // Clearing the provider also marks the subscription as ended, which makes repeated calls
  // harmless, such as Shutdown followed by OnDestroy.
  if (std::exchange(_attributesDataProvider, nullptr)) _eventManager->UnsubscribeByKey(this);
}

void OverallWeightController::SetVisible(bool value) {
  // Refreshed before it appears, so that no outdated weight is seen.
  if (value) Refresh();
  AbstractController::SetVisible(value);
}

void OverallWeightController::Refresh() const {
  if (!_attributesDataProvider) return;
  View().UpdateWeightView(_attributesDataProvider->GetCarryingWeight(),
                          _attributesDataProvider->GetCarryingWeightLimit(),
                          _attributesDataProvider->GetOverweightLevel());
}

}  // namespace ui
