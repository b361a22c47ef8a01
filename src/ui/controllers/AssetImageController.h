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

// An image whose sprite is loaded by name, with a sign of the wait. It isn't drawn until its sprite is there.
class AssetImageController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(AssetImageController)
  using LoadSpriteCallback = std::function<void(const engine::AssetRef<engine::Sprite>&)>;

  // Of the atlas that the controller has; no name hides the image.
  void InitializeFrom(const std::string& spriteName);
  // Of that atlas, or of a file of its own when the atlas has no name.
  void InitializeFrom(const std::string& atlasName, const std::string& spriteName);
  // Told of each sprite that was loaded.
  void SetLoadSpriteCallback(LoadSpriteCallback callback) { _loadSpriteCallback = std::move(callback); }
  // Hides the image and lets go of its sprite.
  void Shutdown();

  void OnCreate() override;
  void OnDestroy() override { Shutdown(); }

 private:
  engine::Task<> Load(std::string address);
  void SetBusy(bool busy) const;

  engine::Ref<engine::Image> _targetImage;
  bool _startOnCreate = false;  // with the names that the template has
  bool _useAtlasedSprite = false;
  std::string _atlasName;
  std::string _spriteName;
  engine::Ref<BaseView> _busyIndicator;
  LoadSpriteCallback _loadSpriteCallback;
  std::string _address;  // of the sprite that is shown or loaded
  engine::Task<> _loading;
};

}  // namespace ui
