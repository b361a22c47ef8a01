#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/config/ConfigVar.h"
#include "engine/base/OrderedMap.h"

namespace core {

// What the code that reads a variable says about it.
struct ConfigVarAttribute {
  std::string Name;
  std::string DefaultValue;
  std::string Description;
  ConfigVar::Flag Flags = ConfigVar::Flag::None;
};

// All config variables by name, in the order of their registration. Made and filled once at start, before anything
// reads a variable; main thread only. A class keeps a pointer for each variable that it reads, null until then:
//
//   static core::ConfigVar* screenAwakeTime;
//
//   void ScreenSleepManager::RegisterConfigVars(core::ConfigVarManager& vars) {
//     vars.RegisterConfigVar(screenAwakeTime, {"mobile.screen_awake_time", "30", "Seconds until the screen may
//     sleep"});
//   }
//
// and the library's own RegisterConfigVars calls these functions of its classes.
class ConfigVarManager {
 public:
  static constexpr std::string_view kConfigFileName = "config.cfg";
  using Pairs = engine::OrderedMap<std::string, std::string>;

  ConfigVarManager() = default;
  ConfigVarManager(const ConfigVarManager&) = delete;
  ConfigVarManager& operator=(const ConfigVarManager&) = delete;
  ~ConfigVarManager();  // the pointers are null again

  // Calls the library's function and logs how long it took.
  void RegisterConfigVarsFromAssembly(std::string_view assembly, void (*registerConfigVars)(ConfigVarManager&));
  // Makes the variable with its default; `slot` must outlive the manager. A name that is taken or breaks the rule
  // (lower-case letters, digits and
  // "_+.-", no digit or dot in front) is logged: the variable works, but no file reaches it.
  void RegisterConfigVar(ConfigVar*& slot, ConfigVarAttribute attribute);

  // Null when there is none. For code that gets names from outside; all other code reads its own pointer.
  ConfigVar* Get(std::string_view name) const;
  const engine::OrderedMap<std::string, ConfigVar*>& ConfigVars() const { return _configVars; }

  // Lines "name=value", nothing trimmed; others are skipped. Of a repeated name the last counts.
  static Pairs LoadKeyValuePairs(std::string_view text);
  // Unknown names are logged.
  void Load(const Pairs& pairs);
  void Load(std::string_view text) { Load(LoadKeyValuePairs(text)); }
  void ResetAllToDefault();
  // All variables in the form that Load reads.
  std::string Save() const;

 private:
  struct Declared {
    std::unique_ptr<ConfigVar> configVar;
    ConfigVar*& slot;
  };

  void AddToRegistry(ConfigVar& configVar);

  std::vector<Declared> _declared;
  engine::OrderedMap<std::string, ConfigVar*> _configVars;
};

}  // namespace core
