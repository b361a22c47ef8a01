/*
 * Registers the named id lists and describes each of them to the engine as a kind of
 * core::NamedIds. The classes add no data of their own: they differ only in their C++ type, which
 * is what keeps one list apart from another. A list takes part in two places here, its entry in
 * RegisterNamedIdsAssets and its own Describe.
 */
#include "items/data/NamedIdsAssets.h"

#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace items {

// One Add call takes the classes as template arguments, so the set is fixed at compile time. All
// 32 list classes of the header are named. A new class has to be added by hand: declaring it and
// writing its Describe doesn't put it in this call.
void RegisterNamedIdsAssets(engine::TypeRegistry& r) {
  r.Add<ButtonPresetNamedIdAsset, FingerHintAnchorIdNamedIdsAsset, FingerHintAppearanceIdNamedIdAsset,
        UiElementIdNamedIdAsset, SurfaceMaterialTypeNamedIdsAsset, SpawnPointIdNamedIdAsset, LocationIdNamedIdAsset,
        QuestItemIdNamedIdAsset, CaliberTypeNamedIdsAsset, CartridgeTypeNamedIdsAsset, CrosshairTypeNamedIdsAsset,
        ItemCategoryIdNamedIdsAsset, ItemSubCategoryIdNamedIdsAsset, ItemTagIdNamedIdsAsset,
        WeaponActiveAttachPointsNamedIdsAsset, WeaponInactiveAttachPointsNamedIdsAsset,
        WeaponHandleAnimationTypesNamedIdsAsset, WeaponReloadAnimationTypesNamedIdsAsset,
        WeaponRemoveAnimationTypesNamedIdsAsset, WeaponShotAnimationTypesNamedIdsAsset, WeaponSlotTypesNamedIdsAsset,
        WeaponTacticalHandleAnimationTypesNamedIdsAsset, WeaponTakeAnimationTypesNamedIdsAsset,
        WeaponTakeInAdsAnimationTypesNamedIdsAsset, WeaponTypesNamedIdsAsset, ActiveObjectOnSceneIdNamedIdAsset,
        InteractionAnimationTypesNamedIdsAsset, InteractiveObjectStateIdNamedIdsAsset, PlayerTagNamedIdAsset,
        ExitZoneIdNamedIdAsset, BodyPartsNamedIdsAsset, AttachPointsNamedIdsAsset>();
}

// Naming the base is the whole description, since the class declares no fields beyond those of
// core::NamedIds. The same holds for the other lists below. A field added to one of these classes
// would need its own line in that class's Describe.
void ButtonPresetNamedIdAsset::Describe(engine::TypeBuilder<ButtonPresetNamedIdAsset>& t) {
  t.Base<core::NamedIds>();
}

