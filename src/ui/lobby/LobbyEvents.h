#pragma once

#include <string>

#include "core/events/GameEventArgs.h"

// Events for the player's actions in the lobby.
namespace ui {

// The player wants to connect to a battle server by its address.
class ConnectButtonClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ConnectButtonClickedEventArgs)
  explicit ConnectButtonClickedEventArgs(std::string address) : Address(std::move(address)) {}
  std::string Address;
};

class FindMatchButtonClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(FindMatchButtonClickedEventArgs)
  explicit FindMatchButtonClickedEventArgs(std::string mapName) : MapName(std::move(mapName)) {}
  std::string MapName;
};

class ManageShelterButtonClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ManageShelterButtonClickedEventArgs)
};

}  // namespace ui
