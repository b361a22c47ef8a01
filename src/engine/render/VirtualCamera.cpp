/*
 * Chooses a virtual camera for each brain, blends between views, adds shakes and moves carts along
 * curved paths. Enabled virtual cameras and brains register in RenderLists. CameraBrain::Advance
 * picks one from there, lets ChangeTo start a blend when the choice differs, and writes the
 * resulting pose and lens to its object and camera. Impulse sources add to a list of shakes shared
 * by all brains, which Advance reads last. DollyCart measures its path with Length and gets its
 * pose from At; both walk the same small steps along the curve.
 */
#include "engine/render/VirtualCamera.h"

#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderLists.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

CameraView Blend(const CameraView& from, const CameraView& to, float part) {
  return {{Lerp(from.pose.position, to.pose.position, part), Slerp(from.pose.rotation, to.pose.rotation, part)},
          {Lerp(from.lens.fieldOfView, to.lens.fieldOfView, part), Lerp(from.lens.far, to.lens.far, part)}};
}

struct Shake {
  double start;  // FrameClock::Time
  Vec3 position;
  float range;
  float force;
  float duration;
  float frequency;
};
// Shared by all brains. The entries are copies, so a shake goes on when its source moves or
// disappears.
std::vector<Shake> shakes;

// Returns how far the strongest shake moves a camera at the position.
Vec3 ShakeOffset(Vec3 camera) {
  const double now = FrameClock::Get().Time();
  // Also drops shakes that start later than now, which can only happen when the clock has gone
  // back.
  std::erase_if(shakes, [&](const Shake& shake) { return now < shake.start || now >= shake.start + shake.duration; });
  Vec3 offset;
  float strongest = 0;
  for (const Shake& shake : shakes) {
    const auto time = static_cast<float>(now - shake.start);
    const float left = 1 - time / shake.duration, turn = time * shake.frequency * 2 * static_cast<float>(M_PI);
    const float nearness = shake.range > 0 ? 1 - Distance(camera, shake.position) / shake.range : 1;
    // Fades with the square of the remaining time: a force of 0.15 with half the duration left
    // gives 0.0375, and at half the range 0.01875. Beyond the range the nearness is negative, so
    // the test below skips the shake.
    const float force = shake.force * left * left * nearness;
    if (force <= strongest) continue;
    strongest = force;
    // Three rates that don't match, so that the shake follows no regular path.
    offset = Vec3{std::sin(turn), std::cos(turn * 1.31f), std::sin(turn * 0.73f) * 0.5f} * force;
  }
  return offset;
}

}  // namespace

void Lens::Describe(TypeBuilder<Lens>& t) {
  t.Field("fieldOfView", &Lens::fieldOfView);
  t.Field("far", &Lens::far);
}

// --- Virtual cameras

void VirtualCameraBase::Describe(TypeBuilder<VirtualCameraBase>& t) {
  t.Base<Component>();
  t.Field("priority", &VirtualCameraBase::_priority);
  t.Field("follow", &VirtualCameraBase::_follow);
  t.Field("lookAt", &VirtualCameraBase::_lookAt);
}

Transform* VirtualCameraBase::Follow() const {
  return _follow.Get();
}
Transform* VirtualCameraBase::LookAt() const {
  return _lookAt.Get();
}

// The position is settled first, because the direction to the LookAt target starts from it. A
// target at exactly that position gives no direction, and the object's own rotation remains.
Pose VirtualCameraBase::OwnPose() const {
  Pose pose = GetTransform().WorldPose();
  if (const Transform* follow = _follow.Get()) pose.position = follow->Position();
  if (const Transform* lookAt = _lookAt.Get())
    if (const Vec3 way = lookAt->Position() - pose.position; LengthSquared(way) > 0)
      pose.rotation = Quat::LookRotation(way);
  return pose;
}

void VirtualCameraBase::OnEnable() {
  // The order in this list matters: for equal priorities, Advance takes the later entry.
  RenderLists::Get().virtualCameras.push_back(this);
}
void VirtualCameraBase::OnDisable() {
  std::erase(RenderLists::Get().virtualCameras, this);
}

void VirtualCamera::Describe(TypeBuilder<VirtualCamera>& t) {
  t.Base<VirtualCameraBase>();
  t.Field("lens", &VirtualCamera::_lens);
}

// --- Blends

void CameraBlend::Describe(TypeBuilder<CameraBlend>& t) {
  t.Field("from", &CameraBlend::from);
  t.Field("to", &CameraBlend::to);
  t.Field("time", &CameraBlend::time);
  t.Field("curve", &CameraBlend::curve);
}

