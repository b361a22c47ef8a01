#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "items/attributes/AttributeData.h"
#include "items/attributes/IAttributeHost.h"

namespace items {

// Calculates an attribute anew for each call, from its base value and all modification sources, in the order in which
// they were added, groups after single sources. Callers that need a value each tick should store it. Main thread only.
class AttributeHost final : public IAttributeHost {
 public:
  explicit AttributeHost(const IAttributeDataRepository& attributeDataRepository)
      : _attributeDataRepository(attributeDataRepository) {}

  std::optional<float> TryGetFloatValue(AttributeId attributeId) const override;
  std::optional<float> TryGetFloatBaseValue(AttributeId attributeId) const override;
  std::optional<bool> TryGetBooleanValue(AttributeId attributeId) const override;
  void GatherAllAttributeModificationSources(AttributeModificationsSourceGroup& sources) const override;

  void SetAttributeValue(AttributeId attributeId, const AttributeValue& value) override;
  void AddAttributeModificationSource(AttributeModificationSourcePtr source) override;
  void AddAttributeModificationSources(const AttributeModificationsSourceGroup& sources) override;
  void RegisterAttributeModificationSourceGroup(AttributeModificationsSourceGroup& group) override;
  void ClearAttributeModificationSources() override;

 private:
  // Nothing, with an error in the log, when there is no such attribute of that type.
  std::optional<AttributeValue> FindValue(AttributeId attributeId, AttributeType requestedType) const;
  AttributeModificationHost Modify(AttributeId attributeId, const AttributeValue& value) const;

  const IAttributeDataRepository& _attributeDataRepository;
  engine::OrderedMap<AttributeId, AttributeValue> _attributeValues;
  AttributeModificationsSourceGroup _sources;
  std::vector<AttributeModificationsSourceGroup*> _groups;
};

}  // namespace items
