#include "engine/scene/Register.h"

#include "engine/assets/AssetService.h"
#include "engine/scene/TemplateReader.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

void RegisterSceneTypes(TypeRegistry& r) {
  r.Module("scene");
  r.Add<Transform>();
}

void AddSceneAssets(AssetService& service) {
  service.AddMaker(SettingsAsset::StaticType(), &SettingsAsset::Make);
}

}  // namespace engine
