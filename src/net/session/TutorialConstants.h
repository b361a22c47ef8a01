#pragma once

#include "core/values/UniqueId.h"

namespace net::TutorialConstants {

// The account for the tutorial, the same on every device.
extern const core::UniqueId TutorialAccountId;
// The quest of the tutorial.
extern const core::UniqueId TutorialQuestDataId;

}  // namespace net::TutorialConstants
