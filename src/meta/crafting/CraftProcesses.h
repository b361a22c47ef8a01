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

// Crafting in a battle session, by an item that is a machine: players put in items, and take the results from it when
// the time is over.
namespace meta {

class CraftProcessDescription final : public items::IProcessDescription {
 public:
  ENGINE_TYPE(CraftProcessDescription)
  int32_t CraftDuration = 0;  // seconds for one batch
  core::LocalizedReference RecipeNameLocalized;
  core::LocalizedReference InProgressOverrideLocalized;
  core::LocalizedReference CantStartMessageOverrideLocalized;
  std::string AtlasName;  // AtlasName and IconName name the icon
  std::string IconName;
  std::vector<items::ItemAsResource> Inputs;
  std::vector<items::ItemAsResource> Outputs;

  int32_t BaseDuration() const override { return CraftDuration; }
  const core::LocalizedReference& InProgressOverride() const override { return InProgressOverrideLocalized; }
  // The atlas and the sprite; nothing if one of them is missing.
  std::optional<std::pair<std::string, std::string>> IconSettings() const;
};

class StartCraftProcessRequest final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(StartCraftProcessRequest)
  core::UniqueId OwnerItemId;  // the machine
  int32_t RecipeIndex = 0;     // index in the machine's list of processes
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
    std::vector<items::ItemDto> ChangedItems;  // including the machine
  };
  StartCraftProcessResultDto StartCraftResultDto;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// The end of a craft process. Results that don't fit into the machine fall to the ground.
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
