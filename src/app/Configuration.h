#pragma once

#include <string>
#include <vector>

#include "core/config/CommandLineArgumentsParser.h"
#include "core/config/ConfigVarManager.h"
#include "net/PlayType.h"

namespace app {

// The settings from the command line and "config.cfg", read once at the start. No code reads a config variable earlier.
class Configuration {
 public:
  // Throws if the port, a number or the map is invalid.
  explicit Configuration(const std::vector<std::string>& arguments);

  const core::CommandLineArgumentsParser& CommandLine() const { return _commandLine; }
  core::ConfigVarManager& ConfigVars() { return _configVars; }
  // The play type of the command line, else of the file, else a client.
  net::PlayType PlayType() const { return _playType; }

 private:
  void Load();
  net::PlayType SettlePlayType() const;

  const core::CommandLineArgumentsParser _commandLine;
  core::ConfigVarManager _configVars;
  net::PlayType _playType;
};

}  // namespace app
