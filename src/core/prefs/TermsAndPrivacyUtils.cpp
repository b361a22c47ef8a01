#include "core/prefs/TermsAndPrivacyUtils.h"

#include "core/config/ConfigVarManager.h"
#include "engine/platform/Platform.h"

namespace core {

namespace {

ConfigVar* _termsOfService;
ConfigVar* _privacyPolicy;

}  // namespace

void TermsAndPrivacyUtils::RegisterConfigVars(ConfigVarManager& vars) {
  vars.RegisterConfigVar(_termsOfService, {"game.terms_of_service", "https://duskhaul.example/terms", "Terms of Use"});
  vars.RegisterConfigVar(_privacyPolicy, {"game.privacy_policy", "https://duskhaul.example/privacy", "Privacy Policy"});
}

void TermsAndPrivacyUtils::OpenTermsOfService() {
  engine::OpenAddress(_termsOfService->Value());
}

void TermsAndPrivacyUtils::OpenPrivacyPolicy() {
  engine::OpenAddress(_privacyPolicy->Value());
}

}  // namespace core
