/*
 * Gives fake processors a base whose functions ignore their arguments and return false or null
 * where a value is due. Execute drops its callback without calling it, so a test that waits for a
 * result must override it. The fixture's SendToServer overrides only ReceiveOperation, to catch an
 * answer.
 */
#pragma once

#include "items/operations/processing/IItemsOperationProcessor.h"

namespace items {

// A processor that does nothing. Tests override the functions that they need.
class IdleProcessor : public IItemsOperationProcessor {
 public:
  bool IsBattleSession() const override { return false; }
  void Update(float) override {}
  bool Execute(const ItemOperationPtr&, ResultCallback, const core::ConnectionIdPtr&) override { return false; }
  bool CanExecute(AbstractItemOperation&, const core::ConnectionIdPtr&) override { return false; }
  void ReceiveOperation(const ItemOperationPtr&, const core::ConnectionIdPtr&) override {}
  bool HasContinuousOperationInProgress(int32_t, int32_t) const override { return false; }
  void Cancel(int32_t, const core::ConnectionIdPtr&) override {}
  void Abort(const core::ConnectionIdPtr&) override {}
  const engine::TypeInfo* GetOperationType(int32_t) const override { return nullptr; }
};

}  // namespace items
