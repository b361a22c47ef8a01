#pragma once

#include <cstdint>

#include "core/data/MultiObjectDataRepository.h"
#include "items/attributes/AttributeModificationSources.h"
#include "items/filters/IItemsFilter.h"

namespace items {

// Rows that the program itself asks for.
enum class AttributeModificationId : int32_t { LightOverweight = 1, HeavyOverweight = 2, FatalOverweight = 3 };

// Changes that come from no item.
struct AttributeModificationsData {
  ENGINE_RECORD(AttributeModificationsData)
  int32_t Id = 0;
  bool IsGlobal = false;             // for every account that fulfils the requirement
  ItemsFilterPtr UnlockRequirement;  // for the account's items, any of them; everybody without one
  AttributeModificationSourcePtr ModificationSource;

  int32_t GetId() const { return Id; }
};

using IAttributeModificationsDataRepository = core::IMultiObjectDataRepository<AttributeModificationsData, int32_t>;

class AttributeModificationsDataRepository final
    : public core::MultiObjectDataRepository<AttributeModificationsData, int32_t> {
 public:
  std::string_view FilePath() const override { return "attributes_modifications.json"; }
};

}  // namespace items
