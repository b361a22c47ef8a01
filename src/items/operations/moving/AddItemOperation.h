#pragma once

#include <optional>

#include "core/values/UniqueId.h"
#include "items/model/Cell.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

namespace ItemsContainerUtils {
struct NestedPlacement;
}

// Moves an item from any place into the container of another item: the main operation for inventories and looting.
// Weapons and their modules count as containers, too.
class AddItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AddItemOperation)
  AddItemOperation() = default;
  AddItemOperation(const core::UniqueId& itemId, const core::UniqueId& destinationContainerId,
                   Cell position = Cell::None, bool rotate = false, bool skipCanExecute = false)
      : ItemId(itemId),
        DestinationContainerId(destinationContainerId),
        Position(position),
        Rotate(rotate),
        SkipCanExecute(skipCanExecute) {}

  core::UniqueId ItemId;
  core::UniqueId DestinationContainerId;
  // The cells of this item count as free, because another operation will move it away.
  std::optional<core::UniqueId> ReplacedItemId;
  Cell Position;                // None for the first free place, also among the modules of a weapon
  bool Rotate = false;          // rotates the item; only with a given position
  bool SkipCanExecute = false;  // the rules were checked before the operation was made

  // The maximum distance to both places (see Utils::IsPlayerInRangeOfItem). No limit by default, and if negative.
  void SetMaxLootingDistance(float value) { _maxLootingDistance = value; }
  // For an item that an earlier step has already taken out: quests need the place where it was.
  void SetFormerPlace(const ParentCache& place) { _formerPlace = place; }

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Also returns the place where the item would go.
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner,
                  ItemsContainerUtils::NestedPlacement& placement);
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  void OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  struct Move;  // the item and its destination

  enum class Rules { Ignore, Check, CheckAndLog };
  bool Plan(ItemsOperationContext& context, const core::ConnectionIdPtr& player, Rules rules, Move& move);
  bool CheckEnds(const ItemsOperationContext& context, bool logError, const Move& move);
  bool CheckRequirements(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError,
                         const Move& move);
  bool CheckDistance(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError,
                     const Move& move) const;
  // Finds the place for the item, in the destination or in an item inside the destination.
  bool FindPlace(const ItemsOperationContext& context, Move& move);
  bool Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);
  bool Put(const Move& move, bool isAuthority);
  bool ReturnGrownWeapon(const ItemsOperationContext& context) const;
  void PublishEvents(ItemsOperationContext& context, const core::UniqueId& destinationId) const;

  float _maxLootingDistance = -1;
  ParentCache _formerPlace;
  ParentCache _initialParentCache;
  ParentCache _destinationParentCache;
  // The weapon that the item has enlarged, and its cell before. Empty for other moves.
  core::UniqueId _grownWeaponId;
  Cell _grownWeaponCell;
};

}  // namespace items
