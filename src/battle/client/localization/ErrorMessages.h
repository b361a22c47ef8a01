#pragma once

#include "battle/client/localization/MessageBoxConfiguration.h"

namespace items {
struct ErrorInfo;
}

namespace battle {

// Returns the message for an operation that the rules refused: the text of the rule itself, or else the general text
// for its error code.
MessageBoxConfiguration MessageFor(const items::ErrorInfo& errorInfo);

}  // namespace battle
