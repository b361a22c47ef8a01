/*
 * Gathers the content types of the engine modules and of the libraries in one registry, and the
 * asset classes in the asset service. The engine's types come first, then those of the libraries
 * from core up to ui. A new library has to be put at the right place in this order, not just at
 * the end.
 */
#include "app/Types.h"

#include "ai/Register.h"
#include "battle/raid/Register.h"
#include "cheats/Register.h"
#include "core/Register.h"
#include "engine/anim/Register.h"
#include "engine/audio/Register.h"
#include "engine/bridge/Register.h"
#include "engine/hudnav/Register.h"
#include "engine/render/Register.h"
#include "engine/scene/Register.h"
#include "engine/tween/Register.h"
#include "engine/ui/Register.h"
#include "items/Register.h"
#include "meta/Register.h"
#include "net/Register.h"
#include "ui/Register.h"

namespace app {

void RegisterTypes(engine::TypeRegistry& r) {
  engine::RegisterSceneTypes(r);
  engine::RegisterAnimationTypes(r);
  engine::RegisterTweenTypes(r);
  engine::RegisterRenderTypes(r);
  engine::RegisterAudioTypes(r);
  engine::RegisterUiTypes(r);
  engine::RegisterNavigationHudTypes(r);
  engine::RegisterBridgeTypes(r);
  core::RegisterTypes(r);
  items::RegisterTypes(r);
  meta::RegisterTypes(r);
  net::RegisterTypes(r);
  battle::RegisterTypes(r);
  ai::RegisterTypes(r);
  cheats::RegisterTypes(r);
  ui::RegisterTypes(r);
}

void AddAssetKinds(engine::AssetService& assets) {
  // Scenes and rendering add asset classes; the other modules above add types alone.
  engine::AddSceneAssets(assets);
  engine::AddRenderAssets(assets);
}

}  // namespace app
