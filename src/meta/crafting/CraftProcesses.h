#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/values/DataRecords.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/operations/processing/ItemOperationResponses.h"

// Crafting in a battle session, by an item that is a machine: it takes what players bring, and holds the results when
// its time is over.
namespace meta {

class CraftProcessDescription final : public items::IProcessDescription {
 public:
  ENGINE_TYPE(CraftProcessDescription)
  int32_t CraftDuration = 0;  // seconds for one batch
  core::LocalizedReference RecipeNameLocalized;
  core::LocalizedReference InProgressOverrideLocalized;
  core::LocalizedReference CantStartMessageOverrideLocalized;
  std::string AtlasName;  // these two name the icon
  std::string IconName;
  std::vector<items::ItemAsResource> Inputs;
  std::vector<items::ItemAsResource> Outputs;

  int32_t BaseDuration() const override { return CraftDuration; }
  const core::LocalizedReference& InProgressOverride() const override { return InProgressOverrideLocalized; }
  // Atlas and sprite, nothing without either.
  std::optional<std::pair<std::string, std::string>> IconSettings() const;
};

class StartCraftProcessRequest final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(StartCraftProcessRequest)
  core::UniqueId OwnerItemId;  // the machine
  int32_t RecipeIndex = 0;     // among its processes
  std::vector<core::UniqueId> SelectedItemIds;
  int32_t StackableMultiplier = 1;

  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class StartCraftProcessResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(StartCraftProcessResponse)
  struct StartCraftProcessResultDto {
    ENGINE_RECORD(StartCraftProcessResultDto)
    std::vector<core::UniqueId> RemovedItemIds;
    std::vector<items::ItemDto> ChangedItems;  // with the machine
  };
  StartCraftProcessResultDto StartCraftResultDto;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// The end of the process. Results for which the machine has no room fall out of it.
class PutCraftResultToContainerOperation final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(PutCraftResultToContainerOperation)
  int32_t Multiplier = 0;
  std::vector<core::CountedUniqueId> Items;  // by template
  core::UniqueId TargetContainerId;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  bool TryExecute(items::ItemsOperationContext& context);
  void DropLooseItems(items::ItemsOperationContext& context) const;

  std::vector<items::ItemPtr> _craftedItems;  // of the last execution
};

}  // namespace meta
