/*
 * Picks the rule set that a raid's scope hands out as IBattleSessionConfiguration: the tutorial's
 * if isTutorial is set, otherwise the normal raid's.
 */
#include "battle/rules/session/BattleSessionConfiguration.h"

#include "engine/scope/ScopeBuilder.h"

namespace battle {

void AddRaidConfiguration(engine::ScopeBuilder& builder, bool isTutorial) {
  if (isTutorial)
    builder.Single<TutorialSessionConfiguration>().As<IBattleSessionConfiguration>();
  else
    builder.Single<BattleSessionConfiguration>().As<IBattleSessionConfiguration>();
}

}  // namespace battle
