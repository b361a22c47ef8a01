/*
 * Makes the icon of one item and gives it to all views that wait for it. Update starts the work:
 * an item with a visual name is drawn from its model, another gets a sprite loaded from a file.
 * The model is instantiated, receives its modules, is framed and lit, and is then copied from the
 * studio camera's picture into a texture. Both ways end in Finish, which sets the state to None
 * and raises `_finished`; an empty sprite means that there is no icon. Update has to be called
 * until it returns true, since it also polls the modules and limits the waiting time.
 */
#include "battle/client/photostudio/ImageCreationTask.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

#include "battle/client/photostudio/PhotoStudioLighting.h"
#include "battle/client/photostudio/PhotoStudioManager.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/scene/SceneObjectExtensions.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "core/values/DataRecords.h"
#include "engine/base/Error.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderFeature.h"
#include "engine/render/Sprite.h"
#include "engine/ui/RectTransform.h"
#include "items/components/FirearmComponent.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/BaseComponent.h"

namespace battle {

using engine::SceneObject;
using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("ImageCreationTask");

// The ratio 16:9. With a narrower camera picture, CreateImageData enlarges the icons.
constexpr float kTargetAspect = 1.7777778f;
constexpr float kPatience = 10;     // seconds for loading everything that the icon needs
constexpr float kLongestFrame = 1;  // seconds that one frame counts at most: while a phone sleeps, nothing is loaded

}  // namespace

// The item must have a BaseComponent. The hash is taken now, so that FinishRender can notice a
// change of the item during loading. CreateImageData already runs in the initializer list and uses
// the studio, the item and `_recursive`, so these must be initialized before `_imageData`. It
// throws if there is no usable canvas, and then no task comes into being.
ImageCreationTask::ImageCreationTask(PhotoStudioManager& studio, std::shared_ptr<const items::Item> item,
                                     IIconListener& itemView, bool recursive)
    : _studio(studio),
      _item(std::move(item)),
      _baseComponent(*_item->GetComponent<items::BaseComponent>()),
      _recursive(recursive),
      _configurationHash(_item->GetConfigurationHash(recursive)),
      _imageData(CreateImageData()) {
  TryAddItemView(itemView);
}

// --- Views that wait for the icon

bool ImageCreationTask::TryAddItemView(IIconListener& itemView) {
  // A finished task won't raise `_finished` again, so a view added now would wait forever.
  if (_state == State::None) return false;
  itemView.IconRequest = _finished.Subscribe([&itemView](const engine::AssetRef<engine::Sprite>& sprite) {
    // Ended before SetItemIcon, because the view may request another icon there, and that stores a
    // new subscription in the same field.
    itemView.IconRequest.End();
    itemView.SetBusyIndicatorVisible(false);
    itemView.SetItemIcon(sprite);
  });
  itemView.SetBusyIndicatorVisible(true);
  return true;
}

void ImageCreationTask::Finish(const engine::AssetRef<engine::Sprite>& sprite) {
  const auto self = shared_from_this();  // a view may request another icon now, which can release this task
  // Set before raising, so that a view which asks for an icon during the event is refused by
  // TryAddItemView and not added to a task that is ending.
  _state = State::None;
  _finished.Raise(sprite);
}

// Returns true once the task is done. The call that starts the work returns false even if the icon
// came at once; the next call then returns true.
bool ImageCreationTask::Update() {
  if (_state == State::Init) {
    if (_baseComponent.IconVisualName().empty()) {
      LoadSprite();
    } else {
      InstantiateModel();
    }
    return false;
  }
  if (_state == State::SpawningWeaponVisual) {
    ItemVisualController* visual = _itemVisual.Get();
    // A visual that has disappeared also leads to FinishRender, which gives an empty icon if the
    // model is gone too. This runs before the time check, so modules that arrive in the last
    // moment still count.
    if (!visual || visual->CheckAssetsLoaded()) FinishRender();
  }
  if (_state != State::None && HasWaitedTooLong()) GiveUp();
  return _state == State::None;
}

