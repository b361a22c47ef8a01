/*
 * Shows an item's model in a panel. InitializeFrom either empties the panel, loads a new model, or
 * refreshes the one already there. The last two both lead through ShowModules to Fit, which waits
 * for the parts, centres and scales the model, copies it as a shadow and then moves both to their
 * visible layers. ReleaseModel undoes all this and runs before each load, so one model at most is
 * kept.
 */
#include "ui/items/screens/information/UiItemController.h"

#include <algorithm>

#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Project.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/tween/TransformTweens.h"
#include "engine/types/TypeBuilder.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/BaseComponent.h"
#include "ui/framework/animation/BusyIndicatorView.h"
#include "ui/framework/input/PointerHelpers.h"
#include "ui/items/screens/information/ItemPositionSettings.h"

namespace ui {

using engine::Quat;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr int kLoadingLayer = 0;  // the stage's camera doesn't draw it

// Returns the bounds of everything that is drawn of a model, in world space.
engine::Aabb GetRenderBounds(const engine::SceneObject& model) {
  engine::Aabb bounds = {model.Position(), model.Position()};
  bool isFirst = true;
  for (const engine::Renderer* renderer : model.FindAllBelow<engine::Renderer>()) {
    const engine::Aabb part = renderer->WorldBounds();
    // The first box replaces the starting one, or the model's origin would count as drawn. Without
    // renderers the box keeps size zero, which ScaleToFit skips.
    bounds = isFirst ? part : engine::Aabb{Min(bounds.min, part.min), Max(bounds.max, part.max)};
    isFirst = false;
  }
  return bounds;
}

}  // namespace

void UiItemController::Describe(engine::TypeBuilder<UiItemController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &UiItemController::_view);
  t.Field("_loadingIndicator", &UiItemController::_loadingIndicator);
  t.Field("_itemPoint", &UiItemController::_itemPoint);
  t.Field("_shadowPoint", &UiItemController::_shadowPoint);
  t.Field("_shadowMaterial", &UiItemController::_shadowMaterial);
  t.Field("_itemScaleRoot", &UiItemController::_itemScaleRoot);
  t.Field("_maxPoint", &UiItemController::_maxPoint);
  t.Field("_lightTransform", &UiItemController::_lightTransform);
  t.Field("_background", &UiItemController::_background);
  t.Field("_dragObjectRotator", &UiItemController::_dragObjectRotator);
  t.Field("_itemPositionSettings", &UiItemController::_itemPositionSettings);
  t.Field("_scale", &UiItemController::_scale);
  t.Field("_scaleMultiplier", &UiItemController::_scaleMultiplier);
  t.Field("_scaleTime", &UiItemController::_scaleTime);
  t.Field("_initialMaterialTiling", &UiItemController::_initialMaterialTiling);
  t.Field("_tileHeight", &UiItemController::_tileHeight);
  t.Field("_disableShadows", &UiItemController::_disableShadows);
  t.Field("_disableMaterialScale", &UiItemController::_disableMaterialScale);
  t.Field("_uiLayerName", &UiItemController::_uiLayerName);
  t.Field("_shadowLayerName", &UiItemController::_shadowLayerName);
}

void UiItemController::InitializeFrom(const items::Item* item) {
  if (DragObjectRotator* rotator = _dragObjectRotator.Get()) rotator->Reset();
  if (!item) {
    ReleaseModel();
    _itemScaleRoot->SetLocalScale(Vec3::One());
    return;
  }
  const RotationPreset& preset = _itemPositionSettings->GetPositionSetting(*item);
  // While a load is still running _model is null, so a repeated call for the same item starts
  // over.
  if (!_model || _item.lock().get() != item) return Load(*item, preset);
  _model->GetTransform().SetLocalRotation(Quat::Euler(preset.Rotation));
  ShowModules();
  // An earlier fit may still be waiting for parts; two of them must not work on the same model.
  _fitting.Stop();
  _fitting = Fit(preset);
}

void UiItemController::OnUpdate() {
  // The shadow is a separate copy under another parent, so it has to follow the player's turning
  // each frame.
  if (_itemShadow) _shadowPoint->SetLocalRotation(_itemPoint->LocalRotation());
}

// --- The model

void UiItemController::Load(const items::Item& item, const RotationPreset& preset) {
  // Released first, so an item without a base component leaves an empty panel that isn't busy.
  ReleaseModel();
  const auto* base = item.GetComponent<items::BaseComponent>();
  if (!base) return;
  // A weak pointer: the panel doesn't keep the item alive, and ShowModules copes with its end.
  _item = item.weak_from_this();
  SetBusy(true);
  if (engine::Transform* light = _lightTransform.Get()) light->SetLocalRotation(Quat::Euler(preset.LightRotation));
  _loading = engine::InstantiateAsync(base->IconVisualName(), &_itemPoint->Object());
  // The preset is captured by reference and passed on to Fit, so it has to outlive both the load
  // and the fitting.
  _loading.OnDone(this, [this, &preset](engine::InstanceResult result) {
    engine::SceneObject* model = result.object.Get();
    // After a failed load _model stays null, so the next InitializeFrom tries again.
    if (!model) return SetBusy(false);
    _model = model;
    model->GetTransform().SetLocalPose({}, Quat::Euler(preset.Rotation));
    // Keeps the model out of sight while its modules are still loading.
    engine::SetLayerRecursively(*model, kLoadingLayer);
    ShowModules();
    _fitting = Fit(preset);
  });
}

