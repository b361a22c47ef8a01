/*
 * Takes body parts off a dead character on the server and repeats it on the clients. The server
 * turns a dissection event into a DissectBodyMessage, cuts the ragdoll joints, drops the parts as
 * items and sends the message to all. Clients cut the same joints through the shared DissectUtils
 * and hide the parts on the figure. Their DissectState carries the position from the message
 * handler to DissectingFxSystem, which plays the effect once the character also has its
 * DissectedTag.
 */
#include "battle/rules/dissect/BodyDissection.h"

#include "battle/rules/character/CharacterFx.h"
#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/ragdoll/RagdollComponents.h"
#include "battle/rules/ragdoll/RagdollUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/physics/Bodies.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/events/ItemEvents.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::DynamicList;
using engine::Entity;

namespace {

const engine::Logger kServerLog = engine::Logger::Get("DissectHandleSystem");
const engine::Logger kClientLog = engine::Logger::Get("DissectBodyMessageHandleSystem");

// Both ends keep to this limit: the server adds no more parts to a message, and Read refuses a
// larger count.
constexpr int kMaxParts = 30;

// Read has to take the same fields in the same order and width. Three parts are written as the
// player id, the count 3 and then six single bytes.
void Write(engine::BitWriter& writer, const DissectBodyMessage& message) {
  writer.I32(message.PlayerId);
  writer.U8(static_cast<uint8_t>(message.DissectedParts.Count()));
  for (const auto& part : message.DissectedParts) {
    writer.U8(part.BodyPartId);
    writer.U8(static_cast<uint8_t>(part.JointType));
  }
}

void Read(engine::BitReader& reader, DissectBodyMessage& message) {
  message.PlayerId = reader.I32();
  const int count = reader.U8();
  // The count is checked before the list is resized, so a bad message can't ask for up to 255
  // parts.
  if (count > kMaxParts) return reader.Fail();
  message.DissectedParts.Resize(count);
  for (auto& part : message.DissectedParts) {
    part.BodyPartId = reader.U8();
    part.JointType = static_cast<BodyPartJointType>(reader.U8());
  }
}

using Cuts = DynamicList<RagdollJointScheduledDestroy>;

// Schedules the part's ragdoll joint to be cut, and pushes away the bone that hangs on it.
void TryDestroyBodyPartJoint(engine::World& world, engine::CommandBuffer& commands, Entity character,
                             const DynamicList<RagdollJointGroup>& joints,
                             const DissectBodyMessage::DissectedPart& part) {
  for (const RagdollJointGroup& candidate : joints) {
    const auto* joint = world.Get<engine::Joint>(candidate.Value);
    const auto* link = joint ? world.Get<RagdollJointLink>(joint->bodyA) : nullptr;
    // Both the part and the joint type must match, as the id alone doesn't say which joint to cut.
    // If none matches, nothing is cut.
    if (!link || link->BodyPartId != part.BodyPartId || link->JointType != part.JointType) continue;
    // The linear velocity is stored relative to the character and is turned into world space here.
    // For a character that faces backwards, a push of (0, 0, 1) becomes (0, 0, -1). The angular
    // velocity is passed on as it is.
    const engine::Quat rotation = PoseOf(world, character).rotation;
    commands.Add(joint->bodyA,
                 engine::Velocity{Rotate(rotation, link->DissectLinearVelocity), link->DissectAngularVelocity});
    world.Get<Cuts>(character)->Add({candidate.Value});
    return;
  }
}

}  // namespace

void RegisterDissectLayouts(engine::LayoutRegistry& layouts) {
  layouts.Call<DissectBodyMessage>("DissectBodyMessage", engine::Direction::ToClient).Through(Write, Read);
}

void DissectUtils::DestroyBodyPartJoints(engine::World& world, engine::CommandBuffer& commands, Entity character,
                                         const DynamicList<DissectBodyMessage::DissectedPart>& parts) {
  const auto* ragdoll = world.Get<RagdollInstanceLink>(character);
  const auto* joints = ragdoll ? world.Get<DynamicList<RagdollJointGroup>>(ragdoll->Entity) : nullptr;
  // The list of cuts must already be on the character, because TryDestroyBodyPartJoint writes to
  // it without a check. A character without a ragdoll has no joints to cut and is left alone.
  if (!joints || !world.Has<Cuts>(character) || parts.IsEmpty()) return;
  for (const auto& part : parts) TryDestroyBodyPartJoint(world, commands, character, *joints, part);
  // A ragdoll at rest may be asleep, and its bones wouldn't move although their joints are cut.
  // One call after the loop does for all parts.
  RagdollUtils::WakeUpRagdoll(commands, character, ragdoll->Entity);
}

