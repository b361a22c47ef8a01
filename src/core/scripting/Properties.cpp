/*
 * Implements adding, comparing and describing for the basic variable types, plus typed writes to
 * variables whose type is unknown. Add and Compare first pass their argument through Same, which
 * yields null for another type: Add then changes nothing, and Compare returns a fixed result.
 * Comparisons go through Relate for single values and RelateAll for components, and report how the
 * argument relates to the variable's own value, not the reverse.
 */
#include "core/scripting/Properties.h"

#include <algorithm>
#include <array>

#include "core/values/MathUtils.h"
#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

// An ordered result also carries NotEqual, so a check for NotEqual accepts it as well as one for
// the direction.
constexpr CompareResult kGreater = CompareResult::Greater | CompareResult::NotEqual;
constexpr CompareResult kLess = CompareResult::Less | CompareResult::NotEqual;

// For a value of 5 and an own value of 3 the result is kGreater. Values without an order, such as
// a float NaN, pass none of the tests and end as NotEqual.
template <class T>
CompareResult Relate(const T& value, const T& own) {
  if (value > own) return kGreater;
  return value < own ? kLess : value == own ? CompareResult::Equal : CompareResult::NotEqual;
}

// Here equal() applies the given predicate to each pair, so a direction needs all components to
// agree. (2, 3, 4) against (1, 2, 3) is kGreater, but against (1, 3, 5) it is plain NotEqual.
template <size_t N>
CompareResult RelateAll(const std::array<float, N>& value, const std::array<float, N>& own) {
  if (std::ranges::equal(value, own, std::greater())) return kGreater;
  if (std::ranges::equal(value, own, std::less())) return kLess;
  return std::ranges::equal(value, own, MathUtils::Approx) ? CompareResult::Equal : CompareResult::NotEqual;
}

// Arrays let RelateAll treat vectors and quaternions alike.
std::array<float, 3> Components(const Vector3Data& v) {
  return {v.X, v.Y, v.Z};
}
std::array<float, 4> Components(const QuaternionData& q) {
  return {q.X, q.Y, q.Z, q.W};
}

// Signed overflow is undefined in C++, so the sum is made in unsigned numbers, which wrap:
// 2147483647 + 1 gives -2147483648.
int32_t WrappingSum(int32_t a, int32_t b) {
  return static_cast<int32_t>(static_cast<uint32_t>(a) + static_cast<uint32_t>(b));
}

// The result tells whether the variable had the requested type; otherwise nothing is written.
template <class Property, class T>
bool TrySet(IBlackboardProperty* property, const T& value) {
  auto* exact = engine::As<Property>(property);
  if (exact) exact->Value = value;
  return exact;
}

}  // namespace

// Names single results only; combinations such as kGreater have no name of their own.
void Describe(engine::TypeBuilder<CompareResult>& t) {
  t.Value("Equal", CompareResult::Equal).Value("NotEqual", CompareResult::NotEqual);
  t.Value("Less", CompareResult::Less).Value("Greater", CompareResult::Greater);
}

void BooleanProperty::Describe(engine::TypeBuilder<BooleanProperty>& t) {
  DescribeProperty(t);
}
void IntegerProperty::Describe(engine::TypeBuilder<IntegerProperty>& t) {
  DescribeProperty(t);
}
void FloatProperty::Describe(engine::TypeBuilder<FloatProperty>& t) {
  DescribeProperty(t);
}
void Vector3Property::Describe(engine::TypeBuilder<Vector3Property>& t) {
  DescribeProperty(t);
}
void QuaternionProperty::Describe(engine::TypeBuilder<QuaternionProperty>& t) {
  DescribeProperty(t);
}
void UniqueIdProperty::Describe(engine::TypeBuilder<UniqueIdProperty>& t) {
  DescribeProperty(t);
}
void ItemTemplateIdProperty::Describe(engine::TypeBuilder<ItemTemplateIdProperty>& t) {
  DescribeProperty(t);
}
void ActiveObjectOnSceneIdProperty::Describe(engine::TypeBuilder<ActiveObjectOnSceneIdProperty>& t) {
  DescribeProperty(t);
}
void ExitZoneIdProperty::Describe(engine::TypeBuilder<ExitZoneIdProperty>& t) {
  DescribeProperty(t);
}
void LocationIdProperty::Describe(engine::TypeBuilder<LocationIdProperty>& t) {
  DescribeProperty(t);
}
void EntityProperty::Describe(engine::TypeBuilder<EntityProperty>& t) {
  DescribeProperty(t);
}
void EntityData::Describe(engine::TypeBuilder<EntityData>& t) {
  t.Field("Index", &EntityData::Index);
  t.Field("Version", &EntityData::Version);
}

