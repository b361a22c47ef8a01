#pragma once

#include <cstdint>
#include <vector>

#include "items/mailbox/Mailbox.h"

namespace items {
class IItemsManager;
}

namespace net::OfflineLetterFactory {

// Letters with which a mailbox can be tried out.
std::vector<items::Letter> CreateInitialLetters(int32_t letterCount, items::IItemsManager& itemsManager);

}  // namespace net::OfflineLetterFactory
