#pragma once

#include <memory>
#include <unordered_map>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/client/photostudio/PhotoStudioRoot.h"
#include "core/utils/PerformanceCounter.h"
#include "engine/base/OrderedMap.h"
#include "engine/render/RenderTexture.h"

namespace core {
class ConfigVarManager;
}

namespace engine {
class Canvas;
class RectTransform;
class RenderFeature;
}  // namespace engine

namespace battle {

class ImageCreationTask;

// Makes the icons of items by taking pictures of their visuals, a few at a time. Items that look alike share one icon,
// which is kept for good. Without a screen the pictures stay empty.
class PhotoStudioManager final : public IPhotoStudio {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit PhotoStudioManager(PhotoStudioRoot& root);
  ~PhotoStudioManager() override;

  // Icons are as large as they will be shown on this canvas. Comes before the first request.
  void LinkBaseCanvas(const engine::Canvas& canvas);
  void SetItemIcon(const items::Item* item, IIconListener& itemView, bool recursive) override;
  void CancelRequestForItemView(IIconListener& itemView) override;
  // Once a frame.
  void Update();

  // What the kept icons take.
  const core::MemoryCounter& TextureMemory() const { return _textureMemoryCounter; }
  const engine::AssetRef<engine::RenderTexture>& RenderTextureLink() const { return _renderTexture; }
  // Null without one.
  const engine::RectTransform* BaseCanvasRectTransformLink() const;

  // --- For the tasks

  // On which models are photographed.
  int PhotoStudioLayer() const { return _photoStudioLayer; }
  PhotoStudioRoot& Root() const { return *_photoStudioRoot.Get(); }
  engine::RenderFeature* PostEffect() const;
  bool SupportsNpotTextures() const { return _supportNpotTextures; }
  static float SmallItemsScale();
  // The first icon of a configuration stays.
  void Keep(int32_t configurationHash, const engine::AssetRef<engine::Sprite>& sprite, int64_t bytes);

 private:
  engine::Ref<PhotoStudioRoot> _photoStudioRoot;
  std::unordered_map<int32_t, engine::AssetRef<engine::Sprite>> _itemSpriteCache;
  engine::OrderedMap<int32_t, std::shared_ptr<ImageCreationTask>> _taskMap;
  engine::Ref<engine::RenderFeature> _postEffect;
  core::MemoryCounter _textureMemoryCounter{"PhotoStudioManager"};
  const int _photoStudioLayer;
  const bool _supportNpotTextures;
  engine::AssetRef<engine::RenderTexture> _renderTexture;
  engine::Ref<engine::RectTransform> _baseCanvasRectTransform;
};

}  // namespace battle
