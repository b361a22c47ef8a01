/*
 * Starts and stops the voice calls of characters on clients when the server says so. Each message
 * is an entity that is handled once and then destroyed. The handle of a started sound stays in
 * _playing under player and index, where a later stop message finds it.
 */
#include "battle/rules/sound/VoiceSounds.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/sound/BattleSounds.h"
#include "battle/stage/sound/SoundSystem.h"
#include "engine/entity/Transforms.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void RegisterVoiceSoundLayouts(engine::LayoutRegistry& layouts) {
  using Message = ControlVoiceSoundMessage;
  layouts.Call<Message>("ControlVoiceSoundMessage", engine::Direction::ToClient)
      .Fields(&Message::PlayerId, &Message::SoundIndex, &Message::ShouldPlay);
}

void ControlVoiceSoundMessageClientHandleSystem::Describe(
    engine::TypeBuilder<ControlVoiceSoundMessageClientHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ControlVoiceSoundMessageClientHandleSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client, engine::WorldKind::ThinClient).NeedsServices();
  p.Before("SoundEventNotificationsClientHandleSystem");
}

void ControlVoiceSoundMessageClientHandleSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<BattleSession>();
  _soundSystem = BattleSounds::FindListener(scope, GetWorld());
  // Loading begins only when there is a sound system. Handle leaves early until the load has
  // succeeded, so it uses _soundSystem without a test of its own.
  if (_soundSystem) _sounds = BattleSounds::Load();
}

void ControlVoiceSoundMessageClientHandleSystem::OnCreate() {
  SystemBaseWithCommandBuffer::OnCreate();
  _messages = NewQuery().All<ControlVoiceSoundMessage, engine::ReceivedFrom>();
}

void ControlVoiceSoundMessageClientHandleSystem::OnUpdate() {
  Each(_messages, [this](engine::Entity entity) {
    // The command buffer destroys the entity later, so the next line can still read the message. A
    // message that Handle turns down, for example because the sounds are still loading, is dropped
    // and not tried again.
    Commands().Destroy(entity);
    Handle(*GetWorld().Get<ControlVoiceSoundMessage>(entity));
  });
}

void ControlVoiceSoundMessageClientHandleSystem::Handle(const ControlVoiceSoundMessage& message) {
  const engine::Entity character = _battleSession->GetPlayerEntity(message.PlayerId);
  if (!_sounds.IsSucceeded() || !character || _battleSession->IsPlayerIsDead(message.PlayerId)) return;
  const auto& voices = _sounds.Result()->Root().Find<BattleSounds>()->Voices;
  // A negative index becomes a huge number in size_t, so the single comparison below rejects it as
  // well.
  const auto index = static_cast<size_t>(message.SoundIndex);
  if (index >= voices.size() || !voices[index]) return;
  core::Handle& playing = _playing[{message.PlayerId, message.SoundIndex}];
  // The exchange leaves an empty handle in the map, so the entry no longer refers to the stopped
  // sound.
  if (!message.ShouldPlay) return _soundSystem->Stop(std::exchange(playing, {}));
  // Taken once, at the start: for a character at height 10, the call comes from 11.6.
  const engine::Vec3 mouth = engine::PoseOf(GetWorld(), character).position + engine::Vec3{0, 1.6f, 0};
  playing = _soundSystem->Play(*voices[index], mouth, {}, {}, BattleSounds::FindPlayer(GetWorld(), character));
}

}  // namespace battle
