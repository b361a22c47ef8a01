/*
 * Registers the names of the three policies by which filters combine or invert their results.
 */
#include "items/filters/IItemsFilter.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void Describe(engine::TypeBuilder<FilterPolicy>& t) {
  t.Value("WithAll", FilterPolicy::WithAll);
  t.Value("WithAny", FilterPolicy::WithAny);
  t.Value("WithNone", FilterPolicy::WithNone);
}

}  // namespace items