bool ImageCreationTask::HasWaitedTooLong() {
  // A frame of 30 seconds adds 1. With such frames only, the sum is 10 after ten calls, which
  // isn't yet over the limit, and the eleventh call gives up.
  _waited += std::min(engine::FrameClock::Get().UnscaledDelta(), kLongestFrame);
  return _waited > kPatience;
}

// Frees the task's place in the studio for other icons. Nothing is cached, so a later request tries again.
void ImageCreationTask::GiveUp() {
  kLog.Warn("The icon of {TemplateId} doesn't come", _item->TemplateId());
  _instanceHandle = {};
  // Without this, a sprite that arrives late would finish the task a second time.
  _spriteLoaded.End();
  AssetLoadUtils::ReleaseInstance(_itemInstance);
  Finish({});
}

// --- Icons drawn from models

ImageCreationTask::ImageData ImageCreationTask::CreateImageData() {
  const engine::RectTransform* canvas = _studio.BaseCanvasRectTransformLink();
  // The height is a divisor below, so zero has to be refused.
  if (!canvas || canvas->Size().y <= 0) throw engine::InvalidOperation("icons need a canvas to be shown on");
  const PhotoStudioRoot& root = _studio.Root();
  const engine::Camera& camera = *root.PhotoStudioCamera()->Camera();
  const items::ItemSize size = _recursive ? _item->Size() : _item->SizeWithoutExtension();
  const float aspect = camera.Aspect();
  // Pixels per canvas unit: 1080 pixels on a canvas 720 high give 1.5. At an aspect of 4:3 the
  // next line multiplies this by 1.3333, giving 2.
  float scale = static_cast<float>(camera.PixelHeight()) / canvas->Size().y;
  if (aspect < kTargetAspect) scale *= kTargetAspect / aspect;
  // Items of 1x1 and 2x1 cells are drawn larger by SmallItemsScale; FrameModel brings the model
  // nearer by the same factor.
  _smallItem = (size.Width == 1 || size.Width == 2) && size.Height == 1;
  if (_smallItem) scale *= PhotoStudioManager::SmallItemsScale();
  // Spacing lies only between cells: 2 cells of 100 with a spacing of 10 make 210 units, or 315
  // pixels at a scale of 1.5.
  const auto pixels = [&](int32_t cells) {
    const auto count = static_cast<float>(cells);
    return (count * root.CellSize() + (count - 1) * root.CellSpacing()) * scale;
  };
  const float width = pixels(size.Width), height = pixels(size.Height);
  const Vec3 pin = camera.WorldToScreen(root.ModelPin()->Position());

  ImageData data;
  data.ImageHeight = std::max(engine::TruncToInt32(height), 1);
  data.ImageWidth = std::max(engine::TruncToInt32(width), 1);
  data.WeaponExtentScaleMod = kTargetAspect / aspect;
  // Centres the rectangle on the model pin as the camera sees it: a pin at x = 960 and a width of
  // 315 start it at 802.5.
  data.StartPosition = {pin.x - width / 2, pin.y - height / 2};
  // Without support for other sizes, a side is rounded up to a power of two, 315 to 512. The image
  // then fills a part of the texture, and SpriteRect leaves out the rest.
  const auto side = [&](int length) {
    return _studio.SupportsNpotTextures() ? length : static_cast<int>(std::bit_ceil(static_cast<uint32_t>(length)));
  };
  data.TextureWidth = side(data.ImageWidth);
  data.TextureHeight = side(data.ImageHeight);
  return data;
}

