/*
 * Merges the settings from the defaults of the registered variables, the packaged config file and
 * the command line, where the later source wins. The constructor checks the options first, so a
 * bad value throws before any variable is registered. It then loads the variables and settles the
 * play type last, because the fallback for the play type reads a variable that the file may have
 * set.
 */
#include "app/Configuration.h"

#include <algorithm>
#include <istream>
#include <limits>
#include <optional>
#include <span>

#include "app/Register.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"

namespace app {

using net::PlayType;

namespace {

const engine::Logger kLog = engine::Logger::Get("Configuration");

// Load fills this in through RegisterConfigVar. SettlePlayType dereferences it, so Load has to run
// first.
core::ConfigVar* _gamePlayType;

// The tests run in a fixed order: with both --client and --server on the command line, the result
// is Client.
std::optional<PlayType> FindPlayType(const core::CommandLineArgumentsParser& arguments) {
  if (arguments.Has("--client")) return PlayType::Client;
  if (arguments.Has("--server")) return PlayType::Server;
  if (arguments.Has("--client_server")) return PlayType::ClientAndServer;
  return std::nullopt;
}

void WarnOfUnknownOptions(const std::vector<std::string>& arguments) {
  // A new option has to be listed here too, or its use logs a warning that it is ignored.
  constexpr std::string_view kKnown[] = {
      "--client",      "--server",           "--client_server",   "--map",     "--port", "--raid_time",
      "--num_clients", "--num_thin_clients", "--server_platform", "--data-dir"};
  for (const std::string& argument : arguments)
    if (core::CommandLineArgumentsParser::IsArgument(argument) && !std::ranges::count(kKnown, argument))
      kLog.Warn("There is no option {Option}: it is ignored", argument);
}

// Throws if an option has an impossible value: the player learns of it before a window opens.
void Check(const core::CommandLineArgumentsParser& arguments) {
  for (const char* option : {"--raid_time", "--num_clients", "--num_thin_clients"}) {
    // A missing option reads as "0", which parses, so only an option that was given can fail here.
    const std::string text = arguments.Get(option, "0");
    if (!engine::ParseFloat(text)) throw engine::Error(std::string(option) + " needs a number, not \"" + text + '"');
  }
  if (arguments.Has("--port")) {
    const std::string text = arguments.Get("--port", "");
    // The number is parsed as 32 bits and then compared, so 70000 is rejected here instead of
    // being cut down to 16 bits.
    const std::optional<int32_t> port = engine::ParseInt32(text);
    if (!port || *port < 1 || *port > std::numeric_limits<uint16_t>::max())
      throw engine::Error("--port needs a number from 1 to 65535, not \"" + text + '"');
  }
  const std::string map = arguments.Get("--map", "");
  const std::string scene = "Scenes/" + map + ".scene";
  const auto isThere = [](const std::string& file) {
    return engine::OpenRead(engine::PackagedFolder(), file) != nullptr;
  };
  // Either form of the scene is enough: for --map Depot, Scenes/Depot.scene or
  // Scenes/Depot.scene.json must open.
  if (!map.empty() && !isThere(scene) && !isThere(scene + ".json"))
    throw engine::Error("--map: there is no map \"" + map + '"');
}

}  // namespace

Configuration::Configuration(const std::vector<std::string>& arguments) : _commandLine(arguments, true) {
  WarnOfUnknownOptions(arguments);
  Check(_commandLine);
  Load();
  _playType = SettlePlayType();
}

void Configuration::Load() {
  // Registration comes before the file and the options are applied. The loop at the end
  // dereferences what Get returns, so the names in kOptions must be registered by then.
  _configVars.RegisterConfigVar(_gamePlayType, {"game.play_type", "--client",
                                                "Switch play type, possible values:--client,--server,--client_server"});
  RegisterConfigVars(_configVars);

  const std::string fileName(core::ConfigVarManager::kConfigFileName);
  if (const std::optional<std::string> text = engine::ReadText(engine::PackagedFolder(), fileName)) {
    _configVars.Load(*text);
    kLog.Info("Loaded config from : {0}", engine::PackagedFolder() + "/" + fileName);
  } else {
    kLog.Warn("Can't find configuration file. Loading defaults.");
  }
  // These are applied after the file, so an option on the command line replaces the file's value.
  constexpr std::pair<std::string_view, std::string_view> kOptions[] = {
      {"--port", "network.session_server_port"},
      {"--server_platform", "network.session_server_platform"},
      {"--raid_time", "battle.game_mode.main_time_phase_duration"}};
  for (const auto& [option, name] : kOptions)
    if (_commandLine.Has(option)) _configVars.Get(name)->SetValue(_commandLine.Get(option, ""));
}

PlayType Configuration::SettlePlayType() const {
  if (const auto playType = FindPlayType(_commandLine)) return *playType;
  // The variable's text is parsed like a command line of one word: "--server" gives Server, and a
  // text without a known play type gives Client.
  const core::CommandLineArgumentsParser configured(std::span(&_gamePlayType->Value(), 1));
  return FindPlayType(configured).value_or(PlayType::Client);
}

}  // namespace app
