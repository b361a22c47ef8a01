/*
 * Brings characters into a world in two stages. On the server, CharacterSpawnSystem turns each
 * request into an instance of the template that AddCharacterTemplate has prepared, with its place,
 * player and owner. CharacterSpawnHandlerSystem then completes new characters on server and
 * clients alike: it finds or creates the character's item, joins the character to the battle
 * session, and adds equipment, attributes, body and figure. IsCharacterTag marks those that are
 * done, while equipment that arrives late and deaths that a client has missed are caught up with
 * in later updates.
 */
#include "battle/rules/character/CharacterSpawnSystem.h"

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/character/CharacterFirstPersonVisual.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/character/DeadBodies.h"
#include "battle/rules/character/ImpactAnimation.h"
#include "battle/rules/character/ItemInUse.h"
#include "battle/rules/damage/Armor.h"
#include "battle/rules/damage/DamageImpactUpdateSystem.h"
#include "battle/rules/damage/DamageSystems.h"
#include "battle/rules/damage/HealthLocalState.h"
#include "battle/rules/damage/Repairs.h"
#include "battle/rules/damage/StatusDamage.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/SprintSettings.h"
#include "battle/rules/items/ItemMessages.h"
#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/SessionEvents.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "core/events/EventManager.h"
#include "core/values/MathUtils.h"
#include "core/wire/IOperationSender.h"
#include "engine/base/Error.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/physics/Bodies.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Net.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/Replicas.h"
#include "engine/scene/Template.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/AttributeComponents.h"
#include "items/components/BodyComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/BaseComponent.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterSpawnHandlerSystem");

}  // namespace

// Lists which fields of a character are replicated and how. Fields that aren't named here, such as
// those of components added in Complete, have to be set up on each side by itself.
void RegisterCharacterLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<engine::Position>("Position", "Character")
      .Field("value", &engine::Position::value, engine::Factor(1000, engine::Smoothing::Extrapolate))
      .RootOnly();
  layouts.Component<net::PlayerId>("PlayerId").Field("Value", &net::PlayerId::Value).Version(0xe6028a9cfdc2e7e6);
  layouts.Component<CharacterBase>("CharacterBase")
      .Field("TemplateId", &CharacterBase::TemplateId)
      .Field("ItemId", &CharacterBase::ItemId);
  layouts.Component<CharacterState>("CharacterState")
      .Field("Action", &CharacterState::Action)
      .Field("ActionStartTick", &CharacterState::ActionStartTick)
      .Field("ActionDuration", &CharacterState::ActionDuration, engine::Factor(1000))
      .Field("ActiveEquipmentId", &CharacterState::ActiveEquipmentId)
      .Field("NextActiveEquipmentId", &CharacterState::NextActiveEquipmentId)
      .Field("ActiveThrowableId", &CharacterState::ActiveThrowableId)
      .Field("ActiveItemTemplateId", &CharacterState::ActiveItemTemplateId)
      .Field("ControlModeType", &CharacterState::ControlModeType)
      .Field("InteractionAnimationType", &CharacterState::InteractionAnimationType)
      .Field("InteractionAnimationParam1", &CharacterState::InteractionAnimationParam1)
      .Field("IsAiming", &CharacterState::IsAiming)
      .Field("FireBlocked", &CharacterState::FireBlocked);
  // Goes only to the copies that predict the character, and exists only on them, so code that
  // handles other players' characters can't count on it.
  layouts.Component<CharacterPredictedState>("CharacterPredictedState")
      .Field("InteractableId", &CharacterPredictedState::InteractableId)
      .Field("BlockedAbilities", &CharacterPredictedState::BlockedAbilities)
      .Field("IsRotationAllowed", &CharacterPredictedState::IsRotationAllowed)
      .KeepOn(engine::Copies::Predicted)
      .SendTo(engine::Copies::Predicted);
}

