#pragma once

#include <cstdint>
#include <optional>

#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

class Equipment;

// Removes a body part from the character and puts it into a container of the account; not in raids. A default body part
// replaces it; default parts themselves can't be removed. Items in slots that get locked by the change go into the same
// container.
//
// The client only checks the rules: the server makes the default body part, and the response does all changes.
class UninstallBodyPartItemOperationRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(UninstallBodyPartItemOperationRequest)
  UninstallBodyPartItemOperationRequest() = default;
  UninstallBodyPartItemOperationRequest(const core::UniqueId& itemId, const core::UniqueId& destinationContainerId,
                                        Cell position = Cell::None, bool rotate = false)
      : ItemId(itemId), DestinationContainerId(destinationContainerId), Position(position), Rotate(rotate) {}

  core::UniqueId ItemId;
  core::UniqueId DestinationContainerId;
  Cell Position;        // None for any free place. Only grids support a certain cell
  bool Rotate = false;  // relative to the item's current rotation

  std::string ToString() const override;

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  struct Removal;

  // Checks the rules. Returns the necessary changes, or nothing when the operation isn't allowed.
  std::optional<Removal> Check(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool logError);
  bool CheckSlot(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool logError, Removal& removal);
  bool CheckSpace(ItemsOperationContext& context, bool logError, Removal& removal);
  // `defaultBodyPart` becomes the new body part, or null when the character gets none.
  bool Remove(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, const Removal& removal,
              ItemPtr& defaultBodyPart);
};

class UninstallBodyPartItemOperationResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(UninstallBodyPartItemOperationResponse)

  std::optional<ItemWithContainerDto> DefaultBodyPartItemDto;  // the new body part; absent when the character gets none
  int32_t SlotIndex = 0;
  core::UniqueId RemovedItemId;
  core::UniqueId DestinationContainerId;
  Cell Position;
  bool IsRotated = false;

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  bool InstallDefaultBodyPart(ItemsOperationContext& context, Equipment& equipment) const;
};

}  // namespace items
