/*
 * Turns what one camera sees into a CameraPicture that a renderer can draw without looking at the
 * scene. Build sets up the view, chooses detail levels and lights, and then lets each visible
 * renderer add its items through AddMesh or AddTriangles. These calls work on shared state:
 * _bounds, _item, _renderer and the two visibility flags describe the object being collected and
 * must be set before it adds anything. Passes and shadow casters then refer to the items by ranges
 * in one common order list.
 */
#include "engine/render/PictureBuilder.h"

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasPicture.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Environment.h"
#include "engine/render/FrameDraws.h"
#include "engine/render/IRenderer.h"
#include "engine/render/Light.h"
#include "engine/render/RenderFeature.h"
#include "engine/render/RenderLists.h"
#include "engine/render/Renderer.h"
#include "engine/render/RendererGroup.h"
#include "engine/render/Ribbon.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

constexpr float kDebugLineWidth = 0.01f;
// The space into which shadowMatrix converts: what lies outside this box is not in the shadow map.
constexpr Aabb kShadowMap = {{-1, -1, -1}, {1, 1, 1}};

// The material of renderers that have none.
const Material& PlainGrey() {
  // Made at the first call and then shared, so items without a material also sort next to each
  // other.
  static const auto material = [] {
    auto made = std::make_unique<Material>("Lit");
    made->SetColor(PropertyId("_Color"), {0.65f, 0.66f, 0.68f, 1});
    return made;
  }();
  return *material;
}

float Strength(const Light& light) {
  const Color& color = light.GetColor();
  return light.Intensity() * (color.r + color.g + color.b);
}

}  // namespace

PictureBuilder::PictureBuilder(const Camera& camera, CameraPicture& picture)
    : _camera(camera), _picture(picture), _layerDistances(camera.LayerDistances()) {}

// The order of steps matters: culling needs the frustum from SetUpView and the shadow data from
// CollectLights, and passes can only sort items that have been collected.
void PictureBuilder::Build() {
  SetUpView();
  ChooseDetails();
  CollectLights();
  std::vector<const RenderFeature*> features;
  if (_camera.Kind() == CameraKind::Base)
    for (const RenderFeature* feature : RenderLists::Get().features)
      if (feature->IsActiveAndEnabled()) features.push_back(feature);
  // Must be known before CollectRenderers, since objects on these layers are collected even if the
  // camera's mask or frustum leaves them out.
  for (const RenderFeature* feature : features) _featureLayers.bits |= feature->Layers().bits;
  CollectRenderers();
  CollectFrameDraws();

  // The casters take the start of the order list; SortItems appends the passes' ranges behind
  // them.
  for (uint32_t i = 0; i < _picture.items.size(); ++i)
    if (_picture.items[i].isCaster) _picture.order.push_back(i);
  _picture.casters = {0, static_cast<uint32_t>(_picture.order.size())};

  AddPass(PassOrder::kOpaque, "Opaque", _camera.CullingMask(), Surfaces::Opaque);
  if (_picture.clearsColor && _camera.ClearMode() == CameraClear::Sky && Environment::Get().sky)
    _picture.passes.push_back(
        {.kind = PassKind::Sky, .order = PassOrder::kSky, .name = "Sky", .material = Environment::Get().sky.Get()});
  AddPass(PassOrder::kTransparent, "Transparent", _camera.CullingMask(), Surfaces::Transparent);
  for (const RenderFeature* feature : features) feature->AddPasses(*this);
  // Passes with the same number stay in the order in which they were added. Moving them is
  // harmless, because their item ranges point into a separate list.
  std::ranges::stable_sort(_picture.passes, {}, &PicturePass::order);
  CollectCanvases();
}

void PictureBuilder::SetUpView() {
  const Environment& environment = Environment::Get();
  CameraPicture& p = _picture;
  p.name = _camera.Object().Name();
  p.target = _camera.Target().Get();
  p.renderScale = _camera.RenderScale() * IRenderer::Current().Quality().renderScale;
  p.clearsColor = _camera.ClearMode() != CameraClear::Nothing && _camera.Kind() == CameraKind::Base;
  p.clearColor = _camera.ClearColor();
  p.view = {_camera.ViewMatrix(), _camera.ProjectionMatrix(), _camera.GetTransform().Position()};
  p.hasFog = environment.hasFog;
  p.fogColor = environment.fogColor;
  p.fogStart = environment.fogStart;
  p.fogEnd = environment.fogEnd;
  p.ambient = _camera.Ambient().value_or(environment.ambient);
  // 0 means no shadows; only SetUpShadows raises it, and the caster tests rely on that.
  p.shadowDistance = 0;
  p.lights.clear();
  p.items.clear();
  p.order.clear();
  p.casters = {};
  p.passes.clear();
  p.canvases.Clear();
  p.vertices.clear();
  p.indices.clear();
  p.bones.clear();
  _frustum.emplace(p.view.projection * p.view.view);
}

