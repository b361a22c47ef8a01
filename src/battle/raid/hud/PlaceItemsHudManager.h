#pragma once

#include <span>

#include "battle/raid/hud/IHudDataProvider.h"
#include "engine/base/FunctionRef.h"

namespace battle {

class BattleSession;
class ClientSessionQuestManager;
struct ItemLink;
struct PlaceItemDestination;

// Finds the player's items for the object in view: those that a quest wants there, and those from which the object
// crafts. Only looks into containers that the player has searched.
class PlaceItemsHudManager {
 public:
  // The arguments have to outlive the manager.
  PlaceItemsHudManager(const BattleSession& battleSession, const ClientSessionQuestManager& questManager,
                       int32_t playerId)
      : _battleSession(battleSession), _questManager(questManager), _playerId(playerId) {}

  // Returns the first destination for which the player has items; if there is none, the first one that a quest names.
  // The DestinationId is -1 when no quest names any.
  HudPlaceItemsInfo GetPlaceItemInfo(std::span<const PlaceItemDestination> clientDestinations) const;
  // Returns nothing for objects that can't start crafting now.
  std::optional<ProcessInteractionInfo> TryGetProcessInteractionInfo(const ItemLink& itemComponent) const;

 private:
  using Filter = engine::FunctionRef<bool(const items::Item&)>;

  void FindItems(Filter fits, items::Item& item, std::vector<items::ItemPtr>& found) const;
  // In the order of the equipment's slots, a container before its content.
  void FindItemsInEquipment(Filter fits, std::vector<items::ItemPtr>& found) const;

  const BattleSession& _battleSession;
  const ClientSessionQuestManager& _questManager;
  const int32_t _playerId;
};

}  // namespace battle
