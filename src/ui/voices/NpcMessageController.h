#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "meta/npcs/NpcBioData.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/ButtonScriptingEvents.h"
#include "ui/voices/NpcMessageView.h"

namespace core {
class EventManager;
}
namespace items {
enum class ErrorCodes : int32_t;
}
namespace meta {
class MessageFromNpcEventArgs;
}

namespace ui {

class UiManager;

// Lets people speak to the player, and tells him short things that nobody says: one banner after the other. The same
// text is never there twice.
class NpcMessageController final : public GenericController<NpcMessageView> {
 public:
  ENGINE_TYPE(NpcMessageController)

  void InjectFrom(engine::Scope& scope) override;
  // Quests begin to speak before the player's character is there: what they say from now on waits for InitializeFrom.
  void ListenAhead();
  // From now on quests and scripts can speak, too. While the player is shown where to touch, his tap on a banner tells
  // so: the next hint needn't wait any longer.
  void InitializeFrom(std::function<void()> skipFingerHintDelays = {});
  // Nobody speaks any more.
  void Shutdown();
  // The player needn't read what was said so far.
  void Clear();

  // The duration in seconds; below 0 it is the usual one. A message lines up right behind the first waiting one that
  // has a higher priority, or behind all.
  void ShowMessage(items::ErrorCodes errorCode, float duration, int32_t priority);
  void ShowMessage(const engine::LocalizedString& messageText, float duration, int32_t priority);
  // The empty id for nobody. What somebody says whom the game doesn't know is dropped.
  void ShowMessage(const core::UniqueId& senderId, const engine::LocalizedString& messageText, float duration,
                   int32_t priority);
  void ShowMessage(const SpriteData& portrait, const engine::LocalizedString& messageText,
                   const engine::LocalizedString& senderName, float duration, int32_t priority);
  void ShowMessage(const meta::MessageFromNpcEventArgs& eventArgs);

 private:
  struct Message {
    engine::LocalizedString Name;
    engine::LocalizedString MessageText;
    SpriteData Portrait;
    int32_t Priority = 0;
    float ShowTime = 0;
    bool ShowOkButton = false;
    bool GuideOkButton = false;
    float BackgroundOpacity = 0;
    bool IsPopup = false;  // in front of a dark background, and nothing else can be touched
    uint32_t Hash = 0;
    ButtonScriptingEvents::Configuration ButtonScriptingEventsConfiguration;
  };

  void Subscribe();
  // Null, and an error in the log, for somebody unknown.
  const meta::NpcBioData* FindSender(const core::UniqueId& id) const;
  bool MessageAlreadyInQueue(uint32_t hash) const;
  void AddToQueue(Message message);
  void ShowNextMessage();
  void MessageSeen();

  std::string _defaultAtlasName;  // these two name the picture for what nobody says
  std::string _defaultIconName;
  float _defaultDuration = 2;  // seconds

  core::EventManager* _eventManager = nullptr;
  const meta::INpcBioDataRepository* _npcRepository = nullptr;
  UiManager* _uiManager = nullptr;
  NpcMessageViewData _viewData;
  bool _isWaitingForPlayer = false;
  std::vector<Message> _messagesQueue;          // the last one is next
  std::optional<uint32_t> _currentMessageHash;  // of the one that is shown
  ButtonScriptingEvents::Configuration _currentButtonScriptingEvents;
};

}  // namespace ui