void PictureBuilder::ChooseDetails() {
  // The share of the picture's height that one metre fills at a distance of one metre; 360 instead
  // of 180 also halves the angle. With 60 degrees this is 0.866, so an object of 2 m at a distance
  // of 10 m fills about 0.17 of the height.
  const float perMetre = 1 / (2 * std::tan(_camera.FieldOfView() * static_cast<float>(M_PI) / 360));
  for (const DetailGroup* group : RenderLists::Get().detailGroups) {
    const Vec3 scale = group->GetTransform().Scale();
    const float size = group->Size() * std::max({scale.x, scale.y, scale.z});
    const float distance = std::max(Distance(group->GetTransform().Position(), _picture.view.position), 0.001f);
    group->Show(group->LevelFor(size / distance * perMetre * IRenderer::Current().Quality().detailBias));
  }
}

// --- Lights

void PictureBuilder::CollectLights() {
  std::vector<const Light*> lights;
  for (const Light* light : RenderLists::Get().lights)
    if (light->Intensity() > 0 && (light->Layers().bits & _camera.CullingMask().bits) && !light->Object().IsHeadless())
      lights.push_back(light);
  // Sorts the light that casts shadows first, then the other directional lights, then the nearest.
  std::ranges::stable_sort(lights, {}, [&](const Light* light) {
    const bool isDirectional = light->Kind() == LightKind::Directional;
    // False sorts before true, hence the negations. Among directional lights the negated strength
    // puts the strongest first.
    return std::tuple(
        !(isDirectional && light->CastsShadows()), !isDirectional,
        isDirectional ? -Strength(*light) : Distance(light->GetTransform().Position(), _picture.view.position));
  });
  // Items store light indices in a uint8_t. Cutting after the sort drops the lights that matter
  // least.
  if (lights.size() > UINT8_MAX) lights.resize(UINT8_MAX);

  for (const Light* light : lights) {
    const Color& color = light->GetColor();
    const Vec3 forward = light->GetTransform().Forward();
    PictureLight& made = _picture.lights.emplace_back();
    made.color = Vec3{color.r, color.g, color.b} * light->Intensity();
    made.indirect = light->Kind() == LightKind::Directional ? light->IndirectFactor() : 0;
    made.layers = light->Layers();
    made.direction = forward;
    if (light->Kind() == LightKind::Directional) {
      // The range stays 0, by which AddItem recognizes a light that reaches everything.
      made.position = -forward;
      continue;
    }
    made.position = light->GetTransform().Position();
    // A range of 0 would make this light count as directional.
    made.range = std::max(light->Range(), 0.001f);
    // Half the angle in radians: a spot angle of 60 degrees gives cos 30 = 0.866.
    if (light->Kind() == LightKind::Spot) made.coneCos = std::cos(light->SpotAngle() * static_cast<float>(M_PI) / 360);
  }
  if (!lights.empty() && lights[0]->Kind() == LightKind::Directional && lights[0]->CastsShadows())
    SetUpShadows(*lights[0]);
}

