/*
 * Finds out what a player lost in a raid, turns it into insurance missions, and later decides
 * which of these items come back. `AddInsuranceMissions` rebuilds the equipment from before the
 * raid and lets `LostItems` compare it with the equipment afterwards, which gives the mission's
 * items and price. When the raid is over for everybody, `UpdateInsuranceMissions` fills `Reward`
 * with the insured items that were left behind, or `FinishAbandonedSession` fills it with all of
 * them. The session's id ties the two steps together, so the missions must be added before the
 * raid is closed.
 */
#include <algorithm>

#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/Clock.h"
#include "engine/log/Log.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/model/IItemsContainer.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "meta/missions/InsuranceMissionData.h"
#include "meta/missions/MissionEvents.h"

namespace meta::GlobalMapMissionManagerUtils {

using items::Item;
using items::ItemDto;
using items::ItemWithContainerDto;
using items::PriceDto;

namespace {

const engine::Logger kLog = engine::Logger::Get("GlobalMapMissionManagerUtils");

// Gives an insured body part its full health again, unless its condition is broken.
void Restore(Item& item, items::BodyPartComponent& bodyPart) {
  // A body part without a condition component is healed too; one that is broken keeps the health
  // it has.
  const auto* condition = item.GetComponent<items::ConditionComponent>();
  if (!condition || !condition->IsBroken())
    bodyPart.Set(items::BodyPartState::CreateDefault(bodyPart.BodyPartState().MaxHealth));
}

// Must run before the item's DTO is made, so that the insured magazine is stored without its
// cartridges. Items that aren't magazines stay as they are.
void Empty(Item& item) {
  if (auto* magazine = item.GetComponent<items::MagazineComponent>()) magazine->SetCartridgesCountLeft(0);
}

// The insurance price takes precedence over the base price, but it counts only for items that have
// a base price as well. Without one the item is insured at no cost.
PriceDto GetItemPriceOrEmpty(const Item& item) {
  const auto* basePrice = item.GetComponent<items::BasePriceComponent>();
  if (!basePrice) return {};
  const auto* insurancePrice = item.GetComponent<items::InsurancePriceComponent>();
  return insurancePrice ? insurancePrice->Price() : basePrice->Price();
}

// --- LostItems

class LostItems {
 public:
  struct InsuredItem {
    ItemWithContainerDto ItemWithContainer;
    PriceDto Price;
  };

  // `lastSeenItemsStates` has the items that still existed at the end; it is empty when that isn't known.
  LostItems(const InsuranceMission& insurance, const items::Equipment& equipmentAfter,
            std::span<const ItemDto> lastSeenItemsStates, const items::IItemsManager& itemsManager)
      : _insurance(insurance),
        _equipmentAfter(equipmentAfter),
        _lastSeenItemsStates(lastSeenItemsStates),
        _itemsManager(itemsManager) {}

  void AddSlot(const items::Equipment& equipmentBefore, int32_t slotIndex) {
    Item* item = equipmentBefore.GetItemFromSlot(slotIndex);
    // Whether a slot is insured is asked of the equipment after the raid, not of the one before.
    if (!item || _equipmentAfter.IsSlotNonInsuring(slotIndex)) return;
    // The safe stash can't get lost, but its contents can.
    if (equipmentBefore.GetSlotType(slotIndex) == items::EquipmentSlotType::SafeStash && item->IsContainer()) {
      AddContent(*item);
    } else {
      Add(*item);
    }
  }

  std::vector<InsuredItem> Insured;

 private:
  bool IsInsured(const Item& item) const {
    return items::IsNullOrCompatible(_insurance.CompatibleItems, item) && IsLost(item);
  }
  // An item is lost if the player no longer has it and it wasn't used up. Say A, B and C were
  // brought, the last seen states list A and B, and the player still has A: then B is lost and C
  // was used up.
  bool IsLost(const Item& item) const { return !_equipmentAfter.ContainsItem(item.Id()) && !IsUsedUp(item); }
  bool IsUsedUp(const Item& item) const {
    // An empty list means that nothing is known, so no item counts as used up; otherwise
    // everything would, and nothing would be insured.
    return !_lastSeenItemsStates.empty() && std::ranges::count(_lastSeenItemsStates, item.Id(), &ItemDto::Id) == 0;
  }