void CameraBlends::Describe(TypeBuilder<CameraBlends>& t) {
  t.Base<SettingsAsset>();
  t.Field("blends", &CameraBlends::_blends);
}

const CameraBlend* CameraBlends::Find(std::string_view from, std::string_view to) const {
  const CameraBlend* best = nullptr;
  int bestMatch = -1;
  for (const CameraBlend& blend : _blends) {
    if ((!blend.from.empty() && blend.from != from) || (!blend.to.empty() && blend.to != to)) continue;
    // Ranks the matches: 0 for any cameras, 1 for a given start, 2 for a given target, 3 for both.
    // A given target thus beats a given start, and of equal ranks the earlier entry wins.
    const int match = !blend.from.empty() + 2 * !blend.to.empty();
    if (match <= bestMatch) continue;
    best = &blend;
    bestMatch = match;
  }
  return best;
}

// --- CameraBrain

void CameraBrain::Describe(TypeBuilder<CameraBrain>& t) {
  t.Base<Component>().Mark(Requires::kSiblings, {&Camera::StaticType()});
  t.Field("defaultBlend", &CameraBrain::_defaultBlend);
  t.Field("customBlends", &CameraBrain::_customBlends);
}

CameraBrain* CameraBrain::Main() {
  const std::vector<CameraBrain*>& brains = RenderLists::Get().brains;
  return brains.empty() ? nullptr : brains[0];
}

void CameraBrain::OnEnable() {
  RenderLists::Get().brains.push_back(this);
  // Forgetting the camera makes the next Advance cut to its choice instead of blending from an old
  // view.
  _live = nullptr;
  _blendLeft = 0;
}
void CameraBrain::OnDisable() {
  std::erase(RenderLists::Get().brains, this);
}

// Relies on the values of the previous frame, so Advance calls it before it replaces _view.
void CameraBrain::ChangeTo(const VirtualCamera& camera) {
  const VirtualCamera* before = _live.Get();
  // During a blend, the new one starts at the frozen mixture last shown, since no single camera
  // has that view. Otherwise the former camera is kept, so that its movement continues during the
  // blend.
  _from = _blendLeft > 0 ? nullptr : before;
  _fromView = _view;
  const bool isFirst = _live == Ref<const VirtualCamera>();
  const CameraBlend* custom =
      _customBlends ? _customBlends->Find(before ? before->Object().Name() : "", camera.Object().Name()) : nullptr;
  // A copy, so that later changes of the settings don't alter the duration of a running blend.
  _blend = custom ? *custom : _defaultBlend;
  _blendLeft = isFirst ? 0 : _blend.time;
  _live = &camera;
}

void CameraBrain::Advance(float seconds) {
  const VirtualCameraBase* best = nullptr;
  for (const VirtualCameraBase* each : RenderLists::Get().virtualCameras) {
    // The search starts at the parent, so that a camera which chooses among others doesn't exclude
    // itself.
    const auto* above = each->Parent() ? each->Parent()->FindAbove<VirtualCameraBase>() : nullptr;
    const bool isChosenByAnother = above && above->HasChildren();
    if (!isChosenByAnother && (!best || each->Priority() >= best->Priority())) best = each;
  }
  const VirtualCamera* camera = best ? best->Live() : nullptr;
  // With nothing to show, the camera keeps its last pose and lens, and a running blend pauses.
  if (!camera) return;
  if (_live.Get() != camera) {
    // The time isn't reduced in this frame, so a blend begins exactly at the old view.
    ChangeTo(*camera);
  } else {
    _blendLeft = std::max(_blendLeft - seconds, 0.0f);
  }

  _view = camera->View();
  if (_blendLeft > 0) {
    // Refreshes the start while its camera exists. After that, the last view stored here serves as
    // the start.
    if (const VirtualCamera* from = _from.Get()) _fromView = from->View();
    // The remaining time is positive here and began as _blend.time, so the divisor isn't zero.
    // With 0.75 of 1 second left, time is 0.25 and the smooth default gives 0.15625.
    const float time = 1 - _blendLeft / _blend.time;
    _view = Blend(_fromView, _view, _blend.curve ? _blend.curve->Evaluate(time) : time * time * (3 - 2 * time));
  }
  // The shake goes only into the transform, not into _view. Otherwise a blend that starts at _view
  // would keep the offset of one moment.
  const Vec3 offset = ShakeOffset(_view.pose.position);
  GetTransform().SetPose(_view.pose.position + Rotate(_view.pose.rotation, offset), _view.pose.rotation);
  if (auto* shown = Find<Camera>()) {
    shown->SetFieldOfView(_view.lens.fieldOfView);
    shown->SetFar(_view.lens.far);
  }
}

// --- Shakes

