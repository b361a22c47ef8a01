/*
 * Registers the components for prices, currency, experience and market categories, and holds the
 * two methods that do more than read a record: one fills a CommodityComponent with an offer, the
 * other builds the container of a market category.
 */
#include "items/components/EconomicComponents.h"

#include <utility>

#include "engine/types/TypeBuilder.h"
#include "items/containers/SlotItemsContainer.h"

namespace items {

void CommodityComponent::InitializeFrom(PriceDto price, int32_t count) {
  Price = std::move(price);
  // Goes through SetCount, so a negative count becomes 0 and IsAvailable returns false.
  SetCount(count);
}

std::unique_ptr<IItemsContainer> FleaMarketCategory::InitializeContainer(Item& owner) {
  static constexpr size_t kSlotsCount = 40;
  // Each call builds a new container with 40 default slots, which the caller owns. The container
  // receives a pointer to the owner, not a copy of it.
  return std::make_unique<SlotItemsContainer>(&owner, std::vector<ItemSlot>(kSlotsCount));
}

void Describe(engine::TypeBuilder<CurrencyType>& t) {
  using enum CurrencyType;
  t.Value("Zazoru", Zazoru);
}

void PriceComponentData::Describe(engine::TypeBuilder<PriceComponentData>& t) {
  t.Field("Price", &PriceComponentData::Price);
}

void BasePriceComponent::Describe(engine::TypeBuilder<BasePriceComponent>& t) {
  // Shares PriceComponentData with InsurancePriceComponent, so a change to that record affects
  // both. The type ids keep the two apart.
  t.TypeId("BasePriceComponent").Base<AbstractItemComponent>();
  t.Field("_data", &BasePriceComponent::_data);
}

void InsurancePriceComponent::Describe(engine::TypeBuilder<InsurancePriceComponent>& t) {
  t.TypeId("InsurancePriceComponent").Base<AbstractItemComponent>();
  t.Field("_data", &InsurancePriceComponent::_data);
}

void CurrencyComponentData::Describe(engine::TypeBuilder<CurrencyComponentData>& t) {
  t.Field("Type", &CurrencyComponentData::Type);
}

void CurrencyComponent::Describe(engine::TypeBuilder<CurrencyComponent>& t) {
  t.TypeId("CurrencyComponent").Base<AbstractItemComponent>();
  t.Field("_data", &CurrencyComponent::_data);
}

void ExperienceComponentData::Describe(engine::TypeBuilder<ExperienceComponentData>& t) {
  t.Field("PickUpExperience", &ExperienceComponentData::PickUpExperience);
  t.Field("TakeOutExperience", &ExperienceComponentData::TakeOutExperience);
  t.Field("UsageExperience", &ExperienceComponentData::UsageExperience);
}

void ExperienceComponent::Describe(engine::TypeBuilder<ExperienceComponent>& t) {
  t.TypeId("ExperienceComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ExperienceComponent::_data);
}

void CommodityComponent::Describe(engine::TypeBuilder<CommodityComponent>& t) {
  // Price and Count aren't registered: they come from the constructor, InitializeFrom or direct
  // assignment.
  t.TypeId("CommodityComponent").Base<AbstractItemComponent>();
}

void FleaMarketCategoryData::Describe(engine::TypeBuilder<FleaMarketCategoryData>& t) {
  t.Field("OrderInCategoryList", &FleaMarketCategoryData::OrderInCategoryList);
  t.Field("ItemsFilter", &FleaMarketCategoryData::ItemsFilter);
}

void FleaMarketCategory::Describe(engine::TypeBuilder<FleaMarketCategory>& t) {
  t.TypeId("FleaMarketCategory").Base<AbstractItemComponent>().Implements<IContainerProvider>();
  // The registered name differs from the member's name, unlike in the other components here.
  // Renaming the member doesn't require changing the string.
  t.Field("_readonlyData", &FleaMarketCategory::_data);
}

}  // namespace items
