/*
 * Turns a repair strategy into a list of tasks without touching the real body or items. A Plan
 * copies the states of the repairable body parts, picks the branch for the strategy type and then
 * works in cycles: find a part and a source of repair, compute a task with MakeTask, apply it to
 * the copies. The next search reads the changed copies, so the order of statuses in the settings
 * decides what becomes repairable later. The searches end when no part or kit is left, a task
 * can't be made or the size limit is reached.
 */
#include <algorithm>
#include <cmath>

#include "engine/base/Error.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/types/EnumInfo.h"
#include "items/attributes/IAttributeHost.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/damage/RepairScheduler.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/IItemsContainer.h"

// Plans repairs: which body part is repaired when, and with which repair kit.
namespace items {

namespace {

const engine::Logger kLog = engine::Logger::Get("RepairScheduler");

constexpr int32_t kNoPart = -1;
constexpr BodyPartStatus kAllStatuses = static_cast<BodyPartStatus>(31);

// Repairs with kits and full repairs for money share one multiplier for all statuses, since
// RepairAll also plans with `isAutoRepair` off. Automatic repairs have one multiplier for each of
// four statuses and throw for any other value, such as Normal.
AttributeId DurationMultiplierOf(BodyPartStatus status, bool isAutoRepair) {
  if (!isAutoRepair) return AttributeId::RepairKitDurationMultiplier;
  switch (status) {
    case BodyPartStatus::Damaged:
      return AttributeId::AutoRepairDurationMultiplier_Damaged;
    case BodyPartStatus::Jammed:
      return AttributeId::AutoRepairDurationMultiplier_Jammed;
    case BodyPartStatus::Leaking:
      return AttributeId::AutoRepairDurationMultiplier_Leaking;
    case BodyPartStatus::Disabled:
      return AttributeId::AutoRepairDurationMultiplier_Disabled;
    default:
      throw engine::OutOfRange("statusRepair", "Unknown status for repair");
  }
}

const RepairKitOption* FindOption(const std::vector<RepairKitOption>& options, BodyPartStatus status) {
  const auto found = std::ranges::find(options, status, &RepairKitOption::RepairStatus);
  return found == options.end() ? nullptr : &*found;
}

}  // namespace

// Plans a repair by simulating it on copies of the body parts' states and of the kits' charges.
class RepairScheduler::Plan {
 public:
  Plan(const RepairScheduler& scheduler, size_t sizeLimit)
      : _scheduler(scheduler), _settings(scheduler._settings), _sizeLimit(sizeLimit) {
    for (const auto& [bodyPartId, itemId] : scheduler._healthDataProvider.GetBodyPartsItemsIds())
      if (const auto state = scheduler._healthDataProvider.CanRepairBodyPart(bodyPartId))
        _parts.Set(bodyPartId, *state);
  }

  // Callable only on an rvalue, because it moves the tasks out and leaves the plan spent.
  // Interrupt gives an empty list, just as when nothing can be repaired.
  std::vector<RepairTask> Build(const RepairStrategy& strategy) && {
    switch (strategy.StrategyType) {
      case RepairStrategyType::BodyPart:
        RepairPart(strategy.BodyPartId, strategy.ItemId);
        break;
      case RepairStrategyType::BodyStatus:
        RepairStatus(strategy.Status);
        break;
      case RepairStrategyType::FullRepair:
        RepairAll();
        break;
      case RepairStrategyType::Interrupt:
        break;
      case RepairStrategyType::SimultaneousFullRepair:
        RepairPartByItself(strategy.BodyPartId);
        break;
      case RepairStrategyType::AutoRepair:
        RepairAllByItself();
        break;
      default:
        throw engine::NotSupported("Strategy " + engine::EnumText(strategy.StrategyType) + " not supported");
    }
    return std::move(_tasks);
  }

 private:
  bool IsFull() const { return _tasks.size() >= _sizeLimit; }

  // --- Repairs with kits

