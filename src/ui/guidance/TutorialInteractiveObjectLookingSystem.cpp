/*
 * Decides on each update whether the player needs an arrow to the left or right to find the
 * highlighted way. The update hides both arrows, takes the corners from the highlight system and
 * compares the directions to them with the character's forward direction. If none is in view, it
 * calls ShowPointer, which picks the side. The flag _enabled carries over between updates, so an
 * arrow that was started by a rebuilt way stays until a corner is seen or the target is near.
 */
#include "ui/guidance/TutorialInteractiveObjectLookingSystem.h"

#include <algorithm>
#include <cmath>

#include "battle/raid/tutorial/TutorialObjects.h"
#include "battle/rules/session/BattleSession.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Error.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"
#include "ui/guidance/HighlightWaypointUpdateSystem.h"
#include "ui/guidance/WaypointDirectionHintsController.h"

namespace ui {

using engine::Entity;
using engine::Vec3;

namespace {

core::ConfigVar* _turnArrowAngleThreshold;     // degrees to either side of where the character looks
core::ConfigVar* _turnArrowDistanceThreshold;  // metres

// Returns the horizontal part of the direction to a point. It is shorter for points that are higher or lower.
Vec3 DirectionTo(Vec3 from, Vec3 to) {
  // The vector is normalized before its height is dropped. An offset of (3, 4, 0) becomes (0.6,
  // 0.8, 0) and then (0.6, 0, 0), so a steep point passes the angle test less easily.
  const Vec3 direction = engine::NormalizeOrZero(to - from);
  return {direction.x, 0, direction.z};
}

}  // namespace

void TutorialInteractiveObjectLookingSystem::Describe(engine::TypeBuilder<TutorialInteractiveObjectLookingSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void TutorialInteractiveObjectLookingSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("CharacterLookingAtUpdateSystem").On(engine::WorldKind::Client);
  p.Requires<net::GlobalGameTime>();
}

void TutorialInteractiveObjectLookingSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  // OnUpdate reads both variables through these pointers, so they have to be registered before it
  // gets that far.
  vars.RegisterConfigVar(_turnArrowAngleThreshold,
                         {"tutorial.turn_arrow_angle_threshold", "60.0",
                          "Define angle at which waypoint direction arrow hint will be displayed"});
  vars.RegisterConfigVar(_turnArrowDistanceThreshold,
                         {"tutorial.turn_arrow_distance_threshold", "3",
                          "Define distance at which waypoint direction arrow hint will be displayed"});
}

void TutorialInteractiveObjectLookingSystem::InitializeFrom(const battle::BattleSession& battleSession,
                                                            WaypointDirectionHintsController& directionHints) {
  // Both objects are kept as pointers and have to outlive their use here. OnUpdate checks just the
  // session, since the two are set together.
  _battleSession = &battleSession;
  _directionHints = &directionHints;
}

void TutorialInteractiveObjectLookingSystem::OnCreate() {
  SystemBaseWithCommandBuffer::OnCreate();
  _waypointHighlightUpdateSystem = GetWorld().Find<HighlightWaypointUpdateSystem>();
}

void TutorialInteractiveObjectLookingSystem::OnUpdate() {
  if (!_battleSession || !_waypointHighlightUpdateSystem) return;
  // Comes before the other returns, so the arrows stay hidden on each of them. An arrow that
  // should remain is set again in the same update.
  _directionHints->HideAllLookingPointers();
  const Entity character = _battleSession->GetPlayerEntity(_battleSession->GetLocalPlayerId());
  const auto* highlight = _waypointHighlightUpdateSystem->GetActiveWaypointHighlight();
  if (!GetWorld().Has<engine::Position>(character) || !highlight || highlight->Corners.size() < 2) return;

  const std::vector<Vec3>& corners = highlight->Corners;
  _lastWaypointValidPoint = corners[1];
  // Only a way of one straight piece can count as near. With three corners or more the way still
  // bends, and the angle test decides even at a short distance.
  if (corners.size() == 2 && engine::Distance(corners[0], corners[1]) < _turnArrowDistanceThreshold->FloatValue()) {
    _enabled = false;
    return;
  }
  const engine::Pose pose = engine::PoseOf(GetWorld(), character);
  const Vec3 forward = engine::ForwardOf(pose.rotation);
  // Converts degrees to radians. The default of 60 gives a cosine of about 0.5, and a larger dot
  // product means a smaller angle.
  const float cosThreshold = std::cos(_turnArrowAngleThreshold->FloatValue() * 0.017453292f);
  // The first corner is left out, as the way starts there. One later corner within the angle is
  // enough.
  const bool seesWay = std::any_of(corners.begin() + 1, corners.end(), [&](Vec3 corner) {
    return Dot(DirectionTo(pose.position, corner), forward) > cosThreshold;
  });
  const uint32_t tick = GetWorld().Single<net::GlobalGameTime>()->Time.Tick;
  if (seesWay) {
    _enabled = false;
  } else if (_enabled || tick - 1 <= highlight->RebuildLastTick) {
    _enabled = true;
    ShowPointer(pose);
  }
}

void TutorialInteractiveObjectLookingSystem::ShowPointer(const engine::Pose& character) {
  const Vec3 way = DirectionTo(character.position, _lastWaypointValidPoint);
  const Vec3 forward = engine::ForwardOf(character.rotation);
  // The sign of the cross product on the ground gives the side. Facing +z, a point towards -x
  // gives 0 * 0 - (-1) * 1 = 1, so left, and one towards +x gives -1, so right. Zero, as for a
  // point straight behind, goes right.
  if (way.z * forward.x - way.x * forward.z > 0) {
    _directionHints->SetLeftLookingPointerVisible(true);
  } else {
    _directionHints->SetRightLookingPointerVisible(true);
  }
}

void TutorialInteractiveObjectLookingSystem::DestroyPistolBlockingShape() {
  const engine::EntityQuery shapes = NewQuery().All<battle::PistolBlockingShapeTag>();
  // Checked before the command is recorded, so nothing is destroyed when there are no shapes or
  // several.
  if (shapes.Count() != 1) throw engine::InvalidOperation("The map has to have one shape that blocks the pistol");
  Commands().Destroy(shapes.First());
}

}  // namespace ui