void AddCharacterTemplate(engine::World& world) {
  // The template has the movement settings that all characters share until they have their figures.
  auto content = engine::Load<engine::Template>("Characters/Character");
  // Blocks until the content is loaded, because the conversion below needs the finished template.
  content.Wait();
  if (!content.IsSucceeded()) throw engine::Error("Can't load the template of characters");
  const Entity character = engine::ConvertTemplate(*content.Result(), world);
  world.Add(character, net::PlayerId());
  world.Add(character, CharacterBase());
  // Characters begin in the default control mode, so the state is valid before the first command
  // arrives.
  world.Add(character, CharacterState{.ControlModeType = ControlModes::kDefaultModeType});
  world.Add(character, CharacterPredictedState());
  world.Add(character,
            engine::ReplicaSettings{
                .name = "Character", .mode = engine::ReplicaMode::OwnerPredicted, .variants = {"Character"}});
  // Commands of the player, and what follows from them.
  world.Add(character, engine::CommandRing<UserCommands>());
  // CharacterCommands must be on the template, as Spawn writes the first look direction into it
  // without a null check. The same holds for AimingState below.
  world.Add(character, engine::CommandDelay());
  world.Add(character, CharacterCommands());
  world.Add(character, CharacterStateControl());
  world.Add(character, CharacterAbilitiesState());
  world.Add(character, AimingState());
  world.Add(character, SprintSettings());
  world.Add(character, AutoShootActiveSetting());
  world.Add(character, ContinuousOperationState());
  // Weapons and the item in use.
  world.Add(character, WeaponsList());
  world.Add(character, WeaponLink());
  world.Add(character, ItemInUseLink());
  // Attributes and stamina.
  world.Add(character, CharacterAttributesState());
  world.Add(character, LegsStaminaState());
  world.Add(character, ArmsStaminaState());
  // Health, armor and reactions to hits.
  world.Add(character, HealthState());
  world.Add(character, BodyPartsList());
  world.Add(character, ArmorsList());
  world.Add(character, ArmorLinks());
  // Holds default values for now; on the server, AddMiracles supplies the settings of the session.
  world.Add(character, DamageMiracle());
  world.Add(character, DamageLastHit());
  world.Add(character, ImpactAnimationState());
  world.Add(character, DamageByFallingState());
  world.Add(character, PhysicsImpacts());
  // Moving bodies without a mass can't be pushed by others.
  world.Add(character, engine::Velocity());
  // Registered after the components are in place, so that the replicated template has the full
  // set.
  world.Net().GetReplicas().AddTemplate(character);
  // From here on CharacterSpawnSystem can run, since it requires this singleton.
  world.SetSingle(CharacterTemplate{character});
}

// --- CharacterSpawnSystem

void CharacterSpawnSystem::Describe(engine::TypeBuilder<CharacterSpawnSystem>& t) {
  t.Base<engine::System>();
}
void CharacterSpawnSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server).Requires<CharacterTemplate>();
}

void CharacterSpawnSystem::OnCreate() {
  _requests = NewQuery().All<CharacterSpawnRequest>();
}

void CharacterSpawnSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_requests, [&](Entity entity) {
    // Taken as a copy, because destroying the entity on the next line also ends the component that
    // the request lives in.
    const CharacterSpawnRequest request = *world.Get<CharacterSpawnRequest>(entity);
    world.Destroy(entity);
    Spawn(request);
  });
}

// Sets up what must be right before the first tick of the new character. The item, body and figure
// are left to CharacterSpawnHandlerSystem, which finds the character by its missing
// IsCharacterTag.
void CharacterSpawnSystem::Spawn(const CharacterSpawnRequest& request) {
  engine::World& world = GetWorld();
  const Entity character = world.Instantiate(world.Single<CharacterTemplate>()->Entity);
  const float yaw = core::RotationUtils::GetYaw(request.Rotation);
  world.Get<engine::Position>(character)->value = request.Position;
  world.Get<engine::Rotation>(character)->value = request.Rotation;
  world.Get<net::PlayerId>(character)->Value = request.PlayerId;
  // Only the template's id is set. The item's id stays empty, which tells FindOrCreateItem on the
  // server to create a new item.
  world.Get<CharacterBase>(character)->TemplateId = request.TemplateId;
  *world.Get<MovementRequest>(character) = {.StartPosition = request.Position, .Rotation = request.Rotation};
  *world.Get<MoveResult>(character) = {.Position = request.Position, .Rotation = request.Rotation};
  // The direction goes into the aim and into both the current and the previous commands. Otherwise
  // the character would turn away from its spawn rotation, or show a jump in yaw between the two
  // commands, on its first tick.
  world.Get<AimingState>(character)->Yaw = world.Get<AimingState>(character)->ViewYaw = yaw;
  auto& commands = *world.Get<CharacterCommands>(character);
  commands.CurrentCommands.LookYaw = commands.PrevCommands.LookYaw = yaw;
  // Added for bots too, with a null connection.
  world.Add(character, net::PlayerConnection{request.ConnectionEntity});
  if (request.UnderAiControl && request.AiOwner) world.Add(character, CharacterBotOwner{request.AiOwner});
  // The rest ties the character to a client's connection, which bots don't have.
  if (!request.ConnectionEntity) return;

  world.Add(request.ConnectionEntity, engine::CommandTarget{character});
  const auto* owner = world.Get<engine::NetworkId>(request.ConnectionEntity);
  // Without a network id no client can be named as owner, so the character stays without
  // ReplicaOwner and the connection without a position.
  if (!owner) return;
  world.Add(character, engine::ReplicaOwner{owner->value});
  world.Add(request.ConnectionEntity, engine::ConnectionPosition{request.Position, request.Rotation, {}});
}

