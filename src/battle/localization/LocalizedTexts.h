#pragma once

#include <string>

namespace core {
struct LocalizedReference;
}

namespace battle {

// As it reads now, in the player's language; empty without a reference.
std::string TextOf(const core::LocalizedReference& reference);

}  // namespace battle
