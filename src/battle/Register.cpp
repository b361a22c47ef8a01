/*
 * Feeds the battle module's types, data repositories, config variables, systems, layouts and
 * replica templates into containers that the caller passes in. The six functions don't call each
 * other and keep no state, so the caller decides when each runs and on what. Each is a flat list
 * without a condition, so client and server code go in together, whichever process calls. The
 * lists are independent: a feature needs an entry in each list that concerns it, and an entry in
 * one brings none in another.
 */
#include "battle/Register.h"

#include "battle/accounts/OfflineSessionAccountEquipmentRepository.h"
#include "battle/animation/AnimationSystems.h"
#include "battle/animation/AnimatorLink.h"
#include "battle/animation/AnimatorStateBehaviours.h"
#include "battle/animation/ArmsAimingAnimator.h"
#include "battle/animation/IKWeightAnimator.h"
#include "battle/animation/RotationAnimator.h"
#include "battle/attributes/AttributesSystems.h"
#include "battle/attributes/CharacterAttributesApplySystem.h"
#include "battle/camera/CameraComponents.h"
#include "battle/camera/CameraControls.h"
#include "battle/camera/CameraManager.h"
#include "battle/camera/CharacterCameraController.h"
#include "battle/camera/CharacterCameraSyncSystem.h"
#include "battle/character/AimingGeometry.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterContinuousOperationSystem.h"
#include "battle/character/CharacterControl.h"
#include "battle/character/CharacterDeathSystems.h"
#include "battle/character/CharacterDespawnSystem.h"
#include "battle/character/CharacterIKController.h"
#include "battle/character/CharacterInteractions.h"
#include "battle/character/CharacterPresentationUpdateSystem.h"
#include "battle/character/CharacterScriptableLodGroup.h"
#include "battle/character/CharacterSpawnSystem.h"
#include "battle/character/CharacterStamina.h"
#include "battle/character/CharacterThrowing.h"
#include "battle/character/CharacterUpdate.h"
#include "battle/character/CharacterVisualSystem.h"
#include "battle/character/DeadBodies.h"
#include "battle/character/FireBlocking.h"
#include "battle/culling/AreaVisibility.h"
#include "battle/culling/AreaVisibilityManager.h"
#include "battle/culling/EntityCullingSystem.h"
#include "battle/culling/RenderersScriptableLodGroupBehaviour.h"
#include "battle/culling/ScriptableCullingManager.h"
#include "battle/culling/ScriptableLodGroup.h"
#include "battle/damage/Armor.h"
#include "battle/damage/BodyPartLink.h"
#include "battle/damage/DamageImpactUpdateSystem.h"
#include "battle/damage/DamageMessages.h"
#include "battle/damage/DamageSystems.h"
#include "battle/damage/DeathCleanUp.h"
#include "battle/damage/DeathMessages.h"
#include "battle/damage/DeathSystems.h"
#include "battle/damage/Health.h"
#include "battle/damage/StatusDamage.h"
#include "battle/debug/NetworkDebugObject.h"
#include "battle/debug/NetworkDebugObjectController.h"
#include "battle/debug/NetworkDebugObjectSystems.h"
#include "battle/effects/Blit.h"
#include "battle/effects/EnvironmentLightingAnimator.h"
#include "battle/effects/FogDisabler.h"
#include "battle/effects/LightingManager.h"
#include "battle/effects/MaterialAnimationAsset.h"
#include "battle/effects/PositionProviders.h"
#include "battle/effects/SimpleLitRenderersRoot.h"
#include "battle/effects/SimpleMeshRenderer.h"
#include "battle/effects/VisualFxManager.h"
#include "battle/environment/EnvironmentalConditionAnimationController.h"
#include "battle/environment/EnvironmentalConditionEvents.h"
#include "battle/environment/InitiateEnvironmentalConditionsNode.h"
#include "battle/experience/ServerExperienceManager.h"
#include "battle/experience/ServerExperienceProgressSystem.h"
#include "battle/guidance/LocationHighlightUpdateSystem.h"
#include "battle/input/CursorStateController.h"
#include "battle/input/InputManager.h"
#include "battle/input/InputReadback.h"
#include "battle/input/SampleUserInputSystem.h"
#include "battle/input/SprintSettings.h"
#include "battle/input/TouchControls.h"
#include "battle/input/UserCommands.h"
#include "battle/input/VirtualButton.h"
#include "battle/items/DroppedItemPickup.h"
#include "battle/items/DroppedItemSystems.h"
#include "battle/items/DroppedItemVisualSystem.h"
#include "battle/items/EquipmentSynchronizationSystems.h"
#include "battle/items/ItemInteractionSystems.h"
#include "battle/items/ItemMessages.h"
#include "battle/items/ItemSpawnSource.h"
#include "battle/items/SessionItemsConditionManager.h"
#include "battle/localization/LocalizationConstantsAsset.h"
#include "battle/locomotion/LadderAuthoring.h"
#include "battle/locomotion/LocomotionState.h"
#include "battle/locomotion/MovementSystems.h"
#include "battle/logo/LogoScreenController.h"
#include "battle/loot/DroppedItemSpawnPointAuthoring.h"
#include "battle/loot/DroppedItemSpawnPointSystem.h"
#include "battle/modes/BattleSessionTimer.h"
#include "battle/modes/GameModesConfiguration.h"
#include "battle/modes/ServerRaidGameMode.h"
#include "battle/payments/AdsManager.h"
#include "battle/photostudio/PhotoStudioLighting.h"
#include "battle/photostudio/PhotoStudioManager.h"
#include "battle/photostudio/PhotoStudioRoot.h"
#include "battle/projectiles/ApplyDamageEffectSystem.h"
#include "battle/projectiles/GhostProjectileSystems.h"
#include "battle/projectiles/ImpactFxContainer.h"
#include "battle/projectiles/ProjectileCleanUp.h"
#include "battle/projectiles/ProjectileClientHandlers.h"
#include "battle/projectiles/ProjectileData.h"
#include "battle/projectiles/ProjectileDebugDrawSystem.h"
#include "battle/projectiles/ProjectileFxSystem.h"
#include "battle/projectiles/ProjectileMessages.h"
#include "battle/projectiles/ProjectileSpawnSystem.h"
#include "battle/projectiles/ProjectileSystemGroups.h"
#include "battle/projectiles/ProjectileTrails.h"
#include "battle/projectiles/ProjectileUpdateSystem.h"
#include "battle/projectiles/ProjectilesSystemConfiguration.h"
#include "battle/ragdoll/CharacterRagdollController.h"
#include "battle/ragdoll/CharacterRagdollImpactSystem.h"
#include "battle/ragdoll/CharacterRagdollInitSystem.h"
#include "battle/ragdoll/CharacterRagdollSpawnSystem.h"
#include "battle/ragdoll/CharacterRagdollUpdateSystem.h"
#include "battle/ragdoll/RagdollAuthoring.h"
#include "battle/ragdoll/RagdollSystems.h"
#include "battle/ragdoll/RagdollUtils.h"
#include "battle/raid/ClientBattleStateSystem.h"
#include "battle/raid/InGameView.h"
#include "battle/raid/PlayerResultsSystem.h"
#include "battle/raid/ServerBattleStateSystem.h"
#include "battle/scene/CollisionSceneAuthoring.h"
#include "battle/scene/DisableAfter.h"
#include "battle/scene/FixedWorldRotation.h"
#include "battle/scene/HybridCompanionAuthoring.h"
#include "battle/scene/HybridCompanionSystem.h"
#include "battle/scene/NetworkAuthoring.h"
#include "battle/scene/ObjectsPool.h"
#include "battle/scenes/SceneDescription.h"
#include "battle/scripting/NotificationNodes.h"
#include "battle/scripting/QuestNodes.h"
#include "battle/scripting/SessionNodes.h"
#include "battle/scripting/SessionServerScriptingManager.h"
#include "battle/scripting/WorldNodes.h"
#include "battle/services/AppsFlyerManager.h"
#include "battle/services/PlayerPositionProviderSetup.h"
#include "battle/services/ServerPerformanceManager.h"
#include "battle/session/BattleOperationHandlers.h"
#include "battle/session/HandshakeSystems.h"
#include "battle/session/NotificationMessages.h"
#include "battle/session/QuestMessages.h"
#include "battle/settings/GraphicsQuality.h"
#include "battle/settings/PresetManager.h"
#include "battle/sound/BaseSoundSystem.h"
#include "battle/sound/BattleSounds.h"
#include "battle/sound/FootstepsFxContainer.h"
#include "battle/sound/FootstepsGenerator.h"
#include "battle/sound/PlaySoundEvent.h"
#include "battle/sound/PlaySoundEventNode.h"
#include "battle/sound/SoundEventNotifications.h"
#include "battle/sound/SoundSettingsData.h"
#include "battle/sound/SpeedCalculator.h"
#include "battle/sound/TrackableSoundEventsPlayer.h"
#include "battle/sound/VoiceSounds.h"
#include "battle/spawn/HandlePlayerSpawnSystem.h"
#include "battle/spawn/SpawnPointAuthoring.h"
#include "battle/spawn/SpawnPointUpdateSystem.h"
#include "battle/spawn/WayPointAuthoring.h"
#include "battle/statistics/StatisticsSystems.h"
#include "battle/tutorial/TutorialObjects.h"
#include "battle/visuals/ItemBakedVisualController.h"
#include "battle/visuals/ItemVisualController.h"
#include "battle/weapons/ActiveEquipment.h"
#include "battle/weapons/AutoShoot.h"
#include "battle/weapons/Magazines.h"
#include "battle/weapons/MeleeWeapons.h"
#include "battle/weapons/WeaponAttributesUpdateSystem.h"
#include "battle/weapons/WeaponFxSystem.h"
#include "battle/weapons/WeaponModules.h"
#include "battle/weapons/WeaponSpawning.h"
#include "battle/weapons/WeaponUpdateSystem.h"
#include "battle/world/ActivationSystems.h"
#include "battle/world/ActiveObjectAuthoring.h"
#include "battle/world/ActiveObjectSystems.h"
#include "battle/world/ActiveObjects.h"
#include "battle/world/DoorSystems.h"
#include "battle/world/Doors.h"
#include "battle/world/HitColliderOwnerAuthoring.h"
#include "battle/world/InteractionData.h"
#include "battle/world/Interactions.h"
#include "battle/world/InteractiveObjectAuthoring.h"
#include "battle/world/InteractiveObjectStates.h"
#include "battle/world/PhysicsBodyAnimation.h"
#include "battle/world/SceneObjectReplication.h"
#include "battle/world/SurfaceMaterial.h"
#include "battle/zones/DisableInputZones.h"
#include "battle/zones/ExitZoneClientSystem.h"
#include "battle/zones/ExitZoneServerSystems.h"
#include "battle/zones/LocationZoneServerSystem.h"
#include "battle/zones/TriggerZoneAuthoring.h"
#include "battle/zones/TriggerZoneUpdateSystem.h"
#include "core/data/RepositoryList.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

