/*
 * Generators that choose, combine or nest other generators. Each Generate appends to the caller's
 * list and passes the same context on, so that settings such as IgnoreRandom reach the innermost
 * generator; the items themselves come from ItemByTemplateId. Generators that merge several
 * results first collect them in pooled lists and run AssembleParts, often once for each entry and
 * once more for the whole list. Items that are rejected on the way must be discarded, as they may
 * already be registered.
 */
#include "items/spawn/LootGenerators.h"

#include <algorithm>

#include "core/random/RandomUtils.h"
#include "core/utils/ObjectPool.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DescriptiveComponents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/model/Requirement.h"
#include "items/spawn/ItemAtSpawnPointUtils.h"
#include "items/spawn/ItemByTemplateId.h"

namespace items {

using ItemAtSpawnPointUtils::AssembleParts;
using ItemAtSpawnPointUtils::Discard;
using Pool = core::StackPool<ItemPtr>;

namespace {

const engine::Logger kCriteriaLog = engine::Logger::Get("ItemByCriteria");
const engine::Logger kPresetLog = engine::Logger::Get("ItemByItemPresetId");
const engine::Logger kContainerLog = engine::Logger::Get("ItemByContainer");

bool HasLuck(const GenerateContext& context, float chance) {
  return context.IgnoreRandom || core::RandomUtils::NextDouble() <= chance;
}

// Does the null check for all nested generators, so that callers can pass fields as the data gives
// them.
void Run(const ItemAtSpawnPointPtr& generator, const GenerateContext& context, std::vector<ItemPtr>& generatedItems) {
  if (generator) generator->Generate(context, generatedItems);
}

// Collects the output in a list of its own, so that the parts of one generator are combined with
// each other before they meet the items of others.
void RunAndAssemble(const ItemAtSpawnPointPtr& generator, const GenerateContext& context,
                    std::vector<ItemPtr>& generatedItems) {
  const auto parts = Pool::Get();
  Run(generator, context, *parts);
  AssembleParts(context.ItemsManager, *parts, generatedItems);
}

}  // namespace

void NullItem::Describe(engine::TypeBuilder<NullItem>& t) {
  t.TypeId("NullItem").Implements<IItemAtSpawnPoint>();
}

// --- ItemByCriteria

bool ItemByCriteria::IsMatched(const Item& itemTemplate) const {
  // SubCategoryId counts only together with CategoryId. Templates without a category fail as soon
  // as a category is asked for.
  if (CategoryId) {
    const auto* category = itemTemplate.GetComponent<CategoryComponent>();
    if (!category || category->CategoryId() != *CategoryId) return false;
    if (SubCategoryId && category->SubCategoryId() != *SubCategoryId) return false;
  }
  if (MaxSize) {
    const auto* base = itemTemplate.GetComponent<BaseComponent>();
    // Compares each side on its own: with a maximum height of 1 and width of 2, an item of height
    // 2 and width 1 fails.
    if (!base || base->Size().Height > MaxSize->Height || base->Size().Width > MaxSize->Width) return false;
  }
  const auto* tagged = itemTemplate.GetComponent<TagComponent>();
  // A template without tags has none of them, so it passes only if IncludeTags is empty.
  const auto hasTag = [&](int32_t tag) { return tagged && std::ranges::count(tagged->Tags(), tag) > 0; };
  return std::ranges::all_of(IncludeTags, hasTag) && std::ranges::none_of(ExcludeTags, hasTag);
}

// Collects the matching templates, picks one by weight and leaves its creation to
// ItemByTemplateId. With IgnoreRandom, the weights play no part and each match gives an item.
void ItemByCriteria::Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const {
  const auto matched = core::StackPool<const Item*>::Get();
  const auto weights = core::StackPool<float>::Get();
  for (const auto& itemTemplate : context.Templates.GetAllData()) {
    if (!IsMatched(*itemTemplate)) continue;
    const auto modifier = context.WeightModifiers.find(itemTemplate->Id());
    matched->push_back(itemTemplate.get());
    // Must be pushed together with the template, since the chosen index is used for both lists.
    // With one modifier of 3 and one unlisted template, the chances are 3/4 and 1/4.
    weights->push_back(modifier == context.WeightModifiers.end() ? 1 : modifier->second);
  }
  // ChooseIndex returns 0 even for an empty list, so this has to be ruled out first.
  if (matched->empty()) return kCriteriaLog.Error("No matched items");
  // Reduces the list to the chosen template, so that the loop below serves both modes.
  if (!context.IgnoreRandom) *matched = {(*matched)[static_cast<size_t>(ItemAtSpawnPointUtils::ChooseIndex(*weights))]};
  for (const Item* itemTemplate : *matched) {
    ItemByTemplateId one;
    one.ItemTemplateId = itemTemplate->Id();
    one.MinCount = MinCount;
    one.MaxCount = MaxCount;
    one.MinDurability = MinDurability;
    one.MaxDurability = MaxDurability;
    one.Generate(context, generatedItems);
  }
}

void ItemByCriteria::Describe(engine::TypeBuilder<ItemByCriteria>& t) {
  t.TypeId("ItemByCriteria").Implements<IItemAtSpawnPoint>();
  t.Field("CategoryId", &ItemByCriteria::CategoryId);
  t.Field("SubCategoryId", &ItemByCriteria::SubCategoryId);
  t.Field("MaxSize", &ItemByCriteria::MaxSize);
  t.Field("IncludeTags", &ItemByCriteria::IncludeTags);
  t.Field("ExcludeTags", &ItemByCriteria::ExcludeTags);
  t.Field("MinCount", &ItemByCriteria::MinCount);
  t.Field("MaxCount", &ItemByCriteria::MaxCount);
  t.Field("MinDurability", &ItemByCriteria::MinDurability);
  t.Field("MaxDurability", &ItemByCriteria::MaxDurability);
}

// --- ItemByItemPresetId

void ItemByItemPresetId::Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const {
  const ItemPresetData* preset = context.Presets.TryGetData(ItemsPresetId);
  if (!preset) return kPresetLog.Error("Can't find item preset (ItemsPresetId={ItemsPresetId})", ItemsPresetId);
  for (const ItemAtSpawnPointPtr& generator : preset->ItemsAtSpawnPoint) Run(generator, context, generatedItems);
}

void ItemByItemPresetId::Describe(engine::TypeBuilder<ItemByItemPresetId>& t) {
  t.TypeId("ItemByItemPresetId").Implements<IItemAtSpawnPoint>();
  t.Field("ItemsPresetId", &ItemByItemPresetId::ItemsPresetId);
}

// --- ItemByRandomPreset

void ItemByRandomPreset::Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const {
  if (context.IgnoreRandom) {
    const auto all = Pool::Get();
    for (const RandomPreset& preset : RandomPresets) RunAndAssemble(preset.Item, context, *all);
    // A second pass over the finished entries: a module or cartridges from one preset can still go
    // into a weapon from another.
    AssembleParts(context.ItemsManager, *all, generatedItems);
  } else if (!RandomPresets.empty()) {
    const auto weights = core::StackPool<float>::Get();
    for (const RandomPreset& preset : RandomPresets) weights->push_back(preset.Weight);
    const auto chosen = static_cast<size_t>(ItemAtSpawnPointUtils::ChooseIndex(*weights));
    // The index is valid because the list isn't empty and weights has one element for each preset.
    RunAndAssemble(RandomPresets[chosen].Item, context, generatedItems);
  }
}

void ItemByRandomPreset::Describe(engine::TypeBuilder<ItemByRandomPreset>& t) {
  // The type id differs from the class name.
  t.TypeId("ItemByPreset").Implements<IItemAtSpawnPoint>();
  t.Field("RandomPresets", &ItemByRandomPreset::RandomPresets);
}
void ItemByRandomPreset::RandomPreset::Describe(engine::TypeBuilder<RandomPreset>& t) {
  t.Field("Item", &RandomPreset::Item);
  t.Field("Weight", &RandomPreset::Weight);
}

// --- ItemsByLeveledPreset

void ItemsByLeveledPreset::Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const {
  const auto all = Pool::Get();
  for (const ItemPreset& preset : Items) {
    // IgnoreRandom waives only the chance; the requirement is checked in any case.
    if (!HasLuck(context, preset.Chance) || !IsMet(preset.UnlockRequirement, context.PlayerItems)) continue;
    RunAndAssemble(preset.Item, context, *all);
  }
  AssembleParts(context.ItemsManager, *all, generatedItems);
}

void ItemsByLeveledPreset::Describe(engine::TypeBuilder<ItemsByLeveledPreset>& t) {
  t.TypeId("ItemsByLeveledPreset").Implements<IItemAtSpawnPoint>();
  t.Field("Items", &ItemsByLeveledPreset::Items);
}
void ItemsByLeveledPreset::ItemPreset::Describe(engine::TypeBuilder<ItemPreset>& t) {
  t.Field("Item", &ItemPreset::Item);
  t.Field("UnlockRequirement", &ItemPreset::UnlockRequirement);
  t.Field("Chance", &ItemPreset::Chance);
}

// --- ItemsByList

void ItemsByList::Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const {
  constexpr int kAttempts = 5;
  const auto accepted = Pool::Get();
  // Compares template ids with the items accepted so far, whether or not their own entries ask for
  // uniqueness. Attached parts aren't compared, since they are no longer separate items in the
  // lists.
  const auto isKnown = [&](const ItemPtr& item) {
    return std::ranges::count(*accepted, item->TemplateId(), &Item::TemplateId) > 0;
  };
  for (const ItemList& entry : Items) {
    // The chance is drawn once for each entry, not for each attempt.
    if (!HasLuck(context, entry.Chance)) continue;
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
      const auto raw = Pool::Get(), assembled = Pool::Get();
      Run(entry.Item, context, *raw);
      AssembleParts(context.ItemsManager, *raw, *assembled);
      if (entry.ShouldBeUniqueInList && std::ranges::any_of(*assembled, isKnown)) {
        // Goes through raw because parts attached to a weapon are missing from assembled. Some
        // cartridges may have been discarded during assembly already; Discard skips them as the
        // manager no longer has them.
        for (const ItemPtr& item : *raw) Discard(context.ItemsManager, *item);
        continue;
      }
      accepted->insert(accepted->end(), assembled->begin(), assembled->end());
      // One accepted attempt is enough. An attempt without items counts as accepted too, as it
      // repeats nothing.
      break;
    }
  }
  AssembleParts(context.ItemsManager, *accepted, generatedItems);
}

