#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/values/UniqueId.h"
#include "items/model/Item.h"
#include "items/operations/processing/BaseContinuousOperation.h"

namespace engine {
class Logger;
}

namespace items {

// Searches a container in a battle. Takes longer for larger containers.
class SearchContinuousOperation : public BaseContinuousOperation {
 public:
  core::UniqueId ItemId;  // a container, or an equipment, all of whose containers are searched together

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 protected:
  // `outOfRangeMessage` is a log message with the item and the player.
  SearchContinuousOperation(const engine::Logger& log, std::string_view outOfRangeMessage)
      : _logger(log), _outOfRangeMessage(outOfRangeMessage) {}

  bool BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  std::optional<float> GetActionDuration(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  void ReleaseItems(ItemsOperationContext& context) override;

  // The item that is locked during the search: for an equipment, its first container. Null before the start.
  const ItemPtr& ItemToInspect() const { return _itemToInspect; }

 private:
  // Null when there is nothing to search. Sets ErrorCode if that is so because another player is searching there.
  Item* FindItemToInspect(const ItemsOperationContext& context, bool logError);

  const engine::Logger& _logger;
  std::string_view _outOfRangeMessage;
  ItemPtr _itemToInspect;
};

}  // namespace items
