/*
 * Lists what the stage part of the battle adds to the engine, in four separate functions: types,
 * data repositories, config vars and systems. They share no state and do no work of their own;
 * each hands its entries to the registry that the caller passes in. One feature can have entries
 * in several of them, so adding or removing it means going through all four. Classes are named as
 * template arguments, so one that is renamed or deleted stops the build here instead of going
 * missing at run time.
 */
#include "battle/stage/Register.h"

#include "battle/stage/animation/AnimationSystems.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/animation/AnimatorStateBehaviours.h"
#include "battle/stage/animation/ArmsAimingAnimator.h"
#include "battle/stage/animation/CharacterAnimationSettings.h"
#include "battle/stage/animation/IKWeightAnimator.h"
#include "battle/stage/animation/RotationAnimator.h"
#include "battle/stage/camera/CameraComponents.h"
#include "battle/stage/camera/CameraControls.h"
#include "battle/stage/camera/CameraManager.h"
#include "battle/stage/camera/CharacterCameraController.h"
#include "battle/stage/culling/AreaVisibility.h"
#include "battle/stage/culling/AreaVisibilityManager.h"
#include "battle/stage/culling/RenderersScriptableLodGroupBehaviour.h"
#include "battle/stage/culling/ScriptableCullingGroup.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/culling/ScriptableLodGroup.h"
#include "battle/stage/effects/AnimationFxController.h"
#include "battle/stage/effects/Blit.h"
#include "battle/stage/effects/EffectStateAnimation.h"
#include "battle/stage/effects/EnvironmentLightingAnimator.h"
#include "battle/stage/effects/FogDisabler.h"
#include "battle/stage/effects/ImpulseOnEnable.h"
#include "battle/stage/effects/LightingManager.h"
#include "battle/stage/effects/MaterialAnimationAsset.h"
#include "battle/stage/effects/PositionProviders.h"
#include "battle/stage/effects/SimpleLitRenderersRoot.h"
#include "battle/stage/effects/SimpleMeshRenderer.h"
#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/effects/VisualFxController.h"
#include "battle/stage/effects/VisualFxManager.h"
#include "battle/stage/scene/CollisionSceneAuthoring.h"
#include "battle/stage/scene/DisableAfter.h"
#include "battle/stage/scene/FixedWorldRotation.h"
#include "battle/stage/scene/HybridCompanionAuthoring.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/scene/NetworkAuthoring.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "battle/stage/sound/BaseSoundSystem.h"
#include "battle/stage/sound/FootstepsFxContainer.h"
#include "battle/stage/sound/PlaySoundEvent.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/SoundEventNotifications.h"
#include "battle/stage/sound/SoundSettingsData.h"
#include "battle/stage/sound/SpeedCalculator.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "battle/stage/visuals/Attachments.h"
#include "battle/stage/visuals/CharacterItemInUseController.h"
#include "battle/stage/visuals/CharacterMultitoolPresentationController.h"
#include "battle/stage/visuals/CharacterWeaponAttachPointsAsset.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/InteractiveObjectVisualController.h"
#include "battle/stage/visuals/ItemBakedVisualController.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "battle/stage/visuals/MaterialOverrideController.h"
#include "battle/stage/visuals/SightVisual.h"
#include "battle/stage/visuals/WeaponAnimator.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "battle/stage/visuals/WeaponAttachPoints.h"
#include "battle/stage/visuals/WeaponSfx.h"
#include "battle/stage/visuals/WeaponVfx.h"
#include "battle/stage/visuals/WeaponVisual.h"
#include "core/data/RepositoryList.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