void ImageCreationTask::InstantiateModel() {
  // Set before the request, because OnModelLoaded moves the state on and must not be overwritten.
  _state = State::InstantiatingObject;
  // True for a recursive icon of a firearm or weapon module that holds at least one item. Such a
  // model is turned by a fixed angle and framed by its real bounds, as modules change its extent;
  // others use the rotation from their image settings.
  _positionOverride =
      _recursive && _item->IsContainer() && _item->Container()->ItemsCount() > 0 &&
      (_item->HasComponent<items::FirearmComponent>() || _item->HasComponent<items::WeaponModuleComponent>());
  const auto& setting = _baseComponent.ItemImageSetting();
  const engine::Quat rotation =
      _positionOverride ? engine::Quat::Euler(0, -90, 0) : engine::Quat::Euler(core::ToVector3(setting.ItemRotation));
  const engine::Transform& pin = *_studio.Root().ModelPin();
  const engine::Pose pose{pin.Position() + core::ToVector3(setting.ItemPosition), rotation};
  _instanceHandle = engine::InstantiateAsync(_baseComponent.IconVisualName(), &pin.Object(), pose);
  _instanceHandle.OnDone(&_studio.Root(), [this](engine::InstanceResult result) { OnModelLoaded(result); });
}

void ImageCreationTask::OnModelLoaded(engine::InstanceResult result) {
  SceneObject* instance = result.object.Get();
  if (!instance) return Finish({});
  // Remembered so that GiveUp can release the model if its modules never arrive.
  _itemInstance = instance;
  auto* visual = instance->Find<ItemVisualController>();
  _itemVisual = visual;
  if (const items::SlotItemsContainer* slots = items::GetSlots(*_item); visual && slots)
    visual->UpdateFrom(*slots, true, _recursive);
  // Asked after the slots were applied, so that modules are taken into account. A model without a
  // visual controller has nothing to wait for.
  if (!visual || visual->AssetsLoaded()) {
    FinishRender();
  } else {
    _state = State::SpawningWeaponVisual;
  }
}

void ImageCreationTask::FinishRender() {
  SceneObject* model = _itemInstance.Get();
  if (!model) return Finish({});
  engine::SetLayerRecursively(*model, _studio.PhotoStudioLayer());
  // Must precede the lighting, which is placed at the model's final position.
  FrameModel(*model);
  const PhotoStudioRoot& root = _studio.Root();
  root.LightingRoot()->SetPosition(model->Position());
  root.Lighting()->ConfigureLight(*_item);

  const std::shared_ptr<engine::Texture> texture = RenderTexture();
  const engine::AssetRef<engine::Sprite> sprite(std::make_shared<const engine::Sprite>(
      engine::AssetRef<engine::Texture>(texture), SpriteRect(*model), engine::Vec2()));
  // The picture of an item that has changed meanwhile isn't kept: it may lack a new module, or have the former size.
  if (_item->GetConfigurationHash(_recursive) == _configurationHash)
    _studio.Keep(_configurationHash, sprite, int64_t{texture->Width()} * texture->Height() * 4);
  // Hidden and released before Finish, because views may request the next icon there and this
  // model must not appear in its picture.
  model->SetActive(false);
  AssetLoadUtils::ReleaseInstance(_itemInstance);
  Finish(sprite);
}

void ImageCreationTask::FrameModel(SceneObject& model) const {
  const engine::Camera& camera = *_studio.Root().PhotoStudioCamera()->Camera();
  const Vec3 eye = camera.GetTransform().Position();
  const Vec3 position = model.Position();
  if (_positionOverride) {
    const engine::Aabb bounds = SceneObjectExtensions::CalculateRenderBounds(model);
    // Half the diagonal of the bounds. With radius 0.5, a camera 1920 pixels wide, an image of
    // 480, a modifier of 1 and a field of view of 30 degrees, the distance is 0.5 * 4 / 0.5 = 4.
    const float radius = engine::Length(bounds.Size() * 0.5f);
    const float part = static_cast<float>(camera.PixelWidth()) / static_cast<float>(_imageData.ImageWidth);
    const float distance = _imageData.WeaponExtentScaleMod * radius * part /
                           std::sin(camera.FieldOfView() * static_cast<float>(M_PI) / 180);
    // Puts the centre of the bounds, not the model's origin, straight ahead of the camera: adding
    // `position - bounds.Center()` cancels the offset between them.
    model.GetTransform().SetPosition(eye + Vec3::Forward() * distance + position - bounds.Center());
  } else if (_smallItem) {
    // With a scale of 2 and a distance of 10, the model moves 5 towards the camera.
    const float distance = engine::Distance(eye, position);
    model.GetTransform().SetPosition(position -
                                     Vec3::Forward() * (distance - distance / PhotoStudioManager::SmallItemsScale()));
  }
}

