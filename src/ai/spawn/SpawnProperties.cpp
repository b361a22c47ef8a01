/*
 * Describes both preset id properties through DescribeProperty alone, with no fields added by
 * either type.
 */
#include "ai/spawn/SpawnProperties.h"

#include "engine/types/TypeBuilder.h"

namespace ai {

void BotPresetIdProperty::Describe(engine::TypeBuilder<BotPresetIdProperty>& t) {
  DescribeProperty(t);
}
void ListBotPresetIdProperty::Describe(engine::TypeBuilder<ListBotPresetIdProperty>& t) {
  DescribeProperty(t);
}

}  // namespace ai