void ImpulseSource::Describe(TypeBuilder<ImpulseSource>& t) {
  t.Base<Component>();
  t.Field("force", &ImpulseSource::_force);
  t.Field("duration", &ImpulseSource::_duration);
  t.Field("frequency", &ImpulseSource::_frequency);
  t.Field("range", &ImpulseSource::_range);
  t.Method("Generate", &ImpulseSource::Generate);
}

void ImpulseSource::Generate() {
  // ShakeOffset divides by the duration, so a shake without one must not enter the list.
  if (_duration > 0 && !Object().IsHeadless())
    shakes.push_back({FrameClock::Get().Time(), GetTransform().Position(), _range, _force, _duration, _frequency});
}

// --- Dollies

void DollyPath::Describe(TypeBuilder<DollyPath>& t) {
  t.Base<Component>();
  t.Field("points", &DollyPath::_points);
  t.Field("isLoop", &DollyPath::_isLoop);
}

// Needs at least one point; Length and At don't call it for an empty path.
Vec3 DollyPath::Point(float place) const {
  const auto count = static_cast<int>(_points.size());
  const auto point = [&](int i) {
    // A loop wraps around, also for negative indices: of 4 points, -1 gives (-1 + 4) % 4 = 3. An
    // open path repeats its end points.
    return _points[static_cast<size_t>(_isLoop ? (i % count + count) % count : std::clamp(i, 0, count - 1))];
  };
  const int i = static_cast<int>(std::floor(place));
  const float t = place - static_cast<float>(i);
  // The curve runs from b to c, with a and d shaping its slopes. A place of 1.5 lies halfway in t
  // between points 1 and 2.
  const Vec3 a = point(i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
  // A curve through all points, with the slope at each point leading from neighbour to neighbour.
  return b + ((c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

namespace {

// Length and At must use the same steps, or a cart's end position wouldn't match the end of the
// path.
constexpr int kStepsPerPoint = 16;

}  // namespace

float DollyPath::Length() const {
  // A loop has one more piece, from the last point back to the first: 4 points make 64 steps, or
  // 48 on an open path.
  const auto last = static_cast<int>(_points.size()) - (_isLoop ? 0 : 1);
  float length = 0;
  for (int i = 0; i < last * kStepsPerPoint; ++i)
    length +=
        Distance(Point(static_cast<float>(i) / kStepsPerPoint), Point(static_cast<float>(i + 1) / kStepsPerPoint));
  return length;
}

// Walks along the curve and uses up the distance step by step. With steps of 0.5, a distance of
// 1.2 ends 0.4 of the way through the third. Negative distances give the start, and those beyond
// the path its end.
Pose DollyPath::At(float distance) const {
  if (_points.empty()) return GetTransform().WorldPose();
  const auto last = static_cast<int>(_points.size()) - (_isLoop ? 0 : 1);
  Vec3 position = _points[0], way;
  for (int i = 0; i < last * kStepsPerPoint; ++i) {
    const Vec3 next = Point(static_cast<float>(i + 1) / kStepsPerPoint);
    const float step = engine::Distance(position, next);
    // Steps without length, as between equal points, keep the last direction.
    if (step > 0) way = next - position;
    if (step > distance) {
      position = Lerp(position, next, step > 0 ? std::max(distance, 0.0f) / step : 0);
      break;
    }
    distance -= step;
    position = next;
  }
  const Transform& transform = GetTransform();
  // The walk is in the object's space; only its result is converted to world space.
  return {transform.ToWorld(position), Quat::LookRotation(transform.DirectionToWorld(way))};
}

void DollyCart::Describe(TypeBuilder<DollyCart>& t) {
  t.Base<Component>().Mark(Steps::kUpdate);
  t.Field("path", &DollyCart::_path);
  t.Field("position", &DollyCart::_position);
  t.Field("speed", &DollyCart::_speed);
}

void DollyCart::SetPosition(float metres) {
  // Stored as given, even without a path; OnUpdate is what wraps or limits the position.
  _position = metres;
  if (const DollyPath* path = _path.Get()) GetTransform().SetPose(path->At(metres));
}

void DollyCart::OnUpdate() {
  const DollyPath* path = _path.Get();
  if (!path) return;
  const float length = path->Length(), next = _position + _speed * FrameClock::Get().Delta();
  // Keeps the position on the path. On a loop of length 10, 10.5 becomes 0.5 and -0.5 becomes 9.5;
  // on an open path the cart stops at the ends. A loop without length takes the second case, which
  // avoids dividing by zero.
  SetPosition(path->IsLoop() && length > 0 ? next - std::floor(next / length) * length
                                           : std::clamp(next, 0.0f, length));
}

}  // namespace engine
