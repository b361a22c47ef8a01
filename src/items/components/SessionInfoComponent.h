#pragma once

#include <cstdint>

#include "items/model/AbstractItemComponent.h"
#include "items/model/Item.h"

namespace items {

// Makes an item represent a battle session, so that filters and formulas can check the session.
class SessionInfoComponent final : public AbstractItemComponent {
 public:
  ENGINE_TYPE(SessionInfoComponent)
  int32_t PlayersCount = 0;  // selects the session's configuration of players

  std::unique_ptr<AbstractItemComponent> Clone() const override;
};

namespace ItemUtils {

ItemPtr CreateSessionInfoItem(int32_t playersCountConfiguration);

}  // namespace ItemUtils
}  // namespace items