// --- Servers

void DissectHandleSystem::Describe(engine::TypeBuilder<DissectHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void DissectHandleSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}
void DissectHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
  // Clears an earlier subscription under the same key, so that a repeated injection doesn't make
  // each event run the handler twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::DissectBodyEventArgs>(
      [this](const items::DissectBodyEventArgs& eventArgs) { HandleDissectBodyEvent(eventArgs); }, this);
}
void DissectHandleSystem::OnDestroy() {
  // The handler captures this system, so it must not stay subscribed once the system is gone. The
  // manager is null if nothing was ever injected.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void DissectHandleSystem::HandleDissectBodyEvent(const items::DissectBodyEventArgs& eventArgs) {
  engine::World& world = GetWorld();
  const Entity character = _battleSession->GetPlayerEntity(eventArgs.TargetPlayerId);
  if (!world.Exists(character))
    return kServerLog.Error("Can't find entity for player (playerId={PlayerId})", eventArgs.TargetPlayerId);
  Commands().Remove<Dissectable>(character);
  const DissectBodyMessage message = CreateDissectMessage(eventArgs);
  DissectUtils::DestroyBodyPartJoints(world, Commands(), character, message.DissectedParts);
  for (const auto& part : message.DissectedParts) DissectBodyPart(character, eventArgs.TargetPlayerId, part);
  // Clients get the very list that the server has just used, so both sides cut the same joints.
  engine::Call(Commands(), message, engine::ToAll());
  Commands().Add(character, DissectedTag());
}

DissectBodyMessage DissectHandleSystem::CreateDissectMessage(const items::DissectBodyEventArgs& eventArgs) const {
  DissectBodyMessage message{.PlayerId = eventArgs.TargetPlayerId};
  // An item that can't be used is logged and left out, and the rest of the list still goes
  // through. Parts beyond kMaxParts are left out without a log entry. Ids travel as a single byte,
  // so they have to lie between 0 and 255.
  for (const core::UniqueId& itemId : eventArgs.DissectedItemIds) {
    const items::Item* item = _battleSession->ItemsManager().Find(itemId);
    const auto* bodyPart = item ? item->GetComponent<items::BodyPartComponent>() : nullptr;
    if (!item) {
      kServerLog.Error("Can't find dissected item (itemId={ItemId})", itemId);
    } else if (!bodyPart) {
      kServerLog.Error("Can't find BodyPartComponent in dissected item (itemId={ItemId})", itemId);
    } else if (message.DissectedParts.Count() < kMaxParts) {
      message.DissectedParts.Add({static_cast<uint8_t>(bodyPart->BodyPartId()), BodyPartJointType::ToBodyConnection});
    }
  }
  return message;
}

void DissectHandleSystem::DissectBodyPart(Entity character, int32_t playerId,
                                          const DissectBodyMessage::DissectedPart& part) {
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  const items::Item* item =
      equipment ? items::EquipmentUtils::FindEquippedItemByBodyPartId(*equipment, part.BodyPartId) : nullptr;
  if (!item) return;  // a player has already taken the part
  // A broken part still falls off the body, but as an item that can't be picked up.
  const auto options = item->IsBroken() ? items::ItemSpawnOptions::NonPickable : items::ItemSpawnOptions::None;
  DroppedItemUtils::ShootOffFrom(DroppedItemUtils::GetPlaceOnCharacter(*_battleSession, playerId, *item), Commands(),
                                 *_battleSession, playerId, *item, {}, options);
  auto* parts = GetWorld().Get<BodyPartsList>(character);
  // Records the cut in the character's own list of parts. This is skipped for a part whose item
  // was no longer equipped.
  if (BodyPart* known = parts ? FindBodyPart(*parts, part.BodyPartId) : nullptr)
    known->DismemberedJointTypes = part.JointType;
}

// --- Clients

void DissectBodyMessageHandleSystem::Describe(engine::TypeBuilder<DissectBodyMessageHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DissectBodyMessageHandleSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
}
void DissectBodyMessageHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void DissectBodyMessageHandleSystem::OnCreate() {
  _messages = NewQuery().All<DissectBodyMessage, engine::ReceivedFrom>();
}

