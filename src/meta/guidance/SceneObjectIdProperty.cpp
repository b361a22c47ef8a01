/*
 * Describes two script variable types and gives the single one its rules for adding, comparing and
 * cloning; the list type adds only its description.
 */
#include "meta/guidance/SceneObjectIdProperty.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace meta {

void SceneObjectIdProperty::Describe(engine::TypeBuilder<SceneObjectIdProperty>& t) {
  DescribeProperty(t);
}

void SceneObjectIdProperty::Add(const IBlackboardProperty*) {
  throw engine::NotSupported("Ids of scene objects can't be added");
}

core::CompareResult SceneObjectIdProperty::Compare(const IBlackboardProperty* value) const {
  const SceneObjectIdProperty* other = Same(value);
  // Both pointers are tested before the ids are compared, so a variable without a value isn't even
  // equal to itself.
  const bool isEqual = other && Value && other->Value && *Value == *other->Value;
  return isEqual ? core::CompareResult::Equal : core::CompareResult::NotEqual;
}

std::unique_ptr<core::IBlackboardProperty> SceneObjectIdProperty::Clone() const {
  // Copies the id itself, so an ItemId found later for the clone doesn't reach the original.
  return std::make_unique<SceneObjectIdProperty>(Value ? std::make_shared<SceneObjectId>(*Value) : nullptr);
}

void ListSceneObjectIdProperty::Describe(engine::TypeBuilder<ListSceneObjectIdProperty>& t) {
  DescribeProperty(t);
}

}  // namespace meta
