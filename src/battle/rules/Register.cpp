/*
 * Collects what the battle rules give to the engine, in six functions that fill the registry or
 * world passed in and keep no state here. The functions for types, repositories and config
 * variables first call their client counterparts, and the one for systems first calls the stage
 * library, so a caller reaches those through this code. Layouts and replica templates have no such
 * first step. The static RegisterConfigVars calls need complete classes, which is one reason for
 * the long include list. A class left out of its list still compiles but is not registered here.
 */
#include "battle/rules/Register.h"

#include "battle/client/Register.h"
#include "battle/rules/accounts/OfflineSessionAccountEquipmentRepository.h"
#include "battle/rules/animation/CharacterAnimation.h"
#include "battle/rules/animation/CharacterImpactAnimation.h"
#include "battle/rules/attributes/AttributesSystems.h"
#include "battle/rules/attributes/CharacterAttributesApplySystem.h"
#include "battle/rules/character/AimingGeometry.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/character/CharacterCameraSyncSystem.h"
#include "battle/rules/character/CharacterContinuousOperationSystem.h"
#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/character/CharacterDeadVisualRepresentation.h"
#include "battle/rules/character/CharacterDespawnSystem.h"
#include "battle/rules/character/CharacterFirstPersonVisual.h"
#include "battle/rules/character/CharacterFx.h"
#include "battle/rules/character/CharacterFxMessages.h"
#include "battle/rules/character/CharacterIKController.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/character/CharacterPresentationUpdateSystem.h"
#include "battle/rules/character/CharacterScriptableLodGroup.h"
#include "battle/rules/character/CharacterSpawnSystem.h"
#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/character/CharacterThrowing.h"
#include "battle/rules/character/CharacterUpdate.h"
#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/rules/character/CharacterVisualSystem.h"
#include "battle/rules/character/DeadBodies.h"
#include "battle/rules/character/EquipmentPresentationUpdateSystem.h"
#include "battle/rules/character/FireBlocking.h"
#include "battle/rules/character/ImpactAnimation.h"
#include "battle/rules/character/ItemInUse.h"
#include "battle/rules/character/MovementDebugDrawSystem.h"
#include "battle/rules/control/AimAssist.h"
#include "battle/rules/control/DisableInputZones.h"
#include "battle/rules/control/InputReadback.h"
#include "battle/rules/control/InteractiveObjectHighlightActivationSystem.h"
#include "battle/rules/control/OnScreenButtonController.h"
#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/control/ThinClientFakeInputSystem.h"
#include "battle/rules/damage/Armor.h"
#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/damage/BodyPartVisualController.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/DamageImpactUpdateSystem.h"
#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/damage/DamageSystems.h"
#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/rules/damage/DeathCleanUp.h"
#include "battle/rules/damage/DeathMessages.h"
#include "battle/rules/damage/DeathSystems.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/damage/HealthLocalState.h"
#include "battle/rules/damage/StatusDamage.h"
#include "battle/rules/death/CharacterDeathSystems.h"
#include "battle/rules/death/DamagedPartsUpdateSystem.h"
#include "battle/rules/death/DeadBodyVisualSystem.h"
#include "battle/rules/death/StatusDamageFx.h"
#include "battle/rules/dissect/BodyDissection.h"
#include "battle/rules/dissect/DissectMonsterOperation.h"
#include "battle/rules/dissect/ItemDissectionClientSystem.h"
#include "battle/rules/environment/EnvironmentalConditionAnimationController.h"
#include "battle/rules/environment/EnvironmentalConditionEvents.h"
#include "battle/rules/environment/InitiateEnvironmentalConditionsNode.h"
#include "battle/rules/home/ShelterModulesVisual.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/CursorStateController.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/input/SprintSettings.h"
#include "battle/rules/input/TouchControls.h"
#include "battle/rules/input/VirtualButton.h"
#include "battle/rules/items/CopyTransformFromEntity.h"
#include "battle/rules/items/DroppedItemPickup.h"
#include "battle/rules/items/DroppedItemRestSystem.h"
#include "battle/rules/items/DroppedItemSystems.h"
#include "battle/rules/items/DroppedItemVisualSystem.h"
#include "battle/rules/items/EquipmentSynchronizationSystems.h"
#include "battle/rules/items/ItemFxMessages.h"
#include "battle/rules/items/ItemInteractionSystems.h"
#include "battle/rules/items/ItemMessages.h"
#include "battle/rules/items/ItemRelevancyUpdateSystem.h"
#include "battle/rules/items/ItemSpawnSource.h"
#include "battle/rules/items/SessionItemsConditionManager.h"
#include "battle/rules/locomotion/CharacterMovementSettings.h"
#include "battle/rules/locomotion/LadderAuthoring.h"
#include "battle/rules/locomotion/LocomotionRootMotions.h"
#include "battle/rules/locomotion/MovementSystems.h"
#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/modes/ServerRaidGameMode.h"
#include "battle/rules/projectiles/ApplyDamageEffectSystem.h"
#include "battle/rules/projectiles/DamageHitFromClient.h"
#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/projectiles/GhostProjectileSystems.h"
#include "battle/rules/projectiles/HitEventMessageClientHandler.h"
#include "battle/rules/projectiles/ImpactFxContainer.h"
#include "battle/rules/projectiles/ProjectileCleanUp.h"
#include "battle/rules/projectiles/ProjectileClientHandlers.h"
#include "battle/rules/projectiles/ProjectileData.h"
#include "battle/rules/projectiles/ProjectileDebugDrawSystem.h"
#include "battle/rules/projectiles/ProjectileFxSystem.h"
#include "battle/rules/projectiles/ProjectileMessages.h"
#include "battle/rules/projectiles/ProjectileSpawnSystem.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "battle/rules/projectiles/ProjectileTrails.h"
#include "battle/rules/projectiles/ProjectileUpdateSystem.h"
#include "battle/rules/projectiles/ProjectilesSystemConfiguration.h"
#include "battle/rules/ragdoll/CharacterRagdollController.h"
#include "battle/rules/ragdoll/CharacterRagdollImpactSystem.h"
#include "battle/rules/ragdoll/CharacterRagdollInitSystem.h"
#include "battle/rules/ragdoll/CharacterRagdollSpawnSystem.h"
#include "battle/rules/ragdoll/CharacterRagdollUpdateSystem.h"
#include "battle/rules/ragdoll/RagdollAuthoring.h"
#include "battle/rules/ragdoll/RagdollSystems.h"
#include "battle/rules/ragdoll/RagdollUtils.h"
#include "battle/rules/scripting/NotificationNodes.h"
#include "battle/rules/services/CollectPerformanceStatisticSystem.h"
#include "battle/rules/services/PlayerPositionProviderSetup.h"
#include "battle/rules/services/ServerPerformanceManager.h"
#include "battle/rules/session/BattleOperationHandlers.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/HandshakeSystems.h"
#include "battle/rules/session/NotificationMessages.h"
#include "battle/rules/session/QuestMessages.h"
#include "battle/rules/sound/CharacterMovementSfx.h"
#include "battle/rules/sound/FootOnGround.h"
#include "battle/rules/sound/FootstepsGenerator.h"
#include "battle/rules/sound/MovementSoundsSystem.h"
#include "battle/rules/sound/PlaySoundEventNode.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/statistics/StatisticsSystems.h"
#include "battle/rules/weapons/ActiveEquipment.h"
#include "battle/rules/weapons/Magazines.h"
#include "battle/rules/weapons/MeleeWeapons.h"
#include "battle/rules/weapons/SelfInflictedDamage.h"
#include "battle/rules/weapons/WeaponAdsAnimationSystem.h"
#include "battle/rules/weapons/WeaponAttributesUpdateSystem.h"
#include "battle/rules/weapons/WeaponFxSystem.h"
#include "battle/rules/weapons/WeaponGlow.h"
#include "battle/rules/weapons/WeaponModules.h"
#include "battle/rules/weapons/WeaponSpawning.h"
#include "battle/rules/weapons/WeaponUpdateSystem.h"
#include "battle/rules/weapons/WeaponVisualUpdateSystem.h"
#include "battle/rules/world/ActivationSystems.h"
#include "battle/rules/world/ActiveObjectAuthoring.h"
#include "battle/rules/world/ActiveObjectSystems.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/DoorSystems.h"
#include "battle/rules/world/Doors.h"
#include "battle/rules/world/EntityCullingSystem.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/HitColliderOwnerAuthoring.h"
#include "battle/rules/world/InteractionData.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObjectAuthoring.h"
#include "battle/rules/world/InteractiveObjectShape.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "battle/rules/world/PhysicsBodyAnimation.h"
#include "battle/rules/world/SceneObject.h"
#include "battle/rules/world/SceneObjectAnimation.h"
#include "battle/rules/world/SceneObjectAnimationSystems.h"
#include "battle/rules/world/SceneObjectAnimatorParameters.h"
#include "battle/rules/world/SceneObjectReplication.h"
#include "battle/rules/zones/DamageZones.h"
#include "battle/rules/zones/ExitZoneClientSystem.h"
#include "battle/rules/zones/ExitZoneEventHandlerSystem.h"
#include "battle/rules/zones/ExitZoneHighlightSystems.h"
#include "battle/rules/zones/ExitZoneServerSystems.h"
#include "battle/rules/zones/ExitZones.h"
#include "battle/rules/zones/Highlights.h"
#include "battle/rules/zones/LocationHighlightUpdateSystem.h"
#include "battle/rules/zones/LocationZoneServerSystem.h"
#include "battle/rules/zones/TriggerZoneAuthoring.h"
#include "battle/rules/zones/TriggerZoneUpdateSystem.h"
#include "battle/stage/Register.h"
#include "core/data/RepositoryList.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

