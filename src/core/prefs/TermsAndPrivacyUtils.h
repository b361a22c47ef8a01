#pragma once

#include <string>

namespace core {

class ConfigVarManager;

// The texts that a player accepts: where they are, and how to read them in the system's browser.
namespace TermsAndPrivacyUtils {

void RegisterConfigVars(ConfigVarManager& vars);

const std::string& TermsOfService();
const std::string& PrivacyPolicy();
void OpenTermsOfService();
void OpenPrivacyPolicy();

}  // namespace TermsAndPrivacyUtils
}  // namespace core