void BooleanProperty::Add(const IBlackboardProperty* value) {
  if (const auto* same = Same(value)) Value |= same->Value;
}

void IntegerProperty::Add(const IBlackboardProperty* value) {
  if (const auto* same = Same(value)) Value = WrappingSum(Value, same->Value);
}
CompareResult IntegerProperty::Compare(const IBlackboardProperty* value) const {
  const auto* same = Same(value);
  return same ? Relate(same->Value, Value) : CompareResult::NotEqual;
}

void FloatProperty::Add(const IBlackboardProperty* value) {
  if (const auto* same = Same(value)) Value += same->Value;
}
// Uses no tolerance, unlike vectors: 0.50001 against an own value of 0.5 is kGreater.
CompareResult FloatProperty::Compare(const IBlackboardProperty* value) const {
  const auto* same = Same(value);
  return same ? Relate(same->Value, Value) : CompareResult::NotEqual;
}

void Vector3Property::Add(const IBlackboardProperty* value) {
  if (const auto* same = Same(value)) Value = ToVector3Data(ToVector3(Value) + ToVector3(same->Value));
}
CompareResult Vector3Property::Compare(const IBlackboardProperty* value) const {
  const auto* same = Same(value);
  return same ? RelateAll(Components(same->Value), Components(Value)) : CompareResult::NotEqual;
}

// The sum isn't normalized: adding (0, 0, 0, 1) to itself gives (0, 0, 0, 2).
void QuaternionProperty::Add(const IBlackboardProperty* value) {
  if (const auto* same = Same(value)) {
    const QuaternionData& other = same->Value;
    Value = {Value.X + other.X, Value.Y + other.Y, Value.Z + other.Z, Value.W + other.W};
  }
}
// Compares numbers, not rotations: (0, 0, 0, 1) and (0, 0, 0, -1) are NotEqual although they
// describe the same rotation.
CompareResult QuaternionProperty::Compare(const IBlackboardProperty* value) const {
  const auto* same = Same(value);
  return same ? RelateAll(Components(same->Value), Components(Value)) : CompareResult::NotEqual;
}

// Throws even for an argument of the same type, so a SetBlackboardValueNode with such a target
// must use Set.
void ActiveObjectOnSceneIdProperty::Add(const IBlackboardProperty*) {
  throw engine::NotSupported("Add action is not supported for property of ActiveObjectOnSceneId type");
}
void ExitZoneIdProperty::Add(const IBlackboardProperty*) {
  throw engine::NotSupported("Add action is not supported for property of ExitZoneId type");
}
void LocationIdProperty::Add(const IBlackboardProperty*) {
  throw engine::NotSupported("Add action is not supported for property of LocationId type");
}

// The index stays: index 7, version 1 plus index 9, version 2 gives index 7, version 3.
void EntityProperty::Add(const IBlackboardProperty* value) {
  if (const auto* same = Same(value)) Value.Version = WrappingSum(Value.Version, same->Value.Version);
}
// The index decides first: index 2, version 0 is greater than index 1, version 9.
CompareResult EntityProperty::Compare(const IBlackboardProperty* value) const {
  const auto* same = Same(value);
  return same ? Relate(same->Value, Value) : CompareResult::Equal;
}

namespace BlackboardPropertyExtensions {

// The C++ type of the argument picks the overload and with it the one variable type that is
// accepted: an integer isn't converted for a float variable.
bool TrySetPropertyValue(IBlackboardProperty* property, int32_t value) {
  return TrySet<IntegerProperty>(property, value);
}
bool TrySetPropertyValue(IBlackboardProperty* property, float value) {
  return TrySet<FloatProperty>(property, value);
}
bool TrySetPropertyValue(IBlackboardProperty* property, bool value) {
  return TrySet<BooleanProperty>(property, value);
}
bool TrySetPropertyValue(IBlackboardProperty* property, const UniqueId& value) {
  return TrySet<UniqueIdProperty>(property, value);
}
bool TrySetPropertyValue(IBlackboardProperty* property, const EntityData& value) {
  return TrySet<EntityProperty>(property, value);
}
// The engine's vector is converted first, because the variable stores a Vector3Data.
bool TrySetPropertyValue(IBlackboardProperty* property, const engine::Vec3& value) {
  return TrySet<Vector3Property>(property, ToVector3Data(value));
}

}  // namespace BlackboardPropertyExtensions

}  // namespace core