void ItemsByList::Describe(engine::TypeBuilder<ItemsByList>& t) {
  t.TypeId("ItemsByList").Implements<IItemAtSpawnPoint>();
  t.Field("Items", &ItemsByList::Items);
}
void ItemsByList::ItemList::Describe(engine::TypeBuilder<ItemList>& t) {
  t.Field("Item", &ItemList::Item);
  t.Field("Chance", &ItemList::Chance);
  t.Field("ShouldBeUniqueInList", &ItemList::ShouldBeUniqueInList);
}

// --- ItemByContainer

void ItemByContainer::Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const {
  const auto containers = Pool::Get(), content = Pool::Get();
  Run(Container, context, *containers);
  if (containers->size() != 1 || !containers->front()->IsContainer()) {
    kContainerLog.Error("Incorrect container");
    for (const ItemPtr& item : *containers) Discard(context.ItemsManager, *item);
    return;
  }
  const ItemPtr container = containers->front();
  generatedItems.push_back(container);
  // Chance applies to the content only: without luck, the container is still there but gets
  // nothing added.
  if (!HasLuck(context, Chance)) return;
  Run(Content, context, *content);
  // Items are added one by one, so those that don't fit are discarded while the others stay.
  for (const ItemPtr& item : *content)
    if (!container->Container()->AddItem(*item)) Discard(context.ItemsManager, *item);
}

void ItemByContainer::Describe(engine::TypeBuilder<ItemByContainer>& t) {
  t.TypeId("ItemByContainer").Implements<IItemAtSpawnPoint>();
  t.Field("Chance", &ItemByContainer::Chance);
  t.Field("Container", &ItemByContainer::Container);
  t.Field("Content", &ItemByContainer::Content);
}

}  // namespace items
