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

// Makes the icons of items by photographing their models, a few at a time. Items that look the same share one icon,
// which is kept until the end. Without a graphics device the icons stay empty.
class PhotoStudioManager final : public IPhotoStudio {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit PhotoStudioManager(PhotoStudioRoot& root);
  ~PhotoStudioManager() override;

  // Sets the canvas whose scale decides the size of icons. Call it before the first request.
  void LinkBaseCanvas(const engine::Canvas& canvas);
  void SetItemIcon(const items::Item* item, IIconListener& itemView, bool recursive) override;
  void CancelRequestForItemView(IIconListener& itemView) override;
  // Call it once a frame.
  void Update();

  // The memory that the icons use.
  const core::MemoryCounter& TextureMemory() const { return _textureMemoryCounter; }
  const engine::AssetRef<engine::RenderTexture>& RenderTextureLink() const { return _renderTexture; }
  // Null before LinkBaseCanvas.
  const engine::RectTransform* BaseCanvasRectTransformLink() const;

  // --- For ImageCreationTask

  // The layer of the photographed models.
  int PhotoStudioLayer() const { return _photoStudioLayer; }
  PhotoStudioRoot& Root() const { return *_photoStudioRoot; }
  engine::RenderFeature* PostEffect() const;
  bool SupportsNpotTextures() const { return _supportNpotTextures; }
  static float SmallItemsScale();
  // Keeps the icon for items with that hash, unless there is one already.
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
