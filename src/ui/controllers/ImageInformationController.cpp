/*
 * Fills a picture-with-description view from a configuration and shows it until its close button
 * hides it. ShowFrom sets the text and the picture before it makes the view visible, so the
 * content of the previous call doesn't appear first. Text and picture are chosen separately: plain
 * text wins over localized text, and a ready sprite wins over one loaded by name.
 */
#include "ui/controllers/ImageInformationController.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void ImageInformationController::Describe(engine::TypeBuilder<ImageInformationController>& t) {
  using C = ImageInformationController;
  t.Base<BaseView>();
  t.Field("_descriptionRoot", &C::_descriptionRoot);
  t.Field("_descriptionLabel", &C::_descriptionLabel);
  t.Field("_localizeStringEvent", &C::_localizeStringEvent);
  t.Field("_image", &C::_image);
  t.Field("_assetImageController", &C::_assetImageController);
  t.Field("_closeButton", &C::_closeButton);
}

// Leaves Text and Sprite empty, so ShowFrom takes the localized text and loads the sprite by name.
// The sprite comes before the atlas here, but AssetImageController takes the atlas first; both are
// strings, so a swap would compile.
ImageInformationController::Configuration ImageInformationController::Configuration::Create(
    const engine::LocalizedString& text, std::string spriteName, std::string atlasName) {
  Configuration configuration;
  configuration.LocalizedText = text;
  configuration.SpriteName = std::move(spriteName);
  configuration.SpriteAtlas = std::move(atlasName);
  return configuration;
}

void ImageInformationController::OnCreate() {
  _closeButton->OnClick().Add(this, [this] { Close(); });
}

void ImageInformationController::ShowFrom(const Configuration& configuration) {
  ShowText(configuration);
  ShowPicture(configuration);
  SetVisible(true);
}

void ImageInformationController::ShowText(const Configuration& configuration) const {
  const bool isPlain = !configuration.Text.empty();
  // With neither text the whole description is hidden, not just the label.
  _descriptionRoot->SetVisible(isPlain || !configuration.LocalizedText.IsEmpty());
  engine::LocalizedText& localized = *_localizeStringEvent;
  localized.SetEnabled(!isPlain);  // otherwise it would overwrite the plain text
  if (isPlain)
    _descriptionLabel->SetText(configuration.Text);
  else
    localized.SetString(configuration.LocalizedText);
}

void ImageInformationController::ShowPicture(const Configuration& configuration) const {
  AssetImageController& loader = *_assetImageController;
  loader.SetEnabled(!configuration.Sprite);
  if (!configuration.Sprite) return loader.InitializeFrom(configuration.SpriteAtlas, configuration.SpriteName);
  loader.Shutdown();  // a sprite that is still loading would replace this one
  _image->SetSprite(configuration.Sprite);
  _image->SetEnabled(true);
}

}  // namespace ui