void RegisterStageTypes(engine::TypeRegistry& r) {
  // Given once, ahead of all the types below; new Add calls belong after it.
  r.Module("battle");
  r.Add<SurfaceMaterialAuthoring>();
  // Only the class is named here. Its fields are told by its own Describe, as SoundEvent does for
  // "_soundId", "_category" and "_clips", so a new field goes there and a new class here.
  r.Add<SoundEvent, PlaySoundEvent, TrackableSoundEventsPlayer>();
  r.Add<SpeedCalculator, FootstepsFxContainer>();
  r.Add<SoundEventNotificationsListenerAuthoring, SoundEventNotificationsController>();
  r.Add<OwnerPoolData, PoolableObjectConfiguration, DestroyAfter>();
  r.Add<DisableAfter, FixedWorldRotation, FlatHierarchyTag>();
  r.Add<CollisionSceneAuthoring, ConvertToClientServerEntityExtended, GhostSpawnerAuthoring, NetworkTemplateAuthoring,
        PlayerIdAuthoring, UnderPlayerControlTagAuthoring, DestroyEntityAfterAuthoring>();
  // These are the types alone. HybridCompanionSystem is added in RegisterStageSystems and its
  // config vars in RegisterStageConfigVars; neither follows from this line.
  r.Add<HybridCompanionAuthoring, HybridCompanionTemplateAuthoring, HybridCompanionAssetTemplateAuthoring,
        HybridCompanionSceneObjectAuthoring, HybridCopyTransformToInjectedAuthoring>();
  r.Add<AnimatorLinkAuthoring, SetIKWeight, SetLayerWeight, Tags, TagsContainer, IKWeightAnimator, ArmsAimingAnimator,
        RotationAnimator, ImpactAnimationSettingsAsset, CharacterAnimationSettings>();
  // The camera systems are a separate list at the end of RegisterStageSystems, so a new kind of
  // camera with a component and a system needs an entry in both.
  r.Add<CharacterCameraController, CameraEnabledAuthoring, OrbitalCameraControlAuthoring, FollowTargetCameraAuthoring,
        FirstPersonCameraAuthoring, AimDownSightCameraAuthoring, CameraCollisionAuthoring>();
  r.Add<TransformAttachment, ContainerAttachment, SkinnedAttachment, CharacterWeaponAttachPointsAsset>();
  r.Add<ItemVisualController, ItemBakedVisualController, ItemBakedVisualAsset, InteractiveObjectVisualController>();
  r.Add<EquipmentVisualController, MaterialOverrideController, CharacterItemInUseController,
        CharacterMultitoolPresentationController>();
  r.Add<WeaponAttachController, WeaponAttachPoints, WeaponVisual, WeaponModuleVisualRepresentation, SightVisual>();
  r.Add<WeaponSfx, WeaponModuleSfx, WeaponVfx, ModuleMuzzleFlashFx>();
  r.Add<WeaponAnimator, WeaponAnimationEventsForwarder, WeaponAdsSniperScopeController>();
  r.Add<ScriptableLodGroupBehaviour, RenderersScriptableLodGroupBehaviour, Area, VisibilityVolumeAuthoring>();
  r.Add<CopyTransformFromPositionProvider, VisualFxObjectConfiguration, LightingRootTag, EnvironmentLightingAnimator>();
  r.Add<SoundFxController, VisualFxController, AnimationFxController, EffectStateAnimation, ImpulseOnEnable>();
  // SimpleMeshRendererAuthoring has its counterpart in RegisterStageSystems,
  // SimpleMeshRendererSystem, which has to be added on its own.
  r.Add<Blit, FogDisabler, MaterialAnimationAsset, SimpleMeshRendererAuthoring, SimpleLitRenderersRoot>();
}

void RegisterStageRepositories(core::RepositoryList& repositories) {
  // The two arguments are a pair, unlike the lists of types above: first the class, then the
  // interface it stands for. A further repository needs a call of its own.
  repositories.Add<SoundSettingsDataRepository, ISoundSettingsDataRepository>();
  repositories.Add<ScriptableCullingGroupDataRepository, IScriptableCullingGroupDataRepository>();
}

void RegisterStageConfigVars(core::ConfigVarManager& vars) {
  // Each class registers its own vars, and this function only passes the manager on. A new var in
  // one of these classes needs no change here, but a further class with vars needs its own line.
  CameraManager::RegisterConfigVars(vars);
  ScriptableCullingManager::RegisterConfigVars(vars);
  AreaVisibilityManager::RegisterConfigVars(vars);
  VisualFxManager::RegisterConfigVars(vars);
  BaseSoundSystem::RegisterConfigVars(vars);
  HybridCompanionSystem::RegisterConfigVars(vars);
}

// Says which systems there are, not where they run. A system can tell its group and the kind of
// world in a static Place, as BareCharacterSpawnSystem does, so look there before reading an order
// of updates into these lines.
void RegisterStageSystems(engine::SystemRegistry& r) {
  r.Add<SimpleMeshRendererSystem>();
  // Groups are registered with the same Add as systems, and here they stand ahead of the system in
  // the list.
  r.Add<AnimationInitializationSystemGroup, AnimationUpdateSystemGroup, CopyAnimatorPropertiesSystem>();
  r.Add<HybridCompanionSystem, HybridCompanionCopyTransformToSceneObjectSystem>();
  r.Add<SoundEventNotificationsClientHandleSystem>();
  // The group is an entry like the six systems after it; adding a camera system does not bring the
  // group along.
  r.Add<CameraUpdateSystemGroup, OrbitalCameraControlSystem, FollowTargetCameraSystem, FirstPersonCameraSystem,
        AimDownSightCameraSystem, CameraCollisionSystem, CameraTransformationResolveSystem>();
}

}  // namespace battle