  void RepairPart(int32_t bodyPartId, const core::UniqueId& kitId) {
    const Item* kit = _scheduler._itemsProvider.FindItem(kitId, false, true);
    if (!kit) return kLog.Error("Invalid argument: Item not found in equipment {ItemId}", kitId);
    const auto* repairKit = kit->GetComponent<RepairKitComponent>();
    if (!repairKit) return kLog.Error("Invalid argument: Item is not RepairKit {ItemId}", kitId);
    // Points at the plan's own copy, which Add changes in place. The checks in the loop therefore
    // see which statuses earlier rounds removed, and a status that was restricted by one of them
    // can follow in the same plan.
    const BodyPartState* part = _parts.Find(bodyPartId);
    if (!part) return kLog.Error("Invalid argument: BodyPart not found {BodyPartId}", bodyPartId);
    for (const BodyPartStatus status : _settings.BodyPartsRemoveStatusOrder) {
      if (IsFull() || ChargesOf(*kit) <= 0) return;
      const RepairKitOption* option = repairKit->TryGetRepairOption(status);
      if (!option || !_scheduler.CanRemoveStatus(part->Status, status)) continue;
      auto task = MakeTask(*option, status, ChargesOf(*kit), part->MaxHealth - part->Health, false);
      if (!task) return LogNoTask(bodyPartId, status, false);
      if (task->RepeatCount > 0) AddWithKit(*task, bodyPartId, *kit);
    }
  }

  void RepairStatus(BodyPartStatus status) {
    while (!IsFull()) {
      const Item* kit = PickKit(status);
      const RepairKitOption* option =
          kit ? kit->GetComponent<RepairKitComponent>()->TryGetRepairOption(status) : nullptr;
      const int32_t bodyPartId = option ? FindBodyPartIdToRepair(status) : kNoPart;
      if (bodyPartId == kNoPart) return;
      const BodyPartState& part = _parts.At(bodyPartId);
      auto task = MakeTask(*option, status, ChargesOf(*kit), part.MaxHealth - part.Health, false);
      if (!task) return LogNoTask(bodyPartId, status, false);
      if (task->RepeatCount > 0) {
        AddWithKit(*task, bodyPartId, *kit);
      } else {
        // PickKit takes only kits with charges above 0, so the next round chooses another kit or
        // stops. Without this, the same kit would be picked forever.
        ChargesOf(*kit) = 0;  // the kit can't repair anything, for example with too few charges
      }
    }
  }

  void AddWithKit(RepairTask& task, int32_t bodyPartId, const Item& kit) {
    task.ItemId = kit.Id();
    // Takes the charges for all repetitions at once: 3 repetitions at 2 charges each lower the
    // plan's count by 6.
    ChargesOf(kit) -= task.ChargesCost * static_cast<float>(task.RepeatCount);
    Add(task, bodyPartId);
  }

  float& ChargesOf(const Item& kit) {
    // The item's durability is read only once per plan. Later calls return the plan's own count,
    // so that each task reckons with what the earlier ones used while the item itself stays
    // unchanged.
    if (float* charges = _itemsCharges.Find(kit.Id())) return *charges;
    const auto* durability = kit.GetComponent<DurabilityComponent>();
    return _itemsCharges.Set(kit.Id(),
                             durability ? durability->Durability() : DurabilityComponent::kInfiniteDurability);
  }

  // Returns a kit that removes the status, from the first slot that has one. Prefers kits that remove only this status,
  // then kits that don't restore health.
  const Item* PickKit(BodyPartStatus status) {
    // The slot order outranks the fit: a kit in the first slot that also removes other statuses is
    // taken before a kit in the second slot that removes only this one.
    for (const EquipmentSlotType slotType : _settings.UsableEquipmentSlotTypes) {
      const Item* kit = PickKit(slotType, status, kAllStatuses & ~status);
      // Skipped for Damaged, since no kit can include and exclude the same status.
      if (!kit && status != BodyPartStatus::Damaged) kit = PickKit(slotType, status, BodyPartStatus::Damaged);
      if (!kit) kit = PickKit(slotType, status, BodyPartStatus::Normal);
      if (kit) return kit;
    }
    return nullptr;
  }

  // Returns the suitable kit with the fewest charges left in the slot, or null.
  const Item* PickKit(EquipmentSlotType slotType, BodyPartStatus include, BodyPartStatus exclude) {
    const Equipment* equipment = _scheduler._itemsProvider.Equipment();
    if (!equipment) return nullptr;
    const auto isSuitable = [&](const Item& item) {
      const auto* kit = item.GetComponent<RepairKitComponent>();
      return kit && kit->IncludesOption(include) && kit->ExcludesOptions(exclude);
    };
    const Item* best = nullptr;
    const auto consider = [&](const Item& kit) {
      // Kits that differ by less than one charge count as equal, and the earlier one stays: 4.5
      // against 5 gives -0.5, which is truncated to 0. With 4 against 5 the result is -1, and the
      // new kit wins.
      if (ChargesOf(kit) > 0 && (!best || engine::TruncToInt32(ChargesOf(kit) - ChargesOf(*best)) < 0)) best = &kit;
    };
    const Item* equipped = equipment->GetItemFromSlot(slotType);
    // A suitable kit that sits in the slot itself ends the search of this slot, even when it has
    // no charges left. Only otherwise is the container in the slot searched.
    if (equipped && isSuitable(*equipped)) {
      consider(*equipped);
      return best;
    }
    const IItemsContainer* container =
        equipment->GetInspectedItemsContainerFromSlot(slotType, &_scheduler._itemsProvider.ItemStatusProvider());
    for (const Item& item : ItemsEnumerable(container, false))
      if (isSuitable(item)) consider(item);
    return best;
  }

