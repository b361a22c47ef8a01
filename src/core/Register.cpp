/*
 * Makes the parts of core known to the program at its start: its described types go to the type
 * registry, its config variables to the ConfigVarManager. Both functions only pass the work on to
 * the registry, the scripting types or the classes that own the variables.
 */
#include "core/Register.h"

#include "core/events/GameEvents.h"
#include "core/events/NetworkProblems.h"
#include "core/events/NotificationData.h"
#include "core/prefs/GameConfiguration.h"
#include "core/prefs/LanguageSettings.h"
#include "core/prefs/TermsAndPrivacyUtils.h"
#include "core/scripting/Register.h"
#include "core/time/ScreenSleepManager.h"
#include "core/values/LocalizedReference.h"
#include "core/values/NamedIds.h"
#include "core/wire/AbstractOperation.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/types/TypeRegistry.h"

namespace core {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("core");
  r.Add<NamedIds, LocalizedReferenceCompressedData, GameConfiguration, ScriptingGameEventNotification>();
  r.Add<CleanMessagesFromNpc>();
  RegisterScriptingTypes(r);
  engine::AddMsgPackRoot(AbstractOperation::StaticType());
  engine::AddMsgPackRoot(ScriptingGameEventArgs::StaticType());
}

// The order of these calls is the order in which the manager lists and saves the variables. A
// variable must not be registered again while its pointer is set: the manager then logs an error
// and keeps the first one.
void RegisterConfigVars(ConfigVarManager& vars) {
  ScreenSleepManager::RegisterConfigVars(vars);
  GameConfiguration::RegisterConfigVars(vars);
  LanguageSettings::RegisterConfigVars(vars);
  TermsAndPrivacyUtils::RegisterConfigVars(vars);
  CommonNetworkProblemEventArgsUtils::RegisterConfigVars(vars);
}

}  // namespace core
