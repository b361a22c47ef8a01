/*
 * Runs the tutorial step in which the player looks at cubes in turn. Each update hides cubes that
 * are new, lights the one whose Id equals _currentActiveCubeIndex if an activation event is
 * waiting, and then casts a ray along the character's aim to advance or reset the looking time. A
 * cube's stage is held in its tags, which change through the command buffer, so a later update
 * acts on them. InitializeFrom has to come first, because the publisher is used without a check.
 */
#include "battle/raid/tutorial/TutorialLookAtCubesObjectiveSystem.h"

#include "battle/raid/tutorial/TutorialObjects.h"
#include "battle/rules/character/AimingState.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "core/events/EventBus.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;

namespace {

constexpr float kLookingDistance = 4;  // metres
// Only usable bodies can be hit, so anything in another category neither blocks the view nor
// counts as seen.
constexpr engine::CollisionFilter kLookRay{.belongsTo = CollisionCategory::kQueries,
                                           .collidesWith = CollisionCategory::kUsable};

}  // namespace

void PlayerLookedAtCubesInTutorialEventArgs::Describe(engine::TypeBuilder<PlayerLookedAtCubesInTutorialEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void TutorialLookAtCubesObjectiveSystem::Describe(engine::TypeBuilder<TutorialLookAtCubesObjectiveSystem>& t) {
  t.Base<engine::System>();
}
void TutorialLookAtCubesObjectiveSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).ByHand();
}

void TutorialLookAtCubesObjectiveSystem::InitializeFrom(core::IEventPublisher& eventPublisher, Entity playerEntity) {
  _eventPublisher = &eventPublisher;
  _playerEntity = playerEntity;
}

void TutorialLookAtCubesObjectiveSystem::OnCreate() {
  // Waits for the companion link, since hiding needs the companion; the tag ensures that a cube is
  // hidden only once.
  _newCubes = NewQuery().All<TutorialCubeForLookingAt, HybridCompanionLink>().None<StartHandledTag>();
  _activationEvents = NewQuery().All<ActivateNextCubeEvent>();
  _inactiveCubesQuery = NewQuery().All<TutorialCubeForLookingAt>().None<ActiveCubeTag>();
  _litCubes = NewQuery().All<TutorialCubeForLookingAt, ActiveCubeTag>().None<CubeLookingProcess>();
  _cubesLookedAt = NewQuery().All<TutorialCubeForLookingAt, ActiveCubeTag, CubeLookingProcess>();
}

void TutorialLookAtCubesObjectiveSystem::OnUpdate() {
  HideNewCubes();
  LightNextCube();
  const auto* aiming = GetWorld().Get<AimingState>(_playerEntity);
  // Without an aiming state the looking time neither advances nor restarts.
  if (!aiming) return;
  const auto [start, end] = aiming->CalculateStartEndLookingPoints(kLookingDistance);
  engine::CollisionHit hit;
  if (GetWorld().Physics().Collisions().CastRay(start, end, kLookRay, hit)) {
    Look(hit.entity);
  } else {
    LookAway();
  }
}

void TutorialLookAtCubesObjectiveSystem::HideNewCubes() {
  Each(_newCubes, [this](Entity cube) {
    Commands().Add(cube, StartHandledTag());
    if (engine::SceneObject* companion = FindCompanion(GetWorld(), cube)) companion->SetActive(false);
    // Cube 0 starts the chain. It is lit through an event rather than here, so that it is first
    // hidden and tagged like the others.
    if (GetWorld().Get<TutorialCubeForLookingAt>(cube)->Id == 0)
      Commands().Add(Commands().Create(), ActivateNextCubeEvent());
  });
}

void TutorialLookAtCubesObjectiveSystem::LightNextCube() {
  Each(_activationEvents, [this](Entity event) {
    Commands().Destroy(event);
    Each(_inactiveCubesQuery, [this](Entity cube) {
      if (GetWorld().Get<TutorialCubeForLookingAt>(cube)->Id != _currentActiveCubeIndex) return;
      Commands().Add(cube, ActiveCubeTag());
      if (engine::SceneObject* companion = FindCompanion(GetWorld(), cube)) companion->SetActive(true);
    });
  });
}

void TutorialLookAtCubesObjectiveSystem::Look(Entity seen) {
  // The process is only recorded here, so the query below finds it in a later update, with its
  // timer at 0.
  if (_litCubes.Contains(seen)) Commands().Add(seen, CubeLookingProcess());
  Each(_cubesLookedAt, [this](Entity cube) {
    float& timer = GetWorld().Get<CubeLookingProcess>(cube)->LookingTimer;
    timer += GetWorld().Time().delta;
    // With updates of 0.125 seconds, the fourth one that counts reaches 0.5 and completes the
    // cube.
    if (timer < LookingTime) return;
    // The companion is a separate scene object, so it is destroyed in addition to the entity.
    engine::Destroy(FindCompanion(GetWorld(), cube));
    Commands().Destroy(cube);
    // Must precede the increment, so that the event carries the index of the finished cube.
    _eventPublisher->Publish(PlayerLookedAtCubesInTutorialEventArgs(_currentActiveCubeIndex));
    // After the last cube no activation event follows, which ends the chain.
    if (_currentActiveCubeIndex >= kFinalCubeIndex) return;
    ++_currentActiveCubeIndex;
    Commands().Add(Commands().Create(), ActivateNextCubeEvent());
  });
}

void TutorialLookAtCubesObjectiveSystem::LookAway() {
  // Removing the component discards its timer. The cube keeps ActiveCubeTag, so it matches
  // _litCubes again and the next look starts from 0.
  Each(_cubesLookedAt, [this](Entity cube) { Commands().Remove<CubeLookingProcess>(cube); });
}

}  // namespace battle
