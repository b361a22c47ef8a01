#pragma once

#include <string>
#include <vector>

#include "core/config/CommandLineArgumentsParser.h"
#include "core/config/ConfigVarManager.h"
#include "net/PlayType.h"

namespace app {

// The command line and "config.cfg", read once at the start: nothing reads a config variable before.
class Configuration {
 public:
  // Throws for a port or a map that can't be.
  explicit Configuration(const std::vector<std::string>& arguments);

  const core::CommandLineArgumentsParser& CommandLine() const { return _commandLine; }
  core::ConfigVarManager& ConfigVars() { return _configVars; }
  // That of the command line, else that of the file, else a client.
  net::PlayType PlayType() const { return _playType; }

 private:
  void Load();
  net::PlayType SettlePlayType() const;

  const core::CommandLineArgumentsParser _commandLine;
  core::ConfigVarManager _configVars;
  net::PlayType _playType;
};

}  // namespace app
