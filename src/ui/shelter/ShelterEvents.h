#pragma once

#include "core/events/GameEventArgs.h"
#include "meta/shelter/ShelterBlockData.h"

// Events between the screens of the shelter.
namespace ui {

// The player wants to open a screen of the shelter.
class EnterShelterModuleEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(EnterShelterModuleEventArgs)
  explicit EnterShelterModuleEventArgs(meta::TabData tabData) : TabData(std::move(tabData)) {}
  meta::TabData TabData;
};

// The open screen has closed, and no other screen follows.
class ExitShelterModuleEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ExitShelterModuleEventArgs)
};

}  // namespace ui