  // --- Repairs without kits

  void RepairAll() {
    for (const BodyPartStatus status : _settings.BodyPartsRemoveStatusOrder) {
      const RepairKitOption* option = FindOption(_settings.FullRepairBaseOptions, status);
      while (option && !IsFull()) {
        const int32_t bodyPartId = FindBodyPartIdToRepair(status);
        // A failed task leaves the copy of the part unchanged, so without the break the same part
        // would be found again without end.
        if (bodyPartId == kNoPart || !AddTaskToSchedule(bodyPartId, *option, false)) break;
      }
    }
  }

  void RepairPartByItself(int32_t bodyPartId) {
    const BodyPartState* part = _parts.Find(bodyPartId);
    if (!part) return;
    for (const BodyPartStatus status : _settings.BodyPartsRemoveStatusOrder) {
      const RepairKitOption* option = FindOption(_settings.AutoRepairBaseOptions, status);
      if (option && _scheduler.CanRemoveStatus(part->Status, status)) AddTaskToSchedule(bodyPartId, *option, true);
    }
  }

  // Plans one task for each status, which removes it from all parts in the time of one part, and one task for the
  // health of all parts together.
  void RepairAllByItself() {
    for (const BodyPartStatus status : _settings.BodyPartsRemoveStatusOrder) {
      const RepairKitOption* option = FindOption(_settings.AutoRepairBaseOptions, status);
      int32_t bodyPartId = option ? FindBodyPartIdToRepair(status) : kNoPart;
      if (bodyPartId == kNoPart) continue;
      if (status == BodyPartStatus::Damaged) {
        AddTaskForAllHealth(*option);
        continue;
      }
      if (IsFull() || !AddTaskToSchedule(bodyPartId, *option, true)) continue;
      // Repairs the remaining parts in the simulation too, but drops their tasks. Three parts with
      // the same status thus give one task, which names the first of them, while all three copies
      // lose the status. Statuses that it restricted can then be planned in later rounds.
      while (!IsFull() && (bodyPartId = FindBodyPartIdToRepair(status)) != kNoPart) {
        if (!AddTaskToSchedule(bodyPartId, *option, true)) break;
        _tasks.pop_back();
      }
    }
  }

  void AddTaskForAllHealth(const RepairKitOption& option) {
    int32_t missingHealth = 0;
    // Each part is rounded up before it is added: 10.2 and 3.5 missing points give 11 + 4 = 15,
    // not 14.
    for (const auto& [bodyPartId, part] : _parts)
      if (HasStatus(part.Status, BodyPartStatus::Damaged))
        missingHealth += engine::TruncToInt32(std::ceil(part.MaxHealth - part.Health));
    const auto health = static_cast<float>(missingHealth);
    const auto task = MakeTask(option, BodyPartStatus::Damaged, health, health, true);
    if (!task) return LogNoTask(0, BodyPartStatus::Damaged, true);
    // Bypasses Add because the task belongs to no single part: its BodyPartId stays 0, and the
    // copies keep their missing health.
    if (task->RepeatCount > 0) _tasks.push_back(*task);
  }

  bool AddTaskToSchedule(int32_t bodyPartId, const RepairKitOption& option, bool isAutoRepair) {
    const BodyPartState& part = _parts.At(bodyPartId);
    const float missingHealth = part.MaxHealth - part.Health;
    // Without a kit, the missing health, rounded up, takes the place of the charges. If an option
    // restores 1 point for 1 charge, 0.4 missing points count as 1 charge and give one repetition.
    // Unrounded, MakeTask would round them down to 0 and plan nothing.
    auto task = MakeTask(option, option.RepairStatus, std::ceil(missingHealth), missingHealth, isAutoRepair);
    if (!task || task->RepeatCount < 1) {
      kLog.Error("Can't add repair task to scedule: bodyPart {BodyPartId}, status {Status}, auto repair: {AutoRepair}",
                 bodyPartId, option.RepairStatus, isAutoRepair);
      return false;
    }
    Add(*task, bodyPartId);
    return true;
  }

