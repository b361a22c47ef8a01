/*
 * Computes attribute values on demand. A call looks up the attribute's row, takes the host's own
 * base value if one is set, and passes it through the single sources and then the registered
 * groups. Single sources are held by shared pointer, but groups only by address, so changes that
 * an owner makes to its list show up in the next call.
 */
#include "items/attributes/AttributeHost.h"

#include <algorithm>

#include "engine/log/Log.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("AttributeHost");

std::optional<AttributeValue> AttributeHost::FindValue(AttributeId attributeId, AttributeType requestedType) const {
  const AttributeData* data = _attributeDataRepository.TryGetData(static_cast<int32_t>(attributeId));
  if (!data) {
    kLog.Error("Can't find attribute (attributeId={AttributeId})", attributeId);
    return std::nullopt;
  }
  if (data->AttributeType != requestedType) {
    kLog.Error(
        "Attribute value type is incorrect (attributeId={AttributeId};attributerType={AttributeType};requiredType="
        "{RequestedType})",
        attributeId, data->AttributeType, requestedType);
    return std::nullopt;
  }
  AttributeValue value = data->GetValue();
  // An own value replaces the one from the data, but only for an attribute that has a row of the
  // requested type; otherwise the lookup has already failed above.
  if (const AttributeValue* own = _attributeValues.Find(attributeId)) value = *own;
  // Modifiers are matched by this type, so a value stored with another type must not carry its own
  // along.
  value.AttributeType = requestedType;
  return value;
}

// The order matters for overwrites of equal priority: the first one applied wins, so a single
// source beats a group.
AttributeModificationHost AttributeHost::Modify(AttributeId attributeId, const AttributeValue& value) const {
  AttributeModificationHost modification(attributeId, value);
  for (const AttributeModificationSourcePtr& source : _sources) source->ApplyTo(modification);
  for (const AttributeModificationsSourceGroup* group : _groups)
    for (const AttributeModificationSourcePtr& source : *group) source->ApplyTo(modification);
  return modification;
}

std::optional<float> AttributeHost::TryGetFloatValue(AttributeId attributeId) const {
  const std::optional<AttributeValue> value = FindValue(attributeId, AttributeType::Number);
  return value ? std::optional(Modify(attributeId, *value).CalculateModifiedFloatValue()) : std::nullopt;
}

// Leaves out all modifications, but does respect a value set through SetAttributeValue.
std::optional<float> AttributeHost::TryGetFloatBaseValue(AttributeId attributeId) const {
  const std::optional<AttributeValue> value = FindValue(attributeId, AttributeType::Number);
  return value ? std::optional(value->FloatBaseValue) : std::nullopt;
}

std::optional<bool> AttributeHost::TryGetBooleanValue(AttributeId attributeId) const {
  const std::optional<AttributeValue> value = FindValue(attributeId, AttributeType::Switch);
  return value ? std::optional(Modify(attributeId, *value).CalculateModifiedBooleanValue()) : std::nullopt;
}

// Appends to the caller's list without clearing it or removing duplicates. The result is a
// snapshot that doesn't follow later changes to the groups.
void AttributeHost::GatherAllAttributeModificationSources(AttributeModificationsSourceGroup& sources) const {
  sources.insert(sources.end(), _sources.begin(), _sources.end());
  for (const AttributeModificationsSourceGroup* group : _groups)
    sources.insert(sources.end(), group->begin(), group->end());
}

void AttributeHost::SetAttributeValue(AttributeId attributeId, const AttributeValue& value) {
  _attributeValues.Set(attributeId, value);
}

// There is no check for duplicates: a source added twice is applied twice.
void AttributeHost::AddAttributeModificationSource(AttributeModificationSourcePtr source) {
  _sources.push_back(std::move(source));
}

void AttributeHost::AddAttributeModificationSources(const AttributeModificationsSourceGroup& sources) {
  _sources.insert(_sources.end(), sources.begin(), sources.end());
}

// The address is kept, so the group must outlive its registration here. Registering it again has
// no effect, as its sources would otherwise count twice.
void AttributeHost::RegisterAttributeModificationSourceGroup(AttributeModificationsSourceGroup& group) {
  if (std::ranges::find(_groups, &group) == _groups.end()) _groups.push_back(&group);
}

void AttributeHost::ClearAttributeModificationSources() {
  _sources.clear();
  // This empties the owners' lists themselves, so another host with the same group loses those
  // sources too. Values set through SetAttributeValue remain.
  for (AttributeModificationsSourceGroup* group : _groups) group->clear();
  _groups.clear();
}

}  // namespace items
