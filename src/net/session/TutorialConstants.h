#pragma once

#include "core/values/UniqueId.h"

namespace net::TutorialConstants {

// As whom the tutorial is played, on every device.
extern const core::UniqueId TutorialAccountId;
// What the player has to do there.
extern const core::UniqueId TutorialQuestDataId;

}  // namespace net::TutorialConstants
