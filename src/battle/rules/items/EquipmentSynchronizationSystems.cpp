/*
 * Keeps clients informed about what other characters wear, and the items of body parts in step
 * with the bodies. A client asks once for each wearer that appears, and the server answers that
 * client alone. Apart from requests, the server compares versions in each update and sends changed
 * equipment to the other connected players. Both ways end in Send, which limits the slots to what
 * the receiver may see.
 */
#include "battle/rules/items/EquipmentSynchronizationSystems.h"

#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/items/ItemMessages.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "core/wire/IOperationSender.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/EquipmentFactory.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using items::ItemSlotAccess;

namespace {

const engine::Logger kRequestLog = engine::Logger::Get("RequestVisibleEquipmentServerHandleSystem");

// Sends the owner's equipment to the receiver, with the slots that the receiver may see.
void Send(BattleSession& session, const items::Equipment& equipment, int32_t ownerId, int32_t receiverId) {
  EquipmentUpdatedMessage message;
  message.OwnerId = ownerId;
  message.OwnerItemId = session.GetCharacterItemId(ownerId);
  message.OwnerIsDead = session.IsPlayerIsDead(ownerId);
  const ItemSlotAccess access = receiverId == ownerId ? ItemSlotAccess::ForOwner : ItemSlotAccess::ForOthers;
  message.EquipmentDto =
      items::EquipmentFactory::CreateSlotsOnlyDataDtoFrom(equipment, access, session.GetItemStatusProvider(receiverId));
  session.ItemsOperationContext().OperationSender().Send(
      message, net::RpcConnectionId::Of(session.GetPlayerConnection(receiverId)));
}

}  // namespace

void RegisterEquipmentLayouts(engine::LayoutRegistry& layouts) {
  layouts.Call<RequestVisibleEquipment>("RequestVisibleEquipment", engine::Direction::ToServer)
      .Fields(&RequestVisibleEquipment::EquipmentId);
}

void CharacterEquipmentRequestSystem::Describe(engine::TypeBuilder<CharacterEquipmentRequestSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterEquipmentRequestSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").After("CharacterSpawnHandlerSystem").On(engine::WorldKind::Client).NeedsServices();
}

void CharacterEquipmentRequestSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}
void CharacterEquipmentRequestSystem::OnCreate() {
  // HandledTag makes it one request for each entity. A character that appears anew is a new entity
  // without the tag, and so is asked for again.
  _wearers =
      NewQuery().All<ItemLink>().Any<CharacterBase, EquipmentAccess>().None<HandledTag, net::UnderPlayerControlTag>();
}

void CharacterEquipmentRequestSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_wearers, [&](Entity wearer) {
    // Returns without the tag, so the local player's own character is looked at again in later
    // updates, until UnderPlayerControlTag takes it out of the query.
    if (GetPlayerIdOrNone(world, wearer) == _battleSession->GetLocalPlayerId()) return;
    const items::ItemPtr& item = world.Get<ItemLink>(wearer)->Item;
    const auto* equipment = item ? item->GetComponent<items::EquipmentComponent>() : nullptr;
    // Leaves the tag off as well, so the request follows as soon as the id is there.
    if (equipment && equipment->EquipmentId().IsEmpty()) return;  // the server hasn't sent the equipment's id yet
    // Also a known one: characters appear anew after a lost connection, and what they wear may have changed meanwhile.
    if (equipment) engine::Call(world, RequestVisibleEquipment{equipment->EquipmentId()}, engine::ToServer());
    // Also for items without an EquipmentComponent, which have nothing to ask for.
    world.Add(wearer, HandledTag());
  });
}

void EquipmentSynchronizationSystem::Describe(engine::TypeBuilder<EquipmentSynchronizationSystem>& t) {
  t.Base<engine::System>();
}
void EquipmentSynchronizationSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server);
}

void EquipmentSynchronizationSystem::OnCreate() {
  _wearers = NewQuery().All<EquipmentAccess>();
  _bodies = NewQuery().All<BodyPartsList>();
}