// The types are template arguments, so each must be declared by a header included above, and a
// renamed or removed type stops the build here. The reverse isn't caught: a new type that nobody
// adds to the list still compiles, but isn't registered by this function. Add takes one or several
// types, so the split into calls is only a grouping by subject.
void RegisterTypes(engine::TypeRegistry& r) {
  // Stays ahead of the first Add: the Add calls carry no module name, so the registry has to be
  // told it beforehand.
  r.Module("battle");
  // The scene side of a feature is only one part of it. For doors, DoorAuthoring goes in here,
  // DoorRotatingSystem through RegisterSystems and the layouts through RegisterDoorLayouts. A new
  // object with all three parts needs all three entries.
  r.Add<TriggerZoneAuthoring, LocationAuthoring, LadderAuthoring, LadderAttachPermissionZoneAuthoring,
        InteractiveObjectAuthoring, InteractiveObjectStatesAuthoring, InteractionTriggerAuthoring,
        ActiveObjectOnSceneAuthoring, DoorAuthoring>();
  r.Add<DisableInputZoneAuthoring, TutorialActivatedObject, TutorialCubeForLookingAtAuthoring,
        PistolBlockingShapeTagAuthoring>();
  r.Add<SpawnPointAuthoring, WayPointAuthoring, ExitZoneAuthoring>();
  r.Add<SceneObjectAuthoring, DroppedItemSpawnPointAuthoring>();
  r.Add<DeathReactionAuthoring, BodyPartLinkManaged, SurfaceMaterialAuthoring, HitColliderOwnerAuthoring,
        PhysicsBodyAnimationAuthoring, ImpactFxContainer>();
  // These are the ragdoll's types only. The systems that go with them are added in
  // RegisterSystems, and the config variables of RagdollUtils in RegisterConfigVars.
  r.Add<RagdollAuthoring, RagdollBoneLinkAuthoring, RagdollJointLinkAuthoring, CharacterRagdollController>();
  r.Add<SoundEvent, PlaySoundEvent, TrackableSoundEventsPlayer, BattleSounds>();
  r.Add<SpeedCalculator, FootOnGround, FootstepsFxContainer, FootstepsGenerator>();
  r.Add<SoundEventNotificationsListenerAuthoring, SoundEventNotificationsController>();
  // DestroyAfter is easily confused with DisableAfter and DestroyEntityAfterAuthoring, which are
  // separate types with their own entries below. One can't stand in for another.
  r.Add<OwnerPoolData, PoolableObjectConfiguration, DestroyAfter>();
  r.Add<InGameView, NetworkDebugObjectController, LogoScreenController>();
  r.Add<DisableAfter, FixedWorldRotation, FlatHierarchyTag, CursorStateController>();
  r.Add<TouchControl, JoystickController, JoystickOverloadSwitchController, TouchAreaController,
        OnScreenButtonController>();
  r.Add<CollisionSceneAuthoring, ConvertToClientServerEntityExtended, GhostSpawnerAuthoring, NetworkTemplateAuthoring,
        PlayerIdAuthoring, UnderPlayerControlTagAuthoring, DestroyEntityAfterAuthoring>();
  r.Add<HybridCompanionAuthoring, HybridCompanionTemplateAuthoring, HybridCompanionAssetTemplateAuthoring,
        HybridCompanionSceneObjectAuthoring, HybridCopyTransformToInjectedAuthoring>();
  // The function is inside namespace battle, so short names such as Tags here, or Area further
  // down, find battle's own types before any of the same name in an outer namespace.
  r.Add<AnimatorLinkAuthoring, SetIKWeight, SetLayerWeight, Tags, TagsContainer, IKWeightAnimator, ArmsAimingAnimator,
        RotationAnimator, CharacterIKController>();
  r.Add<CharacterCameraController, CameraEnabledAuthoring, OrbitalCameraControlAuthoring, FollowTargetCameraAuthoring,
        CameraCollisionAuthoring>();
  r.Add<TransformAttachment, ItemVisualController, ItemBakedVisualController, ItemBakedVisualAsset>();
  r.Add<ScriptableLodGroupBehaviour, RenderersScriptableLodGroupBehaviour, CharacterScriptableLodGroup, Area,
        VisibilityVolumeAuthoring>();
  r.Add<PhotoStudioRoot, PhotoStudioCamera, PhotoStudioModelPin, PhotoStudioLighting, PhotoStudioEditorModelRoot>();
  r.Add<LodBiasSettings, ObjectsDrawDistanceSettings, CameraRenderDistanceSettings>();
  r.Add<LocalizationConstantsAsset, HudNotificationSettings, SceneDescriptionsContainer>();
  // Script nodes have no list of their own but are spread over the calls by subject: quest,
  // environment, notification, sound and session nodes follow below. When searching for a node or
  // adding one, look at all of these calls.
  r.Add<GetPointFromEntityNode, GetPointOnGroundNode>();
  r.Add<CheckQuestObjectiveCompleteNode>();
  r.Add<InitiateEnvironmentalConditionsNode, EnvironmentalConditionStartEventArgs,
        EnvironmentalConditionAnimationController>();
  r.Add<CopyTransformFromPositionProvider, VisualFxObjectConfiguration, LightingRootTag, EnvironmentLightingAnimator>();
  r.Add<Blit, FogDisabler, MaterialAnimationAsset, SimpleMeshRendererAuthoring, SimpleLitRenderersRoot>();
  r.Add<NotificationProperty, SendNotificationNode, MarkAsReadNotificationNode, CleanMessagesFromNpcNode>();
  r.Add<PlaySoundEventNode>();
  r.Add<CheckBattleSessionTimeLeftNode, CheckGameModePhaseStartedNode, CheckPlayerLocationStateNode,
        CheckPlayersCountNode>();
  // A request and its response are unrelated types to the registry, so both are listed, like
  // PlaceItemRequest and PlaceItemResponse. Adding only one of a pair leaves the other
  // unregistered.
  r.Add<QuestProgressUpdatedMessage, ClientObjectiveProgressConfirmationMessage, PlaceItemRequest, PlaceItemResponse>();
  // UpdateConfigVarsMessage is registered here as a type, while UpdateConfigVarsMessageHandler
  // appears only in RegisterConfigVars, for the variables that it owns.
  r.Add<GoInBattleRequest, GoInBattleResponse, BattleFinishedMessage, ApplySelfKill, UpdateConfigVarsMessage,
        SetRaidTimerMessage, NewNotificationsMessage, PlayerReadNotificationsMessage>();
  r.Add<SprintSettingsChangeOperation, AutoShootToggleOperation>();
  r.Add<ItemSpawnSource, ItemSpawnSourceController>();
  r.Add<ItemUpdateRequest, ItemUpdatedMessage, RefreshItemsContainerRequest, RefreshItemsContainerResponse,
        EquipmentUpdatedMessage, RequestSpawnItemMessage>();
}

