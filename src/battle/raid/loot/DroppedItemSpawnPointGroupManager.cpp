/*
 * Chooses and generates the loot for groups of spawn points. InitializeFrom merges two
 * repositories into one list of groups and has to run before SpawnGroups, which walks that list
 * and removes the groups that are finished, so the list shrinks from call to call. For each group
 * one root preset is picked, its items are generated and filled with child items, and the results
 * go to random free points. Generated items that can't be used are handed to Discard.
 */
#include "battle/raid/loot/DroppedItemSpawnPointGroupManager.h"

#include <algorithm>

#include "core/data/LoadableRepositoryManager.h"
#include "core/random/RandomUtils.h"
#include "engine/log/Log.h"
#include "items/model/IItemsManager.h"
#include "items/model/Requirement.h"
#include "items/spawn/ItemAtSpawnPointUtils.h"

namespace battle {

using core::UniqueId;
using items::GenerateContext;
using items::ItemPtr;
using items::ItemAtSpawnPointUtils::Discard;
using Point = ItemSpawnPointGroupData::Point;
using Preset = ItemSpawnPointGroupData::Preset;
using Group = ItemSpawnPointGroupData::Group;
using SpawnedItems = DroppedItemSpawnPointGroupManager::SpawnedItems;

namespace {

const engine::Logger kLog = engine::Logger::Get("DroppedItemSpawnPointGroupManager");

bool IsOfScene(const std::vector<Point>& points, std::string_view sceneName) {
  // Without the check for empty, all_of would accept a group that has no points at all.
  return !points.empty() &&
         std::ranges::all_of(points, [&](const Point& point) { return point.SpawnPointName.starts_with(sceneName); });
}

bool HasLuck(const Preset& preset) {
  return core::RandomUtils::NextDouble() <= preset.Chance;
}

template <class T>
T TakeRandom(std::vector<T>& from) {
  // Taking the value out of the list makes repeated calls draw without repetition. The list must
  // not be empty, since there would be no element to take.
  const auto taken = from.begin() + core::RandomUtils::Next(static_cast<int32_t>(from.size()));
  T value = std::move(*taken);
  from.erase(taken);
  return value;
}

// Generates the preset's items once. A unique preset is tried again as long as it gives a known item; false when it
// gives nothing else.
bool TryGenerate(const Preset& preset, const GenerateContext& context, bool onlyOneItem,
                 std::vector<UniqueId>& knownTemplateIds, std::vector<ItemPtr>& generatedItems) {
  constexpr int kAttempts = 10;
  const auto isKnown = [&](const ItemPtr& item) {
    return std::ranges::count(knownTemplateIds, item->TemplateId()) > 0;
  };
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    std::vector<ItemPtr> generated;
    if (preset.ItemAtSpawnPoint) preset.ItemAtSpawnPoint->Generate(context, generated);
    // Only the first generated item is kept as a root; the others are discarded from the back.
    for (; onlyOneItem && generated.size() > 1; generated.pop_back()) Discard(context.ItemsManager, *generated.back());
    // The comparison is with templates from earlier successful calls that share the list. An
    // attempt that generates nothing matches nothing and so counts as a success.
    if (preset.IsUnique && std::ranges::any_of(generated, isKnown)) {
      for (const ItemPtr& item : generated) Discard(context.ItemsManager, *item);
      continue;
    }
    // Items of presets that aren't unique are recorded too, so a later unique preset avoids their
    // templates as well.
    for (const ItemPtr& item : generated) knownTemplateIds.push_back(item->TemplateId());
    generatedItems.insert(generatedItems.end(), generated.begin(), generated.end());
    return true;
  }
  return false;
}

std::vector<ItemPtr> GenerateRootItems(const Group& group, const Preset& preset, const GenerateContext& context) {
  std::vector<ItemPtr> roots;
  std::vector<UniqueId> templateIds;
  // A failed try is logged and skipped, so the group may get fewer roots than Count: with a Count
  // of 3 and one failure, at most two.
  for (int32_t i = 0; i < preset.Count; ++i)
    if (!TryGenerate(preset, context, true, templateIds, roots))
      kLog.Error("Can't generate unique root, maybe incorrect preset ({Group})", group.LogName);
  return roots;
}

// Puts the items of each preset into a random root. No root gets a second preset before all others have one.
void FillRootsWithChildren(const Group& group, const GenerateContext& context, const std::vector<ItemPtr>& roots) {
  if (roots.empty()) return;
  // Shared by all child presets of the group but separate from the list for roots, so a unique
  // child may still have the template of a root.
  std::vector<UniqueId> templateIds;
  std::vector<ItemPtr> waitingRoots;
  for (const Preset& preset : group.RootChildren) {
    if (!HasLuck(preset) || !items::IsMet(preset.UnlockRequirement, context.PlayerItems)) continue;
    std::vector<ItemPtr> children;
    for (int32_t i = 0; i < preset.Count; ++i)
      if (!TryGenerate(preset, context, false, templateIds, children))
        kLog.Warn("Can't generate unique child items, maybe unique items was generated in other child ({Group})",
                  group.LogName);
    // The list is refilled only once each root has had its turn. With two roots and three presets,
    // the first two presets go to different roots and the third to either. A preset that generated
    // nothing still uses up a turn.
    if (waitingRoots.empty()) waitingRoots = roots;
    items::ItemAtSpawnPointUtils::FillContainer(context.ItemsManager, *TakeRandom(waitingRoots), children);
  }
}

// Spawns the group's loot. True when the group stays available for the next player.
bool SpawnGroup(const Group& group, const GenerateContext& context, SpawnedItems& spawnedItems) {
  bool isLocked = false;
  // The first root in order that has luck and meets its requirement wins. A root counts as locked
  // only if it had luck but the requirement failed; one without luck isn't checked, so it can't
  // keep a shared group available.
  const auto preset = std::ranges::find_if(group.Roots, [&](const Preset& root) {
    if (!HasLuck(root)) return false;
    const bool isUnlocked = items::IsMet(root.UnlockRequirement, context.PlayerItems);
    isLocked |= !isUnlocked;
    return isUnlocked;
  });
  if (preset == group.Roots.end()) return isLocked || group.IsPersonal;  // the next player may have more luck
  // A personal group whose chosen root has no requirement spawns nothing, and returning false
  // removes it from the list.
  if (group.IsPersonal && !preset->UnlockRequirement) {
    kLog.Error("IsPersonal should be used only with UnlockRequirements on root (groupId={groupId})",
               group.SpawnPointsGroupId);
    return false;
  }
  const std::vector<ItemPtr> roots = GenerateRootItems(group, *preset, context);
  FillRootsWithChildren(group, context, roots);

  // Points are drawn from a copy because a personal group stays in the list and needs its full set
  // again for the next player.
  std::vector<Point> freePoints = group.Points;
  if (freePoints.size() < roots.size())
    kLog.Error("Available spawn points is less than root items ({Group})", group.LogName);
  // With three roots and two points, the first two roots are placed at random and the third is
  // discarded.
  for (const ItemPtr& root : roots)
    if (freePoints.empty())
      Discard(context.ItemsManager, *root);
    else
      spawnedItems.Set(TakeRandom(freePoints).SpawnPointId, {root, group.IsPersonal});
  return group.IsPersonal;
}

}  // namespace

