/*
 * Turns what the performance manager reports into a single connection state and shows it as a
 * sign. The controller binds its data to the view once, when it is injected; from then on
 * SparseTick only changes two properties, and the view's bindings follow them. The view itself
 * knows nothing of the manager.
 */
#include "ui/hud/ConnectionIssues.h"

#include "battle/client/services/PerformanceManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

using ConnectionState = ConnectionStatusViewData::ConnectionState;

void Describe(engine::TypeBuilder<ConnectionState>& t) {
  t.Value("Normal", ConnectionState::Normal).Value("HighLatency", ConnectionState::HighLatency);
  t.Value("LostConnection", ConnectionState::LostConnection).Value("WeakConnection", ConnectionState::WeakConnection);
}

void ConnectionStatusView::Describe(engine::TypeBuilder<ConnectionStatusView>& t) {
  t.Base<BaseView>();
  t.Field("_connectionState", &ConnectionStatusView::_connectionState);
  t.Field("_connectionStateSwitcher", &ConnectionStatusView::_connectionStateSwitcher);
  t.Field("_showStatusBinding", &ConnectionStatusView::_showStatusBinding);
}

void ConnectionStatusView::Initialize(ConnectionStatusViewData& viewData) {
  // Two bindings follow the same property, so the style and the switcher change together.
  _connectionState.Bind(viewData.CurrentConnectionState);
  _connectionStateSwitcher.Bind(viewData.CurrentConnectionState);
  _showStatusBinding.Bind(viewData.ShowStatus);
}

// Mirrors Initialize: a binding added there needs its Clear here.
void ConnectionStatusView::Cleanup(ConnectionStatusViewData&) {
  _connectionState.Clear();
  _connectionStateSwitcher.Clear();
  _showStatusBinding.Clear();
}

void ConnectionIssuesController::Describe(engine::TypeBuilder<ConnectionIssuesController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ConnectionIssuesController::_view);
}

void ConnectionIssuesController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_performanceManager);
  View().Bind(_statusViewData);
}

void ConnectionIssuesController::SparseTick(float) {
  // The first true condition wins, so the order sets the priority: a connection that is both lost
  // and slow is reported as LostConnection.
  const auto state = _performanceManager->HasLostConnection()   ? ConnectionState::LostConnection
                     : _performanceManager->HasWeakConnection() ? ConnectionState::WeakConnection
                     : _performanceManager->HasHighLatency()    ? ConnectionState::HighLatency
                                                                : ConnectionState::Normal;
  // Set before the visibility, so a sign that appears already has the look of the new state.
  _statusViewData.CurrentConnectionState.OnNext(state);
  _statusViewData.ShowStatus.OnNext(state != ConnectionState::Normal);
}

}  // namespace ui
