#pragma once

#include "battle/client/localization/MessageBoxConfiguration.h"

namespace items {
struct ErrorInfo;
}

namespace battle {

// Why the rules have refused something, in words: those of the rule, or else the general ones for the error.
MessageBoxConfiguration MessageFor(const items::ErrorInfo& errorInfo);

}  // namespace battle
