#include "battle/rules/sound/MovementSoundsSystem.h"

#include "battle/rules/character/CharacterState.h"
#include "battle/rules/sound/FootOnGround.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

void MovementSoundsSystem::Describe(engine::TypeBuilder<MovementSoundsSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void MovementSoundsSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server, engine::WorldKind::Client).NeedsServices();
}

void MovementSoundsSystem::InjectFrom(engine::Scope& scope) {
  if (GetWorld().Kind() != engine::WorldKind::ThinClient) _soundSystem = scope.TryGet<ISoundSystem>();
}

void MovementSoundsSystem::OnCreate() {
  _newFigures = NewQuery().All<net::PlayerId, HybridCompanionLink>().None<HasSoundPlayerTag>();
}

// Bots make no steps that other bots would hear.
void MovementSoundsSystem::OnUpdate() {
  if (!_soundSystem) return;
  engine::World& world = GetWorld();
  Each(_newFigures, [&](engine::Entity character) {
    world.Add(character, HasSoundPlayerTag());
    const engine::SceneObject* figure = FindCompanion(world, character);
    auto* player = figure ? figure->Find<TrackableSoundEventsPlayer>() : nullptr;
    if (!player) return;
    player->SetSoundSystem(*_soundSystem);
    player->OwnerId = world.Get<net::PlayerId>(character)->Value;
    auto* feet = figure->Find<FootOnGround>();
    if (!feet || (world.IsServer() && world.Has<CharacterBotOwner>(character))) return;
    if (world.IsServer()) feet->SetServerMode();
    feet->SetWorld(world);
  });
}

}  // namespace battle
