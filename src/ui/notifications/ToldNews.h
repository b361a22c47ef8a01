#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace core {
class INotificationData;
}

namespace ui {

// What the player was told at home. It is kept on this device, so that neither coming back from a raid nor the next
// start of the program tells it again.
struct ToldNews {
  ENGINE_RECORD(ToldNews)

  struct Note {
    ENGINE_RECORD(Note)
    std::shared_ptr<const core::INotificationData> Reason;
    std::string Description;
  };

  static ToldNews Load();
  void Save() const;

  std::vector<Note> Notes;
};

}  // namespace ui
