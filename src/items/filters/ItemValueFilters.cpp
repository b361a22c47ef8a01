/*
 * Compares what an item is, such as its category, caliber, tags or template, with a configured
 * list. Five filters share the check in ItemValueFilter and supply just the number to look for
 * through ValueOf, where an empty result means that the item has no such value and is rejected.
 * Tags and template ids have their own checks, because an item can carry several tags and template
 * ids have another type.
 */
#include "items/filters/ItemValueFilters.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/filters/ItemFilterUtils.h"

namespace items {

ItemValueFilter::ItemValueFilter(FilterPolicy filterPolicy, std::vector<int32_t> values)
    : _filterPolicy(filterPolicy), _values(std::move(values)) {}

bool ItemValueFilter::IsCompatible(const Item& item) const {
  const std::optional<int32_t> value = ValueOf(item);
  // Judge learns only whether the value was found, so WithAll doesn't ask for every listed value:
  // with the list 3, 5, an item of value 5 counts as a match. An empty list never matches.
  return value && ItemFilterUtils::Judge(_filterPolicy, std::ranges::find(_values, *value) != _values.end());
}

std::optional<int32_t> ItemCategoryFilter::ValueOf(const Item& item) const {
  const auto* category = item.GetComponent<CategoryComponent>();
  return category ? std::optional(category->CategoryId()) : std::nullopt;
}

std::optional<int32_t> ItemSubCategoryFilter::ValueOf(const Item& item) const {
  const auto* category = item.GetComponent<CategoryComponent>();
  return category ? std::optional(category->SubCategoryId()) : std::nullopt;
}

std::optional<int32_t> BodyPartIdFilter::ValueOf(const Item& item) const {
  const auto* bodyPart = item.GetComponent<BodyPartComponent>();
  return bodyPart ? std::optional(bodyPart->BodyPartId()) : std::nullopt;
}

// The first component present in this order supplies the caliber, so an item that is both a
// magazine and a firearm is judged by its magazine.
std::optional<int32_t> ItemCaliberFilter::ValueOf(const Item& item) const {
  if (const auto* magazine = item.GetComponent<MagazineComponent>()) return magazine->CaliberType();
  if (const auto* firearm = item.GetComponent<FirearmComponent>()) return firearm->CaliberType();
  if (const auto* cartridge = item.GetComponent<CartridgeComponent>()) return cartridge->CaliberType();
  return std::nullopt;
}

// Firearm and melee types are looked up in the same list, so one filter can name both kinds. The
// firearm's type wins if an item has both components.
std::optional<int32_t> ItemWeaponTypeFilter::ValueOf(const Item& item) const {
  if (const auto* firearm = item.GetComponent<FirearmComponent>()) return firearm->WeaponType();
  if (const auto* melee = item.GetComponent<MeleeWeaponComponent>()) return melee->WeaponType();
  return std::nullopt;
}

bool ItemTagFilter::IsCompatible(const Item& item) const {
  const auto* component = item.GetComponent<TagComponent>();
  // Unlike the filters for a single value, this passes on the number of listed tags and a test for
  // each, so WithAll can demand every one of them.
  return component && ItemFilterUtils::HasListed(_filterPolicy, _tagList.size(), [&](size_t i) {
           return std::ranges::find(component->Tags(), _tagList[i]) != component->Tags().end();
         });
}

bool ItemTemplateIdFilter::IsCompatible(const Item& item) const {
  // An item without a template id is taken for a template, and its own id is compared instead.
  const core::UniqueId& id = item.TemplateId().IsEmpty() ? item.Id() : item.TemplateId();
  return ItemFilterUtils::IsCompatible(_filterPolicy, _templateIds.size(),
                                       [&](size_t i) { return _templateIds[i] == id; });
}

void ItemCategoryFilter::Describe(engine::TypeBuilder<ItemCategoryFilter>& t) {
  t.TypeId("ItemCategoryFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemCategoryFilter::_filterPolicy);
  // The shared _values list gets a different registered name in each derived filter, so the string
  // doesn't follow the member's name.
  t.Field("_itemCategoryIds", &ItemCategoryFilter::_values);
}

void ItemSubCategoryFilter::Describe(engine::TypeBuilder<ItemSubCategoryFilter>& t) {
  t.TypeId("ItemSubCategoryFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemSubCategoryFilter::_filterPolicy);
  t.Field("_itemSubCategoryIds", &ItemSubCategoryFilter::_values);
}

void BodyPartIdFilter::Describe(engine::TypeBuilder<BodyPartIdFilter>& t) {
  t.TypeId("BodyPartIdFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &BodyPartIdFilter::_filterPolicy);
  t.Field("_ids", &BodyPartIdFilter::_values);
}

void ItemCaliberFilter::Describe(engine::TypeBuilder<ItemCaliberFilter>& t) {
  t.TypeId("ItemCaliberFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemCaliberFilter::_filterPolicy);
  t.Field("_caliberTypes", &ItemCaliberFilter::_values);
}

void ItemWeaponTypeFilter::Describe(engine::TypeBuilder<ItemWeaponTypeFilter>& t) {
  t.TypeId("ItemWeaponTypeFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemWeaponTypeFilter::_filterPolicy);
  t.Field("_weaponTypes", &ItemWeaponTypeFilter::_values);
}

void ItemTagFilter::Describe(engine::TypeBuilder<ItemTagFilter>& t) {
  t.TypeId("ItemTagFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemTagFilter::_filterPolicy);
  t.Field("_tagList", &ItemTagFilter::_tagList);
}

void ItemTemplateIdFilter::Describe(engine::TypeBuilder<ItemTemplateIdFilter>& t) {
  t.TypeId("ItemTemplateIdFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemTemplateIdFilter::_filterPolicy);
  t.Field("_templateIds", &ItemTemplateIdFilter::_templateIds);
}

}  // namespace items