// Runs the client library's registration before its own. A caller that uses this function should
// not call RegisterClientTypes as well, since that would run it twice on the same registry. The
// lists name only the classes: base, fields and marks come from the Describe of the class, as
// TutorialCubeForLookingAtAuthoring shows, so a new field needs no change here while a new class
// does.
void RegisterRulesTypes(engine::TypeRegistry& r) {
  RegisterClientTypes(r);
  // The name is given after RegisterClientTypes and ahead of the first Add below. Keep it between
  // them: this is the one Module call in the function, and moving it up would put it before the
  // client's own registration.
  r.Module("battle");
  // Classes with and without Authoring in their names share one list, because whether an object is
  // converted is not decided here. A class asks for that with kConvertsOnLoad in its Describe.
  r.Add<TriggerZoneAuthoring, LocationAuthoring, LadderAuthoring, LadderAttachPermissionZoneAuthoring,
        InteractiveObjectAuthoring, InteractiveObjectColliders, InteractiveObjectStatesAuthoring,
        InteractionTriggerAuthoring, ActiveObjectOnSceneAuthoring, DoorAuthoring, HighlightedObjectAuthoring>();
  r.Add<SceneObjectAnimationAuthoring, SceneObjectAnimationController, SceneObjectSetAnimatorParameterEventArgs>();
  r.Add<LocomotionSettingsAsset, LocomotionAuthoring, MovablePhysicalBodyAssets, MovablePhysicalBodyAuthoring,
        LocomotionRootMotionsAsset, LocomotionRootMotions, CharacterMovementSettings, OnAnimatorMoveFakeHandler>();
  r.Add<DisableInputZoneAuthoring>();
  r.Add<ExitZoneAuthoring, HighlightZoneMarkerAuthoring, DamageZoneAuthoring>();
  r.Add<SceneObjectAuthoring>();
  r.Add<ShelterModuleVisual, ShelterModulesVisual, ShelterModuleCameraChangedEventArgs>();
  r.Add<DeathReactionAuthoring, BodyPartLinkManaged, HitColliderOwnerAuthoring, PhysicsBodyAnimationAuthoring,
        ImpactFxContainer>();
  r.Add<RagdollAuthoring, RagdollBoneLinkAuthoring, RagdollJointLinkAuthoring, CharacterRagdollController>();
  r.Add<DamagedPartsController, BodyPartVisualController>();
  r.Add<FootOnGround, FootstepsGenerator, CharacterMovementSfx>();
  r.Add<CursorStateController>();
  r.Add<TouchControl, JoystickController, JoystickOverloadSwitchController, TouchAreaController,
        OnScreenButtonController>();
  r.Add<CharacterIKController>();
  r.Add<CharacterScriptableLodGroup, CharacterVfx>();
  r.Add<CharacterVisualRepresentation, CharacterFirstPersonVisualRepresentation, BodyPartVisualModeRepresentation,
        CharacterDeadVisualRepresentation, BodyPartDeadVisualController>();
  r.Add<InitiateEnvironmentalConditionsNode, EnvironmentalConditionStartEventArgs,
        EnvironmentalConditionAnimationController>();
  r.Add<NotificationProperty, SendNotificationNode, MarkAsReadNotificationNode, CleanMessagesFromNpcNode>();
  r.Add<PlaySoundEventNode>();
  // Requests are listed beside their responses, so that a change to one leads to the other. The
  // function has no parameter for client or server, so both sides get the same message types when
  // they call it.
  r.Add<QuestProgressUpdatedMessage, ClientObjectiveProgressConfirmationMessage, PlaceItemRequest, PlaceItemResponse>();
  r.Add<GoInBattleRequest, GoInBattleResponse, BattleFinishedMessage, ApplySelfKill, UpdateConfigVarsMessage,
        SetRaidTimerMessage, NewNotificationsMessage, PlayerReadNotificationsMessage>();
  r.Add<SprintSettingsChangeOperation, AutoShootToggleOperation>();
  r.Add<ItemSpawnSource, ItemSpawnSourceController>();
  r.Add<MonsterDissectResult, DissectMonsterOperation>();
  r.Add<ItemUpdateRequest, ItemUpdatedMessage, RefreshItemsContainerRequest, RefreshItemsContainerResponse,
        EquipmentUpdatedMessage, RequestSpawnItemMessage>();
}