  void Add(Item& item) {
    // Firearms are containers too, but their contents are parts that belong to the weapon, so they
    // are handled differently from a bag's contents.
    const bool hasModules = item.HasComponent<items::FirearmComponent>();
    if (!IsInsured(item)) {
      // A rig that nobody brings back can hold things that are worth it.
      if (IsLost(item) && item.IsContainer() && !hasModules) AddContent(item);
      return;
    }
    if (auto* bodyPart = item.GetComponent<items::BodyPartComponent>()) {
      // A destroyed body part isn't insured, and nothing inside it is looked at.
      if (items::HasStatus(bodyPart->BodyPartState().Status, items::BodyPartStatus::Destroyed)) return;
      Restore(item, *bodyPart);
    }
    Empty(item);
    InsuredItem insured;
    // This price is still without the level's coefficient; `AddInsuranceMissions` applies that to
    // the total of the item and its modules.
    insured.Price = items::ShoppingUtils::Clone(GetItemPriceOrEmpty(item), _itemsManager, 1);
    // Made after the healing and emptying above, because the DTO stores the state that the mission
    // will show.
    insured.ItemWithContainer.Item = items::ItemFactory::CreateDtoFrom(item);
    // The item comes back on its own, not inside the container in which it was carried.
    insured.ItemWithContainer.Item.ParentId = core::UniqueId::Empty;
    if (item.IsContainer() && hasModules) {
      // A weapon's parts go into the same entry, while a bag's contents become entries of their
      // own. So a bag can stay lost while something from it returns, and the other way round.
      AddModules(item, insured);
    } else if (item.IsContainer()) {
      AddContent(item);
    }
    Insured.push_back(std::move(insured));
  }
  void AddContent(const Item& container) {
    // Goes through `Add`, so that containers inside this one are examined by the same rules, down
    // to the innermost.
    for (Item& inside : container.Container()->GetItems(false)) Add(inside);
  }

  // Adds the parts that were lost together with the weapon: they come back with it.
  void AddModules(const Item& firearm, InsuredItem& insured) const {
    std::vector<ItemDto> modules;
    // A part is included only if it is attached to the weapon or to a part already included. If
    // the player kept a rail, the lost scope that sat on it is left out. This relies on a parent
    // being listed before its children.
    const auto isIncluded = [&](const Item* parent) {
      return parent == &firearm || (parent && std::ranges::count(modules, parent->Id(), &ItemDto::Id) > 0);
    };
    for (Item& module : firearm.Container()->GetItems(true)) {
      if (!IsInsured(module) || !isIncluded(module.Parent())) continue;
      Empty(module);
      // The entry has one price for the whole weapon: a firearm of 1000 with modules of 200 and 50
      // makes 1250.
      insured.Price = items::ShoppingUtils::IncreaseCurrencies(insured.Price, GetItemPriceOrEmpty(module));
      modules.push_back(items::ItemFactory::CreateDtoFrom(module));
    }
    // A weapon without lost modules keeps its container unset.
    if (!modules.empty()) insured.ItemWithContainer.Container = {firearm.Id(), std::move(modules)};
  }