// --- CharacterSpawnHandlerSystem

void CharacterSpawnHandlerSystem::Describe(engine::TypeBuilder<CharacterSpawnHandlerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterSpawnHandlerSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client, engine::WorldKind::Server).NeedsServices();
  p.After("HybridCompanionSystem");  // which has released the figure of a character that is spawned again
}

void CharacterSpawnHandlerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
}

void CharacterSpawnHandlerSystem::OnCreate() {
  // Complete adds IsCharacterTag when it is done or has failed for good, which takes the character
  // out of this query.
  _newCharacters = NewQuery().All<CharacterBase, net::PlayerId>().None<IsCharacterTag>();
  // ItemLink keeps out characters whose item couldn't be created, since InitializeEquipment
  // dereferences the item. EquipmentAccess marks those already connected.
  _withoutEquipment = NewQuery().All<IsCharacterTag, net::PlayerId, ItemLink>().None<EquipmentAccess>();
  // LayDown adds IsDeadTag, so each missed death is handled once.
  _alive = NewQuery().All<IsCharacterTag, HealthState>().None<IsDeadTag>();
}

void CharacterSpawnHandlerSystem::OnUpdate() {
  Each(_newCharacters, [this](Entity character) {
    // A replicated character can exist before its template id has arrived; it is looked at again
    // in the next update.
    if (!GetWorld().Get<CharacterBase>(character)->TemplateId.IsEmpty()) Complete(character);
  });
  // Complete has already tried this for new characters. This pass is for those whose equipment
  // wasn't there at that time.
  Each(_withoutEquipment, [this](Entity character) { InitializeEquipment(character); });
  const auto* global = GetWorld().Single<net::GlobalGameTime>();
  // Only clients can miss the message of a death, and the age of a death can't be told without the
  // game time.
  if (!GetWorld().IsClient() || !global) return;
  // Clients that join in the moment of a death can miss its message.
  constexpr float kLongestWay = 2;  // seconds
  Each(_alive, [&](Entity character) {
    const uint32_t deathTick = GetWorld().Get<HealthState>(character)->DeathTick;
    // Gives the message time to arrive first. A death 1.5 seconds ago is left alone, and after 2.1
    // seconds without IsDeadTag the character is laid down here.
    if (deathTick != 0 && global->Time.DurationSinceInterpolationTick(deathTick) > kLongestWay)
      LayDown(character, deathTick);
  });
}

// Connects the character with its player's equipment, which clients get later than the character.
void CharacterSpawnHandlerSystem::InitializeEquipment(Entity character) {
  engine::World& world = GetWorld();
  items::Equipment* equipment = _battleSession->GetPlayerEquipment(world.Get<net::PlayerId>(character)->Value);
  // No equipment yet: EquipmentAccess isn't added, so the character stays in the query and is
  // tried again.
  if (!equipment) return;
  items::Item& item = *world.Get<ItemLink>(character)->Item;
  if (auto* component = item.GetComponent<items::EquipmentComponent>()) component->SetEquipmentId(equipment->Id());
  world.Add(character, EquipmentAccess{equipment->Id()});
  items::EquipmentUtils::InitializeEquipmentItemsContainer(item, *equipment);
  // Body parts are created on the server alone.
  if (world.IsServer()) AddBodyParts(world, character, *equipment);
}

// Requests the character's figure. It belongs to the character's item, so a character that is spawned again gets the
// same one.
static void RequestFigure(engine::World& world, Entity character, const items::Item& item) {
  // An item without a BaseComponent has no visual name. The error is logged and only the figure is
  // left out; the character itself is still completed.
  const auto* base = item.GetComponent<items::BaseComponent>();
  if (!base)
    return kLog.Error("Item doesn't have BaseComponent (ItemId={ItemId};ItemTemplateId={ItemTemplateId})", item.Id(),
                      item.TemplateId());
  world.Add(character, HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, base->VisualName()});
  world.Add(character,
            HybridCompanionReusable{.ReusableAssetAddress = base->VisualName(), .ReusableVisualId = item.Id()});
}

