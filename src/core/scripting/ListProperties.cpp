/*
 * Describes the list variable types to the type system through the DescribeProperty they inherit,
 * and holds the exception that their Add and Compare share.
 */
#include "core/scripting/ListProperties.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace core {

// Defined here rather than in the template, so that the header doesn't need the engine's error
// types.
void detail::ThrowNotForLists() {
  throw engine::NotImplemented("Lists can be neither added nor compared");
}

void ListBooleanProperty::Describe(engine::TypeBuilder<ListBooleanProperty>& t) {
  DescribeProperty(t);
}
void ListIntegerProperty::Describe(engine::TypeBuilder<ListIntegerProperty>& t) {
  DescribeProperty(t);
}
void ListFloatProperty::Describe(engine::TypeBuilder<ListFloatProperty>& t) {
  DescribeProperty(t);
}
void ListVector3Property::Describe(engine::TypeBuilder<ListVector3Property>& t) {
  DescribeProperty(t);
}
void ListQuaternionProperty::Describe(engine::TypeBuilder<ListQuaternionProperty>& t) {
  DescribeProperty(t);
}
void ListUniqueIdProperty::Describe(engine::TypeBuilder<ListUniqueIdProperty>& t) {
  DescribeProperty(t);
}

}  // namespace core