void DissectBodyMessageHandleSystem::OnUpdate() {
  Each(_messages, [this](Entity entity) {
    // The destruction is only recorded in the command buffer, so the message can still be read on
    // the next line. Recording it first means that the message goes away whichever way Handle
    // returns.
    Commands().Destroy(entity);
    Handle(*GetWorld().Get<DissectBodyMessage>(entity));
  });
}

void DissectBodyMessageHandleSystem::Handle(const DissectBodyMessage& message) {
  engine::World& world = GetWorld();
  const Entity character = _battleSession->GetPlayerEntity(message.PlayerId);
  // DissectState comes from DissectingFxSystem, which adds it to characters that have a figure. A
  // message for a character without it is dropped and not tried again.
  if (!_battleSession->GetPlayerEquipment(message.PlayerId) || !world.Has<DissectState>(character)) return;
  *world.Get<DissectState>(character) = {message.PlayerId, true, PoseOf(world, character).position};
  Commands().Add(character, DissectedTag());
  Commands().Remove<Dissectable>(character);
  auto* ragdoll = world.Get<RagdollState>(character);
  // By now the state and the tag are set, so the effect can still play, but no joint is cut and
  // the figure keeps its parts.
  if (!ragdoll) return kClientLog.Error("Can't find RagdollState component for player entity");
  ragdoll->SpawnedTick = world.Single<net::GlobalGameTime>()->Time.Tick;
  DissectUtils::DestroyBodyPartJoints(world, Commands(), character, message.DissectedParts);
  const engine::SceneObject* figure = FindCompanion(world, character);
  if (auto* parts = figure ? figure->Find<DamagedPartsController>() : nullptr)
    for (const auto& part : message.DissectedParts) {
      parts->DismemberPart(part.BodyPartId, part.JointType);
      // The server drops the part as an item of its own, so the figure mustn't go on showing it as
      // well.
      parts->SetPartVisible(part.BodyPartId, false);
    }
}

// --- DissectingFxSystem

void DissectingFxSystem::Describe(engine::TypeBuilder<DissectingFxSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DissectingFxSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices();
}
void DissectingFxSystem::InjectFrom(engine::Scope& scope) {
  _objectsPool = scope.TryGet<ObjectsPool>();  // null on thin clients
}

void DissectingFxSystem::OnCreate() {
  // The absence of both components makes this a one-time step: DissectState is removed after the
  // effect, and the tag then keeps the character from counting as new again.
  _newCharacters =
      NewQuery().All<net::PlayerId, CharacterBase, HybridCompanionLink>().None<DissectState, DissectedTag>();
  _dissected = NewQuery().All<DissectState, DissectedTag>();
  // Finds characters that have lost their CharacterBase while their DissectState is still there to
  // be cleaned up.
  _gone = NewQuery().All<DissectState>().None<CharacterBase>();
}

void DissectingFxSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newCharacters, [&](Entity character) {
    const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
    world.Add(character, DissectState{.PlayerId = playerId});
    const engine::SceneObject* figure = FindCompanion(world, character);
    const auto* effects = figure ? figure->Find<CharacterVfx>() : nullptr;
    // The effect is looked up early and kept by player id, so that playing it later doesn't depend
    // on the figure. An entry that already exists for the player is kept.
    if (effects && effects->DissectEffect) _dissectFxCache.try_emplace(playerId, effects->DissectEffect);
  });
  Each(_dissected, [&](Entity character) {
    // This is a copy because the component is removed before the position is read.
    const DissectState state = *world.Get<DissectState>(character);
    const auto effect = _dissectFxCache.find(state.PlayerId);
    // The tag alone isn't enough: IsDissected tells that the message handler has filled in the
    // position.
    if (!state.IsDissected || effect == _dissectFxCache.end()) return;
    world.Remove<DissectState>(character);
    // Plays where the character was when the message was handled, even if the body has moved
    // since. Without a pool only the cleanup is done.
    if (_objectsPool) _objectsPool->Spawn(effect->second->Root(), engine::Pose{state.Position, {}});
    // Must come after the spawn, which still reads the effect through this iterator.
    _dissectFxCache.erase(effect);
  });
  // Runs after the dissected ones, so a character that disappears in the same update still gets
  // its effect. Dropping the entry lets the player's next character bring its own effect, since
  // try_emplace wouldn't replace the old one.
  Each(_gone, [&](Entity character) {
    _dissectFxCache.erase(world.Get<DissectState>(character)->PlayerId);
    world.Remove<DissectState>(character);
  });
}

}  // namespace battle