void EquipmentSynchronizationSystem::OnUpdate() {
  BattleSession* session = BattleSessionAccessPoint::Find(GetWorld());
  if (!session) return;
  Each(_wearers, [&](Entity entity) {
    auto& access = *GetWorld().Get<EquipmentAccess>(entity);
    const items::Equipment* equipment = session->FindEquipment(access.EquipmentId);
    // Compares for any difference, so several changes between two updates go out as one message:
    // with access.Version at 4 and the equipment at 6, the state of 6 is sent once. Equipment that
    // isn't found leaves the version as it is and is looked up again in the next update.
    if (!equipment || access.Version == equipment->Version()) return;
    SendToOthers(*session, *equipment);
    // Without this, the same equipment would be sent in every update.
    access.Version = equipment->Version();
  });
  Each(_bodies, [&](Entity character) { UpdateBodyPartItems(*session, character); });
}

// Copies changed body parts to their items. What operations have changed on an item stays until its body part changes.
void EquipmentSynchronizationSystem::UpdateBodyPartItems(const BattleSession& session, Entity character) {
  for (BodyPart& part : *GetWorld().Get<BodyPartsList>(character)) {
    items::BodyPartState state = part.State;
    // IsDismembered alone is no change: the item of a part that was cut off can be used again.
    state.IsDismembered = part.ItemState.IsDismembered;
    // For example, when State differs from ItemState only in IsDismembered, the line above makes
    // both equal and the part is skipped. If something else differs too, the flag is copied along
    // with it.
    if (part.ItemState == state) continue;
    state.IsDismembered = part.IsDismembered();
    items::Item* item = session.ItemsManager().Find(part.ItemId);
    auto* component = item ? item->GetComponent<items::BodyPartComponent>() : nullptr;
    // ItemState stays old here, so the copy is tried again in the next update.
    if (!component) continue;
    component->Set(state);
    part.ItemState = state;
  }
}

void EquipmentSynchronizationSystem::SendToOthers(BattleSession& session, const items::Equipment& equipment) {
  // Without an owner the id is -1. No player is left out then, and the message carries -1 as
  // OwnerId.
  const int32_t ownerId = session.FindPlayerIdByEquipment(equipment).value_or(-1);
  session.TraversePlayerIds([&](int32_t playerId) {
    if (playerId != ownerId && session.GetPlayerConnection(playerId)) Send(session, equipment, ownerId, playerId);
  });
}

void RequestVisibleEquipmentServerHandleSystem::Describe(
    engine::TypeBuilder<RequestVisibleEquipmentServerHandleSystem>& t) {
  t.Base<engine::System>();
}
void RequestVisibleEquipmentServerHandleSystem::Place(engine::SystemPlace& p) {
  p.In("ServerRpcCommandHandleSystemGroup").On(engine::WorldKind::Server);
}

void RequestVisibleEquipmentServerHandleSystem::OnCreate() {
  _requests = NewQuery().All<RequestVisibleEquipment, engine::ReceivedFrom>();
}

void RequestVisibleEquipmentServerHandleSystem::OnUpdate() {
  BattleSession* session = BattleSessionAccessPoint::Find(GetWorld());
  // Requests stay in the world until there is a session to answer them.
  if (!session) return;
  Each(_requests, [&](Entity request) {
    // Both values are copied first, as the components go away with the request.
    const core::UniqueId equipmentId = GetWorld().Get<RequestVisibleEquipment>(request)->EquipmentId;
    const Entity connection = GetWorld().Get<engine::ReceivedFrom>(request)->connection;
    // Destroyed whatever the answer will be, so a request that fails is logged once and not in
    // every update.
    GetWorld().Destroy(request);
    Answer(*session, equipmentId, connection);
  });
}

// Replies to the asking player only. It leaves EquipmentAccess alone, so a change that is still to
// be sent to the others goes out as usual.
void RequestVisibleEquipmentServerHandleSystem::Answer(BattleSession& session, const core::UniqueId& equipmentId,
                                                       Entity connection) {
  const int32_t playerId = session.FindPlayerIdByConnection(connection);
  // The connection belongs to no player, so there is no one to send to.
  if (playerId == -1) return;
  const items::Equipment* equipment = session.FindEquipment(equipmentId);
  if (!equipment) return kRequestLog.Error("Can't find visible equipment (EquipmentId={EquipmentId})", equipmentId);
  const std::optional<int32_t> ownerId = session.FindPlayerIdByEquipment(*equipment);
  if (!ownerId)
    return kRequestLog.Error("Can't find owner of visible equipment (EquipmentId={EquipmentId})", equipmentId);
  Send(session, *equipment, *ownerId, playerId);
}

}  // namespace battle