void FingerHintAnchorIdNamedIdsAsset::Describe(engine::TypeBuilder<FingerHintAnchorIdNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

// Anchors and appearances of finger hints are two unrelated classes. One name ends in
// NamedIdsAsset and the other in NamedIdAsset, but the code treats both endings alike, so check
// the exact spelling when you refer to a class.
void FingerHintAppearanceIdNamedIdAsset::Describe(engine::TypeBuilder<FingerHintAppearanceIdNamedIdAsset>& t) {
  t.Base<core::NamedIds>();
}

void UiElementIdNamedIdAsset::Describe(engine::TypeBuilder<UiElementIdNamedIdAsset>& t) {
  t.Base<core::NamedIds>();
}

void SurfaceMaterialTypeNamedIdsAsset::Describe(engine::TypeBuilder<SurfaceMaterialTypeNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void SpawnPointIdNamedIdAsset::Describe(engine::TypeBuilder<SpawnPointIdNamedIdAsset>& t) {
  t.Base<core::NamedIds>();
}

void LocationIdNamedIdAsset::Describe(engine::TypeBuilder<LocationIdNamedIdAsset>& t) {
  t.Base<core::NamedIds>();
}

void QuestItemIdNamedIdAsset::Describe(engine::TypeBuilder<QuestItemIdNamedIdAsset>& t) {
  t.Base<core::NamedIds>();
}

void CaliberTypeNamedIdsAsset::Describe(engine::TypeBuilder<CaliberTypeNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void CartridgeTypeNamedIdsAsset::Describe(engine::TypeBuilder<CartridgeTypeNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void CrosshairTypeNamedIdsAsset::Describe(engine::TypeBuilder<CrosshairTypeNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void ItemCategoryIdNamedIdsAsset::Describe(engine::TypeBuilder<ItemCategoryIdNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

// Nothing here ties a sub-category to a category: both are flat lists with the same base, and
// neither class refers to the other.
void ItemSubCategoryIdNamedIdsAsset::Describe(engine::TypeBuilder<ItemSubCategoryIdNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void ItemTagIdNamedIdsAsset::Describe(engine::TypeBuilder<ItemTagIdNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void WeaponActiveAttachPointsNamedIdsAsset::Describe(engine::TypeBuilder<WeaponActiveAttachPointsNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

// Separate from the active attach points, so an id added to one list doesn't appear in the other
// through this code.
void WeaponInactiveAttachPointsNamedIdsAsset::Describe(
    engine::TypeBuilder<WeaponInactiveAttachPointsNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void WeaponHandleAnimationTypesNamedIdsAsset::Describe(
    engine::TypeBuilder<WeaponHandleAnimationTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void WeaponReloadAnimationTypesNamedIdsAsset::Describe(
    engine::TypeBuilder<WeaponReloadAnimationTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void WeaponRemoveAnimationTypesNamedIdsAsset::Describe(
    engine::TypeBuilder<WeaponRemoveAnimationTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void WeaponShotAnimationTypesNamedIdsAsset::Describe(engine::TypeBuilder<WeaponShotAnimationTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void WeaponSlotTypesNamedIdsAsset::Describe(engine::TypeBuilder<WeaponSlotTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void WeaponTacticalHandleAnimationTypesNamedIdsAsset::Describe(
    engine::TypeBuilder<WeaponTacticalHandleAnimationTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void WeaponTakeAnimationTypesNamedIdsAsset::Describe(engine::TypeBuilder<WeaponTakeAnimationTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

// Not derived from WeaponTakeAnimationTypesNamedIdsAsset, despite the similar name. Both are final
// classes directly under core::NamedIds, so a pointer to one doesn't convert to a pointer to the
// other.
void WeaponTakeInAdsAnimationTypesNamedIdsAsset::Describe(
    engine::TypeBuilder<WeaponTakeInAdsAnimationTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void WeaponTypesNamedIdsAsset::Describe(engine::TypeBuilder<WeaponTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void ActiveObjectOnSceneIdNamedIdAsset::Describe(engine::TypeBuilder<ActiveObjectOnSceneIdNamedIdAsset>& t) {
  t.Base<core::NamedIds>();
}

void InteractionAnimationTypesNamedIdsAsset::Describe(engine::TypeBuilder<InteractionAnimationTypesNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void InteractiveObjectStateIdNamedIdsAsset::Describe(engine::TypeBuilder<InteractiveObjectStateIdNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

void PlayerTagNamedIdAsset::Describe(engine::TypeBuilder<PlayerTagNamedIdAsset>& t) {
  t.Base<core::NamedIds>();
}

void ExitZoneIdNamedIdAsset::Describe(engine::TypeBuilder<ExitZoneIdNamedIdAsset>& t) {
  t.Base<core::NamedIds>();
}

void BodyPartsNamedIdsAsset::Describe(engine::TypeBuilder<BodyPartsNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

// A third list of attach points beside the active and inactive ones of weapons, and independent of
// both.
void AttachPointsNamedIdsAsset::Describe(engine::TypeBuilder<AttachPointsNamedIdsAsset>& t) {
  t.Base<core::NamedIds>();
}

}  // namespace items
