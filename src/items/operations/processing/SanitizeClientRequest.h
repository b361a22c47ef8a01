#pragma once

#include <string_view>

#include "core/wire/IConnectionId.h"

namespace items {

class AbstractItemOperation;
class ItemsOperationContext;

// Mark of operations that players use on each other, such as buying from a trader: they have rules of their own instead
// of the one about looting.
inline constexpr std::string_view kUsedOnPlayers = "UsedOnPlayers";

// Everything that an authority doesn't take from a client, in one place. It reads the descriptions of the classes, so
// that a new operation needs nothing but the mark kSentByClients.
//
// Fields by which servers skip rules (SkipCanExecute, IgnoreBusyCheck, AccessOverride, SkipParentChange) are set back,
// whatever was sent. False, with a log entry, for a request that must not be executed:
// - its class is for servers alone, or an answer;
// - the sender has no account;
// - in a battle, one of the ids in its fields names an equipment of another player, or an item anywhere in it, and the
//   sender has no right to loot that player. Classes with the mark kUsedOnPlayers are exempt.
bool SanitizeClientRequest(AbstractItemOperation& request, const ItemsOperationContext& context,
                           const core::ConnectionIdPtr& sender);

}  // namespace items
