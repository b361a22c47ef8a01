#pragma once

#include <functional>
#include <string>

#include "engine/assets/Asset.h"
#include "engine/tasks/Task.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace ui {

// An image whose sprite is loaded by name, with a sign while it is loading. The image is hidden until then.
class AssetImageController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(AssetImageController)
  using LoadSpriteCallback = std::function<void(const engine::AssetRef<engine::Sprite>&)>;

  // Shows a sprite of the controller's own atlas. An empty name hides the image.
  void InitializeFrom(const std::string& spriteName);
  // Shows a sprite of the named atlas or, if the atlas has no name, a sprite in its own file.
  void InitializeFrom(const std::string& atlasName, const std::string& spriteName);
  // The callback is called for each loaded sprite.
  void SetLoadSpriteCallback(LoadSpriteCallback callback) { _loadSpriteCallback = std::move(callback); }
  // Hides the image and releases its sprite.
  void Shutdown();

  void OnCreate() override;
  void OnDestroy() override { Shutdown(); }

 private:
  engine::Task<> Load(std::string address);
  void SetBusy(bool busy) const;

  engine::Ref<engine::Image> _targetImage;
  bool _startOnCreate = false;  // starts with the names from the template
  bool _useAtlasedSprite = false;
  std::string _atlasName;
  std::string _spriteName;
  engine::Ref<BaseView> _busyIndicator;
  LoadSpriteCallback _loadSpriteCallback;
  std::string _address;  // the address of the sprite that is shown or loading
  engine::Task<> _loading;
};

}  // namespace ui
