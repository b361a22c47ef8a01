#pragma once

namespace core {

class ConfigVarManager;

// Opens the texts that a player accepts, in the system's browser.
namespace TermsAndPrivacyUtils {

void RegisterConfigVars(ConfigVarManager& vars);

void OpenTermsOfService();
void OpenPrivacyPolicy();

}  // namespace TermsAndPrivacyUtils
}  // namespace core