std::shared_ptr<engine::Texture> ImageCreationTask::RenderTexture() const {
  engine::RenderFeature* postEffect = _studio.PostEffect();
  // The effect is off only while the icon is rendered, and is switched on again only if it was on
  // before.
  const bool hasEffect = postEffect && postEffect->IsEnabled();
  if (hasEffect) postEffect->SetEnabled(false);
  const ImageData& image = _imageData;
  kLog.Debug("ItemIcon_{0}_{1}x{2}_({3}x{4})_({5}x{6})", _item->TemplateId(), _item->Size().Width, _item->Size().Height,
             image.ImageWidth, image.ImageHeight, image.TextureWidth, image.TextureHeight);
  auto texture = std::make_shared<engine::Texture>(image.TextureWidth, image.TextureHeight);
  engine::Camera& camera = *_studio.Root().PhotoStudioCamera()->Camera();
  // Clears the target first, so that nothing of the previous icon remains around the model.
  camera.SetClearMode(engine::CameraClear::Color);
  camera.Render();
  engine::CopyRect(*_studio.RenderTextureLink(),
                   {image.StartPosition.x, image.StartPosition.y, static_cast<float>(image.ImageWidth),
                    static_cast<float>(image.ImageHeight)},
                   *texture);
  if (hasEffect) postEffect->SetEnabled(true);
  return texture;
}

// Returns the part of the picture that the icon shows. A weapon with modules is cropped to the model's height.
engine::Rect ImageCreationTask::SpriteRect(const SceneObject& model) const {
  const engine::Rect whole{0, 0, static_cast<float>(_imageData.ImageWidth), static_cast<float>(_imageData.ImageHeight)};
  if (!_positionOverride) return whole;
  const engine::Camera& camera = *_studio.Root().PhotoStudioCamera()->Camera();
  const engine::Aabb bounds = SceneObjectExtensions::CalculateRenderBounds(model);
  // Both points use the near side, `min.z`, so that perspective affects them alike.
  const float bottom = camera.WorldToScreen(bounds.min).y;
  const float top = camera.WorldToScreen({bounds.max.x, bounds.max.y, bounds.min.z}).y;
  engine::Rect cropped = whole;
  cropped.y = std::max(bottom - _imageData.StartPosition.y, 0.0f);
  cropped.height = std::min(top - bottom, whole.height);
  // For an image 128 high starting at y = 400, a model from 430 to 510 gives y = 30 and height 80,
  // which fits. A top at 540 gives 30 + 110 = 140, more than 128, so the whole image is shown.
  return cropped.y + cropped.height > whole.height ? whole : cropped;
}

// --- Icons loaded from files

void ImageCreationTask::LoadSprite() {
  if (_baseComponent.IconName().empty()) return Finish({});
  // Set before subscribing: if the sprite is already there, OnSpriteLoaded may finish the task at
  // once, and that state has to stay.
  _state = State::LoadingSprite;
  _spriteHandle = engine::Load<engine::Sprite>(_baseComponent.IconName());
  _spriteLoaded = _spriteHandle.OnDone([this] { OnSpriteLoaded(); });
}

void ImageCreationTask::OnSpriteLoaded() {
  const engine::AssetRef<engine::Sprite> sprite = _spriteHandle.Result();
  if (sprite) {
    // Kept before Finish, so that a view asking again during the event can already find it. The
    // size is given as 0, while a rendered icon counts four per pixel of its texture.
    _studio.Keep(_item->GetConfigurationHash(_recursive), sprite, 0);
  } else {
    kLog.Error("Failed to load sprite with name {IconName}", _baseComponent.IconName());
  }
  // After a failure the sprite is empty and nothing was kept, so the views stop waiting and a
  // later request loads again.
  Finish(sprite);
}

}  // namespace battle
