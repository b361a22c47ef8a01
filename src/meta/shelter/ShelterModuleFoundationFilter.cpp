/*
 * Selects shelter modules by foundation and level, with settings that come from the fields
 * described to the type system.
 */
#include "meta/shelter/ShelterModuleFoundationFilter.h"

#include "engine/types/TypeBuilder.h"
#include "items/components/ShelterComponents.h"
#include "items/filters/ItemFilterUtils.h"
#include "items/model/Item.h"

namespace meta {

void ShelterModuleFoundationFilter::Describe(engine::TypeBuilder<ShelterModuleFoundationFilter>& t) {
  t.TypeId("ShelterModuleFoundationFilter").Implements<items::IItemsFilter>();
  t.Field("_filterPolicy", &ShelterModuleFoundationFilter::_filterPolicy);
  t.Field("_shelterModuleFoundationId", &ShelterModuleFoundationFilter::_shelterModuleFoundationId);
  t.Field("_minModuleLevel", &ShelterModuleFoundationFilter::_minModuleLevel);
  t.Field("_maxModuleLevel", &ShelterModuleFoundationFilter::_maxModuleLevel);
}

// The policy judges just the level range. The foundation is tested outside it, so an item without
// the component or on another foundation is refused under whatever policy is set.
bool ShelterModuleFoundationFilter::IsCompatible(const items::Item& item) const {
  const auto* module = item.GetComponent<items::ShelterModuleComponent>();
  return module && module->ShelterModuleFoundationId == _shelterModuleFoundationId &&
         items::ItemFilterUtils::Judge(
             _filterPolicy, items::ItemFilterUtils::IsWithin(module->CurrentLevel, _minModuleLevel, _maxModuleLevel));
}

}  // namespace meta