// The shadow map covers a ball around what the camera sees up to the shadow distance. It moves by whole pixels, or the
// shadows' edges would crawl.
void PictureBuilder::SetUpShadows(const Light& light) {
  const QualityLevel& quality = IRenderer::Current().Quality();
  if (!quality.hasShadows || quality.shadowDistance <= 0) return;
  constexpr float kBehind = 100;  // metres towards the light from where things still cast shadows into the picture
  const float distance = std::min(quality.shadowDistance, _camera.Far());
  const float slope = std::tan(_camera.FieldOfView() * static_cast<float>(M_PI) / 360);
  // How far the corners of the view are from its axis at the shadow distance.
  const float corner = distance * slope * std::sqrt(1 + _camera.Aspect() * _camera.Aspect());
  // Puts the ball's centre on the view axis, equally far from the camera and from the far corners,
  // but not beyond the shadow distance. With 60 degrees, aspect 1 and 50 m, `corner` is 40.8 and
  // `ahead` 41.7; the radius is rounded up to 42.
  const float ahead = std::min(distance, (distance * distance + corner * corner) / (2 * distance));
  const float radius = std::ceil(std::max(ahead, std::hypot(distance - ahead, corner)));

  // From world space into the light's space, where x and y lie in the map and z is the depth along
  // the light.
  const Quat turn = Inverse(light.GetTransform().Rotation());
  const float pixel = 2 * radius / static_cast<float>(quality.shadowResolution);
  Vec3 center = Rotate(turn, _picture.view.position + _camera.GetTransform().Forward() * ahead);
  // Snapping needs the light's space, where a pixel's sides follow x and y. Depth has no pixels
  // and stays exact.
  center = {std::floor(center.x / pixel) * pixel, std::floor(center.y / pixel) * pixel, center.z};
  const float nearest = center.z - radius - kBehind, depth = 2 * radius + kBehind;
  Mat4 toMap;
  toMap.columns[0].x = toMap.columns[1].y = 1 / radius;
  toMap.columns[2].z = 2 / depth;
  // Together with the scales above, this maps center ± radius to -1 .. 1 in x and y, and `nearest`
  // .. `nearest + depth` to -1 .. 1 in z.
  toMap.columns[3] = {-center.x / radius, -center.y / radius, -1 - 2 * nearest / depth, 1};
  _picture.shadowMatrix = toMap * ToMatrix({}, turn);
  _picture.shadowDistance = distance;
  _picture.shadowResolution = quality.shadowResolution;
}

// An object outside the view can still throw a shadow into it, so this tests the path of its box
// away from the light, not just the box.
bool PictureBuilder::CastsIntoPicture(const Aabb& bounds) const {
  if (_picture.shadowDistance <= 0) return false;
  // The light that casts shadows is the first one, and its position is the direction towards the light.
  return _frustum->OverlapsPath(bounds, -_picture.lights[0].position) &&
         TransformBounds(_picture.shadowMatrix, bounds).Overlaps(kShadowMap);
}

bool PictureBuilder::IsInShadowMap(const Aabb& bounds) const {
  const Aabb inMap = TransformBounds(_picture.shadowMatrix, bounds);
  // The box is inside if it can't extend the map's box on any axis: a minimum of -1.2 in x would
  // change the left side and give false.
  return Min(inMap.min, kShadowMap.min) == kShadowMap.min && Max(inMap.max, kShadowMap.max) == kShadowMap.max;
}

// --- Renderers

bool PictureBuilder::IsInPicture(const Renderer& renderer, const Aabb& bounds, int layer, bool isInside) const {
  if (renderer.Shadows() == ShadowMode::Only) return false;
  // Comes before the tests of mask, frustum and distance, so these layers skip them.
  if (_featureLayers.Has(layer)) return true;
  if (!_camera.CullingMask().Has(layer)) return false;
  // 0 or less means no limit. Otherwise the near side of a ball around the box counts: with a
  // diagonal of 4 m and the centre at 51 m, the object is still drawn at a limit of 50 m, as 51 -
  // 2 = 49.
  const float most = _layerDistances[static_cast<size_t>(layer)];
  return (isInside || _frustum->Overlaps(bounds)) &&
         (most <= 0 || Distance(bounds.Center(), _picture.view.position) - Length(bounds.Size()) / 2 <= most);
}

// Tests each group's ball once, which spares CollectRenderers tests for its members. The ball must
// enclose the members' bounds, or visible ones would be skipped with the group.
void PictureBuilder::LookAtGroups() {
  for (RendererGroup* group : RenderLists::Get().rendererGroups) {
    const Transform* own = group->_center.Get();
    const Transform& center = own ? *own : group->GetTransform();
    const Vec3 position = center.Position(), scale = center.Scale();
    const float radius = group->_radius * std::max({scale.x, scale.y, scale.z});
    const Vec3 reach = Vec3::One() * radius;
    group->_isHeadless = group->Object().IsHeadless();
    const Aabb box = {position - reach, position + reach};
    group->_isOutside = !_frustum->Overlaps(position, radius) && !CastsIntoPicture(box);
    // With shadows, members must also be wholly in the shadow map, because CollectRenderers then
    // skips the caster test for them.
    group->_isInside = _frustum->Contains(position, radius) && (_picture.shadowDistance <= 0 || IsInShadowMap(box));
  }
}