  // --- Repairs with and without kits

  // Returns the part with the lowest share of its health when health is to be repaired, else the first part with the
  // status.
  int32_t FindBodyPartIdToRepair(BodyPartStatus status) const {
    const BodyPartRepairOrder* order = _settings.BodyPartsRepairOrderByStatus.Find(status);
    if (!order) return kNoPart;
    int32_t weakest = kNoPart;
    // For Damaged, the health itself decides, not the status flag. Only shares below 1 qualify,
    // and on equal shares the earlier part stays. With 30 of 60 points (0.5) and 20 of 80 (0.25),
    // the second part is chosen.
    float lowest = 1;
    for (const int32_t bodyPartId : order->BodyPartsIdsOrder) {
      const BodyPartState* part = _parts.Find(bodyPartId);
      if (!part) continue;
      if (status != BodyPartStatus::Damaged) {
        if (_scheduler.CanRemoveStatus(part->Status, status)) return bodyPartId;
      } else if (part->Health < part->MaxHealth && part->Health / part->MaxHealth < lowest &&
                 !HasStatus(part->Status, _scheduler.GetRestricts(status))) {
        weakest = bodyPartId;
        lowest = part->Health / part->MaxHealth;
      }
    }
    return weakest;
  }

  // Returns nothing when the character has no duration attribute for this repair. RepeatCount isn't positive when the
  // repair would have no effect.
  std::optional<RepairTask> MakeTask(const RepairKitOption& option, BodyPartStatus status, float itemCharges,
                                     float healthToRepair, bool isAutoRepair) const {
    const auto multiplier = _scheduler._attributes.TryGetFloatValue(DurationMultiplierOf(status, isAutoRepair));
    const float* baseDuration = _settings.RepairStatusBaseDurations.Find(status);
    if (!multiplier || !baseDuration) return std::nullopt;
    RepairTask task;
    task.RepeatCount = 1;
    task.Status = status;
    task.Health = option.RepairEffect;
    task.Duration = *baseDuration * option.DurationMultiplier * *multiplier;
    task.ChargesCost = option.ChargesCost;
    if (status == BodyPartStatus::Damaged) {
      // The health that the charges can pay for: 10 charges, at 1 charge for 5 points, pay for 50.
      // If 12 points are missing, 12 / 5 = 2.4 is rounded up to 3 repetitions. Half a charge, at 1
      // charge for 1 point, is rounded down to 0 and gives no repetition.
      const float affordable = std::floor(itemCharges / option.ChargesCost * option.RepairEffect);
      task.RepeatCount =
          engine::TruncToInt32(std::ceil(engine::MinFirst(healthToRepair, affordable) / option.RepairEffect));
    } else {
      // Removing a status takes a single repetition, and a kit with too few charges can still do
      // it with what is left: a cost of 3 becomes 2 when 2 charges remain.
      task.ChargesCost = engine::MinFirst(option.ChargesCost, itemCharges);
      // A disabled part stays so without any health, and would be planned again and again.
      if (status == BodyPartStatus::Disabled && option.RepairEffect <= 0) task.RepeatCount = 0;
    }
    return task;
  }

  void Add(RepairTask& task, int32_t bodyPartId) {
    task.BodyPartId = bodyPartId;
    // Changing the stored copy is what moves the plan on, because FindBodyPartIdToRepair and
    // CanRemoveStatus judge the part by it in the next round.
    BodyPartState& part = _parts.At(bodyPartId);
    part.ApplyRepair(task.Health * static_cast<float>(task.RepeatCount));
    part.RemoveStatus(task.Status);
    _tasks.push_back(task);
  }

  static void LogNoTask(int32_t bodyPartId, BodyPartStatus status, bool isAutoRepair) {
    kLog.Error("Can't create repair task: bodyPart {BodyPartId}, status {Status}, auto repair: {AutoRepair}",
               bodyPartId, status, isAutoRepair);
  }

  const RepairScheduler& _scheduler;
  const RepairSettingsData& _settings;
  const size_t _sizeLimit;
  engine::OrderedMap<int32_t, BodyPartState> _parts;  // only parts that can be repaired
  engine::OrderedMap<core::UniqueId, float> _itemsCharges;
  std::vector<RepairTask> _tasks;
};

std::vector<RepairTask> RepairScheduler::MakePlan(const RepairStrategy& strategy, size_t sizeLimit) const {
  return Plan(*this, sizeLimit).Build(strategy);
}

}  // namespace items
