/*
 * Connects a check of the connection, made once a second, with the sign that displays its result.
 * The controller owns the data and writes to it, while the view only binds to it.
 */
#pragma once

#include "core/time/SparseUpdateManager.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/Bindings.h"
#include "ui/controllers/UiStyleBinding.h"

namespace battle {
class PerformanceManager;
}

namespace ui {

struct ConnectionStatusViewData {
  // The numbers, from 0 for Normal to 3 for WeakConnection, don't rank the states by severity, so
  // don't compare them with < or >.
  enum class ConnectionState : int32_t { Normal, HighLatency, LostConnection, WeakConnection };
  // As a friend this is a function of namespace ui and not a member, although the enum is nested.
  friend void Describe(engine::TypeBuilder<ConnectionState>& t);

  Property<ConnectionState> CurrentConnectionState;
  // False only in the Normal state.
  Property<bool> ShowStatus;
};

// A small sign with a look for each state of the connection.
class ConnectionStatusView final : public BoundView<ConnectionStatusViewData> {
 public:
  ENGINE_TYPE(ConnectionStatusView)

 private:
  void Initialize(ConnectionStatusViewData& viewData) override;
  void Cleanup(ConnectionStatusViewData& viewData) override;

  UiStyleBinding<ConnectionStatusViewData::ConnectionState> _connectionState;
  SwitcherBinding<ConnectionStatusViewData::ConnectionState> _connectionStateSwitcher;
  BaseViewBinding _showStatusBinding;
};

// Warns the player when the battle server answers slowly or not at all.
class ConnectionIssuesController final : public GenericController<ConnectionStatusView>, public core::ISparseTickable {
 public:
  ENGINE_TYPE(ConnectionIssuesController)
  void InjectFrom(engine::Scope& scope) override;

  // A change can therefore take about a second to show.
  int32_t GetUpdateFrequencyPerSecond() const override { return 1; }
  void SparseTick(float deltaTime) override;

 private:
  ConnectionStatusViewData _statusViewData;
  const battle::PerformanceManager* _performanceManager = nullptr;
};

}  // namespace ui
