#pragma once

#include <string>

#include "engine/assets/Asset.h"
#include "engine/locale/LocalizedString.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class Image;
class Label;
class LocalizedText;
class Sprite;
}  // namespace engine

namespace ui {

class AssetImageController;
class ButtonController;

// A picture with a description, over the whole screen, until the player closes it.
class ImageInformationController final : public BaseView {
 public:
  ENGINE_TYPE(ImageInformationController)

  struct Configuration {
    std::string Text;  // replaces the localized text
    engine::LocalizedString LocalizedText;
    engine::AssetRef<engine::Sprite> Sprite;  // replaces the sprite that is loaded by name
    std::string SpriteAtlas;
    std::string SpriteName;

    static Configuration Create(const engine::LocalizedString& text, std::string spriteName, std::string atlasName);
  };

  void ShowFrom(const Configuration& configuration);
  void Close() { SetVisible(false); }

  void OnCreate() override;

 private:
  void ShowText(const Configuration& configuration) const;
  void ShowPicture(const Configuration& configuration) const;

  engine::Ref<BaseView> _descriptionRoot;
  engine::Ref<engine::Label> _descriptionLabel;
  engine::Ref<engine::LocalizedText> _localizeStringEvent;  // the text of the label
  engine::Ref<engine::Image> _image;
  engine::Ref<AssetImageController> _assetImageController;  // loads the picture
  engine::Ref<ButtonController> _closeButton;
};

}  // namespace ui
