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

// Moves an item into the container of another one, from wherever it is: the central move of inventories and of looting.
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
  // Its cells count as free while a place is looked for: another operation moves it away.
  std::optional<core::UniqueId> ReplacedItemId;
  Cell Position;                // None for the first free place, in modules of a weapon as well
  bool Rotate = false;          // turn it; only for a given position
  bool SkipCanExecute = false;  // whoever made the operation has checked the rules

  // How near both ends have to be (see Utils::IsPlayerInRangeOfItem); anywhere without a call or for a negative value.
  void SetMaxLootingDistance(float value) { _maxLootingDistance = value; }
  // For an item that the step before this one has taken out of its place: quests ask where it came from.
  void SetFormerPlace(const ParentCache& place) { _formerPlace = place; }

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Also tells where it would go.
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner,
                  ItemsContainerUtils::NestedPlacement& placement);
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  void OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  struct Move;  // what goes where

  enum class Rules { Ignore, Check, CheckAndLog };
  bool Plan(ItemsOperationContext& context, const core::ConnectionIdPtr& player, Rules rules, Move& move);
  bool CheckEnds(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError,
                 const Move& move) const;
  bool CheckRequirements(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError,
                         const Move& move);
  bool CheckDistance(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError,
                     const Move& move) const;
  // An item inside the destination may take it instead.
  bool FindPlace(const ItemsOperationContext& context, Move& move);
  bool Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);
  bool Put(const Move& move, bool isAuthority);
  bool ReturnGrownWeapon(const ItemsOperationContext& context) const;
  void PublishEvents(ItemsOperationContext& context, const core::UniqueId& destinationId) const;

  float _maxLootingDistance = -1;
  ParentCache _formerPlace;
  ParentCache _initialParentCache;
  ParentCache _destinationParentCache;
  // Of the weapon that grew by the item, and may have moved to have room for it. Empty for any other move.
  core::UniqueId _grownWeaponId;
  Cell _grownWeaponCell;
};

}  // namespace items
