/*
 * Describes the notification's type and its one field to the type system, and compares two
 * notifications by content.
 */
#include "meta/account/AccountCountersResetNotification.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace meta {

void AccountCountersResetNotification::Describe(engine::TypeBuilder<AccountCountersResetNotification>& t) {
  t.TypeId("AccountCountersResetNotification").Implements<core::INotificationData>();
  t.Field("CountersToReset", &AccountCountersResetNotification::CountersToReset).Key(0);
}

bool AccountCountersResetNotification::Equals(const core::INotificationData& other) const {
  const auto* reset = engine::As<AccountCountersResetNotification>(&other);
  // A missing list differs from an empty one.
  if (!reset || CountersToReset.has_value() != reset->CountersToReset.has_value()) return false;
  if (!CountersToReset) return true;
  // With equal sizes, looking in one direction is enough as long as neither list repeats a
  // counter.
  return CountersToReset->size() == reset->CountersToReset->size() &&
         std::ranges::all_of(*reset->CountersToReset, [this](items::CounterType counter) {
           return std::ranges::find(*CountersToReset, counter) != CountersToReset->end();
         });
}

}  // namespace meta
