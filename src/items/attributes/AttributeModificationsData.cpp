/*
 * Registers the fields of a modification row with the type system. The key strings have to match
 * the data, so renaming a member must not change them.
 */
#include "items/attributes/AttributeModificationsData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void AttributeModificationsData::Describe(engine::TypeBuilder<AttributeModificationsData>& t) {
  t.Field("Id", &AttributeModificationsData::Id);
  t.Field("IsGlobal", &AttributeModificationsData::IsGlobal);
  t.Field("UnlockRequirement", &AttributeModificationsData::UnlockRequirement);
  t.Field("ModificationSource", &AttributeModificationsData::ModificationSource);
}

}  // namespace items
