#pragma once

#include <string_view>

#include "core/wire/IConnectionId.h"

namespace items {

class AbstractItemOperation;
class ItemsOperationContext;

// Marks operations that players use on each other, such as buying from a trader: these have rules of their own instead
// of the rule about looting.
inline constexpr std::string_view kUsedOnPlayers = "UsedOnPlayers";
// Marks operations that do at once what takes its time in battles, where another operation does it.
inline constexpr std::string_view kNotInBattles = "NotInBattles";

// Checks an operation that a client has sent to an authority, for all classes in one place. Reads the descriptions of
// the classes, so that a new operation only needs the mark kSentByClients.
//
// Resets fields by which servers skip rules (SkipCanExecute, IgnoreBusyCheck, AccessOverride, SkipParentChange).
// Returns false, with a log entry, for a request that must not be executed:
// - only servers may start the class, or it is a response;
// - the sender has no account;
// - in a battle, the sender is dead, or the class has the mark kNotInBattles;
// - in a battle, a field has the id of something that the sender can't use: it is out of reach, in a box that is
//   locked or wasn't searched, or belongs to a player whom the sender may not loot. Classes with the mark
//   kUsedOnPlayers are exempt.
bool SanitizeClientRequest(AbstractItemOperation& request, const ItemsOperationContext& context,
                           const core::ConnectionIdPtr& sender);

}  // namespace items
