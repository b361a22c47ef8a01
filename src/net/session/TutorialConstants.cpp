/*
 * Parses the two tutorial ids during static initialization, so static initializers in other source
 * files must not depend on them.
 */
#include "net/session/TutorialConstants.h"

namespace net {

const core::UniqueId TutorialConstants::TutorialAccountId =
    *core::UniqueId::Parse("202d6bf8-9845-498e-8a47-627cba08194a");
const core::UniqueId TutorialConstants::TutorialQuestDataId =
    *core::UniqueId::Parse("81979b44-6ccc-42a8-8db3-b45faaad4d66");

}  // namespace net