void DroppedItemSpawnPointGroupManager::InitializeFrom(const core::ILoadableRepositoryManager& repositories,
                                                       std::string_view sceneName) {
  // Drops what is left of an earlier scene, so initializing again starts afresh.
  _availableGroups.clear();
  const auto& named = repositories.GetRepository<IDroppedItemSpawnPointGroupDataRepository>()->GetData();
  for (const DroppedItemSpawnPointGroupData::Group& data : named.Groups) {
    const std::vector<Point>* points = named.GroupNameToPoints.Find(data.SpawnPointsGroupName);
    if (!points || !IsOfScene(*points, sceneName)) continue;
    Group& group = _availableGroups.emplace_back();
    group.LogName = "SpawnPointsGroupName=" + data.SpawnPointsGroupName;
    group.Points = *points;
    group.Roots.assign(data.Roots.begin(), data.Roots.end());
    group.RootChildren.assign(data.RootChilds.begin(), data.RootChilds.end());
  }
  // This has to happen before the second repository is appended, or its groups would be reversed
  // twice. Named groups A, B and groups C, D from the other repository spawn in the order B, A, D,
  // C.
  std::ranges::reverse(_availableGroups);  // groups are used from the last one to the first
  const auto& groups = repositories.GetRepository<IItemSpawnPointGroupDataRepository>()->GetData().Groups;
  for (auto data = groups.rbegin(); data != groups.rend(); ++data)
    if (IsOfScene(data->Points, sceneName))
      _availableGroups.emplace_back(*data).LogName = "SpawnPointsGroupId=" + data->SpawnPointsGroupId.ToString();
}

SpawnedItems DroppedItemSpawnPointGroupManager::SpawnGroups(const GenerateContext& context, bool forPlayer) {
  SpawnedItems spawnedItems;
  // The predicate does the spawning, relying on erase_if applying it exactly once to each group.
  // When the call isn't for a player, personal groups are kept without being tried.
  std::erase_if(_availableGroups, [&](const Group& group) {
    return (forPlayer || !group.IsPersonal) && !SpawnGroup(group, context, spawnedItems);
  });
  return spawnedItems;
}

}  // namespace battle
