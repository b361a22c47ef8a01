#pragma once

#include <cstdint>
#include <optional>

#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

class Equipment;

// Takes a body part off the character and puts it into a container of the account; not in raids. A new part takes its
// place, one of those that every character has; those can't be taken off themselves. What the player wears in slots
// that become locked by this goes into the same container.
//
// The client only checks it: the authority makes the new part, and the response brings everything about.
class UninstallBodyPartItemOperationRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(UninstallBodyPartItemOperationRequest)
  UninstallBodyPartItemOperationRequest() = default;
  UninstallBodyPartItemOperationRequest(const core::UniqueId& itemId, const core::UniqueId& destinationContainerId,
                                        Cell position = Cell::None, bool rotate = false)
      : ItemId(itemId), DestinationContainerId(destinationContainerId), Position(position), Rotate(rotate) {}

  core::UniqueId ItemId;
  core::UniqueId DestinationContainerId;
  Cell Position;        // None for any free place. Only grids have others to ask for
  bool Rotate = false;  // from how it is turned now

  std::string ToString() const override;

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  struct Removal;

  // What there is to do; nothing when the rules are against it.
  std::optional<Removal> Check(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool logError);
  bool CheckSlot(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool logError, Removal& removal);
  bool CheckSpace(ItemsOperationContext& context, bool logError, Removal& removal);
  // Also gives the new part, null when the character gets none.
  bool Remove(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, const Removal& removal,
              ItemPtr& defaultBodyPart);
};

class UninstallBodyPartItemOperationResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(UninstallBodyPartItemOperationResponse)

  std::optional<ItemWithContainerDto> DefaultBodyPartItemDto;  // absent when the character gets none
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