void PictureBuilder::CollectRenderers() {
  LookAtGroups();
  for (const Renderer* renderer : RenderLists::Get().Renderers()) {
    if (renderer->_isHiddenByDetail) continue;
    const int layer = renderer->Object().Layer();
    RendererGroup* group = renderer->_group;
    // A group out of view can't be skipped for members on a feature's layer, which don't depend on
    // the frustum.
    if (group && (group->_isHeadless || (group->_isOutside && !_featureLayers.Has(layer)))) continue;
    _bounds = renderer->WorldBounds();
    const bool isInside = group && group->_isInside;
    _isInPicture = IsInPicture(*renderer, _bounds, layer, isInside);
    _isCaster = renderer->Shadows() != ShadowMode::Off && _camera.CullingMask().Has(layer) &&
                (isInside ? _picture.shadowDistance > 0 : CastsIntoPicture(_bounds));
    if ((!_isInPicture && !_isCaster) || (!group && renderer->Object().IsHeadless())) continue;
    renderer->_lastSeen.Mark();
    if (group) group->MarkSeen();
    _renderer = renderer;
    // Clears what the previous renderer left behind, such as its mesh and bones.
    _item = {};
    _item.layer = static_cast<uint8_t>(layer);
    renderer->Collect(*this);
  }
  // Otherwise AddTriangles would give later triangles the material of the last renderer.
  _renderer = nullptr;
}

void PictureBuilder::CollectFrameDraws() {
  const FrameDraws& draws = FrameDraws::Get();
  for (const FrameDraws::MeshDraw& draw : draws.meshes) {
    if (!_camera.CullingMask().Has(draw.layer)) continue;
    _bounds = TransformBounds(draw.matrix, draw.mesh->Bounds());
    _isInPicture = _frustum->Overlaps(_bounds);
    _isCaster = draw.flags.castShadows && CastsIntoPicture(_bounds);
    _item = {.layer = static_cast<uint8_t>(draw.layer), .receivesShadows = draw.flags.receiveShadows};
    _item.mesh = draw.mesh.Get();
    _item.matrix = draw.matrix;
    for (const MeshPart& part : draw.mesh->Parts()) {
      _item.firstIndex = part.firstIndex;
      _item.indexCount = part.indexCount;
      AddItem(_item, draw.material.Get());
    }
  }
  // Lines are not culled and cast no shadows. The fresh item has layer 0, so only passes that
  // include this layer show them.
  _isInPicture = true;
  _isCaster = false;
  _item = {};
  for (const FrameDraws::Line& line : draws.lines) {
    _bounds = {Min(line.from, line.to), Max(line.from, line.to)};
    AddRibbon(*this, {{line.from, line.color, kDebugLineWidth}, {line.to, line.color, kDebugLineWidth}});
  }
}

// Only for calls from Renderer::Collect, as it needs _renderer. The mesh's bones must already be
// the last `boneCount` entries of the picture's bones: with 40 in the list and 10 of its own,
// firstBone is 30.
void PictureBuilder::AddMesh(const Mesh& mesh, const Mat4& matrix, size_t boneCount) {
  _item.mesh = &mesh;
  _item.matrix = matrix;
  _item.firstBone = static_cast<uint32_t>(_picture.bones.size() - boneCount);
  _item.boneCount = static_cast<uint32_t>(boneCount);
  const std::vector<AssetRef<Material>>& materials = _renderer->SharedMaterials();
  for (size_t i = 0; i < mesh.Parts().size(); ++i) {
    _item.firstIndex = mesh.Parts()[i].firstIndex;
    _item.indexCount = mesh.Parts()[i].indexCount;
    // Parts beyond the last material reuse it: three parts with two materials get 0, 1, 1.
    AddItem(_item, materials.empty() ? nullptr : materials[std::min(i, materials.size() - 1)].Get());
  }
}

void PictureBuilder::AddTriangles(std::span<const MeshVertex> vertices, std::span<const uint32_t> indices,
                                  const Material& byDefault) {
  const auto firstVertex = static_cast<uint32_t>(_picture.vertices.size());
  _item.mesh = nullptr;
  _item.firstIndex = static_cast<uint32_t>(_picture.indices.size());
  _item.indexCount = static_cast<uint32_t>(indices.size());
  _picture.vertices.insert(_picture.vertices.end(), vertices.begin(), vertices.end());
  // The caller counts its vertices from 0, but they go into a shared list: behind 8 existing
  // vertices, index 2 becomes 10.
  for (uint32_t index : indices) _picture.indices.push_back(firstVertex + index);
  const Material* own =
      _renderer && !_renderer->SharedMaterials().empty() ? _renderer->SharedMaterials()[0].Get() : nullptr;
  AddItem(_item, own ? own : &byDefault);
}

