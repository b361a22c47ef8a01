/*
 * Plays and stops the sounds and visual effects of items on clients at the server's command. Send
 * records a remote call to all clients. There the message turns up as an entity, and the handler
 * system for its type destroys that entity, looks up the object that shows the item and passes the
 * effect index to the object's controller. A message for an item that this client doesn't show is
 * dropped without an error.
 */
#include "battle/rules/items/ItemFxMessages.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/effects/VisualFxController.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void RegisterItemFxLayouts(engine::LayoutRegistry& layouts) {
  using Sound = ItemSoundFxMessage;
  using Visual = ItemVisualFxMessage;
  layouts.Call<Sound>("ItemSoundFxMessage", engine::Direction::ToClient)
      .Fields(&Sound::ItemId, &Sound::FxIndex, &Sound::Action);
  layouts.Call<Visual>("ItemVisualFxMessage", engine::Direction::ToClient)
      .Fields(&Visual::ItemId, &Visual::FxIndex, &Visual::Action);
}

void ItemSoundFxMessage::Send(engine::CommandBuffer& commands) const {
  engine::Call(commands, *this, engine::ToAll());
}
void ItemVisualFxMessage::Send(engine::CommandBuffer& commands) const {
  engine::Call(commands, *this, engine::ToAll());
}

// Returns the component of the object that shows the item; null without one.
template <class Controller>
static Controller* FindOnItem(const engine::World& world, const BattleSession& session, const core::UniqueId& itemId) {
  // Null covers three cases alike: the item has no entity, the entity has no companion object, or
  // the object lacks this controller. The handlers treat all of them as nothing to play.
  const engine::Entity item = session.SceneObjectManager().FindItemEntity(itemId);
  const engine::SceneObject* object = item ? FindCompanion(world, item) : nullptr;
  return object ? object->Find<Controller>() : nullptr;
}

// --- Sounds

void ItemSoundFxMessageHandleSystem::Describe(engine::TypeBuilder<ItemSoundFxMessageHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ItemSoundFxMessageHandleSystem::Place(engine::SystemPlace& p) {
  p.In("LateSimulationGroup").On(engine::WorldKind::Client).NeedsServices();
}
void ItemSoundFxMessageHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void ItemSoundFxMessageHandleSystem::OnCreate() {
  // A message entity without ReceivedFrom doesn't match, so only messages that have arrived from
  // the other side are played.
  _messages = NewQuery().All<ItemSoundFxMessage, engine::ReceivedFrom>();
}

void ItemSoundFxMessageHandleSystem::OnUpdate() {
  Each(_messages, [this](engine::Entity entity) {
    // Recorded before the early return below, so a message is used up even when no object shows
    // its item; otherwise it would match again in the next update. The command buffer delays the
    // destruction, which is why the message can still be read on the next line.
    Commands().Destroy(entity);
    const auto message = *GetWorld().Get<ItemSoundFxMessage>(entity);
    auto* sounds = FindOnItem<SoundFxController>(GetWorld(), *_battleSession, message.ItemId);
    if (!sounds) return;
    if (message.Action == FxAction::Play) sounds->Play(message.FxIndex);
    // An action value other than Play and Stop matches neither test and does nothing.
    if (message.Action == FxAction::Stop) sounds->ForceStop(message.FxIndex);
  });
}

// --- Visual effects

void ItemVisualFxMessageHandleSystem::Describe(engine::TypeBuilder<ItemVisualFxMessageHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ItemVisualFxMessageHandleSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices();
}
void ItemVisualFxMessageHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void ItemVisualFxMessageHandleSystem::OnCreate() {
  _messages = NewQuery().All<ItemVisualFxMessage, engine::ReceivedFrom>();
}

void ItemVisualFxMessageHandleSystem::OnUpdate() {
  Each(_messages, [this](engine::Entity entity) {
    // As with sounds, the message is consumed whether or not the item is shown, and no retry
    // follows if the object appears later.
    Commands().Destroy(entity);
    const auto message = *GetWorld().Get<ItemVisualFxMessage>(entity);
    auto* effects = FindOnItem<VisualFxController>(GetWorld(), *_battleSession, message.ItemId);
    if (!effects) return;
    if (message.Action == FxAction::Play) effects->Play(message.FxIndex);
    if (message.Action == FxAction::Stop) effects->Stop(message.FxIndex);
  });
}

}  // namespace battle
