/*
 * Turns the ladders placed in a scene into Ladder components, in two steps. The ladder's own
 * conversion reads its marker points and adds the component with both ends, still without zones.
 * Each permission zone then looks up that component through its reference and enters its own
 * entity at the end it was set to. The second step therefore needs the first to be done.
 */
#include "battle/rules/locomotion/LadderAuthoring.h"

#include "battle/rules/zones/TriggerZoneAuthoring.h"
#include "engine/bridge/Conversion.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("LadderAuthoring");

engine::Pose PoseOf(const engine::Ref<const engine::Transform>& point) {
  // A point that isn't set gives the default pose without an error.
  return point ? point->WorldPose() : engine::Pose();
}

}  // namespace

void Describe(engine::TypeBuilder<LadderZone>& t) {
  t.Value("Bottom", LadderZone::Bottom).Value("Upper", LadderZone::Upper);
}

void LadderAuthoring::Describe(engine::TypeBuilder<LadderAuthoring>& t) {
  t.Base<Component>();
  // The names are written out apart from the members, so renaming a member leaves the described
  // name as it was.
  t.Field("_bottomAnimStartPoint", &LadderAuthoring::_bottomAnimStartPoint);
  t.Field("_bottomAttachPoint", &LadderAuthoring::_bottomAttachPoint);
  t.Field("_bottomDetachPoint", &LadderAuthoring::_bottomDetachPoint);
  t.Field("_bottomFinishPoint", &LadderAuthoring::_bottomFinishPoint);
  t.Field("_upperAnimStartPoint", &LadderAuthoring::_upperAnimStartPoint);
  t.Field("_upperAttachPoint", &LadderAuthoring::_upperAttachPoint);
  t.Field("_upperDetachPoint", &LadderAuthoring::_upperDetachPoint);
  t.Field("_upperFinishPoint", &LadderAuthoring::_upperFinishPoint);
}

void LadderAuthoring::Convert(engine::ConvertContext& context) {
  const auto endOf = [](const Point& animStart, const Point& attach, const Point& detach, const Point& finish) {
    // Of the finish point only the height counts; its place and rotation are dropped.
    // AttachPermissionZone stays empty until the zone is converted.
    return Ladder::End{.AnimStartPoint = PoseOf(animStart),
                       .AttachPoint = PoseOf(attach),
                       .DetachPoint = PoseOf(detach),
                       .FinishZoneHeight = PoseOf(finish).position.y};
  };
  context.Add(Ladder{endOf(_bottomAnimStartPoint, _bottomAttachPoint, _bottomDetachPoint, _bottomFinishPoint),
                     endOf(_upperAnimStartPoint, _upperAttachPoint, _upperDetachPoint, _upperFinishPoint)});
}

void LadderAttachPermissionZoneAuthoring::Describe(engine::TypeBuilder<LadderAttachPermissionZoneAuthoring>& t) {
  // The object needs a TriggerZoneAuthoring beside this component, because climbers are later
  // looked for in that trigger zone.
  t.Base<Component>().Mark(engine::Requires::kSiblings, {&TriggerZoneAuthoring::StaticType()});
  t.Field("_ladderZone", &LadderAttachPermissionZoneAuthoring::_ladderZone);
  t.Field("_ladder", &LadderAttachPermissionZoneAuthoring::_ladder);
}

// Scene objects are converted before their children, so the ladder's entity exists already.
void LadderAttachPermissionZoneAuthoring::Convert(engine::ConvertContext& context) {
  // Without a reference the entity is a default one, so that a forgotten ladder ends in the same
  // error as an object that has no Ladder.
  const engine::Entity entity = _ladder ? context.EntityOf(&_ladder->Object()) : engine::Entity();
  auto* ladder = context.World().Get<Ladder>(entity);
  // Writes straight into the ladder's component. If two zones name the same end, the one converted
  // last replaces the other.
  if (!ladder) return kLog.Error("The zone {Name} has no ladder", context.Object().Name());
  (_ladderZone == LadderZone::Upper ? ladder->Upper : ladder->Bottom).AttachPermissionZone = context.Target();
}

}  // namespace battle