// The client's repositories go in first, then three of this library. Each line names the concrete
// class first and the interface second, and a new one has to follow that order, since the two
// template arguments are not interchangeable. The caller should not run RegisterClientRepositories
// on the same list again.
void RegisterRulesRepositories(core::RepositoryList& repositories) {
  RegisterClientRepositories(repositories);
  repositories.Add<CharacterAnimationSettingsDataRepository, ICharacterAnimationSettingsDataRepository>();
  repositories.Add<InteractionDataRepository, IInteractionDataRepository>();
  repositories.Add<ProjectileDataRepository, IProjectileDataRepository>();
}

// Config variables stay with their classes: each class named here has a static RegisterConfigVars,
// and this function only passes the manager on. Giving a class its first variable therefore takes
// two steps, the static function and a line here, while a further variable in the same class takes
// only the first. Because the functions are static, no instance is needed and the variables can be
// registered before the systems are created.
void RegisterRulesConfigVars(core::ConfigVarManager& vars) {
  RegisterClientConfigVars(vars);
  // InputManager and VirtualButton are not in the system lists below, so this list cannot be
  // derived from RegisterRulesSystems and has to be kept by hand.
  InputManager::RegisterConfigVars(vars);
  VirtualButton::RegisterConfigVars(vars);
  CharacterPresentationUpdateSystem::RegisterConfigVars(vars);
  PlayerPositionProviderSetup::RegisterConfigVars(vars);
  ServerRaidGameMode::RegisterConfigVars(vars);
  // Registered through helper classes: DamageSystemConfigurator and DamageHitFromClientUtils are
  // not in the system lists, and the systems around them, such as DamageEventSystem and
  // DamageHitFromClientSendSystem, have no line here.
  DamageSystemConfigurator::RegisterConfigVars(vars);
  DamageHitFromClientUtils::RegisterConfigVars(vars);
  CharacterImpactAnimationUpdateSystem::RegisterConfigVars(vars);
  RagdollUtils::RegisterConfigVars(vars);
  CharacterRagdollDebugSystem::RegisterConfigVars(vars);
  CharacterThrowing::RegisterConfigVars(vars);
  ProjectilesSystemConfiguration::RegisterConfigVars(vars);
  ProjectileTrailCleanUpSystem::RegisterConfigVars(vars);
  ProjectileFxSystem::RegisterConfigVars(vars);
  ProjectileDebugDrawSystem::RegisterConfigVars(vars);
  MovementDebugDrawSystem::RegisterConfigVars(vars);
  AimAssistController::RegisterConfigVars(vars);
  StaminaUtils::RegisterConfigVars(vars);
  ServerPerformanceManager::RegisterConfigVars(vars);
  CollectPerformanceStatisticSystem::RegisterConfigVars(vars);
  // This is one of the statistics systems added at the very end of RegisterRulesSystems, and the
  // only one of that call with a line here.
  TrackPlayerPositionSystem::RegisterConfigVars(vars);
  TriggerZoneUtils::RegisterConfigVars(vars);
  DoorRotatingSystem::RegisterConfigVars(vars);
  SceneObjectUtils::RegisterConfigVars(vars);
  CharacterUtils::RegisterConfigVars(vars);
  SessionItemsConditionManager::RegisterConfigVars(vars);
  DroppedItemUpdateSystem::RegisterConfigVars(vars);
  SceneObjectUpdateClientSystem::RegisterConfigVars(vars);
  UpdateConfigVarsMessageHandler::RegisterConfigVars(vars);
  // Only the variables of this repository are registered. It has no line in
  // RegisterRulesRepositories, so do not look for the object itself in that list.
  OfflineSessionAccountEquipmentRepository::RegisterConfigVars(vars);
  WeaponUpdateSystem::RegisterConfigVars(vars);
  MeleeWeaponDebugDrawSystem::RegisterConfigVars(vars);
  AimCollisionControlSystem::RegisterConfigVars(vars);
  WeaponAttributesUpdateSystem::RegisterConfigVars(vars);
}

