#pragma once

#include "core/events/GameEventArgs.h"
#include "meta/shelter/ShelterBlockData.h"

// What the screens of the shelter tell each other.
namespace ui {

// The player wants to see one of them.
class EnterShelterModuleEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(EnterShelterModuleEventArgs)
  explicit EnterShelterModuleEventArgs(meta::TabData tabData) : TabData(std::move(tabData)) {}
  meta::TabData TabData;
};

// It is closed, and no other one follows.
class ExitShelterModuleEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ExitShelterModuleEventArgs)
};

}  // namespace ui
