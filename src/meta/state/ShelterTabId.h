/*
 * Numbers the tabs of the shelter's screen in a single byte.
 */
#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace meta {

// The tabs of the shelter's screen.
enum class ShelterTabId : uint8_t {
  Inventory = 0,
  Repair = 1,
  Service = 2,
  System = 3,
  Shop = 4,
  Orders = 5,
  Craft = 6,
  Mailbox = 7,
  GlobalMap = 8,
  Build = 9,
  Recon = 10,
  AllCraft = 11,
  MoveItemsToStorage = 12,
  Workbench = 13,
  Social = 14,
  BodyPartsTuning = 15,
  Market = 16,
  Friends = 17,
  Daily = 18,
  Contracts = 19,
  Customization = 20,
  BattlePass = 21,
  // The largest value that a uint8_t can hold, which leaves 22 to 254 for further tabs.
  NullTab = 255
};
void Describe(engine::TypeBuilder<ShelterTabId>& t);

}  // namespace meta
