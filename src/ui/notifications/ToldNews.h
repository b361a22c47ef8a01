#pragma once

#include <memory>
#include <string>
#include <vector>

namespace core {
class INotificationData;
}

namespace ui {

// What the player was told at home. Lives as long as the client, so that coming back from a raid tells nothing again.
struct ToldNews {
  struct Note {
    std::shared_ptr<const core::INotificationData> Reason;
    std::string Description;
  };
  std::vector<Note> Notes;
};

}  // namespace ui
