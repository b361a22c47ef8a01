#pragma once

#include <string>

namespace core {

class ConfigVarManager;

// The terms and the privacy policy: their addresses, and functions that open them in the system's browser.
namespace TermsAndPrivacyUtils {

void RegisterConfigVars(ConfigVarManager& vars);

const std::string& TermsOfService();
const std::string& PrivacyPolicy();
void OpenTermsOfService();
void OpenPrivacyPolicy();

}  // namespace TermsAndPrivacyUtils
}  // namespace core
