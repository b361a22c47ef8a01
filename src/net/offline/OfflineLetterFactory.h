#pragma once

#include <cstdint>
#include <vector>

#include "items/mailbox/Mailbox.h"

namespace items {
class IItemsManager;
}

namespace net::OfflineLetterFactory {

// Makes letters for testing a mailbox.
std::vector<items::Letter> CreateInitialLetters(int32_t letterCount, items::IItemsManager& itemsManager);

}  // namespace net::OfflineLetterFactory
