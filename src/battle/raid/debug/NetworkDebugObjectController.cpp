/*
 * Shows one marker by switching between child objects that are all prepared in advance. SetView
 * colours the chosen child, fits it to the scale, and then makes it the only active one. What the
 * scale means depends on the view: a size for plain shapes, two angles and a distance for a sight,
 * a phase and its progress for an alert. The sight's mesh is kept between calls and rebuilt only
 * when its values change.
 */
#include "battle/raid/debug/NetworkDebugObjectController.h"

#include <array>
#include <cmath>

#include "engine/base/Numeric.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderers.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"

namespace battle {

using engine::Vec3;

namespace {

constexpr float kDegreesToRadians = 0.017453292f;

// Accepts null, so a prefab that lacks a part still shows its other parts.
void SetColor(engine::Renderer* renderer, const engine::Color& color) {
  if (renderer) renderer->GetMaterial().SetColor(engine::PropertyId("_Color"), color);
}

void Activate(engine::SceneObject* object, bool active) {
  if (object) object->SetActive(active);
}

}  // namespace

void NetworkDebugObjectController::Describe(engine::TypeBuilder<NetworkDebugObjectController>& t) {
  t.Base<Component>();
  t.Field("_views", &NetworkDebugObjectController::_views);
  t.Field("_sightIndex", &NetworkDebugObjectController::_sightIndex);
  t.Field("_alertIndex", &NetworkDebugObjectController::_alertIndex);
  t.Field("_sightRenderer", &NetworkDebugObjectController::_sightRenderer);
  t.Field("_sightMaterial", &NetworkDebugObjectController::_sightMaterial);
  t.Field("_alert", &NetworkDebugObjectController::_alert);
  t.Field("_alertBackground", &NetworkDebugObjectController::_alertBackground);
  t.Field("_alertFill", &NetworkDebugObjectController::_alertFill);
  t.Field("_alertProgress", &NetworkDebugObjectController::_alertProgress);
  t.Field("_alertText", &NetworkDebugObjectController::_alertText);
  t.Field("_calmColor", &NetworkDebugObjectController::_calmColor);
  t.Field("_alertColor", &NetworkDebugObjectController::_alertColor);
  t.Field("_fightColor", &NetworkDebugObjectController::_fightColor);
  t.Field("_phaseNames", &NetworkDebugObjectController::_phaseNames);
}

void NetworkDebugObjectController::SetView(int32_t viewIndex, const engine::Color& color, Vec3 scale) {
  // An index outside the list leaves the last view showing, as nothing below runs.
  if (viewIndex < 0 || viewIndex >= static_cast<int32_t>(_views.size())) return;
  const engine::SceneObject* view = _views[static_cast<size_t>(viewIndex)].Get();
  if (view) SetColor(view->Find<engine::Renderer>(), color);
  if (viewIndex == _sightIndex) {
    TransformSightMesh(scale);
  } else if (viewIndex == _alertIndex) {
    SetAlert(scale.x, scale.y);
  } else {
    // Plain shapes scale the controller's own object, not the child, so the scale stays when the
    // view changes.
    GetTransform().SetLocalScale(scale);
  }
  // Visits each view, not just the previous one, so the result doesn't depend on what was active
  // before.
  for (size_t i = 0; i < _views.size(); ++i) Activate(_views[i].Get(), static_cast<int32_t>(i) == viewIndex);
}

// Fits the mesh to the field of view: a pyramid from the eye. `sight` has two angles (degrees) and the distance.
void NetworkDebugObjectController::TransformSightMesh(Vec3 sight) {
  engine::MeshRenderer* renderer = _sightRenderer.Get();
  // The test of _mesh is needed besides the comparison: before the first build, _sight holds no
  // real value, and a first sight equal to it would leave the renderer without a mesh.
  if (!renderer || (_mesh && sight == _sight)) return;
  if (!_mesh) {
    _mesh = std::make_shared<engine::Mesh>();
    // The renderer is given the same mesh that _mesh owns, so later rebuilds fill it in place
    // without assigning it again.
    renderer->SetMesh(engine::AssetRef<engine::Mesh>(_mesh));
    if (_sightMaterial) renderer->SetSharedMaterial(_sightMaterial);
  }
  _sight = sight;
  const float x = sight.z * std::sin(sight.x / 2 * kDegreesToRadians);
  const float y = sight.z * std::sin(sight.y / 2 * kDegreesToRadians);
  constexpr float kNear = 0.01f;
  // Corners 0 to 3 are the far rectangle at the sight's distance; 4 to 7 are a tiny square at the
  // eye, 0.02 wide. The indices below rely on this order.
  const std::array<Vec3, 8> corners = {{{x, -y, sight.z},
                                        {-x, -y, sight.z},
                                        {-x, y, sight.z},
                                        {x, y, sight.z},
                                        {kNear, -kNear, 0},
                                        {-kNear, -kNear, 0},
                                        {-kNear, kNear, 0},
                                        {kNear, kNear, 0}}};
  constexpr std::array<engine::Vec2, 8> kUvs = {{{1, 0}, {0, 0}, {0, 1}, {1, 1}, {0, 1}, {1, 1}, {1, 0}, {0, 0}}};
  std::vector<engine::MeshVertex> vertices;
  for (size_t i = 0; i < corners.size(); ++i) vertices.push_back({.position = corners[i], .uv = kUvs[i]});
  // Twelve triangles, two for each face, in this order: far, near, right, left, top, bottom.
  _mesh->Set(std::move(vertices), {1, 0, 2, 2, 0, 3, 4, 5, 6, 4, 6, 7, 0, 4, 3, 3, 4, 7,
                                   5, 1, 2, 5, 2, 6, 3, 7, 6, 3, 6, 2, 4, 0, 1, 4, 1, 5});
  _mesh->CalculateNormals();
}

void NetworkDebugObjectController::SetAlert(float phase, float progress) {
  // A plain shape may have left its size on this object, which would distort the alert.
  GetTransform().SetLocalScale(Vec3::One());
  // The background has the colour of the lower stage and the fill that of the higher one: calm and
  // alert up to phase 1, alert and fight above it.
  SetColor(_alertBackground.Get(), phase > 1 ? _alertColor : _calmColor);
  SetColor(_alertFill.Get(), phase > 1 ? _fightColor : _alertColor);
  if (engine::SceneObject* bar = _alertProgress.Get()) {
    bar->GetTransform().SetLocalScale({progress, 1, 1});
    Activate(bar, progress > 0.01f);
  }
  const engine::Camera* camera = engine::Camera::Main();
  engine::SceneObject* alert = _alert.Get();
  if (camera && alert) {
    Vec3 direction = alert->Position() - camera->Object().Position();
    // Without the height, the alert turns only about the vertical axis and stays upright when the
    // camera looks from above or below.
    direction.y = 0;
    alert->GetTransform().SetRotation(engine::Quat::LookRotation(engine::NormalizeOrZero(direction)));
  }
  engine::Label* text = _alertText.Get();
  // The fraction is dropped, so a phase of 1.7 takes the name at index 1. A phase without a name
  // leaves the label as it was.
  const int32_t place = engine::TruncToInt32(phase);
  if (!text || place < 0 || place >= std::ssize(_phaseNames)) return;
  text->SetText(_phaseNames[static_cast<size_t>(place)]);
  text->SetColor({1, 1, 1, 1});
  // The text is placed on the screen, not in the world.
  if (!camera || !alert) return;
  const Vec3 point = camera->WorldToScreen(alert->Position());
  // A point behind the camera also gets screen coordinates, so the label is shown only for a
  // positive depth.
  Activate(&text->Object(), point.z > 0);
  text->GetTransform().SetPosition({point.x, point.y, 0});
}

}  // namespace battle
