/*
 * Keeps the addresses of two legal documents in config variables and opens them through the
 * platform. RegisterConfigVars has to run before the other functions, since they dereference the
 * pointers that it sets.
 */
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

// Asks the variable at each call, so nothing is cached here.
const std::string& TermsAndPrivacyUtils::TermsOfService() {
  return _termsOfService->Value();
}

const std::string& TermsAndPrivacyUtils::PrivacyPolicy() {
  return _privacyPolicy->Value();
}

void TermsAndPrivacyUtils::OpenTermsOfService() {
  engine::OpenAddress(TermsOfService());
}

void TermsAndPrivacyUtils::OpenPrivacyPolicy() {
  engine::OpenAddress(PrivacyPolicy());
}

}  // namespace core
