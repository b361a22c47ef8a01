/*
 * Hands the local player's character over to the player on the client once it can be shown.
 * OnUpdate looks for an own character that isn't under control yet, and IsReady holds it back
 * until visuals, clothes, weapons and dropped items have arrived and a short delay has passed.
 * HandleSpawn then adds the input components and SetUpCamera aims the cameras. The character is
 * remembered until it loses its CharacterState, which reports the despawn and lets the search
 * begin again.
 */
#include "battle/raid/spawn/HandlePlayerSpawnSystem.h"

#include <algorithm>

#include "battle/client/services/AnalyticManager.h"
#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/control/InputReadback.h"
#include "battle/rules/items/DroppedItemSystems.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/WeaponModules.h"
#include "battle/stage/camera/CameraComponents.h"
#include "battle/stage/camera/CameraManager.h"
#include "battle/stage/camera/CharacterCameraController.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Worlds.h"
#include "engine/log/Log.h"
#include "engine/replication/Connection.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "net/session/HandshakeMessages.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("HandlePlayerSpawnSystem");

constexpr int32_t kWaitForReceivingItemsFramesCount = 3;

core::ConfigVar* _playerAppearDelayVar;

}  // namespace

void HandlePlayerSpawnSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_playerAppearDelayVar,
                         {"battle.player_appear_delay", "0.3", "Delay before showing a fully loaded player character"});
}

void HandlePlayerSpawnSystem::Describe(engine::TypeBuilder<HandlePlayerSpawnSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
// OnUpdate and HandleSpawn dereference the game time and local player id singletons without a
// check, so the system must not run before both exist.
void HandlePlayerSpawnSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client, engine::WorldKind::ThinClient);
  p.NeedsServices().Requires<net::GlobalGameTime, net::LocalPlayerId>();
  p.After("CharacterSpawnHandlerSystem");
}

// The camera manager is required, while analytics may be absent and is checked for null before
// use.
void HandlePlayerSpawnSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_cameraManager);
  _analyticManager = scope.TryGet<AnalyticManager>();
}

void HandlePlayerSpawnSystem::OnCreate() {
  // The tag is added by HandleSpawn, so a character that has been taken over no longer matches.
  _characters = NewQuery().All<net::PlayerId, CharacterBase, CharacterState>().None<net::UnderPlayerControlTag>();
  using ErroredDroppedItemTag = DroppedItemSpawnHandlerSystem::ErroredDroppedItemTag;
  // Matches dropped items that still lack their ItemId. Hidden and errored ones are left out,
  // since they would otherwise hold up the spawn for as long as they exist.
  _receivingItems = NewQuery().All<DroppedItem>().None<ItemId, HiddenDroppedItem, ErroredDroppedItemTag>();
  _connections = NewQuery().All<engine::NetworkId>();
  _cameraRigs = NewQuery().All<CharacterCameraTag>();
  _cameras = NewQuery().All<CameraTarget>();
}

// The angles are just stored; HandleSpawn reads them, so they affect a spawn that comes after this
// response.
void HandlePlayerSpawnSystem::HandleReadyForBattleResponse(const net::ReadyForBattleResponse& response) {
  _playerInitialYaw = response.SpawnYaw;
  _playerInitialPitch = response.SpawnPitch;
}

// Empty before a camera has been set up for the player, and when the controller no longer exists.
std::optional<float> HandlePlayerSpawnSystem::GetDeathCameraDuration() const {
  const CharacterCameraController* controller = _playerCameraController.Get();
  return controller ? std::optional(controller->DeathCameraDuration()) : std::nullopt;
}

void HandlePlayerSpawnSystem::OnUpdate() {
  engine::World& world = GetWorld();
  if (_playerEntity) {
    // While the character exists there is nothing to do. After a despawn the method carries on, so
    // a new character can be considered in the same update.
    if (world.Has<CharacterState>(_playerEntity)) return;
    kLog.Debug("Player id {PlayerId} despawned", world.Single<net::LocalPlayerId>()->Value);
    _playerEntity = {};
    _playerEquipmentLoading.reset();
    if (_onPlayerDespawned) _onPlayerDespawned();
  }
  // HandleSpawn takes the first connection without a check and relies on this one.
  if (_connections.IsEmpty()) return;
  Each(_characters, [&](Entity character) {
    const bool isOwn = world.Get<net::PlayerId>(character)->Value == world.Single<net::LocalPlayerId>()->Value;
    if (!isOwn || !IsReady(character)) return;
    HandleSpawn(character);
    SetUpCamera(character);
    if (_onPlayerSpawned) _onPlayerSpawned(world.Single<net::LocalPlayerId>()->Value);
  });
}

// Called on each update until it returns true, and it changes state on the way: it starts the
// loading timer, counts updates without pending items and uses up the delay. The order of the
// checks matters, because the later steps advance only when the earlier ones pass.
bool HandlePlayerSpawnSystem::IsReady(Entity character) {
  if (IsVisualMissing(GetWorld().Get<CharacterBase>(character)->FirstPersonVisual)) return false;
  // Happens once per spawn, as the despawn resets the timer. A changed delay setting therefore
  // takes effect with the next spawn. The wait for the first-person visual isn't part of the
  // measured time.
  if (!_playerEquipmentLoading) {
    _playerEquipmentLoading.emplace();
    _playerAppearDelay = _playerAppearDelayVar->FloatValue();
  }
  if (!IsDressed(character) || !IsArmed(character)) return false;
  // Requires a run of updates without pending items, as more may still arrive. Starting from 0,
  // the first two such updates return false and the third goes on; a pending item sets the count
  // back to 0.
  _notReceivingItemsFramesCount = _receivingItems.IsEmpty() ? _notReceivingItemsFramesCount + 1 : 0;
  if (_notReceivingItemsFramesCount < kWaitForReceivingItemsFramesCount) return false;
  // Tested before the subtraction, so the update that uses up the delay still returns false. With
  // 0.3 seconds and steps of 0.2, the values are 0.1 and -0.1, and the third call returns true.
  if (_playerAppearDelay <= 0) return true;
  _playerAppearDelay -= GetWorld().Time().delta;
  return false;
}

