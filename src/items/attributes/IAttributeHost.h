#pragma once

#include <optional>
#include <vector>

#include "items/attributes/AttributeModificationSources.h"

namespace items {

// The attributes of a character, weapon or account, with all changes that apply.
class IReadOnlyAttributeHost {
 public:
  virtual ~IReadOnlyAttributeHost() = default;

  // Returns nothing for an unknown attribute and for a switch.
  virtual std::optional<float> TryGetFloatValue(AttributeId attributeId) const = 0;
  virtual std::optional<float> TryGetFloatBaseValue(AttributeId attributeId) const = 0;  // without changes
  // Returns nothing for an unknown attribute and for a number.
  virtual std::optional<bool> TryGetBooleanValue(AttributeId attributeId) const = 0;
  // Appends all sources that change the attributes.
  virtual void GatherAllAttributeModificationSources(AttributeModificationsSourceGroup& sources) const = 0;
};

class IAttributeHost : public IReadOnlyAttributeHost {
 public:
  // Replaces the attribute's base value.
  virtual void SetAttributeValue(AttributeId attributeId, const AttributeValue& value) = 0;

  virtual void AddAttributeModificationSource(AttributeModificationSourcePtr source) = 0;
  virtual void AddAttributeModificationSources(const AttributeModificationsSourceGroup& sources) = 0;
  // Sources that the owner adds to the group later count, too. The group has to live until the sources are cleared, or
  // as long as the host.
  virtual void RegisterAttributeModificationSourceGroup(AttributeModificationsSourceGroup& group) = 0;
  // Also empties the registered groups and unregisters them. Values from SetAttributeValue stay.
  virtual void ClearAttributeModificationSources() = 0;
};

}  // namespace items
