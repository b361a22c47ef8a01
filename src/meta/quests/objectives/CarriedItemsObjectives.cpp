/*
 * Measures what a player carries during a raid and turns it into quest progress. A session start
 * stores the current progress as a baseline; later events trigger a recount of the equipment, and
 * the recounted total is kept apart from the reported progress. The difference between the two is
 * handed out during the raid if allowed, otherwise when the battle finishes. Derived kinds supply
 * Measure, which walks an item and its contents, and use CountAccepted for the filter and for
 * items brought into the raid.
 */
#include "meta/quests/objectives/CarriedItemsObjectives.h"

#include <algorithm>

#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/session/SessionEvents.h"
#include "meta/shops/ShopEvents.h"

namespace meta {

namespace {

// Returns the items directly in this one, or none when the player hasn't searched it.
items::ItemsEnumerable GetKnownContents(const items::Item& item, const items::IItemStatusProvider* statuses) {
  // Without a status provider, the container's own inspected flag decides.
  const items::IItemsContainer* container = item.Container();
  if (container && !(statuses ? statuses->IsInspected(item.Id()) : container->IsInspected())) container = nullptr;
  return {container, false};
}

const items::Equipment* GetEquipment(const QuestObjective& objective, const ChangeQuestProgressContext& context) {
  const items::Equipment* equipment = context.ItemsProvider.Equipment();
  if (!equipment)
    engine::Logger::Get(objective.GetType().Name())
        .Error("Equipment not found in quest qontext for player id: {PlayerId}", context.PlayerId);
  return equipment;
}

// Whether the event may have changed the player's loadout, or what he knows of its contents.
bool IsEquipmentChanged(const ChangeQuestProgressContext& context, const items::Equipment& equipment) {
  const core::GameEventArgs& event = context.GameEvent;
  if (const auto* inspected = engine::As<items::ItemInspectedEventArgs>(&event))
    return inspected->PlayerId == context.PlayerId;
  if (const auto* taken = engine::As<items::ItemTakenServerOnlyEventArgs>(&event))
    return taken->PlayerId == context.PlayerId;
  // A container matters if it is the equipment itself or an item held by it. Changes to containers
  // elsewhere are ignored.
  const auto* changed = engine::As<items::ContainerChangedEventArgs>(&event);
  return changed && (changed->ContainerItemId == equipment.Id() || equipment.ContainsItem(changed->ContainerItemId));
}

}  // namespace

// --- CarriedItemsObjective

bool CarriedItemsObjective::TryStartSession(const ChangeQuestProgressContext& context) {
  const auto* started = engine::As<StartedSessionEventArgs>(&context.GameEvent);
  if (!started || started->PlayerId != context.PlayerId) return false;
  // A repeated start finds the session open and keeps its baseline. The event is still reported as
  // handled, as it is when there is no equipment.
  const items::Equipment* equipment = _isInSession ? nullptr : GetEquipment(*this, context);
  if (!equipment) return true;
  _isInSession = true;
  _initialProgressInSessionMode = _internalProgressInSessionMode = Progress();
  if (NeedNewItemsToComplete)
    for (const auto& [slotIndex, item] : equipment->GetEquippedItems())
      ExcludeWithContents(item, context.ItemsProvider.ItemStatusProvider());
  return true;
}

void CarriedItemsObjective::ExcludeWithContents(const items::Item& item, const items::IItemStatusProvider& statuses) {
  // Quantities are stored by item id, so a stack that grows in the raid can still count for its
  // growth.
  _excludedItems.emplace(item.Id(), items::ItemUtils::GetQuantity(item));
  for (const items::Item& inside : GetKnownContents(item, &statuses)) ExcludeWithContents(inside, statuses);
}

// Returns the difference to the reported progress, which may be negative. With 2 at the start and
// 3 items found, the total is 5 and the change 3; dropping one item then makes the total 4 and the
// change -1.
std::optional<int64_t> CarriedItemsObjective::GetProgressChange(const ChangeQuestProgressContext& context) {
  if (TryStartSession(context)) return 0;
  if (!_isInSession) return {};
  if (const auto* finished = engine::As<BattleFinishedEventArgs>(&context.GameEvent)) {
    if (finished->PlayerId != context.PlayerId) return {};
    // A lost signal costs the losable slots, so a new count is needed. For other results the last
    // recount stands.
    if (finished->BattleResult == FinishedBattleResult::LostSignal) {
      _hasLostEquipment = true;
      Recount(context);
    }
    _isInSession = false;  // items carried out of the raid count from now on
    return _internalProgressInSessionMode - Progress();
  }

  const items::Equipment* equipment = GetEquipment(*this, context);
  if (!equipment) return {};
  // The player's death is handled ahead of the tick check, so it leads to a recount even if this
  // tick has already had one. The flag must be set before Recount, because MeasureEquipment reads
  // it.
  const auto* kill = engine::As<KillEventArgs>(&context.GameEvent);
  if (kill && kill->IsPlayerVictim(context.PlayerId)) {
    _hasLostEquipment = true;
  } else {
    // Recounts only once in a tick, which may bring many changes.
    if (!IsEquipmentChanged(context, *equipment) || (context.Tick && context.Tick == _lastHandledTick)) return {};
    _lastHandledTick = context.Tick;
  }
  Recount(context);
  // The total is kept up to date even when it may not be reported yet; the end of the battle then
  // hands it out.
  if (!CanCompleteInSession) return {};
  return _internalProgressInSessionMode - Progress();
}

void CarriedItemsObjective::Recount(const ChangeQuestProgressContext& context) {
  const items::Equipment* equipment = GetEquipment(*this, context);
  if (!equipment) return;
  // Always starts from the baseline instead of adding to the last total, so items that stay in the
  // equipment aren't counted again.
  _internalProgressInSessionMode =
      _initialProgressInSessionMode + MeasureEquipment(*equipment, context.ItemsProvider.ItemStatusProvider());
}

int64_t CarriedItemsObjective::MeasureEquipment(const items::Equipment& equipment,
                                                const items::IItemStatusProvider& statuses) const {
  const auto& unlosable = equipment.Settings().UnlosableItemSlots;
  int64_t total = 0;
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems()) {
    // Once equipment is lost, only items in unlosable slots still count, together with their
    // contents.
    if (_hasLostEquipment && std::ranges::find(unlosable, equipment.GetSlotType(slotIndex)) == unlosable.end())
      continue;
    total += Measure(item, &statuses);
    // Stops as soon as the target is reached, so the total may be lower than what is carried. With
    // a baseline of 2 and a target of 5, a total of 3 is enough.
    if (_initialProgressInSessionMode + total >= TargetProgress()) break;
  }
  return total;
}

