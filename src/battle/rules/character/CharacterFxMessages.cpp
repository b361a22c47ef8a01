/*
 * Registers the two messages by which the server controls effects and sounds on character figures,
 * and carries them out on the client. A received message is an entity with the message and a
 * ReceivedFrom component, which the query of its system picks up. The system queues the
 * destruction of that entity, looks up the component on the player's figure and starts or stops
 * the entry with the given index. Nothing is kept for later: a message that finds no living
 * player, figure or component is dropped.
 */
#include "battle/rules/character/CharacterFxMessages.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/effects/VisualFxController.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

// Both calls go to clients, where the two systems below handle them. The layout consists of the
// fields listed here, so a new member of a message struct has to be added to its list as well.
void RegisterCharacterFxLayouts(engine::LayoutRegistry& layouts) {
  using Visual = ControlVisualEffectMessage;
  using Voice = ControlVoiceSoundMessage;
  layouts.Call<Visual>("ControlVisualEffectMessage", engine::Direction::ToClient)
      .Fields(&Visual::PlayerId, &Visual::EffectIndex, &Visual::ShouldPlay);
  layouts.Call<Voice>("ControlVoiceSoundMessage", engine::Direction::ToClient)
      .Fields(&Voice::PlayerId, &Voice::SoundIndex, &Voice::ShouldPlay);
}

// Returns the component on the figure of a living player, or null without such a player, figure or component.
template <class Controller>
static Controller* FindOnFigure(const engine::World& world, const BattleSession& session, int32_t playerId) {
  const engine::Entity character = session.GetPlayerEntity(playerId);
  // Death is asked of the session by player id, because the entity of a dead player may still
  // exist. A message to stop is ignored for the dead too.
  if (!character || session.IsPlayerIsDead(playerId)) return nullptr;
  const engine::SceneObject* figure = FindCompanion(world, character);
  return figure ? figure->Find<Controller>() : nullptr;
}

// --- Visual effects

void ControlVisualEffectMessageClientHandleSystem::Describe(
    engine::TypeBuilder<ControlVisualEffectMessageClientHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ControlVisualEffectMessageClientHandleSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices();
}
void ControlVisualEffectMessageClientHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void ControlVisualEffectMessageClientHandleSystem::OnCreate() {
  _messages = NewQuery().All<ControlVisualEffectMessage, engine::ReceivedFrom>();
}

void ControlVisualEffectMessageClientHandleSystem::OnUpdate() {
  Each(_messages, [this](engine::Entity entity) {
    // Queued before the lookup, so that a message without a figure is used up as well and isn't
    // handled again in the next update. The command buffer runs later, which leaves the entity
    // readable below.
    Commands().Destroy(entity);
    const auto message = *GetWorld().Get<ControlVisualEffectMessage>(entity);
    auto* effects = FindOnFigure<VisualFxController>(GetWorld(), *_battleSession, message.PlayerId);
    if (!effects) return;
    message.ShouldPlay ? effects->Play(message.EffectIndex) : effects->Stop(message.EffectIndex);
  });
}

// --- Voices

void ControlVoiceSoundMessageClientHandleSystem::Describe(
    engine::TypeBuilder<ControlVoiceSoundMessageClientHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ControlVoiceSoundMessageClientHandleSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices();
  // A voice is started or stopped before the sound event notifications of the same update are
  // handled.
  p.Before("SoundEventNotificationsClientHandleSystem");
}
void ControlVoiceSoundMessageClientHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void ControlVoiceSoundMessageClientHandleSystem::OnCreate() {
  _messages = NewQuery().All<ControlVoiceSoundMessage, engine::ReceivedFrom>();
}

void ControlVoiceSoundMessageClientHandleSystem::OnUpdate() {
  Each(_messages, [this](engine::Entity entity) {
    Commands().Destroy(entity);
    // A copy, so nothing below depends on the storage of the message entity.
    const auto message = *GetWorld().Get<ControlVoiceSoundMessage>(entity);
    auto* sounds = FindOnFigure<SoundFxController>(GetWorld(), *_battleSession, message.PlayerId);
    if (!sounds) return;
    message.ShouldPlay ? sounds->Play(message.SoundIndex) : sounds->ForceStop(message.SoundIndex);
  });
}

}  // namespace battle
