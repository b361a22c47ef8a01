#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/config/ConfigVar.h"
#include "engine/base/OrderedMap.h"

namespace core {

// The declaration of a config variable, by the code that reads it.
struct ConfigVarAttribute {
  std::string Name;
  std::string DefaultValue;
  std::string Description;
  ConfigVar::Flag Flags = ConfigVar::Flag::None;
};

// All config variables by name, in the order of their registration. Make and fill the manager at the start, before any
// variable is read; main thread only. A class has a static pointer for each of its variables, null until then:
//
//   static core::ConfigVar* _screenAwakeTime;
//
//   void ScreenSleepManager::RegisterConfigVars(core::ConfigVarManager& vars) {
//     vars.RegisterConfigVar(_screenAwakeTime, {"mobile.screen_awake_time", "30", "Seconds until the screen sleeps"});
//   }
//
// The library's own RegisterConfigVars calls the functions of its classes.
class ConfigVarManager {
 public:
  static constexpr std::string_view kConfigFileName = "config.cfg";
  using Pairs = engine::OrderedMap<std::string, std::string>;

  ConfigVarManager() = default;
  ConfigVarManager(const ConfigVarManager&) = delete;
  ConfigVarManager& operator=(const ConfigVarManager&) = delete;
  ~ConfigVarManager();  // sets the pointers of the classes to null

  // Calls the library's function and logs its duration.
  void RegisterConfigVarsFromAssembly(std::string_view assembly, void (*registerConfigVars)(ConfigVarManager&));
  // Makes the variable with its default; `slot` has to outlive the manager. Logs an invalid or duplicate name: that
  // variable works, but can't be set by files. Names consist of lower-case letters, digits and "_+.-", and don't start
  // with a digit or a dot.
  void RegisterConfigVar(ConfigVar*& slot, ConfigVarAttribute attribute);

  // Null for an unknown name. Only for code that gets names from outside; other code uses its own pointer.
  ConfigVar* Get(std::string_view name) const;
  const engine::OrderedMap<std::string, ConfigVar*>& ConfigVars() const { return _configVars; }

  // Reads lines "name=value" without trimming; skips other lines. For a repeated name the last value is used.
  static Pairs LoadKeyValuePairs(std::string_view text);
  // Sets the variables; logs unknown names.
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
