/*
 * Owns the config variables and connects three views of them: the static pointers of the classes,
 * the registry by name, and the text of a config file. Registration makes a variable, gives it its
 * default and fills the pointer of its class. Loading splits a text into pairs first and then sets
 * the variables by name, so values can only reach variables that were registered before. Saving
 * writes the registry back as lines of the same form.
 */
#include "core/config/ConfigVarManager.h"

#include <algorithm>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/log/Log.h"

namespace core {

namespace {

const engine::Logger kLog = engine::Logger::Get("ConfigVarManager");

bool IsValidName(std::string_view name) {
  auto isAllowed = [](char c) {
    return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') ||
           std::string_view("_+.-").find(c) != std::string_view::npos;
  };
  // The test for an empty name has to come first, since name[0] is read after it.
  // "mobile.screen_awake_time" passes, "2d.scale" and ".scale" don't.
  return !name.empty() && std::ranges::all_of(name, isAllowed) && name[0] != '.' && !(name[0] >= '0' && name[0] <= '9');
}

// Removes the first line from the text, and returns it without its line end.
std::string_view TakeLine(std::string_view& text) {
  // Without a line end the search gives npos, which min turns into the size: the rest of the text
  // is the last line.
  const size_t end = std::min(text.find_first_of("\r\n"), text.size());
  const std::string_view line = text.substr(0, end);
  text.remove_prefix(end);
  // Takes "\r\n" as one line end, and a lone "\r" or "\n" as one as well. After the last line
  // nothing is left to remove.
  text.remove_prefix(text.starts_with("\r\n") ? 2 : text.empty() ? 0 : 1);
  return line;
}

}  // namespace

// The variables are destroyed with _declared after this body, so the pointers of the classes would
// dangle if they weren't cleared here.
ConfigVarManager::~ConfigVarManager() {
  for (Declared& declared : _declared) declared.slot = nullptr;
}

void ConfigVarManager::RegisterConfigVarsFromAssembly(std::string_view assembly,
                                                      void (*registerConfigVars)(ConfigVarManager&)) {
  const engine::Stopwatch watch;
  registerConfigVars(*this);
  kLog.Info("Finished registration for {Assembly} in {Time} ms", assembly, watch.WholeMilliseconds());
}

void ConfigVarManager::RegisterConfigVar(ConfigVar*& slot, ConfigVarAttribute attribute) {
  if (slot) {
    kLog.Error("ConfigVars ({Name}) should not be initialized from code; just marked with attribute", attribute.Name);
    return;
  }
  auto configVar = std::make_unique<ConfigVar>(std::move(attribute.Name), std::move(attribute.Description),
                                               std::move(attribute.DefaultValue), attribute.Flags);
  // A new variable has an empty value, so the default must be set before the class can see it
  // through its pointer.
  configVar->ResetToDefault();
  AddToRegistry(*configVar);
  slot = configVar.get();
  // Ownership goes to _declared even if the registry refused the name, which keeps the pointer of
  // the class valid. The variable itself stays at its address when the vector grows.
  _declared.push_back({std::move(configVar), slot});
}

void ConfigVarManager::AddToRegistry(ConfigVar& configVar) {
  if (_configVars.Has(configVar.Name())) {
    kLog.Error("Trying to register cvar {Name} twice", configVar.Name());
  } else if (!IsValidName(configVar.Name())) {
    kLog.Error("Trying to register cvar with invalid name {Name}", configVar.Name());
  } else {
    _configVars.Add(configVar.Name(), &configVar);
  }
}

ConfigVar* ConfigVarManager::Get(std::string_view name) const {
  ConfigVar* const* found = _configVars.Find(name);
  return found ? *found : nullptr;
}

ConfigVarManager::Pairs ConfigVarManager::LoadKeyValuePairs(std::string_view text) {
  // Skips the UTF-8 byte order mark, which would otherwise become part of the first name.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  Pairs pairs;
  while (!text.empty()) {
    const std::string_view line = TakeLine(text);
    // Splits at the first "=", so "a=b=c" sets a to "b=c", and "a=" sets it to an empty text.
    const size_t equals = line.find('=');
    if (equals == std::string_view::npos) continue;
    const std::string_view name = line.substr(0, equals), value = line.substr(equals + 1);
    if (const std::string* old = pairs.Find(name)) {
      const bool isSecret = name.ends_with("_key");  // for instance the login key of a battle server
      kLog.Warn("Value with {Name} already defined as {OldValue}, new value is {NewValue}", name,
                isSecret ? "***" : *old, isSecret ? "***" : value);
    }
    pairs.Set(std::string(name), std::string(value));
  }
  return pairs;
}

void ConfigVarManager::Load(const Pairs& pairs) {
  for (const auto& [name, value] : pairs) {
    if (ConfigVar* configVar = Get(name)) {
      configVar->SetValue(value);
    } else {
      kLog.Warn("Missing {Name} cvar", name);
    }
  }
}

// Goes through the registry, so a variable that was refused there for its name isn't reset.
void ConfigVarManager::ResetAllToDefault() {
  for (auto& [name, configVar] : _configVars) configVar->ResetToDefault();
}

std::string ConfigVarManager::Save() const {
  std::string text;
  for (const auto& [name, configVar] : _configVars)
    text.append(name).append("=").append(configVar->Value()).append("\n");
  return text;
}

}  // namespace core
