#pragma once

#include "items/model/ItemTemplatesRepository.h"
#include "meta/shelter/ShelterModuleFoundationData.h"

namespace engine {
class LocalizedString;
}
namespace items {
class IItemsFilter;
}

namespace ui {

// Gives texts about requirements the values that they show.
class LocalizationHelper {
 public:
  LocalizationHelper(const items::IItemTemplatesRepository& itemTemplatesRepository,
                     const meta::IShelterModuleFoundationDataRepository& moduleFoundationDataRepository)
      : _itemTemplatesRepository(itemTemplatesRepository),
        _moduleFoundationDataRepository(moduleFoundationDataRepository) {}

  // From what the filter asks for: {module-name} and {module-level}, {account-level}, or {item-name}. Others have none.
  void AddVariableFromFilter(engine::LocalizedString& localizedString, const items::IItemsFilter& filter) const;

 private:
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  const meta::IShelterModuleFoundationDataRepository& _moduleFoundationDataRepository;
};

}  // namespace ui
