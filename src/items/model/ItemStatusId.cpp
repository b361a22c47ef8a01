/*
 * Changes a set of status flags by a mode, and supplies one shared provider object that holds no
 * data. That object ignores writes, answers that nothing is inspected and reports no flags. It
 * logs an error on each call, so its use shows up in the log while the caller goes on.
 */
#include "items/model/ItemStatusId.h"

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace items {

void Describe(engine::TypeBuilder<ItemStatusId>& t) {
  t.Value("None", ItemStatusId::None).Value("Mint", ItemStatusId::Mint);
  t.Value("Free", ItemStatusId::Free).Value("FromMarket", ItemStatusId::FromMarket);
}

ItemStatusId ChangeStatuses(ItemStatusId statuses, ItemStatusId change, StatusMode mode) {
  switch (mode) {
    case StatusMode::Add:
      return statuses | change;
    case StatusMode::Remove:
      // Statuses Mint and Free (3) without Free (2) leave Mint: 3 & ~2 = 1. Removing a flag that
      // isn't set changes nothing.
      return statuses & ~change;
    case StatusMode::Replace:
      return change;
  }
  // Reached only for a value outside the enum, since each named mode returns above.
  throw engine::OutOfRange("mode");
}

namespace {

const engine::Logger kLog = engine::Logger::Get("NullAccountItemProvider");

class NullItemStatusProvider final : public IItemStatusProvider {
 public:
  void SetIsInspected(const core::UniqueId&, bool) override {
    kLog.Error("Trying set IsInspected status into NullItemStatusProvider");
  }
  bool IsInspected(const core::UniqueId&) const override {
    kLog.Error("Trying get IsInspected status from NullItemStatusProvider");
    return false;
  }
  ItemStatusId GetItemStatusId(const core::UniqueId&) const override {
    kLog.Error("Trying get item status from NullItemStatusProvider");
    return ItemStatusId::None;
  }
};

}  // namespace

IItemStatusProvider& IItemStatusProvider::Null() {
  static NullItemStatusProvider provider;
  return provider;
}

}  // namespace items
