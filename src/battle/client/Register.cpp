/*
 * Enters the client library's types, data repositories and config variables into the registries
 * that the caller hands in. Each of the three functions first calls its counterpart for the stage
 * library, so one call here covers both libraries, with the lower one registered first. The
 * functions share no state and keep nothing themselves.
 */
#include "battle/client/Register.h"

#include "battle/client/loading/SceneDescription.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/modes/GameModesConfiguration.h"
#include "battle/client/payments/AdsManager.h"
#include "battle/client/photostudio/PhotoStudioLighting.h"
#include "battle/client/photostudio/PhotoStudioManager.h"
#include "battle/client/photostudio/PhotoStudioRoot.h"
#include "battle/client/services/AppsFlyerManager.h"
#include "battle/client/services/FacebookManager.h"
#include "battle/client/services/GooglePlayManager.h"
#include "battle/client/services/PerformanceManager.h"
#include "battle/client/settings/GraphicsQuality.h"
#include "battle/client/settings/PresetManager.h"
#include "battle/client/settings/RenderSettings.h"
#include "battle/stage/Register.h"
#include "core/data/RepositoryList.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

void RegisterClientTypes(engine::TypeRegistry& r) {
  RegisterStageTypes(r);
  r.Module("battle");
  r.Add<PhotoStudioRoot, PhotoStudioCamera, PhotoStudioModelPin, PhotoStudioLighting, PhotoStudioEditorModelRoot>();
  r.Add<LodBiasSettings, ObjectsDrawDistanceSettings, CameraRenderDistanceSettings>();
  r.Add<LocalizationConstantsAsset, HudNotificationSettings, SceneDescriptionsContainer>();
}

void RegisterClientRepositories(core::RepositoryList& repositories) {
  RegisterStageRepositories(repositories);
  // The concrete repository comes first and the interface it is registered with second.
  repositories.Add<PresetDataRepository, IPresetDataRepository>();
  repositories.Add<SettingsCollectionDataRepository, ISettingsCollectionDataRepository>();
}

void RegisterClientConfigVars(core::ConfigVarManager& vars) {
  RegisterStageConfigVars(vars);
  // Each class declares its own variables in a static function, so a class that gains config
  // variables has to be called from here as well. Otherwise this function leaves them
  // unregistered.
  GraphicsQuality::RegisterConfigVars(vars);
  PhotoStudioManager::RegisterConfigVars(vars);
  AppLovinAds::RegisterConfigVars(vars);
  AppsFlyerManager::RegisterConfigVars(vars);
  OfflineFacebookManager::RegisterConfigVars(vars);
  OfflineGooglePlayManager::RegisterConfigVars(vars);
  PerformanceManager::RegisterConfigVars(vars);
  GameModesConfiguration::RegisterConfigVars(vars);
}

}  // namespace battle
