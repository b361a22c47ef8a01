/*
 * Describes a text shown during a raid and compares two of them. The description gives each field
 * a number besides its name. The comparison looks at what is shown and how it is ranked, and
 * leaves out how long it stays.
 */
#include "meta/notifications/BattleSessionNotification.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void BattleSessionNotification::Describe(engine::TypeBuilder<BattleSessionNotification>& t) {
  t.TypeId("BattleSessionNotification").Implements<core::INotificationData, core::IMarkAsReadOnSessionFinished>();
  // The keys run from 0 to 6 and each is used once, so a further field needs a number of its own.
  t.Field("Text", &BattleSessionNotification::Text).Key(0);
  t.Field("NpcBioId", &BattleSessionNotification::NpcBioId).Key(1);
  t.Field("Priority", &BattleSessionNotification::Priority).Key(2);
  t.Field("Color", &BattleSessionNotification::Color).Key(3);
  t.Field("IsPinned", &BattleSessionNotification::IsPinned).Key(4);
  t.Field("Duration", &BattleSessionNotification::Duration).Key(5);
  t.Field("PinOrder", &BattleSessionNotification::PinOrder).Key(6);
}

bool BattleSessionNotification::Equals(const core::INotificationData& other) const {
  const auto* notification = engine::As<BattleSessionNotification>(&other);
  // Two notifications that differ just in Duration, say 5 and 10 seconds, are equal; with PinOrder
  // 1 and 2 they aren't.
  return notification && notification->Text == Text && notification->NpcBioId == NpcBioId &&
         notification->Priority == Priority && notification->Color == Color && notification->PinOrder == PinOrder;
}

}  // namespace meta
