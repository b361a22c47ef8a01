/*
 * Keeps a HUD's weapon strip, throwable slot and crosshair in step with the player's equipment,
 * and works out which body repairs to offer. On the weapon side, SetActiveEquipment picks
 * _activeSlot; SetupEquipmentItemViewFor then draws a slot, lets ShowAmmo correct its state and
 * sends the result to the view. The remembered states, ids and crosshair types spare the regularly
 * called methods repeated work. On the repair side, both public methods first collect kits from
 * the usable slots and then look at the statuses that GetRepairableStatuses finds on the body.
 */
#include "ui/hud/HudEquipment.h"

#include <algorithm>
#include <array>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/Numeric.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/RepairComponents.h"
#include "items/components/UsageComponents.h"
#include "items/components/WeaponComponents.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/damage/RepairScheduler.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/model/Item.h"
#include "items/model/ItemUtils.h"
#include "ui/hud/InGameHudView.h"
#include "ui/items/views/interactions/AngleGrinderUtils.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/items/views/item/ItemViewVisualExtensions.h"

namespace ui {

using items::BodyPartStatus;
using items::EquipmentSlotType;
using State = HudEquipSlotView::State;

namespace {

// The equipment slots that the weapon strip shows, in its order.
constexpr EquipmentSlotType kStrip[] = {EquipmentSlotType::PrimaryWeapon, EquipmentSlotType::SecondaryWeapon,
                                        EquipmentSlotType::Handgun, EquipmentSlotType::MeleeWeapon,
                                        EquipmentSlotType::AngleGrinder};

// Returns a slot's place on the weapon strip, or -1 when the strip doesn't show it.
int32_t IndexOf(EquipmentSlotType slotType) {
  // The position in kStrip is also the index that the view takes for a slot, so Handgun gives 2.
  // None isn't in the array and gives -1.
  const auto slot = std::ranges::find(kStrip, slotType);
  return slot == std::end(kStrip) ? -1 : static_cast<int32_t>(slot - std::begin(kStrip));
}

void ShowItem(const items::Item& item, ItemView& itemView, battle::IPhotoStudio& photoStudio) {
  itemView.InitializeFrom(&item, false, false);
  itemView.SetRotated(ItemViewVisualExtensions::LiesAcross(item));
  itemView.SetStatusMark(items::ItemStatusId::None);
  photoStudio.SetItemIcon(&item, itemView, true);
}

}  // namespace

// --- Weapons

HudWeaponStrip::HudWeaponStrip(Services services) : _services(std::move(services)) {
  SetupEquipmentSelector();
}

void HudWeaponStrip::SetupEquipmentSelector() {
  for (const EquipmentSlotType slotType : kStrip) SetupEquipmentItemViewFor(slotType, false);
  UpdateThrowableSlot();
  // Forced, because the same item may now lie in another slot: its id would be equal, and the
  // early return would leave _activeSlot at the old place.
  SetActiveEquipment(_services.DataProvider.GetActiveEquipmentId(), true);
}

void HudWeaponStrip::SetActiveEquipment(const core::UniqueId& activeEquipmentId, bool forced) {
  if (!forced && _activeEquipmentId == activeEquipmentId) return;
  // For a slot that has no entry yet, the map adds one with State::Empty, so nothing is deselected
  // then.
  EquipmentSlotStatus& previous = _equipmentSlotStatusMap[_activeSlot];
  // A weapon marked ReloadNeeded keeps that mark when it is put away; just the plain selection is
  // taken back.
  if (previous.State == State::Selected) {
    previous.State = State::NotSelected;
    _services.View.SetSlotState(IndexOf(_activeSlot), State::NotSelected);
  }
  const int32_t slot = _services.Equipment.GetSlotIndexForItem(activeEquipmentId);
  const EquipmentSlotType slotType = slot == -1 ? EquipmentSlotType::None : _services.Equipment.GetSlotType(slot);
  // An item that isn't in the equipment and an item in a slot outside the strip, such as the vest,
  // both end as None.
  _activeSlot = IndexOf(slotType) == -1 ? EquipmentSlotType::None : slotType;
  // For None, the setup below returns at once and doesn't reach ShowAmmo, so the warnings of the
  // previous weapon have to be switched off here.
  if (_activeSlot == EquipmentSlotType::None) _services.View.DisableNoAmmoWarnings();
  // Has to follow the change of _activeSlot, which decides whether the slot becomes Selected and
  // whether ShowAmmo sets the warnings.
  SetupEquipmentItemViewFor(_activeSlot, true);
  UpdateCrosshairType(_activeSlot == EquipmentSlotType::None ? nullptr
                                                             : _services.Equipment.GetItemFromSlot(_activeSlot));
  // Remembered even if the item has no place on the strip, so that unforced calls with the same id
  // return early.
  _activeEquipmentId = activeEquipmentId;
}

void HudWeaponStrip::SetupEquipmentItemViewFor(EquipmentSlotType slotType, bool updateSpareAmmoState) {
  const int32_t index = IndexOf(slotType);
  if (index == -1) return;
  const items::Item* weapon = _services.Equipment.GetItemFromSlot(slotType);
  EquipmentSlotStatus& status = _equipmentSlotStatusMap[slotType];
  ItemView& itemView = _services.View.GetEquipmentSlotItemView(index);
  itemView.SetVisible(weapon != nullptr);
  if (weapon) {
    ShowItem(*weapon, itemView, _services.PhotoStudio);
    // Set before ShowAmmo, which may replace it with ReloadNeeded. The view gets the state at the
    // end of the method, when it is final.
    status.State = slotType == _activeSlot ? State::Selected : State::NotSelected;
    status.IsFirearm = weapon->HasComponent<items::FirearmComponent>();
    ShowAmmo(slotType, *weapon, status, itemView, updateSpareAmmoState);
  } else {
    // Assigning the whole struct also clears IsFirearm. UpdateItemView skips a Hidden slot, so a
    // weapon that arrives later appears through SetupEquipmentSelector or SetActiveEquipment.
    status = {.State = State::Hidden};
  }
  _services.View.SetSlotState(index, status.State);
}

void HudWeaponStrip::ShowAmmo(EquipmentSlotType slotType, const items::Item& weapon, EquipmentSlotStatus& status,
                              ItemView& itemView, bool updateSpareAmmoState) const {
  const DisplayedQuantity shown = ItemViewVisualExtensions::GetDisplayedQuantity(&weapon);
  if (shown.Type == ItemQuantityType::FirearmAmmo) {
    // Weapons that aren't loaded with a magazine also show how many loose cartridges the player
    // has for them.
    const auto* firearm = weapon.GetComponent<items::FirearmComponent>();
    if (firearm && firearm->Firearm().ReloadType != items::ReloadType::WithMagazine)
      itemView.SetAmmoQuantity(shown.Quantity, shown.MaxQuantity,
                               _services.DataProvider.CountLooseCartridges(weapon, _services.Equipment));
    // Takes precedence over Selected: a handgun in hand with 0 of 15 cartridges gets ReloadNeeded,
    // and so does an empty one that isn't in hand.
    if (shown.Quantity == 0) status.State = State::ReloadNeeded;
  }
  if (slotType == EquipmentSlotType::AngleGrinder) ShowDisk(itemView);
  // The warnings belong to the active weapon. Without this return, redrawing another slot would
  // overwrite them.
  if (slotType != _activeSlot) return;
  if (!status.IsFirearm) return _services.View.DisableNoAmmoWarnings();
  // The last cartridge is in nobody's bag any more while it is loaded.
  const bool hasSpareAmmo = _services.DataProvider.HasSpareAmmo(weapon, _services.Equipment) ||
                            (shown.Quantity == 0 && _services.DataProvider.IsReloading());
  // With 30 of 30 cartridges the magazine is full, with 0 of 30 it is empty. The test for
  // MaxQuantity > 0 keeps 0 of 0 from counting as both.
  _services.View.SetupOutOfAmmoWarnings(_services.ReloadRequired, _services.NoAmmo,
                                        {.MagazineEmpty = shown.Quantity == 0,
                                         .MagazineFull = shown.MaxQuantity > 0 && shown.Quantity == shown.MaxQuantity,
                                         .HasSpareAmmo = hasSpareAmmo},
                                        updateSpareAmmoState);
}

// Runs after ShowItem has set up the view from the grinder, and puts the durability and short name
// of the next disk in their place. Without a suitable disk the view stays as ShowItem left it.
void HudWeaponStrip::ShowDisk(ItemView& itemView) const {
  const items::Item* disk = AngleGrinderUtils::TryGetNextDiskFromEquipment(_services.Equipment);
  // A disk that gets past this line must have a DurabilityComponent and a BaseComponent, as both
  // are dereferenced below without a test.
  if (!disk || !AngleGrinderUtils::AngleGrinderDiskFilter(*disk)) return;
  const auto& durability = *disk->GetComponent<items::DurabilityComponent>();
  // Rounds before the cast, which would cut off the fraction: 41.6 is shown as 42 and not as 41.
  const auto count = [](float value) { return static_cast<int32_t>(engine::RoundHalfEven(value)); };
  itemView.SetQuantity(count(durability.Durability()), count(durability.MaxDurability()), false, true);
  itemView.SetShortName(
      core::LocalizationUtils::CreateLocalizedString(disk->GetComponent<items::BaseComponent>()->LocalizedShortName()));
}

void HudWeaponStrip::UpdateItemView(const core::UniqueId& itemId, bool updateSpareAmmoState) {
  for (const EquipmentSlotType slotType : kStrip) {
    if (_equipmentSlotStatusMap[slotType].State == State::Hidden) continue;
    const items::Item* item = _services.Equipment.GetItemFromSlot(slotType);
    // Goes on for the changed item itself and for a weapon that contains it, such as a rifle whose
    // magazine has changed. An empty slot isn't skipped either: it was visible until now, and the
    // setup below hides it.
    if (item && item->Id() != itemId && !(item->IsContainer() && item->Container()->FindItem(itemId, true))) continue;
    SetupEquipmentItemViewFor(slotType, updateSpareAmmoState);
    // The change may have been a sight that was put on or taken off.
    if (slotType == _activeSlot) UpdateCrosshairType(item);
  }
  // Done whatever the id is, since the amount is a sum over several items of the vest.
  UpdateActiveThrowableAmount();
}

// Takes the crosshair types from the weapon's sight or, without a sight, from the weapon.
void HudWeaponStrip::UpdateCrosshairType(const items::Item* activeEquipmentItem) {
  const auto* weapon = activeEquipmentItem ? activeEquipmentItem->GetComponent<items::IWeaponComponent>() : nullptr;
  // Without a weapon both types fall back to 1, the value that the fields start with.
  _activeEquipmentNormalCrosshairType = _activeEquipmentAimedCrosshairType =
      weapon ? weapon->Handling().CrosshairType : 1;
  const auto takeFrom = [this](const items::Item& item) {
    const auto* sight = item.GetComponent<items::SightComponent>();
    if (!sight) return;
    _activeEquipmentNormalCrosshairType = sight->NormalCrosshairType();
    _activeEquipmentAimedCrosshairType = sight->AimedCrosshairType();
  };
  if (activeEquipmentItem) {
    // The contents are searched after the item itself, and each sight found overwrites the types,
    // so the last one counts.
    takeFrom(*activeEquipmentItem);
    if (activeEquipmentItem->IsContainer())
      for (const items::Item& module : activeEquipmentItem->Container()->GetItems(true)) takeFrom(module);
  }
  UpdateActiveCrosshair();
}

// Chooses between two stored types, so that aiming can be followed regularly without searching the
// weapon's modules again.
void HudWeaponStrip::UpdateActiveCrosshair() const {
  _services.View.SetActiveCrosshair(_services.DataProvider.IsAiming() ? _activeEquipmentAimedCrosshairType
                                                                      : _activeEquipmentNormalCrosshairType);
}

// --- Throwables

void HudWeaponStrip::UpdateThrowableSlot() {
  HudEquipSlotView* slot = _services.View.GetThrowableSlotView();
  const core::UniqueId id = _services.DataProvider.GetActiveThrowableId();
  // An empty _activeThrowableId equals no id, so after a reset the lookup is repeated at each call
  // until a throwable is found.
  if (!slot || _activeThrowableId == id) return;
  const items::Item* throwable = _services.Equipment.FindItem(id);
  if (!throwable) {
    _activeThrowableId.reset();  // so that the same throwable is shown when it is taken up again
    _services.View.SetChangeThrowableAction(false);
    return slot->SetSlotState(State::Hidden);
  }
  ShowItem(*throwable, slot->ItemView(), _services.PhotoStudio);
  slot->ItemView().SetVisible(true);
  slot->SetSlotState(State::Selected);
  // Has to be stored before the amount is updated, because UpdateActiveThrowableAmount reads the
  // id from this field.
  _activeThrowableId = id;
  UpdateActiveThrowableAmount();
}

void HudWeaponStrip::UpdateActiveThrowableAmount() const {
  const HudEquipSlotView* slot = _services.View.GetThrowableSlotView();
  if (!slot || !_activeThrowableId || _activeThrowableId->IsEmpty()) return;
  const items::IItemsContainer* vest =
      _services.Equipment.GetInspectedItemsContainerFromSlot(EquipmentSlotType::AssaultVest, nullptr);
  // The vest alone is counted. If the active throwable isn't in it, the count stays 0, its label
  // is hidden and no change of throwable is offered.
  const items::Item* throwable = vest ? vest->GetItem(*_activeThrowableId) : nullptr;
  int32_t count = 0;
  bool hasOtherKinds = false;
  if (throwable) {
    for (const items::Item& item : vest->GetItems(false)) {
      // Items of the same template are added up: quantities of 2 and 1 give 3. A throwable of
      // another template doesn't count, but makes the change action available.
      if (item.TemplateId() == throwable->TemplateId()) {
        count += items::ItemUtils::GetQuantity(item);
      } else if (item.HasComponent<items::ThrowableComponent>()) {
        hasOtherKinds = true;
      }
    }
  }
  _services.View.SetChangeThrowableAction(hasOtherKinds);
  slot->ItemView().SetQuantity(count, count, false, false);
  slot->ItemView().SetQuantityVisible(count > 0);
}

// --- Repairs

void HudRepairActions::SetBodyStatusRepairActions(battle::IHudDataProvider& dataProvider, bool isRestarting) {
  // All usable slots share one Kits, so an earlier slot wins as long as its kit isn't used up. The
  // options are the union of what the kits found can treat.
  Kits kits;
  BodyPartStatus options{};
  for (const EquipmentSlotType slotType : _gameplayConstants.RepairSettings.UsableEquipmentSlotTypes)
    options = options | GetRepairKitPossibleOptions(slotType, kits);
  const items::IHealthDataProvider& health = dataProvider.GetPlayerHealthDataProvider();
  const BodyPartStatus statuses = GetRepairableStatuses(health);
  const auto interaction = dataProvider.TryGetInteractionInfo();
  constexpr auto kNone = items::InteractionId();
  // A repair is offered if a kit can treat a status that the body has. It is also offered while it
  // is running, so that its action stays even if the kit or the status is gone.
  const auto isOffered = [&](BodyPartStatus status, items::InteractionId running) {
    return (HasStatus(options, status) && HasStatus(statuses, status)) ||
           (interaction && interaction->InteractionDataId == static_cast<int32_t>(running));
  };
  using enum BodyPartStatus;
  using enum items::InteractionId;
  // Disabled and Jammed share RepairJammed as their running interaction. With isRestarting it
  // keeps the first action on offer, otherwise the last one; the other is compared with kNone.
  _view.SetBodyDisabledStatusRepairAction(isOffered(Disabled, isRestarting ? RepairJammed : kNone), kits.ForDisabled);
  _view.SetBodyHealthRepairAction(isOffered(Damaged, Repair), kits.ForDamaged);
  _view.SetBodyLeakingStatusRepairAction(isOffered(Leaking, RepairLeaking), kits.ForLeaking);
  _view.SetBodyJammedStatusRepairAction(isOffered(Jammed, isRestarting ? kNone : RepairJammed), kits.ForJammed);
}

const char* HudRepairActions::FindWhatIsMissing(const items::IHealthDataProvider& health) {
  Kits kits;
  for (const EquipmentSlotType slotType : _gameplayConstants.RepairSettings.UsableEquipmentSlotTypes)
    GetRepairKitPossibleOptions(slotType, kits);
  const auto isUsable = [](const items::Item* kit) { return kit && !items::IsUsedUp(*kit); };
  // A used-up kit stays in Kits just where no better one was found for that status, so if none of
  // the four is usable, the player has no usable kit for any of them. This answer comes before the
  // one about restarting.
  if (std::ranges::none_of(std::array{kits.ForDamaged, kits.ForLeaking, kits.ForJammed, kits.ForDisabled}, isUsable))
    return "no-kit-left";
  return HasStatus(GetRepairableStatuses(health), BodyPartStatus::Disabled) ? "restart-part-first" : nullptr;
}

BodyPartStatus HudRepairActions::GetRepairKitPossibleOptions(EquipmentSlotType slotType, Kits& repairKits) const {
  BodyPartStatus found{};
  const auto add = [&](const items::Item& item) {
    const auto* kit = item.GetComponent<items::RepairKitComponent>();
    if (!kit) return;
    const BodyPartStatus options = kit->GetAllOptionsMask();
    // Used-up kits count here too, so their repairs can still be offered.
    found = found | options;
    // A used-up kit is only shown when there is no other.
    const auto offer = [&](BodyPartStatus status, const items::Item*& shown) {
      // With a used-up kit followed by two good ones, the first good one is kept. If all are used
      // up, the last one is. The address is stored, so the item has to outlive Kits.
      if ((!shown || items::IsUsedUp(*shown)) && HasStatus(options, status)) shown = &item;
    };
    offer(BodyPartStatus::Damaged, repairKits.ForDamaged);
    offer(BodyPartStatus::Leaking, repairKits.ForLeaking);
    offer(BodyPartStatus::Jammed, repairKits.ForJammed);
    offer(BodyPartStatus::Disabled, repairKits.ForDisabled);
  };
  const items::Item* item = _equipment.GetItemFromSlot(slotType);
  // A kit may lie directly in the slot. Otherwise, also when the slot has no item, the slot's
  // container is searched.
  if (item && !item->IsContainer()) {
    add(*item);
  } else if (const auto* container = _equipment.GetInspectedItemsContainerFromSlot(slotType, nullptr)) {
    for (const items::Item& content : container->GetItems(false)) add(content);
  }
  return found;
}

BodyPartStatus HudRepairActions::GetRepairableStatuses(const items::IHealthDataProvider& health) {
  constexpr int32_t kIgnoredBodyPart = 6;
  const items::BodyPartHealthVisualizationSettingsData& visualization =
      _gameplayConstants.BodyPartHealthVisualizationSettings;
  BodyPartStatus statuses{};
  for (const int32_t bodyPartId : _bodyPartIds.Get(health)) {
    // The ignored part and a part without a state are both skipped by the test below.
    const auto state = bodyPartId == kIgnoredBodyPart ? std::nullopt : health.TryGetBodyPartState(bodyPartId);
    if (!state) continue;
    // A part with a maximum of 0 counts as fully healthy, which also avoids a division by zero.
    const float percent = state->MaxHealth > 0 ? state->Health / state->MaxHealth * 100 : 100;
    const bool isDamageShown =
        visualization.DisplayFastRepairForStatus(visualization.GetHealthVisualizationStatus(percent));
    // The visualization settings hold back just Damaged. A status is also left out while the part
    // has one that restricts it: if GetRestricts(Damaged) gives Leaking, a part with both doesn't
    // add Damaged.
    for (const BodyPartStatus status : _gameplayConstants.RepairSettings.BodyPartsRemoveStatusOrder)
      if ((isDamageShown || status != BodyPartStatus::Damaged) && HasStatus(state->Status, status) &&
          !HasStatus(state->Status, _repairScheduler.GetRestricts(status)))
        statuses = statuses | status;
  }
  return statuses;
}

}  // namespace ui