// True while the entity's visual is still loading. The player doesn't wait for a visual that failed to load.
bool HandlePlayerSpawnSystem::IsVisualMissing(Entity entity) const {
  const engine::World& world = GetWorld();
  return world.HasPresentation() && world.Has<HybridCompanionAssetTemplate>(entity) &&
         !world.Has<HybridCompanionLink>(entity) && !world.Has<HybridCompanionFailedTag>(entity);
}

// A world without presentation has nothing to wait for. Otherwise the figure must be linked or
// have failed to load, and a figure without an equipment controller counts as dressed.
bool HandlePlayerSpawnSystem::IsDressed(Entity character) const {
  if (!GetWorld().HasPresentation()) return true;
  if (!GetWorld().Has<HybridCompanionLink>(character)) return GetWorld().Has<HybridCompanionFailedTag>(character);
  const engine::SceneObject* figure = FindCompanion(GetWorld(), character);
  const auto* clothes = figure ? figure->Find<EquipmentVisualController>() : nullptr;
  return !clothes || clothes->IsAssetsLoaded();
}

bool HandlePlayerSpawnSystem::IsArmed(Entity character) const {
  engine::World& world = GetWorld();
  const auto* weapons = world.Get<WeaponsList>(character);
  if (!weapons) return true;
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  const auto* access = world.Get<EquipmentAccess>(character);
  const items::Equipment* equipment = session && access ? session->FindEquipment(access->EquipmentId) : nullptr;
  const auto isWeapon = [](const auto& equipped) {
    return equipped.item.template GetComponent<items::IWeaponComponent>();
  };
  // An empty weapon list is ambiguous: if the equipment does contain a weapon, the list hasn't
  // been filled yet.
  if (equipment && weapons->IsEmpty() && std::ranges::any_of(equipment->GetEquippedItems(), isWeapon)) return false;
  const core::UniqueId& inHands = world.Get<CharacterState>(character)->ActiveEquipmentId;
  // The weapon in the character's hands must be in the list too, or the character would appear
  // before it.
  if (!inHands.IsEmpty() && !HasWeapon(*weapons, inHands)) return false;
  // True for an empty list, so a character without weapons isn't held up.
  return std::ranges::all_of(*weapons, [&](const WeaponEntry& weapon) {
    return weapon.IsLoaded && !IsVisualMissing(weapon.Entity) && !world.Has<WeaponVisualUpdatedTag>(weapon.Entity);
  });
}

// Components are added through the command buffer because OnUpdate is still walking the character
// query. Setting _playerEntity directly makes the next update see the character as taken.
void HandlePlayerSpawnSystem::HandleSpawn(Entity character) {
  _playerEntity = character;
  kLog.Debug("Player equipment loaded in {Time} ms", _playerEquipmentLoading->WholeMilliseconds());
  if (_analyticManager) _analyticManager->PlayerLoadingEquipmentInSession(_playerEquipmentLoading->Seconds());
  // The first command carries the look angles from the server's response, so that the character
  // starts out facing that way. It is stored for the current tick and also as the current command.
  UserCommands first;
  first.LookYaw = _playerInitialYaw;
  first.LookPitch = _playerInitialPitch;
  engine::CommandRing<UserCommands> commands;
  commands.Put(GetWorld().Single<net::GlobalGameTime>()->Time.Tick, first);
  Commands().Add(character, commands);
  Commands().Add(character, engine::CommandRing<InputReadback>());
  Commands().Add(character, RecoilTakeover());
  Commands().Add(character, CharacterCommands{.CurrentCommands = first});
  Commands().Add(character, net::UnderPlayerControlTag());
  Commands().Add(_connections.First(), engine::CommandTarget{character});
  kLog.Debug("Player spawned {Entity} with player id {PlayerId}", character.index,
             GetWorld().Get<net::PlayerId>(character)->Value);
}

// The controller is set up if both the camera rig and the character's figure exist. Camera targets
// are pointed at the character in either case.
void HandlePlayerSpawnSystem::SetUpCamera(Entity character) {
  engine::World& world = GetWorld();
  const auto* rig = world.Get<CharacterCameraTag>(_cameraRigs.First());
  const engine::SceneObject* figure = FindCompanion(world, character);
  CharacterCameraController* controller = rig ? rig->Controller.Get() : nullptr;
  if (controller && figure) {
    controller->SetTarget(figure->GetTransform());
    // The controller may call this after the world is gone, so it captures a world reference that
    // can be tested instead of a plain pointer.
    controller->SetIsPlayerDeadDataProvider([player = engine::WorldRef(world), character] {
      return player.IsAlive() && player.Get()->Has<IsDeadState>(character);
    });
    controller->InjectBlends();
    const engine::Camera* mainCamera = _cameraManager->MainCamera();
    if (_enableAudioListenerOnPlayer && mainCamera) controller->EnableAudioListenerOnCharacterCamera(*mainCamera, true);
    _playerCameraController = controller;
  }
  Each(_cameras, [&](Entity camera) { world.Get<CameraTarget>(camera)->Entity = character; });
}

}  // namespace battle