// Starts with the stage library's systems, where the three functions above start with the client
// library. The lists only make systems known. The group in which a system runs, the kind of world
// and whether it is added by hand are stated in its own Place, as in
// TutorialMoveForwardObjectiveSystem, so moving a name from one list to another is not the way to
// change when it runs. Groups are registered in the same way as systems, and a group and its
// systems may stand in different calls.
void RegisterRulesSystems(engine::SystemRegistry& r) {
  RegisterStageSystems(r);
  // Server and client systems share one call, and no world kind is tested here.
  // ExitZoneEventHandlerSystem is not in it: it comes with the trigger zone systems further down,
  // so a change to exit zones has to look at both calls.
  r.Add<ExitZoneInitializationServerSystem, ExitZoneAssignServerSystem, ExitZoneActivationServerSystem,
        ExitZoneCountdownServerSystem, ExitZoneClientSystem, ExitZoneHighlightUpdateSystem,
        ExitZoneNotificationsClientSystem>();
  r.Add<CharacterDespawnSystem, CharacterSpawnSystem, CharacterSpawnHandlerSystem, CharacterVisualSystem,
        CharacterPresentationUpdateSystem, EquipmentPresentationUpdateSystem, DroppedItemVisualSystem,
        EntityCullingSystem>();
  r.Add<CharacterControlSystem, InterpolatedAimingStateUpdate>();
  r.Add<CharacterAnimationUpdateSystemGroup, CharacterImpactAnimationUpdateSystem,
        CharacterMovementAnimationUpdateSystem, CharacterFirstPersonAnimationUpdateSystem,
        CharacterAnimationUpdateSystem>();
  r.Add<MovementSystemGroup, LocomotionStateResolveSystem, LocomotionUpdateSystem, MovementCollisionsResolveSystem,
        LocomotionLateStateResolveSystem, LocomotionInterpolatedColliderUpdateSystem>();
  r.Add<MapInfoResponseServerSystem, ReadyForBattleRequestServerSystem>();
  r.Add<ReadyForBattleResponseClientSystem, EscapeFromBattleMessageHandleSystem>();
  r.Add<BattleSessionTimerUpdateSystem>();
  // Groups and the two command buffer systems come in a call of their own. The projectile systems
  // themselves are added further down, with ProjectileSpawnSystem and
  // GhostProjectileRegistrySystem. The begin and end buffer systems form a pair around the stage
  // of processing that they name, so neither should be removed alone.
  r.Add<ProjectilesSimulationSystemGroup, ProjectileMessageProcessSystemGroup, ProjectileProcessSystemGroup,
        BeginProjectileProcessEntityCommandBufferSystem, ProjectileApplyEffectSystemGroup,
        EndProjectileProcessEntityCommandBufferSystem>();
  // The same pattern for damage: the phases are groups here, and handlers such as
  // HandleDamageEventSystem come in a later call. DamageEventSystem is the exception, registered
  // along with the groups. Unlike the projectiles, this list has an end buffer system and no begin
  // one.
  r.Add<ProcessDamageSystemGroup, PrepareDamageSystemGroup, HandleDamageSystemGroup, HandleDamagePhaseSystemGroup,
        HandleBodyPartDamagePhaseSystemGroup, HandleDeathPhaseSystemGroup, ProcessMessageSystemGroup,
        EndProcessDamageEntityCommandBufferSystem, DamageEventSystem>();
  r.Add<DamageEventReplicationSystem, RemoteDamageEventMessageClientHandler, RemoteDamageEventProcessSystem,
        HealthLocalStateUpdateSystem>();
  r.Add<DamageReductionUpdateSystem, CharacterArmorUpdateSystem, ArmorSynchronizationSystem, ArmorShootOffSystem>();
  r.Add<HandleDamageEventSystem, HandleDamageEventEffectSystem, HandleBodyPartFallingDamageSystem,
        HandleBodyPartStatusDamageSystem, DamageImpactUpdateSystem, HandleDeathServerSystem, DeathCleanUpServerSystem,
        IsDeadMessageClientHandleSystem, CharacterDeathHandleSystem, CharacterDeathUpdateSystem,
        DamagedPartsUpdateSystem, DeadBodyVisualSystem, UpdateStatusDamageFxClientSystem>();
  // The names follow a hit that the client reports: sent, received, then handled. The config
  // variables for this path are registered under DamageHitFromClientUtils rather than under one of
  // these systems.
  r.Add<HitEventMessageClientHandler, DamageHitFromClientSendSystem, DamageHitFromClientReceiveSystem,
        DamageHitFromClientHandleSystem>();
  // CharacterRagdollDebugSystem is added without a condition, just like the systems beside it. Its
  // config variables are registered in RegisterRulesConfigVars, so the two lines belong together
  // when the class is removed or renamed.
  r.Add<CharacterRagdollSystemGroup, CharacterRagdollInitSystem, CharacterRagdollSpawnSystem,
        CharacterRagdollImpactSystem, CharacterRagdollUpdateSystem, CharacterRagdollRollbackSystem,
        CharacterRagdollCollisionSystem, CharacterRagdollDebugSystem>();
  r.Add<ProjectileSpawnMessageClientHandler, ProjectileHitMessageClientHandler, ProjectileSpawnSystem,
        ProjectileUpdateSystem, ProjectileRegistrationSystem, ProjectileCleanUpSystem>();
  // GhostProjectileProcessSystemGroup stands fourth, behind three systems, whereas
  // MovementSystemGroup stands first in its call, so a group need not lead its list.
  // ApplyDamageEffectSystem is in this call too, although its name does not mention ghost
  // projectiles.
  r.Add<GhostProjectileRegistrySystem, GhostProjectileClassificationSystem, GhostProjectileVisualSystem,
        GhostProjectileProcessSystemGroup, GhostProjectileUpdateSystem, GhostProjectileEffectTriggerSystem,
        ApplyDamageEffectSystem, GhostProjectileCleanUpSystem>();
  r.Add<ProjectileFxSystem, HitFxSystem, ProjectileTrailSpawnSystem, ProjectileTrailUpdateSystem,
        ProjectileTrailCleanUpSystem>();
  // WeaponAttributesUpdateSystemGroup is added here together with the groups and systems for the
  // character's attributes, but WeaponAttributesUpdateSystem comes with the weapon systems further
  // down. A change to how weapon attributes are updated has to look at both calls.
  r.Add<AttributesUpdateSystemGroup, CharacterAttributesUpdateSystemGroup, WeaponAttributesUpdateSystemGroup,
        CharacterAttributesUpdateSystem, CharacterAttributesApplySystem, CharacterOverweightInitializationSystem>();
  r.Add<CharacterContinuousOperationSystem>();
  r.Add<MovementSoundsSystem, WeaponFxInitSystem, WeaponFxSystem>();
  r.Add<CharacterFxInitSystem, CharacterFxSystem, ControlVisualEffectMessageClientHandleSystem,
        ControlVoiceSoundMessageClientHandleSystem, ItemSoundFxMessageHandleSystem, ItemVisualFxMessageHandleSystem>();
  r.Add<TriggerZoneUpdateSystem, LocationZoneServerSystem, ExitZoneEventHandlerSystem, DamageZoneUpdateSystem,
        HandleSelfInflictedDamageFromItemUsageSystem, DisableInputZoneUpdateSystem, LocationHighlightUpdateSystem>();
  // Real and fake input are both registered. Nothing here chooses between SampleUserInputSystem
  // and ThinClientFakeInputSystem, so do not look for that choice in this function.
  r.Add<SampleUserInputSystem, ThinClientFakeInputSystem, ReadbackDataForInputSystem>();
  r.Add<CharacterCameraSyncSystem>();
  r.Add<SprintSettingsClientSystem, SprintSettingsServerSystem>();
  r.Add<CharacterEquipmentRequestSystem, EquipmentSynchronizationSystem, RequestVisibleEquipmentServerHandleSystem>();
  r.Add<DroppedItemRequestHandlerServerSystem, DroppedItemRequestHandlerClientSystem, DroppedItemSpawnHandlerSystem,
        DroppedItemUpdateSystem, DroppedItemRestSystem, DroppedItemPickupServerSystem, DroppedItemPickupClientSystem,
        ItemRelevancyUpdateSystem, CopyTransformFromEntitySystem>();
  r.Add<SceneObjectInitializationServerSystem, SceneObjectInitializationClientSystem, SceneObjectUpdateServerSystem,
        SceneObjectUpdateClientSystem>();
  r.Add<AutoShootEnablingClientSystem, AutoShootEnablingServerSystem, WeaponGlowSystem>();
  // The equipment in hand has separate update systems for the weapon, the throwable and the item.
  // Of these, only the one for throwables has Server in its name, so do not assume that the three
  // run in the same kind of world.
  r.Add<CharacterUpdateSystem, FireBlockedActivationSystem, FireBlockedUpdateSystem, AimCollisionControlSystem,
        CharacterEquipmentUpdateSystem, CharacterActiveWeaponUpdateSystem, CharacterActiveThrowableUpdateServerSystem,
        CharacterActiveItemUpdateSystem>();
  // Three of these systems also have a line in RegisterRulesConfigVars: WeaponUpdateSystem,
  // WeaponAttributesUpdateSystem and MeleeWeaponDebugDrawSystem. Taking one of them out here
  // leaves its variables registered.
  r.Add<WeaponSpawnHandlerSystem, WeaponUpdateSystem, WeaponSlotsUpdateSystem, WeaponMagazineUpdateSystem,
        WeaponMagazineItemUpdateSystem, WeaponEquipmentUpdateSystem, WeaponAttributesUpdateSystem,
        WeaponAdsAnimationSystem, MeleeWeaponUpdateSystem, MeleeWeaponDebugDrawSystem, WeaponVisualUpdateSystem>();
  r.Add<InteractionZoneUpdateSystem, CharacterLookingAtUpdateSystem>();
  r.Add<InteractiveObjectStateApplySystem, InteractionTriggerUpdateSystem, PhysicsBodyAnimationInitializationSystem>();
  r.Add<SceneObjectAnimationInitializationSystem, SceneObjectAnimationUpdateSystem, SceneObjectMotionEnableSystem,
        SceneObjectMotionUpdateSystem, ObjectOnSceneAnimationSystem, InteractiveObjectHighlightActivationSystem>();
  r.Add<ItemInteractionClientSystem, ItemInteractionServerSystem>();
  r.Add<ItemDissectionClientSystem, DissectHandleSystem, DissectBodyMessageHandleSystem, DissectingFxSystem>();
  r.Add<ActiveObjectsInteractionSystem, ContinuouslyInteractionUpdateSystem, ActiveObjectsOnSceneHandleClientSystem>();
  r.Add<DoorLinkingServerSystem, DoorLinkingClientSystem, DoorInteractionSystem, DoorRotatingSystem>();
  r.Add<InteractionSystemGroup, InteractionAnimationSystem, InteractionCleanSystem, ObjectOnSceneActivationServerSystem,
        PlaceItemDestinationActivationServerSystem, PlaceItemDestinationHandleClientSystem,
        PlaceItemInteractionServerSystem>();
  r.Add<StatisticsUpdateSystemGroup, TrackItemUsageSystem, TrackKilledEntitiesSystem, TrackPassedDistanceSystem,
        TrackWeaponUsageSystem, TrackPlayerPositionSystem>();
}