// Each call pairs one implementation with one interface, the implementation first. For example,
// ProjectileDataRepository is added for IProjectileDataRepository. Keep this order in new entries.
// The eleven calls name eleven different interfaces, so no entry here competes with another for
// the same one.
void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<PresetDataRepository, IPresetDataRepository>();
  repositories.Add<SettingsCollectionDataRepository, ISettingsCollectionDataRepository>();
  repositories.Add<CharacterAnimationSettingsDataRepository, ICharacterAnimationSettingsDataRepository>();
  repositories.Add<InteractionDataRepository, IInteractionDataRepository>();
  // Item spawn points and dropped item spawn points are two families, each with a repository for
  // points and one for groups, which makes 2 x 2 = 4 entries. The names differ by one word, so
  // take care that a class and its interface come from the same family.
  repositories.Add<ItemSpawnPointDataRepository, IItemSpawnPointDataRepository>();
  repositories.Add<ItemSpawnPointGroupDataRepository, IItemSpawnPointGroupDataRepository>();
  repositories.Add<DroppedItemSpawnPointDataRepository, IDroppedItemSpawnPointDataRepository>();
  repositories.Add<DroppedItemSpawnPointGroupDataRepository, IDroppedItemSpawnPointGroupDataRepository>();
  repositories.Add<ProjectileDataRepository, IProjectileDataRepository>();
  repositories.Add<SoundSettingsDataRepository, ISoundSettingsDataRepository>();
  repositories.Add<ScriptableCullingGroupDataRepository, IScriptableCullingGroupDataRepository>();
}

