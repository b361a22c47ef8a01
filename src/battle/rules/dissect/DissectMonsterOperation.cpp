/*
 * Rolls the loot of a dissected monster and spawns it. MonsterDissectResult holds the configured
 * values and makes a DissectMonsterOperation from them. Execute then draws how many body parts
 * stay usable, generates the preset's items, takes the monster's matching parts out of their slots
 * and hands the result to Spawn. The checks that can fail come before the first change to the
 * monster, so a refused run leaves its equipment as it was. The body parts that drop are the
 * generated ones; the monster's own are only removed.
 */
#include "battle/rules/dissect/DissectMonsterOperation.h"

#include <algorithm>
#include <set>
#include <utility>

#include "battle/rules/items/ItemMessages.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventBus.h"
#include "core/random/RandomUtils.h"
#include "core/random/Selectors.h"
#include "core/wire/IOperationSender.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"
#include "items/spawn/ItemPresets.h"

namespace battle {

using items::BodyPartComponent;
using items::Item;
using items::ItemPtr;

namespace {

const engine::Logger kLog = engine::Logger::Get("DissectMonsterOperation");

const BodyPartComponent* GetBodyPart(const ItemPtr& item) {
  return item->GetComponent<BodyPartComponent>();
}

// Returns the ids of the body parts that the monster has lost before, or nothing when a body part's slot holds another
// kind of item.
std::optional<std::set<int32_t>> GetDismemberedParts(const items::Equipment& monster) {
  std::set<int32_t> dismembered;
  for (const items::EquipmentSlotType slotType : monster.Settings().BodyPartSlots) {
    const Item* item = monster.GetItemFromSlot(slotType);
    // An empty slot is no error and adds nothing. A lost part is recognised by the flag on the
    // item that still sits in its slot.
    if (!item) continue;
    const auto* bodyPart = item->GetComponent<BodyPartComponent>();
    if (!bodyPart) {
      kLog.Error("Item in slot is not body part");
      return {};
    }
    if (bodyPart->BodyPartState().IsDismembered) dismembered.insert(bodyPart->BodyPartId());
  }
  // An empty set means that nothing was lost and lets the dissection go on, while the empty
  // optional above makes Execute fail.
  return dismembered;
}

// Replaces the health but only adds to the status, so flags that the part already has are kept.
// The item must have a BodyPartComponent, which is not checked here; AddBodyParts meets this
// because Execute passes it only items that have one.
void SetBodyPartState(Item& item, float health, items::BodyPartStatus status) {
  auto& component = *item.GetComponent<BodyPartComponent>();
  items::BodyPartState state = component.BodyPartState();
  state.Health = health;
  state.Status = state.Status | status;
  component.Set(state);
}

}  // namespace

void DissectMonsterOperation::DropChance::Describe(engine::TypeBuilder<DropChance>& t) {
  t.Field("BodyPartsCount", &DropChance::BodyPartsCount);
  t.Field("Chance", &DropChance::Chance);
}

void DissectMonsterOperation::Describe(engine::TypeBuilder<DissectMonsterOperation>& t) {
  t.TypeId("DissectMonsterOperation").Base<AbstractServerOnlyItemOperation>();
}

// Ignores the sender: the dissecting player is the one given to the constructor.
items::ItemOperationPtr DissectMonsterOperation::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                      const core::ConnectionIdPtr&) {
  return Respond(Execute(context));
}

