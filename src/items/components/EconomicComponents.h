#pragma once

#include <cstdint>

#include "items/data/PriceDto.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/IItemsFilter.h"

// Components for the value of an item.
namespace items {

struct PriceComponentData {
  ENGINE_RECORD(PriceComponentData)
  PriceDto Price;
};

class BasePriceComponent final : public DataComponent<BasePriceComponent, PriceComponentData> {
 public:
  ENGINE_TYPE(BasePriceComponent)
  using DataComponent::DataComponent;

  const PriceDto& Price() const { return _data->Price; }
};

// The price of the mission that brings the lost item back.
class InsurancePriceComponent final : public DataComponent<InsurancePriceComponent, PriceComponentData> {
 public:
  ENGINE_TYPE(InsurancePriceComponent)
  using DataComponent::DataComponent;

  const PriceDto& Price() const { return _data->Price; }
};

enum class CurrencyType : int32_t { Zazoru = 0 };
void Describe(engine::TypeBuilder<CurrencyType>& t);

struct CurrencyComponentData {
  ENGINE_RECORD(CurrencyComponentData)
  CurrencyType Type = CurrencyType::Zazoru;
};

// Makes the item money: the quantity of the stack is the amount.
class CurrencyComponent final : public DataComponent<CurrencyComponent, CurrencyComponentData> {
 public:
  ENGINE_TYPE(CurrencyComponent)
  using DataComponent::DataComponent;

  CurrencyType Type() const { return _data->Type; }
};

struct ExperienceComponentData {
  ENGINE_RECORD(ExperienceComponentData)
  float PickUpExperience = 0;
  float TakeOutExperience = 0;  // for taking the item out of a raid
  float UsageExperience = 0;
};

class ExperienceComponent final : public DataComponent<ExperienceComponent, ExperienceComponentData> {
 public:
  ENGINE_TYPE(ExperienceComponent)
  using DataComponent::DataComponent;

  float PickUpExperience() const { return _data->PickUpExperience; }
  float TakeOutExperience() const { return _data->TakeOutExperience; }
  float UsageExperience() const { return _data->UsageExperience; }
};

// The data that a shop or the market adds to an item on offer.
class CommodityComponent final : public AbstractItemComponent {
 public:
  ENGINE_TYPE(CommodityComponent)
  CommodityComponent() = default;
  CommodityComponent(PriceDto price, int32_t count) : Price(std::move(price)), Count(count) {}

  PriceDto Price;
  int32_t Count = 0;  // how many are still on offer

  bool IsAvailable() const { return Count != 0; }
  void SetCount(int32_t count) { Count = count > 0 ? count : 0; }
  void InitializeFrom(PriceDto price, int32_t count);

  std::unique_ptr<AbstractItemComponent> Clone() const override { return std::make_unique<CommodityComponent>(*this); }
};

struct FleaMarketCategoryData {
  ENGINE_RECORD(FleaMarketCategoryData)
  int32_t OrderInCategoryList = 0;
  ItemsFilterPtr ItemsFilter;  // the items of this category
};

// Makes the item a category of the player market, with a container for the items that represent the category.
class FleaMarketCategory final : public DataComponent<FleaMarketCategory, FleaMarketCategoryData>,
                                 public IContainerProvider {
 public:
  ENGINE_TYPE(FleaMarketCategory)
  using DataComponent::DataComponent;

  int32_t OrderInCategoryList() const { return _data->OrderInCategoryList; }
  const ItemsFilterPtr& ItemsFilter() const { return _data->ItemsFilter; }
  std::unique_ptr<IItemsContainer> InitializeContainer(Item& owner) override;
};

}  // namespace items
