#pragma once

#include <cstdint>
#include <memory>
#include <utility>

#include "engine/base/Flags.h"
#include "engine/types/TypeInfo.h"

namespace core {

// The result of comparing two values, as flags. For ordered types, NotEqual is combined with Less or Greater.
enum class CompareResult : int32_t { Equal = 0, NotEqual = 1, Less = 2, Greater = 4 };
void Describe(engine::TypeBuilder<CompareResult>& t);
ENGINE_FLAGS(CompareResult);

// A variable of scripts. All users of a blackboard share the same object and see its changes. Setting or adding a value
// of another type, or null, has no effect, and comparing to it returns NotEqual, unless a class says otherwise.
class IBlackboardProperty {
 public:
  ENGINE_INTERFACE(IBlackboardProperty)
  virtual void Set(const IBlackboardProperty* value) = 0;
  virtual void Add(const IBlackboardProperty* value) = 0;
  // Compares `value` to this variable: Greater means that `value` is greater.
  virtual CompareResult Compare(const IBlackboardProperty* value) const = 0;
  virtual std::unique_ptr<IBlackboardProperty> Clone() const = 0;
};

// The base of most variables. Add has no effect unless the derived class defines it.
//
//   class ExitZoneIdProperty final : public ValueProperty<ExitZoneIdProperty, int32_t> {
//    public:
//     ENGINE_TYPE(ExitZoneIdProperty)
//     using ValueProperty::ValueProperty;
//   };
//
// The source file, which includes TypeBuilder.h, describes the class:
//
//   void ExitZoneIdProperty::Describe(engine::TypeBuilder<ExitZoneIdProperty>& t) { DescribeProperty(t); }
template <class Derived, class T>
class ValueProperty : public IBlackboardProperty {
 public:
  ValueProperty() = default;
  explicit ValueProperty(T value) : Value(std::move(value)) {}

  T Value{};

  void Set(const IBlackboardProperty* value) override {
    if (const Derived* same = Same(value)) Value = same->Value;
  }
  void Add(const IBlackboardProperty*) override {}
  CompareResult Compare(const IBlackboardProperty* value) const override {
    const Derived* same = Same(value);
    return same && same->Value == Value ? CompareResult::Equal : CompareResult::NotEqual;
  }
  std::unique_ptr<IBlackboardProperty> Clone() const override {
    auto clone = std::make_unique<Derived>();
    clone->Value = Value;
    return clone;
  }

 protected:
  template <class Builder>
  static void DescribeProperty(Builder& t) {
    t.TypeId(Derived::StaticType().Name()).template Implements<IBlackboardProperty>();
    t.Field("Value", &ValueProperty::Value);
  }
  // Null for a value of another type.
  static const Derived* Same(const IBlackboardProperty* value) { return engine::As<const Derived>(value); }
};

}  // namespace core