  const InsuranceMission& _insurance;
  const items::Equipment& _equipmentAfter;
  const std::span<const ItemDto> _lastSeenItemsStates;
  const items::IItemsManager& _itemsManager;
};

// --- Items as they were left behind in the raid

std::optional<items::ItemDtoAdditionalDataContainer> GetSavedState(const ItemDto& insured, const ItemDto& left,
                                                                   items::IItemsManager& itemsManager) {
  // Without a template the kind of item can't be told, so the state from the raid is taken over
  // unchanged.
  const Item* itemTemplate = itemsManager.TryGetTemplate(left.TemplateId);
  if (!itemTemplate) return left.AdditionalData;
  if (itemTemplate->HasComponent<items::MagazineComponent>()) {
    // The state comes from a newly created magazine instead of the one left behind, so the
    // cartridges that were still in that one don't come back with it.
    const items::ItemPtr magazine = itemsManager.CreateWithoutRegistration(left.TemplateId);
    if (magazine) return items::ItemFactory::CreateDtoFrom(*magazine).AdditionalData;
    kLog.Error("Can't create temporary magazin item");
    // The item itself still returns, just without additional data.
    return std::nullopt;
  }
  if (itemTemplate->HasComponent<items::BodyPartComponent>()) {
    const items::ItemPtr item = itemsManager.CreateWithoutRegistration(left.TemplateId);
    if (!item) {
      kLog.Error("Can't create item from dto (InsuredItem={InsuredItem}, LeftInSessionItem={LeftInSessionItem})",
                 insured.ToLogText(), left.ToLogText());
      return insured.AdditionalData;
    }
    // The state from the raid is applied first, since `Restore` needs to see whether the part was
    // broken there. The item serves only for this calculation.
    items::ItemFactory::ApplyDtoWithoutRegistration(*item, left);
    auto* bodyPart = item->GetComponent<items::BodyPartComponent>();
    if (!bodyPart) {
      kLog.Error("Can't find body part component on item (Item={Item})", item->Id());
      return insured.AdditionalData;
    }
    Restore(*item, *bodyPart);
    return items::ItemFactory::CreateDtoFrom(*item).AdditionalData;
  }
  return left.AdditionalData;
}

std::optional<ItemDto> TryGetSavedItem(const ItemDto& insured, std::span<const ItemDto> leftItems,
                                       items::IItemsManager& itemsManager) {
  const auto left = std::ranges::find(leftItems, insured.Id, &ItemDto::Id);
  // What nobody left in the raid, for example because another player took it, doesn't come back.
  if (left == leftItems.end()) return std::nullopt;
  // The insured copy is the base, so the cleared parent and the other fields stay as they were
  // insured; only the additional data is that of the item left behind.
  ItemDto saved = insured;
  saved.AdditionalData = GetSavedState(insured, *left, itemsManager);
  return saved;
}

std::optional<items::ItemsContainerDto> TryGetSavedContainer(const std::optional<items::ItemsContainerDto>& insured,
                                                             std::span<const ItemDto> leftItems,
                                                             items::IItemsManager& itemsManager) {
  // Each module is looked up by itself, so a weapon can return without some of its parts. The
  // caller asks for the container only after the weapon itself was found, so modules don't return
  // without it.
  if (!insured || !insured->Items) return std::nullopt;
  std::vector<ItemDto> saved;
  for (const ItemDto& item : *insured->Items)
    if (std::optional<ItemDto> left = TryGetSavedItem(item, leftItems, itemsManager)) saved.push_back(std::move(*left));
  if (saved.empty()) return std::nullopt;
  return items::ItemsContainerDto{insured->OwnerItemId, std::move(saved)};
}

}  // namespace

void AddInsuranceMissions(const FinishedSession& session, std::span<const ItemDto> lastSeenItemsStates,
                          const items::EquipmentDto& equipmentBefore, const items::Equipment& equipmentAfter,
                          AccountContext& accountContext) {
  const engine::UtcTime now = engine::UtcNow();
  const int32_t level = accountContext.Account().GetLevel();
  const core::ILoadableRepositoryManager& repositories = accountContext.GetRepositories().LoadableRepositoryManager;
  const items::UnlockRequirementChecker checker = accountContext.GetUnlockRequirementChecker(nullptr);
  for (const auto& missionTemplate : repositories.GetRepository<IMissionTemplateDataRepository>()->GetAllData()) {
    const auto* insurance = engine::As<InsuranceMission>(missionTemplate->MissionType.get());
    // A template without an unlock requirement doesn't take part here.
    if (!insurance || !missionTemplate->UnlockRequirement || !checker.CheckAll(*missionTemplate->UnlockRequirement))
      continue;
    // The level at the end of the raid decides on the coefficient. A missing setting rules out
    // this template only; the others are still tried.
    const auto* setting = core::LeveledWrapperUtils::TryGetDataForLevel(insurance->ReturnSettings, level);
    if (!setting) {
      kLog.Warn(
          "No leveled coefficient for insurance (accountLevel={accountLevel};missionTemplateId={missionTemplateId})",
          level, missionTemplate->Id);
      continue;
    }

    // Built anew for each template, because `LostItems` changes the items that it examines.
    const std::unique_ptr<items::Equipment> before = EquipmentManagerUtils::CreateTemporaryEquipment(
        equipmentBefore, accountContext.GetRepositories().ItemTemplates,
        *repositories.GetRepository<items::IEquipmentSettingsRepository>());
    std::vector<Item*> broughtItems;
    before->GatherItems(broughtItems, true);
    for (Item* item : broughtItems) {
      const auto state = std::ranges::find(lastSeenItemsStates, item->Id(), &ItemDto::Id);
      // Brings the items to their last known state, so that the mission insures them as they were
      // lost, not as they were when the raid began. Items without such a state keep the one from
      // before.
      if (state != lastSeenItemsStates.end()) items::ItemFactory::ApplyDtoWithoutRegistration(*item, *state);
    }
    LostItems lost(*insurance, equipmentAfter, lastSeenItemsStates, accountContext.ItemsManager());
    for (const auto& [slotIndex, item] : before->GetEquippedItems()) lost.AddSlot(*before, slotIndex);
    // A raid without insured losses leaves neither a mission nor a notification.
    if (lost.Insured.empty()) continue;

    auto mission = std::make_shared<InsuranceMissionData>();
    mission->Id = core::UniqueId::New();
    mission->TemplateId = missionTemplate->Id;
    mission->CreatedAtUtc = now;
    mission->MapName = session.MapName;
    mission->SessionId = session.SessionId;
    mission->SessionDuration = session.Duration;
    for (LostItems::InsuredItem& insured : lost.Insured) {
      // Each price is multiplied before it is added: items of 1000 and 500 with a coefficient of
      // 0.2 give 200 + 100 = 300. The account's own price multiplier is left to the start of the
      // mission.
      mission->InsuredItemsPrice = items::ShoppingUtils::IncreaseCurrencies(
          mission->InsuredItemsPrice,
          items::ShoppingUtils::Clone(insured.Price, accountContext.ItemsManager(), setting->ItemsPriceCoefficient));
      mission->InsuredItems.push_back(std::move(insured.ItemWithContainer));
    }
    // The notification reads the mission's id and so must come before the pointer is moved into
    // the list.
    accountContext.AddNotification(
        Notification::Create(std::make_shared<MissionNotification>(
                                 mission->Id, missionTemplate->MainBuiltLeveledShelterModule.ShelterModuleFoundationId),
                             false));
    accountContext.GetMissions().push_back(std::move(mission));
  }
}

void UpdateInsuranceMissions(const std::string& sessionId, std::span<const ItemDto> leftItems,
                             AccountContext& accountContext, bool isIdReused) {
  for (const auto& stored : accountContext.GetMissions()) {
    auto* mission = engine::As<InsuranceMissionData>(stored.get());
    // By default a repeated call works out the reward again from the new `leftItems`. With a
    // reused id, a finished mission belongs to an earlier raid and must keep its reward.
    if (!mission || mission->SessionId != sessionId || (isIdReused && mission->SessionFinished)) continue;
    // Cleared first, so that a repeated call doesn't add the same items twice.
    mission->Reward.clear();
    for (const ItemWithContainerDto& insured : mission->InsuredItems)
      if (std::optional<ItemDto> saved = TryGetSavedItem(insured.Item, leftItems, accountContext.ItemsManager()))
        mission->Reward.push_back(
            {std::move(*saved), TryGetSavedContainer(insured.Container, leftItems, accountContext.ItemsManager())});
    mission->SessionFinished = true;
  }
}

void FinishAbandonedSession(const std::string& sessionId, AccountContext& accountContext) {
  for (const auto& stored : accountContext.GetMissions()) {
    auto* mission = engine::As<InsuranceMissionData>(stored.get());
    // A finished mission already has the reward that was worked out from the items actually left,
    // which the full list must not replace.
    if (!mission || mission->SessionId != sessionId || mission->SessionFinished) continue;
    // A copy, since the list of missions goes on showing `InsuredItems`. The items return in the
    // state in which they were insured.
    mission->Reward = mission->InsuredItems;
    mission->SessionFinished = true;
  }
}

}  // namespace meta::GlobalMapMissionManagerUtils