// Runs the steps in the order of their needs. JoinSession adds the ItemLink that
// InitializeEquipment reads and registers the player whom AddAttributes looks up, while the tag
// and the event come after everything is in place.
void CharacterSpawnHandlerSystem::Complete(Entity character) {
  engine::World& world = GetWorld();
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  // Clients learn the item's id a moment later than its template.
  if (world.IsClient() && world.Get<CharacterBase>(character)->ItemId.IsEmpty()) return;
  // Passes the component itself, because the method writes the id of a newly created item back
  // into it.
  const items::ItemPtr item = FindOrCreateItem(*world.Get<CharacterBase>(character));
  if (!item) {
    // The tag ends the attempts although the character is incomplete: it has no ItemLink, isn't
    // registered with the session, and no spawn event is published for it.
    world.Add(character, IsCharacterTag());  // not again in each frame
    return;
  }
  JoinSession(character, item);
  InitializeEquipment(character);
  if (world.IsServer()) AddMiracles(character);
  AddAttributes(character, *item);
  AddBody(character, *item);
  world.Add(character, IsCharacterTag());
  // A client may receive a character that died before the client joined. It is laid down at once,
  // without the waiting time in OnUpdate.
  if (const uint32_t deathTick = world.Get<HealthState>(character)->DeathTick) {
    kLog.Info("Spawning character for player id {PlayerId} already dead, DeathTick={DeathTick}).", playerId, deathTick);
    LayDown(character, deathTick);
  }
  // Published last, so that listeners find the character with its session entry, attributes and
  // body.
  _eventManager->Publish(CharacterSpawnedEventArgs(playerId));
  kLog.Info("Character spawned successfully for player id {PlayerId}", playerId);
}

// Gives the character the state of a dead one at its present place. IsSpawnedDead tells this case
// apart from a death that was seen as it happened.
void CharacterSpawnHandlerSystem::LayDown(Entity character, uint32_t deathTick) {
  engine::World& world = GetWorld();
  world.Add(character,
            IsDeadState{.DeathPosition = PoseOf(world, character).position, .IsSpawnedDead = true, .Tick = deathTick});
  world.Add(character, IsDeadTag());
}

items::ItemPtr CharacterSpawnHandlerSystem::FindOrCreateItem(CharacterBase& base) const {
  items::IItemsManager& itemsManager = _battleSession->ItemsManager();
  items::Item* known = itemsManager.Find(base.ItemId);
  // There are three cases. An item that the manager knows is used again, as when a character is
  // spawned once more. With an empty id, as after Spawn, a new item gets an id of its own. With an
  // id that isn't known here, as on a client, the item is created under that id, so both sides
  // mean the same item by it.
  items::ItemPtr item = known                   ? known->shared_from_this()
                        : base.ItemId.IsEmpty() ? itemsManager.Create(base.TemplateId)
                                                : itemsManager.Create(base.ItemId, base.TemplateId);
  if (!item) {
    kLog.Error("Can't create character item (TemplateId={TemplateId})", base.TemplateId);
    return nullptr;
  }
  // AddBody dereferences CharacterComponent without a check, so an item without it is refused
  // here.
  if (!item->HasComponent<items::CharacterComponent>()) {
    kLog.Error("ItemTemplate doesn't have CharacterComponent (ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
               item->Id(), base.TemplateId);
    return nullptr;
  }
  kLog.Info("Character item has been created (ItemId={ItemId})", item->Id());
  // On the server this also carries the id to the clients, since ItemId is a replicated field of
  // CharacterBase. Clients wait for it before they complete the character.
  base.ItemId = item->Id();
  return item;
}

void CharacterSpawnHandlerSystem::JoinSession(Entity character, const items::ItemPtr& item) {
  engine::World& world = GetWorld();
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  // Creates the session's entry for the player if there is none. If the player had a character
  // before, the fields set below are replaced by those of the new one.
  BattleSession::Player& player = _battleSession->EnsurePlayerExist(playerId);
  player.CharacterItemId = item->Id();
  player.CharacterPlatformId = world.Get<CharacterBase>(character)->TemplateId;
  _battleSession->SetPlayerEntity(playerId, character);
  player.CharacterHealth = std::make_unique<CharacterHealthDataProvider>(*_battleSession, playerId);
  world.Add(character, ItemId{item->Id()});
  // Holds the item for the character; InitializeEquipment and the query for characters without
  // equipment rely on it.
  world.Add(character, ItemLink{item});
  if (world.IsClient()) {
    // A client has created the item from its ids alone, so it asks the server to send an update.
    _battleSession->ItemsOperationContext().OperationSender().Send(ItemUpdateRequest(item->Id()), nullptr);
  } else if (player.ItemStatuses) {
    player.ItemStatuses->SetIsInspected(item->Id(), true);  // what the player wears is no secret to him
  }
}