int32_t CarriedItemsObjective::CountAccepted(const items::Item& item) const {
  if (!IsNullOrCompatible(ItemsFilter, item)) return 0;
  const auto excluded = _excludedItems.find(item.Id());
  const int32_t quantity = items::ItemUtils::GetQuantity(item);
  // A stack of 10 brought in counts 15 when it has grown to 25, and 0 when it has shrunk to 6.
  return excluded == _excludedItems.end() ? quantity : std::max(quantity - excluded->second, 0);
}

// --- Derived objectives

std::optional<int64_t> ObtainItemObjective::GetProgressChange(const ChangeQuestProgressContext& context) {
  // Within a session only the recount applies. Outside, purchases and crafted items count
  // directly, and the last call lets the base class see the session start.
  if (IsInSession()) return CarriedItemsObjective::GetProgressChange(context);
  const auto* bought = engine::As<ItemsBoughtEventArgs>(&context.GameEvent);
  if (bought && bought->AccountId == context.AccountId) return CountItems(bought->BoughtItemIds, ItemsFilter, context);
  const auto* crafted = engine::As<ItemsCraftedEventArgs>(&context.GameEvent);
  if (crafted && crafted->AccountId == context.AccountId)
    return CountItems(crafted->CraftedItemIds, ItemsFilter, context);
  return CarriedItemsObjective::GetProgressChange(context);
}

int64_t ObtainItemObjective::Measure(const items::Item& item, const items::IItemStatusProvider* statuses) const {
  int64_t count = CountAccepted(item);
  // The cap applies to this item alone, before its contents are added: a stack of 30 counts 1, and
  // each matching stack inside a container still counts 1 of its own.
  if (!CountStackableQuantity) count = std::min<int64_t>(count, 1);
  for (const items::Item& inside : GetKnownContents(item, statuses)) count += Measure(inside, statuses);
  return count;
}

// The result is in thousandths of the weight unit, with the fraction cut off. A stack of 4
// weighing 2.0 in all, of which 3 are accepted, gives 2.0 * 1000 * 3 / 4 = 1500.
int64_t CollectWeightInSessionObjective::Measure(const items::Item& item,
                                                 const items::IItemStatusProvider* statuses) const {
  // The weight of an accepted item includes its contents.
  if (const auto count = static_cast<float>(CountAccepted(item)); count > 0)
    return engine::TruncToInt64(items::ItemUtils::CalculateWeight(item) * 1000 * count /
                                static_cast<float>(items::ItemUtils::GetQuantity(item)));
  // Contents are visited only if the item itself isn't accepted; otherwise their weight would be
  // added twice.
  int64_t weight = 0;
  for (const items::Item& inside : GetKnownContents(item, statuses)) weight += Measure(inside, statuses);
  return weight;
}

// The filter and the session flags are inherited from CarriedItemsObjective, but the base given
// here is QuestObjective, so each kind registers them itself.
void ObtainItemObjective::Describe(engine::TypeBuilder<ObtainItemObjective>& t) {
  t.TypeId("ObtainItemObjective").Base<QuestObjective>();
  t.Field("ItemsFilter", &ObtainItemObjective::ItemsFilter);
  t.Field("NeedNewItemsToComplete", &ObtainItemObjective::NeedNewItemsToComplete);
  t.Field("CanCompleteInSession", &ObtainItemObjective::CanCompleteInSession);
  t.Field("CountStackableQuantity", &ObtainItemObjective::CountStackableQuantity);
}

void CollectWeightInSessionObjective::Describe(engine::TypeBuilder<CollectWeightInSessionObjective>& t) {
  t.TypeId("CollectWeightInSessionObjective").Base<QuestObjective>();
  t.Field("ItemsFilter", &CollectWeightInSessionObjective::ItemsFilter);
  t.Field("CanCompleteInSession", &CollectWeightInSessionObjective::CanCompleteInSession);
}

}  // namespace meta
