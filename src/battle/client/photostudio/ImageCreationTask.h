#pragma once

#include <memory>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/assets/AssetService.h"
#include "engine/math/Types.h"
#include "engine/scene/Template.h"

namespace engine {
class Texture;
}

namespace items {
class BaseComponent;
}

namespace battle {

class ItemVisualController;
class PhotoStudioManager;

// Makes one icon, for all views that wait for it. Goes on when all these views are gone, since the icon is kept.
class ImageCreationTask final : public std::enable_shared_from_this<ImageCreationTask> {
 public:
  // The studio has to outlive the task. Throws when the studio has no canvas yet.
  ImageCreationTask(PhotoStudioManager& studio, std::shared_ptr<const items::Item> item, IIconListener& itemView,
                    bool recursive);

  // False when the task has finished.
  bool TryAddItemView(IIconListener& itemView);
  // Does the next step. True when the task has finished.
  bool Update();

 private:
  enum class State { None, Init, InstantiatingObject, SpawningWeaponVisual, LoadingSprite };  // None: finished

  struct ImageData {
    int ImageHeight = 0;
    int ImageWidth = 0;
    float WeaponExtentScaleMod = 1;
    engine::Vec2 StartPosition;  // the lower left corner, in pixels of the studio's camera
    int TextureWidth = 0;
    int TextureHeight = 0;
  };

  ImageData CreateImageData();
  void InstantiateModel();
  void OnModelLoaded(engine::InstanceResult result);
  bool HasWaitedTooLong();
  void GiveUp();
  void FinishRender();
  void FrameModel(engine::SceneObject& model) const;
  std::shared_ptr<engine::Texture> RenderTexture() const;
  engine::Rect SpriteRect(const engine::SceneObject& model) const;
  void LoadSprite();
  void OnSpriteLoaded();
  void Finish(const engine::AssetRef<engine::Sprite>& sprite);

  PhotoStudioManager& _studio;
  const std::shared_ptr<const items::Item> _item;
  const items::BaseComponent& _baseComponent;
  const bool _recursive;
  const int32_t _configurationHash;  // of the item as it was when the icon was requested
  engine::Event<const engine::AssetRef<engine::Sprite>&> _finished;
  bool _positionOverride = false;  // frames the item with its attachments, which change its shape
  bool _smallItem = false;
  const ImageData _imageData;
  State _state = State::Init;
  float _waited = 0;  // seconds
  engine::InstanceLoad _instanceHandle;
  engine::Ref<engine::SceneObject> _itemInstance;
  engine::Ref<ItemVisualController> _itemVisual;
  engine::AssetHandle<engine::Sprite> _spriteHandle;
  engine::Subscription _spriteLoaded;
};

}  // namespace battle