bool DissectMonsterOperation::Execute(items::ItemsOperationContext& context) {
  const Item* target = context.FindItem(_itemId);
  if (!target) return false;
  // The monster is reached through the item's container, so an item that has no equipment can't be
  // dissected.
  const auto* body = dynamic_cast<const items::EquipmentContainerAdapter*>(target->Container());
  if (!body) {
    kLog.Error("Target item is not equipment");
    return false;
  }
  core::IndexByWeightSelector selector;
  // Adds one weight per entry, even for a chance of zero, because the chosen index is used on
  // DropChances again below. Negative chances count as 0. With chances 3 and 1, the first entry is
  // drawn three times as often as the second.
  for (const DropChance& chance : _settings.DropChances) selector.Add(std::max(chance.Chance, 0.0f));
  const int32_t chosen = selector.GetIndex(static_cast<float>(core::RandomUtils::NextDouble()));
  if (chosen == -1) {
    kLog.Error("Monster has no drop chances (ItemId={ItemId};ItemTemplateId={ItemTemplateId})", _itemId,
               target->TemplateId());
    return false;
  }
  const std::optional<std::set<int32_t>> dismembered = GetDismemberedParts(body->Equipment());
  // Generates nothing when the body could not be read. A loot that has a value therefore implies
  // that dismembered has one too, which the loop below relies on.
  std::optional<Items> loot = dismembered ? GenerateItems(context) : std::nullopt;
  if (!loot) return false;

  Items bodyParts;
  for (auto item = loot->rbegin(); item != loot->rend(); ++item)
    if (const auto* bodyPart = GetBodyPart(*item); bodyPart && !dismembered->contains(bodyPart->BodyPartId()))
      bodyParts.push_back(*item);
  // Takes all body parts out of the loot, not just the collected ones. Parts that the monster had
  // lost before are thus dropped for good, and the others come back through AddBodyParts.
  std::erase_if(*loot, [](const ItemPtr& item) { return GetBodyPart(item) != nullptr; });
  AddBodyParts(std::move(bodyParts), _settings.DropChances[static_cast<size_t>(chosen)].BodyPartsCount,
               body->Equipment(), *loot);
  Spawn(*loot, context);
  context.EventPublisher().Publish(items::SendItemUpdateMessageEventArgs(_itemId, {}, false));
  return true;
}

std::optional<DissectMonsterOperation::Items> DissectMonsterOperation::GenerateItems(
    items::ItemsOperationContext& context) const {
  const core::ILoadableRepositoryManager& repositories = context.GetLoadableRepositoryManager();
  const auto* presets = repositories.GetRepository<items::IItemPresetDataRepository>();
  const auto* templates = repositories.GetRepository<items::IItemTemplatesRepository>();
  if (!presets || !templates) {
    kLog.Error("Can't get access to data repositories");
    return {};
  }
  // A missing preset fails the operation, whereas a preset whose generators yield nothing returns
  // an empty list and still counts as success.
  const items::ItemPresetData* preset = presets->TryGetData(_settings.ItemsPresetId);
  if (!preset) {
    kLog.Error("Can't find preset data (presetDataId={PresetDataId})", _settings.ItemsPresetId);
    return {};
  }
  const std::vector<Item*> playerItems = context.GetPlayerAccountItems(_playerId);
  Items generated;
  // The generators append to one shared list, so the loot follows their order in the preset. Null
  // entries are skipped.
  for (const auto& generator : preset->ItemsAtSpawnPoint)
    if (generator) generator->Generate({*presets, *templates, {}, context.ItemsManager(), playerItems}, generated);
  return generated;
}

void DissectMonsterOperation::AddBodyParts(Items bodyParts, int32_t usableCount, items::Equipment& monster,
                                           Items& loot) {
  // Draws without putting back, and stops early when there are fewer parts than usableCount. For
  // parts A, B and C with a count of 1 and B drawn, B goes to the front here and A and C go before
  // it at the end: A, C, B, then the other loot, then what hung on the parts.
  for (; usableCount > 0 && !bodyParts.empty(); --usableCount) {
    const auto chosen = bodyParts.begin() + core::RandomUtils::Next(static_cast<int32_t>(bodyParts.size()));
    // Keeps its own pointer to the item, since the erase below makes the iterator invalid.
    const ItemPtr usable = *chosen;
    bodyParts.erase(chosen);
    SetBodyPartState(*usable, 1, items::BodyPartStatus::Damaged);
    RemoveBodyPart(*usable, monster, loot);
    loot.insert(loot.begin(), usable);
  }
  // Whatever was not drawn is destroyed: no health, and if it has a condition, no condition value
  // and no repairs left.
  for (const ItemPtr& destroyed : bodyParts) {
    SetBodyPartState(*destroyed, 0, items::BodyPartStatus::Destroyed);
    RemoveBodyPart(*destroyed, monster, loot);
    if (auto* condition = destroyed->GetComponent<items::ConditionComponent>()) {
      condition->SetRepairsCount(0);
      condition->SetValue(0);
    }
  }
  loot.insert(loot.begin(), bodyParts.begin(), bodyParts.end());
}

