/*
 * Keeps enabled cameras in the shared render lists, converts points between world, viewport and
 * pixels, and draws a camera with its overlays. A camera looks along its own z axis. Viewport
 * positions run from 0 to 1 across the picture, and their z is the depth in metres along that
 * axis, which the conversions need to find the way back. Screen positions are the same, multiplied
 * by the pixel size of the target or the screen.
 */
#include "engine/render/Camera.h"

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/render/IRenderer.h"
#include "engine/render/PictureBuilder.h"
#include "engine/render/RenderLists.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Describe(TypeBuilder<CameraClear>& t) {
  t.Value("Sky", CameraClear::Sky).Value("Color", CameraClear::Color).Value("Nothing", CameraClear::Nothing);
}
void Describe(TypeBuilder<CameraKind>& t) {
  t.Value("Base", CameraKind::Base).Value("Overlay", CameraKind::Overlay);
}

void Camera::Describe(TypeBuilder<Camera>& t) {
  t.Base<Component>();
  t.Field("near", &Camera::_near);
  t.Field("far", &Camera::_far);
  t.Field("fieldOfView", &Camera::_fieldOfView);
  t.Field("cullingMask", &Camera::_cullingMask);
  t.Field("layerDistances", &Camera::_layerDistances);
  t.Field("clear", &Camera::_clear);
  t.Field("clearColor", &Camera::_clearColor);
  t.Field("ambient", &Camera::_ambient);
  t.Field("target", &Camera::_target);
  t.Field("renderScale", &Camera::_renderScale);
  t.Field("kind", &Camera::_kind);
  t.Field("stack", &Camera::_stack);
}

Camera* Camera::Main() {
  // Disabled cameras aren't in the list and can't be found; of several with the tag, the first in
  // the list is taken.
  for (Camera* camera : RenderLists::Get().cameras)
    if (camera->Object().Tag() == "MainCamera") return camera;
  return nullptr;
}

void Camera::OnEnable() {
  RenderLists::Get().cameras.push_back(this);
}
void Camera::OnDisable() {
  std::erase(RenderLists::Get().cameras, this);
}

std::array<float, 32> Camera::LayerDistances() const {
  std::array<float, 32> distances{};
  // The stored list can have any length: missing layers get 0, and entries beyond the 32nd are
  // ignored.
  std::copy_n(_layerDistances.begin(), std::min(_layerDistances.size(), distances.size()), distances.begin());
  return distances;
}
void Camera::SetLayerDistances(const std::array<float, 32>& distances) {
  _layerDistances.assign(distances.begin(), distances.end());
}

int Camera::PixelWidth() const {
  return _target ? _target->Width() : IRenderer::Current().ScreenWidth();
}
int Camera::PixelHeight() const {
  return _target ? _target->Height() : IRenderer::Current().ScreenHeight();
}

Mat4 Camera::ViewMatrix() const {
  const Pose pose = GetTransform().WorldPose();
  const Quat turn = Inverse(pose.rotation);
  // The inverse of the camera's pose. A point p must become turn * (p - position), so the negated
  // position has to be rotated as well. Scale plays no part.
  return ToMatrix(Rotate(turn, -pose.position), turn);
}

// The field of view is the full vertical angle in degrees; dividing by 360 halves it on the way to
// radians, so 90 gives a scale of 1. The 1 in the third column copies z to w. After the division
// by w, depth is -1 at `near` and 1 at `far`, which therefore must differ.
Mat4 Camera::Projection(float fieldOfView, float aspect, float near, float far) {
  const float scale = 1 / std::tan(fieldOfView * static_cast<float>(M_PI) / 360);
  Mat4 m;
  m.columns[0] = {scale / aspect, 0, 0, 0};
  m.columns[1] = {0, scale, 0, 0};
  m.columns[2] = {0, 0, (far + near) / (far - near), 1};
  m.columns[3] = {0, 0, -2 * far * near / (far - near), 0};
  return m;
}

Mat4 Camera::ProjectionMatrix() const {
  return Projection(_fieldOfView, Aspect(), _near, _far);
}

// Returns half the height of the picture one metre ahead.
static float Slope(const Camera& camera) {
  return std::tan(camera.FieldOfView() * static_cast<float>(M_PI) / 360);
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
  const Vec3 local = TransformPoint(ViewMatrix(), point);
  // Behind the camera the picture is mirrored. A point in the camera's plane has no place in it, and counts as a little
  // ahead.
  const float height = 2 * Slope(*this) * (local.z == 0 ? 1e-6f : local.z);
  // With a field of view of 90 degrees, the picture is 4 m high at a depth of 2 m, so a point 1 m
  // above the axis gets y = 0.5 + 1 / 4 = 0.75.
  return {0.5f + local.x / (height * Aspect()), 0.5f + local.y / height, local.z};
}

// Undoes WorldToViewport. With z = 0 the height is 0, and every point ends up at the camera's
// position.
Vec3 Camera::ViewportToWorld(Vec3 point) const {
  const float height = 2 * Slope(*this) * point.z;
  const Vec3 local = {(point.x - 0.5f) * height * Aspect(), (point.y - 0.5f) * height, point.z};
  return TransformPoint(GetTransform().WorldPose(), local);
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  const Vec3 at = WorldToViewport(point);
  return {at.x * static_cast<float>(PixelWidth()), at.y * static_cast<float>(PixelHeight()), at.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
  return ViewportToWorld(
      {point.x / static_cast<float>(PixelWidth()), point.y / static_cast<float>(PixelHeight()), point.z});
}

Ray Camera::ScreenPointToRay(Vec2 point) const {
  // The ray starts on the near plane, not in the camera. With `near` at 0 both points would
  // coincide and leave no direction.
  const Vec3 start = ScreenToWorld({point.x, point.y, _near});
  return {start, Normalize(start - GetTransform().Position())};
}

void Camera::Render() {
  IRenderer& renderer = IRenderer::Current();
  if (!renderer.IsDrawing()) return;
  std::vector<Camera*> cameras = {this};
  // Only a base camera brings its stack along, and the overlays' own stacks aren't followed. The
  // list is complete before any handler runs, so an overlay that a handler disables is still drawn
  // this time.
  if (_kind == CameraKind::Base)
    for (const Ref<Camera>& overlay : _stack)
      if (Camera* camera = overlay.Get(); camera && camera->IsActiveAndEnabled() && camera != this)
        cameras.push_back(camera);

  // Shared by all calls, so Render can't run on two threads at once.
  static CameraPicture picture;  // kept for its memory
  for (Camera* camera : cameras) {
    // Raised before the picture is built, so that changes a handler makes to the camera still show
    // in it.
    BeforeCamera().Raise(*camera);
    PictureBuilder(*camera, picture).Build();
    // With two overlays, the base camera is first and the second overlay last; a camera drawn
    // alone is both.
    picture.isFirst = camera == this;
    picture.isLast = camera == cameras.back();
    if (!picture.isFirst) {
      // Overlays go into this camera's target at its scale, whatever their own settings are. Set
      // after Build, to replace the values for the overlay itself.
      picture.target = _target.Get();
      picture.renderScale = _renderScale * renderer.Quality().renderScale;
    }
    renderer.Draw(picture);
    AfterCamera().Raise(*camera);
  }
}

HandlerList<Camera&>& BeforeCamera() {
  static HandlerList<Camera&> handlers;
  return handlers;
}
HandlerList<Camera&>& AfterCamera() {
  static HandlerList<Camera&> handlers;
  return handlers;
}

}  // namespace engine
