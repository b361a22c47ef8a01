/*
 * Registers the names of the alert states with the type system, one for each value.
 */
#include "battle/rules/bots/IAIAgentsManager.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<AiAlertStateId>& t) {
  t.Value("Calm", AiAlertStateId::Calm);
  t.Value("Alert", AiAlertStateId::Alert);
  t.Value("Fight", AiAlertStateId::Fight);
}

}  // namespace battle