void PictureBuilder::AddItem(DrawItem item, const Material* material) {
  // From here on, items always have a material; sorting and the transparency tests read it without
  // a check.
  item.material = material ? material : &PlainGrey();
  const Vec3 center = _bounds.Center();
  item.distance = Distance(center, _picture.view.position);
  if (std::isnan(item.distance)) item.distance = 0;  // the object has no valid place: distances must be sortable
  item.isInPicture = _isInPicture;
  item.isCaster = _isCaster && !item.material->IsTransparent();
  const auto reaches = [&](const PictureLight& light) {
    // Clamping the light's position to the box gives the box's nearest point, so a light inside
    // the box has distance 0.
    return light.range == 0 ||
           Distance(light.position, Min(Max(light.position, _bounds.min), _bounds.max)) < light.range;
  };
  // The lights are already sorted by importance, so the first six that match are the ones to keep.
  for (size_t i = 0; i < _picture.lights.size() && item.lightCount < DrawItem::kMostLights; ++i) {
    const PictureLight& light = _picture.lights[i];
    if (light.layers.Has(item.layer) && reaches(light)) item.lights[item.lightCount++] = static_cast<uint8_t>(i);
  }
  _picture.items.push_back(item);
}

// --- Passes

ItemRange PictureBuilder::SortItems(LayerMask layers, Surfaces surfaces) {
  std::vector<uint32_t>& order = _picture.order;
  // Only the new end of the list is sorted below; ranges handed out earlier stay valid.
  const auto first = static_cast<ptrdiff_t>(order.size());
  for (uint32_t i = 0; i < _picture.items.size(); ++i) {
    const DrawItem& item = _picture.items[i];
    // Shapes takes items with a mesh, opaque or transparent, and leaves out the picture's own
    // triangles.
    const bool isWanted = surfaces == Surfaces::Shapes
                              ? item.mesh != nullptr
                              : item.material->IsTransparent() == (surfaces == Surfaces::Transparent);
    if (item.isInPicture && layers.Has(item.layer) && isWanted) order.push_back(i);
  }
  // Equal items keep their order by their indices: a stable sort would allocate memory.
  const auto& items = _picture.items;
  if (surfaces == Surfaces::Transparent) {
    std::sort(order.begin() + first, order.end(), [&](uint32_t a, uint32_t b) {
      // The negated distance draws the farthest first, so that nearer surfaces blend over them.
      return std::tuple(-items[a].distance, a) < std::tuple(-items[b].distance, b);
    });
  } else {
    // Sorts by material and mesh first: few changes of these count more than drawing near things first.
    std::sort(order.begin() + first, order.end(), [&](uint32_t a, uint32_t b) {
      return std::tuple(items[a].material, items[a].mesh, items[a].distance, a) <
             std::tuple(items[b].material, items[b].mesh, items[b].distance, b);
    });
  }
  return {static_cast<uint32_t>(first), static_cast<uint32_t>(order.size()) - static_cast<uint32_t>(first)};
}

// The reference points into the list of passes: adding another pass can invalidate it, so change
// the pass first.
PicturePass& PictureBuilder::AddPass(int order, std::string_view name, LayerMask layers, Surfaces surfaces) {
  return _picture.passes.emplace_back(PicturePass{.order = order, .name = name, .items = SortItems(layers, surfaces)});
}

PicturePass& PictureBuilder::AddFullScreenPass(int order, std::string_view name, const Material& material) {
  // Keeps only a pointer: the material must live until the picture has been drawn.
  return _picture.passes.emplace_back(
      PicturePass{.kind = PassKind::FullScreen, .order = order, .name = name, .material = &material});
}

// Takes the canvases that belong to this camera and lie in the scene; overlay canvases are left
// out.
void PictureBuilder::CollectCanvases() {
  for (const CanvasPicture* canvas : CanvasPicture::InOrder())
    if (canvas->isShown && !canvas->isOverlay && canvas->camera.Get() == &_camera &&
        _camera.CullingMask().Has(canvas->layer))
      _picture.canvases.Add(*canvas);
}

}  // namespace engine