// Does not start with a call for a lower library, unlike the functions above, so a caller must not
// rely on it for layouts that these lines do not reach. The work is done by free functions, split
// by subject, and not by class names: a layout for an existing subject belongs in that subject's
// function, and only a new subject needs a line here.
void RegisterRulesLayouts(engine::LayoutRegistry& layouts) {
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
  RegisterImpactAnimationLayout(layouts);
  RegisterProjectileLayouts(layouts);
  RegisterWeaponLayouts(layouts);
  RegisterGhostProjectileLayouts(layouts);
  RegisterCharacterFxLayouts(layouts);
  RegisterItemFxLayouts(layouts);
  RegisterDissectLayouts(layouts);
}

// Unlike the registration functions, this one works on an existing world, so it can only be called
// once that world has been created, and again for another world that needs the templates.
// Templates and layouts are added separately, so a new replicated object calls for a look at
// RegisterRulesLayouts too.
void AddRulesReplicaTemplates(engine::World& world) {
  AddCharacterTemplate(world);
  AddWeaponTemplates(world);
  AddNetworkDoorTemplate(world);
  AddDroppedItemTemplate(world);
  AddSceneObjectGhostTemplate(world);
  // Ghost projectiles are the only projectiles with a line here, whereas the layouts have
  // RegisterProjectileLayouts as well as RegisterGhostProjectileLayouts.
  AddGhostProjectileTemplate(world);
}

}  // namespace battle