void DissectMonsterOperation::RemoveBodyPart(const Item& generated, items::Equipment& monster, Items& loot) {
  const int32_t bodyPartId = generated.GetComponent<BodyPartComponent>()->BodyPartId();
  const Item* own = items::EquipmentUtils::FindEquippedItemByBodyPartId(monster, bodyPartId);
  // The monster may have no such part. The generated one still becomes loot then.
  if (!own) return;
  const int32_t slotIndex = monster.GetSlotIndexForItem(own->Id());
  for (const auto& link : monster.Settings().LinkedItemSlots) {
    const int32_t linked = monster.GetSlotTypeIndex(link.LinkedSlotType);
    // Only links that start at this part's slot matter, and the monster may lack the linked slot,
    // which gives -1.
    if (link.SlotType != monster.GetSlotType(slotIndex) || linked == -1) continue;
    // Goes to the end of the loot, while AddBodyParts inserts at the front, so hanging items spawn
    // last.
    if (ItemPtr attached = monster.RemoveItemFromSlot(linked)) loot.push_back(std::move(attached));
  }
  // The returned item is dropped on purpose: the generated part takes its place in the loot, and
  // keeping both would yield the part twice.
  monster.RemoveItemFromSlot(slotIndex);
}

// Spawns the loot, one item after another. Clients create the items by themselves, at the monster's figure.
void DissectMonsterOperation::Spawn(const Items& loot, items::ItemsOperationContext& context) const {
  const float step = _settings.SpawnDelay.value_or(items::Utils::GetSpawnDelayDuration(context));
  // The first item comes at once and each later one a step after the one before: with a step of
  // 0.5, three items get 0, 0.5 and 1 second.
  float delay = 0;
  for (const ItemPtr& item : loot) {
    RequestSpawnItemMessage message;
    message.Item = items::ItemFactory::CreateDtoFrom(*item);
    message.SpawnSourceId = _itemId;
    message.SpawnOptions = items::ItemSpawnOptions::PredictedPickupOnly | items::ItemSpawnOptions::SpawnOnClientSide;
    message.PersonalForPlayerId = -1;
    message.IsDynamicBody = _settings.IsDynamic;
    message.Mass = items::ItemUtils::CalculateWeight(*item);
    message.Delay = delay;
    // The message leaves immediately and carries the delay with it, while the event below is
    // itself published after that delay. Both use the same value and must keep doing so to stay in
    // step.
    context.OperationSender().Send(message, nullptr);

    items::SpawnItemEventArgs spawn;
    spawn.ItemId = item->Id();
    spawn.SpawnSourceId = _itemId;
    spawn.SpawnOptions = message.SpawnOptions;
    spawn.IsDynamic = _settings.IsDynamic;
    spawn.Mass = message.Mass;
    context.EventPublisher().PublishWithDelay(std::move(spawn), delay);
    delay += step;
  }
}

void MonsterDissectResult::Describe(engine::TypeBuilder<MonsterDissectResult>& t) {
  t.TypeId("MonsterDissectResult").Implements<IProcessResult>();
  t.Field("ItemsPresetId", &MonsterDissectResult::ItemsPresetId);
  t.Field("DropChances", &MonsterDissectResult::DropChances);
  t.Field("IsDynamic", &MonsterDissectResult::IsDynamic);
  t.Field("CustomizeSpawnDelay", &MonsterDissectResult::CustomizeSpawnDelay);
  t.Field("SpawnDelay", &MonsterDissectResult::SpawnDelay);
}

items::ItemOperationPtr MonsterDissectResult::CreateItemOperation(items::ItemsOperationContext&, int32_t playerId,
                                                                  const Item* targetItem) const {
  static const engine::Logger kResultLog = engine::Logger::Get("MonsterDissectResult");
  if (!targetItem) {
    kResultLog.Error("Target item can not be null");
    return nullptr;
  }
  // The flag decides, not the number: a customized delay of 0 spawns everything at once, while
  // without the flag SpawnDelay is ignored and Spawn takes the usual delay.
  return std::make_shared<DissectMonsterOperation>(
      targetItem->Id(), playerId,
      DissectMonsterOperation::Settings{DropChances, ItemsPresetId, IsDynamic,
                                        CustomizeSpawnDelay ? std::optional(SpawnDelay) : std::nullopt});
}

}  // namespace battle
