#pragma once

#include "core/values/NamedIds.h"

namespace engine {
class TypeRegistry;
}

// The lists of named ids. Each list has its own class, so that settings can refer to it. The entries are content.
namespace items {

void RegisterNamedIdsAssets(engine::TypeRegistry& r);

// UI button presets.
class ButtonPresetNamedIdAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(ButtonPresetNamedIdAsset)
};

// Anchors of finger hints.
class FingerHintAnchorIdNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(FingerHintAnchorIdNamedIdsAsset)
};

// Appearances of finger hints.
class FingerHintAppearanceIdNamedIdAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(FingerHintAppearanceIdNamedIdAsset)
};

// UI elements.
class UiElementIdNamedIdAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(UiElementIdNamedIdAsset)
};

// Surface material types.
class SurfaceMaterialTypeNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(SurfaceMaterialTypeNamedIdsAsset)
};

// Spawn points.
class SpawnPointIdNamedIdAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(SpawnPointIdNamedIdAsset)
};

// Locations of the maps.
class LocationIdNamedIdAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(LocationIdNamedIdAsset)
};

// Quest items.
class QuestItemIdNamedIdAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(QuestItemIdNamedIdAsset)
};

// Calibres.
class CaliberTypeNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(CaliberTypeNamedIdsAsset)
};

// Cartridge types.
class CartridgeTypeNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(CartridgeTypeNamedIdsAsset)
};

// Crosshair types.
class CrosshairTypeNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(CrosshairTypeNamedIdsAsset)
};

// Item categories.
class ItemCategoryIdNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(ItemCategoryIdNamedIdsAsset)
};

// Item sub-categories.
class ItemSubCategoryIdNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(ItemSubCategoryIdNamedIdsAsset)
};

// Item tags.
class ItemTagIdNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(ItemTagIdNamedIdsAsset)
};

// Attach points of a weapon in hand.
class WeaponActiveAttachPointsNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponActiveAttachPointsNamedIdsAsset)
};

// Attach points of a carried weapon.
class WeaponInactiveAttachPointsNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponInactiveAttachPointsNamedIdsAsset)
};

// Weapon handling animation types.
class WeaponHandleAnimationTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponHandleAnimationTypesNamedIdsAsset)
};

// Reload animation types.
class WeaponReloadAnimationTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponReloadAnimationTypesNamedIdsAsset)
};

// Weapon put-away animation types.
class WeaponRemoveAnimationTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponRemoveAnimationTypesNamedIdsAsset)
};

// Shot animation types.
class WeaponShotAnimationTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponShotAnimationTypesNamedIdsAsset)
};

// Weapon slot types.
class WeaponSlotTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponSlotTypesNamedIdsAsset)
};

// Tactical-handle animation types.
class WeaponTacticalHandleAnimationTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponTacticalHandleAnimationTypesNamedIdsAsset)
};

// Weapon draw animation types.
class WeaponTakeAnimationTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponTakeAnimationTypesNamedIdsAsset)
};

// Draw-while-aiming animation types.
class WeaponTakeInAdsAnimationTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponTakeInAdsAnimationTypesNamedIdsAsset)
};

// Weapon types.
class WeaponTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(WeaponTypesNamedIdsAsset)
};

// Activatable scene objects.
class ActiveObjectOnSceneIdNamedIdAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(ActiveObjectOnSceneIdNamedIdAsset)
};

// Interaction animation types.
class InteractionAnimationTypesNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(InteractionAnimationTypesNamedIdsAsset)
};

// States of interactive objects.
class InteractiveObjectStateIdNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(InteractiveObjectStateIdNamedIdsAsset)
};

// Player tags of game modes.
class PlayerTagNamedIdAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(PlayerTagNamedIdAsset)
};

// Exit zones.
class ExitZoneIdNamedIdAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(ExitZoneIdNamedIdAsset)
};

// Body parts.
class BodyPartsNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(BodyPartsNamedIdsAsset)
};

// Attachment points.
class AttachPointsNamedIdsAsset final : public core::NamedIds {
 public:
  ENGINE_TYPE(AttachPointsNamedIdsAsset)
};

}  // namespace items
