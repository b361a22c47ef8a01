#pragma once

#include <optional>
#include <vector>

#include "items/attributes/AttributeModificationSources.h"

namespace items {

// The attributes of somebody or something, with all changes that apply.
class IReadOnlyAttributeHost {
 public:
  virtual ~IReadOnlyAttributeHost() = default;

  // Nothing for an unknown attribute and for a switch.
  virtual std::optional<float> TryGetFloatValue(AttributeId attributeId) const = 0;
  virtual std::optional<float> TryGetFloatBaseValue(AttributeId attributeId) const = 0;  // without changes
  // Nothing for an unknown attribute and for a number.
  virtual std::optional<bool> TryGetBooleanValue(AttributeId attributeId) const = 0;
  // Appends everything that changes them.
  virtual void GatherAllAttributeModificationSources(AttributeModificationsSourceGroup& sources) const = 0;
};

class IAttributeHost : public IReadOnlyAttributeHost {
 public:
  // Instead of what everybody has.
  virtual void SetAttributeValue(AttributeId attributeId, const AttributeValue& value) = 0;

  virtual void AddAttributeModificationSource(AttributeModificationSourcePtr source) = 0;
  virtual void AddAttributeModificationSources(const AttributeModificationsSourceGroup& sources) = 0;
  // What its owner puts into the group later counts, too. It has to live until the sources are cleared, or as long as
  // the host.
  virtual void RegisterAttributeModificationSourceGroup(AttributeModificationsSourceGroup& group) = 0;
  // Also empties the groups, and forgets them. Values that were set stay.
  virtual void ClearAttributeModificationSources() = 0;
};

}  // namespace items