// The functions are called by class name, without an object, so the variables can be registered
// before any manager or system exists. Each owner keeps its variables behind the same function
// name: a new variable in a class that is listed needs no change here, while a new owner needs its
// own line, or its variables aren't registered by this function.
void RegisterConfigVars(core::ConfigVarManager& vars) {
  InputManager::RegisterConfigVars(vars);
  VirtualButton::RegisterConfigVars(vars);
  CameraManager::RegisterConfigVars(vars);
  CharacterPresentationUpdateSystem::RegisterConfigVars(vars);
  ScriptableCullingManager::RegisterConfigVars(vars);
  AreaVisibilityManager::RegisterConfigVars(vars);
  PlayerPositionProviderSetup::RegisterConfigVars(vars);
  VisualFxManager::RegisterConfigVars(vars);
  GraphicsQuality::RegisterConfigVars(vars);
  PhotoStudioManager::RegisterConfigVars(vars);
  AppLovinAds::RegisterConfigVars(vars);
  AppsFlyerManager::RegisterConfigVars(vars);
  HandlePlayerSpawnSystem::RegisterConfigVars(vars);
  GameModesConfiguration::RegisterConfigVars(vars);
  ServerRaidGameMode::RegisterConfigVars(vars);
  SpawnPointUpdateSystem::RegisterConfigVars(vars);
  DamageSystemConfigurator::RegisterConfigVars(vars);
  RagdollUtils::RegisterConfigVars(vars);
  // Debug code is registered without a build condition, here as for ProjectileDebugDrawSystem
  // below. CharacterRagdollDebugSystem is also added in RegisterSystems, again unconditionally, so
  // whether it does anything has to be decided elsewhere.
  CharacterRagdollDebugSystem::RegisterConfigVars(vars);
  CharacterThrowing::RegisterConfigVars(vars);
  ProjectilesSystemConfiguration::RegisterConfigVars(vars);
  ProjectileTrailCleanUpSystem::RegisterConfigVars(vars);
  ProjectileFxSystem::RegisterConfigVars(vars);
  ProjectileDebugDrawSystem::RegisterConfigVars(vars);
  // Having variables here doesn't make a class part of RegisterSystems. ServerBattleStateSystem,
  // PlayerResultsSystem and HybridCompanionSystem are only in this list, while DoorRotatingSystem
  // and WeaponUpdateSystem are in both. Check both lists when a system is added, renamed or
  // removed.
  ServerBattleStateSystem::RegisterConfigVars(vars);
  StaminaUtils::RegisterConfigVars(vars);
  PlayerResultsSystem::RegisterConfigVars(vars);
  ServerPerformanceManager::RegisterConfigVars(vars);
  ServerExperienceManager::RegisterConfigVars(vars);
  TrackPlayerPositionSystem::RegisterConfigVars(vars);
  TriggerZoneUtils::RegisterConfigVars(vars);
  DoorRotatingSystem::RegisterConfigVars(vars);
  SessionServerScriptingManager::RegisterConfigVars(vars);
  CharacterUtils::RegisterConfigVars(vars);
  SessionItemsConditionManager::RegisterConfigVars(vars);
  // Dropped items have three owners of variables: this system, DroppedItemSpawnPointManager and
  // DroppedItemSpawnPointSystem. Each is called for itself, so a variable moved from one to
  // another stays registered without a change here.
  DroppedItemUpdateSystem::RegisterConfigVars(vars);
  DroppedItemSpawnPointManager::RegisterConfigVars(vars);
  DroppedItemSpawnPointSystem::RegisterConfigVars(vars);
  SceneObjectUpdateClientSystem::RegisterConfigVars(vars);
  UpdateConfigVarsMessageHandler::RegisterConfigVars(vars);
  OfflineSessionAccountEquipmentRepository::RegisterConfigVars(vars);
  WeaponUpdateSystem::RegisterConfigVars(vars);
  AimCollisionControlSystem::RegisterConfigVars(vars);
  WeaponAttributesUpdateSystem::RegisterConfigVars(vars);
  BaseSoundSystem::RegisterConfigVars(vars);
  HybridCompanionSystem::RegisterConfigVars(vars);
}

