#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/model/BodyPartState.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

// Repairs one body part with one kit between raids, without taking time.
class RepairBodyPartItemOperationRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(RepairBodyPartItemOperationRequest)
  RepairBodyPartItemOperationRequest() = default;
  RepairBodyPartItemOperationRequest(const core::UniqueId& itemId, int32_t bodyPartId)
      : ItemId(itemId), BodyPartId(bodyPartId) {}

  core::UniqueId ItemId;  // the kit
  int32_t BodyPartId = 0;

  std::string ToString() const override;

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  // The state before the operation, for undoing it.
  struct Initial {
    ItemPtr kit;
    std::optional<float> durability;
    ItemPtr bodyPart;
    BodyPartState state;
  };

  bool Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player);
  void Restore();
  void PublishEvents(ItemsOperationContext& context, const core::UniqueId& bodyPartItemId) const;

  std::optional<Initial> _initial;  // only set during the execution
  std::optional<Utils::RemovedItem> _usedUpKit;
};

class RepairBodyPartItemOperationResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(RepairBodyPartItemOperationResponse)
  core::UniqueId ItemId;
  std::optional<float> LeftDurability;  // absent when the kit is used up

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace items
