/*
 * Builds the list of items that a player's script requirements are tested against. The battle
 * session and quest manager come from the script context; the player's level, counters and quest
 * ids become an extra account item, which is listed with the real equipment. HandleReadyForBattle
 * in the scripting manager fills its cache this way once for each event.
 */
#include "battle/raid/scripting/SessionScriptingUtils.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "core/scripting/IBehaviorTreeContext.h"
#include "engine/log/Log.h"
#include "items/account/AccountComponent.h"
#include "items/equipment/Equipment.h"

namespace battle::SessionScriptingUtils {

static const engine::Logger kLog = engine::Logger::Get("SessionScriptingUtils");

bool TryGatherPlayerEquippedItems(int32_t playerId, const core::IBehaviorTreeContext& context,
                                  PlayerEquippedItems& equippedItemsCache) {
  // Clearing first means that a false result leaves the cache empty, with nothing from the
  // previous player.
  equippedItemsCache = {};
  const auto* battleSession = context.GetInstance<BattleSession>();
  if (!battleSession) {
    kLog.Error("Can't access to required BattleSession dependency");
    return false;
  }
  const auto* quests = context.GetInstance<ServerSessionQuestManager>();
  if (!quests) {
    kLog.Error("Can't access to required ServerSessionQuestManager dependency");
    return false;
  }
  const meta::Account* account = battleSession->GetPlayerAccount(playerId);
  if (!account) {
    kLog.Error("No account for player (playerId={playerId})", playerId);
    return false;
  }

  const items::AccountInfo info{
      account->GetLevel(), &account->GetCounters(), quests->GetPlayerActiveQuestDataIds(playerId),
      quests->GetPlayerCompletedQuestDataIds(playerId), quests->GetPlayerReadyToGiveRewardQuestDataIds(playerId)};
  equippedItemsCache.AccountItem = items::ItemUtils::CreateFakeAccountItem(
      info, &battleSession->GameplayConstantsData(), battleSession->ItemsManager());
  if (!equippedItemsCache.AccountItem) {
    kLog.Error("Can't create account item (playerId={playerId})", playerId);
    return false;
  }
  // A player without equipment still gets a list, holding the account item alone.
  if (const items::Equipment* equipment = account->GetEquipment())
    equipment->GatherItems(equippedItemsCache.Items, false);
  // The list borrows this pointer while AccountItem owns the object, so the two have to be kept
  // together.
  equippedItemsCache.Items.push_back(equippedItemsCache.AccountItem.get());
  return true;
}

}  // namespace battle::SessionScriptingUtils