// Passes on the classes alone: no world, group, order or side is given with them. Client and
// server systems stand in the same calls, such as ExitZoneCountdownServerSystem beside
// ExitZoneClientSystem, so what runs where can't be read from this list. System groups go in
// through the same Add as the systems, and need their own entries just the same.
void RegisterSystems(engine::SystemRegistry& r) {
  r.Add<ExitZoneInitializationServerSystem, ExitZoneAssignServerSystem, ExitZoneActivationServerSystem,
        ExitZoneCountdownServerSystem, ExitZoneClientSystem>();
  r.Add<CharacterDespawnSystem, CharacterSpawnSystem, CharacterSpawnHandlerSystem, CharacterVisualSystem,
        CharacterPresentationUpdateSystem, DroppedItemVisualSystem, EntityCullingSystem, SimpleMeshRendererSystem>();
  r.Add<CharacterControlSystem, InterpolatedAimingStateUpdate, CharacterMovementAnimationUpdateSystem>();
  // Groups don't reliably precede other systems: these two animation groups come after
  // CharacterAnimationUpdateSystem, and InteractionSystemGroup comes after
  // InteractionZoneUpdateSystem. Don't take the position in the list as a sign of which system
  // belongs to which group.
  r.Add<CharacterAnimationUpdateSystem, AnimationInitializationSystemGroup, AnimationUpdateSystemGroup,
        CopyAnimatorPropertiesSystem>();
  r.Add<MovementSystemGroup, LocomotionStateResolveSystem, LocomotionUpdateSystem, MovementCollisionsResolveSystem,
        LocomotionLateStateResolveSystem, LocomotionInterpolatedColliderUpdateSystem>();
  // Of the hybrid companion classes, this system is the only one added here. HybridCompanionSystem
  // appears in RegisterConfigVars, and the authoring types in RegisterTypes.
  r.Add<HybridCompanionCopyTransformToSceneObjectSystem>();
  // The request's server system is added here and the response's client system in the next call.
  // They are separate classes for the two ends of one exchange, so a change to one end calls for a
  // look at the other.
  r.Add<MapInfoResponseServerSystem, ReadyForBattleRequestServerSystem>();
  r.Add<ReadyForBattleResponseClientSystem, EscapeFromBattleMessageHandleSystem>();
  r.Add<BattleSessionTimerUpdateSystem>();
  r.Add<SpawnPointUpdateSystem>();
  // This call has only the groups and command buffer systems of the projectiles. The systems that
  // spawn, update and clean up projectiles are added in later calls. A new group belongs here, a
  // new working system there.
  r.Add<ProjectilesSimulationSystemGroup, ProjectileMessageProcessSystemGroup, ProjectileProcessSystemGroup,
        BeginProjectileProcessEntityCommandBufferSystem, ProjectileApplyEffectSystemGroup,
        EndProjectileProcessEntityCommandBufferSystem>();
  // Holds the groups of the damage handling, with its command buffer system and DamageEventSystem.
  // The systems for single kinds of damage and for death, such as
  // HandleBodyPartFallingDamageSystem and HandleDeathServerSystem, follow two calls below. Adding
  // a group here doesn't bring in any of them.
  r.Add<ProcessDamageSystemGroup, PrepareDamageSystemGroup, HandleDamageSystemGroup, HandleDamagePhaseSystemGroup,
        HandleBodyPartDamagePhaseSystemGroup, HandleDeathPhaseSystemGroup, ProcessMessageSystemGroup,
        EndProcessDamageEntityCommandBufferSystem, DamageEventSystem>();
  // A system need not have System in its name: RemoteDamageEventMessageClientHandler is registered
  // like the others, as are the two projectile message handlers below. A search for the suffix
  // alone misses these.
  r.Add<DamageEventReplicationSystem, RemoteDamageEventMessageClientHandler, RemoteDamageEventProcessSystem>();
  r.Add<DamageReductionUpdateSystem, CharacterArmorUpdateSystem, ArmorSynchronizationSystem, ArmorShootOffSystem>();
  r.Add<HandleDamageEventSystem, HandleDamageEventEffectSystem, HandleBodyPartFallingDamageSystem,
        HandleBodyPartStatusDamageSystem, DamageImpactUpdateSystem, HandleDeathServerSystem, DeathCleanUpServerSystem,
        IsDeadMessageClientHandleSystem, CharacterDeathHandleSystem, CharacterDeathUpdateSystem>();
  // The ragdoll's steps, from init and spawn to rollback and collision, are classes of their own,
  // and so is their group. Each has to be named, since adding CharacterRagdollSystemGroup doesn't
  // add the others.
  r.Add<CharacterRagdollSystemGroup, CharacterRagdollInitSystem, CharacterRagdollSpawnSystem,
        CharacterRagdollImpactSystem, CharacterRagdollUpdateSystem, CharacterRagdollRollbackSystem,
        CharacterRagdollCollisionSystem, CharacterRagdollDebugSystem>();
  r.Add<ProjectileSpawnMessageClientHandler, ProjectileHitMessageClientHandler, ProjectileSpawnSystem,
        ProjectileUpdateSystem, ProjectileRegistrationSystem, ProjectileCleanUpSystem>();
  // Ghost projectiles have their own classes beside the ones above: GhostProjectileUpdateSystem
  // beside ProjectileUpdateSystem, GhostProjectileCleanUpSystem beside ProjectileCleanUpSystem. If
  // you change how projectiles are updated or cleaned up, check whether both need it.
  r.Add<GhostProjectileRegistrySystem, GhostProjectileClassificationSystem, GhostProjectileVisualSystem,
        GhostProjectileProcessSystemGroup, GhostProjectileUpdateSystem, GhostProjectileEffectTriggerSystem,
        ApplyDamageEffectSystem, GhostProjectileCleanUpSystem>();
  r.Add<ProjectileFxSystem, ProjectileTrailSpawnSystem, ProjectileTrailUpdateSystem, ProjectileTrailCleanUpSystem>();
  // Some names differ only by the suffix: CharacterAttributesUpdateSystemGroup is the group and
  // CharacterAttributesUpdateSystem a system, and both are needed. For weapons, only the group is
  // in this call; WeaponAttributesUpdateSystem is added with the other weapon systems below.
  r.Add<AttributesUpdateSystemGroup, CharacterAttributesUpdateSystemGroup, WeaponAttributesUpdateSystemGroup,
        CharacterAttributesUpdateSystem, CharacterAttributesApplySystem, CharacterOverweightInitializationSystem>();
  r.Add<CharacterContinuousOperationSystem>();
  r.Add<MovementSoundsSystem, WeaponFxSystem, ControlVoiceSoundMessageClientHandleSystem,
        SoundEventNotificationsClientHandleSystem>();
  r.Add<TriggerZoneUpdateSystem, LocationZoneServerSystem, DisableInputZoneUpdateSystem,
        LocationHighlightUpdateSystem>();
  r.Add<HandlePlayerSpawnSystem, SampleUserInputSystem, ReadbackDataForInputSystem>();
  r.Add<CharacterCameraSyncSystem, CameraUpdateSystemGroup, OrbitalCameraControlSystem, FollowTargetCameraSystem,
        CameraCollisionSystem, CameraTransformationResolveSystem>();
  r.Add<SprintSettingsClientSystem, SprintSettingsServerSystem>();
  r.Add<CharacterEquipmentRequestSystem, EquipmentSynchronizationSystem, RequestVisibleEquipmentServerHandleSystem>();
  r.Add<DroppedItemRequestHandlerServerSystem, DroppedItemRequestHandlerClientSystem, DroppedItemSpawnHandlerSystem,
        DroppedItemUpdateSystem, DroppedItemSpawnPointSystem, DroppedItemPickupServerSystem,
        DroppedItemPickupClientSystem>();
  // Two steps, initialization and update, each with a class for the server and one for the client,
  // make 2 x 2 = 4 entries. Of the four, only SceneObjectUpdateClientSystem also has config
  // variables.
  r.Add<SceneObjectInitializationServerSystem, SceneObjectInitializationClientSystem, SceneObjectUpdateServerSystem,
        SceneObjectUpdateClientSystem>();
  r.Add<AutoShootEnablingClientSystem, AutoShootEnablingServerSystem>();
  r.Add<CharacterUpdateSystem, FireBlockedActivationSystem, FireBlockedUpdateSystem, AimCollisionControlSystem,
        CharacterEquipmentUpdateSystem, CharacterActiveWeaponUpdateSystem,
        CharacterActiveThrowableUpdateServerSystem>();
  r.Add<WeaponSpawnHandlerSystem, WeaponUpdateSystem, WeaponSlotsUpdateSystem, WeaponMagazineUpdateSystem,
        WeaponMagazineItemUpdateSystem, WeaponEquipmentUpdateSystem, WeaponAttributesUpdateSystem,
        MeleeWeaponUpdateSystem>();
  r.Add<InteractionZoneUpdateSystem, CharacterLookingAtUpdateSystem, CharacterInteractionSystem>();
  r.Add<InteractiveObjectStateApplySystem, InteractionTriggerUpdateSystem, PhysicsBodyAnimationInitializationSystem>();
  r.Add<ItemInteractionClientSystem, ItemInteractionServerSystem>();
  r.Add<ActiveObjectsInteractionSystem, ContinuouslyInteractionUpdateSystem, ActiveObjectsOnSceneHandleClientSystem>();
  // Only the linking of doors is split into a server and a client class, which have to be kept in
  // step. Interaction and rotation have one class each, and DoorRotatingSystem also has config
  // variables.
  r.Add<DoorLinkingServerSystem, DoorLinkingClientSystem, DoorInteractionSystem, DoorRotatingSystem>();
  r.Add<InteractionSystemGroup, InteractionCleanSystem, ObjectOnSceneActivationServerSystem,
        PlaceItemDestinationActivationServerSystem, PlaceItemDestinationHandleClientSystem,
        PlaceItemInteractionServerSystem>();
  // Each statistic is tracked by its own system, so a new one needs an entry here.
  // TrackPlayerPositionSystem is the only one of them that also appears in RegisterConfigVars.
  r.Add<StatisticsUpdateSystemGroup, TrackItemUsageSystem, TrackKilledEntitiesSystem, TrackPassedDistanceSystem,
        TrackWeaponUsageSystem, TrackPlayerPositionSystem>();
  r.Add<NetworkDebugObjectSystemGroup, NetworkDebugObjectServerSystem, NetworkDebugObjectClientSystem>();
  // ServerExperienceManager has its config variables registered above, but it isn't in this list;
  // the experience part has only its groups and ServerExperienceProgressSystem here.
  r.Add<ProgressSystemGroup, ServerExperienceProgressSystemGroup, ServerExperienceProgressSystem>();
}

