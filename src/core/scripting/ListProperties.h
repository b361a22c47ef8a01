/*
 * Defines variables that hold lists of other variables, with one template that supplies
 * assignment, cloning and description for the concrete types below it. Elements are held by shared
 * pointers, so copying the vector shares them, and only Clone makes new ones.
 */
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/scripting/Properties.h"

namespace core {

namespace detail {
// Being noreturn lets Compare call this without a return statement.
[[noreturn]] void ThrowNotForLists();
}

// A list of variables of one type. After Set, both lists share their variables; a clone has its own. Adding or
// comparing lists throws.
template <class Derived, class Element>
class ListProperty : public IBlackboardProperty {
 public:
  // An absent list differs from an empty one; Set and Clone preserve the difference.
  std::optional<std::vector<std::shared_ptr<Element>>> Value;

  void Set(const IBlackboardProperty* value) override {
    // A source of another type leaves this list unchanged.
    if (const auto* same = engine::As<const Derived>(value)) Value = same->Value;
  }
  void Add(const IBlackboardProperty*) override { detail::ThrowNotForLists(); }
  CompareResult Compare(const IBlackboardProperty*) const override { detail::ThrowNotForLists(); }
  std::unique_ptr<IBlackboardProperty> Clone() const override {
    auto clone = std::make_unique<Derived>();
    clone->Value = Value;
    // The copy above still shares its elements, so each is replaced by its own clone; null entries
    // stay null. The cast relies on an element's Clone returning an Element.
    if (clone->Value)
      for (std::shared_ptr<Element>& element : *clone->Value)
        if (element) element = std::shared_ptr<Element>(static_cast<Element*>(element->Clone().release()));
    return clone;
  }

 protected:
  template <class Builder>
  static void DescribeProperty(Builder& t) {
    t.TypeId(Derived::StaticType().Name()).template Implements<IBlackboardProperty>();
    t.Field("Value", &ListProperty::Value);
  }
};

class ListBooleanProperty : public ListProperty<ListBooleanProperty, BooleanProperty> {
 public:
  ENGINE_TYPE(ListBooleanProperty)
};
class ListIntegerProperty : public ListProperty<ListIntegerProperty, IntegerProperty> {
 public:
  ENGINE_TYPE(ListIntegerProperty)
};
class ListFloatProperty : public ListProperty<ListFloatProperty, FloatProperty> {
 public:
  ENGINE_TYPE(ListFloatProperty)
};
class ListVector3Property : public ListProperty<ListVector3Property, Vector3Property> {
 public:
  ENGINE_TYPE(ListVector3Property)
};
class ListQuaternionProperty : public ListProperty<ListQuaternionProperty, QuaternionProperty> {
 public:
  ENGINE_TYPE(ListQuaternionProperty)
};
class ListUniqueIdProperty : public ListProperty<ListUniqueIdProperty, UniqueIdProperty> {
 public:
  ENGINE_TYPE(ListUniqueIdProperty)
};

}  // namespace core