void UiItemController::ShowModules() const {
  const std::shared_ptr<const items::Item> item = _item.lock();
  auto* visual = _model->Find<battle::ItemVisualController>();
  const items::SlotItemsContainer* slots = item ? items::GetSlots(*item) : nullptr;
  if (visual && slots) visual->UpdateFrom(*slots, true, true);
}

void UiItemController::ReleaseModel() {
  // Load and fitting end before the model goes, because Fit uses _model again after its waits.
  _loading = {};
  _fitting.Stop();
  if (_itemShadow) engine::Destroy(_itemShadow.Get());
  _itemShadow = {};
  battle::AssetLoadUtils::ReleaseInstance(_model);
  _item = {};
  SetBusy(false);
}

void UiItemController::SetBusy(bool busy) const {
  if (BusyIndicatorView* indicator = _loadingIndicator.Get()) indicator->SetVisible(busy);
}

bool UiItemController::IsLoaded() const {
  auto* visual = _model->Find<battle::ItemVisualController>();
  // A model without this component has no parts to wait for and counts as loaded.
  return !visual || visual->CheckAssetsLoaded();
}

// --- Size and position

engine::Task<> UiItemController::Fit(const RotationPreset& preset) {
  while (!IsLoaded()) co_await engine::NextFrame();
  // The bounds are complete only now that the parts are loaded. The shadow comes after the
  // centring because it copies the model's position.
  CenterModel(preset);
  if (_scale) ScaleToFit(preset);
  CreateShadow(preset);
  // Read before the layer changes below. A model already on view is updated without a pause; a new
  // one stays hidden for _scaleTime, while its scale is animated.
  const bool isSeen = _model->Layer() != kLoadingLayer;
  float left = isSeen || !_scale ? 0 : _scaleTime;
  for (; left > 0; left -= engine::FrameClock::Get().Delta()) co_await engine::NextFrame();
  // Recursive, so that modules attached since the load change their layer too.
  engine::SetLayerRecursively(*_model, engine::FindLayer(_uiLayerName));
  if (_itemShadow) engine::SetLayerRecursively(*_itemShadow, engine::FindLayer(_shadowLayerName));
  SetBusy(false);
}

// Moves the model so that its visible middle, not its origin, lies at the item's point.
void UiItemController::CenterModel(const RotationPreset& preset) {
  engine::Transform& transform = _model->GetTransform();
  // Measured from the zero position, the centre is exactly the shift to undo: a centre at y = 0.2
  // moves the model to y = -0.2, plus the preset's offset.
  transform.SetLocalPosition({});
  const Vec3 center = _itemPoint->ToLocal(GetRenderBounds(*_model).Center());
  transform.SetLocalPosition(preset.PositionOffset - center);
}

void UiItemController::ScaleToFit(const RotationPreset& preset) {
  engine::Transform& root = *_itemScaleRoot;
  const Vec3 size = GetRenderBounds(*_model).Size();
  if (size.x <= 0 || size.y <= 0) return;
  const Vec3 most = _maxPoint->LocalPosition();
  // _maxPoint gives half the space, hence the halved size. A size of 0.8 x 0.4 in a half space of
  // 0.6 x 0.4 gives min(1.5, 2) = 1.5. The world bounds already contain the root's present scale,
  // so it is multiplied back in to get an absolute scale.
  const float scale = std::min(most.x / (size.x / 2), most.y / (size.y / 2)) * root.Scale().z;
  engine::ScaleTo(root, Vec3::One() * (scale * preset.ScaleMultiplier * _scaleMultiplier), _scaleTime);
  ScaleBackground(size);
}

void UiItemController::ScaleBackground(Vec3 size) {
  engine::Renderer* background = _background.Get();
  if (!background) return;
  static const int32_t kMainTex = engine::PropertyId("_MainTex");
  const auto set = [background](Vec2 tiling) {
    background->GetMaterial().SetTextureScale(kMainTex, tiling);
    // The offset follows the tiling, for example -0.5 at a tiling of 2. With the usual uv * scale
    // + offset, the pattern then grows around uv 0.25.
    background->GetMaterial().SetTextureOffset(kMainTex, tiling * -0.25f);
  };
  if (_disableMaterialScale) return background->GetMaterial().SetTextureScale(kMainTex, Vec2::One());
  // Dividing by the root's scale gives the unscaled size. At scale 1, a smaller side of 0.66 and
  // tiles of 0.33 make 2 tiles.
  const float tiles = std::min(size.x, size.y) / (_tileHeight * _itemScaleRoot->Scale().z);
  engine::TweenTo<Vec2>(
      background, [background] { return background->GetMaterial().GetTexture(kMainTex).scale; }, set,
      _initialMaterialTiling * tiles, _scaleTime);
}

void UiItemController::CreateShadow(const RotationPreset& preset) {
  // Each fit makes a new shadow, since the modules may have changed the model's shape.
  if (_itemShadow) engine::Destroy(_itemShadow.Get());
  _itemShadow = {};
  if (_disableShadows || !_shadowPoint) return;
  engine::SceneObject& shadow = *engine::Instantiate(*_model, &_shadowPoint->Object());
  shadow.GetTransform().SetLocalPosition(_model->GetTransform().LocalPosition() + preset.ShadowOffset);
  // On a refresh the copy comes from a visible model, so it is hidden until Fit gives it the
  // shadow layer.
  engine::SetLayerRecursively(shadow, kLoadingLayer);
  for (engine::Renderer* renderer : shadow.FindAllBelow<engine::Renderer>())
    renderer->SetSharedMaterial(_shadowMaterial);
  _itemShadow = &shadow;
}

}  // namespace ui