// Unlike types and systems, layouts are added by free functions, one for each feature, and this
// function doesn't name the layouts themselves. A further layout in a feature that is listed can
// go into that feature's function without a change here. The function of a new feature has to be
// called here, or its layouts aren't added by this list.
void RegisterLayouts(engine::LayoutRegistry& layouts) {
  RegisterActiveObjectLayouts(layouts);
  RegisterDoorLayouts(layouts);
  RegisterDroppedItemLayouts(layouts);
  RegisterSceneObjectLayouts(layouts);
  RegisterEquipmentLayouts(layouts);
  RegisterUserCommandsLayout(layouts);
  RegisterCharacterLayouts(layouts);
  RegisterAttributesLayouts(layouts);
  RegisterArmorLayouts(layouts);
  RegisterDamageLayouts(layouts);
  RegisterDeathLayouts(layouts);
  RegisterHealthLayouts(layouts);
  RegisterExitZoneLayouts(layouts);
  RegisterLocomotionLayouts(layouts);
  RegisterStaminaLayouts(layouts);
  RegisterAimingStateLayout(layouts);
  // Covers the ordinary projectiles; ghost projectiles have a function of their own below, and
  // neither call stands for the other.
  RegisterProjectileLayouts(layouts);
  RegisterWeaponLayouts(layouts);
  RegisterNetworkDebugLayouts(layouts);
  RegisterGhostProjectileLayouts(layouts);
  RegisterVoiceSoundLayouts(layouts);
}

// Takes a world instead of a registry, so the templates are added to that world alone. A world
// that replaces another, as happens in ServerGameLoop after a battle, is a new object and has to
// be passed here itself.
void AddReplicaTemplates(engine::World& world) {
  AddCharacterTemplate(world);
  AddWeaponTemplates(world);
  // Templates and layouts are added apart from each other: doors have this call and
  // RegisterDoorLayouts, dropped items the next one and RegisterDroppedItemLayouts. A new
  // replicated object that has both needs a line in both functions.
  AddNetworkDoorTemplate(world);
  AddDroppedItemTemplate(world);
  AddSceneObjectGhostTemplate(world);
  AddNetworkDebugObjectTemplate(world);
  // Among projectiles, only the ghost ones have a template in this list. The ordinary ones have
  // client handlers for spawn and hit messages in RegisterSystems instead.
  AddGhostProjectileTemplate(world);
}

}  // namespace battle