void CharacterSpawnHandlerSystem::AddMiracles(Entity character) {
  engine::World& world = GetWorld();
  const items::MiracleSettingsData& miracles = _battleSession->GameplayConstantsData().MiracleSettings;
  // Replaces the defaults from the template with the settings of this session. The two components
  // after it aren't on the template and exist only where this method has run, which is the server.
  world.Add(character, DamageMiracle{.MiracleCooldownTimeout = miracles.CooldownTimeout,
                                     .MiracleArmorPiercedChanceThreshold = miracles.ArmorPiercedChanceThreshold});
  world.Add(character, BodyPartStatusEffects());
  world.Add(character,
            DamageEffectMiracle{.MiracleCooldownTimeout = miracles.CooldownTimeout,
                                .MiracleLeakageAppliedChanceThreshold = miracles.LeakageAppliedChanceThreshold,
                                .MiracleJammedAppliedChanceThreshold = miracles.JammedAppliedChanceThreshold});
}

void CharacterSpawnHandlerSystem::AddAttributes(Entity character, const items::Item& item) {
  engine::World& world = GetWorld();
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  const BattleSession::Player& player = _battleSession->EnsurePlayerExist(playerId);
  if (player.Attributes) {
    // The attributes belong to the player and are shared with the character through the holder, so
    // a change made through either is seen by both.
    const std::shared_ptr<CharacterAttributes>& attributes = player.Attributes->Attributes();
    // Values that the character's item brings along are written over those already in the host;
    // attributes that it doesn't name keep their value.
    if (const auto* own = item.GetComponent<items::AttributeCollectionComponent>())
      for (const auto& [id, value] : own->Attributes()) attributes->AttributeHost.SetAttributeValue(id, value);
    world.Add(character, CharacterAttributesHolder{attributes});
    world.Add(character, CharacterAttributesHolderState());
  } else if (world.IsServer()) {
    kLog.Error("Can't initialize attribute host for player (playerId={PlayerId})", playerId);
  }
}

void CharacterSpawnHandlerSystem::AddBody(Entity character, const items::Item& item) {
  engine::World& world = GetWorld();
  const auto& platform = *item.GetComponent<items::CharacterComponent>();
  const items::CharacterSettingsData settings = platform.SettingsData();
  // The capsule is given by the centres of its two end spheres, so each lies one radius inside the
  // ends. With an offset of 0.1, a height of 1.8 and a radius of 0.3, they are at 0.4 and 1.6, and
  // the capsule reaches from 0.1 to 1.9. The height should be at least twice the radius, or head
  // would lie below foot.
  const engine::Vec3 foot{0, settings.CapsuleUpOffset + settings.CapsuleRadius, 0};
  const engine::Vec3 head{0, settings.CapsuleUpOffset + settings.CapsuleHeight - settings.CapsuleRadius, 0};
  const auto* body = world.Get<MovablePhysicalBody>(character);
  // Collides by the filter of the movable body if the character has one, and by the default filter
  // otherwise.
  world.Add(character, engine::Collider::Capsule({.start = foot, .end = head, .radius = settings.CapsuleRadius},
                                                 body ? body->CollisionFilter : engine::CollisionFilter()));
  world.Add(character, engine::InPhysics());
  world.Add(character, CharacterSettings{settings});
  const auto* localPlayerId = world.Single<net::LocalPlayerId>();
  // Without a LocalPlayerId in the world, no character counts as the local player's.
  const bool isLocalPlayer = localPlayerId && localPlayerId->Value == world.Get<net::PlayerId>(character)->Value;
  AddInteractionZone(world, character, isLocalPlayer);
  if (isLocalPlayer) world.Add(character, HealthLocalState());
  if (CharacterUtils::IsLootAliveCharactersEnabled())
    CharacterUtils::MakeInteractable(world.Commands(engine::Point::EndSimulation), character);
  RequestFigure(world, character, item);
  // First-person arms are needed only by the one who looks through them. They are left out for
  // other players' characters, in worlds without presentation, and when the platform names no such
  // visual.
  if (isLocalPlayer && world.HasPresentation() && !platform.FirstPersonVisualName().empty())
    AddFirstPersonVisual(world, character, platform.FirstPersonVisualName());
}

}  // namespace battle
