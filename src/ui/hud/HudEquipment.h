#pragma once

#include <optional>

#include "battle/raid/hud/IHudDataProvider.h"
#include "engine/locale/LocalizedString.h"
#include "items/model/EquipmentSlotType.h"
#include "ui/items/views/equipment/HudEquipSlotView.h"
#include "ui/repair/BodyPartIds.h"

namespace battle {
class IPhotoStudio;
}
namespace items {
enum class BodyPartStatus : int32_t;
struct GameplayConstantsData;
class RepairScheduler;
}  // namespace items

namespace ui {

class InGameHudView;

// Fills the strip of weapons, the throwable and the crosshair of a HUD from the player's equipment.
class HudWeaponStrip {
 public:
  // The arguments have to outlive the strip.
  struct Services {
    InGameHudView& View;
    battle::IPhotoStudio& PhotoStudio;
    const battle::IHudDataProvider& DataProvider;
    items::Equipment& Equipment;
    engine::LocalizedString ReloadRequired;
    engine::LocalizedString NoAmmo;
  };
  explicit HudWeaponStrip(Services services);

  // Call it when items have moved.
  void SetupEquipmentSelector();
  // Call it when an item has changed.
  void UpdateItemView(const core::UniqueId& itemId, bool updateSpareAmmoState);
  // Call these regularly.
  void SetActiveEquipment(const core::UniqueId& activeEquipmentId, bool forced);
  void UpdateActiveCrosshair() const;
  void UpdateThrowableSlot();

 private:
  struct EquipmentSlotStatus {
    bool IsFirearm = false;
    HudEquipSlotView::State State = HudEquipSlotView::State::Empty;
  };
  using SlotType = items::EquipmentSlotType;

  void SetupEquipmentItemViewFor(SlotType slotType, bool updateSpareAmmoState);
  void ShowAmmo(SlotType slotType, const items::Item& weapon, EquipmentSlotStatus& status, ItemView& itemView,
                bool updateSpareAmmoState) const;
  void ShowDisk(ItemView& itemView) const;
  void UpdateCrosshairType(const items::Item* activeEquipmentItem);
  void UpdateActiveThrowableAmount() const;

  const Services _services;
  std::map<SlotType, EquipmentSlotStatus> _equipmentSlotStatusMap;
  SlotType _activeSlot{};
  std::optional<core::UniqueId> _activeEquipmentId;
  std::optional<core::UniqueId> _activeThrowableId;
  int32_t _activeEquipmentNormalCrosshairType = 1;
  int32_t _activeEquipmentAimedCrosshairType = 1;
};

// Offers the repairs of the body for which the player has a kit at hand.
class HudRepairActions {
 public:
  // The arguments have to outlive the object.
  HudRepairActions(InGameHudView& view, const items::GameplayConstantsData& gameplayConstants,
                   const items::Equipment& equipment, const items::RepairScheduler& repairScheduler)
      : _view(view), _gameplayConstants(gameplayConstants), _equipment(equipment), _repairScheduler(repairScheduler) {}

  // With `isRestarting`, the current repair of a jam is in fact that of a part that was out of order.
  void SetBodyStatusRepairActions(battle::IHudDataProvider& dataProvider, bool isRestarting);
  // Returns what the player needs before he can mend himself: the key of a text in "Interactions", or null for nothing.
  const char* FindWhatIsMissing(const items::IHealthDataProvider& health);

 private:
  // The first kit for each status. Some may be null.
  struct Kits {
    const items::Item* ForDamaged = nullptr;
    const items::Item* ForLeaking = nullptr;
    const items::Item* ForJammed = nullptr;
    const items::Item* ForDisabled = nullptr;
  };

  items::BodyPartStatus GetRepairKitPossibleOptions(items::EquipmentSlotType slotType, Kits& repairKits) const;
  items::BodyPartStatus GetRepairableStatuses(const items::IHealthDataProvider& health);

  InGameHudView& _view;
  const items::GameplayConstantsData& _gameplayConstants;
  const items::Equipment& _equipment;
  const items::RepairScheduler& _repairScheduler;
  BodyPartIds _bodyPartIds;
};

}  // namespace ui
