/*
 * Connects new character figures to the sound system. The query yields characters with a figure
 * link that bear no tag yet; each gets its sound player set up, and then its feet get the world
 * that they need to report steps. On a server, bots stop before that last part and have their step
 * components turned off. Without a sound system the update does nothing.
 */
#include "battle/rules/sound/MovementSoundsSystem.h"

#include "battle/rules/sound/CharacterMovementSfx.h"
#include "battle/rules/sound/FootOnGround.h"
#include "battle/rules/sound/FootstepsGenerator.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/sound/SpeedCalculator.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("MovementSoundsSystem");

// Turns off the footsteps of a bot, so that other bots don't hear them.
static void DisableFootstepsSystem(const engine::SceneObject& figure) {
  const std::initializer_list<engine::Component*> steps = {figure.Find<SpeedCalculator>(), figure.Find<FootOnGround>(),
                                                           figure.Find<FootstepsGenerator>(),
                                                           figure.Find<CharacterMovementSfx>()};
  // A figure may lack some of them, so each pointer is tested. Turning off CharacterMovementSfx
  // silences jumps and landings too, as both check IsEnabled.
  for (engine::Component* each : steps)
    if (each) each->SetEnabled(false);
}

void MovementSoundsSystem::Describe(engine::TypeBuilder<MovementSoundsSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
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

void MovementSoundsSystem::OnUpdate() {
  if (!_soundSystem) return;
  engine::World& world = GetWorld();
  Each(_newFigures, [&](engine::Entity character) {
    // Comes before the checks, so a figure without a player logs its error once and not in each
    // update.
    world.Add(character, HasSoundPlayerTag());
    const engine::SceneObject* figure = FindCompanion(world, character);
    if (!figure) return;
    auto* player = figure->Find<TrackableSoundEventsPlayer>();
    if (!player) return kLog.Error("Can't find TrackableSoundEventsPlayer on the character: {Name}", figure->Name());
    player->SetSoundSystem(*_soundSystem);
    player->OwnerId = world.Get<net::PlayerId>(character)->Value;
    // Must come before SetWorld, which would enable FootOnGround again. The bot's sound player is
    // already set up, so it stays usable for other sounds.
    if (world.IsServer() && world.Has<CharacterBotOwner>(character)) return DisableFootstepsSystem(*figure);
    auto* feet = figure->Find<FootOnGround>();
    if (!feet) return;
    // Set before the world, so that FootOnGround doesn't start by reading the feet's poses on a
    // server.
    if (world.IsServer()) feet->SetServerMode();
    feet->SetWorld(world);
  });
}

}  // namespace battle
