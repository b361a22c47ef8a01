/*
 * Registers the script variable for one item generator and the one for a list of them, both
 * through the shared DescribeProperty.
 */
#include "items/spawn/ItemAtSpawnPointProperty.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void ItemAtSpawnPointProperty::Describe(engine::TypeBuilder<ItemAtSpawnPointProperty>& t) {
  DescribeProperty(t);
}
void ListItemAtSpawnPointProperty::Describe(engine::TypeBuilder<ListItemAtSpawnPointProperty>& t) {
  DescribeProperty(t);
}

}  // namespace items
