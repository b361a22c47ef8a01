/*
 * Loads a sprite by name into an image and keeps the image hidden until the sprite is there. Both
 * InitializeFrom overloads end in the same place, where the names become one address and a new
 * address starts Load as a task. _address tells a repeated request from a new one, and Shutdown
 * stops the task and resets everything. InitializeFrom needs _targetImage to be set; only Shutdown
 * copes without it.
 */
#include "ui/controllers/AssetImageController.h"

#include "engine/assets/AssetService.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"

namespace ui {

void AssetImageController::Describe(engine::TypeBuilder<AssetImageController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &AssetImageController::_view);
  t.Field("_targetImage", &AssetImageController::_targetImage);
  t.Field("_startOnCreate", &AssetImageController::_startOnCreate);
  t.Field("_useAtlasedSprite", &AssetImageController::_useAtlasedSprite);
  t.Field("_atlasName", &AssetImageController::_atlasName);
  t.Field("_spriteName", &AssetImageController::_spriteName);
  t.Field("_busyIndicator", &AssetImageController::_busyIndicator);
}

void AssetImageController::OnCreate() {
  if (_startOnCreate) InitializeFrom(_spriteName);
}

void AssetImageController::InitializeFrom(const std::string& atlasName, const std::string& spriteName) {
  // The atlas is remembered, so later calls with only a sprite name use it too.
  _useAtlasedSprite = !atlasName.empty();
  _atlasName = atlasName;
  InitializeFrom(spriteName);
}

void AssetImageController::InitializeFrom(const std::string& spriteName) {
  _spriteName = spriteName;
  engine::Image& image = *_targetImage;
  if (spriteName.empty()) {
    if (!image.GetSprite()) return Shutdown();  // also stops a sprite that is still loading
    // The sprite and its address stay, so asking for the same name again shows it without loading.
    return image.SetEnabled(false);
  }
  // Atlas "icons" and sprite "gem" give "icons[gem]"; without an atlas the address is just "gem".
  std::string address = _useAtlasedSprite && !_atlasName.empty() ? _atlasName + "[" + spriteName + "]" : spriteName;
  if (address == _address) {
    // With no sprite yet the load is still running, and Load enables the image itself.
    if (image.GetSprite()) image.SetEnabled(true);
    return;
  }
  // Shutdown clears _address, so it has to come before the new address is stored.
  Shutdown();
  _address = address;
  SetBusy(true);
  _loading = Load(std::move(address));
}

engine::Task<> AssetImageController::Load(std::string address) {
  engine::AssetHandle<engine::Sprite> load = engine::AssetService::Current().Load<engine::Sprite>(address);
  co_await load.Finished();
  if (!load.IsSucceeded()) {
    engine::Logger::Get("AssetImageController").Error("Failed to load: {Address}", address);
    _address.clear();  // the next request for this sprite tries again
    co_return;
  }
  const engine::AssetRef<engine::Sprite> sprite = load.Result();
  engine::Image& image = *_targetImage;
  image.SetSprite(sprite);
  image.SetEnabled(true);
  SetBusy(false);
  if (_loadSpriteCallback) _loadSpriteCallback(sprite);
}

void AssetImageController::Shutdown() {
  _loading.Stop();
  _address.clear();
  SetBusy(false);
  if (engine::Image* image = _targetImage.Get()) {
    image->SetSprite({});
    image->SetEnabled(false);
  }
}

void AssetImageController::SetBusy(bool busy) const {
  if (BaseView* indicator = _busyIndicator.Get()) indicator->SetVisible(busy);
}

}  // namespace ui
