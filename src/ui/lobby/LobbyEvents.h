#pragma once

#include <string>

#include "core/events/GameEventArgs.h"

// What the player wants to do in the lobby.
namespace ui {

// To a battle server by its address.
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
